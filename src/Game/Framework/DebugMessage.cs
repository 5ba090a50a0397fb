namespace VogTools.Debug;

/// <summary>The last messages for those who test on a device.</summary>
public sealed class DebugMessage
{
    const int Most = 100;

    static DebugMessage? _instance;
    readonly Queue<string> _message = new();
    string? _shown;                                         // asked for in every step, and rarely another

    static DebugMessage Instance => _instance ??= new();

    public static void Log(string message)
    {
#if DEBUG
        Engine.Log.Note(message);
#endif
        Instance._shown = null;
        Instance._message.Enqueue(message);
        if (Instance._message.Count > Most) Instance._message.Dequeue();
    }

    /// <summary>The newest first, each on a line of its own.</summary>
    public static string Show() => Instance._shown ??= string.Concat(Instance._message.Reverse().Select(message => "\n" + message));

    public static void Clear() => Kill();
    public static void Kill() => _instance = null;
}

/// <summary>Shows the newest messages over the game.</summary>
public sealed class DebugMessageUI : Behaviour
{
    public Text? textField;

    protected override void FirstFrame() => textField ??= owner.Get<Text>();
    protected override void PhysicsStep() { if (textField is not null) textField.text = DebugMessage.Show(); }
    protected override void Destroyed() => DebugMessage.Kill();
}
