namespace Streetlore.Server.Entries;

// coupons.json: partners and their shops, coupons, and codes on stickers.

public sealed class CouponsFile
{
    public List<Club> clubs = [];
    public List<Referral> referrals = [];
    public List<Partner> partners = [];
    public List<Coupon> coupons = [];
    public List<StickerCode> codes = [];
    [Needed] public ShopDirectory directory = new();
    public List<MemberLink> memberLinks = [];
}

/// <summary>A partner's members, and the form by which one joins.</summary>
public sealed class Club : Words
{
    [Names("partner"), Needed] public string partner = "";
    [Needed] public Words form = new();
    [Needed] public Words thanks = new();
}

/// <summary>Two friends who bring each other along.</summary>
public sealed class Referral : Words
{
    [Names("partner"), Needed] public string partner = "";
    public Words? open;
    public Words? done;
    public Words? form;
    public Words? about;
    public Words? first;
    public Words? again;
    public Words? length;
    public Words? differ;
    public Words? thanks;
    [Needed] public Words gift = new();
    [Needed] public Amounts rewards = Amounts.None;
}

[KnownAs("partner")]
public sealed class Partner : Site
{
    [Needed] public string color = "";
    /// <summary>Its name of earlier days: whoever has joined under that is still a member.</summary>
    public string once = "";
}

[KnownAs("coupon")]
public sealed class Coupon : Named
{
    [Needed] public Words about = new();
    [Names("partner"), Needed] public string partner = "";
    [Needed] public CodeKind codeKind;
    /// <summary>-1 is for ever.</summary>
    public int uses = 1;
    [Needed] public Words how = new();
    /// <summary>What the counter reads; without one it is the link.</summary>
    public string code = "";
    public Words? terms;
    public bool slider;
    /// <summary>So long it can be used at least: all that are given out within some weeks end together.</summary>
    public int days = 30;
    public string link = "";
    public Words? button;
    [Names("template")] public string model = "";
    /// <summary>What the shop's people type in.</summary>
    public string password = "";
}

public enum CodeKind { qr, @string, image, dl }

/// <summary>A code on a sticker; its words say where it hangs.</summary>
[KnownAs("code")]
public sealed class StickerCode : Words, IReferring
{
    [Needed] public string code = "";
    [Needed] public CodeGift gives;
    /// <summary>The name of what it gives or opens.</summary>
    public string data = "";
    /// <summary>Of a gift.</summary>
    public Amounts rewards = Amounts.None;
    /// <summary>Of a capsule machine.</summary>
    public int times = 1;

    public IEnumerable<(string Kind, string Name)> References() => gives switch
    {
        CodeGift.stage => [("stage", data)],
        CodeGift.shop => [("shop", data)],
        CodeGift.draw or CodeGift.freeDraw => [("capsule machine", data)],
        CodeGift.snapCheckin => [("check-in", data)],
        CodeGift.redirect when Enum.TryParse<Opening>(data.Split(',')[0], out var open) => Opener.Lead(open, data.Split(',', 2).Last()),
        CodeGift.redirect => [("way to open something", data)],
        _ => [],
    };
}

public enum CodeGift { gift, draw, freeDraw, shop, stage, redirect, snapCheckin }

// ---- the partners' shops in the city

public sealed class ShopDirectory
{
    [Needed] public Named country = new();
    [Needed] public List<Region> regions = [];
    [Needed] public List<ShopCategory> categories = [];
    [Needed] public List<ShopPoint> points = [];
    public List<StageAd> stageAds = [];
}

public sealed class Region : Named
{
    [Names("district"), Needed] public List<string> districts = [];
}

[KnownAs("kind of shop")]
public sealed class ShopCategory : Named;

[KnownAs("shop of a partner")]
public sealed class ShopPoint : Named
{
    [Names("partner"), Needed] public string partner = "";
    [Names("kind of shop"), Needed] public string category = "";
    [Names("district"), Needed] public string district = "";
    [Needed] public Words address = new();
    public List<ShopButton> buttons = [];
    public List<CouponOffer> coupons = [];
    public List<RewardOffer> rewards = [];
    /// <summary>A stage behind the counter.</summary>
    [Names("stage")] public string game = "";
    /// <summary>What its other houses in the same neighbourhood are called: the second one, and the one that the city has built for it.</summary>
    public List<ShopBranch> branches = [];

    /// <param name="number">From 0, which is the shop itself.</param>
    public (Words Name, Words Address) House(int number)
        => branches.ElementAtOrDefault(number - 1) is { } branch ? (branch, branch.address) : (this, address);
}

public sealed class ShopBranch : Words
{
    [Needed] public Words address = new();
}

public sealed class ShopButton : Opener
{
    /// <summary>What a form asks for, and its words.</summary>
    public string record = "";
    public Words? form;
    public Words? thanks;
}

/// <summary>So many for each player, and so many for all together; -1 has no end.</summary>
public abstract class Offer
{
    public int limit = -1;
    public int worldLimit = -1;
}

public sealed class CouponOffer : Offer
{
    [Names("coupon"), Needed] public string coupon = "";
}

public sealed class RewardOffer : Offer
{
    [Needed] public Amounts rewards = Amounts.None;
}

/// <summary>What a partner shows after a stage.</summary>
public sealed class StageAd
{
    [Names("stage"), Needed] public string stage = "";
    [Names("partner"), Needed] public string partner = "";
    [Names("coupon"), Needed] public string coupon = "";
    public int limit = 1;
    [Needed] public Words introduction = new();
}

public sealed class MemberLink
{
    [Names("partner"), Needed] public string partner = "";
    [Needed] public Words missions = new();
}
