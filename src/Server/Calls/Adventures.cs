using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Stages: their keys, their reports, and what they pay.
partial class Calls
{
    const int KeyHours = 12, MostKeys = 20, MostRecord = 200_000;

    void Adventures()
    {
        On("POST /points/stageScene", ask => Begin(ask.player, ask.Text("pointStageID"), "point"));
        On("POST /points/codeStage", ask => Begin(ask.player, ask.Text("stageID"), "code"));
        On("POST /points/gatewayStage", ask => Begin(ask.player, ask.Text("stageID"), "gateway"));
        On("POST /game/enterGateway", ask => new
        {
            stage = Menu(ask.player, StageById(ask.Text("gatewayStageID")), ask.language),
            sessionID = NewId(),
        });
        On("POST /game/enterStage", ask =>
        {
            var stage = OnTheWayTo(StageById(ask.Text("stageID")), ask.player);
            return new { stage = Menu(ask.player, stage, ask.language), sessionID = NewId() };
        });
        On("POST /qimapi/endGame", Report);
        On("POST /stage-comments/get", _ => new { comments = Array.Empty<object>() });
        On("POST /game/completeRoadmapStep", _ => new { rewards = Array.Empty<object>() });
        On("GET /points/info", ask => new
        {
            scores = ScoresAt(ask.Query("pointID"), ask.language).Select(score => new
            {
                score = score.Points,
                playerID = score.Id,
                name = score.Name,
                gender = score.Gender,
                profileImage = score.Picture,
                level = 1,
                reputation = 0,
            }),
            records = Array.Empty<object>(),
        });
    }

    /// <summary>Of the adventure at a place on the map, where there is one.</summary>
    List<Contender> ScoresAt(string point, string language)
        => world.Stages.stages.Called(Named(Named(point, "point-"), "stage-")) is { } stage ? Best(stage, 20, language) : [];

    Stage StageById(string id) => world.Stage(Named(id, "stage-"));

    // ---- the order of the story

    /// <summary>A stage opens when the one before it is won, or the one that it names.</summary>
    bool IsOpen(Player player, Stage stage)
    {
        bool IsWon(Stage one) => player.stages.GetValueOrDefault(one.name)?.wins > 0;
        return stage.order == 1 || IsWon(stage) || StageBefore(stage) is { } before && IsWon(before);
    }

    /// <summary>With which story it goes on for whoever wants to play that one.</summary>
    Stage FirstBefore(Player player, Stage stage)
    {
        while (!IsOpen(player, stage) && StageBefore(stage) is { } before) stage = before;
        return stage;
    }

    Stage? StageBefore(Stage stage)
    {
        bool IsNamed(Stage other) => other.name == stage.after;
        bool IsNext(Stage other) => other.after == "" && other.order == stage.order - 1;
        return world.Stages.stages.FirstOrDefault(stage.after == "" ? IsNext : IsNamed);
    }

    /// <summary>
    /// A star may love a stage that the player has not reached. Then the story goes on where it waits for them: else nobody
    /// would have taught them anything.
    /// </summary>
    Stage OnTheWayTo(Stage stage, Player player)
    {
        if (IsOpen(player, stage)) return stage;
        return world.Stages.stages.Where(one => one.after == "" && IsOpen(player, one)).MaxBy(one => one.order)!;
    }

    // ---- before

    object Begin(Player player, string id, string kind)
    {
        var stage = StageById(id);
        if (!IsOpen(player, stage) && !world.IsForEverybody(stage))
        {
            var first = FirstBefore(player, stage);
            throw new Refused("stage_closed", $"這個故事還沒開始，先玩「{first.zh}」吧。", $"This story comes later. \"{first.en}\" comes first.");
        }
        foreach (var (item, count) in stage.requires)
            if (player.Has(item) < count)
            {
                var (thing, shop) = (world.Item(item), world.ShopsWith(item).FirstOrDefault());
                throw new Refused("not_enough", $"要先有{thing.zh}。" + (shop is null ? "" : $"「{shop.zh}」有賣。"),
                    $"You need this first: {thing.en}." + (shop is null ? "" : $" {shop.en} sells it."));
            }
        var scene = world.Scene(stage);
        var memory = player.stages.GetValueOrDefault(stage.name);
        // A rest from the future was begun by a clock that was wrong.
        var restsUntil = memory?.restsSince > Now ? Now : memory?.restsUntil;
        return new
        {
            scene,
            key = Issue(player, stage.name, kind, scene),
            stageType = kind,
            sCk = memory?.record,
            playerStageStep = new
            {
                completed = restsUntil > Now,
                step = memory?.step ?? 0,
                nextStep = memory?.step ?? 0,
                time = restsUntil,
            },
        };
    }

