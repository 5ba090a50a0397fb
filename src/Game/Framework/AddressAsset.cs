using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Places effects, drops and projectiles by the address of their template, and keeps those that come back.</summary>
public static class AddressAssetFactory
{
    static readonly Dictionary<string, Stack<SceneObject>> AddressAssetPool = [];

    static AddressAssetFactory() => ScenePools.Add(PoolClear);

    /// <summary>Whether what comes back is kept.</summary>
    public static bool PoolActive { get; set; }
    public static void PoolOn() => PoolActive = true;

    public static void PoolClear()
    {
        AddressAssetPool.Clear();
        PoolActive = false;
    }

    public static void Order(string address, Vector3 position, Quaternion rotation = default)
        => new ProcessCreation(address, position, rotation, null, null).Run();

    /// <param name="callBack">Never called when there is no such template, or when the parent has gone meanwhile.</param>
    public static void Order(string address, SceneObject? parent, Action<SceneObject>? callBack)
        => new ProcessCreation(address, default, default, parent, callBack).Run();

    /// <summary>One thing on the way to its place.</summary>
    sealed record ProcessCreation(string _address, Vector3 _pos, Quaternion _rot, SceneObject? _parent, Action<SceneObject>? _callBack)
    {
        public void Run()
        {
            while (AddressAssetPool.TryGetValue(_address, out var free) && free.TryPop(out var known))
            {
                if (!known.IsAlive()) continue;             // it went with its scene
                known.SetActive(true);
                Finish(known);
                return;
            }
            Scenes.Instantiate(_address).Completed += load => { if (load.made is { } made) Finish(made); };
        }

        void Finish(SceneObject made)
        {
            if (_parent.IsDestroyed())
            {
                made.Destroy();
                return;
            }
            if (_parent is null) (made.worldPosition, made.worldRotation) = (_pos, _rot == default ? Quaternion.Identity : _rot);
            else
            {
                made.SetParent(_parent);
                made.position = made.angles = default;
            }
            made.Get<AddressAsset>()?.Active(_address);
            _callBack?.Invoke(made);
        }
    }

    /// <summary>Keeps it for the next order. Given back twice, it is still there only once.</summary>
    public static void PoolBack(AddressAsset asset, string address)
    {
        if (!PoolActive) return;
        if (!AddressAssetPool.TryGetValue(address, out var free)) AddressAssetPool[address] = free = [];
        if (free.Contains(asset.owner)) return;
        asset.owner.SetActive(false);
        free.Push(asset.owner);
    }
}

public static class EffectExtensions
{
    /// <summary>Shows it for so many seconds.</summary>
    public static SceneObject ShowAt(this Template effect, Vector3 place, float seconds, Quaternion? turn = null)
    {
        var made = effect.Make();
        made.worldPosition = place;
        if (turn is { } rotation) made.worldRotation = rotation;
        made.DestroyIn(seconds);
        return made;
    }
}

/// <summary>Something that is shown for a while and then waits to be used again.</summary>
public sealed class AddressAsset : Behaviour
{
    public SceneObject? body;
    /// <summary>In seconds; 0 until someone ends it.</summary>
    public float poolTime;

    string _address = "";

    protected override void Created() => body?.SetActive(false);

    public void Active(string address)
    {
        _address = address;
        body?.SetActive(true);
        StopRoutines();                                     // the time of its last life must not end this one
        if (poolTime > 0) StartRoutine(EndLater());
    }

    IEnumerator EndLater()
    {
        yield return Wait.Seconds(poolTime);
        InActive();
    }

    public void InActive()
    {
        body?.SetActive(false);
        AddressAssetFactory.PoolBack(this, _address);
    }
}

/// <summary>Puts pictures on things as they arrive.</summary>
public sealed class AddressImageLoader : Behaviour
{
    [Record]
    public sealed class AddressImageLoaderData
    {
        public string address = "";
        public List<SceneObject> targetRenderers = [];
    }

    public List<AddressImageLoaderData> addressImageLoaderDatas = [];

    protected override void FirstFrame()
    {
        foreach (var data in addressImageLoaderDatas)
            Assets.Load<Picture>(data.address).Completed += load =>
            {
                if (!load.hasFailed) Show(((Loading<Picture>)load).asset!, data.targetRenderers);
            };
    }

    static void Show(Picture picture, List<SceneObject> things)
    {
        foreach (var thing in things)
            if (thing.IsAlive()) Material.Of(thing).picture = picture;
    }
}
