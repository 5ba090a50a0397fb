/*
 * Assembles the configuration that clients are given, as lists of names with values. AppConfigs
 * gives short settings, each as a string; GameConfigs gives larger objects built from the world's
 * data, with methods such as GameSetting, Banner, Info, Vote and SongVote for the bigger pieces.
 * These lean on small helpers: Action for what a press opens, Poster for pictures with words in
 * them, and Leaf for a picture above a text. What differs from call to call comes in as arguments,
 * such as the time, the language and how far the player has heard the lessons.
 */
namespace Streetlore.Server;

// What tunes the client from here.
partial class WorldData
{
    /// <summary>So many rows of the quick bar can be seen.</summary>
    public const int HotbarRows = 2;

    /// <summary>
    /// Gives 1 both for a name that is no DailyAction and for an action the rules leave out, so a
    /// limit is there in either case. The name must match in upper and lower case, as "vote" does
    /// in Vote.
    /// </summary>
    public int PerDay(string action) => Enum.TryParse<DailyAction>(action, out var daily) ? Rules.daily.GetValueOrDefault(daily, 1) : 1;

    /// <summary>
    /// Every value has to be a string here, so numbers and switches are written as text and whole
    /// objects, such as the street rules and the onboarding pages, go in as JSON within the string.
    /// </summary>
    public IEnumerable<object> AppConfigs()
    {
        var values = new Dictionary<string, string>
        {
            ["AppResolution"] = "1",
            ["APP_SOFT_VERSION_IOS"] = "0.0.0",
            ["APP_SOFT_VERSION_AOS"] = "0.0.0",
            ["HOT_BAR_COUNT"] = $"{HotbarRows}",
            ["DEFAULT_FPS"] = "60",
            ["GAME_DATA_VERSION"] = version,
            ["ADVENTURE_HERE_POINT_SETTING"] = Wire.Write(Rules.street),
            ["ONBOARDING_SETTING"] = Wire.Write(Tips.onboarding.Select(page => new
            {
                imageAddress = PictureInBoth(page.model),
                text = page.Both(),
                startButtonText = page.button.Both(),
            })),
            ["DATA_ENCRYPTION_KEY"] = Environment.GetEnvironmentVariable("STREETLORE_CODE_KEY") ?? "firefly-bay-codes",
            ["TNC_URL"] = address + "/terms",
            ["PRAVICY_URL"] = address + "/privacy",
            ["QIM_INSTAGRAM_NAME"] = "@fireflybay",
            ["QIM_INSTAGRAM_LINK"] = address + "/town",
            ["CITIZEN_MORE_URL"] = address + "/neighbours",
            ["INVENTORY_ALL_CATEGORY_INCLUDE_TYPES"] = "Magic,Food,Material,Recipe,Token,Event,rhqej4201,MapTreasure,Avatar",
            ["ENABLE_LOCAL_NOTIFICATION_IOS"] = "1",
            ["ENABLE_LOCAL_NOTIFICATION_AOS"] = "1",
            ["METAMASK_ENABLED"] = "1",
            ["GET_TOUCH_POINTS"] = "0",
            ["DEV_PASSWORD"] = Environment.GetEnvironmentVariable("STREETLORE_DEV_PASSWORD") ?? "",
        };
        // Clients get a list of records with configName and config, not the dictionary itself;
        // GameConfigs calls its second field data instead.
        return values.Select(entry => new { configName = entry.Key, config = entry.Value });
    }

