/*
 * Runs news shows on NewsTimeLineManager: one taken from the drafts, put into the game data and
 * played through its loop, and one whose name is unknown. In the studio, skip tells that a page
 * has ended and count how many are finished, so the checks read both after each press or wait.
 */
namespace Streetlore.Tests;

public class BroadcastRules : GameTest
{
    [Test]
    public void ADraftIsPublishedAndGoesRoundAndRound()
    {
        var draft = Content.Current["news/Drafts"].Make<NewsDatabase>().newsData[0];
        // The draft travels as JSON inside the game data, so the studio finds it as published
        // news.
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""{"version":"1","missions":{},"news":[{{Json.Write(draft)}}]}""")));
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        var studio = Content.Current["news/NewsStudio"].Make<NewsTimeLineManager>();
        studio.Play("weather_all_day");
        game.Until(() => studio.FindObject("NewsObj")!.active, "the show");
        Assert.That(studio.FindObject("Hen")!.scale, Is.EqualTo(System.Numerics.Vector3.One),
            "found without its number, and no scale is its own size");

        studio.ClickToNext();
        game.Step(0.1f);
        Assert.That((OnAirNewsUI.Instance.contentText.text, studio.count), Is.EqualTo(("全日重播。 All day long.", 1)),
            "a press has the whole page at once");
        game.Until(() => !studio.skip, "the second page, which comes by itself");
        game.Step(1);
        Assert.That(studio.count, Is.EqualTo(1), "the cloud is still on its way");
        // This press cuts the cloud's journey short and so ends the page.
        studio.ClickToNext();
        game.Step(0.2f);
        Assert.That((studio.skip, studio.count), Is.EqualTo((true, 2)), "and now it has arrived");
        game.Step(2);
        Assert.That(studio.count, Is.EqualTo(2), "the third waits for a press");
        studio.ClickToNext();
        game.Until(() => studio.skip, "the end of the last page");
        studio.ClickToNext();
        game.Step(0.1f);
        // A count of 1 puts the loop's start at the second page, not the first.
        Assert.That((studio.count, OnAirNewsUI.Instance.title.text), Is.EqualTo((1, "茶香坡 Teahouse Steps")),
            "back to where the loop begins");
        OnAirNewsUI.Instance.OnPressClose();
        game.Step(0.5f);
        Assert.That(studio.FindObject("NewsObj")!.active, Is.False);
    }

    [Test]
    public void NobodyWaitsForAShowThatIsNotThere()
    {
        Content.Current["news/NewsStudio"].Make<NewsTimeLineManager>().Play("silence");
        Assert.That(OnAirNewsUI.HasInstance, Is.False);
    }
}
