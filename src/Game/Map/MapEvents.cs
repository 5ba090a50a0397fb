using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>What drifts over the map and stands in its streets for a while.</summary>
public sealed class cMapEventHandle : ECS_SingleComponent<cMapEventHandle>
{
    public sealed class EventPipeline(float time, mMapEventData eventData)
    {
        public float time = time;
        public readonly mMapEventData eventData = eventData;
    }

    public mMapEvent? eventData;
    public List<mMapEventData> groundEventList = [];
    public List<MapEventObject> performingEvent = [];
    public List<EventPipeline> pipelineEvent = [];
    public int flyingEventCount, userRedeemedCount;
    public DateTime lastTime;
    public bool waitingCallBack;
}

/// <summary>Another cell of the earth: what was told for the last one no longer counts.</summary>
public sealed class flagClearEventDataOnCellIdChanged : ECS_Component;

public sealed class sSetupMapEvent : ECS_Systems
{
    public override void Excute()
    {
        if (cMapEventHandle.HasInstance) return;
        var handle = Pool.AddEntity("MapEventHandle").AddComponent<cMapEventHandle>();
        (handle.eventData, handle.groundEventList, handle.performingEvent, handle.pipelineEvent, handle.waitingCallBack, handle.flyingEventCount) = (null, [], [], [], false, 0);
    }
}

public sealed class sMapEventUpdate : ECS_Systems
{
    static cMapEventHandle Handle => cMapEventHandle.Instance;
    static bool Flies(mMapEventData entry) => entry.type is MapEventKind.map or MapEventKind.stage;

    public override void Excute()
    {
        if (cMapEventHandle.HasInstance && !MapSceneController.EventPause)
        {
            if (Handle.eventData is { } answer)
            {
                if (MayStart(answer) && GetAnRandomEvent() is { } chosen) Queue(answer.config, chosen);
                Advance(answer.config);
                if (Common.GetCurrentTime() >= Handle.lastTime.AddMinutes(answer.limitTime) || Pool.GetAccessComponentList<flagClearEventDataOnCellIdChanged>().Count > 0)
                    (Handle.eventData, Handle.groundEventList) = (null, []);
            }
            else Fetch();
            EndThoseThatAreDone();
        }
        var flags = Pool.GetAccessComponentList<flagClearEventDataOnCellIdChanged>();
        for (var i = flags.Count - 1; i >= 0; i--) Pool.ReleaseEntity(flags[i].Entity);
    }

    static void Fetch()
    {
        if (Handle.waitingCallBack) return;
        var asked = Handle;
        asked.waitingCallBack = true;
        ViewModel.Instance.GetMapEvents(answer =>
        {
            if (asked.Released) return;
            (asked.eventData, asked.waitingCallBack, asked.lastTime, asked.userRedeemedCount) = (answer, false, Common.GetCurrentTime(), answer.total);
            asked.groundEventList = answer.events.FindAll(entry => !Flies(entry));
        });
    }

    static bool HasRoomToFly(mMapEventConfig config) => Handle.flyingEventCount < config.max && Handle.pipelineEvent.Count < config.pipeline;

    static bool MayStart(mMapEvent answer)
        => Handle.performingEvent.Count < answer.limitCount - Handle.userRedeemedCount && Handle.performingEvent.Count < answer.config.maxEvent && (Handle.groundEventList.Count > 0 || HasRoomToFly(answer.config));

    public static mMapEventData? GetAnRandomEvent()
        => !HasRoomToFly(Handle.eventData!.config) && Handle.groundEventList.Count > 0 ? GetAnRandomGroundEvent() : Pick(Handle.eventData.events);
    public static mMapEventData? GetAnRandomGroundEvent() => Pick(Handle.groundEventList);

    static mMapEventData? Pick(List<mMapEventData> list)
    {
        var left = Random.Shared.NextSingle() * list.Sum(entry => entry.probVal);
        foreach (var entry in list)
            if ((left -= entry.probVal) <= 0) return entry;
        return list.LastOrDefault();
    }

