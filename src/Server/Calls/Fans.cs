using System.Globalization;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// The stars and those who love them.
partial class Calls
{
    const int ChatLines = 200, ChatPage = 8, QuizHours = 24;

    JsonNode FanNamed(string id) => world.Find("fans", "fans", Named(id, "fan-")) ?? throw new Refused("no_such_fan", "找不到這位明星。", "There is no such star.");

    Player.FanClub Club(Player player, string fan)
    {
        if (player.fans.TryGetValue(fan, out var club)) return club;
        var avatar = "avatar-" + world.Find("fans", "fans", fan).List("avatars").First(avatar => avatar.Flag("default")).Text("name");
        player.avatars.Add(avatar);
        player.fanOrder.Add(fan);
        return player.fans[fan] = new() { avatar = avatar, since = Now, changed = Now };
    }

    void Fans()
    {
        On("GET /fans/playerFans", ask => new JsonObject { ["fans"] = ask.player.fanOrder.Where(ask.player.fans.ContainsKey).Select((fan, i) => Followed(ask.player, fan, i)).ToArray() });
        On("POST /fans/startFans", ask =>
        {
            foreach (var id in ask.body.Texts("fanIDs")) Club(ask.player, FanNamed(id).Text("name"));
            return null;
        });
        On("PUT /fans/setFans", ask =>
        {
            var names = ask.body.Texts("fanIDs").Select(id => FanNamed(id).Text("name")).ToList();
            if (ask.Text("type") == "") ask.player.fanOrder = [.. names.Concat(ask.player.fanOrder).Distinct()];
            else
                foreach (var name in names)
                {
                    Club(ask.player, name);
                    var mark = $"{ask.Text("type")}:{name}";
                    ask.player.followed.Remove(mark);
                    if (ask.body.Flag("setVal")) ask.player.followed.Add(mark);
                }
            return null;
        });
        On("GET /avatars/playerAvatars", ask => new JsonObject
        {
            ["avatars"] = OwnAvatars(ask.player).Select(avatar => (JsonNode)new JsonObject { ["_id"] = $"{ask.player.id}-{avatar}", ["playerID"] = ask.player.playerID, ["avatarID"] = avatar, ["featured"] = ask.player.fans.Values.Any(club => club.avatar == avatar) }).ToArray(),
        });
        On("POST /avatars/edit", ask =>
        {
            var fan = FanNamed(ask.Text("fanID"));      // also a figure that is only a shadow yet
            if (!fan.List("avatars").Any(avatar => "avatar-" + avatar.Text("name") == ask.Text("avatarID"))) throw new Refused("no_such_avatar", "找不到這個公仔。", "There is no such figure.");
            Club(ask.player, fan.Text("name")).avatar = ask.Text("avatarID");
            return null;
        });
        On("POST /fans/addPoints", ask =>
        {
            var uses = Daily(ask.player, "dailyFansPoints");
            var points = Math.Clamp(ask.Int("points"), 0, DailyLimits["dailyFansPoints"] - uses.total);
            if (points == 0) throw new Refused("limit_reached", "今天的心意已經滿了。", "That's all your love for today.");
            uses.total += points;
            Club(ask.player, FanNamed(ask.Text("fanID")).Text("name")).points += points;
            return null;
        });
        On("POST /fans/claimPointsRewards", ask =>
        {
            var (fan, rewards) = (FanNamed(ask.Text("fanID")), new Dictionary<string, int>());
            var club = Club(ask.player, fan.Text("name"));
            foreach (var (i, stage) in fan.List("pointsRewards").Index())
                if (i + 1 > club.stage && stage.Int("points") <= club.points)
                {
                    club.stage = i + 1;
                    foreach (var (name, count) in WorldData.Amounts(stage["rewards"])) rewards[name] = rewards.GetValueOrDefault(name) + count;
                }
            return new JsonObject { ["rewards"] = Give(ask.player, rewards) };
        });
        On("PUT /fans/equipSettings", ask =>
        {
            var values = (ask.body["playerSettingVals"] as JsonArray ?? []).Select(value => value!.GetValue<bool>()).ToList();
            foreach (var (i, id) in ask.body.Texts("playerSettingIDs").Index())
                foreach (var club in ask.player.fans.Values)
                    if (club.settings.Contains(Named(id, "own-")))
                    {
                        if (i < values.Count && values[i]) club.equipped.Add(Named(id, "own-"));
                        else club.equipped.Remove(Named(id, "own-"));
                    }
            return null;
        });
        Talk();
        Quizzes();
        On("GET /fans/playerRanking", ask =>
        {
            var (fan, isWeekly) = (FanNamed(ask.Query("fanID")).Text("name"), ask.Query("type") == "week");
            var all = world["fans"].List("rankings").Select(entry => (Id: "", Name: entry.Text(ask.Language), Points: isWeekly ? entry.Int("points") % 97 : entry.Int("points"), Picture: Face(entry))).Concat(_store.All<Player>().Where(player => player.fans.ContainsKey(fan)).Select(player => (Id: player.playerID, Name: player.name, Points: player.fans[fan].points, Picture: player.picture == "" ? "icons/user" : player.picture)))
                .OrderByDescending(entry => entry.Points).ToList();
            return new JsonObject
            {
                ["playerRank"] = all.FindIndex(entry => entry.Id == ask.player.playerID) + 1,
                ["ranking"] = all.Index().Skip(int.TryParse(ask.Query("lastRank"), out var last) ? Math.Max(0, last) : 0).Take(50)
                    .Select(entry => (JsonNode)new JsonObject { ["_id"] = $"{entry.Index}", ["fanID"] = "fan-" + fan, ["playerID"] = entry.Item.Id, ["rank"] = entry.Index + 1, ["index"] = entry.Index + 1, ["points"] = entry.Item.Points, ["name"] = entry.Item.Name, ["profileImage"] = entry.Item.Picture }).ToArray(),
            };
        });
    }

