using System.Numerics;
using Streetlore.Server;
using Streetlore.Server.Entries;

namespace Streetlore.Tests;

/// <summary>What the server's tables say about the client is true.</summary>
public class ServerTables : WithServer
{
    /// <summary>The server checks what writers write by its own lists of words, so they must be the client's.</summary>
    [TestCase(typeof(ChangeRequirement), typeof(PropStatusChange.ChangeRequirement))]
    [TestCase(typeof(MindAction), typeof(MonsterDecisionStatus.ActionType))]
    [TestCase(typeof(MindTrigger), typeof(MonsterDecisionStatusChange.ChangeRequirement))]
    [TestCase(typeof(BattleGroup), typeof(BattleDefine.Group))]
    [TestCase(typeof(StageKind), typeof(AdventureStage.Type))]
    [TestCase(typeof(GoalKind), typeof(AdventureScene_Objective.Type))]
    [TestCase(typeof(ItemAction), typeof(Item.Action))]
    [TestCase(typeof(Rarity), typeof(Item.CardRarity))]
    [TestCase(typeof(MapEventKind), typeof(MapEventObject.EventType))]
    public void TheirWordsAreTheSame(Type theServers, Type theClients)
        => Assert.That(Enum.GetNames(theServers), Is.SubsetOf(Enum.GetNames(theClients)));

    /// <summary>What only some entries of the world have, and how the client hears of those that haven't.</summary>
    [Test]
    public void WhatFewHaveIsTold()
    {
        static mItemBlueprint Of(string name) => Common.GetItemById("item-" + name)!;
        Assert.That((Of("glimmer").properties.howToGet?.buttons?[0].actionData?.type, Of("apple").properties.howToGet),
            Is.EqualTo(("mission", (mItemHowToGet?)null)));
        Assert.That((Of("paper_plane").properties.camInfo?.darkTheme, Of("apple").properties.camInfo?.darkTheme == true),
            Is.EqualTo((true, false)));
        Assert.That((Of("sofa").brandName.GetValue(), Of("apple").brandName.GetValue()), Is.EqualTo(("Cosy Corner", "")));
        Assert.That(DataCollection.GetCatalogBookByName("street_food")!.GetMerchantName(), Is.Not.Empty);
    }

    [TestCase(LocalizationService.LanguageType.en)]
    [TestCase(LocalizationService.LanguageType.zh)]
    public void EveryNameFitsOnItsCard(LocalizationService.LanguageType language)
    {
        LocalizationService.SetLanguage(language);
        var card = Content.Current["CatalogCard"].Make(game.canvas.owner).Get<CardItem>()!;
        (card.rect.anchorMin, card.rect.anchorMax, card.rect.sizeDelta) = (default, default, new(74, 111));      // as books have it
        var items = DataCollection.GetAllActiveCatalogBooks().SelectMany(book => book.catalogs).ToList();
        bool IsCut(mCatalog one)
        {
            card.Show(DataCollection.GetItemBlueprint(one.name)!);
            return card.nameText.laidLines[^1].End < card.nameText.text.Length;
        }
        Assert.That(items, Has.Count.GreaterThan(50));
        Assert.That(items.Where(IsCut).Select(one => one.name), Is.Empty);
    }

