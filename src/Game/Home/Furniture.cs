using System.Numerics;

namespace Streetlore;

/// <summary>A piece of furniture in the room: its pivot, its model and its music.</summary>
public sealed class FurnitureObj : Behaviour
{
    /// <summary>Moves when the piece turns, so that it stays over its cells.</summary>
    public SceneObject rota = null!;
    public SceneObject model = null!;
    public Animator? ani;
    public string? _id;
    public SceneObject? mesh;
    public MusicData? musicData;
    public bool isPlaying;
    public readonly List<SceneObject> seats = [];
}

/// <summary>What is known about a piece.</summary>
public sealed class BoxHomeObject : Behaviour { public BoxHomeObjData homeObjData = null!; }

/// <summary>Where a citizen can sit, lie or lean, and how.</summary>
public sealed class BoxHomeFurnitureObjMeshPoint : Behaviour { public List<string> aniType = []; }

public static class BoxHomeFurnitureRota
{
    /// <summary>By a quarter, as the piece itself turns.</summary>
    public static List<List<int>> RotateMatrix(List<List<int>> space)
        => space.Count == 0 ? [] : Enumerable.Range(0, space[0].Count).Select(k => Enumerable.Range(0, space.Count).Select(i => space[space.Count - 1 - i][k]).ToList()).ToList();

    public static void Rota(BoxHomeSetupManager setup, SceneObject piece)
    {
        var data = piece.Get<BoxHomeObject>()!.homeObjData;
        data.space = RotateMatrix(data.space);
        piece.angles = new(0, MathF.Round(piece.angles.Y / 90 + 1) * 90 % 360, 0);
        piece.Get<FurnitureObj>()!.rota.worldPosition += new Vector3(0, 0, (data.space[0].Count - 1) * setup.UNIT);
    }

    /// <summary>Goes on until it fits, at the latest as it stood before.</summary>
    public static void RotaWithPosition(BoxHomeSetupManager setup, SceneObject piece)
    {
        var data = piece.Get<BoxHomeObject>()!.homeObjData;
        setup.RemoveHomeSpace(data, false);
        float x = piece.worldPosition.X * setup.SCALE_BY_UNIT, z = piece.worldPosition.Z * setup.SCALE_BY_UNIT;
        for (var turns = 0; turns < 4; turns++)
        {
            Rota(setup, piece);
            if (!setup.CheckHomeSpace(x, z, data.space)) continue;
            piece.worldPosition = setup.PlaceHomeSpace(data.space, x, z);
            break;
        }
        setup.SetHomeSpace(piece);
    }
}

/// <summary>Makes pieces and clears them away.</summary>
public static class BoxHomeFurnitureSpawn
{
    const string Template = "home/Furniture";

    public static void SpawnHomeObjs(BoxHomeSetupManager setup, List<BoxHomeObjData> list)
    {
        foreach (var data in list)
        {
            data.space = BoxHomeTools.GetFurnitureSpace(data._id);
            SpawnHomeObj(setup, data);
        }
        setup.currentObj = null;
        BoxHomeManager.Instance.charactor.SetupCharactor();
    }

    /// <summary>A piece without a model keeps its place in the list: saving must not lose it.</summary>
    public static SceneObject? SpawnHomeObj(BoxHomeSetupManager setup, BoxHomeObjData data)
    {
        var item = DataCollection.GetItemById(data._id)?.properties?.furnitureData;
        if (item is null || Content.Current.Find(item.itemAddress ?? "") is not { } template)
        {
            Log.Warn($"There is no furniture \"{item?.itemAddress ?? data._id}\".");
            setup.homeObjDatas.Add(data);
            return null;
        }
        var piece = InstantiateFurnitureObj(setup, data, template.Make(), item);
        piece.worldPosition = new(data.posX, data.posH, data.posZ);
        for (var left = data.rota; left > 0; left -= 90) BoxHomeFurnitureRota.Rota(setup, piece);
        setup.AddHomeSpace(piece.Get<BoxHomeObject>()!);
        return piece;
    }

    static SceneObject InstantiateFurnitureObj(BoxHomeSetupManager setup, BoxHomeObjData data, SceneObject mesh, mItemFurnitureData item)
    {
        var piece = Content.Current[Template].Make(setup.furnitureContent);
        var furniture = piece.Get<FurnitureObj>()!;
        piece.name = mesh.name;
        piece.tag = "HomeObj";
        mesh.SetParent(furniture.model);
        (mesh.position, mesh.angles, mesh.scale) = (item.tuningPosition, item.tuningRotation, item.tuningScale == default ? Vector3.One : item.tuningScale);
        furniture._id = data._id;
        furniture.mesh = mesh;
        furniture.musicData = item.musicData?.songTracks.Count > 0 ? item.musicData : null;
        mesh.Add<Collider>();
        Collect(mesh, furniture.seats);
        piece.Add(new BoxHomeObject { homeObjData = data });
        return piece;
    }

    static void Collect(SceneObject thing, List<SceneObject> seats)
    {
        if (thing.Get<BoxHomeFurnitureObjMeshPoint>() is not null) seats.Add(thing);
        foreach (var child in thing.children) Collect(child, seats);
    }

    /// <summary>One more, at once in the player's hand.</summary>
    public static void SpawnByPos(BoxHomeSetupManager setup, mItemBlueprint item, Vector3 place)
    {
        var data = BoxHomeTools.GetBoxHomeObjData(item._id);
        (data.posX, data.posH, data.posZ) = (place.X, place.Y, place.Z);
        setup.currentObj = SpawnHomeObj(setup, data);
        if (setup.currentObj is not null) setup.realTransform.worldPosition = place;
        setup.ShowButtons("idle");
    }

    public static void DestoryFurnitureContentObj(BoxHomeSetupManager setup)
    {
        BoxHomeManager.Instance.charactor.DestoryPointsObj();
        BoxHomeManager.Instance.charactor.furniturePoint.Clear();
        foreach (var piece in setup.furnitureContent.children.ToList())
        {
            piece.SetActive(false);
            piece.Destroy();
        }
    }
}
