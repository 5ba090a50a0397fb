/*
 * Turns where a button leads into the kind and name of the entry it refers to. Opener passes its
 * own open and data to the static Lead, which ArticleBlock and ScreenGuide call with theirs, so a
 * new target that needs a name gets its arm there and nowhere else.
 */
namespace Streetlore.Server.Entries;

/// <summary>What a button can open in the game.</summary>
public enum Opening
{
    web, webview, scene, superFans, mapScene, boxHomeScene, fansDetail, mission, qr, eventDetails, close, campaignDetails,
    catalog, catalogDetails, coupon, bag, banner, scanAH, profile, linkMerchant, referral, tivVoting, varloVoting, varloWebsite,
    linkMember, shop, shopDetail, drawShop, giftBox, clickNews, bookmarkIcons, code, codes, afterLoginOrRegister,
}

/// <summary>Something with a button: what it opens, and which one of those.</summary>
[Silent]
public class Opener : Words, IReferring
{
    [Needed] public Opening open;
    public string data = "";

    public virtual IEnumerable<(string Kind, string Name)> References() => Lead(open, data);

    /// <summary>What the second word must be the name of.</summary>
    public static IEnumerable<(string Kind, string Name)> Lead(Opening? open, string data)
    {
        // Codes refers to something only if its data has exactly two parts, the first being
        // Calls.Door; other data falls through to the switch, which has no kind for it.
        if (open == Opening.codes && data.Split(',') is [Calls.Door, var story]) return [("stage", story)];
        var kind = open switch
        {
            Opening.shopDetail => "shop",
            Opening.catalogDetails => "book",
            Opening.campaignDetails => "campaign",
            Opening.eventDetails => "page",
            Opening.fansDetail => "star",
            Opening.clickNews => "gift of an article",
            Opening.linkMerchant or Opening.linkMember or Opening.referral => "partner",
            Opening.banner => "banner",
            Opening.code => "code",
            _ => "",
        };
        // A null open has taken the default arm, so it ends here with no references.
        return kind == "" || data == "" ? [] : [(kind, data)];
    }
}
