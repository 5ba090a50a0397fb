/*
 * Holds configuration as records: merchant buttons and colours, languages, banners, pictures, info
 * pages and draw animations. mGameConfigs gathers the merchant parts and finds a setting, link
 * button or referral button by merchant name. Two kinds of record stand side by side: those on
 * mRecord, and those on mNewBaseModel, whose public fields are read strictly by name. Many classes
 * just carry values; mTeleportSetting and mInfoData add a reading step of their own, and the gacha
 * classes choose an animation by draw size and rarity.
 */
using SkiaSharp;

namespace Streetlore;

public sealed class mGameConfigs : mRecord<mGameConfigs>
{
    [Required] public mGameConfigBuildingOutlook buildingOutlooks = null!;
    public bool showLinkQarnButton;
    public List<mLinkMerchantButton> linkMerchantButtons = [];
    public List<mReferralButton> referralButtons = [];
    public List<mMerchantSetting> merchants = [];
    [WhenGiven] public mVarlo? varlo;
    public List<mCitizenDescription> citizenDescriptions = [];
    public List<mSocialMedia> socialMedias = [];
    public string? defaultLanguage;
    public List<mKeyAndName> supportLanguages = [];
    public bool askScanQrCodeAfterLoginOrRegiser;
    public int newSuperFansBrowseUIShowIconCount;
    public int newsBannerCount;

    /// <summary>
    /// Gives the first match, or null if there is none. The comparison is exact, including case,
    /// and a null name matches an entry whose own name is null.
    /// </summary>
    public mMerchantSetting? GetMerchantSettingByName(string? name) => merchants.Find(merchant => merchant.name == name);
    public mLinkMerchantButton? GetLinkMerchantButton(string? merchantName)
        => linkMerchantButtons.Find(button => button.merchantName == merchantName);
    public mReferralButton? GetReferralButton(string? merchantName) => referralButtons.Find(button => button.merchantName == merchantName);
}

public sealed class mLinkMerchantButton : mRecord<mLinkMerchantButton>
{
    public string? merchantName;
    public bool active;
    [Required] public mLocaleText popupTitle = null!;
    [Required] public mLocaleText buttonText = null!;
    [Required] public mLocaleText linkSuccessfulText = null!;
    /// <summary>
    /// May be null, as may the next text, so check before showing it.
    /// </summary>
    [WhenGiven] public mLocaleText? missionLinkButtonText;
    [WhenGiven] public mLocaleText? missionLinkedButtonText;
    public string? color;
    public string? textColor;
}

public sealed class mReferralButton : mRecord<mReferralButton>
{
    public mLocaleText popupTextFieldLengthError = null!;
    public mLocaleText popupTitle = null!;
    public mLocaleText popupTextFieldsValueDifferentError = null!;
    public mLocaleText popupDescription = null!;
    public mLocaleText buttonText2 = null!;
    public mLocaleText buttonReferredText = null!;
    public mLocaleText popupTextFieldHintText1 = null!;
    public mLocaleText popupTextFieldHintText2 = null!;
    public mLocaleText buttonText = null!;
    public int textFieldValueLenght;
    public string? valueFieldName;
    public string? buttonColor;
    public string? textColor;
    /// <summary>
    /// Also the key by which canReferral finds the player's membership; null is looked up as an
    /// empty text. No membership, or one whose referral is 0, leaves the referral open, and any
    /// other number closes it.
    /// </summary>
    public string? merchantName;
    public mLocaleText successfulText = null!;

    /// <summary>Whether this player may still name the friend who invited them: that counts once.</summary>
    public bool canReferral => ViewModel.Instance.getPlayerMembership(merchantName ?? "") is not { referral: not 0 };
}

public sealed class mMerchantSetting : mRecord<mMerchantSetting>
{
    public string? name;
    public string? logoAddress;
    /// <summary>
    /// A struct, so it needs no null placeholder like the text below; unset it is fully transparent
    /// black.
    /// </summary>
    [Required] public SKColor color;
    [Required] public SKColor textColor;
    [Required] public mLocaleText missionDescription = null!;
}

