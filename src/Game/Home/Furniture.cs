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

    /// <summary>From the net where the track has an address there.</summary>
    public void Play(TrackData track)
    {
        if (track.trackPath.NotEmpty()) BoxHomeManager.Instance.PlayHomeMusicByPath(track.trackPath, this);
        else if (track.addressName.NotEmpty()) BoxHomeManager.Instance.PlayHomeMusicByAddressable(track.addressName, this);
    }
}

/// <summary>What is known about a piece.</summary>
public sealed class BoxHomeObject : Behaviour { public BoxHomeObjData homeObjData = null!; }

/// <summary>A model on which citizens find a place.</summary>
public sealed class BoxHomeFurnitureObjMesh : Behaviour { public List<BoxHomeFurnitureObjMeshPoint> point = []; }

/// <summary>Where a citizen can sit, lie or lean, and how.</summary>
public sealed class BoxHomeFurnitureObjMeshPoint : Behaviour
{
    public List<string> aniType = [];
    public SceneObject point => owner;
}

/// <summary>Turns pieces, and the cells that they take.</summary>
public sealed class BoxHomeFurnitureRota : Behaviour
{
    BoxHomeSetupManager setup = null!;

    public void Init() => setup ??= BoxHomeManager.Instance.setup;

    /// <summary>By a quarter, as the piece itself turns.</summary>
    public static List<List<int>> RotateMatrix(List<List<int>> space)
        => space.Count == 0 ? [] : Enumerable.Range(0, space[0].Count)
            .Select(k => Enumerable.Range(0, space.Count).Select(i => space[space.Count - 1 - i][k]).ToList()).ToList();

    public void Rota(SceneObject piece)
    {
        BoxHomeLog.Log("Rota");
        var data = piece.Get<BoxHomeObject>()!.homeObjData;
        data.space = RotateMatrix(data.space);
        piece.angles = new(0, MathF.Round(piece.angles.Y / 90 + 1) * 90 % 360, 0);
        piece.Get<FurnitureObj>()!.rota.worldPosition += new Vector3(0, 0, (data.space[0].Count - 1) * setup.UNIT);
    }

    public void RotaWithAngel(SceneObject piece, float angle) { for (; angle > 0; angle -= 90) Rota(piece); }

    /// <summary>Goes on until it fits, at the latest as it stood before.</summary>
    /// <param name="resetBool">It still lies on the floor plan.</param>
    public void RotaWithPosition(SceneObject piece, bool resetBool)
    {
        var data = piece.Get<BoxHomeObject>()!.homeObjData;
        if (resetBool) setup.RemoveHomeSpace(data, false);
        float x = piece.worldPosition.X * setup.SCALE_BY_UNIT, z = piece.worldPosition.Z * setup.SCALE_BY_UNIT;
        for (var turns = 0; turns < 4; turns++)
        {
            Rota(piece);
            if (!setup.CheckHomeSpace(x, z, data.space)) continue;
            piece.worldPosition = setup.PlaceHomeSpace(data.space, x, z);
            break;
        }
        setup.SetHomeSpace(piece);
    }
}

/// <summary>Makes pieces, each when its model has come, and clears them away.</summary>
public sealed class BoxHomeFurnitureSpawn : Behaviour
{
    BoxHomeSetupManager setup = null!;
    public Template furnitureGo = null!;
    /// <summary>How many of the room's pieces are there; those without a model count, too.</summary>
    public int loadingObjCount { get; private set; }
    public bool isLoading { get; private set; }
    int _room;

    public void Init() => setup ??= BoxHomeManager.Instance.setup;

    public static BoxHomeObjData GetBoxHomeObjData(mItemBlueprint item) => BoxHomeTools.GetBoxHomeObjData(item._id);

    public void SpawnHomeObjs(List<mBoxHomeFurnitureData> list) => SpawnHomeObjs(list.ConvertAll(piece => new BoxHomeObjData
    {
        _id = piece.data.itemID, rota = piece.data.rota, posX = piece.data.posX, posH = piece.data.posY, posZ = piece.data.posZ,
    }));

