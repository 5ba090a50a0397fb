/*
 * Gives scene objects their answers to a broadcast word, one small reactor for each kind of
 * effect. Each overrides Reaction and acts on what it was given in its fields or on a shared
 * service such as the Hud. Those that need an animator or a way look for it on their own object in
 * Setup, so Setup has to run before the word comes. Where a target may be missing, the reactor
 * does nothing.
 */
namespace Streetlore;

// What things of a scene do when somebody tells everyone a word.

/// <summary>The adventure is over, also when it was paused.</summary>
public sealed class BroadCastMessageReaction_AutoEndGame : BroadCastMessageReactor
{
    public override void Reaction()
    {
        Hud.Root?.EndGame();
        VogECS_Core.ForceResumeFromPauseGame();
    }
}

public sealed class BroadCastMessageReaction_DisplayGameItem : BroadCastMessageReactor
{
    public CustomRawImage? imageTarget;
    public string itemName = "";
    public bool highResolution;

    public override void Reaction()
    {
        // Without an image or an item name there is nothing to show, and the image keeps what it
        // had.
        if (imageTarget is null || itemName == "") return;
        if (highResolution) Common.SetDetailCardTexture(itemName, imageTarget);
        else Common.SetCardTexture(itemName, imageTarget);
    }
}

public sealed class BroadCastMessageReaction_OnOffObject : BroadCastMessageReactor
{
    public SceneObject? Target;
    public bool IsSetActive;
    public override void Reaction() { if (Target.IsAlive()) Target.SetActive(IsSetActive); }
}

public sealed class BroadCastMessageReaction_ShowTutorFinger : BroadCastMessageReactor
{
    public override void Reaction() => BattleUI.Here?.battleControl.ShowTutorialFinger();
}

/// <summary>Hands the word on to a simple prop, with the status that asked for it.</summary>
public sealed class BroadCastMessageReaction_SimpleAdventure : BroadCastMessageReactor
{
    public Action<string>? React;
    string _statusKey = "";

    /// <summary>
    /// Reactions add up, but a single key is kept: after ("a", f) and ("b", g), the word calls f
    /// and then g, both with "b".
    /// </summary>
    public void AssignReaction(string statusKey, Action<string> reaction)
    {
        _statusKey = statusKey;
        React += reaction;
    }

    public override void Reaction() => React?.Invoke(_statusKey);
}

public sealed class BroadCastMessageReaction_TriggerAnimation : BroadCastMessageReactor
{
    public Animator? TargetAnimator;
    public string AnimationTrigger = "";

    public override void Setup()
    {
        base.Setup();
        // An animator that was assigned beforehand wins; the own object is searched when there is
        // none.
        TargetAnimator ??= owner.Get<Animator>();
    }

    public override void Reaction() => TargetAnimator?.SetTrigger(AnimationTrigger);
}

public sealed class BroadCastMessageReaction_EngineEvent : BroadCastMessageReactor
{
    public Calls Reactions = new();
    public override void Reaction() => Reactions.Run();
}

/// <summary>A way that was shut may be walked from now on.</summary>
public sealed class BroadCastMessageReaction_UnlockWayPointConnect : BroadCastMessageReactor
{
    public WayPointsConnect? connect;

    public override void Setup()
    {
        base.Setup();
        connect ??= owner.Get<WayPointsConnect>();
    }

    public override void Reaction() => connect?.Unlock();
}
