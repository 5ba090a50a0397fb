namespace Streetlore.Server.Entries;

// campaigns.json: missions, photo walks, votes, pages, and what drifts over the map.

public sealed class CampaignsFile
{
    public List<Campaign> missions = [];
    public List<PhotoCampaign> photoCampaigns = [];
    public List<CheckIn> checkIns = [];
    public List<CampaignPage> pages = [];
    [Needed] public MascotVote vote = new();
    [Needed] public SongVote songVote = new();
    public List<Banner> banners = [];
    public List<Info> infos = [];
    public List<Notice> notices = [];
    /// <summary>Buildings of their own for what has a pin: by the kind of place, or by a partner's model.</summary>
    public Dictionary<string, MapHouse> houses = [];
    public List<MapEvent> mapEvents = [];
}

[KnownAs("campaign")]
public sealed class Campaign : Named
{
    public Words? about;
    [Names("template"), Needed] public string model = "";
    [Needed] public int order;
    /// <summary>Opens for so many days, again and again. What players have done in it stays done.</summary>
    [Needed] public int endDays = 1;
    [Needed] public List<Mission> missions = [];
    [Names("group of stars")] public string fans = "";
}

[KnownAs("mission")]
public sealed class Mission : Named
{
    [Needed] public Words about = new();
    [Names("item"), Needed] public Amounts needs = Amounts.None;
    [Needed] public Amounts rewards = Amounts.None;
    /// <summary>For each player, and for all together.</summary>
    public int? limit;
    public int? worldLimit;
    public MissionPeriod? period;
    /// <summary>Waits until another one unlocks it.</summary>
    public bool locked;
    [Names("mission")] public List<string> unlocks = [];
    /// <summary>Only for members of these.</summary>
    [Names("partner")] public List<string> members = [];
}

/// <summary>When its limit begins anew.</summary>
public enum MissionPeriod { permanent, daily }

[KnownAs("photo walk")]
public sealed class PhotoCampaign : Named
{
    [Needed] public Words about = new();
    [Needed] public Words terms = new();
    [Names("template"), Needed] public string model = "";
    [Needed] public int order;
    /// <summary>Opens for so many days, again and again.</summary>
    public int endDays = 30;
    /// <summary>What the judge says to a picture that she has praised before.</summary>
    [Needed] public Words seen = new();
    [Needed] public List<FormField> form = [];
    [Needed] public List<PhotoMission> missions = [];
}

public sealed class PhotoMission : Named
{
    [Needed] public Words about = new();
    public int limit = 1;
    [Needed] public Amounts rewards = Amounts.None;
    /// <summary>Instead of the walk's own.</summary>
    public List<FormField>? form;
    /// <summary>How the judge praises a picture, to those who may send another one.</summary>
    public Words? note;
}

public sealed class FormField
{
    [Needed] public string name = "";
    [Needed] public FieldKind type;
    [Needed] public Words title = new();
    public int many = 1;
    public List<Choice> choices = [];
    public bool optional;
}

public enum FieldKind { text, textLarge, textDate, @float, dropDown, staticText, uploadImage }

public sealed class Choice : Words
{
    [Needed] public string id = "";
}

[KnownAs("check-in")]
[Notes("about")]
public sealed class CheckIn : Named
{
    [Names("template"), Needed] public string sticker = "";
    [Needed] public Amounts rewards = Amounts.None;
}

[KnownAs("page")]
public sealed class CampaignPage : Named
{
    /// <summary>Read before the door of a house that has it on its board.</summary>
    [Needed] public Words about = new();
    /// <summary>Where its icon stands on the map's screen; without a place it has none.</summary>
    public List<int>? at;
    [Names("template"), Needed] public string model = "";
    /// <summary>A page of this server, for those who read it on a board in the street.</summary>
    public string link = "";
    /// <summary>In the older form, and in the newer one.</summary>
    public List<PageBlock> pages = [];
    public List<PageBlock> blocks = [];
}

[Silent]
public sealed class PageBlock : Words
{
    [Needed] public BlockKind type;
    [Names("template")] public string model = "";
    /// <summary>Only for those who read this language: a riddle, or a pun.</summary>
    public Language? only;
    public PageMember? member;
    public bool bold;
    public int height;
    public List<Words> from = [];
    public List<Words> to = [];
    [Names("book")] public string book = "";
    /// <summary>A press on it is as good as a scan; without a model it shows the sticker itself.</summary>
    [Names("code")] public string code = "";
    public List<PagePicture> images = [];
    public List<PageButton> buttons = [];

    internal override IEnumerable<string> languages => only is { } own ? [$"{own}"] : base.languages;
}

public enum Language { zh, en }

