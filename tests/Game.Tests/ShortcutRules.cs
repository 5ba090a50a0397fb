/*
 * Checks helpers of Common that work on shared state as much as on their arguments. SignIn puts up
 * the UI controller and a player before each test; the test then fills ViewModel.Instance,
 * AppConfig or DataCollection, calls the helper and looks at what it returns, stores, asks for or
 * opens. The data has to be in place before the call, and the ids "me" and "42" come back in the
 * expected hash and name.
 */
using System.Security.Cryptography;
using System.Text;

namespace Streetlore.Tests;

/// <summary>What many screens leave to one place: prizes, reminders, lessons, names.</summary>
public class ShortcutRules : ServerTest
{
    static ViewModel Model => ViewModel.Instance;

    [SetUp]
    public void SignIn()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        Model.player = new() { _id = "me", displayID = "42" };
    }

    /// <summary>
    /// Prizes merge only when name and type both match: 2 and 3 apples become 5, the coupon apple
    /// stays apart, and the order is that of first appearance. The sum may not be written into the
    /// first prize, which must still say 2.
    /// </summary>
    [Test]
    public void EqualPrizesCountAsOne()
    {
        List<mReward> won = [Prize("apple", 2), Prize("pear", 1), Prize("apple", 3), Prize("apple", 1, "coupon")];
        Assert.That(string.Join(" ", Common.CombineSameRewards(won).Select(prize => $"{prize.count}{prize.rewardName}")),
            Is.EqualTo("5apple 1pear 1apple"));
        Assert.That(won[0].count, Is.EqualTo(2), "who looks at the same prizes again finds them as they were");
        static mReward Prize(string name, int count, string type = "item") => new() { rewardName = name, rewardType = type, count = count };
    }

    [Test]
    public void EveryRarityHasItsSignAndItsGround()
    {
        foreach (var rarity in Enum.GetValues<Item.CardRarity>())
            Assert.That(new[] { Common.GetItemRaritySprite(rarity), Common.GetItemRarityBackgroundSprite(rarity) }, Has.None.Null,
                $"{rarity}");
    }

    /// <summary>The shop's own capsules come before those of the town; ten at once have others than one.</summary>
    [TestCase(true, "S F", "GoldCapsule")]
    [TestCase(false, "F SS A", "RainbowCapsule")]
    [TestCase(false, "B", "SilverCapsule")]
    public void TheRarestPrizeDecidesWhatIsPlayed(bool once, string rarities, string played)
    {
        // Callers may not pass F or A as the rarity, for those keys are already in the record and
        // lead to the plain capsule.
        static mGachaAnimationData Capsules(string rarity, string capsule) => new mGachaAnimationData().Parse(Json.ReadObject($$"""{"F":"gacha/PlainCapsule","A":"gacha/PlainCapsule","{{rarity}}":"gacha/{{capsule}}"}"""))!;
        // One letter is item id and cardRarity at once, and the prizes below carry it as rewardID,
        // so each prize leads to an item of known rarity.
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""{"version":"1","missions":{},"items":[{{string.Join(",", rarities.Split(' ').Select(rarity => $$"""{"_id":"{{rarity}}","name":"{{rarity}}","cardRarity":"{{rarity}}","type":"Food","addresses":{},"displayName":{},"description":{},"properties":{} }"""))}}]}""")));
        // MaxBy needs the enum's values to rise with rarity: of "F SS A" it takes SS, whose
        // capsule alone differs from the plain one.
        var capsules = Capsules(rarities.Split(' ').MaxBy(Enum.Parse<Item.CardRarity>)!, played);
        Model.defaultGachaAnimations = new() { drawOnce = Capsules("S", "SilverCapsule"), drawTen = capsules };
        var asked = new List<string>();
        Assets.Gate = address =>
        {
            asked.Add(address);
            return false;
        };
        var shop = new mShop { data = new() { animations = new() { drawOnce = once ? capsules : null } } };
        Common.HandleGachaRewards([.. rarities.Split(' ')
            .Select(rarity => new mReward { rewardType = "item", rewardID = rarity, count = 1 })], shop, once);
        game.Step(0.2f);
        Assert.That(asked, Does.Contain("gacha/" + played));
    }

    [Test]
    public void OnlyTheLatestRemindersCount()
    {
        AppConfig.Setup([new() { configName = "ENABLE_LOCAL_NOTIFICATION_IOS", config = "1" }]);
        mShop Shop(string name, bool reminds) => new()
        {
            name = name, displayName = mLocaleText.From(name, name), data = new() { scheduleLocalNotificationForNewFreeDraw = reminds },
            limit = new() { limitCount = 1, total = 1, limitType = "daily", limitTime = 1440, firstDates = [$"{DeviceClock.Now:O}"] },
        };
        Model.shops = [Shop("capsules", true), Shop("books", false)];
        // The second call must replace the first one's plan, or "capsules" would be stored twice;
        // "books" wants no reminder and is left out.
        Common.ScheduleGachaLocalNotifications();
        Common.ScheduleGachaLocalNotifications();
        var planned = (JsonList)Json.Read(StorageService.GetString("scheduledNotifications")!)!;
        Assert.That(planned.Select(entry => entry.AsDictionary().Get<string>("intent")), Is.EqualTo(new[] { """{"type":"shopDetail","data":"capsules","data2":""}""" }));
    }

    [Test]
    public void AScreenIntroducesItselfOncePerPlayerAndVersionAlsoAboveALesson()
    {
        Model.tutorials["BagUI_0"] = new() { steps = [new() { dialog = new() { text = mLocaleText.From("看！", "Look!") } }] };
        int Shown(int version)
        {
            Model.newTutorials = new() { ["BagUI"] = new() { v = version } };
            Common.CheckTutorial("BagUI");
            var isOpen = NewTutorialUI.HasInstance;
            // Closed again at once, else the next check would take this window for a new one.
            if (isOpen) NewTutorialUI.Instance.Hide(0);
            return isOpen ? 1 : 0;
        }
        // Evaluated from left to right: version 1 opens, the same version stays shut, version 2
        // opens again. A new displayID then sees version 2 afresh.
        var first = (Shown(1), Shown(1), Shown(2));
        Model.player!.displayID = "43";
        Assert.That((first, Shown(2)), Is.EqualTo(((1, 0, 1), 1)));
    }

    [Test]
    public void NamesAndProofs()
    {
        Assert.That(Common.GetRandomPlayerName(), Is.EqualTo("PLAYER-42"), "the server knows no others");
        // One word is drawn from each inner list, so the first is fixed and the second leaves two
        // possible names.
        Model.defaultRandomNames = new() { ["en"] = [["Sunny"], ["Keeper", "Lantern"]] };
        Assert.That(Common.GetRandomPlayerName(), Is.EqualTo("SunnyKeeper").Or.EqualTo("SunnyLantern"));
        // The hash takes the player's _id, not the displayID, and is written in lower-case hex.
        Assert.That(Common.GetHashForWalletAddress("0xA"),
            Is.EqualTo(Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes($"me:{Config.walletWord}:0xA")))));
    }
}
