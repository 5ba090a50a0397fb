using System.Numerics;

namespace Streetlore;

/// <summary>
/// The floor of a room as cells, each as high as what stands on it. It says where a piece may go, where it comes to rest,
/// and what has changed since the room was saved.
/// </summary>
public sealed class BoxHomeSetupManager : Behaviour
{
    public SkiaSharp.SKColor GREEN = new(157, 231, 84, 155), RED = new(236, 86, 86, 155);
    /// <summary>How far a finger reaches.</summary>
    public float MAX_DISTANCE = 100;

    public BoxHomeFurnitureRota furnitureRota = null!;
    public BoxHomeFurnitureSpawn furnitureSpawn = null!;
    public BoxHomeFurnitureControl furnitureControl => Home.UI.furnitureControl;
    public SceneObject furnitureContent = null!;
    /// <summary>Follows the finger freely, while the piece goes from cell to cell.</summary>
    public SceneObject realTransform = null!;
    /// <summary>Shows the cells below a piece that is being moved.</summary>
    public SceneObject currentEditTransform = null!;
    public string tile = "home/Tile";

    public int MAX_X_SPACE, MAX_Z_SPACE, MAX_H_SPACE;
    public float UNIT = 0.25f;

    public List<List<int>> homeSpace = [];
    public List<BoxHomeObjData> homeObjDatas = [], _homeObjDatas = [];
    public SceneObject? currentObj;
    /// <summary>Where the finger was in the last frame.</summary>
    public Vector2 mPos;
    readonly List<List<SceneObject>> _tiles = [];
    Vector3 startDragPos;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    public int SCALE_BY_UNIT => (int)MathF.Round(1 / UNIT);
    static int Even(float value) => (int)MathF.Round(value);
    int Down(float value) => (int)MathF.Floor(value * SCALE_BY_UNIT + 0.0001f);

    // ---- the room

    public void Init()
    {
        furnitureRota.Init();
        furnitureSpawn.Init();
        furnitureControl.Init();
        Home.control.SetSpaceShipWallByViewCamIndex();
        SetupHome();
    }

    /// <summary>As the server knows it, or as the records say.</summary>
    public void SetupHome(List<BoxHomeObjData>? list = null)
    {
        var room = Home.spaceShip!.setup;
        MAX_X_SPACE = room.MAX_X_SPACE;
        MAX_Z_SPACE = room.MAX_Z_SPACE;
        MAX_H_SPACE = room.MAX_H_SPACE;
        UNIT = room.UNIT;
        furnitureSpawn.DestoryFurnitureContentObj();
        currentObj = null;
        SetCurrentEditTransform(false);
        homeObjDatas = [];
        ResetUseSpace();
        if (list is not null) furnitureSpawn.SpawnHomeObjs(list);
        else furnitureSpawn.SpawnHomeObjs(Home.shownRoom?.furnitureData ?? []);
    }

    public void ResetUseSpace()
        => homeSpace = Enumerable.Range(0, MAX_X_SPACE).Select(_ => Enumerable.Repeat(0, MAX_Z_SPACE).ToList()).ToList();

    // ---- the rule

    /// <summary>A piece that is pushed over the edge stays at it.</summary>
    (int X, int Z) Origin(float x, float z, List<List<int>> space)
    {
        static float Held(float at, int size, int room) => size + at > room ? room - size : MathF.Max(at, 0);
        return (Even(Held(x, space.Count, MAX_X_SPACE)), Even(Held(z, space.Select(row => row.Count).DefaultIfEmpty().Max(), MAX_Z_SPACE)));
    }

    /// <summary>Whether each cell of a piece may be there: all that it fills stands at the height of its first one.</summary>
    IEnumerable<(int Row, int Column, bool IsFree)> Judge(float x, float z, List<List<int>> space)
    {
        var (x0, z0) = Origin(x, z, space);
        int? height = null;
        for (var i = 0; i < space.Count; i++)
            for (var j = 0; j < space[i].Count; j++)
            {
                var isFree = false;
                if (x0 + i >= 0 && x0 + i < MAX_X_SPACE && z0 + j >= 0 && z0 + j < MAX_Z_SPACE
                    && homeSpace[x0 + i][z0 + j] is >= 0 and var below && below + Math.Abs(space[i][j]) <= MAX_H_SPACE)
                {
                    isFree = height is null || height == below || space[i][j] == 0;
                    height ??= below;
                }
                yield return (i, j, isFree);
            }
    }

