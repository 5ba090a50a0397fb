/*
 * Holds the connection constants and the two message records for games played in lockstep.
 */
#pragma warning disable CS8981 // "type" is what its messages call it
namespace Streetlore;

/// <summary>Ports and signal numbers of games that several players step through together.</summary>
public static class NetworkDefine
{
    /// <summary>
    /// The loopback address, which reaches only the machine itself.
    /// </summary>
    public const string ip = "127.0.0.1";
    public const int serverPort = 4444, clientPort = 6666, updPort = 9898;
    public const short playerSignal = 1001, serverSignal = 1002, playerJoin = 1003, gameStart = 1004,
        acceptYourJoin = 1005, setRandom = 1006;
}

public sealed record GameSignal
{
    /// <summary>
    /// The last name equals the number of kinds before it, 2, so new kinds belong in front of it.
    /// </summary>
    public enum type { noop, move, count }

    public int playerID, x, y, z, w;
    public type typeID;
    public bool bool1, bool2, bool3;

    public string Show() => $"[{playerID} : {typeID} : {x} : {y} : {z} : {w} : {bool1} : {bool2} : {bool3}]";
}

/// <summary>
/// A record, so two signals with equal fields are equal.
/// </summary>
public sealed record InputSignal
{
    public enum type { noop, move, count }

    public type signalType;
    public int x;
}