    static IEnumerable<string> StreetGames
        => new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "").Stages.playgrounds.Select(game => game.name);

    /// <summary>A game in the street spreads its toys by an angle. A template that ignored it would put them all into one place.</summary>
    [TestCaseSource(nameof(StreetGames))]
    public void ToysHaveRoom(string name)
    {
        var data = DataCollection.GetPlayground(name)!.data;
        var toys = new List<(EntertainmentElement Toy, Vector3 Place)>();
        foreach (var record in data.entertainmentElements.Where(record => record.entertainmentElementName != ""))
        {
            var toy = Content.Current["street/" + record.entertainmentElementName].Make().Get<EntertainmentElement>()!;
            toy.Setup(record.ideaPoint, record.angle);
            game.Step(0.05f);
            toys.Add((toy, PlaceOf(toy.owner)));
        }
        foreach (var (i, one) in toys.Index())
            foreach (var other in toys.Take(i))
                Assert.That(Vector3.Distance(one.Place, other.Place), Is.GreaterThan(1), $"{one.Toy.owner.name} at {one.Place}");
    }

    /// <summary>The middle of what can be touched.</summary>
    static Vector3 PlaceOf(SceneObject thing)
    {
        var places = All<Collider>(thing).Select(part => part.bounds.middle).ToList();
        return places.Aggregate(Vector3.Zero, (sum, place) => sum + place) / Math.Max(1, places.Count);
    }

    static IEnumerable<T> All<T>(SceneObject thing) where T : class
        => thing.children.SelectMany(All<T>).Concat(thing.Get<T>() is { } own ? [own] : []);

    /// <summary>Opens a screen, and finds on it what its lesson points at.</summary>
    SceneObject Open(string screen)
    {
        switch (screen)
        {
            case "HomeUI_2":
                HomeUI.Instance.Show(0);
                HomeUI.Instance.exploreButton.SetActive(true);          // as soon as there is a map
                return HomeUI.Instance.exploreButton;
            case "NewSuperFansHomeUI_0":
                return Content.Current["NavigationBar"].Make(UIController.Instance.contentLayer).Get<NavigationBar>()!.inactiveMapButton;
            default:
                Common.HandleRedirect("drawShop");
                GachaListListItem? First() => GachaListUI.Here?.gachaListView.GetListItem<GachaListListItem>(0);
                game.Until(() => First() is not null, "machines");
                return First()!.owner;
        }
    }

    /// <summary>Whoever has pressed Enter so far goes on with it.</summary>
    [Test]
    public void EnterTurnsThePagesOfALesson()
    {
        TutorialUI.Instance.Show(Model.tutorials["HomeUI_2"]);
        game.Step(2);
        var first = TutorialUI.Instance.dialog.dialogText.text;
        for (var i = 0; i < 3 && TutorialUI.HasInstance && TutorialUI.Instance.dialog.dialogText.text == first; i++)        // the first may finish the sentence
        {
            game.PressKey(Key.Enter);
            game.Step(0.5f);
        }
        Assert.That(TutorialUI.Instance.dialog.dialogText.text, Is.Not.EqualTo(first));
    }

    /// <summary>The hole in the dark lies around the button that the lesson speaks of.</summary>
    [TestCase("HomeUI_2")]
    [TestCase("NewSuperFansHomeUI_0")]
    [TestCase("GachaListUI_0")]
    [TestCase("GachaListUI_0", true)]
    public void ALessonPointsAtItsButton(string name, bool isWindowWide = false)
    {
        if (isWindowWide) game.canvas.roomBeside = game.canvas.units;          // a broad page has its edges farther out
        var lesson = Model.tutorials[name];
        (Model.tutorials, Model.newTutorials) = ([], []);
        var button = Open(name);
        game.Step(1);
        TipsUI.Here?.OnPressClose();
        game.Step(1);
        TutorialUI.Instance.Show(lesson);
        game.Step(1);
        foreach (var _ in lesson.steps.TakeWhile(step => step.focusArea is null or { size.X: 0 }))
        {
            TutorialUI.Instance.onPressFocusArea();
            game.Step(1);
        }
        if (PlayedRoad.Pictures is { } folder) game.Screenshot(Path.Combine(folder, $"lesson-{name}.png"));
        var (hole, seen) = (TutorialUI.Instance.focusAreaRT.rect, button.rect!);
        TestContext.Out.WriteLine($"{name}: hole {hole.OnScreen(0, 0)} to {hole.OnScreen(1, 1)}, button {seen.OnScreen(0, 0)} to {seen.OnScreen(1, 1)}");
        Assert.That(Vector2.Distance(hole.OnScreen(0.5f, 0.5f), seen.OnScreen(0.5f, 0.5f)), Is.LessThan(12), "the middle");
        Assert.That(new Vector2(hole.width - seen.width, hole.height - seen.height).Length(), Is.LessThan(40), "the size");
    }

    /// <summary>Nobody presses a button twice because somebody was still speaking of it.</summary>
    [Test]
    public void APressOnTheShownButtonCounts()
    {
        var explore = Open("HomeUI_2");
        TutorialUI.Instance.Show(Model.tutorials["HomeUI_2"]);
        game.Step(1);
        TutorialUI.Instance.onPressFocusArea();
        game.Step(1);
        game.Tap(explore.rect!.OnScreen(0.5f, 0.5f));
        game.Until(() => ExplorePopupUI.HasInstance && !TutorialUI.HasInstance, "what the button does");
    }
}