    /// <summary>Neighbours show what they are fond of.</summary>
    static string Face(JsonNode neighbour) => "model:" + FondOf[neighbour.Int("points") % FondOf.Length];
    static readonly string[] FondOf = ["milk_tea", "egg_tart", "goldfish", "lotus_bun", "red_lantern", "bouncy_ball", "tram_token"];

    IEnumerable<string> OwnAvatars(Player player) => player.avatars.Concat(from fan in world["fans"].List("fans") from avatar in fan.List("avatars") where avatar["item"] is not null && player.Has(avatar.Text("item")) > 0 select "avatar-" + avatar.Text("name")).Distinct();

    JsonNode Followed(Player player, string name, int order)
    {
        var (club, last) = (player.fans[name], Everyone.chats.GetValueOrDefault(name)?.LastOrDefault());
        return new JsonObject
        {
            ["_id"] = $"{player.id}-{name}", ["bookmarked"] = player.followed.Contains("bookmarked:" + name), ["favorited"] = player.followed.Contains("favorited:" + name), ["playerID"] = player.playerID, ["fanID"] = "fan-" + name, ["points"] = club.points, ["sequence"] = order, ["rank"] = 0,
            ["createdAt"] = club.since.Mark(), ["updatedAt"] = club.changed.Mark(), ["avatarID"] = club.avatar, ["level"] = club.stage, ["levelName"] = "", ["lastPointsRewardStage"] = club.stage, ["lastChatID"] = last?.id ?? "", ["lastContentID"] = $"post-{name}-{FanNamed("fan-" + name).List("posts").Count() - 1}",
            ["fansSettings"] = club.settings.Select(setting => (JsonNode)new JsonObject { ["_id"] = "own-" + setting, ["equipped"] = club.equipped.Contains(setting), ["fansSettingID"] = "setting-" + setting }).ToArray(),
        };
    }

    // ---- the chat room

