/*
 * Carries a news message as data without logic of its own. The message owns one data record, which
 * places named objects by position, rotation and scale, and holds a list of index entries. Each
 * entry pairs a title and content with the animations and timelines listed for it.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mNewsMessage : mRecord<mNewsMessage>
{
    [Key("newsName")] public string? NewsName;
    /// <summary>
    /// Null until something fills it, in spite of its type, so a message built by hand needs it set
    /// before use.
    /// </summary>
    [Key("newsData")] public mNewsMessageData NewsData = null!;
    [Key("images")] public List<string?> Images = [];
}

public sealed class mNewsMessageData : mRecord<mNewsMessageData>
{
    public string? _id;
    public int endLoopIndex;
    public string? timeLineName;
    public bool auto;
    public bool loop;
    public List<mNewsMessageAddressObject> newsAddressObject = [];
    public List<mNewsMessageIndex> index = [];
}

public sealed class mNewsMessageAddressObject : mRecord<mNewsMessageAddressObject>
{
    public string? name;
    public string? newsAddressName;
    public Vector3 pos;
    public Vector3 rota;
    public Vector3 scale;
}

public sealed class mNewsMessageIndex : mRecord<mNewsMessageIndex>
{
    public List<mNewsMessageAnimation> animation = [];
    public List<mNewsMessageTimeLine> timeLine = [];
    public bool disableAllTimeLine;
    public string? title;
    public string? content;
    public bool auto;
}

public sealed class mNewsMessageAnimation : mRecord<mNewsMessageAnimation>
{
    public string? name;
    public string? trigger;
}

public sealed class mNewsMessageTimeLine : mRecord<mNewsMessageTimeLine>
{
    public string? name;
    /// <summary>
    /// Starts as true, unlike the other flags of these records, which start as false.
    /// </summary>
    public bool enable = true;
}
