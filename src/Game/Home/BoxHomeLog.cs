/*
 * Writes notes about pieces and floor plans to the engine's log, and does nothing when the switch
 * is off.
 */
namespace Streetlore;

/// <summary>Tells those who build homes what happens on the floor. Silent unless <c>STREETLORE_LOG_HOME=1</c>.</summary>
public static class BoxHomeLog
{
    /// <summary>
    /// Read once, when the class is first used; a later change of the variable has no effect until
    /// the next start.
    /// </summary>
    static readonly bool IsOn = Environment.GetEnvironmentVariable("STREETLORE_LOG_HOME") == "1";

    public static void Log(string text) { if (IsOn) Engine.Log.Note(text); }

    public static void LogHomeSpace(List<List<int>> homeSpace)
    {
        if (IsOn) Engine.Log.Note(string.Join('\n', homeSpace.Select(row => string.Join(' ', row))));
    }

    public static void LogHomeObjDatas(List<BoxHomeObjData> list)
    {
        if (IsOn)
            foreach (var piece in list) Engine.Log.Note($"{piece._id} at {piece.posX} {piece.posH} {piece.posZ}, turned by {piece.rota}");
    }
}