    void Talk()
    {
        On("GET /fans/playerContents", ask =>
        {
            var fan = FanNamed(ask.Query("fanID"));
            var posts = fan.List("posts").Select((post, i) => Post(ask, fan, post, i));
            var lines = (Everyone.chats.GetValueOrDefault(fan.Text("name")) ?? []).Select(line => (JsonNode)Content(line.id, "chat", fan, line.player, line.text, line.at));
            var all = posts.Concat(lines).OrderByDescending(entry => DateTime.Parse(entry.Text("createdAt"), CultureInfo.InvariantCulture)).ToList();
            int Behind(string mark) => all.FindIndex(entry => entry.Text("_id") == ask.Query(mark)) + 1;
            return new JsonObject { ["contents"] = all.Skip(Math.Max(Behind("lastChatID"), Behind("lastContentID"))).Take(ChatPage).ToArray() };
        });
        On("POST /fans/sendContent", ask =>
        {
            var (fan, text) = (FanNamed(ask.Text("fanID")).Text("name"), ask.Text("content").Trim());
            if (text.Length is 0 or > 300) throw new Refused("wrong_text", "訊息要有 1 至 300 個字。", "A message has 1 to 300 letters.");
            Take(ask.player, WorldData.Amounts(world["fans"]["chatCost"]));
            if (!Everyone.chats.TryGetValue(fan, out var lines)) Everyone.chats[fan] = lines = [];
            lines.Add(new() { id = NewId(), player = ask.player.playerID, name = ask.player.name, text = text, at = Now });
            if (lines.Count > ChatLines) lines.RemoveAt(0);
            return null;
        });
        On("POST /fans/unlockContent", ask =>
        {
            if (!ask.player.done.Contains(ask.Text("fansContentID")))
            {
                if (ask.Text("fansContentID").Split('-') is not ["post", var fan, var number] || FanNamed(fan).List("posts").ElementAtOrDefault(int.Parse(number)) is not { } post) throw new Refused("no_such_post", "這篇貼文不見了。", "This post is gone.");
                Take(ask.player, WorldData.Amounts(post["needs"]));
                Club(ask.player, fan).points += post.Int("gives");
                ask.player.done.Add(ask.Text("fansContentID"));
            }
            return null;
        });
        On("POST /fans/likeContent", ask =>
        {
            var like = "like:" + ask.Text("fansContentID");
            var step = ask.player.done.Add(like) ? 1 : -1;
            if (step < 0) ask.player.done.Remove(like);
            Everyone.counts[like] = Everyone.counts.GetValueOrDefault(like) + step;
            return null;
        });
    }

    JsonObject Content(string id, string type, JsonNode fan, string player, string text, DateTime at) => new()
    {
        ["_id"] = id, ["type"] = type, ["fanID"] = "fan-" + fan.Text("name"), ["createdAt"] = at.Mark(), ["playerID"] = player, ["content"] = text, ["valid"] = true, ["allCheck"] = false, ["media"] = new JsonArray(), ["reqCount"] = 0, ["reqItemID"] = "", ["title"] = "", ["locked"] = false, ["unlockPoints"] = 0,
        ["likes"] = Everyone.counts.GetValueOrDefault("like:" + id), ["liked"] = false,
    };

    JsonNode Post(Ask ask, JsonNode fan, JsonNode post, int number)
    {
        var player = ask.player;
        var (id, needs) = ($"post-{fan.Text("name")}-{number}", WorldData.Amounts(post["needs"]).FirstOrDefault());
        var content = Content(id, post.Text("type"), fan, "", post["text"].Text(ask.Language), Now.Date.AddDays(number - fan.List("posts").Count()));
        (content["title"], content["content"]) = (post["text"].Text(ask.Language), "");
        content["liked"] = player.done.Contains("like:" + id);
        content["media"] = post.Text("picture", post.Text("sound")) is { Length: > 0 } media ? new JsonArray((post["sound"] is null ? "model:" : "sound:") + media) : new JsonArray();
        if (post.Text("type") == "video") content["media"]!.AsArray().Add($"videos/{fan.Text("name")}");
        (content["reqItemID"], content["reqCount"]) = (needs.Key is null ? "" : WorldData.Id(needs.Key), needs.Value);
        (content["locked"], content["unlockPoints"]) = (needs.Key is not null && !player.done.Contains(id), post.Int("gives"));
        return content;
    }

