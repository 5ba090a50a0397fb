/*
 * Checks data on its way into and out of the game: the first values of new assets, a monster
 * written as JSON and read back as the server's record, tables read from comma-separated text, and
 * Protocol Buffers messages turned into bytes. The tests share no fields and can run in any order.
 * Where a step is meant to go wrong, ExpectErrors names the messages that belong to it.
 */
using Google.Protobuf;
using Google.Protobuf.WellKnownTypes;
using ReadCSV;
using WenkleNetworkCommand;

namespace Streetlore.Tests;

/// <summary>What authors and tools hand on: assets, tables, and messages between players.</summary>
public class BlueprintRules : GameTest
{
    [Test]
    public void NewAssetsStartWithUsefulValues()
    {
        // Plain constructors, so what is checked below comes from the types themselves and not
        // from a file.
        var (item, offer, mission, branch) = (new ItemBlueprint(), new ShopItemBlueprint(), new MissionsBlueprint(),
            new CitizenTaskEventBranchesBlueprint());
        // Multiple goes on after a failure and reports the wrong values together.
        Assert.Multiple(() =>
        {
            Assert.That((item.type, item.mainAction, item.subAction, item.mainActionPrepareTime, item.subActionPrepareTime),
                Is.EqualTo((Item.Type.Material, Item.Action.throwOut, Item.Action.no, 1f, 1f)));
            Assert.That((offer.personalLimit, offer.worldLimit, mission.personalLimit, mission.worldLimit), Is.EqualTo((1, -1, 1, -1)));
            Assert.That((branch.energyCost, branch.nextDepth, branch.priority, branch.random, branch.valid),
                Is.EqualTo((1, 1, 1, 100, true)));
            // The kind is known from the type alone. A present update gives none and stays null.
            Assert.That(new NpcDialogueContentBranch[] { new NpcDialogueContent_Speech(), new NpcDialogueContent_Quiz(),
                new NpcDialogueContent_PresentUpdate() }.Select(kind => kind.branchType), Is.EqualTo(new[] { "Speech", "Quiz", null }));
        });
    }

    [Test]
    public void AMonsterOfAnAuthorIsTheRecordThatServersSend()
    {
        var written = new MonsterBlueprint
        {
            name = "paper_crab", monsterAddress = "PaperCrab",
            attribute = new() { hp = 12, damageAreas = [new() { areaKey = "claw", damageMultipier = 1.5f }] },
            attacks = [new() { skillKey = "Pinch", skillId = 3 }],
            ai = new() { searchPlayerDistance = 8,
                mindSet = new() { startStatus = "nap",
                    status = [new() { key = "nap", actionToTake = MonsterDecisionStatus.ActionType.WalkAround,
                        changes = [new() { changeTriggerType = MonsterDecisionStatusChange.ChangeRequirement.SeePlayer,
                            toStatus = ["nap"] }] }], belongToGroup = BattleDefine.Group.Boss } },
        };
        // The two types meet only in the JSON, so a field must have the same name in both. Renamed
        // on one side, hp would no longer arrive as 12.
        var sent = mMonsterBlueprint.Parse(RecordWriting.ToJson(written));
        var mind = sent.ai.mindSet;
        Assert.That((sent.name, sent.attribute.hp, sent.attribute.damageAreas[0].damageMultipier, sent.attacks[0].skillId),
            Is.EqualTo(("paper_crab", 12, 1.5f, 3)));
        Assert.That((mind.startStatus, mind.belongToGroup, mind.status[0].actionToTake, mind.status[0].changes[0].toStatus.Single()),
            Is.EqualTo(("nap", BattleDefine.Group.Boss, MonsterDecisionStatus.ActionType.WalkAround, "nap")));
    }

    [Test]
    public void AZoneThatIsHandedOnKeepsItsSize()
    {
        var blueprint = new AreaZoneTemplateBlueprint { name = "pier", dimensionData = new() { x = 3, y = 2 }, bossCount = 1 };
        var zone = new mAreaZoneTemplate(blueprint);
        // Changed after the zone was made: a zone that shared dimensionData with its blueprint
        // would now say 9 instead of 3.
        blueprint.dimensionData.x = 9;
        Assert.That((zone.name, zone.dimensionData.x, zone.dimensionData.y, zone.bossCount), Is.EqualTo(("pier", 3, 2, 1)));
    }

    [Test]
    public void TheNewestListOfMapsCounts()
    {
        // Another test may have left a database behind. Either way one exists before the second is
        // made, and that is what calls forth the error.
        var first = AdventureMapDatabase.Instance ?? new AdventureMapDatabase();
        var second = new AdventureMapDatabase();
        Assert.That((AdventureMapDatabase.Instance, first), Is.EqualTo((second, first)));
        ExpectErrors("Duplicated Adventure Map Database");
    }

    // ---- tables

