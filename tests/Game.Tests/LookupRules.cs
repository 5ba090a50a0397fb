/*
 * Checks the answers that DataCollection and ViewModel give from published game data and from the
 * player's own state. A test fills one or both, mostly from small JSON texts parsed as the game
 * parses them, and then compares what the queries return. Where an answer comes from the server,
 * the test sets a reply and runs frames with game.Until until the callback has come. Many records
 * are there to be left out: ended, hidden, incomplete or bearing an unreadable date.
 */
namespace Streetlore.Tests;

/// <summary>What screens find in the game data and in what the player holds.</summary>
public class LookupRules : ServerTest
{
    static ViewModel Model => ViewModel.Instance;

    /// <summary>
    /// Takes the inside of a JSON object, without its outer braces, and adds an empty missions
    /// object, so a test names only the lists it needs.
    /// </summary>
    static void Publish(string lists) => DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""{"missions":{},{{lists}}}""")));
    static List<T> All<T>(string json) where T : mRecord<T>, new() => mRecord<T>.ParseAll((JsonList)Json.Read(json)!);
    /// <summary>
    /// A time that many hours from the device clock's now, negative for the past, so that the cases
    /// do not age.
    /// </summary>
    static string In(double hours) => DeviceClock.Now.AddHours(hours).ToString("s");

    [Test]
    public void ClubsHaveTheirNamesPicturesAndAvatars()
    {
        Model.gameConfigs = new() { defaultLanguage = "zh" };
        Publish("""
            "fans":[{"_id":"f","name":"sunny","category":"singers","images":["usual"]}],
            "avatars":[{"_id":"a","fanID":"f","isDefault":true},{"_id":"b","fanID":"f","data":{"hide":true}},{"_id":"c","fanID":"g"}],
            "fansSettings":[{"_id":"own","type":"profile","image":"own","fanID":"f"},{"_id":"bare","type":"profile","fanID":"f"},{"_id":"default","fanID":"f"}],
            "stages":[{"name":"s","fanCategory":"singers"},{"name":"t","fanCategory":"dancers"}],
            "content":[{"language":"en","contentName":"fan_sunny","text":"Sunny"},{"language":"zh","contentName":"fan_category_singers","text":"歌手"}]
            """);
        var club = DataCollection.GetSuperFansByName("sunny")!;
        // The club's name has only an English text and the category only one in zh, the default
        // language; both are found, so a text missing in one language is taken from the other.
        Assert.That((club.DisplayName, club.GroupName, club.SearchKeyword), Is.EqualTo(("Sunny", "歌手", "Sunny  歌手 歌手")),
            "the usual language stands in");
        // Avatar b is hidden and appears only when the second argument is false; c belongs to
        // another club and is in neither result.
        Assert.That(string.Concat(DataCollection.GetSuperFansAvatarsByFanId("f").Select(avatar => avatar._id)), Is.EqualTo("a"));
        Assert.That(string.Concat(DataCollection.GetSuperFansAvatarsByFanId("f", false).Select(avatar => avatar._id)), Is.EqualTo("ab"));
        Assert.That(DataCollection.GetStagesByFanCategories(["singers", "singers"]).Single().name, Is.EqualTo("s"));

        string? Picture(string setting)
        {
            // The player holds two settings, and only the second is equipped, so the picture must
            // follow what is equipped and not what comes first.
            Model.superFans = [new() { fanID = "f",
                fansSettings = [new() { fansSettingID = "own" }, new() { fansSettingID = setting, equipped = true }] }];
            return club.GetImageUrl();
        }
        // The first value is read before Picture gives the player a club. The club's own image
        // stands in there, and also when the equipped setting has no image ("bare") or is unknown
        // ("gone").
        Assert.That((club.GetImageUrl(), Picture("own"), Picture("bare"), Picture("gone")), Is.EqualTo(("usual", "own", "usual", "usual")));
        // Without an avatarID the club's default avatar is used; a chosen one is found even if it
        // is hidden.
        Assert.That((Model.superFans![0].avatar?._id, new mPlayerSuperFans { fanID = "f", avatarID = "b" }.avatar?._id),
            Is.EqualTo(("a", "b")));
        // The player now holds "own" and "gone", yet "default" counts as owned too.
        Assert.That("own bare default".Split(' ').Select(id => DataCollection.GetSuperFansSettingBySettingId(id)!.IsOwned),
            Is.EqualTo(new[] { true, false, true }));
    }

    [Test]
    public void ChatsAreNewUntilTheyAreOpened()
    {
        Model.player = new() { _id = "me" };
        // Content is new while its ID differs from the one last saved: "1" before any save, then
        // "2" after "1" was saved. A club without content has nothing new.
        var own = new mPlayerSuperFans { _id = "m", lastContentID = "1" };
        Assert.That((own.HasNewChatroomContent, new mPlayerSuperFans().HasNewChatroomContent), Is.EqualTo((true, false)));
        own.SaveLastContentID();
        Assert.That(own.HasNewChatroomContent, Is.False);
        own.lastContentID = "2";
        Assert.That(own.HasNewChatroomContent);
    }

    [Test]
    public void ShopsByKindBrandAndClub()
    {
        Model.shops = All<mShop>($$$"""
            [{"name":"a","type":"draw","fanCategory":"x","endDate":"{{{In(-1)}}}","displayName":{},"description":{}},{"name":"b","type":"draw","fanCategory":"x","endDate":"{{{In(1)}}}","displayName":{},"description":{}},
            {"name":"c","type":"iap","fanCategory":"y","displayName":{},"description":{}},{"name":"d","type":"draw","brandID":"q","endDate":"","displayName":{},"description":{}}]
            """);
        // Shop a has ended, while c without an end date and d with an empty one stay open. An
        // empty type, unlike none, brings a back. A category asked for twice gives its shop once,
        // an empty list of categories does not filter, and an unknown one finds nothing.
        var found = new[]
        {
            Model.GetActiveShops(), Model.GetActiveShops(""), Model.GetActiveShops("draw"), Model.GetActiveShops("draw", "q"),
            Model.GetShopsByFanCategories("draw", ["x", "x"]), Model.GetShopsByFanCategories("draw", []),
            Model.GetShopsByFanCategories("draw", ["z"]),
        };
        Assert.That(found.Select(shops => string.Concat(shops.Select(shop => shop.name))),
            Is.EqualTo(new[] { "bcd", "abcd", "bd", "d", "b", "bd", "" }));
    }

    [Test]
    public void BooksFillWithWhatWasFound()
    {
        string Item(int i) => $$$"""{"_id":"{{{i}}}","name":"i{{{i}}}","addresses":{},"displayName":{},"description":{},"properties":{}}""";
        Publish($$$"""
            "items":[{{{Item(1)}}},{{{Item(2)}}},{{{Item(3)}}}],"catalogBooks":[{"name":"tea","displayName":{}},{"name":"empty","displayName":{},"default":true}],
            "catalog":[{"name":"i1","catalogBook":"tea"},{"name":"i2","catalogBook":"tea"},{"name":"i3","catalogBook":"tea"}]
            """);
        var tea = DataCollection.GetCatalogBookByName("tea")!;
        string Found(params int[] counts)
        {
            // The position in counts, plus one, is the item's ID, so Found(0, 1) means none of
            // item 1 and one of item 2. The books list items by name, so progress has to match the
            // two through the items.
            Model.playerCatalogs = counts.Index()
                .ToDictionary(entry => $"{entry.Index + 1}", entry => new mPlayerCatalog { count = entry.Item });
            return $"{tea.GetProgress()} {tea.GetCommentText() != ""} {string.Join(",", DataCollection.GetAllActiveCatalogBooks().Select(book => book.name))}";
        }
        // Progress is the share of items with a count above zero, cut to a whole number: 1 of 3
        // gives 33, 2 of 3 gives 66, and a second piece adds nothing. Tea is listed once something
        // in it is found, the default book even when empty.
        Assert.That(new[] { Found(), Found(0, 1), Found(1, 0, 1), Found(1, 1, 2) },
            Is.EqualTo(new[] { "0 False empty", "33 True tea,empty", "66 True tea,empty", "100 True tea,empty" }));
        Assert.That((DataCollection.GetCatalogBookByItemName("i3")?.name, DataCollection.GetCatalogBookByName("empty")!.GetProgress()),
            Is.EqualTo(("tea", 0)));
    }

    [Test]
    public void AnItemThatIsCountedTwiceHasItsLastCount()
    {
        // The entry without an itemID is dropped, and the later of the two for "a" replaces the
        // earlier, which leaves one entry with a count of 2.
        server.Answer("/players/catalog", """{"catalog":[{"itemID":"a","count":1},{"count":5},{"itemID":"a","count":2}]}""");
        var isDone = false;
        Model.GetUserCatalogs(() => isDone = true);
        game.Until(() => isDone);
        Assert.That((Model.playerCatalogs!.Count, Model.GetUserCatalogByItemId("a")?.count), Is.EqualTo((1, (int?)2)));
    }

    [Test]
    public void CampaignsOfBothKindsStandInOneOrder()
    {
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$$"""{"missions":{"campaignMissions":[{"name":"tea","sequence":5,"displayName":{}},{"name":"over","expiryDate":"{{{In(-1)}}}","displayName":{}},{"name":"rain","sequence":5,"expiryDate":"{{{In(1)}}}","displayName":{}}]}}""")));
        Model.snapCampaigns = All<mSnapCampaign>($$$"""[{"_id":"late","sequence":7},{"_id":"first"},{"_id":"gone","endDate":"soon"}]""");
        var missions = DataCollection.GetGenericMissions();
        // A campaign without a sequence comes first, equal sequences keep their given order, and 7
        // comes last. "over" has ended and "gone" has an unreadable end date, so both are missing.
        // A mission's ID is its name followed by its sequence.
        Assert.That(missions.Select(mission => mission.GetId()), Is.EqualTo(new[] { "first", "tea5", "rain5", "late" }));
        Assert.That(missions.Select(mission => mission.GetEndDate() is not null), Is.EqualTo(new[] { false, false, true, false }));
    }

    [Test]
    public void CitizensComeHomeWhenTheirTimeIsOver()
    {
        Model.nftTasks = All<mNftTask>($$$"""
            [{"playerTask":{"_id":"1","endTime":"{{{In(-1)}}}"}},{"playerTask":{"_id":"2","endTime":"{{{In(-1)}}}","completed":true}},{"playerTask":{"endTime":"{{{In(-1)}}}"}},
            {"durationMins":120,"playerTask":{"_id":"3","endTime":"{{{In(1)}}}"}},{"playerTask":{"_id":"4","endTime":"soon"}}]
            """);
        // Tasks 1 and 4 count: one ended an hour ago, the other has an unreadable end. Left out
        // are the completed one, the one without an ID and the one still running.
        Assert.That((Model.GetFinishedTaskCount(), Model.nftTasks[3].IsDone), Is.EqualTo((2, false)));
        // With 60 of 120 minutes left, progress is 0.5; rounding hides the moments that pass
        // during the test.
        Assert.That(new[] { 0, 3, 4 }.Select(i => MathF.Round(Model.nftTasks[i].GetProgress(), 2)), Is.EqualTo(new[] { 1, 0.5f, 1 }));
    }

    [Test]
    public void StrengthGrowsWithPoints()
    {
        Assert.That((Model.GetMaxHp(), Model.GetCurrentHp()), Is.EqualTo((0, 0)));
        Publish(""" "skills":[{"name":"hp","maxData":{"base":100,"multiplier":2.5}}] """);
        Model.stats = [new() { statName = "hp", currentVal = 40, points = 3 }];
        // 100 + 3 * 2.5 = 107.5, cut to 107 and not rounded up.
        Assert.That((Model.GetMaxHp(), Model.GetCurrentHp()), Is.EqualTo((107, 40)));
    }

    /// <summary>Pages of campaigns ask for it again and again.</summary>
    [Test]
    public void AMembershipIsAskedForOnce()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        server.Answer("/merchants/record", """{"record":{"valid":false}}""");
        bool? Ask(string type, string record)
        {
            bool? answer = null;
            new mCampaignIconDataCondition { type = type, merchantID = "ho", recordName = record }.IsAchieved(isMet => answer = isMet);
            // The loading screen must be gone as well, so that one question is over before the
            // next begins.
            game.Until(() => answer is not null && !(LoadingUI.HasInstance && LoadingUI.Instance.isActive));
            return answer;
        }
        // A condition without a type fails without a request. The first "member" asks the server
        // and the second is answered from memory, though the answer was no.
        Assert.That((Ask("", "tea"), server.asked.Count, Ask("member", "tea"), Ask("member", "tea"), server.asked.Count),
            Is.EqualTo(((bool?)false, 0, (bool?)false, (bool?)false, 1)));
        var isSaved = false;
        Model.SetMerchantRecord("ho", "tea", "card 7", _ => isSaved = true);
        game.Until(() => isSaved);
        // The second request is the saving itself. The server's reply still says false, so the yes
        // comes from what was remembered.
        Assert.That((Ask("member", "tea"), server.asked.Count), Is.EqualTo(((bool?)true, 2)), "who has just joined is known");
    }

    /// <summary>
    /// A vote is over when its date is missing, unreadable or past; only a readable date ahead
    /// keeps it open.
    /// </summary>
    [TestCase(null, true)]
    [TestCase("soon", true)]
    [TestCase("2001-01-01", true)]
    [TestCase("2999-01-01", false)]
    public void TheVoteEnds(string? date, bool isOver)
    {
        Assert.That(ViewModel.IsVarloExpired(), "nobody has set one up");
        Model.gameConfigs = new() { varlo = mVarlo.Parse(new() { ["settings"] = new JsonObject { ["expiryDate"] = date } }) };
        Assert.That(ViewModel.IsVarloExpired(), Is.EqualTo(isOver));
    }

    [Test]
    public void ARewardNamesItsCouponByIdOrName()
    {
        Publish("""
            "coupons":[{"_id":"1","name":"tea","images":{},"displayName":{},"description":{},"instruction":{}},{"_id":"2","name":"bun","images":{},"displayName":{},"description":{},"instruction":{}}]
            """);
        string? Found(string? id, string? name) => DataCollection.GetCoupon(new() { rewardID = id, rewardName = name })?.name;
        // The ID wins over the name: "1" gives tea although the name says bun. An unknown or empty
        // ID falls back to the name, and with neither, or with no reward, there is no coupon.
        Assert.That((Found("1", "bun"), Found("9", "bun"), Found("", "tea"), Found(null, null), DataCollection.GetCoupon(null)),
            Is.EqualTo(("tea", "bun", "tea", (string?)null, (mCoupon?)null)));
    }
}
