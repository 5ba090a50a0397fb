/*
 * Boards over props and their parts show health, time, wishes and warnings, and two further
 * classes fill a fixed health bar and a debug text. StatusDisplay holds the shared state: showing
 * says what is wanted, while the alpha of the canvas group says how far the fade has come. Each
 * switch, call or flash first stops the routines that run, so one fade at a time writes the alpha.
 * The two boards built on it need AssignComponent first, and then read their prop or part again in
 * OnUpdate. A part's board also changes its look through ChangeStatus, and an accident covers that
 * look until ResumeFromAccident.
 */
using System.Collections;

namespace Streetlore;

/// <summary>A little board that floats over something, and faces the player.</summary>
public class StatusDisplay : Behaviour
{
    const float FlashSeconds = 2;

    public float fadeTime = 0.5f;
    public CanvasGroup? canvasGroup;
    /// <summary>Whether it is meant to be seen, however far its fade has come.</summary>
    public bool showing { get; private set; }

    public virtual void Setup(Collider? collider) => showing = false;
    protected override void Frame() => OnUpdate();
    public virtual void OnUpdate() => MainCamera.Face(owner);

    public void ShowOut() => Switch(true);
    public void HideIn() => Switch(false);

    void Switch(bool on)
    {
        // A fade still under way would go on writing the alpha and undo the switch.
        StopRoutines();
        showing = on;
        if (canvasGroup is { } group) group.alpha = on ? 1 : 0;
    }

    public virtual void CallToShow() => Call(true);
    public virtual void CallToHide() => Call(false);

    void Call(bool on)
    {
        // This is set even when Play starts nothing because isOn is false, so the wish is
        // remembered while the alpha stays as it was.
        showing = on;
        Play(on ? FadeIn() : FadeOut());
    }

    void Play(IEnumerator steps)
    {
        StopRoutines();
        if (isOn) StartRoutine(steps);
    }

    public IEnumerator FadeIn() => Fade(1);
    public IEnumerator FadeOut() => Fade(0);

    /// <summary>From wherever it is, so that a fade which is cut short turns back.</summary>
    /// <param name="whole">How far it comes in a whole fade time.</param>
    protected IEnumerator Fade(float to, float whole = 1)
    {
        // Without a canvas group the fade ends at once. The exact comparison works because the
        // clamp below lands on the target itself.
        while (canvasGroup is { } group && group.alpha != to)
        {
            // The lower bound keeps a fade time of zero from dividing by zero; such a fade is done
            // in about one frame.
            var step = whole * Host.Current.delta / MathF.Max(fadeTime, 0.001f);
            // The target is clamped to what one step can reach. With a step of 0.2 towards 1, an
            // alpha of 0.5 becomes 0.7, and 0.9 becomes 1 without overshooting.
            group.alpha = Math.Clamp(to, group.alpha - step, group.alpha + step);
            yield return null;
        }
    }

    /// <summary>Shows itself for a moment.</summary>
    public void Flash() => Play(FadeInThanFadOut());
    public virtual void ResponseToBullet(NervousBullet bullet) => Flash();

    /// <summary>One that is meant to be seen stays afterwards.</summary>
    protected virtual IEnumerator FadeInThanFadOut()
    {
        yield return FadeIn();
        yield return Wait.Seconds(FlashSeconds);
        // What is wanted is read after the wait, not when the flash begins.
        yield return Fade(showing ? 1 : 0);
    }

    public void Endup() => owner.Destroy();
}

/// <summary>The health of a whole prop, and what would help with it.</summary>
public sealed class PropStatusUI : StatusDisplay
{
    const float HpSeconds = 0.1f, HurtSeconds = 0.5f, Near = 0.05f, FlashAlpha = 0.5f, FlashSeconds = 3;

    public Image hpBar = null!, hurtBar = null!;
    public SceneObject? hpSet, requireItemSet;
    public CustomRawImage? rawImage;
    cProp? _propComponent;
    float _targetHp, _hpBarSpeed, _hurtBarSpeed;
    /// <summary>The trailing bar is still on its way.</summary>
    bool _closeLock;