    public void SpawnHomeObjs(List<BoxHomeObjData> list)
    {
        (loadingObjCount, isLoading) = (0, list.Count > 0);
        BoxHomeLog.LogHomeObjDatas(list);
        foreach (var data in list)
        {
            setup.realTransform.worldPosition = new(data.posX, data.posH, data.posZ);
            data.space = BoxHomeTools.GetFurnitureSpace(data._id);
            SpawnHomeObj(data, false, list.Count, BoxHomeManager.Instance.charactor.SetupCharactor);
        }
        if (list.Count == 0) BoxHomeManager.Instance.charactor.SetupCharactor();
    }

    /// <summary>A piece without a model keeps its place in the list: saving must not lose it. One that comes too late stays away.</summary>
    public void SpawnHomeObj(BoxHomeObjData data, bool setCurrent, int loadingCount, Action? OnCompleteSpawnHomeObj)
    {
        var (room, address) = (_room, DataCollection.GetItemById(data._id)?.properties?.furnitureData?.itemAddress);
        AddressableService.Load<Template>(address ?? "", model => Arrive(() => Place(data, model.Make(), setCurrent)), _ => Arrive(() =>
        {
            Log.Warn($"There is no furniture \"{address ?? data._id}\".");
            if (!setCurrent) setup.homeObjDatas.Add(data);
        }));

        void Arrive(Action put)
        {
            if (!this.IsAlive() || room != _room) return;
            put();
            if (++loadingObjCount != loadingCount) return;
            (loadingObjCount, isLoading) = (0, false);
            OnCompleteSpawnHomeObj?.Invoke();
        }
    }

    void Place(BoxHomeObjData data, SceneObject mesh, bool setCurrent)
    {
        var piece = InstantiateFurnitureObj(data, mesh);
        setup.currentObj = setCurrent ? piece : null;
        piece.tag = "HomeObj";
        piece.worldPosition = new(data.posX, data.posH, data.posZ);
        setup.furnitureRota.RotaWithAngel(piece, data.rota);
        setup.AddHomeSpace(piece.Get<BoxHomeObject>()!);
        setup.ShowButtons(PieceButtons.idle);
        if (setCurrent) BoxHomeInventoryUI.Here?.Refresh();
    }

    SceneObject InstantiateFurnitureObj(BoxHomeObjData data, SceneObject mesh)
    {
        var piece = furnitureGo.Make(setup.furnitureContent);
        var (furniture, item) = (piece.Get<FurnitureObj>()!, DataCollection.GetItemById(data._id)!.properties!.furnitureData!);
        furniture.mesh = mesh;
        furniture.musicData = item.musicData?.songTracks.Count > 0 ? item.musicData : null;
        furniture._id = data._id;
        piece.name = mesh.name;
        mesh.SetParent(furniture.model);
        mesh.position = item.tuningPosition;
        mesh.angles = item.tuningRotation;
        mesh.scale = item.tuningScale == default ? Vector3.One : item.tuningScale;
        mesh.Add<Collider>();
        piece.Add(new BoxHomeObject { homeObjData = data });
        return piece;
    }

    /// <summary>One more, at once in the player's hand.</summary>
    public void SpawnByPos(mItemBlueprint item)
    {
        var data = GetBoxHomeObjData(item);
        if (setup.FirstFree(data.space) is not { } place)
        {
            BoxHomeManager.Instance.Confirm("BoxHome__setup_full_title".Tr(), "BoxHome__setup_full_content".Tr(), "ok".Tr(), null);
            return;
        }
        setup.realTransform.worldPosition = place;
        (data.posX, data.posH, data.posZ) = (place.X, place.Y, place.Z);
        SpawnHomeObj(data, true, 999, null);
    }

    public void DestoryFurnitureContentObj()
    {
        _room++;
        BoxHomeManager.Instance.charactor.DestoryPointsObj();
        BoxHomeManager.Instance.charactor.furniturePoint.Clear();
        foreach (var piece in setup.furnitureContent.children.ToList())
        {
            piece.SetActive(false);                         // it is there until the end of the frame
            piece.Destroy();
        }
    }
}
