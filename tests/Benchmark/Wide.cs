using System.Numerics;

namespace Streetlore.Benchmark;

sealed partial class MapView
{
    /// <summary>As whoever enlarges the window, once everything has found its new place.</summary>
    public void Resize(int width, int height)
    {
        Raylib_cs.Raylib.SetWindowSize(width, height);
        Settle(2);
    }

    /// <summary>How much of a core the map takes while something crosses it in the middle of the view, and nothing else flies.</summary>
    /// <param name="flyer">None for a map at rest.</param>
    public double Flying(string? flyer)
    {
        MapDecoManager.Instance.owner.SetActive(false);
        foreach (var deco in VectorMapController.Instance.mapObjectLayer.children.ToList())
            if (deco.Get<MapDeco>() is not null) deco.SetActive(false);
        if (flyer is null) return Looking();
        var thing = Content.Current[flyer].Make();
        thing.SetParent(VectorMapController.Instance.mapObjectLayer);
        var draw = _host.Draw!;
        _host.Draw = () =>
        {
            const float Speed = 4, Height = 30, Way = 24;   // metres
            var at = _host.time * Speed % (2 * Way);
            thing.worldPosition = new(MathF.Min(at, 2 * Way - at) - Way / 2, Height, 0);
            draw();
        };
        var share = Looking();
        _host.Draw = draw;
        thing.Destroy();
        return share;
    }

    /// <summary>Down into a street and up again, and into an adventure and back.</summary>
    public IEnumerable<(string What, Cost Cost)> Ways()
    {
        var finds = false;
        for (var round = 0; round < 2; round++)
        {
            ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(), found =>
            {
                AdventureHereUI.Instance.Show(found);
                finds = true;
            }, isUnasked: true);
            Until(() => finds && AdventureHereUI.Instance.GetAllPins().Exists(static pin => pin.isActive));
            Settle(1);
            SettleTips();
            yield return ("down into the street", Watch(AdventureHereUI.Instance.GetAllPins().First(static pin => pin.isActive).OnPress,
                () => MainSceneCore.Handle!.isInStreet));
            SettleTips();
            yield return ("up onto the map", Watch(MainSceneCore.Handle!.RequestEndAdventureHere, () => !MainSceneCore.IsBusy));
            Settle(1);
            yield return ("into an adventure", ToAdventure("lantern_alley", 1.5f));
            Play();
            yield return ("back to the map", ToMap(1.5f));
            Settle();
        }
    }

    /// <summary>The window down to its pixels.</summary>
    public void Shown(string file) => Save(_window.Shown(), file);
}
