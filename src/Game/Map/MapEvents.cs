/*
 * Brings short-lived events onto the map, with all their state kept in the one cMapEventHandle
 * that sSetupMapEvent makes. sMapEventUpdate asks the server for the events of the place and,
 * while the answer counts, draws one by weight, lets it wait a random time in pipelineEvent, then
 * turns it into an object in performingEvent until it is done. An answer that is too old, or told
 * for another cell, is dropped, and the next run that is not paused asks again. While
 * MapSceneController.EventPause holds, none of this moves on.
 */
namespace Streetlore;

/// <summary>What drifts over the map and stands in its streets for a while.</summary>
public sealed class cMapEventHandle : ECS_SingleComponent<cMapEventHandle>
{
    /// <summary>One that has been chosen and waits for its moment.</summary>
    public sealed class EventPipeline(float time, mMapEventData eventData)
    {
        /// <summary>
        /// Counts down to zero by GameDefine.logicTime a run, and only while there is an answer,
        /// since Advance needs its config.
        /// </summary>
        public float time = time;
        public readonly mMapEventData eventData = eventData;
    }

    /// <summary>What the server has told of this place.</summary>
    public mMapEvent? eventData;
    /// <summary>
    /// The entries of eventData that do not fly, kept apart so that one can be drawn when there is
    /// no more room in the air.
    /// </summary>
    public List<mMapEventData> groundEventList = [];
    public List<MapEventObject> performingEvent = [];
    public List<EventPipeline> pipelineEvent = [];
    /// <summary>Those in the air, and those that wait to be.</summary>
    public int flyingEventCount;
    /// <summary>
    /// Taken from the answer's total and held against its limitCount in MayStart.
    /// </summary>
    public int userRedeemedCount;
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
        handle.eventData = null;
        handle.groundEventList = [];
        handle.performingEvent = [];
        handle.pipelineEvent = [];
        handle.waitingCallBack = false;
        handle.flyingEventCount = 0;
    }
}

public sealed class sMapEventUpdate : ECS_Systems
{
    static cMapEventHandle Handle => cMapEventHandle.Instance;

    public override void Excute()
    {
        if (cMapEventHandle.HasInstance && !MapSceneController.EventPause)
        {
            if (Handle.eventData is { } answer)
            {
                if (MayStart(answer) && Choose(answer.config) is { } chosen) Queue(answer.config, chosen);
                Advance(answer.config);
                // With a limitTime of 5, an answer that came at 12:00 is dropped from 12:05 on.
                // Events that wait or perform stay in their lists.
                if (Common.GetCurrentTime() >= Handle.lastTime.AddMinutes(answer.limitTime)
                    || Pool.GetAccessComponentList<flagClearEventDataOnCellIdChanged>().Count > 0)
                    (Handle.eventData, Handle.groundEventList) = (null, []);
            }
            else Fetch();
            EndThoseThatAreDone();
        }
        // Stands outside the condition, so a flag lasts for one run at most, even during a pause.
        Pool.ReleaseAllEntityWithComponent<flagClearEventDataOnCellIdChanged>();
    }

    /// <summary>One that fails is not repeated: the map does without.</summary>
    static void Fetch()
    {
        if (Handle.waitingCallBack) return;
        // The handle is kept in a local because it may be released before the answer comes, and
        // the answer must not be written to another one.
        var asked = Handle;
        asked.waitingCallBack = true;
        ViewModel.Instance.GetMapEvents(answer =>
        {
            if (asked.Released) return;
            asked.waitingCallBack = false;
            asked.eventData = answer;
            asked.lastTime = Common.GetCurrentTime();
            asked.userRedeemedCount = answer.total;
            asked.groundEventList = answer.events.FindAll(entry => !entry.Flies);
        });
    }

    // ---- which one, and when

    static bool HasRoomToFly(mMapEventConfig config)
        => Handle.flyingEventCount < config.max && Handle.pipelineEvent.Count < config.pipeline;

    /// <summary>
    /// With a limitCount of 10 and 8 redeemed, a new one may start while fewer than 2 perform.
    /// Those that wait are not counted here.
    /// </summary>
    static bool MayStart(mMapEvent answer)
        => Handle.performingEvent.Count < answer.limitCount - Handle.userRedeemedCount
            && Handle.performingEvent.Count < answer.config.maxEvent && (Handle.groundEventList.Count > 0 || HasRoomToFly(answer.config));

    /// <summary>
    /// Without room to fly, the draw is made again among the ground events, so that a full sky does
    /// not hold them up.
    /// </summary>
    static mMapEventData? Choose(mMapEventConfig config)
    {
        var chosen = GetAnRandomEvent();
        return !HasRoomToFly(config) && Handle.groundEventList.Count > 0 ? GetAnRandomGroundEvent() : chosen;
    }

    public static mMapEventData? GetAnRandomEvent() => Pick(Handle.eventData!.events);
    public static mMapEventData? GetAnRandomGroundEvent() => Pick(Handle.groundEventList);

    /// <summary>
    /// Weights need not add up to 1. With weights 1 and 3, a draw of 0.5 gives 2; taking off 1
    /// leaves 1, taking off 3 goes below zero, so the second is chosen. The last entry catches what
    /// rounding may leave over.
    /// </summary>
    static mMapEventData? Pick(List<mMapEventData> list)
    {
        if (list.Count == 0) return null;
        var left = Chance.Range(0f, 1) * list.Sum(entry => entry.probVal);
        return list.Find(entry => (left -= entry.probVal) <= 0) ?? list[^1];
    }

    static void Queue(mMapEventConfig config, mMapEventData chosen)
    {
        // Ground events let MayStart pass even when the pipeline is full, so its length is tested
        // again here.
        if (Handle.pipelineEvent.Count >= config.pipeline || chosen.Flies && !HasRoomToFly(config)) return;
        // Counted now and not in Perform, so that those still waiting use up config.max too.
        if (chosen.Flies) Handle.flyingEventCount++;
        Handle.pipelineEvent.Add(new(Chance.Range(config.minTime, config.maxTime), chosen));
    }

    static void Advance(mMapEventConfig config)
    {
        for (var i = 0; i < Handle.pipelineEvent.Count; i++)
        {
            var waiting = Handle.pipelineEvent[i];
            if ((waiting.time -= GameDefine.logicTime) > 0) continue;
            // Stepping back keeps the entry that slides into this place from being skipped.
            Handle.pipelineEvent.RemoveAt(i--);
            Perform(waiting.eventData, config.performTime);
        }
    }

    static void Perform(mMapEventData data, float performTime)
    {
        var holder = new SceneObject(data.Flies ? "FlyEventObject" : "MapEventObjectOnGround", MapObjectLayer.Instance.EventLayer);
        MapEventObject shown = data.Flies ? holder.Add<FlyEvent>() : holder.Add<MapEventObject>();
        shown.CreateObject(data);
        shown.performTime = performTime;
        Handle.performingEvent.Add(shown);
    }

    static void EndThoseThatAreDone()
    {
        Handle.performingEvent.RemoveAll(shown =>
        {
            if (!shown.IsAlive()) return true;              // it found no place
            // One that is reporting or hiding is left alone. One that was got ends without
            // CheckShouldEndPerformance being asked.
            if (shown.isReporting || shown.isHiding || !shown.gotAlready && !shown.CheckShouldEndPerformance(GameDefine.logicTime))
                return false;
            shown.EndEvent();
            return true;
        });
    }
}
