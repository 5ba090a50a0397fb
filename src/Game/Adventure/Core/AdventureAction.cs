using System.Numerics;

namespace Streetlore;

/// <summary>The player's hands: taps in the scene, and the item that is held, charged and used.</summary>
public static class AdventureAction
{
    /// <summary>What answers taps, or stops them.</summary>
    internal static readonly int Tappable = Layers.Of(Layer.Default, Layer.Sign, Layer.React, Layer.Monster, Layer.Focus, Layer.Prop,
        Layer.Drop, Layer.Ground, Layer.Citizen);
    const float Reach = 100;

    static bool _tapDisable;
    public static void DisableTap() => _tapDisable = true;
    public static void EnableTap() => _tapDisable = false;

    static cPickingItem? Holding => cItemPicker.Here?.currentHolding;

    /// <param name="isSlow">Then it still presses what it meets, but no longer lets go of a target.</param>
    public static void ClickOnEmptySpace(GenericTouch touch, bool isSlow = false)
    {
        if (_tapDisable || !MainCamera.HasInstance) return;
        var ray = MainCamera.Instance.cam.RayThrough(touch.position);
        var tapped = Physics.Raycast(ray, out var hit, Reach, Tappable) ? hit.owner.Get<TapReactor>() : null;
        if (tapped is not null) tapped.React?.Invoke(hit.point);
        else if (!isSlow && cLockOn.Here?.CurrentLock is not null) flagLockOnMe.Raise("Cancel Locking signal", null);
    }

    public static void StartStorePowerToUseItemMainAction()
    {
        if (Holding is null) return;
        cPlayerAdventureInput.Instance.onTapMainAction = true;
        AdventurePlayerCameraController.Here?.StartAiming();
    }

    /// <summary>Lets go. While the hand is empty or still recovers nothing is thrown, but the hold ends all the same.</summary>
    /// <returns>Whether the item was used.</returns>
    public static bool ReleaseItemMainAction()
    {
        var isReady = Holding is not null && cItemPicker.Instance.coolDown <= 0;
        if (isReady) TakeAction(Holding!.itemData.mainAction, false);
        StopHolding();
        return isReady;
    }

    public static void TakeItemSubAction()
    {
        if (Holding is { } item && cItemPicker.Instance.coolDown <= 0) TakeAction(item.itemData.subAction, true);
    }

    public static void TakeItemSubAction(mItemBlueprint? item) { }

    public static void TakeAction(Item.Action action, bool isSubAction)
    {
        switch (action)
        {
            case Item.Action.shootWith: ShootingAction.Order(new(0.5f, 0.56f), isSubAction); break;
            case Item.Action.throwOut or Item.Action.summonOn:
                var toss = Pool.AddEntity(action == Item.Action.throwOut ? "ThrowSignal" : "SummonSignal").AddComponent<flagThrowItem>();
                toss.ScreenPoint = new(0.5f, 0.5f);
                toss.IsSubAction = isSubAction;
                break;
            case Item.Action.eatIn: Pool.AddEntity("EatSignal").AddComponent<flagEatItem>().IsSubAction = isSubAction; break;
        }
    }

    /// <summary>Nothing is thrown. In a pause, and after the end, no system would take the line and the glow away.</summary>
    public static void CancelItemUsage()
    {
        StopHolding();
        LineDrawer.Here?.ClearPoints();
        if (cItemPicker.Here is { } picker) sStoreItemPower.CancelStoring(picker);
    }

    static void StopHolding()
    {
        cPlayerAdventureInput.Here?.onTapMainAction = false;
        AdventurePlayerCameraController.Here?.StopAiming();
    }

    public static void StopCarryItem() => Holding?.AddComponent<flagPutDownItem>();

    /// <summary>From the eye through a point of the view, (0, 0) at the lower left and (1, 1) at the upper right.</summary>
    public static Ray AimThrough(Vector2 viewport, Camera? camera = null)
        => (camera ?? MainCamera.Instance.cam).RayThrough(viewport * Device.Current.size);
}

// ---- the one thing that is locked on

public sealed class cLockOn : ECS_SingleComponent<cLockOn>
{
    public cLockableObject? CurrentLock;

    public void LetGo()
    {
        if (CurrentLock is not { } last) return;
        CurrentLock = null;
        last.Locking = false;
        if (last.MyMark.IsAlive()) last.MyMark.LockOff();
        if (last.StatusDisplayWorld.IsAlive()) last.StatusDisplayWorld.CallToHide();
    }