    /// <summary>As somebody comes here who has played what comes before, and has brought what is advised.</summary>
    internal Task Equip(string playerID, string stage) => _store.Do(() =>
    {
        var player = _store.Find<Player>(PlayerNumbered(playerID)!.id)!;
        var own = world.Stage(stage);
        var earlier = world.Stages.stages.Where(one => one.order < own.order).ToList();
        foreach (var item in own.advice.Concat(earlier.SelectMany(one => one.advice)).Distinct())      // what comes first lies at hand
            Give(player, item, 5);
        foreach (var one in earlier) Give(player, one.first);
        if (StageBefore(own) is { } before) player.stages.TryAdd(before.name, new() { wins = 1 });
        return Give(player, own.requires);
    });

    /// <summary>The key under which an adventure may be reported, once. Only so many can lie about.</summary>
    string Issue(Player player, string stage, string kind, string scene, string? key = null)
    {
        foreach (var (old, _) in player.issued.Where(entry => (Now - entry.Value.at).TotalHours > KeyHours).ToList())
            player.issued.Remove(old);
        while (player.issued.Count >= MostKeys) player.issued.Remove(player.issued.MinBy(entry => entry.Value.at).Key);
        player.issued[key ??= NewId()] = new() { stage = stage, kind = kind, scene = Passwords.OfToken(scene), at = Now };
        return key;
    }

    /// <summary>What the stage menu shows.</summary>
    object Menu(Player player, Stage stage, string language)
    {
        var name = stage.name;
        var view = world.View(stage);
        var best = Best(stage, 10, language);
        object Rank(Contender score, int rank) => new
        {
            rank,
            best = score.Points,
            score = score.Points,
            _id = score.Id,
            name = score.Name,
            profileImage = score.Picture,
        };
        var needs = stage.requires.FirstOrDefault();
        var rankings = new Dictionary<string, object> { ["topRankings"] = best.Select((score, i) => Rank(score, i + 1)) };
        var own = new Standing(player.stages.GetValueOrDefault(name)?.best ?? 0, player.playerID);
        if (own.Points > 0) rankings["playerRanking"] = Rank(Face(own, language), ScoresIn(stage).PlaceOf(own));
        var (host, words) = world.Opening(stage);
        return new
        {
            _id = "stage-" + name,
            name,
            sceneID = "scene-" + name,
            sceneName = name,
            typeName = stage.type,
            typeID = stage.type,
            displayName = stage.Both(),
            description = stage.about.Both(),
            images = new[] { view },
            startDate = stage.days == 0 ? null : (DateTime?)WorldData.OpenUntil(Now, stage.days).AddDays(-stage.days),
            endDate = stage.days == 0 ? null : (DateTime?)WorldData.OpenUntil(Now, stage.days).AddDays(-1),
            bonusScoreReq = stage.bonus?.score ?? 0,
            objectives = new[] { world.Objective(stage) },
            requiredItemID = needs.Key is null ? "" : WorldData.Id(needs.Key),
            requiredItemCount = needs.Value,
            stageGuide = stage.advice.Select(world.Item).Select(item => new
            {
                media = WorldData.Picture(item.model),
                caption = new Both($"值得帶上：{item.zh}。{item.about.zh}", $"Worth bringing: {item.en}. {item.about.en}"),
            }).Prepend(new { media = view, caption = stage.guide.Both()! }),
            rankings,
            recentPlayers = best.Where(score => score.Id != player.playerID).Select(score => new        // whoever has a score was there
            {
                _id = score.Id,
                name = score.Name,
                profileImage = score.Picture,
            }),
            firstClearRewardName = "",
            rewardName = "",
            firstClearRewards = player.stages.GetValueOrDefault(name)?.wins > 0 ? [] : WorldData.Rewards(stage.first),
            bonusScoreRewards = WorldData.Rewards(stage.bonus?.rewards),
            stageRewards = WorldData.Rewards(stage.each),
            npc = new
            {
                _id = "npc-" + host.name,
                name = host.name,
                displayName = host.Both(),
                title = host.title.Both(),
                addresses = new { address = host.model },
                dialogue = new { action = "", text = words },
            },
        };
    }

    // ---- after

    static readonly Dictionary<GoalKind, string> Completing = new()
    {
        [GoalKind.KillAllMonster] = "CompleteKillAllMonster",
        [GoalKind.KillTargetMonster] = "CompleteKillTargetMonster",
        [GoalKind.TargetItemGet] = "CompleteGetTargetItem",
        [GoalKind.SceneEventTrigger] = "CompleteSceneEvent",
        [GoalKind.No] = "CompleteSceneEvent",
    };

