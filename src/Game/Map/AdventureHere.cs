using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Looks for free ground around the player where an adventure would fit.</summary>
public sealed class AdventureHereController : SingletonBehaviour<AdventureHereController>
{
    bool canExplore;
    float autoScanTime, scanWhenCellIdChangedTime;
    ulong? lastS2CellId;

    static mAdventureHereSetting Area => AppConfig.adventureHereSetting;
    static float HalfDiagonal(float size) => (float)(Math.Sqrt(2.0 * size * size) * 0.5);
    public float minRadius => HalfDiagonal(Area.zoneMinSize);
    public float maxRadius => HalfDiagonal(Area.zoneMaxSize);

    public void StartExplore()
    {
        (canExplore, lastS2CellId) = (true, null);
        if (ViewModel.Instance.adventureHereSettings?.autoScan == true) Explore();
    }

    protected override void Frame()
    {
        if (!canExplore || ViewModel.Instance.adventureHereSettings is not { } settings || !ApiService.IsLoggedIn) return;
        if (settings.autoScan && (autoScanTime += Host.Current.delta) > settings.autoScanInterval)
        {
            Explore();
            return;
        }
        if (!settings.scanWhenCellIdChanged) return;
        scanWhenCellIdChangedTime += Host.Current.delta;
        var cell = VectorMapController.HasInstance ? VectorMapController.Instance.currentS2CellId : null;
        if (cell is not null && cell != lastS2CellId && scanWhenCellIdChangedTime > settings.scanWhenCellIdChangedInterval) Explore();
    }

    public void Explore()
    {
        if (MainSceneCore.IsBusy) return;
        (autoScanTime, scanWhenCellIdChangedTime) = (0, 0);
        lastS2CellId = VectorMapController.HasInstance ? VectorMapController.Instance.currentS2CellId : null;
        Common.Delay(1500, () => ViewModel.Instance.GetAdventureHereData(GetPoints(), data =>
        {
            if (ScanEffect.HasInstance) ScanEffect.Instance.ScanEffectGo();
            Common.Delay(2500, () => AdventureHereUI.Instance.Show(data));
        }));
    }

    /// <summary>One point for each area of a square grid without its corners, where there is room.</summary>
    public List<JsonObject> GetPoints()
    {
        var (points, count) = (new List<JsonObject>(), Area.areaCount);
        for (var i = 0; i < count; i++)
            for (var j = 0; j < count; j++)
            {
                if ((i == 0 || i == count - 1) && (j == 0 || j == count - 1)) continue;
                float x = (i - (count - 1) * 0.5f) * (Area.areaSpace + Area.areaSize), z = (j - (count - 1) * 0.5f) * (Area.areaSpace + Area.areaSize);
                var large = GetPoint(maxRadius, x, z);
                if ((large ?? GetPoint(minRadius, x, z)) is not { } found) continue;
                var size = large is null ? Area.zoneMinSize : Area.zoneMaxSize;
                var (lat, lng) = VectorMapController.Instance.GetLatLngByVector3(found);
                points.Add(new() { ["x"] = size, ["y"] = size, ["latitude"] = (float)lat, ["longitude"] = (float)lng });
            }
        return points;
    }

    public Vector3? GetPoint(float radius, float centerX, float centerY)
    {
        var (candidates, step) = (new List<Vector3>(), radius * 0.25f);
        if (step <= 0) return null;
        for (var i = 0; i < Area.areaSize / step; i++)
            for (var j = 0; j < Area.areaSize / step; j++) candidates.Add(new(step * i - (Area.areaSize - 1) * 0.5f + centerX, 100, step * j - (Area.areaSize - 1) * 0.5f + centerY));
        candidates.Shuffle();
        foreach (var at in candidates)
            if (!VectorMapController.Instance.IsBuilt(at, radius) && !Physics.SphereCast(new(at, -Vector3.UnitY), radius, out _, 4000, 1 << Layers.MapStructure, alsoInside: true)) return at;
        return null;
    }
}

/// <summary>A ring that runs over the city.</summary>
public sealed class ScanEffect : SingletonBehaviour<ScanEffect>
{
    const float Seconds = 2.4f, Reach = 400;

    public SceneObject firstLayer = null!;

    protected override void FirstFrame() => firstLayer.SetActive(false);