    static void Queue(mMapEventConfig config, mMapEventData chosen)
    {
        if (Handle.pipelineEvent.Count >= config.pipeline || Flies(chosen) && !HasRoomToFly(config)) return;
        if (Flies(chosen)) Handle.flyingEventCount++;
        Handle.pipelineEvent.Add(new(config.minTime + Random.Shared.NextSingle() * (config.maxTime - config.minTime), chosen));
    }

    static void Advance(mMapEventConfig config)
    {
        for (var i = 0; i < Handle.pipelineEvent.Count; i++)
        {
            var waiting = Handle.pipelineEvent[i];
            if ((waiting.time -= GameDefine.logicTime) > 0) continue;
            Handle.pipelineEvent.RemoveAt(i--);
            var holder = new SceneObject(Flies(waiting.eventData) ? "FlyEventObject" : "MapEventObjectOnGround", MapObjectLayer.Instance.EventLayer);
            MapEventObject shown = Flies(waiting.eventData) ? holder.Add<FlyEvent>() : holder.Add<MapEventObject>();
            shown.CreateObject(waiting.eventData);
            shown.performTime = config.performTime;
            Handle.performingEvent.Add(shown);
        }
    }

    static void EndThoseThatAreDone()
    {
        for (var i = 0; i < Handle.performingEvent.Count; i++)
        {
            var shown = Handle.performingEvent[i];
            if (shown.IsAlive() && (shown.isReporting || shown.isHiding || !shown.gotAlready && !shown.CheckShouldEndPerformance(GameDefine.logicTime))) continue;
            if (shown.IsAlive()) shown.EndEvent();
            Handle.performingEvent.RemoveAt(i--);
        }
    }
}

/// <summary>One of them, standing in the street: tap it, and it gives what it has.</summary>
public class MapEventObject : Behaviour
{
    const float DisappearTime = 0.5f, PerformTime = 2.1f, TooFar = 300, Range = 200;
    const int Tries = 400, Obstacles = 1 << 0 | 1 << 10 | 1 << 16 | 1 << Layers.MapStructure;

    protected mMapEventData data = null!;
    protected SceneObject? view;
    (string, string)? _codes;
    bool _showsNothing;

    public float performTime;
    public bool gotAlready { get; private set; }
    public bool isReporting { get; private set; }
    public bool isHiding { get; private set; }
    bool Flies => data.type is MapEventKind.map or MapEventKind.stage;
    float Size => Flies ? 1.5f : 4;

    public virtual void CreateObject(mMapEventData record)
    {
        data = record;
        owner.SetActive(false);
        if (record.type is MapEventKind.stage or MapEventKind.groundStage)
        {
            if (record.data.code?.Split(',') is [var first, var second]) _codes = (first, second);
            else gotAlready = true;
        }
        var load = Scenes.Instantiate(record.address ?? "");
        load.Completed += done =>
        {
            if (done.made is not { } made) gotAlready = true;
            else if (!owner.IsAlive()) made.Destroy();
            else Appear(made);
        };
        if (!MapSceneController.CanDisplayByMapFilter(record.tags)) _showsNothing = true;
    }

    void Appear(SceneObject made)
    {
        view = made;
        made.SetParent(owner);
        owner.SetActive(true);
        if (!DecidePosition(made) || _showsNothing)
        {
            gotAlready = true;
            made.SetActive(false);
            return;
        }
        if (made.Get<Collider>() is null) made.Add<Collider>();
        if (data.media?.FirstOrDefault() is { Length: > 0 } media)
        {
            made.Get<UrlImageController>()?.Setup(media);
            made.Get<EventPlayVideo>()?.Setup(media);
        }
        made.layer = 10;
        made.tag = MapTags.Custom;
        (made.Get<ClickReactObject>() ?? made.Add<ClickReactObject>()).OnClick += OnClickMe;
        StartRoutine(Perform());
    }

    /// <summary>Somewhere around the player where nothing else stands.</summary>
    protected virtual bool DecidePosition(SceneObject look)
    {
        for (var left = Tries; left > 0; left--)
        {
            var at = new Vector3(Random.Shared.NextSingle() * 2 * Range - Range, 0.01f, Random.Shared.NextSingle() * 2 * Range - Range);
            if (at.Length() < 12 || VectorMapController.Instance.IsBuilt(at, 3) || Physics.Raycast(new(at + new Vector3(0, 500, 0), -Vector3.UnitY), out _, 510, Obstacles)) continue;
            look.worldPosition = at;
            look.angles = new(0, Random.Shared.NextSingle() * 360, 0);
            return true;
        }
        return false;
    }

