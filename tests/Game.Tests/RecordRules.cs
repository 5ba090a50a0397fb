/*
 * Checks what the records make of server replies, and how the game data built from them is looked
 * up. Two tables carry most of it: Replies says which inputs are refused with a ParseException,
 * Looks pairs an input with the text its record should show. Both tables are read twice, once
 * plainly and once after Filling.Hasten has switched on the faster readers, so the two ways must
 * agree. Further tests cover localized texts, limits, zones and rewards. DataCollection, the
 * default language and the view model are shared state, so tests set what they need first. The
 * last class reads the server's sample world.
 */
using System.Globalization;
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What records make of what the server sends, and of what it should not have sent.</summary>
public class RecordRules : GameTest
{
    /// <summary>
    /// Called inside the functions of both tables, so each reading gets an object of its own and
    /// may change it.
    /// </summary>
    static JsonObject Dict(string json) => Json.ReadObject(json);

    /// <summary>Each line a way to break a reply, or to leave out what may be left out.</summary>
    static readonly (string name, Func<object?> read, bool isFine)[] Replies =
    [
        ("an item without addresses", () => mItemBlueprint.Parse(Dict("""{"displayName":{},"description":{},"properties":{}}""")), false),
        ("an item whose addresses are null", () => mItemBlueprint.Parse(Dict("""{"addresses":null,"displayName":{},"description":{},"properties":{}}""")), true),
        ("an item whose addresses are a list", () => mItemBlueprint.Parse(Dict("""{"addresses":[],"displayName":{},"description":{},"properties":{}}""")), false),
        ("a playground without data", () => mPlayground.Parse([]), false),
        ("game data without missions", () => mGameData.Parse([]), false),
        ("game data with nothing else", () => mGameData.Parse(Dict("""{"missions":null}""")), true),
        ("a list with a number among the records", () => mBrand.ParseAll([null, 1]), false),
        ("a list with a null among the records", () => mBrand.ParseAll([null]), true),
        ("a number among texts", () => mMerchant.Parse(Dict("""{"images":["a",3]}""")), false),
        ("a null among texts", () => mMerchant.Parse(Dict("""{"images":["a",null]}""")), true),
        ("a building style without roofs", () => mBuildingOutlook.Parse(Dict("""{"general":{"side":{},"material":{}},"specify":{}}""")), false),
        ("a building rule that is a number", () => mBuildingOutlook.Parse(Dict("""{"general":{"roof":{},"side":{},"material":{}},"specify":{"7":7}}""")), false),
        ("an envelope whose version is a number", () => mApiResponse.Parse(Dict("""{"version":5}""")), false),
        ("maintenance without a message", () => mApiResponse.Parse(Dict("""{"maint":{"maintCheck":true}}""")), false),
        ("maintenance with an empty message", () => mApiResponse.Parse(Dict("""{"maint":{"maintCheck":true,"message":null}}""")), true),
        ("a partner of no colour", () => mMerchantSetting.Parse(Dict("""{"color":"112233","textColor":"red","missionDescription":{}}""")), false),
        ("a partner in colours", () => mMerchantSetting.Parse(Dict("""{"color":"#112233","textColor":"0x11223380","missionDescription":{}}""")), true),
        ("a monster with an unknown enemy", () => mMonsterDecision.Parse(Dict("""{"enemyGroup":["Player","Dragon"]}""")), false),
        ("a prop with two info pages of one key", () => mPropData.Parse(Dict("""{"infoData":[{"key":"a"},{"key":"a"}]}""")), false),
        ("a prop with info pages", () => mPropData.Parse(Dict("""{"infoData":[null,{"key":"a"}]}""")), true),
        ("a map change that ends some day", () => mMapChange.Parse(Dict("""{"endDate":"soon"}""")), false),
        ("a coupon that ends some day", () => mPlayerCoupon.Parse(Dict("""{"expiryTime":"soon"}""")), true),
        ("a coupon whose code is a number", () => mPlayerCoupon.Parse(Dict("""{"code":5}""")), false),
        ("furniture without a place", () => mBoxHomeFurnitureData.Parse([]), false),
        ("a citizen with half a strength", () => mCitizenBlueprint.Parse(Dict("""{"data":{"power":5.5}}""")), false),
        ("a zone that is no text", () => mAdventureHere.Parse(Dict("""{"remaining":1,"zones":[{}]}""")), false),
        ("a record of the player without data", () => mBaseModel.Parse<mPlayerRecord>(Dict("{}")), false),
        ("a fan club named by a number", () => new mSuperFans().Parse(Dict("""{"name":5}""")), false),
        ("a fan club whose roadmap is a number", () => new mSuperFans().Parse(Dict("""{"name":"a","data":5}""")), true),
        ("a stage whose scene is a list", () => mAdventure.Parse(Dict("""{"scene":"[1]"}""")), false),
    ];

