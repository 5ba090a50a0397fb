namespace Streetlore.Server;

// The paper, the board in the street, and gifts that came by post.
partial class Calls
{
    void News()
    {
        On("GET /qimapi/latestNews", ask => new
        {
            latestNews = Readable(ask.player, world.News.news).OrderBy(news => news.Age).Select(news => Article(news.Entry, news.Age)),
        });
        On("POST /qimapi/clickNews", ask =>
        {
            var name = ask.Text("newsRewardName");
            var reward = world.News.news.Select(news => news.reward).FirstOrDefault(reward => reward?.name == name);
            if (reward is null) throw new Refused("no_such_reward", "這裡沒有禮物了。", "There is no gift here any more.");
            if (!ask.player.done.Add("news:" + name))
                throw new Refused("news_read", "這份禮物你已經領過了，看看別的新聞吧。", "You have had this one. Have a look at the other news.");
            return new { rewards = Give(ask.player, reward.rewards) };
        });
        On("GET /game/campaignIcons", _ => new { campaigns = world.Campaigns.pages.Select(Page) });
        On("POST /points/doCampaignPoint", ask =>
        {
            var visits = Today(ask.player, "visits");
            var isNew = visits.total < world.PerDay("visits") && ask.player.done.Add("visit:" + Short(ask.Text("pointID")));
            if (isNew) visits.total++;
            return new
            {
                campaign = Page(PageAt(ask.Text("pointID"))),
                reward = isNew ? Give(ask.player, world.Rules.streetReward)[0] : null,
            };
        });
        On("GET /points/buildings", ask =>
        {
            var near = Houses(Home.Latitude, Home.Longitude);
            CityPlace PlaceOf(Building known)
                => near.Find(house => house.Known == known)?.Place ?? new("", known.zh, known.en, $"{known.kind}", 0, 0, 0);
            return new
            {
                buildings = world.Buildings.buildings.Where(known => known.keeper != "").OrderBy(known => known.daysAgo)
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
                    _id = $"{gift.id}/{reward.Key}",
                    claimed = false,
                    ask.player.playerID,
                    giftID = gift.name,
                    endDate = gift.until,
                    description = new Both(gift.zh, gift.en),
                    reward = WorldData.Reward(reward.Key, reward.Value),
                })),
            };
        });
        On("POST /players/claimGifts", ask =>
        {
            var rewards = new Dictionary<string, int>();
            foreach (var id in ask.body.Texts("playerGiftIDs"))
                if (id.Split('/', 2) is [var gift, var name] && ask.player.gifts.Find(own => own.id == gift && IsHere(own)) is { } known
                    && known.rewards.Remove(name, out var count))
                    Count(rewards, name, count);
            ask.player.gifts.RemoveAll(gift => gift.rewards.Count == 0 || gift.until <= Now);
            return new { gifts = Give(ask.player, rewards) };
        });
        On("GET /players/catalog", ask => new
        {
            catalog = ask.player.everHeld.Where(entry => world.IsItem(entry.Key)).Select(entry => new
            {
                _id = $"{ask.player.id}-{entry.Key}",
                itemID = WorldData.Id(entry.Key),
                ask.player.playerID,
                count = entry.Value,
            }),
        });
    }

    /// <summary>The postman has brought it, and it still keeps.</summary>
    bool IsHere(Player.Gift gift) => gift.from <= Now && gift.until > Now;

    /// <summary>Every building with a board has its own page on it.</summary>
    CampaignPage PageAt(string point)
    {
        var pages = world.Campaigns.pages.ToList();
        return pages[(int)(point.Sum(letter => (long)letter) % pages.Count)];
    }

    /// <summary>In the evening, for the next day.</summary>
    static readonly TimeSpan PrintedAt = new(18, 30, 0);

    object Article(Article news, int age) => new
    {
        createdAt = Now.Date.AddDays(-1 - age) + PrintedAt,
        subject = news.Both(),
        link = "",
        coverImage = WorldData.Picture(news.model),
        fanCategory = news.fans,
        publicCheck = true,
        content = news.blocks.Select((block, i) => new
        {
            type = block.model == "" ? "text" : "image",
            index = i,
            image = WorldData.Picture(block.model),
            zh = block.zh == "" ? WorldData.Picture(block.model) : block.zh,
            en = block.en == "" ? WorldData.Picture(block.model) : block.en,
            fontSize = 15,
            color = "",
            bold = false,
        }),
        buttonData = news.button is Opener button ? [Button(button)] : Array.Empty<object>(),
    };

    static object Button(Opener button) => new
    {
        redirect = button.open,
        data = button.data,
        buttonText = button.Both(),
        data2 = (button as ShopButton)?.record ?? "",
        data3 = (button as ShopButton)?.form.Both() ?? new("", ""),
        data4 = (button as ShopButton)?.thanks.Both() ?? new("", ""),
    };

    /// <summary>A campaign's own pages, in the older form and in the newer one with blocks.</summary>
    object Page(CampaignPage page) => new
    {
        _id = "page-" + page.name,
        name = page.name,
        displayName = page.Both(),
        icon = WorldData.Picture(page.model),
        createdAt = Now.Date,
        address = "",
        link = "",
        type = "",
        minTutorialLevel = 0,
        maxTutorialLevel = 999_999,
        layoutData = new { x = page.at?[0] ?? 0, y = page.at?[1] ?? 0, hidden = page.at is null, disableCloseButton = false },
        data = page.pages.Concat(page.blocks).Where(block => block.type is BlockKind.text or BlockKind.image).Select((block, i) => new
        {
            type = block.type,
            index = i,
            image = WorldData.Picture(block.model),
            text = block.Both(),
            redirect = "",
            data = "",
            address = "",
            flex = 1,
            lang = "",
            blockUI = false,
            close = false,
            row = block.buttons.Select((button, n) => new
            {
                type = "text",
                index = n,
                image = "",
                text = button.Both(),
                redirect = button.open,
                data = button.data,
                address = "",
                flex = button.width,
                lang = "",
                blockUI = false,
                close = false,
            }),
        }),
        data2 = page.blocks.Select(block => new
        {
            type = block.type,
            image = WorldData.Picture(block.model),
            text = block.Both(),
            textStyle = new { color = "", fontSize = 15, bold = block.bold },
            padding = block.height,
            catalogName = block.book,
            code = block.code,
            fromDate = block.from.Select(text => text.Both()),
            toDate = block.to.Select(text => text.Both()),
            images = block.images.Select(image => new
            {
                imageUrl = WorldData.Picture(image.model),
                width = image.width,
                height = image.height,
                code = image.code,
            }),
        }),
    };
}