    [TestCase("", "")]
    [TestCase("Name,DisplayName", "")]
    [TestCase("Name,DisplayName\npier,The old pier\r", "pier|The old pier\r")]
    [TestCase("DisplayName , Extra,Name\r\nPier,1,pier", "pier|Pier")]
    [TestCase("Name,DisplayName\npier,\"Salt, wind and \"\"tea\"\"\"", "pier|Salt, wind and \"tea\"",
        Description = "quotes around a comma go")]
    [TestCase("Name,DisplayName\n\"pier\",", "\"pier\"|", Description = "others stay")]
    public void ATableBecomesRecords(string text, string expected)
        => Assert.That(string.Join('/',
            CsvConvert.Deserialize<Gen_ExploreMemory_Data>(text)!.Select(row => $"{row.Name}|{row.DisplayName}")), Is.EqualTo(expected));

    /// <summary>
    /// The header of the table names these fields, and their types decide how a cell is read.
    /// </summary>
    sealed class Prices { public int count = 0; public float price = 0; public bool sold = false; }

    /// <summary>
    /// The first row fits in spite of the blank before 7, the comma inside the quoted number, the
    /// capitals and the carriage return. After it come 7.0, which is no int, 1, which is no bool,
    /// and a row with two cells for three names.
    /// </summary>
    [TestCase(" 7,\"1,250.5\",TRUE\r", null)]
    [TestCase("7.0,1,true", "Error: cannot convert to [int]: |count|")]
    [TestCase("7,1,1", "Error: cannot convert to [bool]: |sold|")]
    [TestCase("7,1", "1: fields:2 != fieldnames:3")]
    public void ARowThatDoesNotFitRefusesTheTable(string row, string? error)
    {
        var read = CsvConvert.Deserialize<Prices>("count,price,sold\n" + row);
        if (error is null) Assert.That((read![0].count, read[0].price, read[0].sold), Is.EqualTo((7, 1250.5f, true)));
        else
        {
            // One cell that does not fit costs the whole table, not just its row, and logs two
            // errors: the exact one and a general one.
            Assert.That(read, Is.Null);
            ExpectErrors(error, "Convert unsuccessful: ");
        }
    }

    [Test]
    public void OneRowCanBeReadAlone()
    {
        const string Table = "Name,DisplayName\na,A\nb,B";
        // Rows count from zero below the header, so 1 is b. 2 lies past the end and gives null
        // instead of an exception.
        Assert.That(CsvConvert.Deserialize<Gen_ExploreMemory_Data>(Table, 1)!.Single().Name, Is.EqualTo("b"));
        Assert.That(CsvConvert.Deserialize<Gen_ExploreMemory_Data>(Table, 2), Is.Null);
    }

    // ---- messages between players

    [Test]
    public void MessagesTakeNoMoreRoomThanTheyNeed()
    {
        // Fields at their default value are not written, so an untouched message takes no bytes at
        // all.
        Assert.That(new PlayerToServerSignal().ToByteArray(), Is.Empty);
        // Each list goes out as a tag, a length and its values packed together. 300 needs two
        // bytes, 172 and 2, because 44 + 2 * 128 = 300.
        Assert.That(new StepMessage { Type = { 1 }, X = { 300 }, Bool3 = { true } }.ToByteArray(),
            Is.EqualTo(new byte[] { 18, 1, 1, 26, 2, 172, 2, 74, 1, 1 }));
        // The tag itself takes two bytes here, as field numbers from 16 on do. False is kept,
        // since leaving it out of a list would shift the rest.
        Assert.That(new ReplayGame { Bool3 = { true, false } }.ToByteArray(), Is.EqualTo(new byte[] { 130, 1, 2, 1, 0 }));
        // The tag 16 stands before each value instead of once before a packed list; a reader has
        // to accept both forms.
        Assert.That(StepMessage.Parser.ParseFrom(new byte[] { 16, 5, 16, 6 }).Type, Is.EqualTo(new[] { 5, 6 }), "also one by one");
    }

    [Test]
    public void ACommandCarriesItsMessage()
    {
        // Any stores the name of the packed type beside its bytes, and Unpack refuses a type that
        // does not match.
        var sent = new Command { Type = Command.Types.CommandType.PlayerJoin,
            Content = Any.Pack(new JoinPlayerInformation { CharacterID = 4, PlayerMessage = "早晨" }) };
        Assert.That(Command.Parser.ParseFrom(sent.ToByteArray()).Content.Unpack<JoinPlayerInformation>().PlayerMessage, Is.EqualTo("早晨"));
        // Compared in the order of declaration, so a message that is added, renamed or moved shows
        // up here.
        Assert.That(WenkleNetworkCommandReflection.Descriptor.MessageTypes.Select(type => type.Name),
            Is.EqualTo(new[] { "Command", "JoinPlayerInformation", "NewPlayerJoinSignal", "PlayerToServerSignal", "SetRandomSignal",
                "StepMessage", "ReplayGame" }));
    }
}