    /// <summary>
    /// A test for each row of Replies. The rows show the line between missing and null: a required
    /// key that is absent or of the wrong kind is refused, while the same key holding null is often
    /// accepted.
    /// </summary>
    [TestCaseSource(nameof(ReplyNames))]
    public void Refused(string name)
    {
        // Find takes the first match, so two rows of one name would hide the second; names in the
        // table have to be unique.
        var (_, read, isFine) = Array.Find(Replies, reply => reply.name == name);
        // The reading happens here and not when the table is built, so a refusal fails this one
        // test and not the whole class. Assert.Throws wants exactly ParseException, not a derived
        // or another type.
        if (isFine) Assert.That(read(), Is.Not.Null);
        else Assert.Throws<ParseException>(() => read());
    }

    /// <summary>
    /// Only the names go to the test runner, because they can be shown and told apart, which the
    /// functions cannot; the test looks its row up again.
    /// </summary>
    static IEnumerable<string> ReplyNames => Replies.Select(reply => reply.name);

    /// <summary>Dialects, defaults and leftovers: the object, and what a look at its record shows.</summary>
    static readonly (Func<JsonObject, object?> read, string json, string expected)[] Looks =
    [
        (d => Reward(d), """{"itemID":"i","count":3,"name":"n"}""", "item i  3"),
        (d => Reward(d), """{"rewardID":"c","type":"coupon","amount":2}""", "coupon c  2"),
        (d => Reward(d), """{"rewardID":"c","rewardType":null,"type":"coupon","count":1,"amount":2}""", " c  1"),       // the key decides, not its value
        (d => Reward(d), """{"name":"n","rewardType":"item","rewardCount":4}""", "item  n 4"),
        (d => Reward(d), """{"rewardID":"","name":"","count":4}""", "none"),
        (d => mItem.Parse(d) is var i ? $"{i.itemName} {i.itemID} {i.count}" : "", """{"rewardName":null,"itemName":"B","itemID":"b","itemCount":2,"count":5}""", " b 2"),
        (d => mNpc.Parse(d).address, "{}", ""),
        (d => mNpc.Parse(d).address ?? "none", """{"addresses":{}}""", "none"),
        (d => mCouponData.Parse(d).alertBeforeRedeem, "{}", "True"),
        (d => mCouponData.Parse(d).alertBeforeRedeem, """{"alertBeforeRedeem":false}""", "False"),
        (d => mCoupon.Parse(d).Image, """{"images":["a","b"],"displayName":{},"description":{},"instruction":{},"icon":"i"}""", "a"),
        (d => mCoupon.Parse(d).Image, """{"images":["a",5],"displayName":{},"description":{},"instruction":{}}""", "a"),
        (d => mCoupon.Parse(d).Image, """{"images":[],"displayName":{},"description":{},"instruction":{},"icon":"i"}""", "i"),
        (d => mPlayer.Parse(d).tutorialLevel, """{"tutorialLevel":null}""", "-1"),
        (d => mTouchPoint.Parse(d).maxTutorialLevel, "{}", "999999"),
        (d => mTouchPoint.Parse(d).maxTutorialLevel, """{"maxTutorialLevel":null}""", "0"),
        (d => mAuth.Parse(d) is var a ? (a.inventory is null, a.mapTreasures?.Count) : "", """{"inventory":null,"mapTreasure":[],"mapTreasures":[{}]}""", "(True, 0)"),
        (d => mBuildingOutlookCondition.Parse(d) is var c ? (c.conform(-5f), c.conform(30f), c.conform(30.5f)) : "", """{"maxHeight":30}""", "(True, True, False)"),
        (d => mDrawList.Parse(d).drawItems[0].displayProbVal, """{"displayName":{},"description":{},"totalProb":8,"drawItems":[{"probVal":1}]}""", "12.5"),
        (d => mBuildingNews.Parse(d).ownerDesc, """{"ownerDesc":"a\\nb"}""", "a\nb"),
        (d => mPoi.Parse(d).GetName(), """{"displayName":{"en":"own"},"pointType":{"displayName":{"en":""} } }""", ""),
        (d => mPoiStageDetail.Parse(d).type, """{"type":"Boss"}""", "Boss"),
        (d => mAdventureScene_Data.Parse(d) is var s ? (s.tutorialLevel, s.tutorialData is null) : "", """{"tutorialLevel":3,"tutorialData":{}}""", "(0, True)"),
        (d => mScanResult.Parse(d).stage.name, """{"stage":{"name":"outside","stage":{"name":"inside"}}}""", "inside"),
        (d => mStageRankings.Parse(d).topRankings.Select(r => r.isMe ? "I" : "-").Aggregate(string.Concat), """{"topRankings":[{"rank":1},{"rank":3},{"rank":3}],"playerRanking":{"rank":3}}""", "-I-"),
        (d => mMapEventData.Parse(d).media?[0], """{"media":[5]}""", "5"),
        (d => mMapChange.Parse(d).pointData.turnOnDeco.Count, """{"pointData":{"turnOnDeco":[5]}}""", "1"),
        (d => string.Join(",", mCitizenBlueprint.Parse(d).partData.Select(part => $"{part.name}:{part.value}")), """{"partData":{"hat":"red","size":3}}""", "hat:red,size:"),
        (d => mAdventureHereZone.Parse(d).dimensionData, """{"dimensionData":{"x":3,"y":4.5}}""", "<3, 4.5>"),
        (d => mCampaignIconData.Parse(d).GetRow()?.Count ?? -1, "{}", "-1"),
        (d => mCampaignIconData2.Parse(d).textStyle.fontSize, """{"textStyle":{"fontSize":"16"}}""", "16"),
        (d => new mInfoData().Parse(d)!.content[0].code, """{"content":[{"code":7}]}""", "7"),
        (d => new mSuperFans().Parse(d) is { } f ? (f.data is null, f.name) : "", """{"data":{"roadmap":{"roadmapID":5}},"name":"a"}""", "(False, a)"),        // only the innermost is lost
        (d => new mMapDataActionLimit().Parse(d) is { } l ? (l.total, l.limitType, l.name ?? "none", l.nextDayChange.Year) : "", """{"total":2.0,"name":null}""", "(0, , none, 1)"),
        (d => new mFansCategory().Parse(d)!.featured, """{"featured":"true"}""", "True"),
        (d => new mFansCategory().Parse(d)!.featured, """{"featured":"True"}""", "False"),
        (d => mRetailPoint.Parse(d).CanRedeemRewardCount, """{"rewards":[{"worldLimit":-1,"personalLimit":1,"personalTotal":1},{"worldLimit":-1,"personalLimit":1},{"worldLimit":-2,"personalLimit":-1}]}""", "1"),
        (d => mPlayerCoupon.Parse(d).GetUseTimeText(), """{"useCountLimit":5,"useCount":2}""", "3/5 left"),
        (d => mPlayerCoupon.Parse(d).GetUseTimeText(), """{"useCountLimit":1}""", ""),
        (d => Photos(d), """{"status":"approved","personalLimit":3,"personalCount":2}""", "approved"),
        (d => Photos(d), """{"status":"approved","personalLimit":3,"personalCount":3}""", "finished"),
        (d => Photos(d), """{"status":"approved","personalLimit":3,"personalCount":4}""", "normal"),
        (d => Photos(d), """{"status":"approved","personalLimit":-1,"personalCount":9}""", "approved"),
        (d => Photos(d), "{}", "normal"),
        (d => mRetailPointCoupon.ParseAll2([d])[0] is var c ? (c.name, c.worldLimit) : "", """{"name":"tea","worldLimit":-1,"images":{},"displayName":{},"description":{},"instruction":{}}""", "(tea, -1)"),
        (d => mNewsContent.Parse(d) is var b ? (b.GetValue(), b.data!["fontSize"], b.IsText, b.actionData is null) : "", """{"type":"text","zh":"街","en":"street","fontSize":24}""", "(street, 24, True, True)"),
        (d => mNewsMessageTimeLine.Parse(d).enable, """{"name":"rain"}""", "False"),
        (d => mObjectivePropEvent.Parse(d) is var e ? (e.objectiveResultKey, e.point) : "", """{"dropID":"rung","itemID":"7"}""", "(rung, 7)"),
        (d => mActionLimit.Parse(d).GetFreeDrawCount(), """{"limitCount":1,"total":1,"firstDates":["soon"]}""", "1"),
        (d => new mFansQuiz().Parse(d)!.answers.Count, """{"answers":{"1":"a","2":"b"}}""", "2"),
    ];

