/*
 * Builds WorldData from the JSON files beside the tests and checks that versions follow the
 * contents, that names, advice, lessons and shops fit together, and that a spoilt file is
 * reported. Each test makes its own WorldData and shares only the path in Files.
 * EveryNameLeadsSomewhere and ASlipIsNamed belong together: the first wants no mistakes from the
 * files as they stand, the second spoils a copy and wants that mistake told.
 */
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>The world's files can be trusted, and tell their writers what is wrong.</summary>
public class WorldRules
{
    static readonly string Files = Path.Combine(AppContext.BaseDirectory, "world");

    /// <summary>Songs and pages stand with the server's address in what clients keep.</summary>
    [Test]
    public void AnotherAddressIsAnotherVersion()
    {
        // Each call builds a new world, so equal versions for equal addresses show that the
        // version does not depend on the instance.
        string Version(string address) => new WorldData(Files, "1.0.0") { address = address }.version;
        Assert.That(Version("http://127.0.0.1:5210"),
            Is.EqualTo(Version("http://127.0.0.1:5210")).And.Not.EqualTo(Version("http://127.0.0.1:5211")));
    }

    /// <summary>What clients keep never speaks of a campaign that is over, and is not fetched anew without need.</summary>
    [Test]
    public void LastDaysInWhatClientsKeepLieAhead()
    {
        var now = new DateTime(2026, 3, 2, 4, 0, 0, DateTimeKind.Utc);
        // The lambda reads the local variable itself, so the loop's step moves this world's clock
        // too.
        var world = new WorldData(Files, "1.0.0", () => now);
        var data = new Dictionary<string, string>();
        for (var hour = 0; hour < 24 * 60; hour += 8, now = now.AddHours(8))
        {
            var text = world.GameData.ToJsonString();
            // TryAdd succeeds when a version is seen for the first time; after that the text must
            // equal the one kept under it. Two texts under one version would leave clients with
            // old data.
            Assert.That(data.TryAdd(world.version, text) || data[world.version] == text, "what has changed has another version");
            // Comparing two DateTime values ignores their kind, so the expiry date is brought to
            // UTC, like now.
            Assert.That(world.GameData["missions"]!["campaignMissions"]!.AsArray()
                .Select(campaign => ((DateTime)campaign!["expiryDate"]!).ToUniversalTime()), Is.All.GreaterThan(now));
        }
        // One entry stands for each version: 1440 hours in steps of 8 make 180 looks, and at most
        // 14 versions may come of them.
        Assert.That(data, Has.Count.LessThan(15), "in sixty days");
    }

    [Test] public void EveryNameLeadsSomewhere() => Assert.That(new WorldData(Files, "1.0.0").Mistakes(), Is.Empty);

    /// <summary>Whoever plays the stages in their order has been given what is advised there, or can pay for it.</summary>
    [Test]
    public void AdviceCanBeFollowed()
    {
        var world = new WorldData(Files, "1.0.0");
        var own = new Dictionary<string, int>(world.Items.start.items);
        var goods = world.Shops.shops.SelectMany(shop => shop.goods ?? []).ToLookup(good => good.item);
        foreach (var stage in world.Stages.stages.OrderBy(stage => stage.order))
        {
            // The filter runs as the loop goes on, so an item that is both advised and required is
            // bought once: by its second turn it is already in own.
            foreach (var item in stage.advice.Concat(stage.requires.Keys).Where(item => !own.ContainsKey(item)))
            {
                Assert.That(goods[item], Is.Not.Empty, $"{stage.name}: nobody sells {item}");
                // Pays and checks in one go: 30 of a coin less a price of 25 leaves 5 for later,
                // while 20 would give -5 and fail. Only the first offer found for the item is
                // considered.
                foreach (var (coin, price) in goods[item].First().price)
                    Assert.That(own[coin] = own.GetValueOrDefault(coin) - price, Is.GreaterThanOrEqualTo(0),
                        $"{stage.name}: too few {coin} for {item}");
                own[item] = 1;
            }
            // Only drops with a chance of 100 are counted on, and once for each monster name, so
            // nobody needs luck to follow the advice.
            var left = stage.goal.monsters.Keys.Select(name => world.Creatures.creatures.Find(one => one.name == name)!.drops)
                .Where(drop => drop?.chance == 100);
            // Added after the buying, so what a stage gives can only pay for later stages.
            foreach (var (item, count) in stage.first.Concat(left.Select(drop => KeyValuePair.Create(drop!.item, drop.count))))
                own[item] = own.GetValueOrDefault(item) + count;
        }
    }

    /// <summary>Clients only tell of lessons when the scene says that it teaches.</summary>
    [Test]
    public void AStageBringsTheLessonThatWaitsForIt()
    {
        var world = new WorldData(Files, "1.0.0");
        foreach (var lesson in world.Tips.lessons.Where(lesson => lesson.after != ""))
        {
            var told = JsonNode.Parse(world.Scene(world.Stage(lesson.after)))!["data"]!;
            // A screen without an entry gives null, which differs from the level, so a missing
            // lesson fails as a wrong one does.
            Assert.That(((bool)told["isTutorial"]!, (int?)told["tutorialData"]![lesson.screen]), Is.EqualTo((true, lesson.level)), lesson.after);
        }
    }

