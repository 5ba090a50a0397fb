using System.Text.Json.Nodes;

namespace Streetlore.Server;

// What tunes the client from here.
partial class WorldData
{
    public JsonObject Rules => this["rules"];
    public int PerDay(string action) => Rules["daily"].Int(action, 1);

    public IEnumerable<object> AppConfigs()
    {
        var values = new Dictionary<string, string>
        {
            ["AppResolution"] = "1", ["APP_SOFT_VERSION_IOS"] = "0.0.0", ["APP_SOFT_VERSION_AOS"] = "0.0.0", ["HOT_BAR_COUNT"] = "2", ["DEFAULT_FPS"] = "60", ["GAME_DATA_VERSION"] = version,
            ["ADVENTURE_HERE_POINT_SETTING"] = Wire.Write(Rules["street"]),
            ["ONBOARDING_SETTING"] = Wire.Write(this["tips"].List("onboarding").Select(page => new { imageAddress = PictureInBoth(page), text = page.Both(), startButtonText = page["button"].Both() })),
            ["DATA_ENCRYPTION_KEY"] = Environment.GetEnvironmentVariable("STREETLORE_CODE_KEY") ?? "firefly-bay-codes",
            ["TNC_URL"] = address + "/terms", ["PRAVICY_URL"] = address + "/privacy", ["CITIZEN_MORE_URL"] = address + "/neighbours",
            ["INVENTORY_ALL_CATEGORY_INCLUDE_TYPES"] = "Magic,Food,Material,Recipe,Token,Event,rhqej4201,MapTreasure,Avatar",
            ["ENABLE_LOCAL_NOTIFICATION_IOS"] = "1", ["ENABLE_LOCAL_NOTIFICATION_AOS"] = "1", ["METAMASK_ENABLED"] = "1", ["GET_TOUCH_POINTS"] = "0", ["DEV_PASSWORD"] = Environment.GetEnvironmentVariable("STREETLORE_DEV_PASSWORD") ?? "",
        };
        return values.Select(entry => new { configName = entry.Key, config = entry.Value });
    }

    /// <param name="outlook">How the houses of the map are dressed.</param>
    public IEnumerable<object> GameConfigs(string address, DateTime now, object outlook, string language)
    {
        var (campaigns, version) = (this["campaigns"], new { ios = new { env = "dev", catalog = "catalog.json" }, android = new { env = "dev", catalog = "catalog.json" } });
        (string Name, object Data)[] configs =
        [
            ("GAME_SETTING", GameSetting(now, language)),
            ("appVersionData", new Dictionary<string, object>
            {
                [appVersion] = version,
                ["globle"] = new { apiUrls = new { dev = address, uat = address, preProd = address, prod = address }, catalogUrls = new { ios = address + "/catalog/", android = address + "/catalog/" } },
            }),
            ("IconTypeData", new { data = this["fans"].List("types").Select(type => new { name = type.Text("name"), displayName = type.Both(), buttonImageUrl = Picture(type) }) }),
            ("GachaAnimations", new { drawOnce = Presentations, drawTen = Presentations }),
            ("BannerData", new { data = campaigns.List("banners").Select(Banner) }),
            ("InfoData", new { data = campaigns.List("infos").Select(Info) }),
            ("ImagesUIData", new
            {
                data = campaigns.List("notices").Select(notice => new
                {
                    page = notice.Text("page"), once = notice.Flag("once"), data = notice.List("images").Select(image => new { imageUrl = Poster(image), actionData = Action(image) }),
                }),
            }),
            ("FANS_CONTENTS", Rewards(this["fans"]["chatCost"]).Select(cost => new { reqItemID = cost.rewardID, reqCount = cost.count }).First()),
            ("map_action_limits", new { limits = new[] { "explore" } }), ("map_treasures", new { maxPerPlayer = Rules.Int("treasures") }),
            ("ACTION_LIMIT", new { adventureHere = new { disappearTime = Rules["explore"].Int("shownSeconds"), buttonCdTime = Rules["explore"].Int("restSeconds") } }),
            ("ADVENTURE_QUOTA", new { itemID = Id(Rules["explore"].Text("after")) }),
            ("adventureHereSettings", new { autoScan = Rules["explore"].Flag("scansItself"), autoScanInterval = 120, scanWhenCellIdChanged = false, scanWhenCellIdChangedInterval = 60 }),
            ("HOME_TYPES", new { types = this["home"].Texts("kinds") }), ("citizenTaskItemTypes", new { type = this["tasks"].Texts("itemTypes") }),
            ("defaultPlayerNames", new { zh = Names(name => name.Text("zh")), en = Names(name => name.Text("en")) }),
            ("BUILDINGS_OUTLOOK", outlook),
            ("AutoShowNewsUI", new { periodInHours = 24 }), ("tivVotingData", Vote(campaigns["vote"]!)),
            ("newTutorials", this["tips"].List("pages").ToDictionary(page => page.Text("name"), page => new
            {
                v = page.Int("version"), name = page.Text("name"), title = page.Both(), image = PictureInBoth(page), video = new Both("", ""), description = page["about"].Both(), buttonText = page["button"].Both(), playFrameTimeMs = 0,
            })),
            ("tutorials", this["tips"].List("lessons").ToDictionary(lesson => $"{lesson.Text("screen")}_{lesson.Int("level")}", Lesson)),
        ];
        return configs.Select(config => new { configName = config.Name, data = config.Data });
    }

