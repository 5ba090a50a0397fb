namespace Engine;

/// <summary>Tells how close words are: of those that exist, the closest is what somebody must have meant.</summary>
public static class Spelling
{
    /// <summary>How many letters one has to change, to add or to leave out.</summary>
    public static int Steps(string from, string to)
    {
        var row = Enumerable.Range(0, to.Length + 1).ToArray();
        for (var i = 1; i <= from.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= to.Length; j++)
                (diagonal, row[j]) = (row[j], Math.Min(Math.Min(row[j], row[j - 1]) + 1, diagonal + (from[i - 1] == to[j - 1] ? 0 : 1)));
        }
        return row[^1];
    }
}