    public void ScanEffectGo()
    {
        firstLayer.SetActive(true);
        SoundManager.Play2DSound("Audio/ScanRipple");
        Tween.Run(owner, 0.01f, Reach, Seconds, size => firstLayer.scale = new(size, 1, size), Ease.InQuad, () => firstLayer.SetActive(false));
    }
}

/// <summary>The adventures that the last look around has found.</summary>
public sealed class AdventureHereUI : BaseUI<AdventureHereUI>
{
    public AdventureHerePin pinTemplate = null!;
    readonly List<AdventureHerePin> pins = [];
    mAdventureHere? adventureHere;

    protected override void Created()
    {
        base.Created();
        pinTemplate.owner.SetActive(false);
        pins.Add(pinTemplate);
    }

    public void Show(mAdventureHere answer)
    {
        Show(0.3f);
        var isSame = adventureHere is { } last && last.zones.Select(zone => zone.stringData).SequenceEqual(answer.zones.Select(zone => zone.stringData));
        WidgetList.Grow(pins, answer.zones.Count);
        if (!isSame) WidgetList.HideAll(pins);
        adventureHere = answer;
        var until = TimeService.Now.AddSeconds(ViewModel.Instance.adventureHereDisappearTime);
        foreach (var (i, zone) in answer.zones.Index()) pins[i].Init(zone, until);
    }

    protected override void Frame()
    {
        foreach (var pin in pins) if (pin.pinsDisappearTime < TimeService.Now) pin.Leave();
    }

    public void OnBackMapModeFromAdventureHere() => Show(0.3f);
    public List<AdventureHerePin> GetAllPins() => pins;
}

/// <summary>One of them. Pressed, it leads down into the street.</summary>
public sealed class AdventureHerePin : Behaviour
{
    const float Height = 24;

    public CustomRawImage rewardImage = null!;
    public Text nameText = null!;
    public CanvasGroup content = null!;
    mAdventureHereZone? zone;
    Vector3 _place;

    public DateTime? pinsDisappearTime { get; private set; }

    public void Init(mAdventureHereZone zone, DateTime until)
    {
        if (!zone.isActive())
        {
            owner.SetActive(false);
            return;
        }
        if (this.zone?.stringData == zone.stringData && owner.active) return;
        (this.zone, pinsDisappearTime) = (zone, until);
        owner.SetActive(true);
        nameText.text = zone.name ?? "";
        switch (zone.type)
        {
            case "monster": rewardImage.SetMonsterImage(zone.target.FirstOrDefault()?.monsterName); break;
            case "prop": rewardImage.SetPropImage(zone.target.FirstOrDefault()?.propName); break;
            default: rewardImage.SetItemImage(DataCollection.GetItemById(zone.playgroundRewards.FirstOrDefault()?.rewardID)); break;
        }
        Tween.Run(owner, 0, 1, 0.75f, alpha => content.alpha = alpha);
    }

    protected override void Frame()
    {
        if (zone is null || Camera.Main is not { } eye || !VectorMapController.HasInstance) return;
        _place = VectorMapController.Instance.GetVector3ByLatLng(zone.latitude, zone.longitude) with { Y = Height };
        rect.screenPosition = InSight(eye.OnScreen(_place));
    }

    /// <summary>What lies outside the view waits at its edge, clear of the buttons.</summary>
    static Vector2 InSight(Vector3 point)
    {
        var canvas = Canvas.Main!;
        var (size, unit) = (canvas.pixels, canvas.pixelsPerUnit);
        if (point.Z <= 0) point = new(size.X - point.X, 0, 0);
        return new(Math.Clamp(point.X, 44 * unit, size.X - 44 * unit), Math.Clamp(point.Y, 205 * unit, size.Y - 150 * unit));
    }

    public void Leave()
    {
        pinsDisappearTime = null;
        Tween.Run(owner, content.alpha, 0, 0.3f, alpha => content.alpha = alpha, done: () => owner.SetActive(false));
    }

    public void OnPress()
    {
        if (zone is null || MainSceneCore.IsBusy) return;
        Leave();
        AnalyticsService.EnterAdventureHere();
        ViewModel.Instance.StartZone(zone.key ?? "");
        MainSceneCore.Handle!.RequestSwitchToStreetMode(zone);
    }
}
