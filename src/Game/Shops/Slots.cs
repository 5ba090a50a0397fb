/*
 * Shows one item, coupon or reward in a slot and opens its details. The overload for a reward
 * chooses by its kind and passes on to the one for items or for coupons; these set itemData or
 * couponData and clear the other, and ShowDetail goes by whichever is set. A click runs onPress if
 * there is one, while a long press leads to the details regardless. TargetItemSlot changes just
 * the sign before the amount and the choice of a coupon's picture.
 */
namespace Streetlore;

/// <summary>An item, a coupon or another thing with a picture, its rarity and how many there are.</summary>
public class NewItemSlot : CustomListItem
{
    public Image rarityImage = null!, itemImage = null!;
    public Text amountText = null!;
    public SceneObject? amountGroup, newGroup, voiceIconObject;

    CustomRawImage? _picture;
    public mItemBlueprint? itemData { get; private set; }
    public mCoupon? couponData { get; private set; }
    /// <summary>Instead of opening what it shows.</summary>
    public Action? onPress;

    /// <summary>
    /// Fetched or added at the first use and kept, so later pictures go through the same component.
    /// </summary>
    CustomRawImage Picture => _picture ??= itemImage.owner.GetOrAdd<CustomRawImage>();

    public void Show(mItemBlueprint? item, int amount)
    {
        owner.SetActive(true);
        (itemData, couponData) = (item, null);
        Picture.SetItemImage(item);
        SetAmountText(amount);
        if (item is not null) rarityImage.owner.Wear(item.cardRarity.ToString());
        voiceIconObject?.SetActive(item?.HaveVoice == true);
        newGroup?.SetActive(false);
    }

    public void Show(mItem item, int amount) => Show(item.data, amount);
    public void Show(mCoupon? coupon, int amount) => Show(coupon, PictureOf(coupon), amount);

    /// <summary>
    /// Also serves rewards that are neither item nor coupon: they bring only a picture and a null
    /// coupon, so ShowDetail finds nothing to open.
    /// </summary>
    void Show(mCoupon? coupon, string? picture, int amount)
    {
        owner.SetActive(true);
        (itemData, couponData) = (null, coupon);
        Picture.SetImageUrl(picture);
        rarityImage.owner.Wear("unranked");
        SetAmountText(amount);
        voiceIconObject?.SetActive(false);
        newGroup?.SetActive(false);
    }

    public void Show(mReward reward, int amount)
    {
        if (reward.IsItem) Show(reward.itemData, amount);
        else if (reward.IsCoupon) Show(reward.couponData, reward.couponData?.icon, amount);
        else if (reward.IsSetting) Show(null, reward.fansSettingData?.image, amount);
        else if (reward.IsFansPoints) Show(null, DataCollection.GetSuperFansById(reward.rewardID)?.images.FirstOrDefault(), amount);
        // Has to come last, because the overloads called above switch the mark for new things off.
        newGroup?.SetActive(reward.isNew);
    }

    public void Show(mReward reward) => Show(reward, reward.count);

    protected virtual string? PictureOf(mCoupon? coupon) => coupon?.icon;
    protected virtual string Times => "x ";

    /// <summary>Below 0 nothing is said about it.</summary>
    public void SetAmountText(int amount)
    {
        (amountGroup ?? amountText.owner).SetActive(amount >= 0);
        // An amount of 3 reads "x 3" here and "x3" in TargetItemSlot. 0 is shown like any other
        // amount; -1 is written too, but its group is hidden.
        amountText.text = Times + amount;
    }

    public override void OnClick(GenericTouch touch) => OnPress();
    public override void OnLongPress(GenericTouch touch) => ShowDetail();

    public void OnPress()
    {
        if (onPress is not null) onPress();
        else ShowDetail();
    }

    public void ShowDetail()
    {
        if (itemData is not null) CardUI.Instance.Show(itemData);
        else if (couponData is not null) RewardDetailUI.Instance.Show(couponData);
    }
}

/// <summary>What somebody gets or shall bring: a coupon shows its own large picture.</summary>
public sealed class TargetItemSlot : NewItemSlot
{
    protected override string Times => "x";
    /// <summary>
    /// An empty picture counts as none, so the icon takes its place; without a coupon the result is
    /// null.
    /// </summary>
    protected override string? PictureOf(mCoupon? coupon) => coupon?.images.GetValue() is { Length: > 0 } picture ? picture : coupon?.icon;
}

public class NewItemSlotRow : Behaviour
{
    public List<NewItemSlot> itemSlots = [];

    public void Show(IReadOnlyList<mReward> rewards)
    {
        owner.SetActive(true);
        WidgetList.Show(itemSlots, rewards, (slot, reward) => slot.Show(reward));
    }
}
