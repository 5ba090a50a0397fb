namespace Streetlore.Server.Entries;

// news.json: the morning's paper, and the hen's broadcasts.

public sealed class NewsFile
{
    public List<Article> news = [];
    public List<Show> shows = [];
}

public sealed class Article : Telling
{
    [Needed] public string name = "";
    [Names("template"), Needed] public string model = "";
    public List<ArticleBlock> blocks = [];
    /// <summary>Of this server, instead of blocks.</summary>
    public string page = "";
    [Names("group of stars")] public string fans = "";
    public Opener? button;
    public ArticleGift? reward;
}

/// <summary>A text, or a picture.</summary>
[Silent]
public sealed class ArticleBlock : Words, IReferring
{
    [Names("template")] public string model = "";
    /// <summary>Where a press on it leads.</summary>
    public Opening? open;
    public string data = "";

    public IEnumerable<(string Kind, string Name)> References() => Opener.Lead(open, data);
}

/// <summary>For those who read to the end.</summary>
[KnownAs("gift of an article")]
public sealed class ArticleGift
{
    [Needed] public string name = "";
    [Needed] public Amounts rewards = Amounts.None;
}

[Notes("about")]
public sealed class Show : Named
{
    [Names("template"), Needed] public string timeline = "";
    [Names("template")] public List<string> pictures = [];
    [Needed] public List<Actor> cast = [];
    [Needed] public List<ShowStep> steps = [];
}

public sealed class Actor
{
    [Needed] public string name = "";
    [Names("template"), Needed] public string template = "";
    /// <summary>Three numbers: right, up, and into the picture.</summary>
    [Needed] public List<double> at = [0, 0, 0];
    public double turn;
}

/// <summary>A sentence, and what happens with it.</summary>
public sealed class ShowStep
{
    [Needed] public string who = "";
    [Needed] public string move = "";
    [Needed] public string scene = "";
    [Needed] public Words title = new();
    [Needed] public Words text = new();
}