    IEnumerator Perform()
    {
        SoundManager.Play2DSound(Flies ? "Map/flying_object_spawn" : "Map/ground_object_spawn");
        Tween.Run(owner, 0, Size, PerformTime, size => { if (view.IsAlive()) view!.scale = new(size); }, Ease.OutElastic);
        yield return Wait.Seconds(PerformTime);
    }

    protected IEnumerator Disappear()
    {
        if (!view.IsAlive()) yield break;
        Tween.Run(owner, Size, 0, DisappearTime, size => { if (view.IsAlive()) view!.scale = new(size); }, Ease.InBack);
        yield return Wait.Seconds(DisappearTime);
        if (view.IsAlive()) view!.SetActive(false);
    }

    public void OnClickMe(GenericTouch touch)
    {
        if (isReporting || gotAlready || MainSceneCore.IsBusy) return;
        isReporting = true;
        StartRoutine(Disappear());
        if (_codes is var (first, second)) ViewModel.Instance.Redeem(first, second, result =>
        {
            (isReporting, gotAlready) = (false, true);
            SceneController.HandleQrResult(result, data);
        });
        else
        {
            SoundManager.Play2DSound("Audio/Reward");
            ViewModel.Instance.TriggerMapEvent(data, rewards =>
            {
                (isReporting, gotAlready) = (false, true);
                if (cMapEventHandle.HasInstance) cMapEventHandle.Instance.userRedeemedCount++;
                Common.HandleGetRewards(rewards ?? []);
            });
        }
    }

    public virtual bool CheckShouldEndPerformance(float dt) => view.IsAlive() && view!.worldPosition.Length() > TooFar;
    public virtual void EndEvent() => StartRoutine(Leave());

    IEnumerator Leave()
    {
        if (!gotAlready) yield return StartRoutine(Disappear());
        yield return null;
        owner.Destroy();
    }

    public void HideEvent()
    {
        isHiding = true;
        StartRoutine(Disappear());
    }

    public void UnHideEvent()
    {
        isHiding = false;
        if (!view.IsAlive()) return;
        view!.SetActive(true);
        StartRoutine(Perform());
    }
}

/// <summary>One that crosses the sky, and turns back where the houses are too high.</summary>
public sealed class FlyEvent : MapEventObject
{
    const float FlyHeight = 60, Speed = 10, Sight = 80, Patience = 10, TooFar = 800;

    int _direction = 1;
    float _waitingTime;

    protected override bool DecidePosition(SceneObject look)
    {
        float from = Random.Shared.NextSingle() * MathF.Tau, to = Random.Shared.NextSingle() * MathF.Tau;
        var start = new Vector3(MathF.Sin(from) * 300, FlyHeight, MathF.Cos(from) * 300);
        look.worldPosition = start;
        look.LookAt(new(MathF.Sin(to) * 130, FlyHeight, MathF.Cos(to) * 130));
        look.scale = default;
        return true;
    }

    protected override void Frame()
    {
        if (!view.IsAlive()) return;
        var (way, side) = (view!.forward * _direction, view.right * 15);
        var isFree = !((Vector3[])[default, side, -side]).Any(shift => Physics.Raycast(new(view.worldPosition + shift, way), out _, Sight, 1 << Layers.MapStructure));
        if (isFree)
        {
            _waitingTime = 0;
            view.worldPosition += way * Speed * Host.Current.delta;
        }
        else if ((_waitingTime += Host.Current.delta) > Patience) (_direction, _waitingTime) = (-_direction, 0);
    }

    public override bool CheckShouldEndPerformance(float dt) => (performTime -= dt) < 0 || view.IsAlive() && view!.worldPosition.Length() > TooFar;

    public override void EndEvent()
    {
        base.EndEvent();
        if (cMapEventHandle.HasInstance) cMapEventHandle.Instance.flyingEventCount--;
    }
}