    /// <summary>What tells that a game in the street is won, by the type of its zone.</summary>
    static bool IsWon(string zone, JsonNode? entry)
        => (zone, entry.Text("type")) switch
        {
            ("bonus", "CompletePlayground") => true,
            ("monster", "MonsterDie") => entry.Int("mPointID") == 0,
            ("prop", "ProgressSceneEvent") => entry.Text("eventKey") == "CompleteOneProp",
            _ => false,
        };

    /// <summary>Nobody has played yet by then: an earlier report can only lose.</summary>
    static readonly TimeSpan QuickestWin = TimeSpan.FromSeconds(3);

    /// <summary>One report for each key: it must be of the scene that was handed out, and can only bring what lay in it.</summary>
    object Report(Ask ask)
    {
        var player = ask.player;
        if (!player.issued.Remove(ask.Text("key"), out var issued))
            throw new Refused("adventure_over", "這次冒險已經報告過了。", "This adventure has been reported already.");
        if (Passwords.OfToken(ask.Text("sceneData")) != issued.scene)
            throw new Refused("wrong_scene", "這份報告不屬於這次冒險。", "This report belongs to another adventure.");
        var log = ask.body.List("actions").ToList();
        var isTooEarly = IsWithin(QuickestWin, issued.at);
        var before = Points(player);
        if (isTooEarly) log.RemoveAll(entry => !entry.Flag("itemLost"));
        else Practise(player, log);
        var scene = JsonNode.Parse(ask.Text("sceneData"))!;
        var found = Apply(player, log, scene);
        if (issued.kind == "zone")
        {
            var isWon = log.Exists(entry => IsWon(scene.Text("type"), entry));
            var paid = isWon ? Give(player, PlaygroundRewards(issued)) : [];
            TakeWhatIsUsedUp(player, log);              // also of that: it lies in the bag while one is still there
            return Result(player, paid, [], found, null, before);
        }
        TakeWhatIsUsedUp(player, log);

        var stage = world.Stage(issued.stage);
        if (!player.stages.TryGetValue(issued.stage, out var memory)) player.stages[issued.stage] = memory = new();
        if (ask.body["sCk"] is JsonObject record && record.Flag("t")) Write(player, memory, record.Text("d"));
        // Who comes out of a story sleeps it off, however it went: the next try must not begin weaker than the last.
        Rest(player);
        var hasWon = stage.standsAlone ? !isTooEarly : log.Exists(entry => entry.Text("type") == Completing[stage.goal.kind]);
        if (!hasWon) return Result(player, [], [], found, stage, before);

        var best = memory.best;
        if (memory.won == default) memory.won = Now;
        var first = memory.wins++ == 0;
        var score = Math.Clamp(ask.Int("score"), 0, MostScore(stage));
        var firstRewards = first ? Give(player, stage.first) : [];
        var each = Give(player, stage.each);
        if (stage.bonus is { } bonus && score >= bonus.score && memory.best < bonus.score) each.AddRange(Give(player, bonus.rewards));
        memory.best = Math.Max(memory.best, score);
        if (ask.body["stepData"] is JsonObject step)
            (memory.step, memory.restsSince, memory.restsUntil) = (step.Int("nextStep"), Now, After(step));
        if (stage.tutorial is { } level) player.tutorialLevel = Math.Max(player.tutorialLevel, level);
        if (ask.body["tutorialLevel"] is not null) Learn(player, ask.body["tutorialData"] as JsonObject);
        if (first && stage.type == StageKind.Boss)
        {
            player.stats["hp"].points++;             // whoever has comforted a big worry can bear more
            Rest(player);
        }
        return Result(player, each, firstRewards, found, stage, before, best);
    }

    void Rest(Player player) { if (player.stats.TryGetValue("hp", out var health)) health.value = MostHealth(player); }

    /// <summary>Who plays well comes near the score that pays a bonus. Nobody has ever come five times as far.</summary>
    static int MostScore(Stage stage) => 5 * (stage.bonus?.score ?? 1000);

    /// <summary>What a stage remembers until the next visit. All of them together have their limit.</summary>
    static void Write(Player player, Player.StageMemory memory, string record)
    {
        var others = player.stages.Values.Where(other => other != memory).Sum(other => other.record?.Length ?? 0);
        if (others + record.Length < MostRecord) memory.record = record;
    }

    static Dictionary<string, int> Points(Player player) => player.stats.ToDictionary(stat => stat.Key, stat => stat.Value.points);

