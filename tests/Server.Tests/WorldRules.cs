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
        string Version(string address) => new WorldData(Files, "1.0.0") { address = address }.version;
        Assert.That(Version("http://127.0.0.1:5210"), Is.EqualTo(Version("http://127.0.0.1:5210")).And.Not.EqualTo(Version("http://127.0.0.1:5211")));
    }

    [Test] public void EveryNameLeadsSomewhere() => Assert.That(new WorldData(Files, "1.0.0").Mistakes(), Is.Empty);

    /// <summary>Whoever plays the stages in their order has been given what is advised there, or can pay for it.</summary>
    [Test]
    public void AdviceCanBeFollowed()
    {
        var world = new WorldData(Files, "1.0.0");
        var own = WorldData.Amounts(world["items"]["start"]!["items"]);
        var goods = world["shops"].List("shops").SelectMany(shop => shop.List("goods")).ToLookup(entry => entry.Text("item"));
        foreach (var stage in world["stages"].List("stages").OrderBy(stage => stage.Int("order")))
        {
            foreach (var item in stage.Texts("advice").Concat(WorldData.Amounts(stage["requires"]).Keys).Where(item => !own.ContainsKey(item)))
            {
                Assert.That(goods[item], Is.Not.Empty, $"{stage.Text("name")}: nobody sells {item}");
                foreach (var (coin, price) in WorldData.Amounts(goods[item].First()["price"]))
                    Assert.That(own[coin] = own.GetValueOrDefault(coin) - price, Is.GreaterThanOrEqualTo(0), $"{stage.Text("name")}: too few {coin} for {item}");
                own[item] = 1;
            }
            var left = WorldData.Amounts(stage["goal"]!["monsters"]).Keys.Select(name => world["creatures"].List("creatures").First(one => one.Text("name") == name)["drops"]).Where(drop => drop.Int("chance") == 100);
            foreach (var (item, count) in WorldData.Amounts(stage["first"]).Concat(left.Select(drop => KeyValuePair.Create(drop.Text("item"), drop.Int("count"))))) own[item] = own.GetValueOrDefault(item) + count;
        }
    }

    /// <summary>Whoever cheers for one star finds as much as those who cheer for another.</summary>
    [Test]
    public void EveryStarHasMachinePackAndBook()
    {
        var world = new WorldData(Files, "1.0.0");
        var shops = world["shops"].List("shops").Where(shop => shop["fans"] is not null).ToLookup(shop => shop.Text("type"), shop => shop.Texts("fans").First());
        var books = world["catalog"].List("books").Select(book => book.Text("fans")).ToList();
        foreach (var group in world.Stars.Select(star => star.Text("category")))
            Assert.That((shops["draw"].Contains(group), shops["iap"].Contains(group), books.Contains(group)), Is.EqualTo((true, true, true)), group);
    }

    [TestCase("shops.json", "\"item\": \"lotus_bun\"", "\"item\": \"lotus_bum\"", "no item \"lotus_bum\"; the nearest is \"lotus_bun\"")]
    [TestCase("stages.json", "\"glimmer\": 30, \"lucky_ticket\"", "\"glimer\": 30, \"lucky_ticket\"", "first_lantern")]
    [TestCase("stages.json", "\"who\": \"wren\"", "\"who\": \"when\"", "no speaker \"when\"; the nearest is \"wren\"")]
    [TestCase("tips.json", "\"en\": \"Next\"", "\"en\": \"\"", "no English text")]
    [TestCase("props.json", "\"to\": \"awake\"", "\"to\": \"awakke\"", "no status \"awakke\"; the nearest is \"awake\"")]
    [TestCase("props.json", "\"words\"", "\"wrods\"", "no key \"wrods\"; the nearest is \"words\"")]
    [TestCase("props.json", "\"ReactToKey\"", "\"ReactToKye\"", "\"when\" can't be \"ReactToKye\"; the nearest is \"ReactToKey\"")]
    [TestCase("props.json", "\"FishTank\"", "\"FihsTank\"", "no template \"props/FihsTank\"; the nearest is \"props/FishTank\"")]
    [TestCase("props.json", "\"hp\": 3,", "\"hp\": \"32\",", "\"hp\" must be a whole number")]
    public void ASlipIsNamed(string file, string right, string wrong, string told)
    {
        var folder = System.IO.Directory.CreateTempSubdirectory("streetlore-world-").FullName;
        foreach (var path in System.IO.Directory.GetFiles(Files, "*.json"))
        {
            var text = File.ReadAllText(path);
            if (Path.GetFileName(path) == file) Assert.That(text, Does.Contain(right));
            File.WriteAllText(Path.Combine(folder, Path.GetFileName(path)), Path.GetFileName(path) == file ? text.Replace(right, wrong) : text);
        }
        Assert.That(new WorldData(folder, "1.0.0").Mistakes(), Has.Some.Contains(told).And.Some.Contains(file));
        System.IO.Directory.Delete(folder, recursive: true);
    }
}
