namespace Streetlore;

public sealed class mChatJson : mRecord<mChatJson>
{
    public string? storyName;
    public List<mChatAddress> address = [];
    public List<mChatSpeech> speech = [];
}

public sealed class mChatSpeech : mRecord<mChatSpeech>
{
    public int index;
    public List<mChatNextIndex> nextIndex = [];
    public List<mChatAddress> address = [];
    public LocaleText title = null!;
    public LocaleText content = null!;
    public mVector3 camPos = null!;
    public mVector3 camRota = null!;
}

public sealed class mChatNextIndex : mRecord<mChatNextIndex>
{
    public int index;
    public LocaleText title = null!;
}

public sealed class mChatAddress : mRecord<mChatAddress>
{
    public string? addressName;
    public string? currentAnimation;
    public List<string?> animation = [];
    public mVector3 pos = null!;
    public mVector3 rota = null!;
    public mVector3 scale = null!;
}
