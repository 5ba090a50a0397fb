/*
 * Checks props that pass from status to status by rules, first alone and then inside star games
 * and a quiz. A prop from Put is driven by hand with updates, attributes and messages, while the
 * pieces from Content run on the game's clock. Play comes before the Setup of such a piece,
 * because it makes the playground whose currentIdeaPoint collects the points.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Things of playgrounds, which live by the statuses in their templates.</summary>
public class SimplePropRules : GameTest
{
    /// <summary>
    /// Fills the fields for all kinds of rule, though Requirement names the one that applies; the
    /// rest stay zero or empty. Only a null heat leaves the attributes out, so a heat of 0 would
    /// still make an entry.
    /// </summary>
    static SimplePropStatusChange On(SimplePropStatusChange.ChangeRequirement what, string to, float seconds = 0, string word = "",
        int? heat = null) => new()
    {
        Requirement = what, ToStatus = to, RequireTime = seconds, ReactToPropMessage = word, ReactToAttributes = heat is { } least
            ? [new() { field = "heat", value = least }] : [],
    };

    /// <summary>
    /// Needs at least one status, as the first one given is where the prop begins.
    /// </summary>
    static SimpleProp Put(params SimplePropStatus[] statuses)
    {
        var prop = new SimpleProp { Status = [.. statuses], DefaultStatus = statuses[0].StatusKey };
        new SceneObject("prop").Add(prop);
        prop.owner.Add<TapReactor>();
        prop.Setup();
        prop.StartAdventure();
        return prop;
    }

    cAdventureHerePlayground Play(int wanted)
    {
        var own = Pool.AddEntity("playground").AddComponent<cAdventureHerePlayground>();
        (own.targetIdeaPoint, own.entertainmentGroup) = (wanted, new SceneObject("group"));
        return own;
    }

    [Test]
    public void RulesLeadFromStatusToStatus()
    {
        var kettle = Put(
            new() { StatusKey = "cold",
                Changes = [On(SimplePropStatusChange.ChangeRequirement.ReactToAttributes, "boils", heat: 3),
                    On(SimplePropStatusChange.ChangeRequirement.ClickOnIt, "whistles"),
                    On(SimplePropStatusChange.ChangeRequirement.Time, "rusty", 9)] },
            new() { StatusKey = "boils", Changes = [On(SimplePropStatusChange.ChangeRequirement.PropMessage, "cold", word: "ice")] },
            new() { StatusKey = "whistles", Changes = [On(SimplePropStatusChange.ChangeRequirement.Time, "cold", 2)] },
            new() { StatusKey = "rusty" });
        void Hit(int heat) => kettle.OnAttributesReaction(new("match", new() { ["heat"] = heat }, null, kettle.owner, default));
        // A heat of 2 misses the 3 that "boils" asks for, so the click rule applies and leads to
        // "whistles". The updates of 1.5 and 1 second then pass its 2 seconds and bring back
        // "cold", where a heat of 3 fits.
        Hit(2);
        Assert.That(kettle.CurrentStatusKey, Is.EqualTo("whistles"), "what does not fit counts as a tap");
        kettle.OnUpdate(1.5f);
        kettle.OnUpdate(1);
        Hit(3);
        kettle.OnReceivePropMessage("sugar");
        kettle.OnUpdate(0.1f);
        Assert.That(kettle.CurrentStatusKey, Is.EqualTo("boils"));
        kettle.OnReceivePropMessage("ice");
        kettle.OnUpdate(0.1f);
        Assert.That(kettle.CurrentStatusKey, Is.EqualTo("cold"));
        // The kettle must still be "cold" after this call: only then do the 10 seconds exceed the
        // 9 that lead to "rusty".
        kettle.ChangeToStatus("steam", true);
        kettle.OnUpdate(10);
        Assert.That(kettle.CurrentStatusKey, Is.EqualTo("rusty"), "a status that nobody knows changes nothing");
    }

    [Test]
    public void CaughtStarsCountUntilThereAreEnough()
    {
        var (playground, ends) = (Play(4), 0);
        var end = new BroadCastMessageReaction_EngineEvent { _toReactBroadCastMessage = "msgGameEnd" };
        end.Reactions.Add(() => ends++);
        new SceneObject("end").Add(end);
        var stars = Content.Current["street/StarCatch"].Make().Get<ScoreGame>()!;
        stars.Setup(4, 0);
        // Gives up after 40 rounds of half a second, so that a game which never ends fails the
        // test and does not hang it.
        for (var i = 0; i < 40 && ends == 0; i++)
        {
            game.Step(0.5f);
            // The pattern takes both words together, so a star must be active whether it rises or
            // hurries.
            if (stars.Props.Find(star => star.owner.isActive && star.CurrentStatusKey is "rises" or "hurries") is { } star) star.OnTapReaction(default);
            // The order matters: cleared first, the end message would be gone before the counter
            // could react to it.
            new sReactBroadCastMessage().Excute();
            new sClearBroadcastMessage().Excute();
        }
        // More than 4 is possible, since one catch can bring 2 points, as from 3 to 5; the end
        // itself may come only once.
        Assert.That((playground.currentIdeaPoint >= 4, ends), Is.EqualTo((true, 1)));
        game.Step(6);
        Assert.That(stars.Props.Exists(star => star.owner.isActive), Is.False, "nothing comes any more, and what was there has gone");
    }

    /// <summary>Who is quick meets the same few things again and again.</summary>
    [Test]
    public void QuickHandsCatchBothStarsAndLanterns()
    {
        var playground = Play(99);
        var stars = Content.Current["street/StarCatch"].Make().Get<ScoreGame>()!;
        (stars._initSpawnNumber, stars._spawnTimeRange) = (1, new(1));
        stars.Setup(99, 0);
        var paid = new HashSet<int>();
        for (var i = 0; i < 40 && paid.Count < 2; i++)
        {
            game.Until(() => stars.Props[0] is { owner.isActive: true, CurrentStatusKey: "rises" or "hurries" }, "the next one");
            var before = playground.currentIdeaPoint;
            stars.Props[0].OnTapReaction(default);
            // Taken straight after the tap with no step between, so the points must be credited by
            // the tap itself.
            paid.Add(playground.currentIdeaPoint - before);
        }
        Assert.That(paid, Is.EquivalentTo(new[] { 1, 2 }));
    }

    [TestCase(4.6f, 20)]
    [TestCase(0.8f, 1.5f)]                                  // it is back before its time would have been up
    public void AStarThatComesBackHasAllItsTimeAgain(float sky, float pause)
    {
        Play(99).timeCountPause = true;
        var stars = Content.Current["street/StarCatch"].Make().Get<ScoreGame>()!;
        stars._initSpawnNumber = 1;
        stars._spawnTimeRange = new(pause);
        stars.Setup(4, 0);
        SimpleAdventureSystem.UnpauseTime();
        var star = stars.Props[0];
        // Sets the height at which the star is switched off; the lower one cuts the flight short
        // while time is left on its timer.
        star.SimplePropComponents.OfType<SimplePropComponent_OffByHeight>().Single()._endHeight = sky;
        for (var flight = 0; flight < 2; flight++)
        {
            game.Until(() => star.owner.isActive, "the star");
            game.Step(0.5f);
            // The bar fills as time is used up. Half a second into the second flight it must be as
            // low as in the first, which it would not be if the earlier time were carried over.
            Assert.That(star.StatusUI!.TimerBar!.fill, Is.LessThan(0.3f), $"flight {flight}");
            game.Until(() => !star.owner.isActive, "nobody to catch it");
        }
    }

    [Test]
    public void ABlackboardAsksAndTheRightAnswerIsAlwaysThere()
    {
        var playground = Play(3);
        var information = Pool.AddEntity("AH_Information").AddComponent<cAdventureHereInformation>();
        // The question has to be there before Setup, which builds the quiz from it. It offers one
        // right answer and five wrong ones.
        information.playgroundData = new()
        {
            customData = Json.Read("""{ "playgroundQuizData": { "title": "", "description": "", "qnas": [ { "question": "2+2", "correctAnswer": "4", "otherAnswers": ["1", "2", "3", "5", "6"] } ] } }""")!.AsDictionary(),
        };
        var corner = Content.Current["street/QuizCorner"].Make();
        corner.Get<SimpleAdventureSystem>()!.Setup(3, 0);
        var quiz = corner.Find("quiz")!.Get<SimplePropComponent_QuizSystem>()!;
        for (var round = 0; round < 4; round++)
        {
            var right = quiz._ahQuizAnswers.Find(answer => answer.Answer == "4");
            Assert.That(right, Is.Not.Null);
            // The last click before the verdict decides. Rounds 0 and 3 are right throughout,
            // round 1 is put right in time and round 2 is spoilt, which makes 3 points.
            var other = quiz._ahQuizAnswers.Find(answer => answer != right);
            (round == 1 ? other : right)!.OnAnswerClick();
            game.Step(0.2f);
            (round == 2 ? other : right)!.OnAnswerClick();  // second thoughts count, as long as nothing has been said
            // Long enough for the verdict and the next question, whose answers are looked up anew
            // at the top of the loop.
            game.Step(3.5f);
        }
        Assert.That(playground.currentIdeaPoint, Is.EqualTo(3), "one of the four was wrong in the end");
    }
}
