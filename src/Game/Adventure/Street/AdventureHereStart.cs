/*
 * Presents what waits in a street with icons over props, pickups and monsters, and shows the
 * points of a bonus street. The Request methods clone and collect hidden icons, PerformContent
 * reveals them in turn, and EndPreformContent destroys them. Each icon follows its target on the
 * screen in its own Frame. The score display works apart from the icons and reads its numbers from
 * the playground.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Presents on the way down who and what waits in the street: an icon over each, one after the other.</summary>
public sealed class AdventureHereStartUI : BaseUI<AdventureHereStartUI>
{
    const float Between = 0.2f, Rest = 1.5f;

    public AdventureHereContent _iconTemplate = null!;
    readonly List<AdventureHereContent> popup = [];

    /// <summary>
    /// The template only serves for cloning. Since it is switched off here, Add has to switch each
    /// clone on.
    /// </summary>
    protected override void Created()
    {
        base.Created();
        _iconTemplate.owner.SetActive(false);
    }

    // ---- who has arrived

    public void RequestProp(cProp prop) => Add().InitProp(prop);
    public void RequestPickup(cProp prop) => Add().InitItem(prop.pickUpItemBp, prop.root!);
    public void RequestAssignMonster(cMonster monster) => Add().InitMonster(monster);

    /// <summary>
    /// The popup list owns the icon from here until EndPreformContent. The Init method that follows
    /// assigns its target and hides its content, so nothing is seen before Show.
    /// </summary>
    AdventureHereContent Add()
    {
        var icon = _iconTemplate.owner.Clone().Get<AdventureHereContent>()!;
        icon.owner.SetActive(true);
        popup.Add(icon);
        return icon;
    }

    // ---- the presentation

    /// <summary>Counts as something that the scene waits for.</summary>
    public void PerformContent()
    {
        // Pairs with the ReportLoadComplete at the end of Perform. A routine that stopped in
        // between would leave this load unreported.
        VogECS_Core.Instance.RectLoading();
        // Calls base.Show because the override below would reveal all icons at once.
        base.Show(0.3f);
        StartRoutine(Perform());
    }

    IEnumerator Perform()
    {
        yield return null;
        // The loop spans several frames, so popup must not change until it ends, or the
        // enumeration throws. Five icons take 5 × 0.2 seconds, and with the rest of 1.5 the load
        // is reported after about 2.5.
        foreach (var icon in popup)
        {
            icon.Show();
            yield return Wait.Seconds(Between);
        }
        yield return Wait.Seconds(Rest);
        VogECS_Core.Instance.ReportLoadComplete();
    }

    public void EndPreformContent()
    {
        foreach (var icon in popup)
        {
            icon.Hide();
            icon.owner.Destroy();
        }
        // Clears only after the loop, since a list cannot change while it is walked through, and
        // leaves no destroyed icon for a later Show or Hide.
        popup.Clear();
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        foreach (var icon in popup) icon.Show();
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        foreach (var icon in popup) icon.Hide();
    }
}

/// <summary>A picture that stays over its thing, wherever the eye goes.</summary>
public sealed class AdventureHereContent : Behaviour
{
    static readonly Vector3 Jump = new(0.3f);

    public CustomRawImage rendererTarget = null!;
    public SceneObject content = null!;
    public Sound? soundClip;
    SceneObject? _target;
    /// <summary>
    /// _assigned keeps Frame idle until there is a target. _show holds what was asked for, while
    /// Frame decides whether the content can be seen now.
    /// </summary>
    bool _assigned, _show;

    public void InitProp(cProp prop) => Assign(prop.root!, () => rendererTarget.SetPropImage(prop.propName));
    public void InitMonster(cMonster monster) => Assign(monster.unit.transform!, () => rendererTarget.SetMonsterImage(monster.monsterName));
    public void InitItem(mItemBlueprint? item, SceneObject target) => Assign(target, () => rendererTarget.SetItemImage(item));

    void Assign(SceneObject target, Action showPicture)
    {
        _target = target;
        showPicture();
        _assigned = true;
        Hide();
    }

    protected override void Frame()
    {
        if (!_assigned || !_target.IsAlive() || Camera.Main is not { } eye) return;
        var point = eye.OnScreen(_target.worldPosition);
        // _show stays true while the target is behind the eye or the scene at the gate plays, so
        // the icon returns by itself once both are over.
        content.SetActive(_show && !IsHidden && point.Z > 0);            // what lies behind the eye has no place on the screen
        rect.screenPosition = new(point.X, point.Y);
    }

    /// <summary>The scene at the gate still stands before the street.</summary>
    static bool IsHidden => GoogleMapEye.IsAdventureHereCutScenePlaying;

    /// <summary>
    /// Leaves the position to Frame. During the scene at the gate the content stays off, but _show
    /// is set, so Frame turns it on afterwards.
    /// </summary>
    public void Show()
    {
        content.SetActive(!IsHidden);
        owner.PunchScale(Jump, 1, 5, 1.1f);
        SoundManager.Play2DSound(soundClip);
        _show = true;
    }

    public void Hide()
    {
        content.SetActive(false);
        _show = false;
    }
}

/// <summary>Points still to be had in the street, those one has, and those one needs.</summary>
public sealed class AdventureHereObjective : SingletonBehaviour<AdventureHereObjective>
{
    public SceneObject scoreGroup = null!, clickableObjectGroup = null!;
    public Image progressBar = null!;
    public Text scoreText = null!, targetScoreText = null!, remainScoreText = null!, clickableObjectText = null!;

    static cAdventureHerePlayground Playground => cAdventureHerePlayground.Instance;

    public void Setup()
    {
        // HasInstance is asked before anything reads Playground; the && below and the early return
        // keep other streets from touching it.
        var isBonus = MainSceneCore.hereData?.IsBonus == true && cAdventureHerePlayground.HasInstance;
        // A bonus street with no points to get hides its score, yet still shows its objective and
        // time.
        scoreGroup.SetActive(isBonus && Playground.possibleGetPoint > 0);
        if (!isBonus) return;
        var picture = Playground.displayWithImage ? Playground.displayImageAddress : null;
        BattleObjectiveUI.Instance.Show(Playground.displayObjective, (int)Playground.targetTime, picture);
        WriteRest();
        (progressBar.fill, scoreText.text, targetScoreText.text) = (0, "0", $"/ {Playground.targetIdeaPoint}");
    }

    /// <summary>At the end of the frame: several things may change the points in it.</summary>
    public void UpdateScore() { if (owner.isActive) StartRoutine(ShowScore()); }

    /// <summary>
    /// Several calls in one frame start several routines, but all read the points after the wait
    /// and write the same final numbers.
    /// </summary>
    IEnumerator ShowScore()
    {
        yield return Wait.EndOfFrame;
        // The playground may have gone while the routine waited.
        if (!cAdventureHerePlayground.HasInstance) yield break;
        WriteRest();
        scoreText.text = $"{Playground.currentIdeaPoint}";
        // The cast keeps the fraction: 3 of 4 points fill 0.75. A target of 0 counts as reached,
        // which avoids dividing by it, and the clamp holds 12 of 10 at a full bar.
        var part = Playground.targetIdeaPoint > 0 ? Playground.currentIdeaPoint / (float)Playground.targetIdeaPoint : 1;
        progressBar.FillTo(Math.Clamp(part, 0, 1), 0.3f);
    }

    /// <summary>
    /// Used by Setup and ShowScore alike, so the first and the later texts come from the same
    /// translated pattern.
    /// </summary>
    void WriteRest() => remainScoreText.text = "ah_score_text".Tr().ReplaceAll("{remaining_score}", $"{Playground.possibleGetPoint}");
}
