namespace Streetlore.Tests;

partial class AdventureRoad
{
    [TestCase("little_gold_carts", "last_tram_stop", 6)]
    [TestCase("koala_builders", "sleepy_plans", 6)]
    [TestCase("neighbours_games", "kings_stools", 6)]
    public void AStoryIsToldInTheMiddleOfAnAdventure(string stage, string teller, int most)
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
            Assert.That((VogECS_Core.Instance.isPause, BattleUI.Instance.isActive), Is.EqualTo((true, false)), "nobody is in danger meanwhile");
            for (var lines = 1; story.UI.canvas.active; lines++)
            {
                Assert.That(lines, Is.LessThan(3 * most), "it comes to an end");
                game.Until(() => story.next, "a whole line");
                game.Step(0.4f);
                Look($"{teller}-{lines}");
                game.Tap(story.UI.nextButton.owner);
                game.Step(0.3f);
                if (!story.UI.loadMultiNextPanel.panel.active) continue;
                Look($"{teller}-{lines}-answers");
                game.Tap(story.UI.loadMultiNextPanel.content.children[0]);
                game.Step(0.1f);
            }
            game.Step(0.6f);
            Look(teller + "-end");
            Assert.That((VogECS_Core.Instance.isPause, BattleUI.Instance.isActive, part.CurrentPartStatus.key), Is.EqualTo((false, true, "smiles")));
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
