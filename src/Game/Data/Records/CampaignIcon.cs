/*
 * Holds campaign popups and building news as the server sends them. A mCampaignIcon has pages, a
 * page may hold a row of further pages, and both levels are narrowed to the player's language by
 * InOwnLanguage when they are asked for. Conditions on pages answer through a callback, some of
 * them by asking ViewModel. Building news gets its line breaks repaired after its fields are
 * filled.
 */
namespace Streetlore;

public sealed class mCampaignIcon : mRecord<mCampaignIcon>
{
    public string? name;
    public List<mCampaignIconData> data = [];
    [Key("link")] public string? link_;
    public string? icon;
    public string? createdAt;
    public string? _id;
    public string? address;
    public mLocaleText displayName = null!;
    /// <summary>
    /// Null when the server sends no layout, so check before use.
    /// </summary>
    [WhenGiven] public mCampaignIconLayoutData? layoutData;
    public int minTutorialLevel;
    public int maxTutorialLevel;
    public string? type;
    /// <summary>
    /// These entries have no language of their own, and GetData does not return them.
    /// </summary>
    public List<mCampaignIconData2> data2 = [];

    /// <summary>The pages for the player's language.</summary>
    public List<mCampaignIconData> GetData() => mCampaignIconData.InOwnLanguage(data);
}

public sealed class mCampaignIconLayoutData : mRecord<mCampaignIconLayoutData>
{
    public float x;
    public float y;
    public bool hidden;
    public bool disableCloseButton;
}

public sealed class mCampaignIconData : mRecord<mCampaignIconData>
{
    public string? type;
    public int index;
    public string? image;
    public string? redirect;
    public string? data;
    public mLocaleText text = null!;
    public string? address;
    public int flex;
    /// <summary>
    /// Null means that the page has no row, which GetRow passes on; an empty list means that the
    /// row has no pages.
    /// </summary>
    [WhenGiven] public List<mCampaignIconData>? row;
    [WhenGiven] public mCampaignIconDataCondition? condition;
    [WhenGiven] public mCampaignIconDataRedirectCondition? redirectCondition;
    public string? lang;
    public bool blockUI;
    public bool close;

    public bool IsImage => type == "image";
    public bool IsText => type == "text";
    /// <summary>
    /// Filters at each call, so a change of language shows at the next call and row itself stays
    /// complete.
    /// </summary>
    public List<mCampaignIconData>? GetRow() => row is null ? null : InOwnLanguage(row);

    /// <summary>
    /// A page without a language is for everyone; otherwise its lang must equal the name of the
    /// current language exactly, letter case included. With English pages, pages without a language
    /// and a player whose language is neither, just the pages without one remain. The result is a
    /// new list in the same order.
    /// </summary>
    internal static List<mCampaignIconData> InOwnLanguage(List<mCampaignIconData> pages)
        => pages.FindAll(page => page.lang.IsEmpty() || page.lang == LocalizationService.lang.ToString());
}

public sealed class mCampaignIconDataCondition : mRecord<mCampaignIconDataCondition>
{
    public string? image;
    public string? type;
    public string? merchantID;
    public string? recordName;
    public mLocaleText popupTitle = null!;
    public mLocaleText successText = null!;

    /// <summary>
    /// For "member" the callback is handed to ViewModel, which gives the answer, so don't count on
    /// it having run when this method returns. Other types, null included, are answered with false
    /// at once.
    /// </summary>
    public void IsAchieved(Action<bool> answer)
    {
        if (type == "member") ViewModel.Instance.IslinkedMerchant(merchantID ?? "", recordName ?? "", answer);
        else answer(false);
    }
}

public sealed class mCampaignIconDataRedirectCondition : mRecord<mCampaignIconDataRedirectCondition>
{
    public string? type;
    public mLocaleText popupText = null!;

    /// <summary>
    /// Answers before returning. With no player loaded the comparison with true fails, so the
    /// answer is false.
    /// </summary>
    public void IsAchieved(Action<bool> answer)
        => answer(type == "linkedEmail" && ViewModel.Instance.player?.linkages.IsLinkedEmail == true);
}

public sealed class mCampaignIconData2 : mRecord<mCampaignIconData2>
{
    public string? type;
    public string? image;
    public mLocaleText text = null!;
    public mTextStyleData textStyle = null!;
    public float padding;
    /// <summary>Year, day and time.</summary>
    public List<mLocaleText> fromDate = [], toDate = [];
    public string? catalogName;
    public string? code;
    public List<mCampaignIconDataImage> images = [];
}

public sealed class mCampaignIconDataImage : mRecord<mCampaignIconDataImage>
{
    public string? imageUrl;
    public float width;
    public float height;
    public string? code;
}

public sealed class mBuildingCampaign : mRecord<mBuildingCampaign>
{
    public mCampaignIcon campaign = null!;
    public mReward? reward;
}

public sealed class mBuildingNews : mRecord<mBuildingNews>
{
    [Key("_id")] public string? id;
    public bool owned;
    public int sequence;
    public List<string?> images = [];
    public List<string?> ownerImages = [];
    public string? ownerDesc;
    public string? ownerSince;
    public string? name;
    public string? displayName;
    public string? address;
    public string? type;
    public string? ownerName;
    public string? playerID;
    public string? link;
    public string? icon;
    public mLocaleText buttonTxt = null!;
    public float latitude;
    public float longitude;

    /// <summary>
    /// Runs after the fields are filled, so it rewrites their values in place.
    /// </summary>
    protected override void Parsed(JsonObject dict)
    {
        // Turns a backslash followed by the letter n, two characters in the text, into a real line
        // break: Open\nDaily becomes two lines. Null stays null.
        static string? Lines(string? text) => text?.Replace("\\n", "\n");
        (ownerDesc, displayName, address, ownerName) = (Lines(ownerDesc), Lines(displayName), Lines(address), Lines(ownerName));
    }
}