    /// <summary>Whoever cheers for one star finds as much as those who cheer for another.</summary>
    [Test]
    public void EveryStarHasMachinePackAndBook()
    {
        var world = new WorldData(Files, "1.0.0");
        // Shops without fans are left out first, since fans[0] would throw on an empty list. A
        // shop counts only for the first group it names.
        var shops = world.Shops.shops.Where(shop => shop.fans.Count > 0).ToLookup(shop => $"{shop.type}", shop => shop.fans[0]);
        var books = world.Catalog.books.Select(book => book.fans).ToList();
        foreach (var group in world.Stars.Select(star => star.category))
            Assert.That((shops["draw"].Contains(group), shops["iap"].Contains(group), books.Contains(group)),
                Is.EqualTo((true, true, true)), group);
    }

    /// <summary>
    /// Each case gives the file, a text in it, what replaces that text, and a part of the message
    /// expected. In the first, lotus_bun becomes lotus_bum in shops.json, and the mistake must name
    /// the wrong word and the nearest right one.
    /// </summary>
    [TestCase("shops.json", "\"item\": \"lotus_bun\"", "\"item\": \"lotus_bum\"", "no item \"lotus_bum\"; the nearest is \"lotus_bun\"")]
    [TestCase("stages.json", "\"glimmer\": 30, \"lucky_ticket\"", "\"glimer\": 30, \"lucky_ticket\"", "first_lantern")]
    [TestCase("stages.json", "\"who\": \"wren\"", "\"who\": \"when\"", "no speaker \"when\"; the nearest is \"wren\"")]
    [TestCase("tips.json", "\"en\": \"Next\"", "\"en\": \"\"", "no English text")]
    [TestCase("tips.json", "DOOR,first_lantern", "DOOR,first_lantren", "no stage \"first_lantren\"; the nearest is \"first_lantern\"")]
    [TestCase("props.json", "\"to\": \"awake\"", "\"to\": \"awakke\"", "no status \"awakke\"; the nearest is \"awake\"")]
    [TestCase("props.json", "\"words\"", "\"wrods\"", "no key \"wrods\"; the nearest is \"words\"")]
    [TestCase("props.json", "\"ReactToKey\"", "\"ReactToKye\"", "\"when\" can't be \"ReactToKye\"; the nearest is \"ReactToKey\"")]
    [TestCase("props.json", "\"FishTank\"", "\"FihsTank\"", "no template \"props/FihsTank\"; the nearest is \"props/FishTank\"")]
    [TestCase("props.json", "\"hp\": 3,", "\"hp\": \"32\",", "\"hp\" must be a whole number")]
    [TestCase("props.json", "\"hp\": 3,", "\"hp\": 3, \"hp\": 4,", "\"hp\" stands here twice")]
    [TestCase("props.json", "\"name\": \"lantern_post\", ", "", "\"name\" is missing")]
    [TestCase("creatures.json", "\"speed\"", "\"mind\": {\"startStatus\": \"a\", \"status\": [{\"key\": \"a\", \"animationTriggerOnEnterStatus\": null, \"actionToTake\": \"Idel\"}]}, \"speed\"", "\"actionToTake\" can't be \"Idel\"; the nearest is \"Idle\"")]
    [TestCase("creatures.json", "\"speed\"", "\"mind\": {\"startStatus\": \"b\", \"status\": [{\"key\": \"a\"}]}, \"speed\"",
        "no status \"b\"; the nearest is \"a\"")]
    [TestCase("creatures.json", "\"projectile\": \"ember\"", "\"projectile\": \"embre\"",
        "no template \"monsters/projectiles/Embre\"; the nearest is \"monsters/projectiles/Ember\"")]
    [TestCase("news.json", "\"data\": \"dodo\"", "\"data\": \"dodoo\"", "no star \"dodoo\"; the nearest is \"dodo\"")]
    [TestCase("coupons.json", "\"catalogDetails,record_shelf\"", "\"catalogDetails,record_self\"",
        "no book \"record_self\"; the nearest is \"record_shelf\"")]
    [TestCase("coupons.json", "\"goldendragon\"", "\"golden_dragon\"", "\"golden_dragon\" is cut at its \"_\"")]
    [TestCase("coupons.json", "\"code\": \"HELLO-BAY\"", "\"code\": \"HELLO-BEY\"", "the sticker for \"HELLO-BEY\"")]
    [TestCase("shops.json", "\"name\": \"cosy_corner\"", "\"name\": \"ho_stall\"", "there is another shop \"ho_stall\"")]
    [TestCase("shops.json", "{\"glimmer\": 25}, \"limit\"", "{\"glimmer\": 25, \"tram_token\": 2}, \"limit\"", "\"price\" can only be one kind of thing")]
    [TestCase("stages.json", "\"order\": 6,", "\"order\": 5,", "kettle_temper: \"gone_fishing\" has the order 5 already")]
    [TestCase("rules.json", "\"explore\": ", "\"explroe\": ", "explroe")]
    public void ASlipIsNamed(string file, string right, string wrong, string told)
    {
        var folder = System.IO.Directory.CreateTempSubdirectory("streetlore-world-").FullName;
        foreach (var path in System.IO.Directory.GetFiles(Files, "*.json"))
        {
            var text = File.ReadAllText(path);
            // Replace changes nothing when the text is not found. This check tells a case that no
            // longer fits its file from a slip that went unnoticed.
            if (Path.GetFileName(path) == file) Assert.That(text, Does.Contain(right));
            // The other files are copied unchanged, because names lead from one to another: a
            // lesson in tips.json needs its stage in stages.json.
            File.WriteAllText(Path.Combine(folder, Path.GetFileName(path)),
                Path.GetFileName(path) == file ? text.Replace(right, wrong) : text);
        }
        Assert.That(new WorldData(folder, "1.0.0").Mistakes(), Has.Some.Contains(told).And.Some.Contains(file));
        System.IO.Directory.Delete(folder, recursive: true);
    }
}
