using SkiaSharp;
using Streetlore.Server;
using Language = Streetlore.LocalizationService.LanguageType;

namespace Streetlore.Gallery;

/// <summary>The pages of the town as a player finds them, with the game's own server behind them: both languages side by side.</summary>
static class Screens
{
    /// <param name="Room">Its folder in content/ui.</param>
    /// <param name="Open">What a player would press.</param>
    /// <param name="Stays">It lies over the page before it.</param>
    sealed record Page(string Room, string Name, Action Open, bool Stays = false);

    const int Width = 375, Height = 667, Label = 24, Columns = 4, Rows = 2;

    static ViewModel Model => ViewModel.Instance;
    static mSuperFans Star => DataCollection.GetSuperFansByName("dodo")!;
    static NewSuperFansHomeUI Fans => NewSuperFansHomeUI.Instance;
    static BoxHomeUI Home => BoxHomeManager.Instance.UI;

    static Page To(string room, string name, string way, string? data = null) => new(room, name, () => Common.HandleRedirect(way, data));

    static readonly Page[] Pages =
    [
        To("shops", "packs", "shop"),
        new("shops", "shops", () => NewShopUI.Instance.Show("item", null)),
        To("shops", "stall", "shopDetail", "ho_stall"),
        new("shops", "good", () => FirstRow<ShopDetailListRow>(ShopDetailUI.Instance.customListView).items[0].OnPress(), Stays: true),
        To("shops", "furniture shop", "shopDetail", "cosy_corner"),
        To("shops", "shed", "shopDetail", "wrens_shed"),
        To("shops", "machines", "drawShop"),
        To("shops", "machine", "shopDetail", "street_capsules"),
        To("shops", "gifts", "giftBox"),
        new("shops", "prizes", () => Common.HandleGetRewards([Prize("apple", 3), Prize("glimmer", 20)])),
        To("shops", "coupons", "coupon"),
        new("shops", "partners", () => RetailShopListUI.Instance.Show()),
        new("shops", "partner", () => Model.GetRetailPoint("golden_dragon_steps", point => RetailDetailPopupUI.Instance.Show(point))),

        To("items", "bag", "bag"),
        new("items", "bag in rows", () => NewInventoryUI.Instance.Show(false, Item.Type.Food)),
        new("items", "card", () => CardUI.Instance.Show(DataCollection.GetItemBlueprint("lotus_bun")!)),
        new("items", "card, more", () => CardUI.Instance.OnPressMore(), Stays: true),
        new("items", "record", () => CardUI.Instance.Show(DataCollection.GetItemBlueprint("song_mint_breeze")!)),
        new("items", "errands", () => NftAdventureListUI.Instance.Show(0.3f)),
        new("items", "team", () => FirstRow<NftAdventureListItem>(NftAdventureListUI.Instance.customListView).OnPress(), Stays: true),
        new("items", "neighbours", () => NftInventoryUI.Instance.Show(0.3f)),
        new("items", "neighbour", () => NftDetailsUI.Instance.Show(Model.citizens![0]), Stays: true),

        To("campaigns", "missions", "mission"),
        To("campaigns", "mission, first week", "campaignDetails", "welcome_week"),
        To("campaigns", "mission, festival", "campaignDetails", "fan_festival"),
        new("campaigns", "photos", () => SnapCampaignDetailUI.Instance.Show(Model.GetActiveSnapCampaigns()[0])),
        To("campaigns", "books", "catalog"),
        To("campaigns", "book", "catalogDetails", "street_food"),
        To("campaigns", "lantern night", "eventDetails", "lantern_night"),
        To("campaigns", "birthday", "eventDetails", "tram_birthday"),
        To("campaigns", "vote", "tivVoting"),
        new("campaigns", "candidates", () => TivVotingTitlePage.Instance.OnPressNext(), Stays: true),
        To("campaigns", "code", "qr"),

        new("news", "paper", () => NewsUI.Instance.Show(0.3f)),
        new("news", "article", () => NewsDetailUI.Instance.Show(Model.news![0], "")),
        new("news", "houses", () => BuildingNewsUI.Instance.Show(0.3f)),
        new("news", "house", () => Common.ShowBuildingNewsDetail(Model.buildingNews!.Find(house => house.name == "golden_dragon")!, true)),

        new("fans", "star", EnterClub),
        new("fans", "another star", () => Fans.iconListView.GetActiveChildren<SuperFansIcon>()[1].OnPress()),
        new("fans", "the third", () => Fans.iconListView.GetActiveChildren<SuperFansIcon>()[2].OnPress()),
        new("fans", "menu", () => Fans.OnPressMenu()),
        new("fans", "about", () => OpenTab(0)),
        new("fans", "stages", () => OpenTab(1)),
        new("fans", "missions", () => OpenTab(2)),
        new("fans", "shops", () => OpenTab(3)),
        new("fans", "ranking", () => OpenTab(4)),
        new("fans", "room", () => SuperFansChatroomUI.Instance.Show(Star)),
        new("fans", "stars", () => Fans.OnPressAddIcon()),
        new("fans", "all stars", () => IconListUI.Instance.Show(false, "All", DataCollection.GetSuperFans())),
        new("fans", "my stars", () => SuperFansMyListUI.Instance.Show(0.3f)),
        new("fans", "order", () => SuperFansEditMyListUI.Instance.Show(0.3f)),
        new("fans", "wardrobe", () => NewSuperFansEditAvatarUI.Instance.Show(Star)),
        new("fans", "question", () => Fans.questionButton.OnPress()),

        new("home", "first visit", () => Common.ChangeScene("BoxHomeScene")),
        new("home", "home", () => HomeOnboardingUI.Instance.OnPressEnd()),
        new("home", "addresses", () => Home.profilePanel.BookBtnOnClick(), Stays: true),
        new("home", "decorating", () =>
        {
            Home.addressBookPanel.BackBtnOnClick();
            Home.footer.ConfirmBtnOnClick();
        }, Stays: true),
        new("home", "furniture", () => BoxHomeInventoryUI.Instance.Show(0.3f), Stays: true),
    ];