    /// <param name="outlook">How the houses of the map are dressed.</param>
    /// <param name="heard">How far each screen has been explained to the player.</param>
    public IEnumerable<object> GameConfigs(string address, DateTime now, object outlook, string language, Dictionary<string, int> heard)
    {
        // One catalog serves both iOS and Android. In this method address is the argument, which
        // hides the class's own that AppConfigs and SongVote read. Cards and lessons below become
        // dictionaries at once, so two cards with one name, or two lessons with the same screen
        // and level, throw and no configuration is given at all. The same goes for a chat cost
        // without any reward, as First needs one.
        var catalog = new { env = "dev", catalog = "catalog.json" };
        (string Name, object Data)[] configs =
        [
            ("GAME_SETTING", GameSetting(now, language)),
            ("appVersionData", new Dictionary<string, object>
            {
                [appVersion] = new { ios = catalog, android = catalog },
                ["globle"] = new
                {
                    apiUrls = new { dev = address, uat = address, preProd = address, prod = address },
                    catalogUrls = new { ios = address + "/catalog/", android = address + "/catalog/" },
                },
            }),
            ("IconTypeData", new
            {
                data = Fans.types.Select(type => new { name = type.name, displayName = type.Both(), buttonImageUrl = Picture(type.model) }),
            }),
            ("GachaAnimations", new { drawOnce = Presentations, drawTen = Presentations }),
            ("BannerData", new { data = Campaigns.banners.Select(Banner) }),
            ("InfoData", new { data = Campaigns.infos.Select(Info) }),
            ("ImagesUIData", new
            {
                data = Campaigns.notices.Select(notice => new
                {
                    page = notice.page,
                    once = notice.once,
                    data = notice.images.Select(image => new
                    {
                        imageUrl = Poster(image),
                        actionData = Action(image.open, image.data, image.button),
                    }),
                }),
            }),
            ("FANS_CONTENTS", Rewards(Fans.chatCost).Select(cost => new { reqItemID = cost.rewardID, reqCount = cost.count }).First()),
            ("map_action_limits", new { limits = new[] { "explore" } }), ("map_treasures", new { maxPerPlayer = Rules.treasures }),
            ("ACTION_LIMIT", new
            {
                adventureHere = new { disappearTime = Rules.explore.shownSeconds, buttonCdTime = Rules.explore.restSeconds },
            }),
            ("ADVENTURE_QUOTA", new { itemID = Id(Rules.explore.after) }),
            ("adventureHereSettings", new
            {
                autoScan = Rules.explore.scansItself,
                autoScanInterval = 120,
                scanWhenCellIdChanged = true,
                scanWhenCellIdChangedInterval = 180,
            }),
            ("HOME_TYPES", new { types = Home.kinds }), ("citizenTaskItemTypes", new { type = Tasks.itemTypes }),
            ("defaultPlayerNames", new { zh = Names(name => name.zh), en = Names(name => name.en) }),
            ("BUILDINGS_OUTLOOK", outlook),
            ("AutoShowNewsUI", new { periodInHours = 24 }), ("tivVotingData", Vote(Campaigns.vote)),
            ("newTutorials", Cards(heard).ToDictionary(page => page.name, page => new
            {
                v = page.version,
                name = page.name,
                title = page.Both(),
                image = PictureInBoth(page.model),
                video = new Both(page.film, page.film),
                description = page.about.Both(),
                buttonText = page.button.Both(),
                buttonAction = Action(page.open, page.data, page.button),
                playFrameTimeMs = 0,
            })),
            ("tutorials", Tips.lessons.ToDictionary(lesson => $"{lesson.screen}_{lesson.level}", Lesson)),
        ];
        // Many of the objects hold queries that have not run yet: they read the world's lists only
        // when the answer is written, so an error in one of them shows up there and not in this
        // method.
        return configs.Select(config => new { configName = config.Name, data = config.Data });
    }

    /// <summary>The rarer the prize, the brighter the capsule.</summary>
    static readonly Dictionary<Rarity, string> Presentations = Enum.GetValues<Rarity>().ToDictionary(rarity => rarity, CapsuleOf);

    /// <summary>
    /// The arms are tried from the top and compare by the numeric order of Rarity, so its values
    /// must rise from common to rare. Each bound belongs to the next arm: C itself is silver, S is
    /// gold, and SSS and whatever lies above it are rainbow. A new rarity gets its capsule from its
    /// place in that order, without a change here.
    /// </summary>
    static string CapsuleOf(Rarity rarity) => rarity switch
    {
        < Rarity.C => "gacha/PlainCapsule",
        < Rarity.S => "gacha/SilverCapsule",
        < Rarity.SSS => "gacha/GoldCapsule",
        _ => "gacha/RainbowCapsule",
    };

    /// <summary>
    /// All names go into one inner array, so three names give an outer array of length 1 with three
    /// strings inside. GameConfigs calls it once for each language.
    /// </summary>
    string[][] Names(Func<Words, string> text) => [[.. People.playerNames.Select(text)]];

