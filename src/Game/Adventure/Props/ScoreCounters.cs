/*
 * Words met in a scene change the score here, and the change floats up as text. OnReaction in the
 * base class adds a fixed amount to what Bonus returns, hands the place and the sum to the spawn
 * controller if there is one, and then books the sum with the scene. The combo classes keep their
 * row in counters that Bonus raises, so a row lasts from call to call until a cut reactor clears
 * it through its component reference.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A word that is worth points, or costs some. The sum never falls below nothing.</summary>
public abstract class ScoreReaction : PropMessageReactor
{
    public int displayScoreTimeCount;
    /// <summary>Where the points float up.</summary>
    public SceneObject? disPlayScoreTransform;

    /// <summary>What comes on top this time.</summary>
    protected virtual int Bonus() => 0;

    public override void OnReaction()
    {
        if (!cAdventureScene.HasInstance) return;
        var score = cAdventureScene.Instance.score;
        // The amount is tested without the bonus, and Bonus is not called on this way out, so a
        // row does not grow here. With a score of 3 and an amount of -5 the scene gains -3, and no
        // text appears.
        if (score + displayScoreTimeCount < 0)
        {
            cAdventureScene.Gain(-score);
            return;
        }
        // Bonus raises the counters while it answers, so it must be called once per word.
        var change = displayScoreTimeCount + Bonus();
        if (ScoreCountTextSpawnController.HasInstance)
        {
            if (disPlayScoreTransform.IsAlive()) ScoreCountTextSpawnController.Instance.SetTransList(disPlayScoreTransform);
            ScoreCountTextSpawnController.Instance.SetScore(change);
        }
        cAdventureScene.Gain(change);
    }
}

public sealed class PropMessageReactor_ScoreDisplayCounter : ScoreReaction;

/// <summary>Worth more every time, until something cuts the row.</summary>
public sealed class PropMessageReactor_ComboScoreDisplayCounter : ScoreReaction
{
    public int comboScore;
    internal int counter;
    /// <summary>
    /// The counter grows before it is returned: with comboScore 5 the bonuses are 5, 10, 15.
    /// </summary>
    protected override int Bonus() => counter += comboScore;
}

/// <summary>Worth more with each word, as long as they come fast.</summary>
public sealed class PropMessageReactor_ComboTimeScoreDisplayCounter : ScoreReaction
{
    public int comboScore, timerScore;
    public float feverTimer;
    int comboScoreCounter, timeScoreCounter;
    bool getTimerScoreBool;
    Routine? TimeCounter;

    /// <summary>
    /// The flag is read before SetTimeCounter sets it, so the first word earns no time points. With
    /// comboScore 2 and timerScore 3, quick words bring 2, then 4 + 3 = 7, then 6 + 6 = 12.
    /// </summary>
    protected override int Bonus()
    {
        comboScoreCounter += comboScore;
        if (getTimerScoreBool) timeScoreCounter += timerScore;
        SetTimeCounter();
        return comboScoreCounter + timeScoreCounter;
    }

    public void SetTimeCounter()
    {
        getTimerScoreBool = true;
        // A countdown left over from the word before would close the window too early for this
        // one.
        TimeCounter?.Stop();
        TimeCounter = StartRoutine(Cool());
    }

    IEnumerator Cool()
    {
        yield return Wait.Seconds(feverTimer);
        (timeScoreCounter, getTimerScoreBool) = (0, false);
    }

    public void Cut()
    {
        comboScoreCounter = timeScoreCounter = 0;
        getTimerScoreBool = false;
    }
}

public sealed class PropMessageReactor_CutComboScoreDisplayCounter : PropMessageReactor
{
    public PropMessageReactor_ComboScoreDisplayCounter component = null!;
    public override void OnReaction() => component.counter = 0;
}

public sealed class PropMessageReactor_CutComboTimeScoreDisplayCounter : PropMessageReactor
{
    public PropMessageReactor_ComboTimeScoreDisplayCounter component = null!;
    public override void OnReaction() => component.Cut();
}

public sealed class ScoreCountText : Behaviour { public Text text = null!; }

/// <summary>Lets points float up in the scene. Points wait for a place, and places for points.</summary>
public sealed class ScoreCountTextSpawnController : SingletonBehaviour<ScoreCountTextSpawnController>
{
    const float Seconds = 2;
    public Template go = null!;
    List<int> scoreList = [];
    List<SceneObject> transList = [];

    public void SetScore(int score)
    {
        scoreList.Add(score);
        SpawnScoreTextList();
    }

    public void SetTransList(SceneObject t)
    {
        transList.Add(t);
        SpawnScoreTextList();
    }

    void SpawnScoreTextList()
    {
        // A place can vanish while it waits for points, and must not be paired with any.
        transList.RemoveAll(place => !place.IsAlive());
        if (scoreList.Count == 0 || transList.Count == 0) return;
        foreach (var (i, (score, place)) in scoreList.Zip(transList).Index()) SpawnScoreText(score, place, i);
        (scoreList, transList) = ([], []);
    }

    void SpawnScoreText(int score, SceneObject t, int up)
    {
        var shown = go.Make<ScoreCountText>(t);
        shown.owner.worldPosition += Vector3.UnitY * up;
        // The cast to long matters for the lowest int, on which Math.Abs would throw. Zero is
        // shown as +0.
        shown.text.text = score >= 0 ? $"+{score}" : $"-{Math.Abs((long)score)}";
        shown.owner.DestroyIn(Seconds);
    }
}