/// <summary>Whoever is in a partner's book sees another picture over the block's own.</summary>
public sealed class PageMember
{
    [Names("partner"), Needed] public string partner = "";
    [Needed] public string record = "";
    [Names("template"), Needed] public string model = "";
    /// <summary>What its form asks for, and how it thanks.</summary>
    [Needed] public Words form = new();
    [Needed] public Words thanks = new();
    /// <summary>For the first number that somebody fills in.</summary>
    [Needed] public Amounts rewards = Amounts.None;
}

public enum BlockKind { text, image, date, padding, catalog, images }

public sealed class PagePicture
{
    [Names("template"), Needed] public string model = "";
    [Needed] public int width;
    [Needed] public int height;
    [Names("code")] public string code = "";
}

public sealed class PageButton : Opener
{
    /// <summary>Beside the others of its row.</summary>
    public int width = 1;
    /// <summary>Leads on only for those whose e-mail is known. The others are asked for it in these words.</summary>
    public Words? needsEmail;

    internal bool opensPage => open is Opening.web or Opening.webview;
    internal bool joins => open == Opening.linkMember;
}

// ---- votes

public sealed class MascotVote : Named
{
    [Needed] public Words about = new();
    [Names("partner"), Needed] public string partner = "";
    [Needed] public Words start = new();
    [Needed] public Words choose = new();
    [Needed] public Words send = new();
    [Needed] public VoteQuestion confirm = new();
    [Needed] public Words voted = new();
    [Needed] public Words done = new();
    [Needed] public Words next = new();
    [Needed] public VoteGifts gifts = new();
    [Needed] public List<Candidate> candidates = [];
    [Needed] public Amounts partnerRewards = Amounts.None;
    [Needed] public Amounts rewards = Amounts.None;
}

public sealed class VoteQuestion
{
    public Words? title;
    public Words? text;
    public Words? yes;
    public Words? no;
}

public sealed class VoteGifts
{
    public Words? title;
    public Words? fromPartner;
    public Words? fromGame;
    public Words? redeem;
}

[Notes("about")]
public sealed class Candidate : Named
{
    [Names("template"), Needed] public string model = "";
    /// <summary>Two.</summary>
    [Needed] public List<string> colors = [];
}

public sealed class SongVote : Named
{
    [Needed] public Words about = new();
    [Names("item"), Needed] public List<string> songs = [];
    [Needed] public int min;
    [Needed] public int max;
    /// <summary>Opens for so many days, again and again.</summary>
    [Needed] public int endDays = 1;
    public Words? shelf;
    public Words? title;
    public Words? info;
    public Words? confirmTitle;
    public Words? confirm;
    public Words? closed;
    /// <summary>Whoever comes to this one reads about the vote first.</summary>
    [Names("stage")] public string stage = "";
}

// ---- what pops up, and what hangs over the map

[KnownAs("banner")]
[Notes("about")]
public sealed class Banner : Named, IReferring
{
    [Needed] public Words button = new();
    public Opening? open;
    public string data = "";

    public IEnumerable<(string Kind, string Name)> References() => Opener.Lead(open, data);
}

public sealed class Info : Named
{
    [Needed] public Words about = new();
    /// <summary>Comes by itself the first time.</summary>
    public bool opensOnce;
}

/// <summary>Pictures that come up with a page.</summary>
public sealed class Notice
{
    [Needed] public string page = "";
    public bool once;
    [Needed] public List<NoticePicture> images = [];
}

[Notes("about")]
public sealed class NoticePicture : Named, IReferring
{
    public Words? button;
    public Opening? open;
    public string data = "";

    public IEnumerable<(string Kind, string Name)> References() => Opener.Lead(open, data);
}

public sealed class MapHouse
{
    [Names("template"), Needed] public string look = "";
    /// <summary>In metres: its pin stands on the roof.</summary>
    [Needed] public double height;
    /// <summary>What is written on it, where it has no partner's name. A neighbourhood may have several, and each has its own.</summary>
    public List<Words> titles = [];
    public List<string> pictures = [];
    public List<string> films = [];
    public string music = "";
}

/// <summary>Drifts over the map, and has a look in content/map/events.</summary>
[Notes("about")]
public sealed class MapEvent : Named, IReferring
{
    [Needed] public MapEventKind kind;
    /// <summary>How often it comes, beside the others.</summary>
    [Needed] public int weight;
    public Amounts rewards = Amounts.None;
    [Names("stage")] public string stage = "";
    public List<string> media = [];

    public string look => "map/events/" + name;
    public IEnumerable<(string Kind, string Name)> References() => [("template", look)];
}

public enum MapEventKind { map, stage, ground, groundStage }