    public PropStatusUI AssignComponent(cProp prop, Collider? reactor)
    {
        _propComponent = prop;
        Setup(reactor);
        // Setup clears showing but leaves the alpha alone, so the board has to be hidden here as
        // well.
        HideIn();
        var data = prop.propBp.propData;
        var asks = data.suggestItem && data.suggestItemName.NotEmpty();
        requireItemSet?.SetActive(asks);
        if (asks) rawImage?.SetItemImage(DataCollection.GetItemBlueprint(data.suggestItemName));
        return this;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (_propComponent is not { Released: false, maxHp: > 0 } prop) return;
        var seconds = Host.Current.delta;
        _targetHp = prop.hpShare;
        // Both bars follow the same target, but the hurt bar takes longer, so the gap between them
        // shows the latest loss. The speeds are kept in fields because Smooth.Follow carries them
        // from frame to frame.
        hpBar.fill = Smooth.Follow(hpBar.fill, _targetHp, ref _hpBarSpeed, HpSeconds, seconds);
        hurtBar.fill = Smooth.Follow(hurtBar.fill, _targetHp, ref _hurtBarSpeed, HurtSeconds, seconds);
        // With a target of 0.4, a hurt bar at 0.6 keeps the lock closed, and one at 0.44 opens it.
        _closeLock = MathF.Abs(hurtBar.fill - _targetHp) > Near;
    }

    /// <summary>Shows itself where it was hit.</summary>
    public override void ResponseToBullet(NervousBullet bullet)
    {
        base.ResponseToBullet(bullet);
        owner.worldPosition = bullet.owner.worldPosition;
    }

    /// <summary>
    /// The flash goes to half alpha at half pace, so coming up from nothing still takes one whole
    /// fadeTime. It then waits for _closeLock, which OnUpdate must open, and starts its three
    /// seconds only after the hurt bar has caught up.
    /// </summary>
    protected override IEnumerator FadeInThanFadOut()
    {
        yield return Fade(showing ? 1 : FlashAlpha, FlashAlpha);
        while (_closeLock) yield return null;
        yield return Wait.Seconds(FlashSeconds);
        yield return Fade(showing ? 1 : 0, FlashAlpha);
    }
}

/// <summary>What a part of a prop is about: its strength, its time, its wish, a word.</summary>
public sealed class PropPartStatusUI : StatusDisplay, IHiddenInPictures
{
    const float ShakeSeconds = 0.8f;

    /// <summary>Fingers on the bubble reach the part; fingers on the wish are told how to grant it.</summary>
    public Collider? talkCollider, itemRequireCollider;
    public SceneObject? root, requireItemSet, timeSet, hpSet, suggestItemBase, talkBubble, warningPresent, normalGroup;
    public CustomRawImage? suggestitemImage, accidentRequireItemImage;
    public Image? timeBar, hpBar, accidentTime;
    cPropPart? _partComponent;

    /// <summary>
    /// Call this once for a board: the tap handlers are added to those already there, and they keep
    /// the part given here.
    /// </summary>
    public void AssignComponent(cPropPart part, Collider? reactor)
    {
        _partComponent = part;
        Setup(reactor);
        if (talkCollider is not null)
            talkCollider.owner.GetOrAdd<TapReactor>().React += point => flagPropPartReactToItem.Raise("PropPartReaction", part, point);
        if (itemRequireCollider is not null)
            itemRequireCollider.owner.GetOrAdd<TapReactor>().React
                += _ => VogOverlayUI.Instance.RequestOverlay("TapRequireItemPresent", null);
        ChangeStatus(part.CurrentPartStatus);
        warningPresent?.SetActive(false);
    }

    /// <summary>
    /// The order matters. Visibility and health are set first, then everything from the last status
    /// is cleared, and then the switch turns on what the new one needs. A status without displayUI
    /// counts as type No, so it is shown for a moment and hidden again within the same call.
    /// </summary>
    public void ChangeStatus(mPropPartStatus newStatus)
    {
        if (newStatus.displayUI is { showOnFocus: true }) HideIn();
        else ShowOut();
        if (newStatus.statusHp <= 0) HideHpBar();
        else ShowHpBar(newStatus.statusHp);
        ResetPresent();
        switch (newStatus.displayUI?.type ?? PropStatusDisplay.Type.No)
        {
            case PropStatusDisplay.Type.No: HideIn(); break;
            case PropStatusDisplay.Type.Time:
                timeSet?.SetActive(true);
                if (timeBar is not null) timeBar.fill = 0;
                break;
            case PropStatusDisplay.Type.SuggestItem:
                ShowWish(true);
                // A missing displayUI would have given type No, so it cannot be null in this case.
                var item = DataCollection.GetItemBlueprint(newStatus.displayUI!.itemName);
                Log.Note("Suggest Item: " + item?.addresses.itemAssetAddress);
                suggestitemImage?.SetItemImage(item);
                break;
            case PropStatusDisplay.Type.TalkBubble:
                talkBubble?.SetActive(true);
                talkCollider?.owner.SetActive(true);
                break;
        }
    }

