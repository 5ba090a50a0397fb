namespace VogTools.ECS.Framework;

/// <summary>A piece of game logic that walks the live lists it cares about.</summary>
public abstract class ECS_Systems : IntFloat
{
    public abstract void Excute();
}

/// <summary>Something that has just happened, until a system has answered it.</summary>
public abstract class ECS_Signal : ECS_Component;

/// <summary>
/// Answers each signal of one kind, and gives them all back: one that fails is not heard again, and holds up no other.
/// Signals of its own kind must not be raised meanwhile.
/// </summary>
public abstract class SignalSystem<TFlag> : ECS_Systems where TFlag : ECS_Signal, new()
{
    public sealed override void Excute()
    {
        var signals = Pool.GetAccessComponentList<TFlag>();
        if (signals.Count == 0) return;
        foreach (var signal in signals)
        {
            try { Hear(signal); }
            catch (Exception e) { Log.Error($"{GetType().Name} failed", e); }
        }
        GiveBack();
    }

    protected abstract void Hear(TFlag signal);

    /// <summary>A signal that stands on somebody's own entity goes alone.</summary>
    protected virtual void GiveBack() => Pool.ReleaseAllEntityWithComponent<TFlag>();
}

/// <summary>Systems in the order in which they run, with a timer for those who drive the group by themselves.</summary>
public class SystemsGroup : ECS_Systems
{
    public delegate bool RunChecker();

    readonly List<ECS_Systems> mGroup = [];

    public float totalTime { get; private set; }
    public float lastExcuteTime { get; private set; }
    public float excuteTime { get; private set; }
    public int step { get; private set; }

    /// <summary>One that fails is named in the log, and the next one runs.</summary>
    public override void Excute()
    {
        for (var i = 0; i < mGroup.Count; i++)
        {
            try { mGroup[i].Excute(); }
            catch (Exception e) { Log.Error($"{mGroup[i].GetType().Name} failed", e); }
        }
    }

    public virtual void AddSystem<T>() where T : ECS_Systems, new() => mGroup.Add(new T());
    public virtual void AddNonDuplicateSystem<T>() where T : ECS_Systems, new() { if (!ContainSystem(typeof(T))) AddSystem<T>(); }
    public virtual void AddSystemsGroup(SystemsGroup group) => mGroup.Add(group);
    public virtual bool ContainSystem(Type type) => mGroup.Exists(system => system.GetType() == type);
    public virtual void RemoveSystem(Type type) => mGroup.RemoveAll(system => system.GetType() == type);

    public void SetTimer(float howLongExcuteOnce)
    {
        excuteTime = howLongExcuteOnce;
        totalTime = lastExcuteTime = step = 0;
    }

    public void DelayTimer(float howLongDelay)
    {
        totalTime -= howLongDelay;
        lastExcuteTime -= howLongDelay;
    }

    public bool UpdateCall(float deltaTime) => UpdateCall(deltaTime, static () => true);

    /// <summary>Runs the steps that are due. A refused one answers false, and its time stays for later.</summary>
    public bool UpdateCall(float deltaTime, RunChecker checker)
    {
        totalTime += deltaTime;
        if (excuteTime <= 0)
        {
            if (!checker()) return false;
            Excute();
            return true;
        }
        lastExcuteTime += deltaTime;
        while (lastExcuteTime > excuteTime)
        {
            if (!checker()) return false;
            step++;
            Excute();
            lastExcuteTime -= excuteTime;
            if (excuteTime <= 0) break;                     // a member has switched the steps off
        }
        return true;
    }
}

/// <summary>A behaviour of the scene that runs with the systems: in their order, and not while they rest.</summary>
public abstract class MonoUpdater : Behaviour
{
    cMonoUpdate? _component;
    bool _run;

    protected override void Enabled() => _run = true;
    protected override void Disabled() => _run = false;

    protected override void FirstFrame()
    {
        _component = Pool.AddEntity("updater").AddComponent<cMonoUpdate>();
        _component.updater = this;
    }

    protected override void Destroyed()
    {
        if (_component is { Released: false } component && component.updater == this) Pool.ReleaseEntity(component.Entity);
    }

    public virtual void CallUpdate(float dt) { if (_run) OnUpdate(dt); }
    public abstract void OnUpdate(float dt);
}

public sealed class cMonoUpdate : ECS_Component
{
    public MonoUpdater updater = null!;
}

public sealed class sMonoUpdate : ECS_Systems
{
    public override void Excute()
    {
        var delta = Host.Current.delta;
        var live = Pool.GetAccessComponentList<cMonoUpdate>();
        for (var i = 0; i < live.Count; i++) live[i].updater.CallUpdate(delta);
    }
}