    public bool CheckHomeSpace(float x, float z, List<List<int>> space) => Judge(x, z, space).All(cell => cell.IsFree);

    /// <summary>On what is below its first cell; a rug, which fills none, lies on the floor.</summary>
    public Vector3 PlaceHomeSpace(List<List<int>> space, float x, float z)
    {
        var (x0, z0) = Origin(x, z, space);
        var stands = space.Exists(row => row.Exists(cell => cell != 0));
        var height = stands && x0 >= 0 && x0 < MAX_X_SPACE && z0 >= 0 && z0 < MAX_Z_SPACE ? Math.Abs(homeSpace[x0][z0]) : 0;
        return new Vector3(x0, height, z0) * UNIT;
    }

    /// <summary>Puts a piece onto the cells, or takes it off. What is capped is kept below 0.</summary>
    public void SetSpace(List<List<int>> space, float worldX, float worldZ, bool add)
    {
        int x0 = Even(worldX * SCALE_BY_UNIT), z0 = Even(worldZ * SCALE_BY_UNIT);
        for (var i = 0; i < space.Count; i++)
            for (var j = 0; j < space[i].Count; j++)
            {
                int x = Math.Clamp(x0 + i, 0, MAX_X_SPACE - 1), z = Math.Clamp(z0 + j, 0, MAX_Z_SPACE - 1);
                var (g, f) = (homeSpace[x][z], space[i][j]);
                homeSpace[x][z] = (g >= 0, f >= 0, add) switch
                {
                    (true, true, true) => g + f,
                    (true, true, false) or (false, true, _) => g - f,
                    (true, false, true) => f - g,
                    (false, false, false) => f - g,
                    _ => g,
                };
            }
    }

    public void AddHomeSpace(BoxHomeObject piece)
    {
        homeObjDatas.Add(piece.homeObjData);
        SetHomeSpace(piece.owner);
        BoxHomeLog.LogHomeSpace(homeSpace);
    }

    public void SetHomeSpace(SceneObject piece)
    {
        var data = piece.Get<BoxHomeObject>()!.homeObjData;
        SetSpace(data.space, piece.worldPosition.X, piece.worldPosition.Z, true);
        SetHomeCurrentObjData(piece, data);
    }

    public void RemoveHomeSpace(BoxHomeObjData data, bool removeDataBool)
    {
        SetSpace(data.space, data.posX, data.posZ, false);
        if (removeDataBool) homeObjDatas.Remove(data);
    }

    public static void SetHomeCurrentObjData(SceneObject piece, BoxHomeObjData data)
    {
        data.posX = piece.worldPosition.X;
        data.posH = piece.worldPosition.Y;
        data.posZ = piece.worldPosition.Z;
        data.rota = (Even(piece.angles.Y) % 360 + 360) % 360;           // quarter turns, however they add up
    }

    // ---- who is where

    /// <summary>Only what carries nothing can be picked up.</summary>
    public bool CanSelectHomeObj(BoxHomeObjData data)
    {
        int x0 = Even(data.posX * SCALE_BY_UNIT), z0 = Even(data.posZ * SCALE_BY_UNIT), h0 = Even(data.posH * SCALE_BY_UNIT);
        for (var i = 0; i < data.space.Count; i++)
            for (var j = 0; j < data.space[i].Count; j++)
            {
                var f = data.space[i][j];
                var (x, z) = (Math.Clamp(x0 + i, 0, MAX_X_SPACE - 1), Math.Clamp(z0 + j, 0, MAX_Z_SPACE - 1));
                if (f == 0 || Math.Abs(homeSpace[x][z]) <= h0 + Math.Abs(f))
                    continue;
                BoxHomeFurnitureObject(x0, z0, h0 + Math.Abs(f))?.Get<FurnitureObj>()?.ani?.SetTrigger("rota");
                return false;
            }
        return true;
    }