    /// <summary>
    /// A record that is not worth keeping comes back as null and shows as "none". Missing parts
    /// leave their blanks, so "item i  3" with two spaces says that the name was dropped in favour
    /// of the itemID.
    /// </summary>
    static string Reward(JsonObject dict)
        => new mReward().Parse(dict) is { } r ? $"{r.rewardType} {r.rewardID} {r.rewardName} {r.count}" : "none";

    /// <summary>
    /// Gives the names of all states that hold, so two at once would read "approved finished" and
    /// fail. Of a limit of 3, two uses are approved, three finished and four normal; a limit of -1
    /// never runs out.
    /// </summary>
    static string Photos(JsonObject dict)
    {
        (dict["displayName"], dict["description"]) = (null, null);
        // The two texts are put in as null just before, so that the rows above can leave them out
        // and show only what matters for the state.
        var mission = mSnapCampaignDetail.Parse(dict);
        return string.Join(" ", new[] { (mission.IsApproved, "approved"), (mission.isFinished, "finished"),
            (mission.IsNormal, "normal") }.Where(state => state.Item1).Select(state => state.Item2));
    }

    /// <summary>
    /// Compares the whole table as one list, in its order; the failure names the index of the first
    /// row that differs. A row that throws stops the test for all of them.
    /// </summary>
    [Test]
    public void Read() => Assert.That(ReadAll, Is.EqualTo(Looks.Select(look => look.expected)));

