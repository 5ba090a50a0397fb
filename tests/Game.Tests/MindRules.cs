/*
 * Checks the desk on which a monster's mind is edited, first as plain data and then by hand. The
 * data tests wrap the mind from Crab() in a VisualMonsterDecision, let UIData_Runtime turn it into
 * boxes and arrows, change those and look at what Save writes back. The tests by hand call
 * OpenDesk first, which replaces the shared game with one that knows a single monster, paper_crab,
 * and then drag, click and type through Box, Move and Choose. What they save is read back through
 * MindShelf under the monster's name.
 */
using System.Numerics;
using MainUI;
using VisualState;

namespace Streetlore.Tests;

/// <summary>The desk at which monsters get their minds.</summary>
public class MindRules : GameTest
{
    /// <summary>
    /// Null unless the variable is set, and then Look does nothing, so an ordinary run writes no
    /// pictures.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    static MonsterDecisionStatusChange Leads(MonsterDecisionStatusChange.ChangeRequirement when, float value, params string?[] to)
        => new() { changeTriggerType = when, changeTriggerValue = value, toStatus = [.. to] };

    /// <summary>It naps until it sees somebody; then it runs one way or the other.</summary>
    static MonsterDecision Crab() => new()
    {
        startStatus = "nap", belongToGroup = BattleDefine.Group.Boss, enemyGroup = [BattleDefine.Group.Player, BattleDefine.Group.Building],
        status =
        [
            new() { key = "nap", changes = [Leads(MonsterDecisionStatusChange.ChangeRequirement.SeePlayer, 0, "left", "right"),
                Leads(MonsterDecisionStatusChange.ChangeRequirement.Time, 9, "left")] },
            new() { key = "left", actionToTake = MonsterDecisionStatus.ActionType.MoveTowardPlayer, attackKeys = [" Pinch "],
                animationTriggerOnEnterStatus = " Run ",
                changes = [Leads(MonsterDecisionStatusChange.ChangeRequirement.Time, 2, "nap", "gone")] },
            new() { key = "right" },
        ],
    };

    /// <summary>
    /// Joins with single spaces so that a whole list can be compared as one string; a null name
    /// would leave an empty place.
    /// </summary>
    static string Names(IEnumerable<string?> names) => string.Join(' ', names);

    /// <summary>
    /// The round trip from mind to desk and back. Crab names five targets, but only three arrows
    /// may come of them: nap leads to left twice, which gives one arrow, and left leads to "gone",
    /// which is no status and gives none.
    /// </summary>
    [Test]
    public void AMindBecomesBoxesAndArrowsAndAgainAMind()
    {
        var asset = new VisualMonsterDecision { MonsterDecisionRef = Crab() };
        var runtime = new UIData_Runtime(asset);
        Assert.That(runtime.AllTransitions.Select(way => $"{runtime.GetStatus(way.startStateUiID)!.key}-{runtime.GetStatus(way.endStateUiID)!.key}"), Is.EqualTo(new[] { "nap-left", "nap-right", "left-nap" }), "one arrow for each pair");
        // The start status is marked on its box, and a mind without stored places puts its first
        // box at 5000 in both directions.
        Assert.That((runtime.AllStatuses[0].isStartStatus, runtime.AllStatuses[0].uiPosition, runtime.BelongToGroup),
            Is.EqualTo((true, new Vector2(5000), BattleGroup.Boss)));

        runtime.Save();
        // Read only after Save, so that the checks see what the asset holds now and not the mind
        // that went in.
        var saved = asset.MonsterDecisionRef!;
        // Single fails unless nap is left with exactly one change. Its two arrows are saved as two
        // targets of that change, and the second change to left, after 9, is gone because it had
        // no arrow of its own.
        Assert.That((saved.startStatus, saved.belongToGroup, Names(saved.status.Select(status => status.key)),
            Names(saved.status[0].changes.Single().toStatus)),
            Is.EqualTo(("nap", BattleDefine.Group.Boss, "nap left right", "left right")));
        // The animation trigger loses its outer spaces on the way, while the attack key keeps
        // them.
        Assert.That((saved.status[1].animationTriggerOnEnterStatus, saved.status[1].attackKeys[0], saved.status[1].actionToTake),
            Is.EqualTo(("Run", " Pinch ", MonsterDecisionStatus.ActionType.MoveTowardPlayer)));
        Assert.That(saved.enemyGroup, Is.EqualTo(new[] { BattleDefine.Group.Player, BattleDefine.Group.Building }));
    }

