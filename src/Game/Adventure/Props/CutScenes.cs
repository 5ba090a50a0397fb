using System.Collections;

namespace Streetlore;

public sealed class ReactionStopBgm : PropMessageReactor { public override void OnReaction() => SoundManager.StopBgm(true); }

/// <summary>A board that comes in, tells something, and goes out again.</summary>
public abstract class CutSceneReaction : PropMessageReactor
{
    public SceneObject UI = null!;
    public CanvasGroup cg = null!;
    /// <summary>Seconds from nothing to all.</summary>
    public float fadeSpeed = 0.5f;

    public override void OnReaction() => StartRoutine(Play());

    protected abstract IEnumerator Tell();

    IEnumerator Play()
    {
        UI.SetActive(true);
        yield return cg.FadeTo(1, fadeSpeed * (1 - cg.alpha), Ease.Linear);
        yield return Tell();
        yield return cg.FadeTo(0, fadeSpeed * cg.alpha, Ease.Linear);
        UI.SetActive(false);
        Told();
    }

    protected virtual void Told() { }
}

public sealed class ReactionTextCutScene : CutSceneReaction
{
    public Text contentText = null!;
    public List<string> contentStr = [];
    /// <summary>Seconds for each line.</summary>
    public float timer = 2;

    protected override IEnumerator Tell()
    {
        foreach (var line in contentStr)
        {
            contentText.text = line.Tr();
            yield return Wait.Seconds(timer);
        }
    }
}

/// <summary>A text that climbs, as at the end of a film.</summary>
public sealed class ReactionTextCutSceneDownToUp : CutSceneReaction
{
    public CanvasRect content = null!;
    public float speed = 60, offset;
    public string msg = "";
    /// <summary>1 lets it climb out of sight, 0 up to the offset below the upper edge.</summary>
    public int fadeIndex, fadeOutOffsetTime;

    protected override IEnumerator Tell()
    {
        content.owner.SetActive(true);
        var board = cg.rect.height;
        var target = fadeIndex switch { 1 => content.height + board, 0 => board - offset, _ => 0 };
        while (content.anchoredPosition.Y < target)
        {
            content.anchoredPosition += new System.Numerics.Vector2(0, Host.Current.delta * speed);
            yield return null;
        }
        yield return Wait.Seconds(fadeOutOffsetTime);
    }

    protected override void Told() => Send(msg);
    public void Send(string message) => TellPart(message);
}