    static T FirstRow<T>(CustomListView list) => list.GetAllActiveItems().OfType<T>().First();
    static mReward Prize(string item, int count) => new() { rewardID = "item-" + item, rewardType = "item", count = count };

    static void EnterClub()
    {
        _entersClub = true;
        string[] stars = ["fan-dodo", "fan-wokky", "fan-clemmie"];
        Model.StartSuperFans([.. stars], true, _ => Model.BookmarkSuperFans([.. stars], true, _ => Scenes.Load("SuperFansScene")));
    }

    static void OpenTab(int tab)
    {
        if (!Fans.isBottomPanelOpening) Fans.OnPressDetail();
        Fans.iconDetailPanel.tabBar.items[tab].OnPress();
    }

    /// <param name="rooms">All, if none is named.</param>
    public static void Draw(string folder, string[] rooms, Wish wish)
    {
        Directory.CreateDirectory(folder);
        var pages = Pages.Where(page => rooms.Length == 0 || rooms.Contains(page.Room)).ToList();
        var pictures = wish.Languages.SelectMany(language => Visit(pages, language)).ToLookup(entry => entry.Page, entry => entry.Picture);
        foreach (var room in pages.GroupBy(page => page.Room))
            foreach (var (number, sheet) in room.SelectMany(page => pictures[page].Select(picture => (page.Name, picture))).Chunk(Columns * Rows).Index())
                Save(sheet, Path.Combine(folder, $"{room.Key}-{number + 1}.png"));
    }

    // ---- somebody plays

