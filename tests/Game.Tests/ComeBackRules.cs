/*
 * Plays what goes on while a player is away: homes that rest or are being built, leaves that grow
 * back, a pot with a plant, and a memory that speaks. A test writes the keys an earlier visit
 * would have saved, with Ago setting their times back, and then builds the prop through Village,
 * Leaves or Pot, whose Setup call takes them up. Keys must therefore be saved before the build,
 * and a first visit needs a record without them. Building the same prop again within a test stands
 * for the next visit, over the record the last one left. Results are read from the record, from
 * the prop's own state, and from what it sends to part and prop.
 */
using Status = Streetlore.PropComponent_OlmekKoalaSet.Status;

namespace Streetlore.Tests;

/// <summary>Games that go on between visits. What the stage remembers is written as an earlier visit would have left it.</summary>
public class ComeBackRules : PropTest
{
    [SetUp] public void PutUpScreens() => Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();

    /// <summary>
    /// The format drops the seconds, so a saved time may be up to a minute older than asked: 9
    /// minutes can read as 9:59. Cases therefore keep a whole minute or more away from a limit,
    /// such as 9 and 12 around a rest of 10.
    /// </summary>
    static string Ago(double minutes) => DeviceClock.Now.AddMinutes(-minutes).ToString("yyyy-MM-dd HH:mm");
    /// <summary>
    /// A key that was never written reads as an empty text, so a test can compare "nothing saved
    /// yet" like any other value.
    /// </summary>
    static string Saved(string key) => PlayerStageRecord.ContainCache(key) ? PlayerStageRecord.GetCachedContent(key) : "";
    /// <summary>
    /// The item keeps its name whatever the attribute is. Leaf("stone") is thus still called leaf
    /// but lacks the attribute that homes ask for.
    /// </summary>
    static cPickingItem Leaf(string attribute = "leaf")
        => new() { itemData = new() { pickingItemName = "leaf", itemAttributes = new() { [attribute] = 1 } } };

    // ---- homes

    (PropComponent_OlmekKoalaMain Game, List<PropComponent_OlmekKoalaSet> Sets) Village()
    {
        // Only "a" is the main home. A rest lasts 10 minutes, building lasts 5, and a home needs 2
        // steps of progress. A thrown item counts as food when its "leaf" attribute is at least 1.
        PropComponent_OlmekKoalaSet Home(string id, Status status) => new SceneObject(id).Add(new PropComponent_OlmekKoalaSet
        {
            _setId = id, _defaultStatus = status, _isMainSet = id == "a", _cooldownMinute = 10, _constructingMinute = 5,
            _requiredProgress = 2, _onTapPropMessage = "memory",
            ThrowItemReactions = [new() { Conditions = [new() { field = "leaf", value = 1, check = GameDefine.Check.gte }],
                OnThrowPropMessage = "fed" }],
        }) as PropComponent_OlmekKoalaSet ?? throw new();
        List<PropComponent_OlmekKoalaSet> sets = [Home("a", Status.Idle), Home("b", Status.Idle), Home("c", Status.NotConstructed)];
        var game = new PropComponent_OlmekKoalaMain { _sets = sets, _progressIncrement = 1 };
        new SceneObject("village").Add(game);
        // Setup is where the visit begins: statuses, rests and finished buildings are worked out
        // here from the record, and the outcome is saved for the next call.
        game.Setup(part);
        return (game, sets);
    }

    /// <summary>
    /// The numbers stand for 0 NotConstructed, 1 Idle, 2 Cooldown, 3 Playing and 5 Constructing.
    /// With a rest of 10 minutes, 9 leaves "a" in Cooldown, while 12 ends it and wakes the home
    /// named as next. An id that no home has, like "gone", is passed over, and a home without an
    /// entry keeps its default. Both "x" and the unknown 9 are read as 0.
    /// </summary>
    [TestCase("", "", 0, "Playing Idle NotConstructed", TestName = "{m}(the first visit)")]
    [TestCase("a:2,b:1,c:0", "b", 9, "Cooldown Idle NotConstructed", TestName = "{m}(they still rest)")]
    [TestCase("a:2,b:1,c:0", "b", 12, "Idle Playing NotConstructed", TestName = "{m}(the next one is awake)")]
    [TestCase("a:2,b:1,c:0", "a", 12, "Playing Idle NotConstructed", TestName = "{m}(the same one again)")]
    [TestCase("b:2,gone:3,a:1", "b", 1, "Cooldown Cooldown NotConstructed", TestName = "{m}(the main one rests with any other)")]
    [TestCase("a:1,b:x,c:9", "", 0, "Playing NotConstructed NotConstructed", TestName = "{m}(nonsense counts as 0)")]
    public void TheVillageIsAsItWasLeft(string status, string next, int minutes, string expected)
    {
        // On a first visit none of the three keys may exist, so they are left out altogether and
        // not saved as empty texts.
        if (status != "")
        {
            PlayerStageRecord.CacheSaveString("asps", status);
            PlayerStageRecord.CacheSaveString("ncs", next);
            PlayerStageRecord.CacheSaveString("lct", Ago(minutes));
        }
        Assert.That(string.Join(" ", Village().Sets.Select(set => set._currentStatus)), Is.EqualTo(expected));
    }

