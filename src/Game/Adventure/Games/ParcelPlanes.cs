/*
 * Sends planes across the sky and scores the parcels that are shot down. The controller's OnUpdate
 * drives everything: it spawns planes by the clock, then moves planes and parcels, and removes
 * finished parcels last. A plane asks RequestFall before each drop and registers the loaded parcel
 * with the controller. A parcel that is hit or has sunk too low reports back, and a hit also goes
 * through ReportGetPoint, which gives the points.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Planes cross the sky and lose what they carry: the further away it is caught, the more it is worth.</summary>
public sealed class Tovik_Monster_Controller : PropPartMonoComponent
{
    const float GrowSeconds = 3, Wide = 55, Aimed = 30, Low = 14, High = 6;

    /// <summary>Seconds after the start at which a plane sets out.</summary>
    public List<float> spawnTime = [];
    public Template airplane = null!;
    /// <summary>How much all of them carry.</summary>
    public int toFall = 50;
    public Calls caught = new();

    float _timeCount;
    List<Tovik_Monster_Airplane> _airplanes = [];
    List<Tovik_Monster_FallObject> _fallObjects = [], _fallObjectsToDie = [];

    public override void Setup(cPropPart partComponent)
    {
        // Sorted because OnUpdate looks only at the first entry.
        spawnTime = [.. spawnTime.Order()];
        (_airplanes, _fallObjects, _fallObjectsToDie) = ([], [], []);
    }

    public override void OnUpdate(float deltaTime)
    {
        _timeCount += deltaTime;
        if (_timeCount < GrowSeconds) owner.scale = new(Ease.OutBounce.Shape(_timeCount / GrowSeconds));
        else if (_timeCount - deltaTime < GrowSeconds) owner.scale = Vector3.One;
        // One plane at most per update; two equal times give planes in two updates running.
        if (spawnTime is [var next, ..] && _timeCount >= next)
        {
            SpawnAirPlane();
            spawnTime.RemoveAt(0);
        }
        foreach (var plane in _airplanes) if (plane.IsAlive()) plane.OnUpdate(deltaTime);
        foreach (var fallen in _fallObjects) if (fallen.IsAlive()) fallen.OnUpdate(deltaTime);
        // Parcels call Die from within the loop above, and a list must not change while it is
        // being walked through. They are therefore collected there and removed here.
        foreach (var gone in _fallObjectsToDie)
        {
            _fallObjects.Remove(gone);
            if (gone.IsAlive()) gone.owner.Destroy();
        }
        _fallObjectsToDie.Clear();
    }

    /// <summary>
    /// A random point in a square around the origin: a width of 55 gives X and Z between -27.5 and
    /// 27.5.
    /// </summary>
    static Vector3 Somewhere(float wide, float height) => new(wide * Chance.Range(-0.5f, 0.5f), height, wide * Chance.Range(-0.5f, 0.5f));

    public void SpawnAirPlane()
    {
        var height = Low + High * Chance.Range(0f, 1);
        var made = airplane.Make();
        made.worldPosition = Somewhere(Wide, height);
        // Same height as the start, so the plane flies level, towards a point in a smaller square
        // around the middle.
        var towards = Somewhere(Aimed, height);
        if (made.Get<Tovik_Monster_Airplane>() is not { } plane) return;
        plane.Setup(towards, this);
        _airplanes.Add(plane);
    }

    protected override void Destroyed()
    {
        foreach (var plane in _airplanes) if (plane.IsAlive()) plane.owner.Destroy();
        // Parcels have been detached from their planes, so they have to be destroyed on their own.
        foreach (var fallen in _fallObjects) if (fallen.IsAlive()) fallen.owner.Destroy();
    }

    /// <summary>
    /// Takes one from the stock and tells whether there was one. With 1 left the first call gives
    /// true and the next false; the stock stops at 0.
    /// </summary>
    public bool RequestFall() => toFall > 0 && toFall-- > 0;
    public void ReportFallObject(Tovik_Monster_FallObject fallObject) => _fallObjects.Add(fallObject);
    public void ReportFallObjectDie(Tovik_Monster_FallObject fallObject) => _fallObjectsToDie.Add(fallObject);

    /// <summary>
    /// Ten points per unit of distance from the origin over the ground, rounded down; height does
    /// not count. X 3 and Z 4 are 5 away and give 50.
    /// </summary>
    public static int PointsAt(Vector3 pos) => (int)MathF.Floor(10 * new Vector2(pos.X, pos.Z).Length());

    public void ReportGetPoint(Vector3 pos)
    {
        cAdventureScene.Gain(PointsAt(pos));
        flagSceneEvenet.Raise("ToSceneSignalFrom_EngineStart", "HitChest");
        caught.Run();
    }
}

/// <summary>Flies straight on, and drops something now and then while it is near enough to be reached.</summary>
public sealed class Tovik_Monster_Airplane : Behaviour
{
    const float Nearest = 3, Furthest = 20;

    public string fallObjectAddress = "";
    /// <summary>
    /// The waiting time starts at 0, so the first drop comes as soon as the plane is in range.
    /// Setup then fixes one interval per plane, between 1.5 and 4 seconds.
    /// </summary>
    float _seprateTime, _targetSeprateTime, _speed = 2;
    Tovik_Monster_Controller _controller = null!;

    public void Setup(Vector3 flyToPoint, Tovik_Monster_Controller controller)
    {
        owner.LookAlong(flyToPoint - owner.worldPosition);
        _speed = Chance.Range(2.5f, 5);
        _targetSeprateTime = Chance.Range(1.5f, 4);
        _controller = controller;
    }

    public void OnUpdate(float dt)
    {
        owner.worldPosition += owner.forward * _speed * dt;
        // Only a ground distance between 3 and 20 from the origin counts. Outside it the plane
        // flies on, but its waiting time stands still.
        if (new Vector2(owner.worldPosition.X, owner.worldPosition.Z).Length() is not (> Nearest and < Furthest)) return;
        if (_seprateTime > 0)
        {
            _seprateTime -= dt;
            return;
        }
        FallAnObject();
        _seprateTime = _targetSeprateTime;
    }

    public void FallAnObject()
    {
        if (!_controller.RequestFall()) return;
        var controller = _controller;
        Scenes.Instantiate(fallObjectAddress, owner).Completed += load =>
        {
            if (load.made is not { } made) return;
            // Detached from the plane, or it would fly along with it.
            made.SetParentInPlace(null);
            // Loading may end after the controller is gone. Nobody would then move or remove the
            // parcel, so it is destroyed at once.
            if (!controller.IsAlive()) made.Destroy();
            else if (made.Get<Tovik_Monster_FallObject>() is { } fallen) controller.ReportFallObject(fallen.Setup(controller));
        };
    }
}

/// <summary>Sinks slowly, until it is caught or has come too low.</summary>
public sealed class Tovik_Monster_FallObject : Behaviour
{
    const float Speed = 0.8f, Lowest = 2.5f;
    const string Catches = "Tovik_Monster";

    public Collider? _collider, _collider2;
    public Template? caughtEffect;
    Tovik_Monster_Controller _controller = null!;
    bool _hit;

    public Tovik_Monster_FallObject Setup(Tovik_Monster_Controller controller)
    {
        (_controller, _hit) = (controller, false);
        // Either area may be missing, and both lead to the same handler.
        foreach (var area in (Collider?[])[_collider, _collider2]) area?.owner.GetOrAdd<ShootReactor>().React += OnShoot;
        return this;
    }

    public void OnUpdate(float dt)
    {
        owner.worldPosition -= Vector3.UnitY * (Speed * dt);
        // From a height of 14 this takes (14 - 2.5) / 0.8, about 14 seconds.
        if (owner.worldPosition.Y <= Lowest) Die();
    }

    public void OnShoot(NervousBullet nb, Vector3 hitAt)
    {
        // _hit makes a parcel count once, even if several bullets or both areas report it before
        // the controller removes it. Bullets without the attribute pass without effect.
        if (_hit || !nb.bulletData.PickingItemData.itemAttributes.ContainsKey(Catches)) return;
        _controller.ReportGetPoint(owner.worldPosition);
        if (caughtEffect?.Make() is { } effect) effect.worldPosition = owner.worldPosition;
        _hit = true;
        Die();
    }

    /// <summary>
    /// Only puts the parcel on the list; the controller destroys it in its OnUpdate.
    /// </summary>
    public void Die() => _controller.ReportFallObjectDie(this);
}