    /// <summary>
    /// The time is needed for the song vote alone, whose closing day depends on it. A club's few
    /// words serve several places: its name is the text of both the button and the mission's link,
    /// and its thanks are shown after linking and on the linked mission. Colours have a "#" before
    /// them for merchants and none for the buttons of clubs and referrals.
    /// </summary>
    object GameSetting(DateTime now, string language) => new
    {
        buildingOutlooks = new { },
        defaultLanguage = language,
        supportLanguages = new[] { new { key = "zh", name = "中文" }, new { key = "en", name = "English" } },
        askScanQrCodeAfterLoginOrRegiser = Rules.asksForCode,
        newSuperFansBrowseUIShowIconCount = 6,
        newsBannerCount = 4,
        showLinkQarnButton = false,
        socialMedias = Array.Empty<object>(),
        citizenDescriptions = new[] { new { name = Home.citizenFamily.name, description = Home.citizenFamily.about.Both() } },
        merchants = Coupons.memberLinks.Select(link => new
        {
            name = link.partner,
            logoAddress = Picture(Partner(link.partner).model),
            color = "#" + Partner(link.partner).color,
            textColor = "#FFFFFF",
            missionDescription = link.missions.Both(),
        }),
        linkMerchantButtons = Coupons.clubs.Select(club => new
        {
            merchantName = club.partner,
            active = true,
            popupTitle = club.form.Both(),
            buttonText = club.Both(),
            linkSuccessfulText = club.thanks.Both(),
            missionLinkButtonText = club.Both(),
            missionLinkedButtonText = club.thanks.Both(),
            color = "FFFFFF",
            textColor = "267DA1",
        }),
        referralButtons = Coupons.referrals.Select(referral => new
        {
            merchantName = referral.partner,
            valueFieldName = "referralCode",
            textFieldValueLenght = 8,
            buttonColor = "FFFFFF",
            textColor = "267DA1",
            buttonText = referral.Both(),
            buttonText2 = referral.open.Both(),
            buttonReferredText = referral.done.Both(),
            popupTitle = referral.form.Both(),
            popupDescription = referral.about.Both(),
            popupTextFieldHintText1 = referral.first.Both(),
            popupTextFieldHintText2 = referral.again.Both(),
            popupTextFieldLengthError = referral.length.Both(),
            popupTextFieldsValueDifferentError = referral.differ.Both(),
            successfulText = referral.thanks.Both(),
        }),
        varlo = SongVote(Campaigns.songVote, now),
    };

    /// <summary>Where a button leads.</summary>
    static object? Action(Opening? open, string data, Words? button) => open is null ? null : new
    {
        type = open,
        data,
        buttonText = button.Both(),
        data2 = "",
        data3 = new Both("", ""),
        data4 = new Both("", ""),
    };

    /// <summary>It has its words in the picture.</summary>
    static Both Poster(Named about) => new($"posters/{about.name}_zh", $"posters/{about.name}_en");

    /// <summary>
    /// The picture and the button below it lead to the same place. Where a banner opens nothing,
    /// both actions are null: a press on the picture then leaves it open, while the button still
    /// closes it.
    /// </summary>
    static object Banner(Banner banner) => new
    {
        name = banner.name,
        image = new
        {
            url = Poster(banner),
            action = Action(banner.open, banner.data, banner.button),
            closeAfterPress = banner.open is not null,
        },
        button = new { text = banner.button.Both(), action = Action(banner.open, banner.data, banner.button), closeAfterPress = true },
    };

    /// <summary>
    /// One switch, opensOnce, sets both autoPop and autoPopOnce, so the two are never set apart.
    /// The text goes into a list of blocks that holds just this one.
    /// </summary>
    static object Info(Info info) => new
    {
        key = info.name,
        autoPop = info.opensOnce,
        autoPopOnce = info.opensOnce,
        title = info.Both(),
        content = new[]
        {
            new
            {
                type = "text",
                text = info.about.Both(),
                textStyle = new { color = "#2B3A55", fontSize = 15, bold = false },
                padding = 0,
            },
        },
    };