    [Test]
    public void LeavesBuildAHome()
    {
        var (village, sets) = Village();
        var home = sets[2];
        // Neither throw may count: the first goes to a home that already stands, the second
        // carries no "leaf" attribute. Progress stays unsaved and the text still asks for 2.
        village.OnThrowItemOnSet(sets[1], Leaf());
        village.OnThrowItemOnSet(home, Leaf("stone"));
        Assert.That((Saved("scp"), home.GetNeededLeavesText().GetValue()), Is.EqualTo(("", "Eucalyptus leaves still missing: 2.")));
        // A leaf thrown while a timeline runs is ignored, so of the two leaves around
        // OnStopTimeline just the later one is counted, giving "c:1".
        village.OnStartTimeline();
        village.OnThrowItemOnSet(home, Leaf());
        village.OnStopTimeline();
        village.OnThrowItemOnSet(home, Leaf());
        Assert.That((home._currentStatus, Saved("scp"), part.monoMessageToPart), Is.EqualTo((Status.NotConstructed, "c:1", "fed")));
        // The first of these brings progress to 2 and starts the building. The other comes too
        // late, so progress stays at "c:2" and does not reach 3.
        village.OnThrowItemOnSet(home, Leaf());
        village.OnThrowItemOnSet(home, Leaf());
        Assert.That((home._currentStatus, Saved("scp"), Saved("asps"), Saved("sv")),
            Is.EqualTo((Status.Constructing, "c:2", "a:3,b:1,c:5", "1")), "nobody needs a third one");

        Assert.That(Village().Sets[2]._currentStatus, Is.EqualTo(Status.Constructing));
        // Six minutes is past the building time of 5, so the next visit finds the home Idle and
        // removes its start time. Straight after the start, as above, it is still Constructing.
        PlayerStageRecord.CacheSaveString("csp_c", Ago(6));
        var (next, built) = Village();
        Assert.That((built[2]._currentStatus, PlayerStageRecord.ContainCache("csp_c")), Is.EqualTo((Status.Idle, false)));
        // The check stands before each update, so the flag must be missing through four updates
        // and appear with the fifth, not at once in Setup.
        for (var i = 0; i < 5; i++)
        {
            Assert.That(Pool.GetAccessComponentList<flagSceneEvenet>(), Is.Empty);
            next.OnUpdate(0.02f);
        }
        Assert.That(Pool.GetAccessComponentList<flagSceneEvenet>().Single().eventKey, Is.EqualTo("Interacted"),
            "the scene hears of it a few frames later");
    }

    [Test]
    public void OneHomeAVisitIsFinished()
    {
        PlayerStageRecord.CacheSaveString("asps", "a:3,b:5,c:5");
        foreach (var id in (string[])["b", "c"]) PlayerStageRecord.CacheSaveString("csp_" + id, Ago(60));
        // Both buildings were due long ago, yet one Setup finishes just the first, "b". The second
        // round reads what the first saved and finishes "c".
        foreach (var expected in (string[])["Playing Idle Constructing", "Playing Idle Idle"])
            Assert.That(string.Join(" ", Village().Sets.Select(set => set._currentStatus)), Is.EqualTo(expected));
    }

    [Test]
    public void AMemoryIsGivenOnce()
    {
        var (village, sets) = Village();
        village.OnTapSet(sets[0]);
        // Which home wakes next is not fixed, so either standing one is accepted. "c" is not built
        // and may not be named.
        Assert.That((part.monoMessageToPart, Saved("asps"), Saved("ncs") is "a" or "b", Saved("lct")),
            Is.EqualTo(("memory", "a:2,b:1,c:0", true, Ago(0))));
        // Emptied first, as the message of the first tap would otherwise still be there and hide
        // whether the second tap sent one.
        part.monoMessageToPart = null;
        village.OnTapSet(sets[0]);
        Assert.That((part.monoMessageToPart, NpcDialogUI.HasInstance), Is.EqualTo(((string?)null, true)), "it says when to come back");
    }