    /// <summary>The rarer the prize, the brighter the capsule.</summary>
    static readonly Dictionary<string, string> Presentations = new (string Capsule, string[] Rarities)[] { ("Plain", ["F", "E", "D"]), ("Silver", ["C", "B", "A"]), ("Gold", ["S", "SS"]), ("Rainbow", ["SSS"]) }
        .SelectMany(entry => entry.Rarities.Select(rarity => (rarity, $"gacha/{entry.Capsule}Capsule"))).ToDictionary();

    string[][] Names(Func<JsonNode, string> text) => [[.. this["people"].List("playerNames").Select(text)]];

    object GameSetting(DateTime now, string language) => new
    {
        buildingOutlooks = new { }, defaultLanguage = language,
        supportLanguages = new[] { new { key = "zh", name = "中文" }, new { key = "en", name = "English" } },
        askScanQrCodeAfterLoginOrRegiser = false,
        newSuperFansBrowseUIShowIconCount = 6, newsBannerCount = 4, showLinkQarnButton = false, socialMedias = Array.Empty<object>(),
        citizenDescriptions = new[] { new { name = this["home"]["citizenFamily"].Text("name"), description = this["home"]["citizenFamily"]!["about"].Both() } },
        merchants = this["coupons"].List("memberLinks").Select(link => new { name = link.Text("partner"), logoAddress = Picture(Partner(link.Text("partner"))), color = "#" + Partner(link.Text("partner")).Text("color"), textColor = "#FFFFFF", missionDescription = link["missions"].Both() }),
        linkMerchantButtons = this["coupons"].List("clubs").Select(club => new
        {
            merchantName = club.Text("partner"), active = true, popupTitle = club["form"].Both(), buttonText = club.Both(), linkSuccessfulText = club["thanks"].Both(), missionLinkButtonText = club.Both(), missionLinkedButtonText = club["thanks"].Both(),
            color = "FFFFFF", textColor = "267DA1",
        }),
        referralButtons = this["coupons"].List("referrals").Select(referral => new
        {
            merchantName = referral.Text("partner"), valueFieldName = "referralCode", textFieldValueLenght = 8, buttonColor = "FFFFFF", textColor = "267DA1", buttonText = referral.Both(), buttonText2 = referral["open"].Both(),
            buttonReferredText = referral["done"].Both(), popupTitle = referral["form"].Both(), popupDescription = referral["about"].Both(), popupTextFieldHintText1 = referral["first"].Both(), popupTextFieldHintText2 = referral["again"].Both(),
            popupTextFieldLengthError = referral["length"].Both(), popupTextFieldsValueDifferentError = referral["differ"].Both(), successfulText = referral["thanks"].Both(),
        }),
        varlo = SongVote(this["campaigns"]["songVote"]!, now),
    };

    /// <summary>Where a button leads.</summary>
    static object? Action(JsonNode node) => node["open"] is null ? null : new { type = node.Text("open"), data = node.Text("data"), buttonText = node["button"].Both(), data2 = "", data3 = new Both("", ""), data4 = new Both("", "") };

