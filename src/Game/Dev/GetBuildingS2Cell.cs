/*
 * Lays a grid of PointInPolyChecker objects over the bounds of its collider and sorts those inside
 * by the cell they report. FirstFrame resets the state and starts Generate, which orders the
 * points, waits until the orders are answered, tests the points, asks for the cells of the inside
 * ones and lets Group gather them. The work is spread over frames, so checkers and s2CellGroup
 * grow while others may read them; checkedComplete turns true only at the end. GenerateJson writes
 * whatever has been gathered when it is called.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>
/// Finds the cells of the earth that a building covers: lays points over it, looks which of them are inside, asks the server
/// for their cells, and writes these down. Its object carries the collider of the building, on the layer of houses.
/// </summary>
public sealed class GetBuildingS2Cell : Behaviour
{
    const int ABreathEvery = 100;
    const float Height = 1;

    /// <summary>From one point to the next, in metres.</summary>
    public float checkDistance = 1.3f;
    public string BuildingName = "";

    public List<PointInPolyChecker> checkers { get; private set; } = [];
    public OrderedDictionary<string, List<PointInPolyChecker>> s2CellGroup { get; private set; } = [];
    public bool checkedComplete { get; private set; }
    /// <summary>
    /// Orders sent and orders answered; Generate goes on when the two are equal.
    /// </summary>
    int _ordered, _arrived;

    public sealed class BuildingInformation { public string buildingName = ""; public int s2CellAmount; public List<string> s2Cell = []; }

    protected override void FirstFrame()
    {
        if (owner.Get<Collider>() is not { } collider) return;
        (checkedComplete, checkers, s2CellGroup, _ordered, _arrived) = (false, [], [], 0, 0);
        Log.Note("Start Gen PIP Checker");
        StartRoutine(Generate(collider));
    }

    IEnumerator Generate(Collider collider)
    {
        var (min, max, d) = (collider.bounds.Low, collider.bounds.High, checkDistance);
        yield return null;
        // The grid starts one step before the low edge, and its limit is two steps past the high
        // one, so the last column lies more than one step outside. With a width of 10 and a step
        // of 1.3 the offsets run from -1.3 to 11.7, eleven columns. checkDistance must be above
        // zero, or the loops never end.
        var (left, right, down, up) = (min.X - d, max.X + 2 * d, min.Z - d, max.Z + 2 * d);
        Assets.Load<Template>(nameof(PointInPolyChecker));
        for (var x = -d; min.X + x <= right; x += d)
        {
            for (var z = -d; min.Z + z <= up; z += d)
                Order(new(min.X + x, Height, min.Z + z), point => point.Setup(up, right, down, left, owner, d));
            yield return null;
        }
        yield return Wait.Seconds(0.5f);
        yield return Wait.Until(() => _arrived == _ordered);

        yield return Wait.PhysicsStep;
        foreach (var (i, point) in checkers.Index())
        {
            point.progressed = true;
            point.RightTrack(1 << (int)Layer.GoogleMapStructure);
            point.UpdateMaterial();
            // Gives a frame back after the 100th point, the 200th and so on.
            if (i % ABreathEvery == ABreathEvery - 1) yield return null;
        }
        foreach (var point in checkers) if (point.inside) yield return StartRoutine(point.CheckS2Cell());
        yield return StartRoutine(Group());
        Log.Note($"Number of S2 Cell Assigned For Building: {s2CellGroup.Count}");
        checkedComplete = true;
    }

    void Order(Vector3 at, Action<PointInPolyChecker> setUp)
    {
        _ordered++;
        Scenes.Instantiate(nameof(PointInPolyChecker)).Completed += load =>
        {
            // Counted before any check, so that a failed load is answered too; otherwise Generate
            // would wait forever.
            _arrived++;
            if (load.made is not { } made) return;
            // The building may be gone by the time its point arrives, and the new object would
            // then be left behind in the scene.
            if (!this.IsAlive())
            {
                made.Destroy();
                return;
            }
            made.worldPosition = at;
            if (made.Get<PointInPolyChecker>() is not { } point) return;
            setUp(point);
            // Points stand in order of arrival, which need not be the order of the grid.
            checkers.Add(point);
        };
    }

    /// <summary>Each cell gets a colour of its own; points whose cell nobody knows belong to none.</summary>
    IEnumerator Group()
    {
        var count = 0;
        foreach (var point in checkers)
        {
            if (!point.inside) point.AssignColor(SKColors.Black);
            else if (point.s2Cell is { } cell)
            {
                // The dictionary keeps the order of insertion, so the written file lists the cells
                // in the order in which their first point was met.
                if (!s2CellGroup.TryGetValue(cell, out var group)) s2CellGroup[cell] = group = [];
                group.Add(point);
                if (++count % ABreathEvery == 0) yield return null;
            }
        }
        foreach (var group in s2CellGroup.Values)
        {
            // From 128 up, so that no cell comes near the black of the points outside.
            static byte Bright() => (byte)Chance.Range(128, 255f);
            var color = new SKColor(Bright(), Bright(), Bright());
            foreach (var point in group) point.AssignColor(color);
            yield return null;
        }
    }

    /// <summary>
    /// The folder must exist, since WriteAllText makes none; BuildingCellsDesk.Write creates it
    /// first. A file of the same name is replaced, and a failure to write is logged, not thrown.
    /// </summary>
    public void GenerateJson()
    {
        var path = $"Jsons/NFT/{BuildingName}.json";
        try
        {
            var text = Json.Write(new BuildingInformation
            {
                buildingName = BuildingName,
                s2CellAmount = s2CellGroup.Count,
                s2Cell = [.. s2CellGroup.Keys],
            });
            File.WriteAllText(path, text + "\n");
            Log.Note("S2Cell Data Complete at: " + path);
            Log.Note(text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Warn("Json Gen Failed: " + e.Message);
        }
    }
}
