namespace Streetlore;

/// <summary>What the rest of the game wants of the home while its scene is open.</summary>
public interface IOpenHome
{
    /// <summary>The player's own room as it was loaded.</summary>
    mBoxHomeProfileData? ownRoom { get; }

    /// <summary>Says something over the room, where the usual popups are not seen.</summary>
    void Confirm(string title, string content, string confirmText, Action? confirmed);
}

public static class OpenHome
{
    /// <summary>Null while the home's scene is not open.</summary>
    public static IOpenHome? current;
}