    /// <summary>It has its words in the picture.</summary>
    static Both Poster(JsonNode about) => new($"posters/{about.Text("name")}_zh", $"posters/{about.Text("name")}_en");

    static object Banner(JsonNode banner) => new
    {
        name = banner.Text("name"), image = new { url = Poster(banner), action = Action(banner), closeAfterPress = banner["open"] is not null },
        button = new { text = banner["button"].Both(), action = Action(banner), closeAfterPress = true },
    };

    static object Info(JsonNode info) => new
    {
        key = info.Text("name"), autoPop = info.Flag("opensOnce"), autoPopOnce = info.Flag("opensOnce"), title = info.Both(), content = new[] { new { type = "text", text = info["about"].Both(), textStyle = new { color = "#2B3A55", fontSize = 15, bold = false }, padding = 0 } },
    };

    object Vote(JsonNode vote) => new
    {
        limit = PerDay("vote"), merchantName = vote.Text("partner"), recordName = vote.Text("name"),
        titlePage = new { bannerImage = Picture(Partner(vote.Text("partner"))), descriptionText = vote["about"].Both(), buttonText = vote["start"].Both() },
        votePage = new
        {
            titleText = vote["choose"].Both(), buttonText = vote["send"].Both(),
            characters = vote.List("candidates").Select(one => new { image = Picture(one), name = one.Text("name"), displayName = one.Both(), color1 = "#" + one.Texts("colors").First(), color2 = "#" + one.Texts("colors").Last() }),
        },
        confirmPopup = new { titleText = vote["confirm"]!["title"].Both(), descriptionText = vote["confirm"]!["text"].Both(), cancelButtonText = vote["confirm"]!["no"].Both(), confirmButtonText = vote["confirm"]!["yes"].Both() },
        votedPopup = new { errorMessage = vote["voted"].Both() }, successfulPage = new { titleText = vote["done"].Both(), nextButtonText = vote["next"].Both() },
        rewardPage = new { bannerImage = Picture(Partner(vote.Text("partner"))), titleText = vote["gifts"]!["title"].Both(), tivRewardTitle = vote["gifts"]!["fromPartner"].Both(), qimRewardTitle = vote["gifts"]!["fromGame"].Both() },
        redeemPage = new { redeemTextButton = vote["gifts"]!["redeem"].Both() }, tivRewards = Rewards(vote["partnerRewards"]), qimRewards = Rewards(vote["rewards"]), rewardCodes = new[] { VoteCode },
    };

    /// <summary>Given out for a vote, and good for nothing without one.</summary>
    public const string VoteCode = "THANKS-FOR-VOTING";

    object SongVote(JsonNode vote, DateTime now) => new
    {
        tips = new { name = vote.Text("name"), displayName = vote.Both(), data = new[] { new { type = "text", index = 0, text = vote["about"].Both(), lang = "" } }, data2 = Array.Empty<object>() },
        successPopup = new { name = vote.Text("name"), displayName = vote.Both(), data = new[] { new { type = "text", index = 0, text = vote["confirm"].Both(), lang = "" } }, data2 = Array.Empty<object>() },
        settings = new
        {
            songIcon = "model:song_record", voteMax = vote.Int("max"), voteMin = vote.Int("min"), expiryDate = OpenUntil(now, vote.Int("endDays")), bannerImage = "model:harbour_radio", bannerImage2 = "model:song_record", inventoryTitle = vote["shelf"].Both(),
            votingTitle = vote["title"].Both(), stageName = "", tncUrl = address + "/terms", policyUrl = address + "/privacy", infoTitle = vote["info"].Both(), confirmPopupTitle = vote["confirmTitle"].Both(),
            confirmPopupText = vote["confirm"].Both(), endText = vote["closed"].Both(), key = vote.Text("name"), websiteUrl = "",
        },
    };

    /// <summary>What is open for some days opens again and again, so that nobody misses it for good.</summary>
    public static DateTime OpenUntil(DateTime now, int days)
    {
        var start = new DateTime(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        return start.AddDays((Math.Floor((now - start).TotalDays / days) + 1) * days);
    }
}
