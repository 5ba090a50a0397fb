/*
 * Serves the newspaper, the boards and buildings of the street, gifts waiting for a player, and
 * the catalogue of things once held. News() registers the routes; Readable picks the articles and
 * their ages, and Article, Block and Button shape them for the answer. Rewards for news and visits
 * are paid once per player, through keys in player.done. Gifts are listed as one entry per reward,
 * and claiming takes the same ids apart again.
 */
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
            // Add is false when the key is there already, so checking and marking are one step,
            // done before anything is given.
            if (!ask.player.done.Add("news:" + name))
                throw new Refused("news_read", "這份禮物你已經領過了，看看別的新聞吧。", "You have had this one. Have a look at the other news.");
            return new { rewards = Give(ask.player, reward.rewards) };
        });
        On("GET /game/campaignIcons", _ => new { campaigns = world.Campaigns.pages.Select(page => world.PageRecord(page, Now.Date)) });
        On("POST /points/doCampaignPoint", ask =>
        {
            var visits = Today(ask.player, "visits");
            // The day's limit is asked first: once it is reached, Add does not run, so the point
            // stays unvisited and can still pay on another day.
            var isNew = visits.total < world.PerDay("visits") && ask.player.done.Add("visit:" + Short(ask.Text("pointID")));
            if (isNew) visits.total++;
            return new
            {
                campaign = world.PageRecord(PageAt(ask.Text("pointID")), Now.Date),
                reward = isNew ? Give(ask.player, world.Rules.streetReward)[0] : null,
            };
        });
        On("GET /points/buildings", ask =>
        {
            var near = Houses(Home.Latitude, Home.Longitude);
            // A building that is not among the houses near Home still gets an entry, with its own
            // names and zeros for the numbers.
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
            // Comes before the list is built, so a gift that BeginWeek may add is already in this
            // answer.
            foreach (var (star, club) in ask.player.fans)
                if (world.IsStar(star)) BeginWeek(ask.player, star, club);
            return new
            {
                gifts = from gift in ask.player.gifts where IsHere(gift)
                        from reward in gift.rewards where world.IsPrize(reward.Key)
                        select new
                        {
                            // A gift "a1" with rewards x and y is listed as "a1/x" and "a1/y", so
                            // each can be claimed alone.
                            _id = $"{gift.id}/{reward.Key}",
                            claimed = false,
                            ask.player.playerID,
                            giftID = gift.name,
                            endDate = gift.until,
                            description = new Both(gift.zh, gift.en),
                            reward = WorldData.Reward(reward.Key, reward.Value),
                        },
            };
        });
        On("POST /players/claimGifts", ask =>
        {
            var rewards = new Dictionary<string, int>();
            // Ids that are malformed, unknown or out of their time are passed over without an
            // error. The split stops at the first slash, so a reward name may hold more of them.
            // Remove takes the reward out as it is counted, so an id sent twice pays once.
            foreach (var id in ask.body.Texts("playerGiftIDs"))
                if (id.Split('/', 2) is [var gift, var name] && ask.player.gifts.Find(own => own.id == gift && IsHere(own)) is { } known
                    && known.rewards.Remove(name, out var count))
                    Count(rewards, name, count);
            // A gift goes when its last reward is claimed, or 500 days after its end.
            ask.player.gifts.RemoveAll(gift => gift.rewards.Count == 0 || gift.until + Forgotten <= Now);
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

    /// <summary>So long a gift that nobody fetched is still there: the clock may have been a year ahead.</summary>
    static readonly TimeSpan Forgotten = TimeSpan.FromDays(500);

    /// <summary>The postman has brought it, and it still keeps.</summary>
    bool IsHere(Player.Gift gift) => gift.from <= Now && gift.until > Now;

    /// <summary>Every building with a board has its own page on it.</summary>
    CampaignPage PageAt(string point)
    {
        // The letters' codes are summed and the remainder picks the page: "ab" is 97 + 98 = 195,
        // which with 4 pages gives index 3. A point keeps its page as long as the number and order
        // of pages stay. There must be at least one page.
        var pages = world.Campaigns.pages.ToList();
        return pages[(int)(point.Sum(letter => (long)letter) % pages.Count)];
    }

    /// <summary>In the evening, for the next day.</summary>
    static readonly TimeSpan PrintedAt = new(18, 30, 0);

    /// <summary>
    /// Age 0 is dated yesterday at 18:30, age 2 three days ago. An article with a page shows that
    /// page alone, and its blocks are left out.
    /// </summary>
    object Article(Article news, int age) => new
    {
        createdAt = Now.Date.AddDays(-1 - age) + PrintedAt,
        subject = news.Both(),
        link = "",
        coverImage = WorldData.Picture(news.model),
        fanCategory = news.fans,
        publicCheck = true,
        content = news.page != "" ? [Block("webview", new(world.OurPage(news.page), world.OurPage(news.page)))] : news.blocks.Select(Block),
        buttonData = news.button is Opener button ? [Button(button)] : Array.Empty<object>(),
    };

    /// <summary>
    /// Without a model a block is text; with one it is an image, and the picture's addresses take
    /// the place of the words.
    /// </summary>
    static object Block(ArticleBlock block, int index)
    {
        var picture = WorldData.PictureInBoth(block.model);
        var leads = new PageEntry { redirect = $"{block.open}", data = block.data };
        return block.model == "" ? Block("text", block.Both(), index, leads) : Block("image", picture, index, leads);
    }

    /// <param name="content">A text, or the address of what is shown.</param>
    static object Block(string type, Both content, int index = 0, PageEntry? leads = null) => new
    {
        type,
        index,
        image = type == "image" ? content.zh : "",
        content.zh,
        content.en,
        fontSize = 15,
        color = "",
        bold = false,
        actionData = leads ?? new(),
    };

    /// <summary>
    /// Only a ShopButton has a record, a form and thanks; for other openers the casts give null and
    /// empty texts are sent.
    /// </summary>
    static object Button(Opener button) => new
    {
        redirect = button.open,
        data = button.data,
        buttonText = button.Both(),
        data2 = (button as ShopButton)?.record ?? "",
        data3 = (button as ShopButton)?.form.Both() ?? new("", ""),
        data4 = (button as ShopButton)?.thanks.Both() ?? new("", ""),
    };
}
