/*
 * Checks which background music is heard while scenes, adventures, films and capsules follow each
 * other. Two tests put a Recorder in place of the device's speaker and ask it for the music; the
 * third walks at random and asks the audio sources of SoundManager instead. Each test plays inside
 * a session from Begin, changes scenes through QimSceneTransitHandler, and lets game time pass
 * before it listens.
 */
namespace Streetlore.Tests;

/// <summary>What somebody hears from the icon to the second adventure.</summary>
public class SoundRoad : PlayedRoad
{
    [Test]
    public void EveryPlaceHasItsMusicAndNoTwoPlayAtOnce()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var sound = new Recorder();
            game.host.device.speaker = sound;

            var home = Go("BoxHomeScene");
            var map = Go("MapScene");
            var lane = Play("first_lantern", won: true);
            Assert.That(Come(), Is.EqualTo(map), "after a won adventure");
            Play("night_market", won: false);
            Assert.That(Come(), Is.EqualTo(map), "after a lost one");

            sound.Tell("main road");
            // Home, map and adventure must each have music, and each its own. The music of the
            // lost adventure is played but not compared here.
            Assert.That(new[] { home, map, lane }, Is.Unique.And.None.EqualTo(""));
            Assert.That(sound.Clashes, Is.Empty);
            Assert.That(sound.Peak, Is.LessThan(1));

            string Go(string scene)
            {
                QimSceneTransitHandler.Instance.LoadIntoScene(scene);
                return Come(scene);
            }

            string Come(string scene = "MapScene")
            {
                // The name of the active scene alone is not enough: the handler must also have
                // finished loading before the three seconds of listening begin.
                game.Until(() => Scenes.active == scene && !QimSceneTransitHandler.Instance.loading, scene);
                game.Step(3);
                return sound.Music;
            }