    /// <summary>
    /// The pattern with var always matches and merely names the result, so that both languages can
    /// be compared in one expression.
    /// </summary>
    [Test]
    public void TheTimeToComeBackIsToldToTheMinute()
        => Assert.That(ComeBack.After(new(2026, 3, 7, 9, 5, 0), "請於 ", "後回來") is var text ? (text.zh, text.en) : default,
            Is.EqualTo(("請於 2026年3月7日 9時5分 後回來", "Please come back after 03/07/2026 09:05 complete")));

    // ---- leaves

    (PropComponent_OlmekLeafMain Tree, string Shown) Leaves(int count = 6)
    {
        // The leaves keep their order in the list, because the record knows them by index: leaf 0
        // is "spp_0".
        var leaves = Enumerable.Range(0, count).Select(i => (OlmekLeafSet)new SceneObject("leaf").Add(new OlmekLeafSet())).ToList();
        var tree = new PropComponent_OlmekLeafMain { _leaves = leaves, _spawnMinute = 10, _onTapMsg = "picked", _onDropPrefix = "drop",
            _onPropPartMsgPrefix = "msg" };
        new SceneObject("tree").Add(tree);
        tree.Setup(part);
        return (tree, string.Concat(leaves.Select(leaf => leaf.owner.active ? 'x' : '.')));
    }

    /// <summary>What hung there, how long ago, how many hang now, and where its clock stands after one more was picked.</summary>
    [TestCase("", 0, 5, 0, TestName = "{m}(the first visit)")]
    [TestCase("x.....", 9, 1, 9)]
    [TestCase("x.....", 25, 3, 5, TestName = "{m}(time towards the next one counts)")]
    [TestCase("xxxx..", 500, 6, 0, TestName = "{m}(a full row earns nothing)")]
    public void LeavesGrowAgain(string hung, int minutes, int now, int clock)
    {
        // An empty text has no characters and so saves no leaf. Together with the missing "lst"
        // that makes a first visit, on which five of six leaves hang.
        foreach (var (i, leaf) in hung.Index()) PlayerStageRecord.CacheSaveBoolean($"spp_{i}", leaf == 'x');
        if (hung != "") PlayerStageRecord.CacheSaveString("lst", Ago(minutes));
        var (tree, shown) = Leaves();
        Assert.That(shown.Count(leaf => leaf == 'x'), Is.EqualTo(now), shown);
        // A leaf grows each 10 minutes. After 25 minutes two have come, 1 + 2 = 3, and the 5
        // minutes left over stay on the clock. Picking does not restart it unless the row was
        // full, when it begins at the pick. The second tap meets a leaf already gone, so there is
        // one key and one signal.
        tree.OnTap(tree._leaves[0]);
        tree.OnTap(tree._leaves[0]);
        Assert.That((part.monoMessageToPart, prop.triggerKey.Single().Key, Saved("lst"), PlayerStageRecord.GetCachedBBoolean("spp_0")),
            Is.EqualTo(("picked", "drop1", Ago(clock), false)));
        Assert.That(Pool.GetAccessComponentList<flagReactionSignalFromPropPart>().Single().signal, Is.EqualTo("msg1"));
    }

    // ---- plants

    PropComponent_LarnowPlant Pot()
    {
        SceneObject Thing(string name) => new(name);
        ObjectPerformEasingScaleControl Sign(string name) => Thing(name).Add<ObjectPerformEasingScaleControl>();
        // Two seeds are summed: moon and sun give 2 + 1 = 3, moon twice gives 4, which no result
        // wants, so the default flower grows. Song and dusk both want 3, but song also wants a
        // comfort of 2.
        var pot = new PropComponent_LarnowPlant
        {
            reactions = [new() { reactionKey = "sun", value = 1 }, new() { reactionKey = "moon", value = 2 }],
            results = [new() { value = 3, comfortValue = 2, propResult = "song" }, new() { value = 3, propResult = "dusk" }],
            defaultResult = "flower",
            plantOnceMinute = 5, comfortOnceMinute = 10, maxComfortValue = 2, presentCanPlant = Sign("plant"), presentCanGet = Sign("get"),
            feedReact = Thing("feed").Add<PropComponent_SetThrowItemCreatePropMessage>(),
            presentOnFirstValue = [.. Enumerable.Range(0, 3)
                .Select(i => new PropComponent_LarnowPlant.StatusCompletePresent { value = i, present = Thing("look" + i) })],
            presentOnFinalValue = [.. ((string[])["song", "dusk", "flower"])
                .Select(key => new PropComponent_LarnowPlant.FinalCompletePresent { resultKey = key, present = Thing(key) })],
            comfortElements = [.. Enumerable.Range(0, 3)
                .Select(_ => (ClickActiveIndexElement)Thing("bell")
                    .Add(new ClickActiveIndexElement { collider = Thing("touch").Add<Collider>() }))],
        };
        Thing("pot").Add(pot);
        pot.Setup(part);
        return pot;
    }

