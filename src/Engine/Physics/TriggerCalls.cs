namespace Engine;

/// <summary>Calls others when something comes into the trigger of its object, and when the last of it has left.</summary>
public sealed class TriggerCalls : Behaviour, ITrigger
{
    /// <summary>Only what has this tag counts; none means everything.</summary>
    public string wanted = "";
    public Calls entered = new(), left = new();

    readonly List<Collider> _inside = [];

    void ITrigger.TriggerEnter(Collider other)
    {
        if (wanted != "" && other.owner.tag != wanted && other.body?.owner.tag != wanted) return;
        _inside.Add(other);
        if (_inside.Count == 1) entered.Run();
    }

    void ITrigger.TriggerExit(Collider other)
    {
        if (_inside.Remove(other) && _inside.Count == 0) left.Run();
    }

    protected override void Disabled() => _inside.Clear();
}
