using System.Numerics;

namespace Streetlore;

/// <summary>Where a piece of furniture stands, how it is turned, and which cells it takes.</summary>
public sealed class BoxHomeObjData
{
    public string? _id;
    public float posX, posH, posZ;
    public int rota;
    /// <summary>How high each cell reaches; 0 is free, and on what lies below 0 nothing may stand.</summary>
    public List<List<int>> space = [];

    public BoxHomeObjData Copy()
        => new() { _id = _id, posX = posX, posH = posH, posZ = posZ, rota = rota, space = space.ConvertAll(row => row.ToList()) };

    public bool StandsLike(BoxHomeObjData other)
        => (_id, posX, posH, posZ, rota) == (other._id, other.posX, other.posH, other.posZ, other.rota);
}

public static class BoxHomeTools
{
    /// <summary>The box around an item's cells.</summary>
    public static List<List<int>> GetFurnitureSpace(List<SpaceIndex> cells)
    {
        var rows = 1 + cells.Select(cell => cell.x).DefaultIfEmpty().Max();
        var columns = 1 + cells.Select(cell => cell.z).DefaultIfEmpty().Max();
        var space = Enumerable.Range(0, rows).Select(_ => Enumerable.Repeat(0, columns).ToList()).ToList();
        foreach (var cell in cells)
            if (cell.x >= 0 && cell.z >= 0) space[cell.x][cell.z] = cell.h;
        return space;
    }

    public static List<List<int>> GetFurnitureSpace(string? id)
        => GetFurnitureSpace(DataCollection.GetItemById(id)?.properties?.furnitureData?.useSpace ?? []);

    public static BoxHomeObjData GetBoxHomeObjData(string? id) => new() { _id = id, space = GetFurnitureSpace(id) };

    public static List<mBoxHomeFurnitureData> GetmBoxHomeFurnitureData(List<BoxHomeObjData> list)
        => list.ConvertAll(piece => new mBoxHomeFurnitureData
    {
        itemID = piece._id, data = new() { itemID = piece._id, rota = piece.rota, posX = piece.posX, posY = piece.posH, posZ = piece.posZ },
    });

    /// <summary>How far one gets over a floor while the pointer goes from here to there.</summary>
    public static Vector3 WayOver(float floor, Vector2 from, Vector2 to)
    {
        return Below(from) is { } here && Below(to) is { } there ? there - here : default;

        Vector3? Below(Vector2 pointer)
        {
            var sight = Camera.Main!.RayThrough(pointer);
            return sight.direction.Y < 0 ? sight.origin + sight.direction * ((floor - sight.origin.Y) / sight.direction.Y) : null;
        }
    }

    /// <summary>Puts signs and buttons over what is seen there. None of them leaves the window, which may be wider than the game.</summary>
    /// <param name="half">Their width to each side, in canvas units.</param>
    public static void PutOver(CanvasRect signs, Vector3 seen, float half)
    {
        if (seen.Z < 0) return;
        var (device, margin) = (Device.Current, half * Canvas.Main!.pixelsPerUnit);
        var beside = (device.window.X - device.size.X) / 2;
        signs.screenPosition = new(Math.Clamp(seen.X, margin - beside, device.size.X + beside - margin), seen.Y);
    }

    /// <summary>The numbers below n in any order.</summary>
    public static List<int> RandomInt(int n)
    {
        var order = Enumerable.Range(0, Math.Max(n, 0)).ToList();
        order.Shuffle();
        return order;
    }

    public static mBoxHomeFdsData ToMBoxHomeFdData(mBoxOneHomeFdsData book) => new()
    {
        connections = book.connections.ConvertAll(one => new mBoxHomeFdData
        {
            _id = one._id,
            playerID = one.playerID,
            friendID = one.friendID,
            type = one.type,
            data = one.data,
            updatedAt = one.updatedAt,
            profile = one.profile,
            room = [one.room],
        }),
    };

    /// <summary>What stands highest under the finger, of those with a tag if one is wanted.</summary>
    public static Hit? RayHit(Vector2 point, float length, string tag = "")
    {
        Hit? found = null;
        if (Camera.Main is not { } eye) return found;
        foreach (var hit in Physics.RaycastAll(eye.RayThrough(point), length))
            if (hit.thing.tag != "DontRaycastHit" && (tag == "" || hit.thing.tag == tag)
                && (found is null || hit.thing.worldPosition.Y > found.Value.thing.worldPosition.Y)) found = hit;
        return found;
    }
}
