/*
 * Keeps callbacks in lists by string key and runs them synchronously, in the order they
 * registered. Enum keys are turned into their names, so both kinds of key reach the same lists.
 */
namespace Streetlore;

public enum EventKeys { HpUpdate, OnHeal, OnItemAmountUpdated }

/// <summary>Tells widgets what changed, wherever they are. Only scenes that hold one hear anything.</summary>
public sealed class EventManager : SingletonBehaviour<EventManager>
{
    readonly Dictionary<string, List<Action<object[]>>> callbacks = [];

    public void Register(string key, Action<object[]> callback)
    {
        if (!callbacks.TryGetValue(key, out var list)) callbacks[key] = list = [];
        // A callback counts once per key, so a single Unregister removes it.
        if (!list.Contains(callback)) list.Add(callback);
    }

    public void Unregister(string key, Action<object[]> callback)
    {
        if (callbacks.TryGetValue(key, out var list) && list.Remove(callback) && list.Count == 0) callbacks.Remove(key);
    }

    public void Call(string key, params object[] args)
    {
        // Loops over a copy, since a callback that registers or unregisters under this key would
        // otherwise break the loop; one removed meanwhile is still called this time.
        if (callbacks.TryGetValue(key, out var list)) foreach (var callback in list.ToArray()) callback(args);
    }

    public void Register(EventKeys key, Action<object[]> callback) => Register(key.ToString(), callback);
    public void Unregister(EventKeys key, Action<object[]> callback) => Unregister(key.ToString(), callback);
    public void Call(EventKeys key, params object[] args) => Call(key.ToString(), args);

    /// <summary>Does nothing where the scene has no event manager.</summary>
    public static void Raise(EventKeys key, int value) => Raise(key.ToString(), value);
    /// <summary>
    /// Listeners find the value as a boxed int in args[0].
    /// </summary>
    public static void Raise(string key, int value) { if (HasInstance) Instance.Call(key, value); }
}
