/*
 * Builds one stream per star anew on each reading, from the star's posts, the lines that players
 * have sent and the star's answers to them. Lines and counts of likes are stored in one Chat per
 * star, which players share; posts come from the world's data, and answers are worked out from the
 * lines. What a player has unlocked or liked stands in that player's done set under the entry's
 * id. Paging, likes and payment all go by these ids, so an id must stay the same from one reading
 * to the next.
 */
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
            // A mark that isn't found counts as -1, so without either the page starts at the
            // newest entry. With marks at 5 and 7 it holds entries 8 to 15.
            var after = new[]
            {
                ask.Query("lastChatID"),
                ask.Query("lastContentID"),
            }.Max(last => all.FindIndex(entry => entry.Id == last));     // two marks in one stream: whichever is further back
            return new { contents = all.Skip(after + 1).Take(PageOfContents).Select(entry => entry.Content) };
        });
        On("POST /fans/sendContent", ask =>
        {
            var star = StarById(ask.Text("fanID")).name;
            // Cleaned before it is measured, so a message of nothing but blanks comes out with
            // length 0 and is refused before anything is paid.
            var text = InOneLine(ask.Text("content"));
            if (text.Length is 0 or > LongestLine) throw new Refused("wrong_text", "訊息要有 1 至 300 個字。", "A message has 1 to 300 letters.");
            Take(ask.player, world.Fans.chatCost);
            var chat = _store.Take<Chat>(star);
            chat.lines.Add(new() { id = NewId(), player = ask.player.playerID, text = text, at = Now });
            if (chat.lines.Count <= MostLines) return null;
            // The 201st line pushes out the oldest. Its answer goes with it, being worked out from
            // the line, so the likes of both ids are dropped too, while lines[0] still is that
            // line.
            foreach (var id in new[] { chat.lines[0].id, Answer + chat.lines[0].id }) chat.likes.Remove(id);
            chat.lines.RemoveAt(0);
            return null;
        });
        On("POST /fans/unlockContent", ask =>
        {
            var (star, number) = PostById(ask.Text("fansContentID"));
            var post = star.posts.ElementAt(number);
            // A second unlocking ends here, so the price is taken and the points are given once.
            // The mark comes before the payment: if Take refuses, it relies on the whole call
            // being undone.
            if (!ask.player.done.Add(ask.Text("fansContentID"))) return null;
            Take(ask.player, post.needs ?? Amounts.None);
            AddPoints(ask.player, star.name, post.gives);
            return null;
        });
        On("POST /fans/likeContent", ask =>
        {
            var star = StarById(ask.Text("fanID"));
            var id = ask.Text("fansContentID");
            var chat = _store.Take<Chat>(star.name);
            // An id that is neither a line here nor the answer to one must be a post of this very
            // star, because the count goes into this star's chat.
            var isLine = chat.lines.Exists(line => line.id == id || Answer + line.id == id);
            if (!isLine && PostById(id).Star != star) throw NoPost;           // one may still look at a post that rests since this morning
            // The same call likes and unlikes: a mark that was there already is taken out again,
            // and the shared count goes down by one.
            var isNew = ask.player.done.Add("like:" + id);
            if (!isNew) ask.player.done.Remove("like:" + id);
            Count(chat.likes, id, isNew ? 1 : -1);
            return null;
        });
    }

    static Refused NoPost => new("no_such_post", "這篇貼文不見了。", "This post is gone.");

    (Star Star, int Number) PostById(string id)
    {
        // "post-mira-3" gives the star mira and the number 3. There must be exactly three pieces,
        // so a star with a hyphen in its name could not have its posts found.
        if (id.Split('-') is not ["post", var name, var text] || !int.TryParse(text, out var number)) throw NoPost;
        var star = StarById(name);
        // "03" and "+3" parse as 3 as well, but would be other keys in the done set, so they are
        // refused.
        var isItsOnlyName = text == $"{number}";          // what was paid is kept under it
        return isItsOnlyName && number >= 0 && number < star.posts.Count ? (star, number) : throw NoPost;
    }

    /// <summary>What a star has posted, newest first: something every morning. A post is known by its place in the file.</summary>
    IEnumerable<(string Id, DateTime At, Post Post)> Posts(Player player, Star star)
    {
        // Putting a post in before others, or moving one, changes ids that players have paid for.
        // New posts belong at the end of the list.
        string IdOf(Post post) => $"post-{star.name}-{star.posts.IndexOf(post)}";
        // The smallest age comes first. A post is dated to midnight by Now, which is eight in the
        // morning in the city.
        return Readable(player, star.posts, post => player.done.Contains(IdOf(post))).OrderBy(entry => entry.Age)
            .Select(entry => (IdOf(entry.Entry), Now.Date.AddDays(-entry.Age), entry.Entry));
    }

    /// <summary>
    /// An answer's id is this and the id of the line it replies to, so nothing about it needs
    /// storing but its likes.
    /// </summary>
    const string Answer = "answer-";
    static readonly TimeSpan WritesFor = TimeSpan.FromMinutes(1);

    /// <summary>The first words that somebody sends on a day are answered by the star, with the writer's name.</summary>
    IEnumerable<(string Id, DateTime At, string Text)> Answers(Star star, string language)
    {
        // Lines stand in the order they were sent, so the one kept for each player and city day is
        // the first.
        var letters = (_store.Find<Chat>(star.name)?.lines ?? []).DistinctBy(line => (line.player, InCity(line.at).Date)).ToList();
        foreach (var (i, letter) in letters.Index())
        {
            var at = letter.at + WritesFor;
            // A line of 12:00 has its answer from 12:01 on. Letters skipped here still count in i,
            // so the others keep their texts: with three answers, letters 0 to 3 get texts 0, 1, 2
            // and 0.
            if (at > Now || _store.Crowd.OwnerOf(letter.player) is not { } writer) continue;
            yield return (Answer + letter.id, at, star.answers[i % star.answers.Count].In(language).Replace("{{name}}", writer.name));
        }
    }

    /// <summary>What the star has said last, in a post or to somebody.</summary>
    string NewestOf(Player player, Star star)
        => Posts(player, star).Select(post => (post.Id, post.At)).Concat(Answers(star, "en").Select(answer => (answer.Id, answer.At)))
            .OrderByDescending(entry => entry.At).Select(entry => entry.Id).FirstOrDefault() ?? "";

    /// <summary>Newest first.</summary>
    List<(string Id, DateTime At, object Content)> Contents(Player player, Star star, string language)
    {
        var name = star.name;
        var chat = _store.Take<Chat>(star.name);
        var posts = Posts(player, star)
            .Select(entry => Entry(entry.Id, entry.At, $"{entry.Post.type}", "", entry.Post.text.In(language), entry.Post));
        var lines = chat.lines.Select(line => Entry(line.id, line.at, "chat", line.player, line.text, null));
        var answers = Answers(star, language).Select(answer => Entry(answer.Id, answer.At, "text", "", answer.Text, null));
        // The sort is stable: at equal times posts stay before lines, and lines before answers.
        return [.. posts.Concat(lines).Concat(answers).OrderByDescending(entry => entry.At)];

        (string Id, DateTime At, object Content) Entry(string id, DateTime at, string type, string writer, string text, Post? post)
        {
            // The client is shown the first thing a post needs, while unlocking takes all of
            // needs. A post that needs nothing is never locked.
            var needs = WorldData.Rewards(post?.needs).FirstOrDefault();
            var isLocked = needs is not null && !player.done.Contains(id);
            return (id, at, new
            {
                _id = id,
                type,
                fanID = "fan-" + name,
                createdAt = at,
                playerID = writer,
                content = type == "chat" ? text : "",
                valid = true,
                allCheck = false,
                title = type == "chat" ? "" : text,
                locked = isLocked,
                unlockPoints = post?.gives ?? 0,
                likes = chat.likes.GetValueOrDefault(id),
                media = Media(name, post),
                reqCount = needs?.count ?? 0,
                reqItemID = needs?.rewardID ?? "",
                liked = player.done.Contains("like:" + id),
            });
        }
    }

    /// <summary>A picture that costs something comes wrapped: the first is seen before it is paid, the second after.</summary>
    static IEnumerable<string> Media(string star, Post? post)
    {
        if (post is null) yield break;
        // A paid image with a picture gives two entries, the box and then the picture, so the
        // order of these yields matters.
        if (post.needs is not null && post.type == PostKind.image) yield return "model:gift_box";
        if (post.picture is { Length: > 0 } picture) yield return "model:" + picture;
        if (post.sound is { Length: > 0 } sound) yield return "sound:" + sound;
        if (post.type == PostKind.video) yield return "videos/" + star;
    }
}