public sealed class mSocialMedia : mRecord<mSocialMedia>
{
    public string? name;
    public string? iconUrl;
    public string? redirect;
    public string? data;
}

public sealed class mKeyAndName : mRecord<mKeyAndName>
{
    public string? key;
    public string? name;
}

public sealed class mTeleportSetting : mRecord<mTeleportSetting>
{
    public string? key;
    /// <summary>
    /// Filled by Parsed, because the data nests lists within a list.
    /// </summary>
    [Own] public List<List<float>> includes = [];

    /// <summary>
    /// Turns each inner list into floats: [[1, 2.5], []] becomes two lists, the second of them
    /// empty. An entry that is null or not a list throws, so one bad place fails the whole setting.
    /// </summary>
    protected override void Parsed(JsonObject dict)
        => includes = dict.Get<JsonList>("includes")
            .ConvertAll(item => (item as JsonList ?? throw new ParseException("A place to go is a list of numbers."))
            .ConvertAll(KeyedValues.Number));
}

public sealed class mGachaAnimations : mNewBaseModel<mGachaAnimations>
{
    public mGachaAnimationData? drawOnce;
    public mGachaAnimationData? drawTen;

    /// <summary>
    /// If the chosen set is missing the answer is null; the other set is not tried instead.
    /// </summary>
    public string? GetAnimation(bool isDrawOnce, Item.CardRarity rarity) => (isDrawOnce ? drawOnce : drawTen)?.GetAnimation(rarity);
}

/// <summary>
/// The field names are the keys in the data, so renaming one stops it from being read.
/// </summary>
public sealed class mGachaAnimationData : mNewBaseModel<mGachaAnimationData>
{
    public string? F;
    public string? E;
    public string? D;
    public string? C;
    public string? B;
    public string? A;
    public string? S;
    public string? SS;
    public string? SSS;

    /// <summary>
    /// A rarity without a case of its own gets F's animation, so a new rarity shows that one until
    /// it has a field and a case here.
    /// </summary>
    public string? GetAnimation(Item.CardRarity rarity) => rarity switch
    {
        Item.CardRarity.E => E, Item.CardRarity.D => D, Item.CardRarity.C => C, Item.CardRarity.B => B,
        Item.CardRarity.A => A, Item.CardRarity.S => S, Item.CardRarity.SS => SS, Item.CardRarity.SSS => SSS, _ => F,
    };
}

public sealed class mIconTypeData : mNewBaseModel<mIconTypeData>
{
    public string? name;
    public mLocaleText? displayName;
    public string? buttonImageUrl;
}

public sealed class mImageData : mNewBaseModel<mImageData>
{
    public string? page;
    /// <summary>
    /// Null when the key is absent, but an empty list when the key is there and holds null.
    /// </summary>
    public List<mImageDataData>? data;
    public bool once;
}

public sealed class mImageDataData : mNewBaseModel<mImageDataData>
{
    public mLocaleText? imageUrl;
    public mActionData? actionData;
}

public sealed class mInfoData : mNewBaseModel<mInfoData>
{
    public string? key;
    public bool autoPop;
    public bool autoPopOnce;
    public mLocaleText? title;
    [Own] public List<mCampaignIconData2> content = [];

    /// <summary>
    /// The base step fills the other fields and passes over content, which is marked Own; ParseAll
    /// then reads that list. Without the second step the content would stay empty.
    /// </summary>
    public override mInfoData? Parse(JsonObject? dict)
    {
        base.Parse(dict);
        content = mCampaignIconData2.ParseAll(dict.Get<JsonList>("content"));
        return this;
    }
}

public sealed class mBanner : mNewBaseModel<mBanner>
{
    public string? name;
    public mBannerImage? image;
    public mBannerButton? button;
}

public sealed class mBannerImage : mNewBaseModel<mBannerImage>
{
    public mLocaleText? url;
    public mActionData? action;
    public bool closeAfterPress;
}

public sealed class mBannerButton : mNewBaseModel<mBannerButton>
{
    public mLocaleText? text;
    public mActionData? action;
    public bool closeAfterPress;
}

public sealed class mGameConfigBuildingOutlook : mRecord<mGameConfigBuildingOutlook>;
