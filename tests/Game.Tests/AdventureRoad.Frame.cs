/*
 * Plays whole stages on a headless game and checks what surrounds the play: the clock, the
 * overlays that stop it, losing and trying again, failed loads, and the way from stage to stage
 * and back to the map. The tests share the field game, which is set up anew at the start of a
 * test, before a singleton is touched. From there they press or call what a player would, let time
 * pass with Step or Until, and read the state of the singletons. OverTheFight feeds one of the
 * tests, so that another overlay needs only another entry there.
 */
namespace Streetlore.Tests;

/// <summary>What stands around an adventure: its opening, its clock and its end.</summary>
partial class AdventureRoad
{
    [Test]
    public void WhoRunsOutOfTimeComesBackToTheMap()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            var clock = BattleUI.Instance.timer;
            Device.Current.ReceiveLink("https://streetlore.example/?code=STAGE-FAIR");
            game.Step(1.2f);
            Look("time-1-play");
            Assert.That((clock.timerGroup1.isActive, LoadingUI.HasInstance, QrStageMenuUI.HasInstance), Is.EqualTo((true, false, false)),
                "there is time enough, and no link leads away");
            // Written straight into the clock to spare the waiting: 9.5 less one second leaves
            // about 8.5, which the second group must show as 8, rounded down.
            cAdventureObjective.Instance.remainTime = 9.5f;
            game.Step(1);
            Look("time-2-urgent");
            Assert.That((clock.timerGroup2.isActive, clock.timerText2.text), Is.EqualTo((true, "8")));
            // The goal is opened first and the bag on top of it, so that the clock has to stand
            // still under two overlays and run again when both are gone.
            BattleUI.Instance.objectiveItems[0].OnPress();
            BattleUI.Instance.OnPressInventory();
            ReadTip();
            var before = cAdventureObjective.Instance.remainTime;
            game.Step(1);
            Assert.That(cAdventureObjective.Instance.remainTime, Is.EqualTo(before), "play waits behind the bag");
            // The bag is told twice to close. The second call must not upset the pause, for the
            // clock is expected to run once the goal is closed too.
            InventoryUI.Instance.OnPressClose();
            InventoryUI.Instance.OnPressClose();
            BattleUI.Instance.objectivePopup.OnPressClose();
            game.Step(1);
            Assert.That(cAdventureObjective.Instance.remainTime, Is.LessThan(before), "and goes on after it");
            VogOverlayUI.Instance.RequestOverlay("TapRequireItemPresent", null);
            game.Step(0.5f);
            // Read again, because the clock ran on after the last reading, and only after half a
            // second, when the hint has had time to come up.
            before = cAdventureObjective.Instance.remainTime;
            game.Step(1);
            Assert.That(cAdventureObjective.Instance.remainTime, Is.EqualTo(before), "and for whoever reads a hint");
            game.PressKey(Key.Escape);
            game.Step(1);
            Assert.That(cAdventureObjective.Instance.remainTime, Is.LessThan(before), "until it is closed");
            cAdventureObjective.Instance.remainTime = 0.2f;
            game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end of the time");
            game.Step(0.5f);
            Look("time-3-over");
            Assert.That((BattleFailUI.Instance.timesUpObject.isActive, BattleFailUI.Instance.failObject.isActive,
                VogECS_Core.Instance.isPause), Is.EqualTo((true, false, true)));
            game.Tap("back");
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
        }
    }

    /// <summary>What may lie over a fight, and how it comes and goes.</summary>
    static readonly Dictionary<string, (Action Open, Action Close)> OverTheFight = new()
    {
        ["whether to leave"] = (() => BattleUI.Instance.OnPressEndGame(), () => PopupUI.Instance.OnPressClose()),
        ["a question from elsewhere"] = (() => Common.Popups!.ShowPopup("Lok", "Shall we share a bun?"), () => PopupUI.Instance.OnPressClose()),
        ["the settings"] = (() => BattleUI.Instance.OnPressMenu(), () => BattleMenuUI.Instance.Hide(0.3f)),
        ["the bag"] = (() => BattleUI.Instance.OnPressInventory(), () => InventoryUI.Instance.OnPressClose()),
        ["a goal"] = (() => BattleUI.Instance.objectiveItems[0].OnPress(), () => BattleUI.Instance.objectivePopup.OnPressClose()),
        ["a page"] = (() => WebviewUI.Instance.Show("/town"), () => WebviewUI.Instance.Hide(0.3f)),
        ["somebody's words"] = (() => NpcDialogUI.Instance.Show("Lok", [new() { en = "Oh!" }], null, true), () => NpcDialogUI.Instance.Hide(0.3f)),
        ["a hint"] = (() => VogOverlayUI.Instance.RequestOverlay("TapRequireItemPresent", null), () => Device.Current.keyboard.Press(Key.Escape)),
    };

    /// <summary>
    /// Static, as a case source has to be. Only the keys are listed here; the actions behind them
    /// look up their singletons when they run, so that no game is needed while the cases are
    /// collected. A key also becomes part of a picture's name.
    /// </summary>
    static IEnumerable<string> WhatIsRead => OverTheFight.Keys;

    /// <summary>Neither by what is in the air, nor by somebody near, nor by what falls on their toes; nor do they run out of time.</summary>
    [TestCaseSource(nameof(WhatIsRead))]
    public void NobodyIsHurtWhileTheyRead(string what)
    {
        using (game = new Headless())
        {
            Begin("night_market");
            // Seeded only after Begin, so that whatever was drawn on the way here does not shift
            // what is drawn in the fight.
            Chance.source = new(4);
            var (health, goal, (open, close)) = (cPlayer.Instance.unit.hurtAble, cAdventureObjective.Instance, OverTheFight[what]);
            // Gives up silently after 60 steps of half a second, that is 30 s of play. Whoever
            // needs the condition to hold has to assert it afterwards.
            void PlayUntil(Func<bool> isSo) { for (var left = 60; left > 0 && !isSo(); left--) game.Step(0.5f); }
            PlayUntil(() => game.host.roots.Any(thing => thing.Get<MonsterProjectile>() is { emited: true }));
            open();
            game.Step(0.1f);
            ReadTip();
            Look("read-" + what);
            // Health and time are taken only now, with the overlay open and the tip read, since
            // both may have changed until then.
            var (own, time) = (health.hp, goal.remainTime);
            // The toe belongs to the player, and the pot's trigger is called by hand, so that the
            // blow comes for certain and not by the luck of physics. The 20 s that follow leave
            // time for whatever was already in the air.
            var toe = new SceneObject("toe", PlayerInAdventure.Instance.owner).Add<Collider>();
            new SceneObject("pot").Add<DamagePlayerObject>().TriggerEnter(toe);
            game.Step(20);
            Assert.That((health.hp, goal.remainTime), Is.EqualTo((own, time)));
            close();
            // A blow that was merely put off would land in these 0.3 s after closing.
            game.Step(0.3f);
            Assert.That(health.hp, Is.EqualTo(own), "what fell has fallen");
            // Guards against a test that passes because nobody can be hurt at all: once the
            // overlay is gone, something has to hit.
            PlayUntil(() => health.hp < own);
            Assert.That(health.hp, Is.LessThan(own), "the fight goes on");
        }
    }

    [Test]
    public void WhoHasLostTriesAgainInGoodHealthAndWithMusic()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            ViewModel.Instance.StartQrStage("stage-lantern_alley", "scene-lantern_alley",
                adventure => Common.GoToAdventureScene(adventure));
            // A tip counts as begun although play is paused behind it; without that, the wait
            // would last until somebody read the tip.
            bool HasBegun() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance;
            bool IsPlaying() => AdventureSceneCore.IsReady() && !QimSceneTransitHandler.Instance.loading && HasBegun();
            game.Until(IsPlaying, "the first try");
            Look("again-1-guide");
            ReadTip();
            // The handle tells the two tries apart, and the health at the start of the first is
            // what the second has to begin with.
            var (firstTry, health) = (AdventureSceneCore.Handle, cPlayer.Instance.unit.hurtAble.hp);
            Pool.AddEntity("a blow").AddComponent<flagPlayerGetHurt>().damage = 9999;
            game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end of all health");
            game.Step(0.5f);
            Look("again-2-lost");
            game.Tap("againButton");
            // The handle must differ, or the condition could already be true of the scene that was
            // just lost.
            game.Until(() => AdventureSceneCore.Handle != firstTry && IsPlaying(), "the second try");
            game.Step(1);
            Look("again-3-play");
            var hasMusic = SoundManager.Instance.owner.GetAllComponents<AudioSource>().Any(source => source is { loop: true, isPlaying: true });
            Assert.That((mAdventureData.CurrentAdventureData!.name, cPlayer.Instance.unit.hurtAble.hp, hasMusic),
                Is.EqualTo(("lantern_alley", health, true)));
        }
    }

    /// <summary>One model is missing, and another one brings trouble when it arrives.</summary>
    [Test]
    public void AStageOpensWithoutWhatCannotBeLoaded()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            // The gate throws for two exact addresses and for whatever contains "Lantern", and
            // lets the rest through. It is static, so the finally below has to take it away, or
            // later tests would miss the same things.
            Assets.Gate = address => address is "GoodFX" or "Audio/ThrowItem" || address.Contains("Lantern")
                ? throw new IOException("no such model") : true;
            try
            {
                game.Run(() => Enter("first_lantern"));
                game.Until(AdventureSceneCore.IsReady, "the adventure");
            }
            finally { Assets.Gate = null; }
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            Look("missing");
            Assert.That(Pool.GetAccessComponentList<cProp>().Exists(prop => prop.propName == "lantern_post"), Is.False);
        }
    }

    [Test]
    public void OneStageLeadsToAnotherAndThenBack()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            foreach (var stage in new[] { "first_lantern", "lantern_alley" })
            {
                game.Run(() => Enter(stage));
                // Ready alone is not enough: in the second round the stage before may still be
                // ready, so the name has to match as well.
                game.Until(() => mAdventureData.CurrentAdventureData?.name == stage && AdventureSceneCore.IsReady()
                    && !QimSceneTransitHandler.Instance.loading, stage);
                game.Step(4);
                // In the second round this also shows that the cut scene broken off in the first
                // has left shaking, touch and the battle display switched on.
                Assert.That((CameraShake.isActive, TouchManager.Instance.enabled, BattleUI.Instance.isActive),
                    Is.EqualTo((true, true, true)), stage);
                AdventureSceneCore.StartEvent();            // left in the middle of a cut scene
            }
            Hud.Root!.EndGame();
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
        }
    }
}