    static List<(Page Page, SKImage Picture)> Visit(List<Page> pages, Language language)
    {
        var data = Directory.CreateTempSubdirectory("streetlore-screens-").FullName;
        Environment.SetEnvironmentVariable("STREETLORE_DATA", data);
        var server = Task.Run(() => GameServer.Start(new() { seed = 4 })).Result;
        ApiService.overrideApuUrl = server.address;
        LocalizationService.SetLanguage(language);
        var seen = new List<(Page, SKImage)>();
        _entersClub = false;
        using (var host = new Host(new WindowDevice("Streetlore")))
        using (var window = new Window(Canvas.Make(Width, Height), Width, Height))
        {
            Log.isQuiet = true;
            Game.Open("EmptyScene");
            Content.Current["UIController"].Make(Canvas.Main!.owner).rect!.Stretch();
            Wait(Arrive());
            foreach (var page in pages)
            {
                if (!page.Stays) Clear();
                try { page.Open(); }
                catch (Exception e) { Log.Error($"{page.Room}, {page.Name}", e); }
                Settle();
                if (ImagesUI.HasInstance || InfoUI.HasInstance)            // told once, before the page itself
                {
                    ImagesUI.Here?.Hide(0);
                    InfoUI.Here?.Hide(0);
                    Settle();
                }
                seen.Add((page, window.Look()));
            }
        }
        ApiService.SetAccessToken(null, null);
        Task.Run(async () => await server.DisposeAsync()).Wait();
        Directory.Delete(data, recursive: true);
        return seen;
    }

    static async Task Arrive()
    {
        StorageService.SetLanguage(LocalizationService.lang.ToString());
        Model.HandleGameConfigs(await ApiService.GetGameConfigs());
        AppConfig.Setup(await ApiService.GetAppConfigs());
        Model.HandleAuthData(await ApiService.Register(null, null, null), true, true);
        Model.HandleAuthData(await ApiService.CreatePlayer("Sunny", true, null), false, true);
        DataCollection.Set(await ApiService.GetGameData(""));
        (Model.tutorials, Model.newTutorials) = ([], []);
        foreach (var tip in Enum.GetNames<TipsType>()) StorageService.SetBool(tip, true);       // they would lie over what one wants to see
    }

    static void Clear()
    {
        foreach (var screen in UIController.Instance.uiList.ToList())
            if (screen is not NewSuperFansHomeUI) screen.owner.Destroy();
        Host.Current.Step();
    }

    static void Wait(Task task)
    {
        while (!task.IsCompleted) Step();
        task.GetAwaiter().GetResult();
    }

    static void Step()
    {
        Host.Current.Step(1 / 30f);
        Thread.Sleep(1);                                    // the server's time is real
    }

    static bool _entersClub;
    static bool isStarThere => SuperFanFigureController.HasInstance && SuperFanFigureController.Instance.shown is not null;

    static bool isBusy => _entersClub && !isStarThere || ModelPictures.areWaiting || LoadingUI.HasInstance && LoadingUI.Instance.isActive || QimSceneTransitHandler.HasInstance && QimSceneTransitHandler.Instance.loading;

    /// <summary>Until every answer and picture is there, and everything has come in.</summary>
    static void Settle()
    {
        var end = Environment.TickCount64 + 20_000;
        for (var calm = 0; calm < 60 && Environment.TickCount64 < end; calm++)
        {
            Step();
            if (isBusy) calm = 0;
        }
    }

    // ---- the sheet

    static void Save((string Name, SKImage Picture)[] pages, string file)
    {
        var rows = (pages.Length + Columns - 1) / Columns;
        using var surface = SKSurface.Create(new SKImageInfo(Columns * Width, rows * (Height + Label)));
        using var font = new SKFont(SKTypeface.Default, 15);
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        surface.Canvas.Clear(new SKColor(0xFF12303F));
        foreach (var (at, (name, picture)) in pages.Index())
        {
            float x = at % Columns * Width, y = at / Columns * (Height + Label);
            surface.Canvas.DrawText(name, x + 8, y + 17, SKTextAlign.Left, font, ink);
            surface.Canvas.DrawImage(picture, SKRect.Create(x, y + Label, Width - 4, Height), SKSamplingOptions.Default);
        }
        Sheet.Save(surface.Snapshot(), file);
    }
}