    /// <summary>
    /// A save that is refused must leave the asset whole. Line "2" holds the action, and "COUNT" is
    /// not accepted as one. A save that went through would have merged the two changes of nap into
    /// one, as the round trip shows, so a count of 2 proves that nothing was written.
    /// </summary>
    [Test]
    public void WhatTheGameWouldNotKnowSavesNothing()
    {
        var asset = new VisualMonsterDecision { MonsterDecisionRef = Crab() };
        var runtime = new UIData_Runtime(asset);
        // OnSetStatusValue has no parameter for the status; it writes to the selected one.
        runtime.SelectStatus(runtime.AllStatuses[2].uiID);
        runtime.OnSetStatusValue("COUNT", "2");
        runtime.Save();
        Assert.That(asset.MonsterDecisionRef!.status[0].changes, Has.Count.EqualTo(2), "as it was before");
    }

    [Test]
    public void ABoxTakesItsArrowsWithIt()
    {
        var runtime = new UIData_Runtime(new() { MonsterDecisionRef = Crab() });
        var (nap, left) = (runtime.AllStatuses[0].uiID, runtime.AllStatuses[1].uiID);
        // Noted before the removal, since no arrows are left to ask afterwards. The order is
        // turned round because RemoveStateFromUI names the last arrow first and the box itself at
        // the end.
        var arrows = runtime.AllTransitions.Select(way => way.uiID).Reverse().ToArray();
        // A second arrow for the same pair is refused, one from a box to itself is allowed, and
        // one to an unknown box is refused.
        Assert.That((runtime.IsTransitionValid(nap, left), runtime.IsTransitionValid(nap, nap), runtime.IsTransitionValid(nap, "nobody")),
            Is.EqualTo((false, true, false)));
        Assert.That(runtime.RemoveStateFromUI("nobody"), Is.Empty);
        // Nap is at one end of all three arrows, so removing it must clear the board of arrows.
        Assert.That(runtime.RemoveStateFromUI(nap), Is.EqualTo([.. arrows, nap]));
        Assert.That(runtime.AllTransitions, Is.Empty);
        runtime.SetStartStatus(left);
        // An unknown id is not ignored: it takes the mark from left and gives it to nobody.
        runtime.SetStartStatus("nobody");
        Assert.That(runtime.AllStatuses.Any(status => status.isStartStatus), Is.False);
    }

    /// <summary>
    /// Line "5" is the whole list of attack keys, split at commas with empty entries kept, so "a,"
    /// gives two keys. "5_0" is the first row of that list, where a comma is plain text. Line "3"
    /// is a whole number and keeps its 0 when given "x"; line "14" is true for a capital "T" and
    /// not for a small one.
    /// </summary>
    [TestCase("5", "a,,b", "a||b")]
    [TestCase("5", "a,", "a|")]
    [TestCase("5", "", "")]
    [TestCase("5_0", "x,y", "x,y", Description = "one row")]
    [TestCase("5_7", "x", " Pinch ", Description = "no such row")]
    [TestCase("3", "-12", "-12")]
    [TestCase("3", "x", "0")]
    [TestCase("14", "t", "False")]
    [TestCase("14", "T", "True")]
    [TestCase("16", "x", " Pinch ", Description = "no such line")]
    public void AWrittenValueReachesItsField(string line, string value, string expected)
    {
        var runtime = new UIData_Runtime(new() { MonsterDecisionRef = Crab() });
        var updates = 0;
        // Subscribed before the selection, so an expected count of 0 also shows that selecting a
        // status raises no update.
        runtime.OnUIDataUpdate += () => updates++;
        runtime.SelectStatus(runtime.AllStatuses[1].uiID);
        runtime.OnSetStatusValue(value, line);
        var status = runtime.SelectedStatus!;
        Assert.That(line switch { "3" => $"{status.actionToTakeValue}", "14" => $"{status.lockRotateTowardTargetOnEnterStatus}",
            _ => string.Join('|', status.attackKeys) }, Is.EqualTo(expected));
        // Two cases stay silent: the row that does not exist and the number that cannot be read.
        // Line "16" leaves the attack keys alone but still counts as one update.
        Assert.That(updates, Is.EqualTo(line == "5_7" || value == "x" && line == "3" ? 0 : 1), "what cannot be read tells nobody");
    }

