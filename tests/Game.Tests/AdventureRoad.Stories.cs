/*
 * Plays the tellers of stories and a television in the middle of running adventures, each in a
 * headless game of its own. A prop is found by its name, the view is turned until the prop lies at
 * the centre of the screen, and a short press there opens its window. The test then follows that
 * window until it has closed, and compares the status the prop is left in.
 */
namespace Streetlore.Tests;

partial class AdventureRoad
{
    [TestCase("little_gold_carts", "last_tram_stop")]
    [TestCase("koala_builders", "sleepy_plans")]
    [TestCase("neighbours_games", "kings_stools")]
    [TestCase("double_scoop", "sandwich_dispute")]
    [TestCase("runaway_bun", "low_door")]
    public void AStoryIsToldInTheMiddleOfAnAdventure(string stage, string teller)
    {
        using (game = new Headless())
        {
            Begin(stage);
            game.Step(1);
            var part = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == teller);
            Aim(PlaceOf(part));
            Look(teller + "-0");
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            var story = ChatLoadManager.Instance;
            game.Until(() => story.UI.canvas.active, "the story");
            game.Step(0.5f);
            Assert.That((VogECS_Core.Instance.isPause, BattleUI.Instance.isActive), Is.EqualTo((true, false)),
                "nobody is in danger meanwhile");
            // Each round is one line of the story: wait for it, tap it away, and answer if answers
            // have opened. The variable asked grows only with questions, so whoever is led back to
            // a question picks the next answer: with two of them the picks are 0, 1, 0. A story
            // that goes in circles fails at round 18.
            for (var (lines, asked) = (1, 0); story.UI.canvas.active; lines++)
            {
                Assert.That(lines, Is.LessThan(18), "it comes to an end");
                game.Until(() => story.next, "a whole line");
                game.Step(0.4f);
                Look($"{teller}-{lines}");
                game.Tap(story.UI.content.owner);                       // one taps the words
                game.Step(0.3f);
                if (!story.UI.loadMultiNextPanel.panel.active) continue;
                Look($"{teller}-{lines}-answers");
                var answers = story.UI.loadMultiNextPanel.content.children;
                game.Tap(answers[asked++ % answers.Count]);             // some lead back to the question
                game.Step(0.1f);
            }
            game.Step(0.6f);
            Look(teller + "-end");
            Assert.That((VogECS_Core.Instance.isPause, BattleUI.Instance.isActive, part.CurrentPartStatus.key),
                Is.EqualTo((false, true, "smiles")));
        }
    }

    [Test]
    public void TheAlleyWatchesTheMorningNews()
    {
        using (game = new Headless())
        {
            Begin("first_lantern");
            game.Step(1);
            var set = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "street_television");
            Aim(PlaceOf(set));
            Look("television-0");
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            // The window alone is not enough, as its pages are counted by another object; the
            // picture needs both.
            game.Until(() => OnAirNewsUI.HasInstance && NewsTimeLineManager.Instance.count > 0, "the first page");
            Look("television-1");
            OnAirNewsUI.Instance.OnPressClose();
            game.Step(3);
            Assert.That((OnAirNewsUI.HasInstance, set.CurrentPartStatus.key), Is.EqualTo((false, "seen")));
        }
    }
}
