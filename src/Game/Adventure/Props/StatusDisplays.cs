using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A little board that floats over something, and faces the player.</summary>
public class StatusDisplay : Behaviour
{
    public float fadeTime = 0.5f;
    public CanvasGroup? canvasGroup;
    public bool showing { get; private set; }
    Tween? _fade;

    public virtual void Setup() => showing = false;
    protected override void Frame() => OnUpdate();
    public virtual void OnUpdate() { if (MainCamera.HasInstance) owner.LookAlong(owner.worldPosition - MainCamera.Instance.owner.worldPosition); }

    void Fade(float to, float seconds)
    {
        StopRoutines();
        _fade?.Kill();
        showing = to > 0;
        if (canvasGroup is { } group) _fade = Tween.Run(owner, group.alpha, to, seconds * MathF.Abs(to - group.alpha), alpha => group.alpha = alpha, Ease.Linear);
    }

    public void ShowOut() => Fade(1, 0);
    public void HideIn() => Fade(0, 0);
    public virtual void CallToShow() => Fade(1, fadeTime);
    public virtual void CallToHide() => Fade(0, fadeTime);

    /// <summary>Shows itself for a moment.</summary>
    public void Flash()
    {
        Fade(1, fadeTime);
        if (isOn) StartRoutine(FadeOutLater());
    }

    protected virtual IEnumerator FadeOutLater()
    {
        yield return Wait.Seconds(fadeTime + 2);
        CallToHide();
    }

    public virtual void ResponseToBullet(NervousBullet bullet) => Flash();
    public void Endup() => owner.Destroy();
}

/// <summary>The health of a whole prop, and what would help with it.</summary>
public sealed class PropStatusUI : StatusDisplay
{
    public Image hpBar = null!, hurtBar = null!;
    public SceneObject? hpSet, requireItemSet;
    public CustomRawImage? rawImage;
    cProp? _propComponent;

    public PropStatusUI AssignComponent(cProp prop)
    {
        _propComponent = prop;
        Setup();
        HideIn();
        var data = prop.propBp.propData;
        var asks = data.suggestItem && data.suggestItemName.NotEmpty();
        requireItemSet?.SetActive(asks);
        if (asks) rawImage?.SetItemImage(DataCollection.GetItemBlueprint(data.suggestItemName));
        hpSet?.SetActive(prop.maxHp > 1);
        return this;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (_propComponent is not { Released: false, maxHp: > 0 } prop) return;
        var (target, seconds) = (prop.hp / (float)prop.maxHp, Host.Current.delta);
        hpBar.fill += (target - hpBar.fill) * MathF.Min(1, seconds * 20);
        hurtBar.fill += (target - hurtBar.fill) * MathF.Min(1, seconds * 4);
    }
}

/// <summary>What a part of a prop is about: its strength, its time, its wish, a word.</summary>
public sealed class PropPartStatusUI : StatusDisplay
{
    public SceneObject? requireItemSet, timeSet, hpSet, talkBubble, warningPresent, normalGroup;
    public CustomRawImage? suggestitemImage, accidentRequireItemImage;
    public Image? timeBar, hpBar;
    cPropPart? _partComponent;

    public void AssignComponent(cPropPart part)
    {
        _partComponent = part;
        Setup();
        ChangeStatus(part.CurrentPartStatus);
        warningPresent?.SetActive(false);
    }

    public void ChangeStatus(mPropPartStatus newStatus)
    {
        var display = newStatus.displayUI;
        if (display is null or { type: PropStatusDisplay.Type.No } or { showOnFocus: true } && newStatus.statusHp <= 0) HideIn();
        else ShowOut();
        hpSet?.SetActive(newStatus.statusHp > 0);
        UpdateHpBar(newStatus.statusHp, newStatus.statusHp);
        var kind = display?.type ?? PropStatusDisplay.Type.No;
        timeSet?.SetActive(kind == PropStatusDisplay.Type.Time);
        requireItemSet?.SetActive(kind == PropStatusDisplay.Type.SuggestItem);
        talkBubble?.SetActive(kind == PropStatusDisplay.Type.TalkBubble);
        if (kind == PropStatusDisplay.Type.SuggestItem) suggestitemImage?.SetItemImage(DataCollection.GetItemBlueprint(display!.itemName));
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (timeBar is not null && _partComponent is { Released: false, CurrentPartStatus.displayUI: { type: PropStatusDisplay.Type.Time, value: > 0 } display } part) timeBar.fill = Math.Clamp(part.CurrentStatusTime / display.value, 0, 1);
    }

    public void UpdateHpBar(int maxHp, int currentHp) { if (hpBar is not null && maxHp > 0) hpBar.fill = MathF.Max(0, currentHp / (float)maxHp); }

    public void AccidentHappen(string? itemName)
    {
        ShowOut();
        warningPresent?.SetActive(true);
        normalGroup?.SetActive(false);
        accidentRequireItemImage?.SetItemImage(DataCollection.GetItemBlueprint(itemName));
    }

    public void ResumeFromAccident()
    {
        warningPresent?.SetActive(false);
        normalGroup?.SetActive(true);
        if (_partComponent is { Released: false } part) ChangeStatus(part.CurrentPartStatus);
    }

    public void Shake() => owner.PunchPosition(new(0.3f, 0, 0), 0.8f);
}

/// <summary>The health of what the player looks at.</summary>
public sealed class PropsFoucsUIControl : SingletonBehaviour<PropsFoucsUIControl>
{
    public Image PropsHpBar = null!;
    public void UpdateHp(float progress) => PropsHpBar.fill = progress;
}
