/*
 * Carries words to whatever answers them, either within one prop or across the whole scene. For a
 * prop, Send puts a signal into the pool, and sReactionSignalFromPropPart passes it to the prop's
 * answers and releases it. For the scene, each BroadCastMessageReactor lists itself under its word
 * in a shared table; sReactBroadCastMessage calls those listed, and sClearBroadcastMessage then
 * removes the words that were heard. The clearing must run after the answering.
 */
namespace Streetlore;

/// <summary>On a thing of the scene: what it does at which word.</summary>
public sealed class MessageReactor : Behaviour
{
    public readonly Dictionary<string, Action> Reacts = [];

    /// <summary>
    /// Adds to what is there, so two actions registered for one word both run, in that order.
    /// </summary>
    public void RegReact(string message, Action action) => Reacts[message] = Reacts.GetValueOrDefault(message) + action;
    public void TryReact(string message) => Reacts.GetValueOrDefault(message)?.Invoke();
}

/// <summary>Answers one message of its prop.</summary>
public abstract class PropMessageReactor : Behaviour
{
    public string _reactionTriggerMessage = "";
    protected cProp? myProp;
    protected cPropPart? myPart;

    public virtual void Setup(cProp prop, cPropPart part)
    {
        (myProp, myPart) = (prop, part);
        // Read once, so the word must be set before Setup; changing the field later does not move
        // the registration.
        var word = _reactionTriggerMessage;
        prop.Answer(owner, word, OnReaction);
        Log.Note($"Reg reaction message: {word}\n{prop.partSignalReactor.ContainsKey(word)} : {prop.propName}");
    }

    public abstract void OnReaction();
    /// <summary>For buttons, and moments of an animation.</summary>
    public void TriggerReaction() => OnReaction();

    /// <summary>The part hears the word in its next frame; its status may be waiting for it.</summary>
    protected void TellPart(string? word) { if (myPart is { Released: false }) myPart.monoMessageToPart = word; }
}

public sealed class flagReactionSignalFromPropPart : ECS_Signal
{
    public cProp prop = null!;
    public string signal = "";

    /// <summary>
    /// Each call makes an entity of its own, so a word sent twice is answered twice.
    /// </summary>
    public static void Send(string from, cProp prop, string signal)
    {
        var own = Pool.AddEntity(from).AddComponent<flagReactionSignalFromPropPart>();
        (own.prop, own.signal) = (prop, signal);
    }
}

public sealed class sReactionSignalFromPropPart : ECS_Systems
{
    public override void Excute()
    {
        var signals = Pool.GetAccessComponentList<flagReactionSignalFromPropPart>();
        if (signals.Count == 0) return;
        foreach (var one in signals.ToArray())              // an answer may say the next word, which waits for the next frame
        {
            var answers = one.prop.partSignalReactor;
            var isKnown = answers.TryGetValue(one.signal, out var tables);
            Log.Note($"Try react to message: {one.signal}\n{answers.Count} : {isKnown}\n{isKnown} : {one.prop.propName}");
            // The copy lets an answer change the list while it is being walked. A word that nobody
            // knows is only logged and then released like the others.
            foreach (var table in tables?.ToArray() ?? []) if (table.IsAlive()) table.TryReact(one.signal);
            // An answer may have released the signal already.
            if (!one.Released) Pool.ReleaseEntity(one.Entity);
        }
    }
}

// ---- words for the whole scene

/// <summary>Answers one word that anybody says to everybody.</summary>
public class BroadCastMessageReactor : Behaviour
{
    /// <summary>
    /// Shared by all reactors and kept until AllRelease, so each must be taken out when its
    /// component is released.
    /// </summary>
    static readonly Dictionary<string, List<cBroadCastMessageReactor>> allReactors = [];

    public string _toReactBroadCastMessage = "";
    cBroadCastMessageReactor? _component;
    /// <summary>
    /// The word it is really listed under; Release needs it, as the public field may have changed
    /// since.
    /// </summary>
    string _registered = "";

    protected override void FirstFrame() => Setup();

    /// <summary>Call it before the first frame, in which the reactor registers.</summary>
    public void SetToReactBroadCastMessage(string msg) => _toReactBroadCastMessage = msg;

    public virtual void Setup()
    {
        _component = Pool.AddEntity("BroadCastReaction_" + owner.name).AddComponent<cBroadCastMessageReactor>();
        _component.reactor = this;
        _registered = _toReactBroadCastMessage;
        if (!allReactors.TryGetValue(_registered, out var list)) allReactors[_registered] = list = [];
        list.Add(_component);
    }

    public virtual void Release(cBroadCastMessageReactor component)
    {
        // After AllRelease there is no list left to find, and a late release simply does nothing.
        if (component == _component && allReactors.TryGetValue(_registered, out var list)) list.Remove(component);
    }

    public virtual void Reaction() { }

    protected override void Destroyed()
    {
        // Releasing the entity leads through the component's OnRelease to Release, which takes the
        // reactor off its list. The check avoids a second release if the entity went first.
        if (_component is { Released: false } own && own.reactor == this) Pool.ReleaseEntity(own.Entity);
    }

    public static void TryReact(string message)
    {
        // Works on a copy, since a reaction may create or destroy reactors of the same word; those
        // that died meanwhile are skipped.
        foreach (var one in allReactors.GetValueOrDefault(message)?.ToArray() ?? []) if (one.reactor.IsAlive()) one.reactor.Reaction();
    }

    public static void AllRelease() => allReactors.Clear();
}

public sealed class cBroadCastMessageReactor : ECS_Component
{
    public BroadCastMessageReactor reactor = null!;

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        reactor.Release(this);
    }
}

public sealed class flagBroadCastMessage : ECS_Signal
{
    public string message = "";
    /// <summary>One that is said while others are being answered waits for the next tick.</summary>
    public bool heard;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        // Without this, a reused component could still count as heard and be cleared before anyone
        // answered it.
        heard = false;
    }

    public static void Send(string from, string message) => Pool.AddEntity(from).AddComponent<flagBroadCastMessage>().message = message;
}

public sealed class sReactBroadCastMessage : ECS_Systems
{
    public override void Excute()
    {
        var words = Pool.GetAccessComponentList<flagBroadCastMessage>();
        if (words.Count == 0) return;
        // All are marked before the first answer. If answering A sends B, B is neither marked nor
        // in the copy below, so the clearing removes A alone and B is answered in the next run.
        foreach (var word in words) word.heard = true;
        foreach (var word in words.ToArray()) BroadCastMessageReactor.TryReact(word.message);
    }
}

/// <summary>
/// Ends the life of a broadcast: a word left in the pool would be answered again at each run.
/// </summary>
public sealed class sClearBroadcastMessage : ECS_Systems
{
    public override void Excute()
    {
        var words = Pool.GetAccessComponentList<flagBroadCastMessage>();
        if (words.Count > 0)
            foreach (var word in words.ToArray()) if (word is { heard: true, Released: false }) Pool.ReleaseEntity(word.Entity);
    }
}
