/*
 * Pins down how JSON, enums, records and dates turn into values and back. Single values are read
 * leniently: a wrong kind gives a default or an empty container. Lists of enum members and broken
 * texts are refused with an exception instead. The writing tests send a value through Json.Write
 * and read it again, so both directions have to change together. The date test moves the process
 * to other time zones and puts the old one back.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>From texts to values, and back.</summary>
public class ReadingRules : GameTest
{
    // a wrong kind, a half number: nothing of the server's makes the reader fail
    [TestCase("12", 12, 12f, true, "12")]
    [TestCase("12.5", 12, 12.5f, true, "12.5")]
    [TestCase("13.5", 14, 13.5f, true, "13.5")]            // a half goes to the even neighbour
    [TestCase("-0.4", 0, -0.4f, true, "-0.4")]
    [TestCase("\"12\"", 12, 12f, false, "12")]
    [TestCase("\" 7 \"", 7, 7f, false, " 7 ")]
    [TestCase("\"12.5\"", 0, 12.5f, false, "12.5")]
    [TestCase("\" TRUE \"", 0, 0f, true, " TRUE ")]
    [TestCase("\"\"", 0, 0f, false, "")]
    [TestCase("true", 1, 1f, true, "True")]
    [TestCase("null", 0, 0f, false, null)]
    [TestCase("[1]", 0, 0f, false, null)]
    [TestCase("{\"a\":1}", 0, 0f, false, null)]
    [TestCase("2147483648", 0, 0f, false, "0")]             // wider than 32 bits
    [TestCase("1e3", 0, 0f, false, "0")]                    // no point, and yet no integer
    [TestCase("1.5e3", 1500, 1500f, true, "1500")]
    [TestCase("9.9e99", 0, 0f, false, "0")]
    public void Values(string json, int whole, float real, bool flag, string? text)
    {
        // The double is expected to be the widened float: -0.4 comes back as about -0.40000000596,
        // so a reader that kept full precision would fail here.
        var dict = Json.ReadObject($$"""{"a":{{json}}}""");
        Assert.That((dict.Get<int>("a"), dict.Get<float>("a"), dict.Get<double>("a"), dict.Get<bool>("a"), dict.Get<string?>("a")),
            Is.EqualTo((whole, real, (double)real, flag, text)));
    }

    [Test]
    public void Structures()
    {
        var dict = Json.ReadObject("""{"list":[1],"dict":{"x":1,"y":"2"},"none":null}""");
        Assert.That((dict.Get<JsonList>("list"), dict.Get<JsonObject>("dict")), Is.EqualTo((dict["list"], dict["dict"])),
            "the very same, not a copy");
        // Is.Empty fails on null, so a wrong kind, a null and a missing key must each give a real,
        // empty container that callers can walk through.
        foreach (var key in (string[])["list", "none", "missing"]) Assert.That(dict.Get<JsonObject>(key), Is.Empty);
        foreach (var key in (string[])["dict", "none", "missing"]) Assert.That(dict.Get<JsonList>(key), Is.Empty);
        // The y is given as a text and still counts, a missing z becomes 0, and a list is no
        // vector at all.
        Assert.That((dict.Get<Vector2>("dict"), dict.Get<Vector3>("dict"), dict.Get<Vector2>("list")),
            Is.EqualTo((new Vector2(1, 2), new Vector3(1, 2, 0), Vector2.Zero)));
        // A type the reader does not serve gives null, and even asking a null object gives the
        // default.
        Assert.That((dict.Get<List<string>>("list"), ((JsonObject?)null).Get<int>("a")), Is.EqualTo(((List<string>?)null, 0)));
        Assert.That(string.Join(",", dict.Keys), Is.EqualTo("list,dict,none"), "in their order");
    }

    /// <summary>Rows share their keys; who changes one changes it alone.</summary>
    [Test]
    public void RowsAreTheirOwn()
    {
        var rows = (JsonList)Json.Read("""[{"a":1,"b":2},{"a":3,"b":4},{"a":5,"a":6,"b":7}]""")!;
        var (first, second, third) = ((JsonObject)rows[0]!, (JsonObject)rows[1]!, (JsonObject)rows[2]!);
        // Existing keys are set while the same object is being walked through, which must not
        // break the loop: a becomes 10 and b becomes 20.
        foreach (var (key, value) in first) first[key] = (int)value! * 10;
        first["c"] = null;
        first.Remove("a");
        // Adding c and removing a leaves the second row untouched, though it came with the same
        // keys. In the third row a stands twice, and the later 6 wins.
        Assert.That((Json.Write(first), Json.Write(second), Json.Write(third)), Is.EqualTo(("""{"b":20,"c":null}""", """{"a":3,"b":4}""", """{"a":6,"b":7}""")));
        // Far more keys than an ordinary row has, to see that looking up still finds the last one.
        var wide = string.Join(",", Enumerable.Range(0, 500).Select(i => $"\"id{i}\":{i}"));
        Assert.That(Json.ReadObject($"{{{wide}}}")["id499"], Is.EqualTo(499));
    }

    /// <summary>
    /// Magic is the default and thus the sign of a refusal: names must match in case, lists of
    /// names and numbers with a point are not taken. Whole numbers pass unchecked, also as text,
    /// even 77, which has no name.
    /// </summary>
    [TestCase("\"Food\"", Item.Type.Food)]
    [TestCase("\"food\"", Item.Type.Magic)]
    [TestCase("\"Food,Magic\"", Item.Type.Magic)]
    [TestCase("\"-1\"", Item.Type.All)]
    [TestCase("7", Item.Type.rhqej4201)]
    [TestCase("77", (Item.Type)77)]
    [TestCase("2.0", Item.Type.Magic)]
    [TestCase("null", Item.Type.Magic)]
    public void Members(string json, Item.Type expected) => Assert.That(Json.ReadObject($$"""{"a":{{json}}}""").GetEnum<Item.Type>("a"), Is.EqualTo(expected));

    /// <summary>
    /// A count of -1 stands for an exception. A single unknown name, null or number with a point
    /// spoils the whole list, while a value that is no list gives an empty one.
    /// </summary>
    [TestCase("""["Food",0]""", 2)]
    [TestCase("\"Food\"", 0)]
    [TestCase("""["Food","Dragon"]""", -1)]
    [TestCase("[null]", -1)]
    [TestCase("[1.0]", -1)]
    public void ListsOfMembersAreStrict(string json, int count)
    {
        var dict = Json.ReadObject($$"""{"a":{{json}}}""");
        if (count < 0) Assert.Throws<ParseException>(() => dict.GetEnums<Item.Type>("a"));
        else Assert.That(dict.GetEnums<Item.Type>("a"), Has.Count.EqualTo(count));
    }

    /// <summary>What is stored must come back as the same number.</summary>
    [Test]
    public void WhatIsWrittenReadsBack([Values(0f, -0.00001f, 1e-20f, 3f, 0.1f, 22.287951f, 1e15f, float.MaxValue,
        float.Epsilon)] float number)
    {
        var text = Json.Write(new JsonObject { ["a"] = number });
        // The point is what marks a float: 3 has to be written as 3.0, or it would be read back as
        // an integer.
        Assert.That((text.Contains('.'), Json.ReadObject(text)["a"]), Is.EqualTo((true, (object)number)), text);
    }

    [Test]
    public void TextsKeepEverySign()
    {
        // Quotes, a line break, a backslash, a control sign and a sign made of two UTF-16 halves,
        // in key and value, next to null and an empty object.
        var dict = new JsonObject { ["街 \"a\"\n"] = "😀\\ \u0001 </script>", ["b"] = new JsonList { null, true, new JsonObject() } };
        Assert.That(Json.Read(Json.Write(dict)), Is.EqualTo(dict));
    }

    sealed class Note
    {
        public string? title;
        public int count;
        public Vector3 at;
        public Item.Type kind;
        public List<Vector2> way = [];
        public Note? next;
    }

    [Test]
    public void RecordsGoThereAndBack()
    {
        var note = new Note { count = 2, at = new(1, 2.5f, 3), kind = Item.Type.Food, way = [Vector2.One], next = new() { title = "b" } };
        var dict = note.ConventClassToDictionary();
        // Fields that are null are left out, which is why title is missing outside and present
        // inside. Enums are written by name, vectors as objects, and an empty list stays.
        Assert.That(Json.Write(dict), Is.EqualTo("""{"count":2,"at":{"x":1.0,"y":2.5,"z":3.0},"kind":"Food","way":[{"x":1.0,"y":1.0}],"next":{"title":"b","count":0,"at":{"x":0.0,"y":0.0,"z":0.0},"kind":"Magic","way":[]}}"""));
        var back = dict.ToObject<Note>();
        // The way back is narrower: count and at return, while kind keeps its default although the
        // dictionary still holds Food, and next stays null.
        Assert.That((back.count, back.at, back.kind, back.next, dict.GetEnum<Item.Type>("kind")),
            Is.EqualTo((2, note.at, Item.Type.Magic, (Note?)null, Item.Type.Food)), "only plain fields are taken back");
    }

    static IEnumerable<TestCaseData> Broken()
    {
        // The display name keeps the text itself, up to a megabyte long, out of the test's name.
        TestCaseData Case(string name, string text) => new TestCaseData(text).SetArgDisplayNames(name);
        yield return Case("nothing", "");
        yield return Case("cut in a text", """{"a":"bro""");
        yield return Case("cut in a list", """{"a":[1,""");
        yield return Case("cut after a key", """{"a":""");
        yield return Case("two at once", "{} {}");
        yield return Case("a web page", "<html></html>");
        yield return Case("half a sign", """{"a":"\ud83d"}""");
        yield return Case("half a sign as key", """{"\ud83d":1}""");
        // Nesting this deep must end in an exception; a reader that simply calls itself would
        // overflow the stack, which .NET cannot catch and which would end the whole test run.
        yield return Case("a megabyte of lists", new string('[', 1 << 20));
        yield return Case("a megabyte of objects", string.Concat(Enumerable.Repeat("""{"a":""", 200_000)));
    }

    /// <summary>
    /// InstanceOf also accepts derived types, as System.Text.Json throws its own subclass of
    /// JsonException for malformed texts.
    /// </summary>
    [TestCaseSource(nameof(Broken))]
    public void BrokenTextsAreRefused(string text)
        => Assert.That(() => Json.Read(text), Throws.InstanceOf<System.Text.Json.JsonException>());

    // ---- dates

    /// <summary>With a mark a moment is the same one for everybody; without one it is what the clock on the wall says.</summary>
    [Test]
    public void DatesInEveryZone([Values("Etc/GMT", "Etc/GMT-8", "Etc/GMT+5")] string zone)
    {
        // Null if the variable was not set; handing that null back at the end removes it again.
        var usual = Environment.GetEnvironmentVariable("TZ");
        try
        {
            Environment.SetEnvironmentVariable("TZ", zone);
            // .NET keeps the local zone once it has read it, so the change shows only after
            // clearing, and the same holds when it is put back.
            TimeZoneInfo.ClearCachedData();
            var offset = TimeZoneInfo.Local.BaseUtcOffset.TotalHours;
            // The signs in these names are reversed: Etc/GMT-8 is eight hours ahead of UTC. This
            // check comes first, so that a machine without zone data is not mistaken for a parsing
            // error.
            Assert.That(offset, Is.EqualTo(zone switch { "Etc/GMT-8" => 8, "Etc/GMT+5" => -5, _ => 0 }), "the machine knows no time zones");
            Assert.That(Dates.Parse("2024-03-01T10:00:00Z"), Is.EqualTo(new DateTime(2024, 3, 1, 10, 0, 0).AddHours(offset)));
            // 10:00 at +08:00 is 02:00 UTC, and the local offset is added to that; the text
            // without a mark below stays at 10:00 in each zone.
            Assert.That(Dates.Parse("2024-03-01T10:00:00.000+08:00"), Is.EqualTo(new DateTime(2024, 3, 1, 2, 0, 0).AddHours(offset)));
            Assert.That(Dates.Parse("2024-03-01 10:00:00"), Is.EqualTo(new DateTime(2024, 3, 1, 10, 0, 0)));

            var end = DeviceClock.UtcNow.AddMinutes(30);
            string Text(DateTime date) => $"{date:yyyy-MM-ddTHH:mm:ss}Z";
            bool IsActive(DateTime date) => mSnapCampaign.Parse(new() { ["endDate"] = Text(date) }).IsActive;
            // One campaign ends in 30 minutes, the other ended 30 minutes ago. If the mark were
            // ignored, the first would look over at +8 and the second would still look open at -5.
            Assert.That((IsActive(end), IsActive(end.AddHours(-1))), Is.EqualTo((true, false)));
        }
        finally
        {
            Environment.SetEnvironmentVariable("TZ", usual);
            TimeZoneInfo.ClearCachedData();
        }
    }
}