    /// <summary>Who has done a thing often enough in an adventure does it a little better from now on.</summary>
    void Practise(Player player, List<JsonNode> log)
    {
        var used = log.Where(entry => !entry.Text("type").StartsWith("Progress")).Select(entry => entry.Text("itemName"))
            .Where(world.IsItem).Select(world.Item).ToList();
        foreach (var skill in world.Skills.Where(skill => skill.uses is not null))
        {
            if (!player.stats.TryGetValue(skill.name, out var own)) player.stats[skill.name] = own = new();
            if (used.Count(item => item.action == skill.action && own.points < WorldData.MostPoints(item)) >= skill.uses) own.points++;
        }
    }

    /// <summary>A scene in steps rests for a while after each: some minutes, hours, or days and then an hour of the day.</summary>
    DateTime After(JsonObject step)
    {
        var time = Math.Clamp(step.Int("time"), 0, 10_000);
        var kind = step.Text("timeType").ToLowerInvariant();
        if (kind.StartsWith("day")) return CityTime.Date.AddDays(time).AddHours(Math.Clamp(step.Int("dayHour"), 0, 23) - 8);
        return kind.StartsWith("hour") ? Now.AddHours(time) : Now.AddMinutes(time);
    }

    /// <summary>Comes after what was found: that can be eaten on the spot.</summary>
    void TakeWhatIsUsedUp(Player player, List<JsonNode> log)
    {
        foreach (var entry in log)
            if (entry.Flag("itemLost") && entry.Text("itemName") is var lost && world.IsItem(lost) && !world.Item(lost).endless && player.Has(lost) > 0)
                Take(player, lost, 1);
    }

    /// <summary>What was picked up and suffered, as the player has seen it. Nobody carries home more than there was.</summary>
    List<Reward> Apply(Player player, List<JsonNode> log, JsonNode scene)
    {
        var found = new Dictionary<string, int>();
        var most = world.MostFinds(scene);
        foreach (var entry in log)
            switch (entry.Text("type"))
            {
                case "PropEndDrop" or "PropActionResultDrop" or "MonsterDieDrop":
                    var item = entry.Text("pickUpItemName");
                    var left = most.GetValueOrDefault(item) - found.GetValueOrDefault(item);
                    Count(found, item, Math.Clamp(entry.Int("pickUpItemAmount"), 0, left));
                    break;
                case "EndGamePlayerStatus" when player.stats.TryGetValue("hp", out var health):
                    var (remaining, full) = (entry.Int("playerRemainHp"), MostHealth(player));
                    // Who went down has slept it off, for a fair next try.
                    health.value = remaining <= 0 ? full : Math.Clamp(remaining, full / 2, full);
                    break;
            }
        return Give(player, found);
    }

    /// <param name="before">The points of the player's skills, and the best score there, from before this adventure.</param>
    object Result(Player player, List<Reward> each, List<Reward> first, List<Reward> found, Stage? stage, Dictionary<string, int> before,
        int best = 0)
    {
        var gained = each.Concat(first).Concat(found).ToList();
        var names = gained.Select(reward => reward.rewardName).ToHashSet();
        var firstHeld = gained.Where(reward => reward.isNew).Select(reward => reward.rewardName).ToHashSet();
        List<Reward> Marked(List<Reward> rewards) => rewards.ConvertAll(reward => reward with { isNew = firstHeld.Contains(reward.rewardName) });
        var helped = world.Missions.Where(entry => entry.Mission.needs.Keys.Any(names.Contains)).ToList();
        bool HasNew(Book book) => book.entries.Exists(firstHeld.Contains);
        var hasWonAgain = stage is not null && player.stages[stage.name].wins > 1;           // a first win is the player's own
        return new
        {
            rewards = new { stageRewards = Marked(each), firstClearRewards = Marked(first) },       // what was found comes first into the bag
            inGameItems = Marked(found),
            skills = from stat in player.stats let up = stat.Value.points - before.GetValueOrDefault(stat.Key) where up > 0 select new
            {
                skillName = stat.Key,
                skillUp = up,
            },
            stepData = new { },
            related = new
            {
                type = helped.Count > 0 ? "mission" : "",
                campaignNames = helped.Select(entry => entry.Campaign.name).Distinct(),
            },
            missionStatus = helped.Select(entry => Status(player, entry.Mission)),
            relatedCatalogBooks = world.Catalog.books.Where(HasNew).Select(book => book.name),
            retailStageAd = hasWonAgain ? AdOf(player, stage!) : null,
            bonusScoreReq = stage?.bonus?.score ?? 0,
            bestBefore = best,
        };
    }
}
