using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Where a toy stands. They are kept on the device as they are written here.</summary>
public sealed class InHomeObjData : mRecord<InHomeObjData>
{
    /// <summary>Which of the toys it is, by its number.</summary>
    public string _id = "";
    public float posX, posY, posZ;
    public float rotaX, rotaY, rotaZ;
    /// <summary>It has a place already, and does not ask for one.</summary>
    public bool setPosBool;
}

/// <summary>Stays on every toy, and makes it one that can be picked up.</summary>
public sealed class InHomeStaticHomeObject : Behaviour { public InHomeObjData homeObjData = new(); }

/// <summary>Tells when its body touches another, also one in hand that goes through everything. The floor is none.</summary>
public sealed class OnCollisionTrigger : Behaviour, ICollision, ITrigger
{
    public Action? onEnter, onStay, onExit;
    public bool onColliBool { get; private set; }

    public void CollisionEnter(Contact contact) => Touch(contact.collider, true, onEnter);
    public void CollisionStay(Contact contact) => Touch(contact.collider, true, onStay);
    public void CollisionExit(Collider other) => Touch(other, false, onExit);
    public void TriggerEnter(Collider other) => Touch(other, true, onEnter);
    public void TriggerStay(Collider other) => Touch(other, true, onStay);
    public void TriggerExit(Collider other) => Touch(other, false, onExit);

    void Touch(Collider other, bool isTouching, Action? told)
    {
        if (other.body is null) return;
        onColliBool = isTouching;
        told?.Invoke();
    }
}

/// <summary>
/// Holds a toy while it is being placed: says whether it may stay, lets it fall, and writes down where it has come to rest.
/// </summary>
public sealed class InHomeObject : Behaviour
{
    const float Still = 1e-10f, Above = 350, BelowTitle = 100;

    public float MAX_STATIC_TIME = 1, MAX_TIME = 3;
    float static_timer, timer;
    Body rigi = null!;
    public bool canMove = true, meshEnableBool = true;
    Collider? collider;
    List<Model> meshRenderer = [];
    List<Material> mats = [];
    public SKColor CantMoveRed = new(253, 1, 1, 255);
    /// <summary>From the middle of its box to its foot, and how large that box is.</summary>
    public Vector3 dist_TramToCenter, boxSize;
    public InHomeStaticHomeObject sHomeObj { get; private set; } = null!;
    /// <summary>0 has always been here, 1 comes out of the chest, 2 was picked up.</summary>
    public int stage { get; private set; }
    Image? CountDown;
    bool _isSettling;

    static InHomeSetupManager Setup => InHomeManager.instance!.inHomeSetupManager;
    public Vector3 place => rigi.owner.worldPosition;
    bool IsStill => rigi.isResting || rigi.velocity.LengthSquared() < Still;

    public void Init(InHomeObjData homeObjData, string type, int _stage)
    {
        (static_timer, timer) = (MAX_STATIC_TIME, MAX_TIME);
        collider = FindObjCollider(owner);
        AddRigi(owner);
        sHomeObj = AddStaticHomeObject(homeObjData);
        if (type == "One") collider?.isTrigger = true;
        if (type is "One" or "existObj") SetObj(type == "One" ? InHomeSetupManager.Ignored : InHomeSetupManager.Toy);
        ColliderFunction();
        stage = _stage;
    }

    protected override void Destroyed()
    {
        if (CountDown.IsAlive()) CountDown.owner.Destroy();
        collider?.isTrigger = false;
        if (owner.Get<OnCollisionTrigger>() is { } relay) (relay.onEnter, relay.onStay, relay.onExit) = (null, null, null);
    }

    // ---- what it consists of

    static Collider? FindObjCollider(SceneObject go) => go.FirstWithin<Collider>();

    void AddRigi(SceneObject c)
    {
        rigi = c.GetOrAdd<Body>();
        rigi.frozen = Freeze.All;
        FindSize(rigi);
    }

    /// <summary>Measures its box with a collider that is gone again at once.</summary>
    void FindSize(Body r)
    {
        var measure = r.owner.Add<Collider>();
        var (middle, half) = measure.box;
        (dist_TramToCenter, boxSize) = (r.owner.worldPosition - r.owner.TransformPoint(middle), half * 2 * r.owner.worldScale);
        r.owner.Remove(measure);
    }

