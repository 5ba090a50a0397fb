/*
 * Plays whole adventures in a headless game, from entering a stage to the empty scene that follows
 * it. The first test does all that the stage asks for, while the later ones report wins directly
 * or declare the goal reached, in order to get to what comes after. Steps that take their own time
 * are awaited with Until, and fixed Steps only let a screen settle before a picture or the next
 * tap. Begin with a language gives what the using block closes, and the helpers work on the same
 * game through the shared game field.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The first adventure, played from its door to the rewards and back.</summary>
public partial class AdventureRoad : PlayedRoad
{
    [Test]
    public void TheFirstLanternIsWoken()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            // Counted before the adventure, as the player may own some already; the end only asks
            // for more than this.
            var glimmers = ViewModel.Instance.GetPlayerItemCount("item-glimmer");
            game.Run(() => Enter("first_lantern"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            // Whichever comes first will do: the game runs, or a tip has opened. The tip is closed
            // below if there is one.
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            game.Step(1);
            Look("0-tip");
            TipsUI.Here?.OnPressClose();
            game.Step(1);
            Look("1-alley");

            // Kept as a list, since the lanterns change while they are gone through and the first
            // one is compared by its place.
            var lanterns = Pool.GetAccessComponentList<cPropPart>().Where(part => part.Prop.propName is "lantern_post" or "lazy_lantern").ToList();
            Assert.That(lanterns, Has.Count.EqualTo(4));
            foreach (var lantern in lanterns)
            {
                var isLazy = lantern.Prop.propName == "lazy_lantern";
                // A lazy lantern takes two turns: it mumbles first, its words are heard out, and
                // only the second knock wakes it. The others wake with the first.
                Knock(lantern, isLazy ? "mumbles" : "awake");
                if (lantern == lanterns[0]) Look("2-first");
                if (!isLazy) continue;
                HearOut("2-granny");
                Knock(lantern, "awake");
            }
            var story = PartOf("runaway_story");
            game.Until(() => story.CurrentPartStatus.key == "rests", "a story that has slipped out");
            Aim(PlaceOf(story));
            Look("2-story");
            TapOn(PlaceOf(story));
            // The first tap only takes the story from rests to listens. The second one catches it
            // and opens the words that are heard out next.
            game.Until(() => story.CurrentPartStatus.key == "listens", "a story that gets away once");
            TapOn(PlaceOf(story));
            HearOut("2-caught");
            TapOn(PartOf("market_stall").Present.partCollider!.owner);
            // Checked while the words are still open: the goal must wait until they have been
            // heard out.
            Assert.That(cAdventureObjective.Instance.objectiveCompleted, Is.False, "no film runs behind her words");
            HearOut("2-hello");
            game.Until(() => cAdventureObjective.Instance.objectiveCompleted, "the last goal");
            Look("3-awake");
            game.Tap(BattleUI.Instance.completeButton);
            game.Step(1);
            Look("4-complete");
            game.Until(() => NewBattleResultUI.HasInstance, "the results");
            game.Step(1);
            Look("5-results");
            // New items are shown one after the other above the results, so each is passed on
            // before the button below can be tapped.
            while (GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive)
            {
                GetNewItemUI.Instance.OnPressNext();
                game.Step(0.5f);
            }
            Look("6-rewards");
            game.Tap("next");
            // The name of the scene alone is not enough, as the change may still be loading. What
            // is checked below belongs to the time after it.
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            Assert.That(ViewModel.Instance.GetPlayerItemCount("item-glimmer"), Is.GreaterThan(glimmers), "the rewards have arrived");
            Assert.That(ViewModel.Instance.player!.tutorialData.Get<int>("HomeUI"), Is.EqualTo(2), "the map has its next lesson ready");
        }
    }

    /// <summary>One may miss now and then, but what hits it counts.</summary>
    void Knock(cPropPart lantern, string wanted)
    {
        // Stops as soon as the status is reached, so there are no throws if it is there already
        // and four at most. Three misses are forgiven; after a fourth the assertion fails and
        // lists the logged errors.
        for (var tries = 0; tries < 4 && lantern.CurrentPartStatus.key != wanted; tries++) ThrowAt(PlaceOf(lantern));
        Assert.That(lantern.CurrentPartStatus.key, Is.EqualTo(wanted), () => string.Join(" | ", Log.Errors));
    }

    [Test]
    public void WhoeverHasWonBeginsTheNextStoryFresh()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            game.Run(() => ReportAWin("lantern_alley", 29));
            var isKnown = false;
            // The answer comes later through the callback. Reading the health before that could
            // show what was known before the win.
            ViewModel.Instance.GetPlayer(() => isKnown = true, false);
            game.Until(() => isKnown, "how they are");
            Assert.That(ViewModel.Instance.GetPlayerStat("hp")!.currentVal, Is.EqualTo(100));
        }
    }

    /// <summary>
    /// Goes through the same windows twice, once with taps and once with the Enter key alone.
    /// </summary>
    [TestCase(false)]
    [TestCase(true)]
    public void WhoeverSupportsTheStageAlsoLeadsBack(bool byKeyboard)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            for (var i = 0; i < 2; i++) game.Run(() => ReportAWin("lantern_alley"));       // nobody else has a word after the first time
            game.Run(() => Enter("lantern_alley"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            ReadTip();
            // The goal is declared reached and the end is called for, which skips the play and
            // leaves only the way out to be tested.
            cAdventureObjective.Instance.objectiveCompleted = true;
            VogECS_Core.CallToEndGame();
            game.Until(() => NewBattleResultUI.HasInstance, "the results");
            game.Step(1);
            while (GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive)
            {
                GetNewItemUI.Instance.OnPressNext();
                game.Step(0.5f);
            }
            Look("sponsor-0");
            Assert.That(NewBattleResultUI.Instance.nextButtonText.text, Is.EqualTo("NewBattleResultUI__continue".Tr()));
            game.Tap("next");
            var middle = Device.Current.size / 2;
            // Each window is left through this one, so the order of the windows is written once
            // for both ways. With the keyboard the action that is handed over isn't run at all.
            void Press(Action withTheMouse)
            {
                if (byKeyboard) game.PressKey(Key.Enter);
                else withTheMouse();
            }
            void TapTheMiddleOnceThereIs<T>() where T : BaseUI<T>
            {
                // The 2.5 seconds come after the window is active, before the picture and the
                // press. The tap lands off the exact middle, at 0.7 of its height: 350 where the
                // middle is at 500.
                game.Until(() => BaseUI<T>.HasInstance && BaseUI<T>.Instance.isActive, typeof(T).Name);
                game.Step(2.5f);
                Look("sponsor-" + typeof(T).Name);
                Press(() => game.Tap(middle with { Y = middle.Y * 0.7f }));
            }
            TapTheMiddleOnceThereIs<AdTitleUI>();
            TapTheMiddleOnceThereIs<AdContentUI>();
            game.Until(() => AdCouponUI.HasInstance && AdCouponUI.Instance.isActive, "a coupon");
            game.Step(0.5f);
            Press(() => game.Tap("getCoupon"));
            // The coupon window is pressed twice: once to get the coupon, and again to go on,
            // after the star has popped up.
            game.Until(() => AdCouponUI.Instance.starPop.active, "the coupon");
            TapTheMiddleOnceThereIs<AdCouponUI>();
            game.Until(() => AdSponsorUI.HasInstance && AdSponsorUI.Instance.isActive, "where to find them");
            // Several things may be called next by now, so the last one found is taken.
            Press(() => game.Tap(game.All("next").Last()));
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
        }
    }

    [TestCase(true)]
    [TestCase(false)]
    public void AReportThatIsRefusedStillLeadsBack(bool won)
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            game.Run(() => Enter("first_lantern"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            ReadTip();
            // Puts another adventure in place of the one being played, so that the report sent at
            // the end doesn't fit. The refusal must show a window, and closing it must lead back,
            // whether won or not.
            ViewModel.Instance.OnStartAdventure(new() { key = "of another adventure" });
            cAdventureObjective.Instance.objectiveCompleted = won;
            VogECS_Core.CallToEndGame();
            game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive, "the reason");
            PopupUI.Instance.OnPressClose();
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
        }
    }
}