    void ShowWish(bool on)
    {
        requireItemSet?.SetActive(on);
        itemRequireCollider?.owner.SetActive(on);
    }

    public void ResetPresent()
    {
        timeSet?.SetActive(false);
        ShowWish(false);
        talkBubble?.SetActive(false);
        talkCollider?.owner.SetActive(false);
    }

    public void HideHpBar() => SwitchHpBar(false);

    public void ShowHpBar(int hp)
    {
        // The health a status starts with is also its maximum, so the bar begins full.
        UpdateHpBar(hp, hp);
        SwitchHpBar(true);
    }

    /// <summary>
    /// The health bar and the base of the suggested item exclude each other.
    /// </summary>
    void SwitchHpBar(bool on)
    {
        hpSet?.SetActive(on);
        suggestItemBase?.SetActive(!on);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (timeBar is null || _partComponent is not { Released: false } part) return;
        // A value of zero or less leaves the bar alone and keeps the division valid. With a value
        // of 20 and a status time of 5 the bar stands at 0.25.
        if (part.CurrentPartStatus.displayUI is { type: PropStatusDisplay.Type.Time, value: > 0 and var whole })
            timeBar.fill = Math.Clamp(part.CurrentStatusTime / whole, 0, 1);
    }

    public void UpdateHpBar(int maxHp, int currentHp)
    {
        // The cast avoids whole-number division: 3 of 4 gives 0.75, not 0. Health below zero shows
        // as an empty bar, and a maximum of zero leaves the bar unchanged.
        if (hpBar is not null && maxHp > 0) hpBar.fill = MathF.Max(0, currentHp / (float)maxHp);
    }

    /// <summary>Trouble is seen also where the part itself shows nothing.</summary>
    public void AccidentHappen(string? itemName)
    {
        ShowOut();
        warningPresent?.SetActive(true);
        normalGroup?.SetActive(false);
        // The accident bar takes over the progress reached so far, or zero where there is no time
        // bar.
        if (accidentTime is not null) accidentTime.fill = timeBar?.fill ?? 0;
        accidentRequireItemImage?.SetItemImage(DataCollection.GetItemBlueprint(itemName));
        ShowWish(false);
    }

    public void ResumeFromAccident()
    {
        warningPresent?.SetActive(false);
        normalGroup?.SetActive(true);
        accidentRequireItemImage?.SetItemImage((mItemBlueprint?)null);
        if (accidentTime is not null) accidentTime.fill = 0;
        // The status is read afresh, since it may have changed during the accident. If the part is
        // gone, the board stays as it is.
        if (_partComponent is not { Released: false, CurrentPartStatus.displayUI: var display }) return;
        if (display?.type == PropStatusDisplay.Type.SuggestItem) ShowWish(true);
        // This takes back the ShowOut of AccidentHappen for boards that are hidden by default.
        if (display is null or { type: PropStatusDisplay.Type.No } or { showOnFocus: true }) HideIn();
    }

    public void Shake() => (root ?? owner).PunchPosition(new(0.3f, 0, 0), ShakeSeconds);
}

/// <summary>The health of what the player looks at.</summary>
public sealed class PropsFoucsUIControl : SingletonBehaviour<PropsFoucsUIControl>
{
    public SceneObject? CanReactPresent, CantReactPresent, PropsCoolDown;
    public Image PropsHpBar = null!;
    cProp? _focusProp;

    public void UpdateHp(float progress) => PropsHpBar.fill = progress;

    /// <summary>
    /// The share is taken once, at the first look; later changes have to come in through UpdateHp.
    /// </summary>
    public void LookAtProp(cProp prop)
    {
        _focusProp = prop;
        UpdateHp(prop.hpShare);
    }

    public void EndLookAtProp() => _focusProp = null;

    // Names that layouts may call.
    public void ChangeCard() { }
    public void UpDateInteractableDisplay() { }
}

/// <summary>Writes over a monster what it thinks, for those who teach it.</summary>
public sealed class MonsterDebugTextController : Behaviour
{
    public Text text = null!;

    public void DebugContent(cMonster monster)
    {
        var mind = monster.monsterMind;
        // A monster without a current status gets an empty first line, because Join writes null as
        // nothing.
        text.text = string.Join('\n',
            mind.currentStatus?.key,
            $"Status Time: {mind.currentStatusTime:F4}",
            $"CD Time: {mind.currentCoolDownTime:F4}",
            $"Taking Action: {mind.currentStatus?.actionToTake}",
            $"Movement Time: {mind.movementTime}",
            $"Additional Debug Message: {mind.debugMessage}");
    }
}