    public SceneObject? BoxHomeFurnitureObject(int x, int z, int height)
    {
        foreach (var data in homeObjDatas)
        {
            int i = x - Down(data.posX), j = z - Down(data.posZ), low = Down(data.posH);
            if (i < 0 || i >= data.space.Count || j < 0 || j >= data.space[i].Count || height <= low
                || height > low + Math.Abs(data.space[i][j]))
                continue;
            if (furnitureContent.children.FirstOrDefault(piece => piece.Get<BoxHomeObject>()?.homeObjData == data) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Seats and beds on which nothing stands.</summary>
    public void ReloadFurniturePoint()
    {
        var points = Home.charactor.furniturePoint;
        points.Clear();
        foreach (var piece in furnitureContent.children)
        {
            var mesh = piece.Get<FurnitureObj>()?.mesh?.Get<BoxHomeFurnitureObjMesh>();
            if (mesh is not null && piece.Get<BoxHomeObject>()?.homeObjData is { } data && IsBare(data))
                points.AddRange(mesh.point.Select(place => place.point));
        }
    }

    bool IsBare(BoxHomeObjData data)
    {
        int x0 = Down(data.posX), z0 = Down(data.posZ), h0 = Down(data.posH);
        for (var i = 0; i < data.space.Count; i++)
            for (var j = 0; j < data.space[i].Count; j++)
                if (x0 + i >= MAX_X_SPACE || z0 + j >= MAX_Z_SPACE
                    || h0 + Math.Abs(data.space[i][j]) != Math.Abs(homeSpace[x0 + i][z0 + j]))
                    return false;
        return true;
    }

    // ---- what has changed

    public void SaveSelfData() => _homeObjDatas = homeObjDatas.ConvertAll(piece => piece.Copy());

    public bool CheckSelfData()
        => homeObjDatas.Count == _homeObjDatas.Count && homeObjDatas.Zip(_homeObjDatas).All(pair => pair.First.StandsLike(pair.Second));

    public void LoadSelfData() => SetupHome(_homeObjDatas.ConvertAll(piece => piece.Copy()));

    public int GetTempItemCountById(string? id)
        => homeObjDatas.Count(piece => piece._id == id) - _homeObjDatas.Count(piece => piece._id == id);

    public void ClickToSpawnObj(mItemBlueprint item) => furnitureSpawn.SpawnByPos(item);

    /// <summary>The first place where a piece can stand; none in a full room.</summary>
    public Vector3? FirstFree(List<List<int>> space)
    {
        for (var x = 0; x < MAX_X_SPACE; x++)
            for (var z = 0; z < MAX_Z_SPACE; z++)
                if (CheckHomeSpace(x, z, space)) return PlaceHomeSpace(space, x, z);
        return null;
    }

    // ---- a piece under the finger

    List<List<int>> CurrentSpace => currentObj!.Get<BoxHomeObject>()!.homeObjData.space;
    (float X, float Z) Cell => (realTransform.worldPosition.X * SCALE_BY_UNIT, realTransform.worldPosition.Z * SCALE_BY_UNIT);

    /// <summary>Edit mode: whatever can be picked up is. Else it says what it has to say.</summary>
    public void OnCurrentObjEnter(Vector2 pointer)
    {
        var hit = BoxHomeTools.RayHit(pointer, MAX_DISTANCE);
        if (Home.stage == BoxHomeManager.stageType.edit) Select(hit?.thing);
        else if (hit is { } touched) React(touched);
    }

    void Select(SceneObject? thing)
    {
        currentObj = thing is { tag: "HomeObj" } && thing.Get<BoxHomeObject>() is { } piece && CanSelectHomeObj(piece.homeObjData)
            ? thing
            : null;
        ShowButtons(PieceButtons.idle);
        if (currentObj is null) return;
        realTransform.worldPosition = currentObj.worldPosition;
        currentObj.Get<FurnitureObj>()!.ani?.SetTrigger("rota");
    }

    static void React(Hit touched)
    {
        BoxHomeLog.Log(touched.thing.name);
        TouchManager.Above<TapReactor>(touched.owner)?.React?.Invoke(touched.point);
        if (touched.thing.Get<FurnitureObj>() is not { musicData.songTracks: { Count: > 0 } tracks } piece) return;
        if (piece.isPlaying)
        {
            Home.StopHomeMusic();
            piece.isPlaying = false;
            return;
        }
        piece.isPlaying = true;
        piece.Play(tracks[0]);
        if (tracks.Count > 1) Home.UI.pickMusicPanel.SetupMusicButtons(tracks, piece);
    }

    /// <summary>The buttons of the piece in hand, wherever it is seen.</summary>
    public void ShowButtons(PieceButtons look)
        => Home.UI.itemEditPanel.SetMoveGpUI(currentObj is null ? PieceButtons.close : look, OnScreen(currentObj));

    public void SetMoveBtnGpActive()
    {
        if (currentObj?.Get<BoxHomeObject>() is not null) Home.UI.itemEditPanel.SetMoveGpUI(null, OnScreen(currentObj));
    }

    static Vector3 OnScreen(SceneObject? piece)
        => piece is null ? default : Camera.Main?.OnScreen(piece.worldPosition + Vector3.UnitY) ?? default;

    public void OnBeginDrag()
    {
        if (currentObj is null) return;
        startDragPos = currentObj.worldPosition;
        RemoveHomeSpace(currentObj.Get<BoxHomeObject>()!.homeObjData, false);
        currentObj.Get<FurnitureObj>()!.ani?.SetTrigger("up");
        SetCurrentEditTransform(true);
    }

    /// <summary>The piece stays under the pointer, however large the window is.</summary>
    public void OnCurrentObjDrag(Vector2 pointer)
    {
        if (currentObj is null) return;
        realTransform.worldPosition += BoxHomeTools.WayOver(currentObj.worldPosition.Y, mPos, pointer);
        var (x, z) = Cell;
        currentObj.worldPosition = PlaceHomeSpace(CurrentSpace, x, z);
        currentEditTransform.worldPosition = currentObj.worldPosition;
        ShowButtons(SetCurrentEditTransformObj(x, z, CurrentSpace) ? PieceButtons.move : PieceButtons.cantMove);
        mPos = pointer;
    }

    /// <summary>Colours the cells below a piece, and tells whether all of them are free.</summary>
    public bool SetCurrentEditTransformObj(float x, float z, List<List<int>> space)
    {
        var isFree = true;
        foreach (var cell in Judge(x, z, space))
        {
            isFree &= cell.IsFree;
            SetCurrentEditTransformColor(cell.Row, cell.Column, cell.IsFree);
        }
        return isFree;
    }

    public void SetCurrentEditTransformColor(int row, int cell, bool valid)
        => Material.Of(_tiles[row][cell]).SetColor("_BaseColor", valid ? GREEN : RED);

    public void OnEndDrag()
    {
        if (currentObj is null) return;
        var (x, z) = Cell;
        currentObj.worldPosition = CheckHomeSpace(x, z, CurrentSpace) ? PlaceHomeSpace(CurrentSpace, x, z) : startDragPos;
        SetHomeSpace(currentObj);
        currentObj.Get<FurnitureObj>()!.ani?.SetTrigger("shake");
        SetCurrentEditTransform(false);
        ShowButtons(PieceButtons.idle);
    }

    /// <summary>A key may end the furnishing while a finger still carries something.</summary>
    public void LetGo()
    {
        if (currentEditTransform.active) OnEndDrag();
        currentObj = null;
    }

    /// <summary>The cells that a piece fills. They stay in line with the floor, however it is turned.</summary>
    public void SetCurrentEditTransform(bool on)
    {
        currentEditTransform.SetActive(on && currentObj is not null);
        if (!currentEditTransform.active) return;
        var space = CurrentSpace;
        while (_tiles.Count < space.Count) _tiles.Add([]);
        for (var i = 0; i < _tiles.Count; i++)
        {
            while (i < space.Count && _tiles[i].Count < space[i].Count)
            {
                var made = Content.Current[tile].Make(currentEditTransform);
                made.position = new Vector3(i, 0.1f, _tiles[i].Count) * UNIT;
                made.scale = new(UNIT, 1, UNIT);
                _tiles[i].Add(made);
            }
            for (var j = 0; j < _tiles[i].Count; j++) _tiles[i][j].SetActive(i < space.Count && j < space[i].Count && space[i][j] != 0);
        }
        currentEditTransform.worldPosition = currentObj!.worldPosition;
    }
}
