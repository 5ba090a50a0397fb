using Streetlore.Gallery;

namespace Streetlore.Benchmark;

sealed partial class MapView
{
    /// <summary>Opens one of the game's pages as a player finds it, and waits until all of it is there.</summary>
    /// <param name="watch">Sees it come.</param>
    public void Open(Page page, Action? watch = null)
    {
        const int Patience = 15_000;
        foreach (var tip in Enum.GetNames<TipsType>()) StorageService.SetBool(tip, true);       // they would lie over it
        if (!page.Stays) Pages.Clear();
        page.Open();
        watch?.Invoke();
        var end = Environment.TickCount64 + Patience;
        do Settle(1);
        while (Environment.TickCount64 < end && (WebService.isAsking || ModelPictures.areWaiting || QimSceneTransitHandler.Here?.loading == true));
        ImagesUI.Here?.Hide(0);
        InfoUI.Here?.Hide(0);
    }

    readonly HashSet<string> _opened = [];

    /// <summary>Opens the tabs in sight, one after another, that have not been opened before. Gives their names.</summary>
    public IEnumerable<string> OpenTabs()
    {
        static IEnumerable<Behaviour> Within(SceneObject thing)
            => thing.isActive ? thing.children.SelectMany(Within).Concat(thing.behaviours) : [];
        foreach (var part in Within(Canvas.Main!.owner).ToList())
        {
            (string Name, Action Open)? tab = part switch
            {
                QimTabItem one => (one.titleText.text, one.OnPress),
                QimTabItem2 one => (one.titleText.text, one.OnPress),
                QimTabItem3 one => (one.titleText.text, one.OnPress),
                CustomTabBarItem one => (one.text.text, one.OnPress),
                InventoryItemTypeButton one => (one.text.text, one.OnPress),
                _ => null,
            };
            if (tab is not var (name, open) || !part.IsAlive() || !IsInSight(part.rect) || !_opened.Add($"{part.owner.path} {name}")) continue;
            open();
            yield return name;
        }
    }

    static bool IsInSight(CanvasRect rect)
        => rect.OnScreen(0.5f, 0.5f) is var at && Canvas.Under(at) is { } top && (top == rect.owner || top.path.StartsWith(rect.owner.path));
}
