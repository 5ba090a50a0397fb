/*
 * Plays adventures through to their end and checks that the player gets out again. LeadsBack
 * enters an adventure, runs the steps of one entry in Crossings, then presses the button in front
 * until IsBack holds. The small helpers force an ending by changing the running adventure
 * directly, so they need one that is ready. The other two tests look at the time after a victory
 * and at a session that breaks off midway.
 */
namespace Streetlore.Tests;

/// <summary>However an adventure ends, and whatever else happens in that moment: pressing what lies in front leads back.</summary>
public class EndRoad : PlayedRoad
{
    const int MostPresses = 8;

    /// <summary>Of these nothing can be pressed any more.</summary>
    static readonly string[] Play = [nameof(BattleUI), nameof(BattleMenuUI), nameof(InventoryUI), nameof(PopupUI)];

    /// <summary>
    /// Sets the result straight away, without the deeds that would lead to it.
    /// </summary>
    static void ReachTheGoal() => cAdventureObjective.Instance.objectiveCompleted = true;
    /// <summary>
    /// Leaves a hundredth of a second, so the game itself runs out of time in its next steps.
    /// </summary>
    static void RunOutOfTime() => cAdventureObjective.Instance.remainTime = 0.01f;
    /// <summary>
    /// The blow is an entity carrying a flag, which takes effect when the game handles it, not
    /// within this call.
    /// </summary>
    static void GoDown() => Pool.AddEntity("blow").AddComponent<flagPlayerGetHurt>().damage = 9999;

    /// <summary>
    /// The goal alone does not close an adventure, since the player may go on looking around.
    /// Running out of time is what ends it here.
    /// </summary>
    static void Win()
    {
        ReachTheGoal();
        RunOutOfTime();
    }

    /// <summary>
    /// The same victory, ended by leaving instead of by the clock.
    /// </summary>
    static void WinAndLeave()
    {
        ReachTheGoal();
        Hud.Root!.EndGame();
    }

    /// <summary>
    /// Presses the middle of the current slot and keeps the finger down; the crossings that use it
    /// lift it in a later step.
    /// </summary>
    void HoldTheItem() => game.Press(BattleUI.Instance.battleControl.GetCurrentSlot().rect.OnScreen(0.5f, 0.5f));

    /// <summary>One step after the other, half a second apart.</summary>
    static readonly Dictionary<string, Action<EndRoad>[]> Crossings = new()
    {
        ["down with the goal reached"] = [_ => ReachTheGoal(), _ => GoDown()],
        ["down and out of time"] = [_ => { GoDown(); RunOutOfTime(); }],
        ["down as a film ends"] = [_ => AdventureSceneCore.StartEvent(), _ => { AdventureSceneCore.EndEvent(); GoDown(); }],
        ["down with a charged item"] = [road => road.HoldTheItem(), _ => GoDown(), road => road.game.Lift()],
        ["won while asked whether to leave"] = [_ => BattleUI.Instance.OnPressEndGame(), _ => Win(), _ => PopupUI.Instance.OnPressClose()],
        ["won in a film"] = [_ => AdventureSceneCore.StartEvent(), _ => Win(), _ => AdventureSceneCore.EndEvent()],
        ["won with the bag open"] = [road => { BattleUI.Instance.OnPressInventory(); road.ReadTip(); Win(); },
            _ => InventoryUI.Instance.Hide(0.3f)],
        ["won and left at once"] = [_ => { Win(); Hud.Root!.EndGame(); }],
        ["down with the menu open"] = [road => { BattleUI.Instance.OnPressMenu(); road.ReadTip(); GoDown(); },
            _ => BattleMenuUI.Instance.Hide(0.3f)],
        ["down while the story ends"] = [_ => WinAndLeave(), _ => GoDown()],
        ["left again while the story ends"] = [_ => WinAndLeave(), _ => Hud.Root!.EndGame()],
        ["asked whether to leave while the story ends"] = [_ => WinAndLeave(), _ => BattleUI.Instance.OnPressEndGame()],
        ["a finger lifted while the story ends"] = [road => road.HoldTheItem(), _ => WinAndLeave(), road => road.game.Lift()],
        ["goal reached, then down, then left"] = [_ => ReachTheGoal(), _ => GoDown(), _ => Hud.Root!.EndGame()],
        ["left, down and won in one moment"] = [_ => { Hud.Root!.EndGame(); GoDown(); ReachTheGoal(); }],
        ["left with the menu open"] = [road => { BattleUI.Instance.OnPressMenu(); road.ReadTip(); }, _ => Hud.Root!.EndGame()],
    };

