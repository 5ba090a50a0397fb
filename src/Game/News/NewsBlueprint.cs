using System.Numerics;

namespace Streetlore;

// How broadcasts are written down before they are published: in the names that they will travel with.

[Record]
public sealed class NewsBlueprint
{
    public string _id = "", timeLineName = "";
    public int endLoopIndex;
    public bool auto, loop;
    public List<NewsAddressObject> newsAddressObject = [];
    public List<NewsIndex> index = [];
}

[Record]
public sealed class NewsAddressObject
{
    public string name = "", newsAddressName = "";
    public Vector3 pos, rota, scale;
}

[Record]
public sealed class NewsIndex
{
    public List<NewsAnimation> animation = [];
    public List<NewsTimeLine> timeLine = [];
    public bool disableAllTimeLine, auto;
    public string title = "", content = "";
}

[Record]
public sealed class NewsAnimation { public string name = "", trigger = ""; }

[Record]
public sealed class NewsTimeLine
{
    public string name = "";
    public bool enable = true;
}

[Record]
public sealed class UploadNews
{
    public string newsName = "";
    public NewsBlueprint newsData = new();
}

/// <summary>Broadcasts that wait in a template until they are published.</summary>
public sealed class NewsDatabase : Behaviour { public List<UploadNews> newsData = []; }
