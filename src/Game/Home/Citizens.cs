using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Somebody who lives in a room, and what they can do there.</summary>
public sealed class BoxHomeCharactorObj : Behaviour
{
    public string? _id;
    public List<string> aniType = ["stand", "sit", "sleep", "wave"];

    /// <summary>A figure with legs sits on them; others just stay where they are put.</summary>
    public void Pose(string pose)
    {
        if (pose == "sleep") owner.angles = owner.angles with { X = -90 };
        else if (pose == "wave") owner.Get<Animator>()?.SetTrigger("wave");
        else if (pose == "sit")
            foreach (var leg in (string[])["leftLeg", "rightLeg"])
                if (owner.Find(leg) is { } found) found.angles = new(-82, 0, 0);
    }
}

/// <summary>Finds everybody who lives here a free place that suits them.</summary>
public sealed class BoxHomeCharactorManager : Behaviour
{
    const int Layer = 15;

    public int MAX_CHARACTOR_SPAWN = 4;
    public readonly List<SceneObject> charactorGp = [], furniturePoint = [];
    Routine? _setup;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    public List<SceneObject> defaultPoint => Home.spaceShip?.citizenDefaultPoint ?? [];
    IEnumerable<SceneObject> Points => defaultPoint.Concat(furniturePoint).Where(point => point.IsAlive());
    public int CharactorPointCount => Points.Count();

    /// <summary>A newer start ends the one before.</summary>
    public void SetupCharactor()
    {
        _setup?.Stop();
        _setup = StartRoutine(_SetupCharactor());
    }

    IEnumerator _SetupCharactor()
    {
        DestoryPointsObj();
        yield return null;
        Home.setup.ReloadFurniturePoint();
        yield return null;
        CreateCharactors(Home.GetRoomData(Home.self ? Home.selfData : Home.visitData)?.citizenData ?? []);
        CharactorActive(Home.stage != BoxHomeManager.stageType.edit);
    }

    void CreateCharactors(List<mBoxHomeCitizenData> list)
    {
        charactorGp.Clear();
        foreach (var data in list)
        {
            var item = DataCollection.GetItemById(data.itemID)?.properties?.citizenData;
            if (item is null || Content.Current.Find(item.itemAddress ?? "") is not { } template || RandomPoint(template) is not { } place) continue;
            var citizen = template.Make(place.Point);
            (citizen.position, citizen.angles, citizen.scale) = (item.tuningPosition, place.Point.Get<BoxHomeFurnitureObjMeshPoint>() is null ? item.tuningRotation : default, item.tuningScale == default ? Vector3.One : item.tuningScale);
            citizen.layer = Layer;
            var own = citizen.Get<BoxHomeCharactorObj>() ?? citizen.Add<BoxHomeCharactorObj>();
            own._id = data.itemID;
            own.Pose(place.Pose);
            charactorGp.Add(citizen);
        }
    }

    /// <summary>Any free place: a plain one, or one where somebody can do what they can.</summary>
    (SceneObject Point, string Pose)? RandomPoint(Template citizen)
    {
        var points = Points.ToList();
        var poses = new BoxHomeCharactorObj().aniType;
        foreach (var i in BoxHomeTools.RandomInt(points.Count))
        {
            if (points[i].children.Count > 0) continue;
            if (points[i].Get<BoxHomeFurnitureObjMeshPoint>() is not { } seat) return (points[i], "default");
            var shared = poses.Intersect(seat.aniType).ToList();
            if (shared.Count > 0) return (points[i], shared[Random.Shared.Next(shared.Count)]);
        }
        return null;
    }

    public void CharactorActive(bool on) { foreach (var point in Points) point.SetActive(on); }

    public void DestoryPointsObj()
    {
        foreach (var point in Points)
            foreach (var citizen in point.children.ToList()) citizen.Destroy();
    }

    public bool IsHere(string? id) => Points.SelectMany(point => point.children).Any(citizen => citizen.Get<BoxHomeCharactorObj>()?._id == id);
}