    // ---- a question a day

    void Quizzes()
    {
        int Today() => (int)(Now.AddHours(8).Date - DateTime.UnixEpoch).TotalDays;
        JsonNode? Quiz(Ask ask, JsonNode fan, int day)
        {
            var player = ask.player;
            var (quizzes, id) = (fan.List("quizzes").ToList(), $"{fan.Text("name")}/{day}");
            var (quiz, answer) = (quizzes[day % quizzes.Count], player.fans.GetValueOrDefault(fan.Text("name"))?.quizzes.GetValueOrDefault(id) ?? "");
            var answered = answer is "" ? 0 : int.Parse(answer.TrimEnd('!'));
            return new JsonObject
            {
                ["_id"] = id, ["valid"] = true, ["answered"] = answered > 0 ? 1 : 0, ["correct"] = answered == quiz.Int("correct") ? 1 : 0, ["redeemed"] = answer.EndsWith('!'), ["answerReady"] = day < Today(), ["processed"] = day < Today(), ["choices"] = quiz.List("answers").Count(), ["type"] = "quiz", ["fanID"] = "fan-" + fan.Text("name"),
                ["question"] = quiz["question"].Text(ask.Language), ["status"] = 1, ["answerID"] = answered, ["endDate"] = DateTime.UnixEpoch.AddDays(day + 1).AddHours(-8).Mark(), ["rewards"] = world.Rewards(new() { ["gift_box"] = 1 }),
                ["answers"] = new JsonObject(quiz.List("answers").Select((text, i) => KeyValuePair.Create($"{i + 1}", (JsonNode?)text.Text(ask.Language))).Append(new("correctID", day < Today() ? quiz.Int("correct") : 0))),
            };
        }
        On("GET /fans/playerQuizzes", ask =>
        {
            var fan = FanNamed(ask.Query("fanID"));
            var open = ask.player.fans.GetValueOrDefault(fan.Text("name"))?.quizzes.LastOrDefault(entry => entry.Key != $"{fan.Text("name")}/{Today()}" && !entry.Value.EndsWith('!')).Key;
            return new JsonObject { ["currentQuiz"] = Quiz(ask, fan, Today()), ["unredeemedQuiz"] = open is null ? null : Quiz(ask, fan, int.Parse(open.Split('/')[1])) };
        });
        On("POST /fans/answerQuiz", ask =>
        {
            var fan = FanNamed(ask.Text("fanID"));
            if (ask.Text("quizID") != $"{fan.Text("name")}/{Today()}" || ask.Int("answerID") is < 1 or > 4 || !Club(ask.player, fan.Text("name")).quizzes.TryAdd(ask.Text("quizID"), $"{ask.Int("answerID")}")) throw new Refused("quiz_over", "今天已經答過了。", "You have answered today's question.");
            return null;
        });
        On("POST /fans/redeemQuiz", ask =>
        {
            var fan = FanNamed(ask.Text("fanID"));
            var club = Club(ask.player, fan.Text("name"));
            if (!club.quizzes.TryGetValue(ask.Text("quizID"), out var answer) || answer.EndsWith('!') || int.Parse(ask.Text("quizID").Split('/')[1]) is var day && day >= Today()) throw new Refused("quiz_open", "答案明天才公布。", "The answer comes tomorrow.");
            club.quizzes[ask.Text("quizID")] = answer + "!";
            var quizzes = fan.List("quizzes").ToList();
            return new JsonObject { ["rewards"] = quizzes[day % quizzes.Count].Int("correct") == int.Parse(answer) ? Give(ask.player, new() { ["gift_box"] = 1, ["fans:" + fan.Text("name")] = 10 }) : [] };
        });
    }
}
