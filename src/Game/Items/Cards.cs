/*
 * Fills the views of a collectible from its mItemBlueprint. CardUI shows one card large through
 * CardItem and leads on to CardDetailUI, which adds description, attributes, skills and credits in
 * rows of CardDetailItem. Both use CardItem.ShowPicture, which chooses between a picture in the
 * middle and one over the whole card. The detail view fills in its count later, when the
 * statistics arrive, and checks that the same item is still shown.
 */
namespace Streetlore;

/// <summary>The face of a collector's card: the thing, its rarity, its number and who drew it.</summary>
public sealed class CardItem : Behaviour
{
    public SceneObject rarityGroup = null!, gradientUIObject = null!;
    /// <summary>A thing lies in the middle; a memory is the whole picture.</summary>
    public CustomRawImage itemImage = null!, rawImage = null!;
    public PlaySoundButton? playVoiceButton;
    public Text nameText = null!, categoryText = null!, numberText = null!, artistCreditText = null!;
    public Image? categoryIcon, shadowImage;
    public SceneObject? voiceIconObject;

    public void Show(mItemBlueprint item, bool hdTexture = false, bool showVoiceIcon = false, bool showPlayVoiceButton = false)
    {
        owner.SetActive(true);
        // Compares by the order of the enum, so a rarity has to stand at or after S there to get
        // the shadow.
        shadowImage?.owner.SetActive(item.cardRarity >= Item.CardRarity.S);
        rarityGroup.Wear(item.cardRarity.ToString());
        // Without properties or camInfo the card is light.
        gradientUIObject.Wear(item.properties?.camInfo?.darkTheme == true ? "card-dark" : "card-light");
        ShowPicture(item, itemImage, rawImage, hdTexture);
        nameText.text = item.displayName.GetValue() ?? "";
        categoryText.text = Category(item);
        // Null and "-1" both mean that there is no number to show.
        numberText.text = item.cardNumber is null or "-1" ? "" : item.cardNumber;
        artistCreditText.text = item.artistCredit ?? "";
        if (categoryIcon is not null) categoryIcon.picture = item.type.GetIcon();
        voiceIconObject?.SetActive(showVoiceIcon && item.HaveVoice);
        playVoiceButton?.Offer(item, showPlayVoiceButton);
    }

    public static void ShowPicture(mItemBlueprint item, CustomRawImage thing, CustomRawImage whole, bool hdTexture)
    {
        // && binds before ||: an asset path makes the picture whole for every type, while a memory
        // without a path also needs an image of its own.
        var isWhole = item.addresses.itemAssetPath.NotEmpty() || item.type == Item.Type.Memory && item.image.NotEmpty();
        thing.owner.SetActive(!isWhole);
        whole.owner.SetActive(isWhole);
        // hdTexture counts just for a thing in the middle that has no image; a whole picture
        // ignores it.
        if (isWhole) whole.SetItemImage(item);
        else if (item.image.IsEmpty() && hdTexture) Common.SetDetailCardTexture(item.name, thing);
        else thing.SetItemImage(item);
    }

    /// <summary>
    /// Events have a fixed word. Others take the name from their type's data, and the bare enum
    /// name if that is null or empty.
    /// </summary>
    static string Category(mItemBlueprint item)
        => item.type == Item.Type.Event ? "event_type".Tr()
            : item.type.GetData()?.displayName.GetValue() is { Length: > 0 } name ? name
            : item.type.ToString();
}

/// <summary>One card, large.</summary>
public sealed class CardUI : BaseUI<CardUI>
{
    public CardItem cardItem = null!;
    mItemBlueprint? item;

    public void Show(mItemBlueprint item)
    {
        // Kept for OnPressMore, which opens the details of the card last shown.
        this.item = item;
        Show(0.3f);
        cardItem.Show(item, true, false, true);
        AnalyticsService.CardPreview(item.name);
    }

    public void OnPressMore() { if (item is not null) CardDetailUI.Instance.Show(item); }
}

/// <summary>Everything there is to know about a thing.</summary>
public sealed class CardDetailUI : BaseUI<CardDetailUI>
{
    const float Height = 318, MemoryHeight = 443;

