using System.Text.Json.Nodes;

namespace Streetlore.Server;

// A star's room: what the star posts, and what fans say.
partial class Calls
{
    const int MostLines = 200, LongestLine = 300, PageOfContents = 8;

    void Chats()
    {
        On("GET /fans/playerContents", ask =>
        {
            var star = StarById(ask.Query("fanID"));
            var all = Contents(ask.player, star, ask.language);
            var after = new[] { ask.Query("lastChatID"), ask.Query("lastContentID") }.Max(last => all.FindIndex(entry => entry.Id == last));     // two marks in one stream: whichever is further back
            return new { contents = all.Skip(after + 1).Take(PageOfContents).Select(entry => entry.Content) };
        });
        On("POST /fans/sendContent", ask =>
        {
            var (star, text) = (StarById(ask.Text("fanID")).Text("name"), InOneLine(ask.Text("content")));
            if (text.Length is 0 or > LongestLine) throw new Refused("wrong_text", "訊息要有 1 至 300 個字。", "A message has 1 to 300 letters.");
            Take(ask.player, WorldData.Amounts(world["fans"]["chatCost"]));
            var chat = _store.Take<Chat>(star);
            chat.lines.Add(new() { id = NewId(), player = ask.player.playerID, text = text, at = Now });
            if (chat.lines.Count > MostLines) chat.lines.RemoveAt(0);
            return null;
        });
        On("POST /fans/unlockContent", ask =>
        {
            var (star, number) = PostById(ask.Text("fansContentID"));
            var post = star.List("posts").ElementAt(number);
            if (!ask.player.done.Add(ask.Text("fansContentID"))) return null;
            Take(ask.player, WorldData.Amounts(post["needs"]));
            AddPoints(ask.player, star.Text("name"), post.Int("gives"));
            return null;
        });
        On("POST /fans/likeContent", ask =>
        {
            var (star, id) = (StarById(ask.Text("fanID")), ask.Text("fansContentID"));
            var chat = _store.Take<Chat>(star.Text("name"));
            var isLine = chat.lines.Exists(line => line.id == id || Answer + line.id == id);
            if (!isLine && PostById(id).Star != star) throw NoPost;           // one may still look at a post that rests since this morning
            var isNew = ask.player.done.Add("like:" + id);
            if (!isNew) ask.player.done.Remove("like:" + id);
            Count(chat.likes, id, isNew ? 1 : -1);
            return null;
        });
    }

    static Refused NoPost => new("no_such_post", "這篇貼文不見了。", "This post is gone.");

    (JsonNode Star, int Number) PostById(string id)
    {
        if (id.Split('-') is not ["post", var name, var text] || !int.TryParse(text, out var number)) throw NoPost;
        var (star, isItsOnlyName) = (StarById(name), text == $"{number}");          // what was paid is kept under it
        return isItsOnlyName && number >= 0 && number < star.List("posts").Count() ? (star, number) : throw NoPost;
    }

    /// <summary>What a star has posted, newest first: something every morning. A post is known by its place in the file.</summary>
    IEnumerable<(string Id, DateTime At, JsonNode Post)> Posts(Player player, JsonNode star)
    {
        var posts = star.List("posts").ToList();
        string IdOf(JsonNode post) => $"post-{star.Text("name")}-{posts.IndexOf(post)}";
        return Readable(player, posts, post => player.done.Contains(IdOf(post))).OrderBy(entry => entry.Age)
            .Select(entry => (IdOf(entry.Entry), Now.Date.AddDays(-entry.Age), entry.Entry));
    }

    const string Answer = "answer-";
    static readonly TimeSpan WritesFor = TimeSpan.FromMinutes(1);

    /// <summary>The first words that somebody sends on a day are answered by the star, with the writer's name.</summary>
    IEnumerable<(string Id, DateTime At, string Text)> Answers(JsonNode star, string language)
    {
        var texts = star.List("answers").ToList();
        var letters = (_store.Find<Chat>(star.Text("name"))?.lines ?? []).DistinctBy(line => (line.player, InCity(line.at).Date)).ToList();
        foreach (var (i, letter) in letters.Index())
            if (letter.at + WritesFor <= Now && _store.All<Player>().FirstOrDefault(player => player.playerID == letter.player) is { } writer)
                yield return (Answer + letter.id, letter.at + WritesFor, texts[i % texts.Count].Text(language).Replace("{{name}}", writer.name));
    }

    /// <summary>What the star has said last, in a post or to somebody.</summary>
    string NewestOf(Player player, JsonNode star)
        => Posts(player, star).Select(post => (post.Id, post.At)).Concat(Answers(star, "en").Select(answer => (answer.Id, answer.At)))
            .OrderByDescending(entry => entry.At).Select(entry => entry.Id).FirstOrDefault() ?? "";

    /// <summary>Newest first.</summary>
    List<(string Id, DateTime At, object Content)> Contents(Player player, JsonNode star, string language)
    {
        var (name, chat) = (star.Text("name"), _store.Take<Chat>(star.Text("name")));
        var posts = Posts(player, star)
            .Select(entry => Entry(entry.Id, entry.At, entry.Post.Text("type"), "", entry.Post["text"].Text(language), entry.Post));
        var lines = chat.lines.Select(line => Entry(line.id, line.at, "chat", line.player, line.text, null));
        var answers = Answers(star, language).Select(answer => Entry(answer.Id, answer.At, "text", "", answer.Text, null));
        return [.. posts.Concat(lines).Concat(answers).OrderByDescending(entry => entry.At)];

        (string Id, DateTime At, object Content) Entry(string id, DateTime at, string type, string writer, string text, JsonNode? post)
        {
            var needs = WorldData.Rewards(post?["needs"]).FirstOrDefault();
            var isLocked = needs is not null && !player.done.Contains(id);
            return (id, at, new
            {
                _id = id, type, fanID = "fan-" + name, createdAt = at, playerID = writer, content = type == "chat" ? text : "", valid = true, allCheck = false, title = type == "chat" ? "" : text, locked = isLocked, unlockPoints = post.Int("gives"), likes = chat.likes.GetValueOrDefault(id),
                media = Media(name, post), reqCount = needs?.count ?? 0, reqItemID = needs?.rewardID ?? "", liked = player.done.Contains("like:" + id),
            });
        }
    }

    /// <summary>A picture that costs something comes wrapped: the first is seen before it is paid, the second after.</summary>
    static IEnumerable<string> Media(string star, JsonNode? post)
    {
        if (post?["needs"] is not null && post.Text("type") == "image") yield return "model:gift_box";
        if (post.Text("picture") is { Length: > 0 } picture) yield return "model:" + picture;
        if (post.Text("sound") is { Length: > 0 } sound) yield return "sound:" + sound;
        if (post.Text("type") == "video") yield return "videos/" + star;
    }
}