    static int Waiting(PropComponent_LarnowPlant pot) => pot.comfortElements.Count(item => !item.isActived);
    /// <summary>
    /// Gives the name of the first look that is showing, or an empty text if none is.
    /// </summary>
    static string Look(PropComponent_LarnowPlant pot) => pot.presentOnFirstValue.Find(look => look.present.active).present?.name ?? "";

    [TestCase("moon", 0, "flower")]
    [TestCase("sun", 0, "dusk")]
    [TestCase("sun", 2, "song", TestName = "{m}(a comfortable one sings)")]
    public void TwoSeedsMakeAPlant(string second, int pats, string expected)
    {
        var pot = Pot();
        Assert.That((Waiting(pot), Look(pot), pot.feedReact._activated), Is.EqualTo((1, "look0", true)));
        Say("moon");
        Say(second);
        // The first seed needs its 5 minutes, so the second is refused for now: the sum stays 2
        // and no second seed is saved.
        Assert.That((PlayerStageRecord.GetCachedValue("ooo"), PlayerStageRecord.ContainCache("sss"), pot.feedReact._activated),
            Is.EqualTo((2, false, false)), "one after the other");
        for (var i = 0; i < pats; i++) pot.ReportComfortActive(default, i);

        PlayerStageRecord.CacheSaveString("lt", Ago(6));
        // The earlier pot's reactions still hang on the prop. They are cleared so that the next
        // seed is answered by the new pot alone.
        prop.partSignalReactor.Clear();
        pot = Pot();
        Assert.That((Look(pot), pot.feedReact._activated), Is.EqualTo(("look2", true)));
        Say(second);
        pot.OnTap(default);
        Assert.That(prop.triggerKey, Is.Empty, "it is still growing");

        // The second seed needs 5 minutes of its own, so the clock is set back once more before
        // the plant can be picked.
        PlayerStageRecord.CacheSaveString("lt", Ago(6));
        pot = Pot();
        pot.OnTap(default);
        // A second tap must not give the plant twice, which Single below would notice.
        pot.OnTap(default);
        game.Step(2.5f);
        Assert.That((prop.triggerKey.Single().Key, pot.presentOnFinalValue.Single(look => look.present.active).resultKey),
            Is.EqualTo((expected, expected)));
        Assert.That((PlayerStageRecord.ContainCache("ooo"), PlayerStageRecord.ContainCache("lct"),
            PlayerStageRecord.GetCachedBBoolean("GG")), Is.EqualTo((false, false, true)), "the next visit begins anew");
    }

    [TestCase(5, 0)]
    [TestCase(25, 2)]
    [TestCase(999, 3)]
    public void ComfortIsWantedAgain(int minutes, int waiting)
    {
        PlayerStageRecord.CacheSaveString("lct", Ago(minutes));
        var pot = Pot();
        // One bell waits per 10 minutes away: none after 5, two after 25, and no more than the
        // three there are after 999. Unlike with the leaves, the clock starts anew on arrival and
        // the time left over is lost.
        Assert.That((Waiting(pot), Saved("lct")), Is.EqualTo((waiting, Ago(0))));
        pot.ReportComfortActive(default, 0);
        Assert.That(PlayerStageRecord.ContainCache("cv"), Is.False, "an empty pot feels nothing");
    }

    [Test]
    public void APlantGrowsBeforeOnesEyes()
    {
        var pot = Pot();
        Say("sun");
        // A negative growing time is over at once, so the seed can ripen within this visit without
        // touching the saved time.
        pot.plantOnceMinute = -1;
        pot.OnUpdate(0.9f);
        Assert.That(Look(pot), Is.EqualTo("look0"), "it looks once a second");
        // 0.9 and 0.2 seconds make 1.1, which passes the full second at which the pot looks again.
        pot.OnUpdate(0.2f);
        Assert.That((Look(pot), pot.feedReact._activated), Is.EqualTo(("look1", true)));
    }

    [TestCase(0, false, "")]
    [TestCase(7, false, "seen")]
    [TestCase(3, true, "")]
    [TestCase(7, true, "seen")]
    public void WhatIsRememberedSaysAWord(int saved, bool checks, string word)
    {
        // With 0 the key is not written at all, which is a different case from a saved value that
        // does not fit, such as 3 where 7 is asked.
        if (saved > 0) PlayerStageRecord.CacheSaveValue("visits", saved);
        var memory = new PropComponent_LoadSaveValue { triggers = [new() { requirement = [new() { key = "visits", checkData = checks,
            value = 7 }], changeStatus = true, toPartMessage = "seen" }] };
        thing.Add(memory);
        memory.Setup(part);
        memory.Load();
        Assert.That(part.monoMessageToPart ?? "", Is.EqualTo(word));
    }
}