    public InHomeStaticHomeObject AddStaticHomeObject(InHomeObjData homeObjData)
    {
        var holder = owner.GetOrAdd<InHomeStaticHomeObject>();
        holder.homeObjData = homeObjData;
        if (homeObjData.setPosBool)
        {
            owner.worldPosition = new(homeObjData.posX, homeObjData.posY, homeObjData.posZ);
            owner.angles = new(homeObjData.rotaX, homeObjData.rotaY, homeObjData.rotaZ);
        }
        return holder;
    }

    void SetObj(string tabType)
    {
        (meshRenderer, mats) = ([], []);
        FindObjMeshRenderer(owner);
        FindObjMaterial();
        (owner.tag, owner.layer) = (tabType, (int)Layer.Default);
    }

    /// <summary>What lies below one that shows something takes its colour from it.</summary>
    void FindObjMeshRenderer(SceneObject go)
    {
        if (go.Get<Model>() is { } model) meshRenderer.Add(model);
        else foreach (var child in go.children) FindObjMeshRenderer(child);
    }

    void FindObjMaterial() => mats.AddRange(meshRenderer.Select(renderer => Material.Of(renderer.owner)));

    void ColliderFunction() => SetObjCollider(() => canMove = false, () => canMove = false, () => canMove = true);

    void SetObjCollider(Action onEnter, Action onStay, Action onExit)
    {
        var relay = owner.GetOrAdd<OnCollisionTrigger>();
        (relay.onEnter, relay.onStay, relay.onExit) = (onEnter, onStay, onExit);
    }

    public void SetMatsColor(SKColor c) { foreach (var mat in mats) mat.tint = c; }
    public void SetMeshActive(bool b) { foreach (var renderer in meshRenderer) renderer.enabled = b; }

    // ---- coming to rest

    protected override void Frame()
    {
        if (rigi.frozen == Freeze.All) CheckObjOutOfRange();
        else if (_isSettling) BeforeInstance();
    }

    void CheckObjOutOfRange()
    {
        if (!meshEnableBool || meshRenderer.Count == 0) return;
        var (at, room) = (owner.worldPosition, Setup);
        if (MathF.Abs(at.X) > room.FLOOR_X || MathF.Abs(at.Z) > room.FLOOR_Z || at.Y < room.FLOOR_Y) canMove = false;
        else if (owner.Get<OnCollisionTrigger>()?.onColliBool != true) canMove = true;
    }

    public void StartInstance() => StartRoutine(Settle());

    IEnumerator Settle()
    {
        rigi.frozen = Freeze.All;
        while (!IsStill) yield return Wait.Seconds(Host.Current.delta);
        CountDown = Setup.CountDown.Make(Setup.canvas).Get<Image>();
        collider?.isTrigger = false;
        rigi.frozen = Freeze.Turn;
        rigi.velocity = -Vector3.UnitY * 0.01f;             // wakes it up
        _isSettling = true;
        Setup.DrawLine();
    }

    /// <summary>A second at rest is enough, and so are three on the move.</summary>
    void BeforeInstance()
    {
        if (Camera.Main is { } eye && eye.OnScreen(owner.worldPosition) is var at)
            CountDown!.rect.screenPosition = new(at.X, MathF.Min(at.Y + Above, eye.size.Y - BelowTitle));
        if (IsStill)
        {
            static_timer -= Host.Current.delta;
            CountDown!.fill = timer / MAX_TIME * (static_timer / MAX_STATIC_TIME);
        }
        else
        {
            (static_timer, timer) = (MAX_STATIC_TIME, timer - Host.Current.delta);
            CountDown!.fill = timer / MAX_TIME;
        }
        if (timer <= 0 || static_timer <= 0) InstanceComplete();
    }

    void InstanceComplete()
    {
        _isSettling = false;
        CountDown!.owner.Destroy();
        rigi.frozen = Freeze.All;
        owner.tag = InHomeSetupManager.Toy;
        var data = SetHomeObjData();
        Setup.Keep(stage == 2 ? sHomeObj.homeObjData : null, data);
        sHomeObj.homeObjData = data;
        data.setPosBool = true;
        StartRoutine(DestroyWithScanAstar());
    }

    InHomeObjData SetHomeObjData()
    {
        static float Around(float angle) => (angle % 360 + 360) % 360;
        var (at, turn) = (owner.worldPosition, owner.angles);
        return InHomeSetupManager.SetHomeObject(sHomeObj.homeObjData._id, at.X, at.Y, at.Z, Around(turn.X), Around(turn.Y), Around(turn.Z),
            false);
    }

    IEnumerator DestroyWithScanAstar()
    {
        yield return InHomeSetupManager.ScanAStarPath();
        if (owner.Get<OnCollisionTrigger>() is { } relay) owner.Remove(relay);
        owner.Remove(this);
    }
}
