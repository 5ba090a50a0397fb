/*
 * Decides when to look for adventures, chooses the spots to offer the server, and plays the scan
 * ring when it answers with some. StartExplore opens the gate; from then on Frame calls Explore on
 * a timer or when the player enters another map cell. Explore waits, sends the points from
 * GetPoints, starts the ring on an answer with zones, waits again and hands the answer to
 * AdventureHereUI. ViewModel.finds is the shared state that tells whether other finds have come in
 * between.
 */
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
    public float areaSize => Area.areaSize;
    public int areaCount => Area.areaCount;
    public float areaSpace => Area.areaSpace;
    public float zoneMinSize => Area.zoneMinSize;
    public float zoneMaxSize => Area.zoneMaxSize;
    /// <summary>
    /// Radius of the circle around a square zone, so a free circle has room for its corners: size
    /// 10 gives about 7.07.
    /// </summary>
    static float HalfDiagonal(float size) => (float)(Math.Sqrt(2.0 * size * size) * 0.5);
    public float minRadius => HalfDiagonal(zoneMinSize);
    public float maxRadius => HalfDiagonal(zoneMaxSize);

    /// <summary>
    /// Forgetting the cell makes the first one known count as a change, so without autoScan a scan
    /// still follows once the cell interval has passed.
    /// </summary>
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
            // The return skips the cell check, as Explore has just reset both timers.
            Explore();
            return;
        }
        if (!settings.scanWhenCellIdChanged) return;
        // Runs on while the player stays in one cell, so crossing a border after the interval can
        // start a scan at once.
        scanWhenCellIdChangedTime += Host.Current.delta;
        var cell = VectorMapController.Here?.currentS2CellId;
        if (cell is null || cell == lastS2CellId || scanWhenCellIdChangedTime <= settings.scanWhenCellIdChangedInterval) return;
        // New ones would take the place of what has been paid for, and behind a page nobody sees them come.
        if (!ViewModel.Instance.hasFinds && !ArrowKeys.isPageInFront) Explore();
    }

    public void Explore()
    {
        // Leaves before the timers are reset, so a scan that fell due while busy is tried again in
        // a later frame.
        if (MainSceneCore.IsBusy) return;
        (autoScanTime, scanWhenCellIdChangedTime) = (0, 0);
        lastS2CellId = VectorMapController.Here?.currentS2CellId;
        // Kept to compare after both waits: if finds has changed by then, this answer is dropped
        // rather than put over the newer one.
        var known = ViewModel.Instance.finds;
        Common.Delay(1500, () => ViewModel.Instance.GetAdventureHereData(GetPoints(), data =>
        {
            if (!this.IsAlive() || data.zones.Count == 0) return;       // the player may have left the map meanwhile
            ScanEffect.Here?.ScanEffectGo();
            Common.Delay(2500, () =>
            {
                var hasAskedMeanwhile = ViewModel.Instance.finds != known;
                if (this.IsAlive() && !hasAskedMeanwhile) AdventureHereUI.Instance.Show(data);
            });
        }, isUnasked: true));
    }

    /// <summary>One point for each area of a square grid without its corners, where there is room.</summary>
    public List<AdventureHerePoint> GetPoints()
    {
        var (points, count) = (new List<AdventureHerePoint>(), areaCount);
        for (var i = 0; i < count; i++)
            for (var j = 0; j < count; j++)
            {
                // A count of 4 leaves 12 of 16 areas, and 3 leaves 5 of 9; with 1 or 2 all are
                // corners and the list is empty.
                if ((i == 0 || i == count - 1) && (j == 0 || j == count - 1)) continue;
                // Centres the grid on zero: with 3 areas of size 100 and a space of 20, the
                // centres lie at -120, 0 and 120.
                float x = (i - (count - 1) * 0.5f) * (areaSpace + areaSize), z = (j - (count - 1) * 0.5f) * (areaSpace + areaSize);
                // The large zone is tried first and the small one where it finds no room; an area
                // with room for neither gives no point.
                var large = GetPoint(maxRadius, x, z);
                if ((large ?? GetPoint(minRadius, x, z)) is not { } found) continue;
                var size = large is null ? zoneMinSize : zoneMaxSize;
                var (lat, lng) = VectorMapController.Instance.GetLatLngByVector3(found);
                points.Add(new() { x = size, y = size, latitude = (float)lat, longitude = (float)lng });
            }
        return points;
    }

    /// <summary>
    /// Tries spots a quarter radius apart across the area and returns one whose circle is free of
    /// houses, or null. Size 100 and radius 20 give a step of 5 and 400 candidates.
    /// </summary>
    public Vector3? GetPoint(float radius, float centerX, float centerY)
    {
        var (candidates, step) = (new List<Vector3>(), radius * 0.25f);
        // A radius of zero would never advance the loops below.
        if (step <= 0) return null;
        for (var i = 0; i < areaSize / step; i++)
            for (var j = 0; j < areaSize / step; j++)
                candidates.Add(new(step * i - (areaSize - 1) * 0.5f + centerX, 100, step * j - (areaSize - 1) * 0.5f + centerY));
        // The first free spot wins, so without shuffling the zones would gather at one edge of
        // their areas.
        candidates.Shuffle();
        foreach (var at in candidates)
            if (VectorMapController.Instance.houses.IsFree(at, radius)) return at;
        return null;
    }
}

/// <summary>A ring that runs over the city, faster and faster.</summary>
public sealed class ScanEffect : SingletonBehaviour<ScanEffect>
{
    /// <summary>It never gets to its full size: the ring is long out of sight by then.</summary>
    const float FullSize = 80000, Start = 1, Duration = 17, ShownPart = 0.2f;

    public SceneObject firstLayer = null!;
    public Sound? soundClip;
    Routine? _running;

    protected override void FirstFrame()
    {
        owner.worldPosition = default;
        firstLayer.SetActive(false);
    }

    public void ScanEffectGo()
    {
        firstLayer.SetActive(true);
        firstLayer.scale = default;
        SoundManager.Play2DSound(soundClip);
        // Two routines growing the same ring would speed it up and hide it early, so the old one
        // stops first.
        _running?.Stop();
        _running = StartRoutine(Grow());
    }

    IEnumerator Grow()
    {
        // Runs from 1 to 3.4, which is 17 times 0.2. Starting above zero gives the first step some
        // size.
        for (var elapsed = Start; elapsed < Duration * ShownPart;)
        {
            var t = elapsed / Duration;
            elapsed += Host.Current.delta;
            // Each frame covers a share of the way still left to FullSize. The share follows a
            // circular curve, from about 0.0017 at the start to about 0.02 at the end; the first
            // step is about 138.
            firstLayer.scale = new(float.Lerp(firstLayer.scale.X, FullSize, 1 - MathF.Sqrt(1 - t * t)));
            yield return null;
        }
        firstLayer.SetActive(false);
    }
}
