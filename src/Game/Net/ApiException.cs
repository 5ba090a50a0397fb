namespace Streetlore;

/// <summary>The server has understood, and says no.</summary>
public sealed class ApiException(mApiResponse res) : Exception
{
    public readonly mApiResponse apiResponse = res;

    /// <summary>What the player is told.</summary>
    public string GetMessage()
        => apiResponse.message?.GetValue() is { Length: > 0 } text ? text : apiResponse.message_name is { Length: > 0 } name ? name
            : "unknown_error".Tr();
}
