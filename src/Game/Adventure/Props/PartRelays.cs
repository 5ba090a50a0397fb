/*
 * Carries short words from timelines, triggers, sphere casts and thrown items to the parts of
 * props. PartRelay does the routing: DoorOf climbs from a thing to its PropPart and looks there
 * for a PropPartReactToTimeline, and the type picks which of its methods gets the msg. Named
 * things are first looked up in the TimeLineController.
 * PropComponent_SetThrowItemCreatePropMessage needs no door: it compares the item with its actions
 * and speaks through its own part. Components that keep a part get it in Setup, so Setup has to
 * run before a word arrives.
 */
using System.Collections;

namespace Streetlore;

/// <summary>The door of a part for those who are no part of its prop: timelines, triggers, things elsewhere.</summary>
public sealed class PropPartReactToTimeline : PropPartMonoComponent
{
    public List<SceneObject> objects = [];
    cPropPart _myPart = null!;

    public override void Setup(cPropPart partComponent)
    {
        _myPart = partComponent;
        // Without a timeline controller at this moment the objects are not registered, and this
        // class does not try again.
        TimeLineController.Here?.AddObjectsToTimeLine(objects, "prop");
    }

    public override void OnUpdate(float deltaTime) { }

    public void PartReactionFromTimeLine(string msg) => _myPart.TellProp(msg, "TimelineMsgToPropSignal_");
    /// <summary>
    /// Sets the word on the part itself, while PartReactionFromTimeLine hands it to the prop
    /// through TellProp.
    /// </summary>
    public void KeyToTriggerFromTimeLine(string msg) => _myPart.monoMessageToPart = msg;
    public void BroadCastFromTimeLine(string msg) => flagBroadCastMessage.Send("BroadCastFromWayPoint", msg);
}

/// <summary>How a word gets to a part that somebody points at.</summary>
public static class PartRelay
{
    static PropPartReactToTimeline? DoorOf(SceneObject? thing)
    {
        if (!thing.IsAlive() || TouchManager.Above<PropPart>(thing) is not { } part) return null;
        // The door may sit on the object of any script of the part, not just on the thing pointed
        // at; the first one found is used.
        return part.Scripts<PropPartMonoComponent>(part.components)
            .Select(script => script.owner.Get<PropPartReactToTimeline>()).FirstOrDefault(found => found is not null);
    }

    /// <summary>Through the part's door. Things without one hear nothing.</summary>
    public static void Deliver(SceneObject? thing, string type, string msg)
    {
        if (type == "key") DoorOf(thing)?.KeyToTriggerFromTimeLine(msg);
        else if (type == "partReaction") DoorOf(thing)?.PartReactionFromTimeLine(msg);
    }

    /// <summary>To a thing that the scene's timelines know by this name.</summary>
    public static void Deliver(string name, string type, string msg)
    {
        if (!TimeLineController.HasInstance || TimeLineController.Instance.FindObject(name) is not { } thing) return;
        // Goes to the thing's own Animator, so it needs neither a part nor a door.
        if (type == "ani") thing.Get<Animator>()?.SetTrigger(msg);
        else if (type == "broadCastMsg") DoorOf(thing)?.BroadCastFromTimeLine(msg);
        else Deliver(thing, type, msg);
    }

    public static IEnumerator ToNamed(string name, string type, string msg)
    {
        // The name is looked up after this wait, so the thing has to be known then, not when the
        // routine starts.
        yield return Wait.PhysicsStep;
        Deliver(name, type, msg);
    }
}

public sealed class PropMessageReactor_HitOhterByName : PropMessageReactor
{
    public string type = "", name = "", msg = "";
    public override void OnReaction() { if (type is "ani" or "key" or "partReaction") StartRoutine(PartRelay.ToNamed(name, type, msg)); }
}

/// <summary>Tells everything that lies before it.</summary>
public sealed class PropMessageReactor_HitOhterByDistance : PropMessageReactor
{
    public SceneObject t = null!;
    public float sphereRadius = 0.5f;
    public string type = "", msg = "";

    public override void OnReaction()
    {
        var ahead = new Ray(t.worldPosition, owner.forward);
        // Each hit is delivered by itself, so a part reached by two hits hears the word twice.
        // Types other than "key" and "partReaction" have no effect on this way.
        foreach (var hit in Physics.SphereCastAll(ahead, sphereRadius)) PartRelay.Deliver(hit.owner, type, msg);
    }
}

/// <summary>Tells whoever comes in.</summary>
public sealed class TriggerCollisionToMsg : Behaviour, ITrigger
{
    public string type = "", msg = "";
    public void TriggerEnter(Collider other) => PartRelay.Deliver(other.owner, type, msg);
}

[Record]
public sealed class ThrowItemCreatePropMessage
{
    public List<PropAction.PropActionAttribute> conditions = [];
    public PropAction.ResponseOnItem itemResult;
    public string propMessage = "";
}

/// <summary>Says one word or another, by what is thrown at it.</summary>
public sealed class PropComponent_SetThrowItemCreatePropMessage : PropPartMonoComponent
{
    public Collider throwReactCollider = null!;
    public Sound? triggerSuccessSoundEffect;
    public Template? triggerSuccessParticleEffect;
    public SceneObject? triggerSuccessParticleEffectPosition;
    public List<ThrowItemCreatePropMessage> actions = [];
    public bool _activated = true;
    cPropPart _part = null!;

    public override void Setup(cPropPart partComponent)
    {
        _part = partComponent;
        throwReactCollider.owner.GetOrAdd<ThrowReactor>().React += (item, _, _) => OnThrown(item);
    }

    public override void OnUpdate(float deltaTime) { }
    public void SetActivated(bool on) => _activated = on;

    /// <summary>
    /// While switched off no action matches, and OnThrown ends before anything happens.
    /// </summary>
    public bool CheckReact(ThrowItemCreatePropMessage action, PickingItemData item)
        => _activated && ItemAttributesChecker.CheckReact(item.itemAttributes, action.conditions);
    public static bool ValidateValue(int properties, int targetValue, GameDefine.Check check)
        => ItemAttributesChecker.ValidateValue(properties, targetValue, check);
    public void SendPropMessage(string message) => _part.TellProp(message, "FromPartSignalFrom_PartComponentReactToThrowItem");

    void OnThrown(cPickingItem item)
    {
        var data = item.itemData;
        // The first match in list order wins, so narrow conditions belong before wide ones.
        // Without a match the item is left alone.
        if (actions.Find(action => CheckReact(action, data)) is not { } action) return;
        SendPropMessage(action.propMessage);
        SoundManager.Play2DSound(triggerSuccessSoundEffect);
        if (triggerSuccessParticleEffect is { } effect && triggerSuccessParticleEffectPosition is { } place)
            effect.Make(place).DestroyIn(5);
        var taken = action.itemResult == PropAction.ResponseOnItem.TakeTheThrowItem;
        // By now word, sound and effect are out. An item that is already released does not go to
        // the pool a second time, and it is not reported either.
        if (taken && item.Released) return;
        if (taken) Pool.ReleaseEntity(item.Entity);
        PlayerActionRecord.ReportItemReactOnPropPart(_part.Prop.pointId, _part.PartKey, data.pickingItemName, taken, action.propMessage);
    }
}
