namespace Streetlore;

/// <summary>The face of a collector's card: the thing, its rarity, its number and who drew it.</summary>
public sealed class CardItem : Behaviour
{
    public SceneObject rarityGroup = null!;
    public CustomRawImage itemImage = null!;
    public Text nameText = null!, categoryText = null!, numberText = null!, artistCreditText = null!;
    public Image? categoryIcon, shadowImage;
    public SceneObject? voiceIconObject;

    public void Show(mItemBlueprint item, bool hdTexture = false, bool showVoiceIcon = false, bool showPlayVoiceButton = false)
    {
        owner.SetActive(true);
        shadowImage?.owner.SetActive(item.cardRarity >= Item.CardRarity.S);
        rarityGroup.Wear(item.cardRarity.ToString());
        itemImage.SetItemImage(item);
        nameText.text = item.displayName.GetValue() ?? "";
        categoryText.text = Category(item);
        numberText.text = item.cardNumber is null or "-1" ? "" : item.cardNumber;
        artistCreditText.text = item.artistCredit ?? "";
        if (categoryIcon is not null) categoryIcon.picture = item.type.GetIcon();
        voiceIconObject?.SetActive(showVoiceIcon && item.HaveVoice);
    }

    public static string Category(mItemBlueprint item)
        => item.type == Item.Type.Event ? "event_type".Tr() : item.type.GetData()?.displayName.GetValue() is { Length: > 0 } name ? name : item.type.ToString();
}

/// <summary>One card, large.</summary>
public sealed class CardUI : BaseUI<CardUI>
{
    public CardItem cardItem = null!;
    mItemBlueprint? item;

    public void Show(mItemBlueprint item)
    {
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
    public CustomRawImage itemImage = null!;
    public SceneObject rarityGroup = null!, attributeGroup = null!, skillUpGroup = null!, creditGroup = null!, brandGroup = null!, artistGroup = null!;
    public Text cardNumberText = null!, nameText = null!, categoryText = null!, descriptionText = null!, distributedText = null!, brandText = null!, artistText = null!;
    public List<CardDetailItem> attributeItems = [], skillUpItems = [];

    public void Show(mItemBlueprint item)
    {
        Show(0.3f);
        AnalyticsService.CardDetail(item.name);
        rarityGroup.Wear(item.cardRarity.ToString());
        itemImage.SetItemImage(item);
        cardNumberText.text = item.cardNumber is null or "-1" ? "" : "#" + item.cardNumber;
        nameText.text = item.displayName.GetValue() ?? "";
        categoryText.text = CardItem.Category(item);
        descriptionText.text = (item.description.GetValue() ?? "").Replace("\\n", "\n");
        var attributes = item.attribute.FindAll(attribute => attribute.display);
        attributeGroup.SetActive(attributes.Count > 0);
        if (attributes.Count > 0) WidgetList.Show(attributeItems, attributes, (row, attribute) => row.Show(attribute));
        skillUpGroup.SetActive(item.skills.Count > 0);
        if (item.skills.Count > 0) WidgetList.Show(skillUpItems, item.skills, (row, skill) => row.Show(skill));
        distributedText.text = "";
        ViewModel.Instance.GetItemStatistics(item._id ?? "", OnGetStatistics);
        var (brand, artist) = (item.brandName?.GetValue(), item.artistCredit);
        creditGroup.SetActive(brand.NotEmpty() || artist.NotEmpty());
        brandGroup.SetActive(brand.NotEmpty());
        artistGroup.SetActive(artist.NotEmpty());
        (brandText.text, artistText.text) = (brand ?? "", artist ?? "");
    }

    public void OnGetStatistics(mItemStatistics data) { if (this.IsAlive()) distributedText.text = $"{data.worldCount}"; }
}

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
        iconImage?.SetImageUrl(skill.data?.icon);
    }
}