    public CustomRawImage itemImage = null!, memoryImage = null!;
    public PlaySoundButton? playVoiceButton;
    public SceneObject rarityGroup = null!, attributeGroup = null!, skillUpGroup = null!, creditGroup = null!;
    public SceneObject brandGroup = null!, artistGroup = null!;
    public Text cardNumberText = null!, nameText = null!, categoryText = null!, descriptionText = null!;
    public Text distributedText = null!, brandText = null!, artistText = null!;
    public List<CardDetailItem> attributeItems = [], skillUpItems = [];
    mItemBlueprint? item;

    public void Show(mItemBlueprint item)
    {
        Show(0.3f);
        rarityGroup.Wear(item.cardRarity.ToString());
        CardItem.ShowPicture(item, itemImage, memoryImage, true);
        // Reads which picture is active, so ShowPicture has to run first: 443 high for a whole
        // picture, 318 otherwise. The width stays.
        rarityGroup.rect!.sizeDelta = rarityGroup.rect.sizeDelta with { Y = memoryImage.owner.active ? MemoryHeight : Height };
        playVoiceButton?.Offer(item, true);
        cardNumberText.text = item.cardNumber is null or "-1" ? "" : "#" + item.cardNumber;
        nameText.text = item.displayName.GetValue() ?? "";
        categoryText.text = item.type.GetData()?.displayName.GetValue() ?? "";
        // Turns a backslash followed by n, written out as two characters in the text, into a real
        // line break.
        descriptionText.text = (item.description.GetValue() ?? "").Replace("\\n", "\n");
        var attributes = item.attribute.FindAll(attribute => attribute.display);
        attributeGroup.SetActive(attributes.Count > 0);
        // With nothing to show the group is hidden and its rows keep their old content, so the
        // group must be switched off as well.
        if (attributes.Count > 0) WidgetList.Show(attributeItems, attributes, (row, attribute) => row.Show(attribute));
        skillUpGroup.SetActive(item.skills.Count > 0);
        if (item.skills.Count > 0) WidgetList.Show(skillUpItems, item.skills, (row, skill) => row.Show(skill));
        // Emptied so that the count of the card before does not stand here until the answer comes.
        distributedText.text = "";
        // Set before the request, because the callback compares against it and would drop an
        // answer that came at once.
        this.item = item;
        // another card may be open by then
        ViewModel.Instance.GetItemStatistics(item._id ?? "", data => { if (this.item == item) OnGetStatistics(data); });
        var (brand, artist) = (item.brandName?.GetValue(), item.artistCredit);
        // The frame shows if either credit is there; each half then decides for itself.
        creditGroup.SetActive(brand.NotEmpty() || artist.NotEmpty());
        brandGroup.SetActive(brand.NotEmpty());
        artistGroup.SetActive(artist.NotEmpty());
        (brandText.text, artistText.text) = (brand ?? "", artist ?? "");
        AnalyticsService.CardDetail(item.name);
    }

    /// <summary>
    /// The answer may come after this view is gone, and then nothing may be touched.
    /// </summary>
    public void OnGetStatistics(mItemStatistics data) { if (this.IsAlive()) distributedText.text = $"{data.worldCount}"; }
}

/// <summary>
/// Serves two kinds of row: an attribute with its value, or a skill with the most points it can
/// have.
/// </summary>
public sealed class CardDetailItem : CustomUIObject
{
    public Text titleText = null!, valueText = null!;
    public CustomRawImage? iconImage;

    public void Show(mPickingItem.mKeyAttribute attribute)
    {
        owner.SetActive(true);
        (titleText.text, valueText.text) = (attribute.displayName.GetValue() ?? "", $"{attribute.value}");
    }

    public void Show(mItemSkill skill)
    {
        owner.SetActive(true);
        (titleText.text, valueText.text) = (skill.data?.displayName.GetValue() ?? "", $"{skill.maxPoint}");
        // Set for skills alone; showing an attribute leaves the icon as it was.
        iconImage?.SetImageUrl(skill.data?.icon);
    }
}