    /// <summary>
    /// The brackets read everything at once. A lazy sequence would be read only when compared, and
    /// the test below would then see the fast readers twice. The invariant culture keeps 12.5 with
    /// a point on every machine.
    /// </summary>
    static IEnumerable<string> ReadAll() => [.. Looks.Select(look => string.Create(CultureInfo.InvariantCulture, $"{look.read(Dict(look.json))}"))];

    /// <summary>Classes of which thousands come are read by code of their own.</summary>
    [Test]
    public void ReadTheSameOnceManyHaveCome()
    {
        // Must come before Hasten, as it holds the answers of the plain readers.
        var first = ReadAll();
        foreach (var filling in Filling.All) filling.Hasten();
        Assert.That(ReadAll, Is.EqualTo(first));
        // The refusals have to survive as well: a fast reader that skips a check would let a
        // broken reply through. The name is given as the message, as there is one test for all
        // rows.
        foreach (var (name, read, isFine) in Replies) Assert.That(() => read(), isFine ? Throws.Nothing : Throws.TypeOf<ParseException>(), name);
    }

    /// <summary>New game data is read while the game reads its answers.</summary>
    [Test]
    public void ReadBesideEachOther()
    {
        // The two rows hold their keys in a different order and number, so a reader that remembers
        // where a key stood in the last row would mix up the versions.
        JsonObject[] rows = [Dict("""{"gameDataVersion":"8","appVersionIOS":"1"}"""),
            Dict("""{"appVersionAOS":"2","appVersionIOS":"1","gameDataVersion":"8"}""")];
        // All threads share the two rows and switch between them. A null or a wrong version is
        // counted, and an exception in any thread fails the test as well.
        Assert.That(ParallelEnumerable.Range(0, 200_000).Count(i => mVersion.Parse(rows[i % 2]) is not { gameDataVersion: "8", appVersionIOS: "1" }), Is.Zero);
    }

