using System.Text.Json.Nodes;

namespace Streetlore.Server;

// The paper, the board in the street, and gifts that came by post.
partial class Calls
{
    void News()
    {
        On("GET /qimapi/latestNews", ask => new
        {
            latestNews = Readable(ask.player, world["news"].List("news")).OrderBy(news => news.Age).Select(news => Article(news.Entry, news.Age)),
        });
        On("POST /qimapi/clickNews", ask =>
        {
            var name = ask.Text("newsRewardName");
            var reward = world["news"].List("news").Select(news => news["reward"]).FirstOrDefault(reward => reward.Text("name") == name);
            if (reward is null) throw new Refused("no_such_reward", "這裡沒有禮物了。", "There is no gift here any more.");
            if (!ask.player.done.Add("news:" + name))
                throw new Refused("news_read", "這份禮物你已經領過了，看看別的新聞吧。", "You have had this one. Have a look at the other news.");
            return new { rewards = Give(ask.player, WorldData.Amounts(reward["rewards"])) };
        });
        On("GET /game/campaignIcons", _ => new { campaigns = world["campaigns"].List("pages").Select(Page) });
        On("POST /points/doCampaignPoint", ask =>
        {
            var visits = Today(ask.player, "visits");
            var isNew = visits.total < world.PerDay("visits") && ask.player.done.Add("visit:" + Short(ask.Text("pointID")));
            if (isNew) visits.total++;
            return new { campaign = Page(PageAt(ask.Text("pointID"))), reward = isNew ? Give(ask.player, WorldData.Amounts(world.Rules["streetReward"]))[0] : null };
        });
        On("GET /points/buildings", ask =>
        {
            var near = Houses(Home.Latitude, Home.Longitude);
            CityPlace PlaceOf(JsonNode known)
                => near.Find(house => house.Known == known)?.Place ?? new("", known.Text("zh"), known.Text("en"), known.Text("kind"), 0, 0, 0);
            return new
            {
                buildings = world["buildings"].List("buildings").Where(known => known["keeper"] is not null).OrderBy(known => known.Int("daysAgo"))
                    .Select(known => HouseNews(PlaceOf(known), known, ask.language)),
            };
        });
        On("GET /players/gifts", ask =>
        {
            foreach (var (star, club) in ask.player.fans) BeginWeek(ask.player, star, club);
            return new
            {
                gifts = ask.player.gifts.Where(IsHere).SelectMany(gift => gift.rewards.Select(reward => new
                {
                    _id = $"{gift.id}/{reward.Key}", claimed = false, ask.player.playerID, giftID = gift.name, endDate = gift.until,
                    description = new Both(gift.zh, gift.en), reward = WorldData.Reward(reward.Key, reward.Value),
                })),
            };
        });
        On("POST /players/claimGifts", ask =>
        {
            var rewards = new Dictionary<string, int>();
            foreach (var id in ask.body.Texts("playerGiftIDs"))
                if (id.Split('/', 2) is [var gift, var name] && ask.player.gifts.Find(own => own.id == gift && IsHere(own)) is { } known && known.rewards.Remove(name, out var count)) Count(rewards, name, count);
            ask.player.gifts.RemoveAll(gift => gift.rewards.Count == 0 || gift.until <= Now);
            return new { gifts = Give(ask.player, rewards) };
        });
        On("GET /players/catalog", ask => new
        {
            catalog = ask.player.everHeld.Where(entry => world.IsItem(entry.Key)).Select(entry => new { _id = $"{ask.player.id}-{entry.Key}", itemID = WorldData.Id(entry.Key), ask.player.playerID, count = entry.Value }),
        });
    }

    /// <summary>The postman has brought it, and it still keeps.</summary>
    bool IsHere(Player.Gift gift) => gift.from <= Now && gift.until > Now;

    /// <summary>Every building with a board has its own page on it.</summary>
    JsonNode PageAt(string point)
    {
        var pages = world["campaigns"].List("pages").ToList();
        return pages[(int)(point.Sum(letter => (long)letter) % pages.Count)];
    }

    /// <summary>In the evening, for the next day.</summary>
    static readonly TimeSpan PrintedAt = new(18, 30, 0);

    object Article(JsonNode news, int age) => new
    {
        createdAt = Now.Date.AddDays(-1 - age) + PrintedAt, subject = news.Both(), link = "",
        coverImage = WorldData.Picture(news), fanCategory = news.Text("fans"), publicCheck = true,
        content = news.List("blocks").Select((block, i) => new { type = block["model"] is null ? "text" : "image", index = i, image = WorldData.Picture(block), zh = block.Text("zh", WorldData.Picture(block)), en = block.Text("en", WorldData.Picture(block)), fontSize = 15, color = "", bold = false }),
        buttonData = news["button"] is JsonNode button ? [Button(button)] : Array.Empty<object>(),
    };

    static object Button(JsonNode button) => new
    {
        redirect = button.Text("open"), data = button.Text("data"), buttonText = button.Both(), data2 = button.Text("record"), data3 = button["form"].Both(), data4 = button["thanks"].Both(),
    };

    /// <summary>A campaign's own pages, in the older form and in the newer one with blocks.</summary>
    object Page(JsonNode page) => new
    {
        _id = "page-" + page.Text("name"), name = page.Text("name"), displayName = page.Both(), icon = WorldData.Picture(page), createdAt = Now.Date, address = "", link = "", type = "", minTutorialLevel = 0, maxTutorialLevel = 999_999,
        layoutData = new { x = (int?)page["at"]?[0] ?? 0, y = (int?)page["at"]?[1] ?? 0, hidden = page["at"] is null, disableCloseButton = false },
        data = page.List("pages").Concat(page.List("blocks")).Where(block => block.Text("type") is "text" or "image").Select((block, i) => new
        {
            type = block.Text("type"), index = i, image = WorldData.Picture(block), text = block.Both(), redirect = "", data = "", address = "", flex = 1, lang = "", blockUI = false, close = false,
            row = block.List("buttons").Select((button, n) => new
            {
                type = "text", index = n, image = "", text = button.Both(), redirect = button.Text("open"), data = button.Text("data"), address = "", flex = button.Int("width", 1), lang = "", blockUI = false, close = false,
            }),
        }),
        data2 = page.List("blocks").Select(block => new
        {
            type = block.Text("type"), image = WorldData.Picture(block), text = block.Both(), textStyle = new { color = "", fontSize = 15, bold = block.Flag("bold") }, padding = block.Int("height"), catalogName = block.Text("book"), code = block.Text("code"),
            fromDate = block.List("from").Select(text => text.Both()), toDate = block.List("to").Select(text => text.Both()),
            images = block.List("images").Select(image => new { imageUrl = WorldData.Picture(image), width = image.Int("width"), height = image.Int("height"), code = image.Text("code") }),
        }),
    };
}