    /// <summary>
    /// The limit comes from the daily rules and is 1 when they say nothing of votes. The partner's
    /// picture is used on both the title page and the reward page. A candidate with a single colour
    /// gets it twice, as First and Last are then the same, but one without colours throws when the
    /// list is read. Gifts stay in two lists, the partner's and the game's, each under a title of
    /// its own on the reward page.
    /// </summary>
    object Vote(MascotVote vote) => new
    {
        limit = PerDay("vote"),
        merchantName = vote.partner,
        recordName = vote.name,
        titlePage = new
        {
            bannerImage = Picture(Partner(vote.partner).model),
            descriptionText = vote.about.Both(),
            buttonText = vote.start.Both(),
        },
        votePage = new
        {
            titleText = vote.choose.Both(),
            buttonText = vote.send.Both(),
            characters = vote.candidates.Select(one => new
            {
                image = Picture(one.model),
                name = one.name,
                displayName = one.Both(),
                color1 = "#" + one.colors.First(),
                color2 = "#" + one.colors.Last(),
            }),
        },
        confirmPopup = new
        {
            titleText = vote.confirm.title.Both(),
            descriptionText = vote.confirm.text.Both(),
            cancelButtonText = vote.confirm.no.Both(),
            confirmButtonText = vote.confirm.yes.Both(),
        },
        votedPopup = new { errorMessage = vote.voted.Both() },
        successfulPage = new { titleText = vote.done.Both(), nextButtonText = vote.next.Both() },
        rewardPage = new
        {
            bannerImage = Picture(Partner(vote.partner).model),
            titleText = vote.gifts.title.Both(),
            tivRewardTitle = vote.gifts.fromPartner.Both(),
            qimRewardTitle = vote.gifts.fromGame.Both(),
        },
        redeemPage = new { redeemTextButton = vote.gifts.redeem.Both() },
        tivRewards = Rewards(vote.partnerRewards),
        qimRewards = Rewards(vote.rewards),
        rewardCodes = new[] { VoteCode },
    };

    /// <summary>Given out for a vote, and good for nothing without one.</summary>
    public const string VoteCode = "THANKS-FOR-VOTING";

    /// <summary>A picture, and below it what there is to say.</summary>
    static PageEntry[] Leaf(string model, Words? words)
        => [new() { type = "image", image = Picture(model) }, new() { type = "text", index = 1, text = words.Both() }];

    /// <summary>
    /// The text in confirm is used twice: as the question before the vote, and below the picture in
    /// the popup after it. The tips are built in the same way from about. The closing time is
    /// worked out anew from now on each call, so the vote moves on to its next round without
    /// anybody changing the data.
    /// </summary>
    object SongVote(SongVote vote, DateTime now) => new
    {
        tips = new
        {
            name = vote.name,
            displayName = vote.Both(),
            data = Leaf("harbour_radio", vote.about),
            data2 = Array.Empty<object>(),
        },
        successPopup = new
        {
            name = vote.name,
            displayName = vote.Both(),
            data = Leaf("song_record", vote.confirm),
            data2 = Array.Empty<object>(),
        },
        settings = new
        {
            songIcon = "model:song_record",
            voteMax = vote.max,
            voteMin = vote.min,
            expiryDate = OpenUntil(now, vote.endDays),
            bannerImage = "model:harbour_radio",
            bannerImage2 = "model:song_record",
            inventoryTitle = vote.shelf.Both(),
            votingTitle = vote.title.Both(),
            stageName = vote.stage,
            tncUrl = address + "/terms",
            policyUrl = address + "/privacy",
            infoTitle = vote.info.Both(),
            confirmPopupTitle = vote.confirmTitle.Both(),
            confirmPopupText = vote.confirm.Both(),
            endText = vote.closed.Both(),
            key = vote.name,
            websiteUrl = "",
        },
    };

    /// <summary>What is open for some days opens again and again, so that nobody misses it for good.</summary>
    public static DateTime OpenUntil(DateTime now, int days)
    {
        // Rounds are counted from this fixed moment, so moving it shifts the end of each of them.
        // It is in UTC and subtraction takes no notice of time zones, so now must be in UTC too.
        var start = new DateTime(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        // Counts the rounds that are over, adds the one under way, and gives its end. With 7 days,
        // 9.5 days after the start is 1.36 rounds, so 1 is over and the end is day 14. At day 14
        // exactly the next round has begun and ends on day 21, so the result is later than now.
        // Floor also holds before the start: one day earlier gives -1, and the end is the start
        // itself. The number of days must be above zero, as it divides.
        return start.AddDays((Math.Floor((now - start).TotalDays / days) + 1) * days);
    }
}