    [Test]
    public void PagesOfTheVoteAreThere()
    {
        // Finds the pages by reflection: the fields whose type is a record itself. Lists of
        // records do not match, and a page added later is tested without touching this code.
        var names = typeof(mTivVotingData).GetFields().Where(field => typeof(mBaseModel).IsAssignableFrom(field.FieldType))
            .Select(field => field.Name).ToList();
        var dict = new JsonObject { ["limit"] = 2,
            ["tivRewards"] = new JsonList { new JsonObject { ["itemID"] = "a" }, new JsonObject() } };
        // Each page gets its own name as title, so a page read from the key of another one would
        // show.
        foreach (var name in names)
            dict[name] = new JsonObject { ["characters"] = new JsonList { new JsonObject { ["name"] = "a" }, null, new JsonObject() },
                ["titleText"] = new JsonObject { ["en"] = name } };
        var vote = mBaseModel.Parse<mTivVotingData>(dict)!;
        // Of three characters the null is dropped but the empty one stays, making 2; of two
        // rewards the empty one is dropped. The missing rewardCodes become an empty list, not
        // null.
        Assert.That((vote.votePage.characters.Count, vote.successfulPage.titleText.GetValue(), vote.tivRewards.Count, vote.rewardCodes),
            Is.EqualTo((2, "successfulPage", 1, new List<string?>())));
        foreach (var name in names)
        {
            // A copy without one page, so the full dictionary stays whole for the next round. Each
            // page is required: leaving out any one has the vote refused.
            var without = new JsonObject();
            foreach (var (key, value) in dict) if (key != name) without[key] = value;
            Assert.Throws<ParseException>(() => mBaseModel.Parse<mTivVotingData>(without), name);
        }
    }

    /// <summary>
    /// The starting values differ from the usual defaults, so it can be told whether the parser has
    /// overwritten a field or left it alone.
    /// </summary>
    sealed class Numbers : mBaseModel { public bool isOn = true; public float size = 1; public List<int> counts = [1]; public DateTime date = DateTime.MaxValue; }

    /// <summary>The older strict kind leaves alone what it does not know, and takes no null for a flag.</summary>
    [Test]
    public void OlderRecords()
    {
        static string Look(Numbers? n) => n is null ? "none" : $"{n.isOn} {n.size} {n.counts.Count} {n.date == DateTime.MaxValue}";
        // Missing fields are reset to false, 0 and an empty list, and do not keep what the class
        // starts with. Only the date stays, as this parser does not know the type.
        Assert.That(Look(mBaseModel.Parse<Numbers>("{}")), Is.EqualTo("False 0 0 True"));
        // The "a" among the numbers is skipped without complaint, leaving two, and the date is
        // left alone even when one is given.
        Assert.That(Look(mBaseModel.Parse<Numbers>("""{"isOn":true,"size":3,"counts":[1,"a",2],"date":"2024-03-01"}""")), Is.EqualTo("True 3 2 True"));
        // With a key the record is taken from below it. A missing key or no object at all gives
        // null and no exception.
        Assert.That((Look(mBaseModel.Parse<Numbers>(Dict("""{"a":{"size":2}}"""), "a")), Look(mBaseModel.Parse<Numbers>(Dict("{}"), "a")), Look(mBaseModel.Parse<Numbers>(null, "a"))), Is.EqualTo(("False 2 0 True", "none", "none")));
        // A missing flag counts as false, but one that is there and null is refused.
        Assert.Throws<ParseException>(() => mBaseModel.Parse<Numbers>("""{"isOn":null}"""));
    }

