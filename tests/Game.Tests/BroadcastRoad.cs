/*
 * Plays the four pages of the morning show in the studio and checks that one scene is visible at a
 * time, that the first three pages lead on by themselves, and that a tap after the last clears the
 * screen and the studio.
 */
namespace Streetlore.Tests;

/// <summary>Madam Cluck's morning show, watched to its end.</summary>
public class BroadcastRoad : WithServer
{
    /// <summary>
    /// Unset means no pictures; the checks are the same either way.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    [Test]
    public void TheHenReadsTheNews()
    {
        var studio = Content.Current["news/NewsStudio"].Make<NewsTimeLineManager>();
        studio.Play("morning_cluck");
        game.Until(() => studio.FindObject("NewsObj")!.active, "the show");
        for (var page = 1; page <= 4; page++)
        {
            game.Step(0.4f);
            Look($"news-{page}-typing");
            // While a page is being typed, count holds only the finished ones, 0 on the first.
            Assert.That(studio.count, Is.EqualTo(page - 1));
            Assert.That(studio.FindObject("NewsObj")!.Find("TimeLine")!.children.Single(scene => scene.active).name,
                Is.EqualTo(new[] { "Hello", "Weather", "Roads", "Bye" }[page - 1]), "one scene at a time");
            game.Step(1.5f);
            Look($"news-{page}");
            game.Until(() => studio.skip, "the end of the page");
            // skip falls back to false when the next page starts. The fourth has none after it.
            if (page < 4) game.Until(() => !studio.skip, "the next one, which comes by itself");
        }
        game.Tap(OnAirNewsUI.Instance.nextButton.owner);
        game.Step(1);
        Assert.That((OnAirNewsUI.HasInstance, studio.FindObject("NewsObj")!.active, studio.FindObject("NewsObjContent")!.children.Count),
            Is.EqualTo((false, false, 0)));
    }
}