            // Enters a stage, notes its music and then ends it. The music is read before the end,
            // so whatever the result pages play cannot be returned in its place.
            string Play(string stage, bool won)
            {
                game.Run(() => Enter(stage));
                game.Until(AdventureSceneCore.IsReady, stage);
                game.Step(4);
                ReadTip();
                var music = sound.Music;
                cAdventureObjective.Instance.objectiveCompleted = won;
                if (won)
                {
                    VogECS_Core.CallToEndGame();
                    game.Until(() => NewBattleResultUI.HasInstance, "the results");
                    // Pages for new items can come up after the results, one after another. Each
                    // is pressed on until none is active, because the tap on "next" is meant for
                    // the results.
                    for (game.Step(1); GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive; game.Step(0.5f))
                        GetNewItemUI.Instance.OnPressNext();
                    game.Tap("next");
                }
                else
                {
                    // Leaves a fifth of a second, so the adventure is lost by its own timer and
                    // not by a call from the test.
                    cAdventureObjective.Instance.remainTime = 0.2f;
                    game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end of the time");
                    game.Step(0.5f);
                    game.Tap("back");
                }
                return music;
            }
        }
    }

    /// <summary>A link may lead elsewhere in the middle of it.</summary>
    [TestCase("a film")]
    [TestCase("a capsule")]
    public void WhatTakesTheMusicAwayGivesItBack(string what)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var sound = new Recorder();
            game.host.device.speaker = sound;
            Go("MapScene");
            var music = sound.Music;
            if (what == "a film")
            {
                VideoUI.Instance.Show(null, "Rehearsal", null, "videos/dodo");
                game.Until(() => VideoUI.Instance.videoPlayer.isPrepared, what);
                VideoUI.Instance.OnPressPlay();
            }
            else PlayAnimationUI.Instance.ShowGacha("gacha/CapsuleRoom", null, null);
            game.Step(2);
            // Makes sure that the film or capsule did take the music away; otherwise the last
            // check would pass without anything having been given back.
            Assert.That(SoundManager.isBgmPaused);
            // Neither the film nor the capsule is closed first, so the change of scene itself has
            // to lift the pause and bring the same music back.
            Go("MapScene");
            Assert.That((SoundManager.isBgmPaused, sound.Music), Is.EqualTo((false, music)));
        }
    }

    /// <summary>In any order, in a hurry or not, and with pages that are left open.</summary>
    [Test]
    public void WhereverOneStaysOneHearsWhatBelongsThere([Range(1, 3)] int seed)
    {
        // The map's music follows the current colour of the sky, so the name is looked up at the
        // moment of the check. Both home scenes fall to the last case and share one piece.
        static string MusicOf(string scene) => scene switch
        {
            "MapScene" => $"{SkyBallColorControl.Instance.timeBgm[SkyBallColorControl.Instance.currentSkyColorIndex]}",
            "SuperFansScene" => "SuperFans",
            _ => "EmotionalJourney",
        };
        string[] places = ["MapScene", "SuperFansScene", "BoxHomeScene", "InHomeScene"];
        // The seed makes a walk repeatable, and the list of steps is shown when a check fails, so
        // the way to the failure can be read off.
        var (dice, way) = (new Random(seed), new List<string>());
        // Lets 0, 1 or 2 seconds pass after the action. With 0 the next action comes while the
        // last one may still be under way.
        void Do(string what, Action act)
        {
            way.Add(what);
            act();
            game.Step(dice.Next(3));
        }
        using (Begin(LocalizationService.LanguageType.en))
        {
            game.Run(() => ApiService.StartSuperFans(["fan-dodo"]));
            game.Run(() => ApiService.BookmarkSuperFans(["fan-dodo"], "bookmarked", true));
            Go("MapScene");
            for (var i = 0; i < 20; i++)
            {
                // Undoes what this round opens. On a 3 no case matches, nothing is opened, and
                // closing does nothing.
                Action close = () => { };
                switch (dice.Next(4))
                {
                    case 0:
                        Do("missions", () => Common.HandleRedirect("mission"));
                        close = CampaignUI.Instance.OnPressBack;
                        break;
                    case 1:
                        VideoUI.Instance.Show(null, "Rehearsal", null, "videos/dodo");
                        game.Until(() => VideoUI.Instance.videoPlayer.isPrepared, "a film");
                        Do("film", VideoUI.Instance.OnPressPlay);
                        close = () => VideoUI.Instance.Hide(0.3f);
                        break;
                    case 2:
                        var isOver = false;
                        Do("capsule", () => PlayAnimationUI.Instance.ShowGacha("PlainCapsule", null, () => isOver = true));
                        // A capsule reports its own end, and only then is it hidden; a film or the
                        // missions can be closed at once.
                        close = () =>
                        {
                            game.Until(() => isOver, "the end of the capsule");
                            PlayAnimationUI.Instance.Hide(0.3f);
                        };
                        break;
                }
                // Half of the rounds close the page; the others leave it open and change the scene
                // underneath it.
                if (dice.Next(2) == 0) Do("closed", close);
                else
                {
                    var next = places[dice.Next(places.Length)];
                    QimSceneTransitHandler.Instance.LoadIntoScene(next);
                    game.Until(() => !QimSceneTransitHandler.Instance.loading, next);
                    Do(next, () => { });
                }
                // A third of the rounds go on unchecked, so that disturbances pile up. The others
                // wait 2.5 seconds, after which the music has to be back at full volume.
                if (dice.Next(3) == 0) continue;
                game.Step(2.5f);
                // Only looping sources that are playing count as music. The expected list has one
                // entry, so silence, a second piece or a volume other than 1 fails.
                var heard = SoundManager.Instance.owner.GetAllComponents<AudioSource>().Where(source => source is { loop: true, isPlaying: true })
                    .Select(source => $"{source.clip!.address} {source.volume}");
                Assert.That(heard, Is.EqualTo(new[] { $"BackgroundMusic/{MusicOf(Scenes.active)} 1" }), string.Join(", ", way));
            }
        }
    }

    void Go(string scene)
    {
        QimSceneTransitHandler.Instance.LoadIntoScene(scene);
        game.Until(() => !QimSceneTransitHandler.Instance.loading, scene);
        game.Step(3);
    }
}