    /// <summary>Whoever writes a story or a room must find it again.</summary>
    [Test]
    public void StoriesSurviveTheirFile()
    {
        // Most fields are left unset on purpose: what is null when written must be null when read,
        // and must not turn into an empty list or a zero position.
        var story = new mChatJson { storyName = "a",
            speech = [new() { index = 1, content = new() { zh = "早晨" }, camPos = new() { x = 0.1f },
                address = [new() { addressName = "lok" }] }] };
        var text = Json.Write(story);
        var again = mChatJson.Parse(Json.ReadObject(text));
        // Comparing the second text with the first covers all that is written; the two nulls are
        // looked at separately, since a field that was left out does not show in the text.
        Assert.That((Json.Write(again), again.speech![0].nextIndex, again.speech[0].address![0].pos),
            Is.EqualTo((text, (List<mChatNextIndex>?)null, (mVector3?)null)));
    }

    /// <summary>As many open zones as the player may still play, and what lies between them.</summary>
    [TestCase(2, "abc")]
    [TestCase(0, "")]
    [TestCase(9, "abcd")]
    public void ZonesAreCut(int remaining, string expected)
    {
        // The view model must be in the scene before Parse, as the cutting asks it which zones are
        // already played.
        new SceneObject("Services").Add<ViewModel>().playedZoneKeys = ["b"];
        var zones = new JsonList();
        // The zones are texts holding JSON, not objects, just as the server sends them; this is
        // why stringData can be compared with them further down.
        foreach (var key in "abcd") zones.Add($$"""{"key":"{{key}}"}""");
        var here = mAdventureHere.Parse(new() { ["remaining"] = remaining, ["zones"] = zones });
        // With 2 remaining, a and c are the open ones, and the played b between them stays without
        // being counted: "abc". With 0 nothing is left, and 9 is more than there are, so all four
        // stay.
        Assert.That(string.Concat(here.zones.Select(zone => zone.key)), Is.EqualTo(expected));
        Assert.That(here.zones.Select(zone => zone.stringData), Is.EqualTo(zones.Take(expected.Length)),
            "the report sends them back as they came");
    }

    [TestCase(150, 3)]
    [TestCase(120, -1)]
    [TestCase(999, 4)]
    public void PointsOpenStages(int points, int highest)
    {
        // Stages of another club lie in the same list: g would open stage 9 for a single point,
        // and 999 points of f must still give 4.
        DataCollection.Set(Data("[]", ""","fansPointsRewards":[{"fanID":"f","stage":1,"points":50},{"fanID":"f","stage":2,"points":100},{"fanID":"f","stage":3,"points":150},{"fanID":"f","stage":4,"points":200},{"fanID":"g","stage":9,"points":1}]"""));
        var own = new mPlayerSuperFans { fanID = "f", lastPointsRewardStage = 2, points = points };
        // Stage 2 has been redeemed. 150 points reach stage 3 exactly and open it, 120 reach
        // nothing new and give -1. The next and the current stage follow from the redeemed one and
        // not from the points.
        Assert.That((own.GetMaxCanRedeemRewardStage(), own.GetNextRewardStage()?.stage, own.GetCurrentRewardStage()?.stage),
            Is.EqualTo((highest, (int?)3, (int?)2)));
    }

    // ---- localized texts

    [TestCase("""{"zh":"街","en":"street"}""", "", "street")]
    [TestCase("""{"zh":"街","en":""}""", "zh", "街")]
    [TestCase("""{"zh":"街","en":""}""", "en", "")]
    [TestCase("""{"zh":"街","fr":"rue"}""", "fr", "rue")]
    [TestCase("{}", "zh", "")]
    public void OwnLanguageFirst(string json, string usual, string expected)
    {
        // DefaultLanguage is static and shared by all texts, so it is put back even when an
        // assertion fails.
        var before = mLocaleText.DefaultLanguage;
        try
        {
            mLocaleText.DefaultLanguage = () => usual;
            Assert.That(mLocaleText.From(Dict(json)).GetValue(), Is.EqualTo(expected));
            // The same text read by the strict parser has to agree; the language fr is not
            // compared there.
            if (usual != "fr") Assert.That(new mLocaleText().Parse(Dict(json))!.GetValue(), Is.EqualTo(expected), "in a strict record");
        }
        finally { mLocaleText.DefaultLanguage = before; }
    }

