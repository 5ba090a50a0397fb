/*
 * Runs furnishing on the floor of the toy house. Init puts the stored toys back, then Click or
 * ClickToSpawnObj puts one toy in hand as currentSpawnObj, and Frame turns the finger's way into
 * movement of the camera or that toy. A toy in hand carries an InHomeObject and loses it when put
 * back; after "Confirm" the toy settles by itself and InHomeObject calls Keep. After loading,
 * homeObjDatas changes through Keep, which also stores it, so every lasting change has to go
 * through there. InHomeManager must have its inHomeGroup before Init runs.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>The floor of the toy house: takes toys out of the chest, moves them about, and remembers where they stand.</summary>
public sealed class InHomeSetupManager : Behaviour
{
    /// <summary>
    /// The tag decides what a ray finds: Toy can be picked up, while RayHit passes through Ignored,
    /// so that a toy in hand does not catch its own rays.
    /// </summary>
    public const string Toy = "HomeObj", Ignored = "DontRaycastHit";
    const string Stored = "HomeObjDataJson";
    const float ToyScale = 5;

    /// <summary>0 only looks, 1 furnishes.</summary>
    public int stage = 1;
    public SceneObject Plane = null!, camTransform = null!, line = null!, lineBox = null!;
    /// <summary>How far a toy may go.</summary>
    public float FLOOR_X, FLOOR_Y, FLOOR_Z;
    /// <summary>
    /// Init sets both to 100 again. A larger MOVE_SPEED slides a toy faster, but makes turning,
    /// lifting and looking slower, because those divide by it.
    /// </summary>
    public float MOVE_SPEED = 100, MAX_DISTANCE = 100;
    public Template CountDown = null!;
    /// <summary>All toys there are. What is stored counts them, so new ones go to the end.</summary>
    public List<Template> Obj = [];

    /// <summary>What the finger does to the toy: "move", "rud" turns it, "ud" lifts it.</summary>
    public string createModeMoveString { get; private set; } = "";
    public bool moveBool { get; private set; }
    public SceneObject? currentSpawnObj { get; private set; }
    /// <summary>
    /// Where the finger was last, so that mPos - Pointer is the way since then. DragUpdate and
    /// BeforeInstance share it.
    /// </summary>
    Vector2 mPos;
    public readonly List<InHomeObjData> homeObjDatas = [];

    static InHomeGroup Group => InHomeManager.instance!.inHomeGroup;
    public SceneObject canvas => Group.owner;
    /// <summary>
    /// Null also when the toy has been destroyed or its InHomeObject removed, so callers need no
    /// check of their own.
    /// </summary>
    InHomeObject? Current => currentSpawnObj.IsAlive() ? currentSpawnObj.Get<InHomeObject>() : null;
    static Vector2 Pointer => Device.Current.fingers.touches is [var finger, ..] ? finger.position : default;

    // ---- the beginning

    public void Init()
    {
        SetUpScene();
        stage = 1;
        // Half the width and depth, because InHomeObject compares a toy's distance from the origin
        // to either side. A plane scaled (40, 1, 30) gives 20, -4 and 15.
        var floor = Plane.scale;
        (FLOOR_X, FLOOR_Y, FLOOR_Z) = (floor.X * 0.5f, floor.Y - 5, floor.Z * 0.5f);
        (MOVE_SPEED, MAX_DISTANCE) = (100, 100);
        Group.UISetActive("home", false);
    }

    void SetUpScene()
    {
        // Adds to what the list holds, so Init may run once for each manager.
        homeObjDatas.AddRange(Stock.Read(Stored, InHomeObjData.ParseAll));
        foreach (var data in homeObjDatas)
        {
            // A toy that settles is written by Keep before its flag is set, so false may be
            // stored. Without this line such a toy would not go to its stored place.
            data.setPosBool = true;
            // InHomeObject is needed here just to place, tag and freeze the toy. The
            // InHomeStaticHomeObject that stays behind is enough for PickUp to find it later.
            if (SpawnHomeObj(data, "existObj", 0) is { } made) made.Remove(made.Get<InHomeObject>()!);
        }
        if (homeObjDatas.Count > 0) StartRoutine(ScanAStarPath());
    }

    /// <summary>None for a toy that there no longer is.</summary>
    public SceneObject? SpawnHomeObj(InHomeObjData hObjData, string initTypeStr, int stage)
    {
        // NumberStyles.None takes digits alone, so "-1" or " 3" fail and no lower bound is needed.
        // With 12 templates "11" is the last that works.
        if (!int.TryParse(hObjData._id, NumberStyles.None, CultureInfo.InvariantCulture, out var index) || index >= Obj.Count) return null;
        var made = Obj[index].Make();
        // Has to come before AddHomeFunction, which measures the toy's box at its present scale.
        made.scale = new(ToyScale);
        AddHomeFunction(made, hObjData, initTypeStr, stage);
        return made;
    }

    static void AddHomeFunction(SceneObject go, InHomeObjData hObjData, string initTypeStr, int stage)
        => go.Add<InHomeObject>().Init(hObjData, initTypeStr, stage);

    public static InHomeObjData SetHomeObject(string _id, float posX, float posY, float posZ, float rotaX, float rotaY, float rotaZ,
        bool setPosBool)
        => new() { _id = _id, posX = posX, posY = posY, posZ = posZ, rotaX = rotaX, rotaY = rotaY, rotaZ = rotaZ, setPosBool = setPosBool };

    /// <summary>Writes down a toy, in place of what was known of it.</summary>
    public void Keep(InHomeObjData? before, InHomeObjData? now)
    {
        // Null before means a new toy, null now a deleted one. A moved toy gives both, and its
        // record goes to the end of the list.
        if (before is not null) homeObjDatas.Remove(before);
        if (now is not null) homeObjDatas.Add(now);
        Stock.Write(Stored, homeObjDatas);
    }

    /// <summary>The ones who walk about go round what stands there now.</summary>
    public static IEnumerator ScanAStarPath()
    {
        yield return Wait.PhysicsStep;
        PathGrid.Current?.Scan();
    }

    // ---- looking at it, or furnishing

    public void StageButton(int index)
    {
        stage = index;
        ClickToChangeStage();
    }

    /// <summary>Who only looks holds nothing in hand.</summary>
    public void ClickToChangeStage()
    {
        if (stage != 0) return;
        // Destroys the toy in hand and leaves homeObjDatas as it is; HGoMStage2CancelReset is the
        // way that keeps the toy standing.
        Reset();
        // Frame leaves out DrawLine in stage 0, so the line has to be hidden here.
        DrawLine();
    }

    public void Reset()
    {
        if (currentSpawnObj.IsAlive()) currentSpawnObj.Destroy();
        currentSpawnObj = null;
    }

    // ---- taking in hand

    public void Click()
    {
        // An open backpack swallows the tap. In stage 0 a tap just goes back to furnishing and
        // picks up nothing yet.
        if (Group.backpackGp?.active == true) return;
        if (stage == 0)
        {
            Group.UISetActive("home", false);
            stage = 1;
            return;
        }
        if (RayHit(Pointer, MAX_DISTANCE, "") is not { } hit) return;
        if (hit.thing.tag == Toy) PickUp(hit.thing);
        else if (Group.infoGp?.active == true && Group.moveBtnGp?.active != true)
        {
            Group.UISetActive("home", false);
            HGoMStage2CancelReset();
        }
    }

    void PickUp(SceneObject thing)
    {
        // A toy fresh from the chest (stage 1) must be confirmed or cancelled first; one that was
        // picked up (stage 2) is put back to make room.
        if (GetStaticHomeObject(thing) is not { } toy || Current is { stage: not 2 }) return;
        // Must come before the next line, since it works on Current and then clears
        // currentSpawnObj.
        HGoMStage2CancelReset();
        currentSpawnObj = toy.owner;
        AddHomeFunction(toy.owner, toy.homeObjData, "One", 2);
        Group.UISetActive("info", true);
        MoveMarker();
    }

    static InHomeStaticHomeObject? GetStaticHomeObject(SceneObject t) => TouchManager.Above<InHomeStaticHomeObject>(t);

    /// <summary>Back where it was, as if nobody had touched it.</summary>
    void HGoMStage2CancelReset()
    {
        if (Current is { } held)
        {
            // The record still holds the old place, as moving changes the toy alone, so applying
            // it again undoes the move.
            held.AddStaticHomeObject(held.sHomeObj.homeObjData);
            held.owner.tag = Toy;
            held.SetMatsColor(SKColors.White);
            // Removing it runs its Destroyed, which makes the collider solid again.
            held.owner.Remove(held);
        }
        currentSpawnObj = null;
    }

    /// <summary>The nearest thing under a point, of those with a tag if one is wanted.</summary>
    public static Hit? RayHit(Vector2 canvasPoint, float distance, string tag)
    {
        if (Camera.Main is not { } eye) return null;
        // Takes the first hit that fits, and so relies on RaycastAll giving the nearest first.
        foreach (var hit in Physics.RaycastAll(eye.RayThrough(canvasPoint), distance))
            if (hit.thing.tag != Ignored && (tag == "" || hit.thing.tag == tag)) return hit;
        return null;
    }

    public void SpawnObjButton(int i) => ClickToSpawnObj(i);

    public void ClickToSpawnObj(int index)
    {
        Reset();
        // The zeros are no place: with setPosBool false they are not applied, and ObjToMiddle
        // finds the spot.
        currentSpawnObj = SpawnHomeObj(SetHomeObject(index.ToString(CultureInfo.InvariantCulture), 0, 0, 0, 0, 0, 0, false), "One", 1);
        if (Current is not { } held) return;
        ObjToMiddle(held);
        SetMoveBtnGpActive();
    }

    void ObjToMiddle(InHomeObject hGo)
    {
        var eye = Camera.Main!;
        var middle = new Vector2((int)eye.size.X / 2, (int)eye.size.Y / 2);
        var at = RayHit(middle, 100, "")?.point ?? eye.owner.worldPosition + eye.owner.forward * 10;
        // Lifts the root so that the box ends 0.05 above the spot. A root 0.2 above the middle of
        // a box 1 high has a Standing of 0.7, and so goes 0.75 up.
        hGo.owner.worldPosition = at + new Vector3(0, Standing(hGo) + 0.05f, 0);
    }

    /// <summary>How high its root is when its box stands on the ground.</summary>
    static float Standing(InHomeObject toy) => toy.dist_TramToCenter.Y + toy.boxSize.Y * 0.5f;

    void SetMoveBtnGpActive()
    {
        if (Current is null) return;
        MoveMarker();
        Group.UISetActive("move", false);
    }

    // ---- its buttons

    public void MoveBtnClick(string type)
    {
        if (stage != 1 || Current is not { } held) return;
        switch (type)
        {
            case "Confirm" when held.canMove:
                held.SetMatsColor(SKColors.White);
                // The toy keeps its InHomeObject and settles on its own, so LetGo can free the
                // hand for another at once.
                held.StartInstance();
                LetGo();
                break;
            case "Cancel":
                // A toy from the chest has no record yet and no place to return to, so it is
                // destroyed.
                if (held.stage == 2) HGoMStage2CancelReset();
                else held.owner.Destroy();
                LetGo();
                break;
            case "Delete" when held.stage == 2:
                Keep(held.sHomeObj.homeObjData, null);
                held.owner.Destroy();
                LetGo();
                StartRoutine(ScanAStarPath());
                break;
            case "Move":
                SetMoveBtnGpActive();
                break;
        }
    }

    void LetGo()
    {
        currentSpawnObj = null;
        Group.UISetActive("home", true);
    }

    /// <summary>
    /// Starts from the present finger, so the first step does not jump from where an earlier touch
    /// ended.
    /// </summary>
    public void createModeMoveButton(string s) => (createModeMoveString, mPos) = (s, Pointer);
    public void BeginDrag() => (moveBool, mPos) = (true, Pointer);
    public void EndDrag() => moveBool = false;

    // ---- each frame

    protected override void Frame()
    {
        if (InHomeManager.instance is not { inHomeGroup: not null }) return;
        // Comes before BeforeInstance and moves mPos up to the finger, so the toy stays put while
        // a drag turns the camera.
        DragUpdate();
        if (stage != 1) return;
        BeforeInstance();
        DrawLine();
    }

    /// <summary>One finger on nothing turns the eye.</summary>
    void DragUpdate()
    {
        if (!moveBool) return;
        if (TouchManager.GetTouchCount() == 1)
        {
            // At speed 100, a finger going 100 to the right gives -2 here and turns the camera by
            // +2 about Y.
            var way = (mPos - Pointer) / (MOVE_SPEED * 0.5f);
            camTransform.angles += new Vector3(way.Y, -way.X, 0);
        }
        MoveMarker();
        mPos = Pointer;
    }

    void BeforeInstance()
    {
        if (Current is not { } held) return;
        var (toy, d) = (held.owner, mPos - Pointer);
        switch (createModeMoveString)
        {
            case "move":
                // Without Y the toy slides at its own height, however the camera is tilted.
                var (right, up) = (camTransform.right with { Y = 0 }, camTransform.up with { Y = 0 });
                // The way points back to where the finger was, hence the minus. At speed 100, 50
                // to the right moves the toy 1 along a level right.
                toy.worldPosition -= (d.X * right + d.Y * up) * (MOVE_SPEED / 5000);
                break;
            case "rud":
                toy.angles -= new Vector3(0, d.X / (MOVE_SPEED / 10), 0);
                break;
            case "ud":
                var (height, floor) = (toy.worldPosition.Y - d.Y / (MOVE_SPEED * 0.5f), FLOOR_Y + Standing(held));
                // Keeps the box off the floor: with a lowest root of 0.7, a height of 0.705
                // becomes 0.75, while 0.72 stays.
                toy.worldPosition = toy.worldPosition with { Y = height <= floor + 0.01f ? floor + 0.05f : height };
                break;
        }
        MoveMarker();
        mPos = Pointer;
        held.SetMatsColor(!held.canMove && Group.moveBtnGp?.active == true ? held.CantMoveRed : SKColors.White);
    }

    /// <summary>The buttons of a toy stay where it is seen.</summary>
    public void MoveMarker()
    {
        if (Current is { } held && Group.homeObjUI is { } marker && Camera.Main?.OnScreen(held.place) is { } at)
            BoxHomeTools.PutOver(marker, at, BoxHomeItemEditPanel.HalfOfButtons);
    }

    public void DrawLine()
    {
        var held = Current;
        line.SetActive(held is not null);
        lineBox.SetActive(held is not null);
        if (held is not null) line.worldPosition = held.place;
    }
}

/// <summary>Lists that are kept on the device as they are.</summary>
static class Stock
{
    /// <summary>What cannot be read is as good as nothing.</summary>
    public static List<T> Read<T>(string key, Func<JsonList?, List<T>> parse)
    {
        // Text that is JSON but no list reaches the parser as null, so the parser has to accept
        // that. Missing or empty text gives an empty list.
        try { return StorageService.GetString(key) is { Length: > 0 } text ? parse(Json.Read(text) as JsonList) : []; }
        catch (Exception e) when (e is System.Text.Json.JsonException or ParseException)
        {
            Log.Warn($"What was kept as {key} cannot be read: {e.Message}");
            return [];
        }
    }

    public static void Write<T>(string key, List<T> list) => StorageService.SetString(key, Json.Write(list));
}