    // ---- by hand

    void OpenDesk()
    {
        // The old game goes before the new one is made. The helpers read the field game at each
        // call and so reach the new one.
        game.Dispose();
        game = new(1280, 720);
        // The mind is pasted as raw JSON into the monster's record below, where doubled braces
        // mark the insertion and single ones are plain text. The data must be set before the scene
        // is loaded.
        var mind = Json.Write(RecordWriting.ToJson(Crab()));
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""{ "version": "1", "missions": {}, "items": [], "monsters": [{ "_id": "1", "name": "paper_crab", "displayName": {}, "description": {}, "monsterAddress": "monsters/ChipGull", "attribute": {}, "movement": { "maxSpeed": 1 }, "ai": { "mindSet": {{mind}} } }] }""")));
        Scenes.Load("MindDesk");
        game.Until(() => game.All("board_region").Any(), "the board");
        game.Step(0.1f);
    }

    /// <summary>
    /// Finds a box by the name it shows, so a box that was renamed is found under its new name
    /// alone. First throws if there is none.
    /// </summary>
    UI_CompState Box(string name)
        => game.All("CompState").Select(thing => thing.Get<UI_CompState>()!).First(box => box.m_name.text == name);

    /// <summary>
    /// Drags the box by its middle, by x and y in screen pixels. Both points are worked out before
    /// the drag begins, so the moving box does not shift its own goal.
    /// </summary>
    void Move(string name, float x, float y)
        => game.Drag(Box(name).rect.OnScreen(0.5f, 0.5f), Box(name).rect.OnScreen(0.5f, 0.5f) + new Vector2(x, y));

    /// <summary>A click of the right button, and one on an entry of the menu that opens.</summary>
    void Choose(Vector2 at, int entry)
    {
        // The mouse must be in place before the press, and the step afterwards gives the menu time
        // to open before its entries are looked up. Entries count from 0.
        Device.Current.mouse = at;
        Canvas.PressRight(at);
        game.Step(0.1f);
        game.Tap(game.All("buttons").Where(button => button.parent!.name == "m_list").ElementAt(entry));
        game.Step(0.1f);
    }

    [Test]
    public void AMonsterLearnsSomethingNew()
    {
        OpenDesk();
        // The boxes start on one another, and a drag takes hold of the top one. They therefore
        // have to be moved in this order.
        Move("right", 250, -60);                            // the uppermost of the pile
        Move("left", -280, -160);
        Move("nap", -60, 130);
        Look("minds-1-board");

        var empty = new Vector2(800, 160);
        Choose(empty, 0);
        // Entry 1 of a box's menu makes it the start. Entry 0, chosen below, begins an arrow that
        // ends at the next box tapped.
        Choose(Box("New State").rect.OnScreen(0.5f, 0.5f), 1);
        Assert.That(Box("New State").m_IsStartState.selectedPage, Is.EqualTo("True"));
        Choose(Box("New State").rect.OnScreen(0.5f, 0.5f), 0);
        game.Tap(Box("nap").owner);
        Look("minds-2-arrow");

        game.Tap(Box("New State").owner);
        game.Step(0.2f);
        var panel = game.All("StatusPanel").Single().Get<UI_StatusPanel>()!;
        game.Tap(panel.m_line_0.m_value.owner);
        // Without selecting all first, the typed name would not replace "New State".
        game.PressKey(Key.SelectAll);
        game.Type("dance");
        game.PressKey(Key.Enter);
        game.Tap(panel.m_line_5.m_button_add.owner);
        // The new row is empty; tapping its first child puts the typing into it.
        game.Tap(panel.m_line_5.m_list.rows[0].owner.children[0]);
        game.Type("Twirl");
        game.PressKey(Key.Enter);
        game.Tap(panel.m_line_2.m_value.owner);
        game.Step(0.1f);
        game.Tap(game.All("EnumLine").Single(line => line.Get<Text>()!.text == "WalkAround"));
        game.Step(0.1f);
        Look("minds-3-status");
        game.PressKey(Key.Escape);
        Assert.That(game.All("StatusPanel"), Is.Empty);

        game.Tap(game.All("m_button_save").First());
        var mind = MindShelf.SavedMindOf("paper_crab")!;
        var dance = mind.status.Single(status => status.key == "dance");
        Assert.That((mind.startStatus, dance.actionToTake, dance.attackKeys.Single(), Names(dance.changes.Single().toStatus)),
            Is.EqualTo(("dance", MonsterDecisionStatus.ActionType.WalkAround, "Twirl", "nap")));
        // Takes the saved mind off the shelf again, after which nothing is found under the name.
        MindShelf.Forget("paper_crab");
        Assert.That(MindShelf.SavedMindOf("paper_crab"), Is.Null);
    }

    [Test]
    public void MonstersThinkWhatWasSavedForThem()
    {
        MonsterFactory.ownMind = MindShelf.SavedMindOf;     // the whole game does so when it starts
        OpenDesk();
        var runtime = new UIData_Runtime(MindShelf.Open("paper_crab"));
        // The third status is "right", while the monster's own record starts with "nap". The
        // monster ordered below can thus show which of the two minds it was given.
        runtime.SetStartStatus(runtime.AllStatuses[2].uiID);
        runtime.Save();
        Scenes.Load("EmptyScene");
        game.Step(0.2f);
        var order = MonsterFactory.OrderAnMonster(mAdventure_Monster.Parse(Json.ReadObject("""{ "monsterName": "paper_crab" }""")), new SceneObject("point").Add<MonsterSpawnPoint>(), false);
        game.Until(() => order.handler.isDone, "the monster");
        Assert.That(order.monster.monsterMind!.decisionFlow!.startStatus, Is.EqualTo("right"));
    }

    [Test]
    public void TheWheelZoomsWithinItsLimits()
    {
        OpenDesk();
        var board = game.All("m_board").First();
        Device.Current.mouse = new(900, 100);
        for (var i = 0; i < 40; i++)
        {
            Device.Current.TurnWheel(-1);
            game.host.Step();
        }
        // Forty turns are far more than needed, so the scale must have stopped at 0.25. The board
        // is then 7680 * 0.25 = 1920 by 4320 * 0.25 = 1080, still larger than the 1280 by 720
        // screen.
        Assert.That((board.scale.X, board.rect!.sizeDelta), Is.EqualTo((0.25f, new Vector2(7680, 4320))));
    }

    [Test]
    public void AMindThatWasNeverSavedCanBeAsItWas()
    {
        OpenDesk();
        game.Tap(game.All("m_button_add").First());
        Assert.That(game.All("CompState").Count(), Is.EqualTo(4));
        // The added box was not saved, so this button brings back the three boxes of the stored
        // mind.
        game.Tap("SmallButton");
        game.Step(0.5f);
        Assert.That(game.All("CompState").Count(), Is.EqualTo(3));
    }

    [Test]
    public void AWideWindowShowsAllOfTheDesk()
    {
        OpenDesk();
        // At 1.92 to 1 this is wider than the 1.78 to 1 at which the desk was opened. The button's
        // corner must keep a positive Y to stay on the screen.
        game.canvas.pixels = new(1920, 1000);
        game.Step(0.1f);
        Assert.That(game.All("m_button_load").Single().rect!.OnScreen(0, 0).Y, Is.Positive);
    }

    /// <summary>
    /// Null means that the listener is not called and the field goes back to its former "7". What
    /// can be read is passed on and shown in plain form, so ".5" becomes "0.5".
    /// </summary>
    [TestCase("1.", null)]
    [TestCase("1e5", null)]
    [TestCase(".5", "0.5")]
    [TestCase("-0.25", "-0.25")]
    public void ADecimalIsWrittenPlainly(string text, string? expected)
    {
        MainUIBinder.BindAll();
        // The number changes with each binding that is added or removed.
        Assert.That(MainUIBinder.Bound.Count(), Is.EqualTo(25));
        string? told = null;
        var field = UI_StatusFloat.CreateInstance(game.canvas.owner);
        field.Init("7", "1", (value, _) => told = value);
        field.m_value.text = text;
        field.OnFocusOut();
        Assert.That((told, field.m_value.text), Is.EqualTo((expected, expected ?? "7")));
    }
}