    /// <summary>
    /// The keys are the test cases, so a new entry in Crossings is played without further changes.
    /// </summary>
    static IEnumerable<string> Names => Crossings.Keys;

    [TestCaseSource(nameof(Names))]
    public void LeadsBack(string crossing)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            game.Run(() => Enter("runaway_bun"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            // The game stands still during the banner. Either it runs on or a tip opens, and
            // ReadTip then deals with the tip before the steps begin.
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            ReadTip();
            foreach (var step in Crossings[crossing])
            {
                // What stands inside one step happens in the same moment; separate steps get half
                // a second between them. The table is static, so each step is handed this test to
                // reach its game.
                step(this);
                game.Step(0.5f);
            }
            // The loop has no limit of its own; the check on presses inside it is what stops an
            // endless round.
            for (var presses = 0; !IsBack; presses++)
            {
                Look($"end-{crossing}-{presses}");
                game.Until(() => IsBack || Buttons().Count > 0, "something to press");
                // The wait may have ended because the player is back. There may then be no button
                // left, and taking the last one would fail.
                if (IsBack) break;
                // The last button in the list is taken as the one in front.
                var front = Buttons()[^1];
                // Two rules in one: presses 0 to 7 are allowed and a ninth fails, and the front
                // button may not belong to a screen of the adventure, which should be closed by
                // now.
                Assert.That((presses < MostPresses, Play.Any(screen => front.path.Contains($"/{screen}/"))), Is.EqualTo((true, false)),
                    front.path);
                game.Tap(front);
                game.Step(0.7f);
            }
        }
    }

    /// <summary>Whatever still roams about: whoever looks around after the last deed keeps what it has won.</summary>
    [Test]
    public void WhoHasWonIsHurtNoMore()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            game.Run(() => Enter("lantern_alley"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            ReadTip();
            var (goal, player) = (cAdventureObjective.Instance, cPlayer.Instance);
            // Waits for a real blow first, which proves that something here can hurt the player.
            // Without it the quiet minute below would prove nothing.
            game.Until(() => player.unit.hurtAble.hp < player.unit.hurtAble.maxHp, "a blow");
            // The keys are copied because the loop writes into the dictionary it goes through.
            foreach (var name in goal.toKillMonster.Keys.ToList()) goal.toKillMonster[name] = 0;
            // With the counts at 0, this flag has the goal checked, as after a last kill.
            Pool.AddEntity("the last deed").AddComponent<flagCheckObjectiveComplete>();
            game.Step(0.2f);
            var health = player.unit.hurtAble.hp;
            // A whole minute among the monsters: health must stay the same, and no defeat may
            // follow the victory.
            game.Step(60);
            Assert.That((goal.objectiveCompleted, player.unit.hurtAble.hp, BattleFailUI.HasInstance), Is.EqualTo((true, health, false)));
            // The results come when the player asks for them with this button.
            game.Tap(BattleUI.Instance.completeButton);
            game.Until(() => BattleCompleteUI.HasInstance, "the results");
        }
    }

    /// <summary>A session may end in the middle of an adventure. Whoever plays next has never been there.</summary>
    [Test]
    public void TheNextPlayerComesBackToWhereTheyWere()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            game.Run(() => Enter("runaway_bun"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            // A token that is no longer valid makes the next request for the player end in the
            // sign-in, in the middle of the adventure.
            ApiService.SetAccessToken("of yesterday", null);
            ViewModel.Instance.GetPlayer(() => { }, getUserCatalogs: false);
            game.Until(() => Scenes.active == "LoginScene", "the sign-in");
            game.Step(1);
            game.Run(Arrive);
            // The next player enters from this scene, so the way back must lead here and not to
            // where the first one had started.
            var load = Scenes.Load("GardenWalk");
            game.Until(() => load.isDone);
            game.Run(() => Enter("runaway_bun"));
            // Waits for the scene change to finish as well, so that the way back does not start
            // while the way in is still loading.
            game.Until(() => AdventureSceneCore.IsReady() && !QimSceneTransitHandler.Instance.loading, "the next adventure");
            QimSceneTransitHandler.Instance.LoadIntoMapScene();
            game.Until(() => !QimSceneTransitHandler.Instance.loading, "the way back");
            Assert.That(Scenes.active, Is.EqualTo("GardenWalk"));
        }
    }

    /// <summary>Where one came from, or on the map after a defeat.</summary>
    static bool IsBack => Scenes.active is "EmptyScene" or "MapScene" && !QimSceneTransitHandler.Instance.loading;
}
