using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Somebody who lives in a room, and the poses they know. Their animator's "Random" counts these.</summary>
public sealed class BoxHomeCharactorObj : Behaviour
{
    public string? _id { get; set; }
    public Animator? ani;
    public List<string> aniType = [];

    public void Init(mBoxHomeCitizenData data) => _id = data.itemID;
}

/// <summary>A place for a citizen, if there is one, and what they do there.</summary>
public sealed record mBoxHomeFurnitureObjMeshPointAni(SceneObject? point, string triggerAniType);

/// <summary>Finds everybody who lives here a free place that suits them.</summary>
public sealed class BoxHomeCharactorManager : Behaviour
{
    const string AnyPose = "default";

    public int MAX_CHARACTOR_SPAWN = 4;
    /// <summary>In the order in which they came.</summary>
    public List<SceneObject> charactorGp { get; private set; } = [];
    public List<SceneObject> defaultPoint { get; private set; } = [];
    public readonly List<SceneObject> furniturePoint = [];
    /// <summary>How many have come, or will not.</summary>
    public int loadingObjCount { get; private set; }
    /// <summary>Who lives here is still on the way to their place.</summary>
    public bool isLoading { get; private set; }
    Routine? _setup;
    int _batch;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    IEnumerable<SceneObject> Points => defaultPoint.Concat(furniturePoint).Where(point => point.IsAlive());
    public int CharactorPointCount => Points.Count();

    public void Init(BoxHomeSpaceShip room) => defaultPoint = room.citizenDefaultPoint;

    /// <summary>A newer start ends the one before.</summary>
    public void SetupCharactor()
    {
        _setup?.Stop();
        _setup = StartRoutine(_SetupCharactor());
    }

    IEnumerator _SetupCharactor()
    {
        isLoading = true;
        DestoryPointsObj();
        yield return Wait.PhysicsStep;                      // by then their places are free
        Home.setup.ReloadFurniturePoint();
        yield return Wait.PhysicsStep;
        CreateCharactors(Home.shownRoom?.citizenData ?? []);
    }

    void CreateCharactors(List<mBoxHomeCitizenData> list)
    {
        Forget();
        foreach (var data in list) CreateCharactor(data, list.Count, OnCompleteCharactorObj);
        if (list.Count == 0) OnCompleteCharactorObj();
    }

    /// <summary>Those of an older start who have no place yet are not expected any more.</summary>
    void Forget()
    {
        _batch++;
        if (isLoading) foreach (var citizen in charactorGp) if (citizen.IsAlive() && citizen.parent is null) citizen.Destroy();
        (loadingObjCount, charactorGp) = (0, []);
    }

    /// <summary>Who cannot come counts as well, or the others would wait for them.</summary>
    void CreateCharactor(mBoxHomeCitizenData data, int count, Action completed)
    {
        var batch = _batch;
        AddressableService.Load<Template>(DataCollection.GetItemById(data.itemID)?.properties?.citizenData?.itemAddress ?? "",
            model => Arrive(() =>
        {
            var citizen = model.Make();
            citizen.GetOrAdd<BoxHomeCharactorObj>().Init(data);
            charactorGp.Add(citizen);
        }), _ => Arrive(() => Log.Warn($"There is no citizen \"{data.itemID}\".")));

        void Arrive(Action put)
        {
            if (!this.IsAlive() || batch != _batch) return;
            put();
            if (++loadingObjCount != count) return;
            loadingObjCount = 0;
            completed();
        }
    }

    /// <summary>One after the other, so that nobody sits on somebody's lap.</summary>
    void OnCompleteCharactorObj()
    {
        isLoading = false;
        foreach (var citizen in charactorGp)
        {
            var (own, place) = (citizen.Get<BoxHomeCharactorObj>()!, RandomPoint(citizen));
            if (place.point is not { } point)
            {
                citizen.Destroy();
                continue;
            }
            var item = DataCollection.GetItemById(own._id)!.properties!.citizenData!;
            citizen.SetParent(point);
            citizen.position = item.tuningPosition;
            citizen.angles = item.tuningRotation;
            citizen.scale = item.tuningScale == default ? Vector3.One : item.tuningScale;
            citizen.SetLayer((int)Layer.Citizen);
            own.ani?.SetNumber("Random", place.triggerAniType == AnyPose ? 0 : own.aniType.LastIndexOf(place.triggerAniType));
            own.ani?.SetTrigger("Reset");
        }
        CharactorActive(Home.stage != BoxHomeManager.stageType.edit);
    }

    /// <summary>Any free place: a plain one, or one where somebody can do what they can.</summary>
    public mBoxHomeFurnitureObjMeshPointAni RandomPoint(SceneObject citizen)
    {
        var (points, poses) = (Points.ToList(), citizen.Get<BoxHomeCharactorObj>()?.aniType ?? []);
        foreach (var i in BoxHomeTools.RandomInt(points.Count))
        {
            if (points[i].children.Count > 0) continue;
            if (points[i].Get<BoxHomeFurnitureObjMeshPoint>() is not { } seat) return new(points[i], AnyPose);
            foreach (var pose in BoxHomeTools.RandomInt(poses.Count))
                if (seat.aniType.Contains(poses[pose])) return new(points[i], poses[pose]);
        }
        return new(null, "");
    }

    public void CharactorActive(bool on) { foreach (var point in Points) point.SetActive(on); }

    public void DestoryPointsObj()
    {
        foreach (var point in Points)
            foreach (var citizen in point.children.ToList()) citizen.Destroy();
    }
}

/// <summary>Somebody who does not sit still.</summary>
public sealed class BoxHomeCharactorObjWalk : HomeWalker
{
    public string? _id { get; private set; }

    public void Init(mBoxHomeCitizenData data)
    {
        _id = data.itemID;
        Setup();
        TriggerMove();
    }
}

/// <summary>Another way to fill a home: everybody drops in somewhere, and wanders about.</summary>
public sealed class BoxHomeCharactorWalkManager : Behaviour
{
    const int Far = 10;

    public SceneObject charactorGp = null!;

    public void Init()
    {
        foreach (var citizen in charactorGp.children.ToList()) citizen.Destroy();
        foreach (var data in BoxHomeManager.Instance.shownRoom?.citizenData ?? []) CreateCharactor(data);
    }

    public void CreateCharactor(mBoxHomeCitizenData data)
        => AddressableService.Load<Template>(DataCollection.GetItemById(data.itemID)?.properties?.citizenData?.itemAddress ?? "", model =>
    {
        if (!this.IsAlive()) return;
        var citizen = model.Make(charactorGp);
        citizen.worldPosition = new(Chance.Next(Far), 1.5f, Chance.Next(Far));
        citizen.SetLayer((int)Layer.Citizen);
        var own = citizen.GetOrAdd<BoxHomeCharactorObj>();
        own.Init(data);
        var walker = citizen.GetOrAdd<BoxHomeCharactorObjWalk>();
        (walker.mover, walker.ani) = (citizen.GetOrAdd<PropMove>(), walker.ani ?? own.ani);
        walker.Init(data);
    });
}