    public void Hold(cLockableObject target)
    {
        CurrentLock = target;
        target.Locking = true;
        if (target.MyMark.IsAlive()) target.MyMark.LockOn();
        if (target.StatusDisplayWorld.IsAlive()) target.StatusDisplayWorld.CallToShow();
    }
}

/// <summary>Its mark comes a little later, and goes with it.</summary>
public sealed class cLockableObject : ECS_Component
{
    public GameDefine.ObjectType ObjectType;
    public LockOnMark? MyMark;
    public bool Locking;
    public StatusDisplay? StatusDisplayWorld, StatusDisplayUi;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        Locking = false;
        MyMark = null;
        StatusDisplayWorld = StatusDisplayUi = null;
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (MyMark.IsAlive()) MyMark.owner.Destroy();
    }
}

/// <summary>Wishes to be locked on; without anybody, the lock ends.</summary>
public sealed class flagLockOnMe : ECS_Signal
{
    public cLockableObject? Who;
    public static void Raise(string from, cLockableObject? who) => Pool.AddEntity(from).AddComponent<flagLockOnMe>().Who = who;
}

public sealed class sSetupLockOn : ECS_Systems
{
    public override void Excute() => Pool.AddEntity("LockOnControl").AddComponent<cLockOn>().CurrentLock = null;
}

/// <summary>The first wish of a frame counts.</summary>
public sealed class sSwitchLockTarget : ECS_Systems
{
    public override void Excute()
    {
        var wishes = Pool.GetAccessComponentList<flagLockOnMe>();
        if (wishes.Count == 0) return;
        var (own, who) = (cLockOn.Instance, wishes[0].Who);
        if (who != own.CurrentLock)
        {
            own.LetGo();
            if (who is not null) own.Hold(who);
        }
        Pool.ReleaseAllEntityWithComponent<flagLockOnMe>();
    }
}

/// <summary>Marks follow their targets by themselves: a scene that runs this as well is told so.</summary>
public sealed class sUpdateLockOnMark : ECS_Systems
{
    public override void Excute() => throw new NotSupportedException("Lock marks move by themselves.");
}

/// <summary>Closes in on what is locked, and follows it over the screen.</summary>
public sealed class LockOnMark : Behaviour
{
    const float FadeSeconds = 0.5f, Near = 50, Far = 1000;

    public List<CanvasRect> sideImages = [];
    public SceneObject displayGroup = null!;

    SceneObject? _lockTarget;
    cLockableObject? _component;

    public static void OrderALock(SceneObject lockAt, cLockableObject component)
    {
        var isStillThere = component.LivesOn();
        Scenes.Instantiate("LockOnMark", GameUI.Instance.lockMarkLayer).Completed += load =>
        {
            if (load.made?.Get<LockOnMark>() is not { } mark) return;
            if (isStillThere()) mark.Setup(lockAt, component);
            else mark.owner.Destroy();
        };
    }

    public void Setup(SceneObject lockTarget, cLockableObject component)
    {
        (_lockTarget, _component) = (lockTarget, component);
        component.MyMark = this;
        displayGroup.SetActive(false);
        if (component.Locking) LockOn();
    }

    public void LockOn()
    {
        StopRoutines();
        SetTargetPosOnRect();
        displayGroup.SetActive(true);
        StartRoutine(Trace());
        Close(Far, 0, null);
    }

    public void LockOff()
    {
        StopRoutines();
        Close(0, Far, () => displayGroup.SetActive(false));
    }

    Tween? _closing;

    void Close(float from, float to, Action? done)
    {
        _closing?.Kill();
        _closing = Tween.Run(owner, from, to, FadeSeconds, Spread, Ease.Linear, done);
    }

    void Spread(float way) { foreach (var side in sideImages) side.anchoredPosition = side.anchoredPosition with { Y = way + Near }; }

    System.Collections.IEnumerator Trace()
    {
        while (_component is { Locking: true, Released: false })
        {
            SetTargetPosOnRect();
            yield return null;
        }
    }

    public void SetTargetPosOnRect()
    {
        if (!MainCamera.HasInstance || !_lockTarget.IsAlive()) return;
        var at = MainCamera.Instance.cam.OnScreen(_lockTarget.worldPosition);
        displayGroup.SetActive(at.Z > 0);
        if (at.Z > 0) rect.screenPosition = new(at.X, at.Y);
    }
}
