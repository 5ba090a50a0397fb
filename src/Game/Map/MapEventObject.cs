/*
 * Runs one map event from its record to its removal. CreateObject loads the template, Arrive has
 * SetupEventObject place it and make it tappable, and then Perform brings it into view. Showing
 * and vanishing share one routine slot, so the newer movement replaces the older. A tap hides the
 * event and asks ViewModel for what it gives, while EndEvent lets it vanish and destroys the
 * owner. FlyEvent replaces the placing and the test for the end, and moves its view in every
 * frame.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>An event of the map, standing in the street: tap it, and it gives what it has.</summary>
public partial class MapEventObject : Behaviour
{
    protected const float DisappearTime = 0.5f, PerformTime = 2.1f;
    const float TooFar = 300, Range = 200, SkyHeight = 500;
    const int Tries = 400;
    const int Ground = 1 << (int)Layer.Default | 1 << (int)Layer.MapFlying | 1 << (int)Layer.GoogleMapFloor
        | 1 << (int)Layer.GoogleMapStructure;

    protected SceneObject? viewT;
    protected mMapEventData data = null!;
    string _objectAddress = "";
    string? code1, code2, _mediaUrl;
    Collider? _collider;
    MapEventAnimator? _animator;
    Routine? _moving;
    Tween? _scaling;

    public EventType type { get; private set; }
    /// <summary>Seconds that it stays in the air.</summary>
    public float performTime;
    public bool isReporting { get; private set; }
    public bool isHiding { get; private set; }
    /// <summary>Nothing more is to be had from it.</summary>
    public bool gotAlready { get; private set; }
    public bool isReadyView => viewT is not null;

    /// <summary>
    /// Until the view has arrived, the owner's position stands in for it.
    /// </summary>
    public Vector3 GetPosition() => viewT?.worldPosition ?? owner.worldPosition;
    public string? getTags() => data.tags;
    public float GetObjectScale() => data.Flies ? 1.5f : 4;

    public virtual void CreateObject(mMapEventData record)
    {
        data = record;
        type = record.type;
        _objectAddress = record.address ?? "";
        _mediaUrl = record.media?.FirstOrDefault();
        // The owner stays inactive until SetupEventObject has placed the view; before that,
        // HideEvent only sets its flag and EndEvent destroys at once.
        owner.SetActive(false);
        if (type is EventType.stage or EventType.groundStage)
        {
            // Exactly two parts are accepted: "a,b" fills both codes, while "a", "a,b,c" or no
            // code at all marks the event as used up. A filled code1 later sends the tap to
            // Redeem.
            if (record.data.code?.Split(',') is [var first, var second]) (code1, code2) = (first, second);
            else
            {
                gotAlready = true;                          // it leads nowhere
                return;
            }
        }
        Scenes.Instantiate(_objectAddress, owner).Completed += load =>
        {
            // The owner may have been destroyed during the load, and then the new object must go
            // too. A load that brings nothing marks the event as used up.
            if (!owner.IsAlive()) load.made?.Destroy();
            else if (load.made is null) gotAlready = true;
            else Arrive(load.made);
        };
    }

    void Arrive(SceneObject look)
    {
        (viewT, _collider) = (look, look.Get<Collider>());
        SetupEventObject(look);
        if (!owner.isActive) return;
        if (!MapSceneController.CanDisplayByMapFilter(data.tags)) owner.GetOrAdd<HidedByMapFilter>().Hide();
        // HideEvent may have been called during the load, when there was no view to hide, so its
        // flag is honoured here.
        if (isHiding) look.SetActive(false);
        else Perform();
    }

    protected virtual void SetupEventObject(SceneObject look)
    {
        DecideEventSpawnPosition(look);
        if (_mediaUrl.NotEmpty())
        {
            // The address is set before the owner becomes active, as EventPlayVideo falls back on
            // its default film if the url is still empty in its first frame.
            look.Get<EventPlayVideo>()?.Setup(_mediaUrl);
            look.Get<UrlImageController>()?.Setup(_mediaUrl);
        }
        look.GetOrAdd<ClickReactObject>().OnClick += OnClickMe;
        // IsPlaced looks for this tag, which keeps later events from being put on top of this one.
        look.tag = MapTags.Custom;
        _animator = look.Get<MapEventAnimator>();
        owner.SetActive(true);
    }

    // ---- where

    /// <summary>Somewhere around the player where it has the room that it needs; else it does without a place.</summary>
    protected virtual void DecideEventSpawnPosition(SceneObject look)
    {
        // A look without LandPositionDetect takes the first random place; others get up to 400
        // draws.
        for (var left = Tries; left > 0; left--) if (TryRandomPosition(look)) return;
        owner.Destroy();
    }

    bool TryRandomPosition(SceneObject look)
    {
        var (z, x, turn) = (Chance.Range(-Range, Range), Chance.Range(-Range, Range), Chance.Range(0f, 360));
        if (look.Get<LandPositionDetect>() is { } needs && !HasRoom(needs, x, z, turn)) return false;
        look.worldPosition = new(x, 0.01f, z);
        look.angles = new(0, turn, 0);
        return true;
    }

    static bool HasRoom(LandPositionDetect needs, float x, float z, float turn)
    {
        // Here -1 means that no floor has been found yet. Heights are compared in whole metres, so
        // 0.2 and 0.9 count as even, but 0.9 and 1.1 do not.
        var (height, way) = (-1, Way(turn));
        foreach (var point in needs.landPositionDetectPoints)
        {
            var above = new Vector3(x + way.X * point.X, SkyHeight, z + way.Z * point.Y);
            if (VectorMapController.HasInstance && VectorMapController.Instance.houses.IsBuilt(above, 0)) return false;
            // The ray starts at 500 and reaches down to -10. A point with nothing below it is
            // passed over, not refused.
            if (!Physics.Raycast(new(above, -Vector3.UnitY), out var hit, SkyHeight + 10, Ground)) continue;
            var floor = (int)MathF.Floor(hit.point.Y);
            if (IsPlaced(hit.owner) || height >= 0 && floor != height) return false;
            height = floor;
        }
        // The angle is added to the event's own turn. Since height is rounded down, one metre more
        // is above the floor: a floor at 3.7 gives 3, and the ray runs at 4.
        foreach (var side in needs.landPositionDetectAngleAndDistance)
            if (Physics.Raycast(new(new(x, height + 1, z), Way(turn + side.X)), out _, side.Y, Ground)) return false;
        return true;
    }

    /// <summary>
    /// Zero degrees points along +Z and 90 along +X.
    /// </summary>
    static Vector3 Way(float degrees) => new(MathF.Sin(degrees * MathF.PI / 180), 0, MathF.Cos(degrees * MathF.PI / 180));

    /// <summary>A building or another event that was put there.</summary>
    static bool IsPlaced(SceneObject? thing)
    {
        // A ray may hit a child, while the tag sits on the object above it, so the parents are
        // searched too.
        for (; thing is not null; thing = thing.parent) if (thing.tag == MapTags.Custom) return true;
        return false;
    }

    // ---- coming and going

    public void Perform() => Move(ProgressPerform());
    public void Disappear() => Move(ProgressDisappear());

    Routine Move(IEnumerator steps)
    {
        // Both have to end: a tween left over from the last movement would go on writing the scale
        // against the new one.
        _moving?.Stop();
        _scaling?.Kill();
        return _moving = StartRoutine(steps);
    }

    protected virtual IEnumerator ProgressPerform()
    {
        if (_collider is not null) _collider.enabled = true;
        SoundManager.Play2DSound(data.Flies ? "Map/flying_object_spawn" : "Map/ground_object_spawn");
        if (_animator?.IsShowAvailable() == true) yield return StartRoutine(_animator.Show());
        else yield return Scale(0, GetObjectScale(), PerformTime, Ease.OutElastic);
        // The animator's way in does not touch the scale, so the full size is set here for both
        // ways.
        if (viewT.IsAlive()) viewT.scale = new(GetObjectScale());
        yield return null;
    }

    protected virtual IEnumerator ProgressDisappear()
    {
        // Switched off first, so that it takes no taps while it vanishes; ProgressPerform switches
        // it on again.
        if (_collider is not null) _collider.enabled = false;
        if (_animator?.IsHideAvailable() == true) yield return StartRoutine(_animator.Hide());
        else yield return Scale(GetObjectScale(), 0, DisappearTime, Ease.InBack);
        yield return null;
        // The view is only switched off, not destroyed, because UnHideEvent may bring it back.
        if (viewT.IsAlive()) viewT.SetActive(false);
    }

    Tween Scale(float from, float to, float seconds, Ease ease)
        => _scaling = Tween.Run(owner, from, to, seconds, size => { if (viewT.IsAlive()) viewT.scale = new(size); }, ease);

    public virtual bool CheckShouldEndPerformance(float dt) => isReadyView && GetPosition().Length() > TooFar;

    public virtual void EndEvent()
    {
        // This routine is started outside Move, since it calls Move itself and would be stopped by
        // its own call.
        if (owner.isActive) StartRoutine(ProgressEndEvent());
        else owner.Destroy();                               // it has never been seen
    }

    IEnumerator ProgressEndEvent()
    {
        // A tap that used the event up has already started Disappear, so it is not played again.
        if (!gotAlready) yield return Move(ProgressDisappear());
        yield return null;
        owner.Destroy();
    }

    /// <summary>Keeps it out of sight while the player is down in the street.</summary>
    public void HideEvent()
    {
        isHiding = true;
        if (owner.isActive) Disappear();
    }

    public void UnHideEvent()
    {
        isHiding = false;
        // Disappear left the view switched off, so it must be active before Perform can show it.
        if (viewT.IsAlive()) viewT.SetActive(true);
        else Log.Error($"Destroies viewT found on unhide map event: {data._id} : {_objectAddress}");
        if (owner.IsAlive() && owner.isActive) Perform();
    }

    // ---- what it gives

    public virtual void OnClickMe(GenericTouch touch)
    {
        // While an answer is awaited, isReporting refuses a second tap, so one event is not asked
        // for twice.
        if (isReporting || gotAlready || MainSceneCore.IsBusy) return;
        isReporting = true;
        Disappear();
        // Events with codes are redeemed, the others trigger their rewards. Success and failure
        // both end in Collected, but only granted rewards raise userRedeemedCount.
        if (code1 is not null) ViewModel.Instance.Redeem(code1, code2, result =>
        {
            Collected();
            SceneController.HandleQrResult(result, data);
        }, Collected);
        else
        {
            AddressableService.Load<Sound>("Audio/Touch", clip => SoundManager.Play2DSound(clip));
            ViewModel.Instance.TriggerMapEvent(data, rewards =>
            {
                Collected();
                if (cMapEventHandle.HasInstance) cMapEventHandle.Instance.userRedeemedCount++;
                Common.HandleGetRewards(rewards ?? []);
            }, onError: Collected);
        }
    }

    /// <summary>It has been taken, also by one whom the server refuses: its place on the map is free again.</summary>
    void Collected() => (isReporting, gotAlready) = (false, true);
}

/// <summary>One that crosses the sky, and turns back where something is in its way for long.</summary>
public sealed class FlyEvent : MapEventObject
{
    /// <summary>
    /// Its own TooFar is needed: at 300 out and 60 up it starts about 306 from the origin, already
    /// past the 300 of the base class.
    /// </summary>
    const float _flyHeight = 60, Start = 300, Goal = 130, Speed = 10, Sight = 80, Wing = 15, Patience = 10, TooFar = 800;
    const int _layerMask = 1 << (int)Layer.MapFlying;

    SceneObject? _flyT;
    int _direction = 1;
    float _waitingTime;

    protected override void DecideEventSpawnPosition(SceneObject look)
    {
        static Vector3 Somewhere(float away, float angle) => new(MathF.Sin(angle) * away, _flyHeight, MathF.Cos(angle) * away);
        look.worldPosition = Somewhere(Start, Chance.Range(0f, MathF.Tau));
        // Start and goal are equally high, so the course is level. It is aimed at a point 130 from
        // the centre and therefore crosses the area around the player.
        look.LookAt(Somewhere(Goal, Chance.Range(0f, MathF.Tau)));
        look.Get<FlyEventHeightController>()?.Setup(_flyHeight);
        look.scale = default;
        Material.Of(look).throwsShadow = false;             // so high up it is too soft to be seen
        _flyT = look;
    }

    protected override void Frame()
    {
        if (!_flyT.IsAlive()) return;
        // Turning back flips only the sign of the movement; the view goes on facing the same way.
        var (way, side) = (_flyT.forward * _direction, _flyT.right * Wing);
        // Only the MapFlying layer blocks the way; houses are left to FlyEventHeightController,
        // which changes the height.
        bool IsBlocked(Vector3 shift) => Physics.Raycast(new(_flyT.worldPosition + shift, way), out _, Sight, _layerMask);
        if (!IsBlocked(default) && !IsBlocked(side) && !IsBlocked(-side))
        {
            _waitingTime = 0;
            _flyT.worldPosition += way * Speed * Host.Current.delta;
        }
        else if ((_waitingTime += Host.Current.delta) > Patience) (_direction, _waitingTime) = (-_direction, 0);
    }

    /// <summary>
    /// Asking also counts the time down, so dt must be the time since the last call. The count runs
    /// during loading too, and performTime must be set beforehand, as from 0 the first positive dt
    /// ends the event.
    /// </summary>
    public override bool CheckShouldEndPerformance(float dt)
        => performTime < 0 || (performTime -= dt) < 0 || isReadyView && GetPosition().Length() > TooFar;

    public override void EndEvent()
    {
        base.EndEvent();
        // Lowers the shared count at every call, so EndEvent must be called once per flying event.
        if (cMapEventHandle.HasInstance) cMapEventHandle.Instance.flyingEventCount--;
    }
}