    [Test]
    public void TextsMadeByHandNeedTheirTable()
    {
        // GetValue looks into a table which Parse and From fill, not into the fields. A text built
        // in code shows nothing until its fields are copied over.
        var text = new mLocaleText { en = "street" };
        Assert.That(text.GetValue(), Is.Empty);
        text.SerializeLanguageIntoDictionary();
        Assert.That(text.GetValue(), Is.EqualTo("street"));
    }

    // ---- the game data

    static mGameData Data(string items = "[]", string more = "")
        => mGameData.Parse(Dict($$"""{"missions":{},"items":{{items}}{{more}}}"""));
    /// <summary>
    /// The empty objects are needed, as an item without these keys is refused. What comes in more
    /// is pasted inside the braces and so must begin with a comma.
    /// </summary>
    static string ItemOf(string id, string name, string more = "") => $$"""{"_id":"{{id}}","name":"{{name}}","addresses":{},"displayName":{},"description":{},"properties":{}{{more}}}""";

    [Test]
    public void LaterGameDataTakesOver()
    {
        // Two items share a name and the third has none. By name the later one wins, while by id
        // each is found; the unnamed one cannot be had by an empty name.
        DataCollection.Set(Data($"[{ItemOf("1", "bun")},{ItemOf("2", "bun")},{ItemOf("3", "")}]"));
        Assert.That((DataCollection.GetItemBlueprint("bun")!._id, DataCollection.GetItemById("1")!._id,
            DataCollection.GetItemById("3")!._id, DataCollection.GetItemBlueprint("")), Is.EqualTo(("2", "1", "3", (mItemBlueprint?)null)));
        // New data without items clears the names but keeps the ids, so something that was stored
        // under an id earlier can still be shown.
        DataCollection.Set(Data());
        Assert.That((DataCollection.GetItemBlueprint("bun"), DataCollection.GetItemById("1")?.name),
            Is.EqualTo(((mItemBlueprint?)null, "bun")), "an old id may still lie in a bag");
        // Parse throws before Set is even called, so what the collection holds stays as it was.
        Assert.Throws<ParseException>(() => DataCollection.Set(Data("[5]")));
        // The fan club has a name but no id and must not be found under an empty one. The text k
        // comes twice, and the later "new" replaces "old".
        DataCollection.Set(Data("[]", ""","fans":[{"name":"a"}],"content":[{"language":"en","contentName":"k","text":"old"},{"language":"en","contentName":"k","text":"new"}],"tips2":[{"name":"t","description":{}}]"""));
        Assert.That((DataCollection.GetSuperFansById(""), DataCollection.GetSuperFansById(null), DataCollection.GetTipsByName("t")?.Count,
            DataCollection.GetTipsByName("u")), Is.EqualTo(((mSuperFans?)null, (mSuperFans?)null, (int?)1, (List<mTip>?)null)));
        // A key without a text gives itself back, so that something can be shown; with true it
        // gives an empty text instead.
        Assert.That(("k".ContentTr(), "nobody".ContentTr(), "nobody".ContentTr(true)), Is.EqualTo(("new", "nobody", "")));
    }

    [Test]
    public void TreasuresInTheirOrder()
    {
        string Treasure(string name, int sequence) => ItemOf(name, name, $$""","type":"MapTreasure","mapTreasure":{"sequence":{{sequence}}}""");
        // a and c have the same sequence and must keep the order of the list, so sorting has to be
        // stable. The item d is no treasure and drops out.
        DataCollection.Set(Data($"[{Treasure("a", 2)},{Treasure("b", 1)},{Treasure("c", 2)},{ItemOf("d", "d")}]"));
        Assert.That(DataCollection.GetMapTreasureItems().Select(item => item.name), Is.EqualTo(new[] { "b", "a", "c" }));
    }

