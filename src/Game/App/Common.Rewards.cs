namespace Streetlore;

// What the player has won, shown where it belongs.
partial class Common
{
    public static void HandleGetRewards(List<mReward> rewards, List<mMission>? unlockedMissions = null, Action? callback = null,
        bool withGetItemAnimation = true)
    {
        if (rewards.Count > 0) GetRewardUI.Instance.Show(rewards, true, callback);
        else callback?.Invoke();
    }

    /// <summary>The rarest prize decides what is played before they are all shown.</summary>
    public static void HandleGachaRewards(List<mReward> rewards, mShop shop, bool isDrawOnce, Action? callback = null)
    {
        void ShowAll() => GetRewardUI.Instance.Show(rewards, false, callback);
        var rarities = rewards.Where(reward => reward.IsItem).Select(reward => reward.itemData?.cardRarity ?? Item.CardRarity.F).ToList();
        if (rarities.Count == 0) ShowAll();
        else PlayAnimationUI.Instance.ShowGacha(GachaAnimation(shop, isDrawOnce, rarities.Max()), shop.image, () =>
        {
            PlayAnimationUI.Instance.Hide(0.3f);
            ShowAll();
        });
    }

    static string? GachaAnimation(mShop shop, bool isDrawOnce, Item.CardRarity rarity)
        => shop.data.animations?.GetAnimation(isDrawOnce, rarity) is { Length: > 0 } own ? own
            : ViewModel.Instance.defaultGachaAnimations?.GetAnimation(isDrawOnce, rarity);

    /// <param name="callback">As soon as the prizes are the player's, while the capsule still turns.</param>
    public static void DrawShopItem(mShop shop, mDrawShop data, int count, Action? callback)
    {
        Cover.Over<List<mReward>>(next => ViewModel.Instance.BuyShopItem(data._id ?? "", count, next), rewards =>
        {
            HandleGachaRewards(rewards, shop, count == 1);
            callback?.Invoke();
            UpdateAllRedDots();
        });
    }

    /// <summary>Equal ones as one, where the first of them stood.</summary>
    public static List<mReward> CombineSameRewards(IEnumerable<mReward> rewards)
    {
        var list = new List<mReward>();
        foreach (var reward in rewards)
            if (list.Find(known => known.rewardType == reward.rewardType && known.rewardName == reward.rewardName
                && (reward.rewardName.NotEmpty() || known.rewardID == reward.rewardID)) is { } same)
                same.count += reward.count;
            else list.Add(reward.Copy());
        return list;
    }

    public static Picture? GetItemRaritySprite(Item.CardRarity rarity) => Assets.Find<Picture>($"ItemRarity/item_rarity_{rarity}");
    public static Picture? GetItemRarityBackgroundSprite(Item.CardRarity rarity)
        => Assets.Find<Picture>($"ItemRarityBg/item_rarity_bg_{rarity}");

    /// <summary>Each in the same popup, until all have been seen.</summary>
    public static void ShowOneByOne(List<mReward> rewards, Action? done = null)
    {
        if (rewards.Count > 0) GetNewItemUI.Instance.ShowNormalReward(rewards[0], () => ShowOneByOne(rewards[1..], done));
        else
        {
            GetNewItemUI.Here?.Hide(0.3f);
            done?.Invoke();
        }
    }

    /// <summary>Reminds of the next free draw of each shop that wants it. Earlier reminders go.</summary>
    public static void ScheduleGachaLocalNotifications()
    {
        if (ViewModel.Instance.shops is not { } shops) return;
        LocalNotificationService.RemoveAllScheduledNotifications();
        foreach (var shop in shops)
        {
            if (shop.data is not { scheduleLocalNotificationForNewFreeDraw: true } || shop.IsFree()
                || shop.GetNextFreeDateTime() is not { } next)
                continue;
            string Words(string key) => key.Tr().Replace("{{name}}", shop.displayName.GetValue());
            LocalNotificationService.ScheduleCalendarNotification(Words("GachaNoti__title"), Words("GachaNoti__description"),
                new() { type = "shopDetail", data = shop.name }, next);
        }
    }

    /// <summary>What shows a mark for something new looks again.</summary>
    public static void UpdateAllRedDots()
    {
        NewMenuUI.Here?.UpdateRedDot();
        SuperFansHomeMenuUI.Here?.UpdateRedDot();
        HomeUI.Here?.UpdateRedDot();
        NewSuperFansHomeUI.Here?.UpdateRedDot();
    }
}
