/*
 * Holds the speeches, positions and choices of a chat story. Fields marked WhenSet stay null when
 * the key is missing or null, lists included, so check them before looping.
 */
namespace Streetlore;

// Story files: the editor writes them, and what it leaves out stays out.

public sealed class mChatJson : mRecord<mChatJson>
{
    public string? storyName;
    [WhenSet] public List<mChatAddress>? address;
    [WhenSet] public List<mChatSpeech>? speech;
}

public sealed class mChatSpeech : mRecord<mChatSpeech>
{
    public int index;
    [WhenSet] public List<mChatNextIndex>? nextIndex;
    [WhenSet] public List<mChatAddress>? address;
    [WhenSet] public LocaleText? title;
    [WhenSet] public LocaleText? content;
    [WhenSet] public mVector3? camPos;
    [WhenSet] public mVector3? camRota;
}

public sealed class mChatNextIndex : mRecord<mChatNextIndex>
{
    public int index;
    [WhenSet] public LocaleText? title;
}

public sealed class mChatAddress : mRecord<mChatAddress>
{
    public string? addressName;
    public string? currentAnimation;
    /// <summary>
    /// Elements must be texts or null; anything else makes the whole parse fail.
    /// </summary>
    [WhenSet] public List<string?>? animation;
    [WhenSet] public mVector3? pos;
    [WhenSet] public mVector3? rota;
    [WhenSet] public mVector3? scale;
}