    [Test]
    public void EveryMonsterHasItsOwnBlueprint()
    {
        DataCollection.Set(Data("[]", ""","monsters":[{"_id":"1","name":"slime","displayName":{"en":"Slime","fr":"Gelée"},"attribute":{"hp":5,"camInfo":{"camLocalPos":{"x":0.1}}},"ai":{"mindSet":{"enemyGroup":["Boss"],"status":[{"actionToTake":"Escape","changes":[{"toStatus":["a",null]}]}]}}}]"""));
        // By name each call hands out a copy of its own, by id the stored blueprint.
        var (one, other) = (DataCollection.GetMonsterBlueprint("slime")!, DataCollection.GetMonsterBlueprint("slime")!);
        // The copy is complete, down to the nested camera position and the changes of a status.
        // The next line asks for a language which has no field of its own and lives only in the
        // table.
        Assert.That(Json.Write(one), Is.EqualTo(Json.Write(DataCollection.GetMonsterById("1"))));
        Assert.That(one.displayName.data!["fr"], Is.EqualTo("Gelée"));
        // One change to a plain value and one to a list deep inside: a shallow copy would pass the
        // first and fail the second.
        one.attribute.hp = 0;
        one.ai.mindSet.status.Clear();
        Assert.That((other.attribute.hp, DataCollection.GetMonsterById("1")!.ai.mindSet.status.Count), Is.EqualTo((5, 1)));
    }

    /// <summary>Limits of free draws: the window gives uses back one by one, a day all at once.</summary>
    [TestCase("daily", 3, 5, "", -2, false)]
    [TestCase("", 3, 3, "61", 1, true)]
    [TestCase("", 3, 3, "30", 0, false)]
    [TestCase("", 2, 2, "", 0, true)]
    [TestCase("", 0, 0, "99", 1, false)]
    [TestCase("", 2, 5, "99,98", 2, true)]
    public void FreeDraws(string kind, int most, int used, string minutesAgo, int left, bool isFree)
    {
        // Written without a zone mark, so the dates are read as local time, on the same clock that
        // made them.
        var dates = minutesAgo.Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(ago => (object?)Common.GetCurrentTime().AddMinutes(-int.Parse(ago)).ToString("s"));
        var dict = new JsonObject { ["limitTime"] = 60, ["limitCount"] = most, ["total"] = used, ["limitType"] = kind };
        // Through text and back, so that the dates arrive as the list the parser expects and not
        // as an array of objects.
        dict["firstDates"] = Json.Read(Json.Write(dates.ToArray()));
        var limit = mActionLimit.Parse(dict);
        // The window is 60 minutes: a use 61 minutes old gives one back, one 30 minutes old does
        // not. Daily limits simply subtract, 3 - 5 = -2. Both answers are checked because they can
        // differ: without dates nothing is left and yet the draw is free, and with a limit of 0
        // one is left and it is not.
        Assert.That((limit.GetFreeDrawCount(), limit.IsFree()), Is.EqualTo((left, isFree)));
    }
}

/// <summary>The sample world of the server, as the game takes it over.</summary>
public class GameDataRules : GameTest
{
    /// <summary>
    /// Made once for the class. It is kept as text, so each test reads an object of its own.
    /// </summary>
    static readonly string Text = new Streetlore.Server.WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "1.0.0")
        .GameData.ToJsonString();

    [Test]
    public void EveryListIsFilled()
    {
        var data = mGameData.Parse(Json.ReadObject(Text));
        // Looks at each public field that is a collection; one that is null counts as empty.
        // Whoever adds a list to mGameData has to put an example into the sample world too, and
        // the failure names the fields that have none.
        var lists = typeof(mGameData).GetFields().Where(field => typeof(System.Collections.ICollection).IsAssignableFrom(field.FieldType))
            .ToDictionary(field => field.Name, field => ((System.Collections.ICollection?)field.GetValue(data))?.Count ?? 0);
        Assert.That(lists.Where(list => list.Value == 0).Select(list => list.Key), Is.Empty);
        // The missions of a campaign lie one level deeper, where the search above does not reach.
        Assert.That(data.missions.campaignMissions.SelectMany(campaign => campaign.missions), Is.Not.Empty);
    }

    /// <summary>The next start reads what this one has stored.</summary>
    [Test]
    public void StoringChangesNothing()
    {
        var first = Json.ReadObject(Text);
        // Compares the objects and not the texts, so the server may format its numbers and spaces
        // differently from Json.Write.
        Assert.That(Json.Read(Json.Write(first)), Is.EqualTo(first));
    }
}
