using System.Numerics;

namespace Streetlore;

/// <summary>Birds, kites and lanterns around the player: there are always some, never too many.</summary>
public sealed class MapDecoManager : SingletonBehaviour<MapDecoManager>
{
    public List<string> decoAddresses = [];
    public float targetObjectPerformSeperateTime = 1;
    public int decoLimit = 40;

    readonly List<MapDeco> activingDeco = [];
    Dictionary<string, Stack<SceneObject>> mapDecoPool = [];
    float lastPerformTime;
    bool _isOn;

    public void Setup()
    {
        activingDeco.Clear();
        mapDecoPool = [];
        _isOn = true;
    }

    protected override void Frame()
    {
        if (!_isOn || decoAddresses.Count == 0) return;
        lastPerformTime += Host.Current.delta;
        if (lastPerformTime > targetObjectPerformSeperateTime)
        {
            lastPerformTime -= targetObjectPerformSeperateTime;
            if (activingDeco.Count < decoLimit) Spawn(decoAddresses[Random.Shared.Next(decoAddresses.Count)]);
        }
        for (var i = activingDeco.Count - 1; i >= 0; i--) activingDeco[i].DecoUpdate();
    }

    void Spawn(string address)
    {
        if (!mapDecoPool.TryGetValue(address, out var free)) mapDecoPool[address] = free = [];
        var thing = free.TryPop(out var known) && known.IsAlive() ? known : Content.Current.Find(address)?.Make(owner);
        if (thing?.Get<MapDeco>() is not { } deco) return;
        deco.Setup(address);
        activingDeco.Add(deco);
    }

    public void ReportDeadMapDeco(MapDeco deco)
    {
        activingDeco.Remove(deco);
        mapDecoPool[deco.address].Push(deco.owner);
    }
}

/// <summary>Wanders over the map and steers away from walls.</summary>
public sealed class MapDeco : Behaviour
{
    const float Sight = 100, Turn = 30;

    public float speed = 20, surivalTime = -1, dieDistance = 200, spawnRange = 100, maxHeight = 180, minHeight = 20, movementAngleZ, size = 1;
    float _angle, _living;
    bool _turnsLeft, _mustGo;
    Tween? _scale;

    public string address { get; private set; } = "";

    public void Setup(string address)
    {
        this.address = address;
        float Somewhere() => Random.Shared.NextSingle() * 2 * spawnRange - spawnRange;
        owner.worldPosition = new(Somewhere(), minHeight + Random.Shared.NextSingle() * (maxHeight - minHeight), Somewhere());
        (_angle, _turnsLeft, _mustGo, _living) = (Random.Shared.NextSingle() * 360 - 180, Random.Shared.Next(2) == 1, false, 0);
        owner.angles = new(0, _angle, movementAngleZ);
        Grow(0, size);
    }

    void Grow(float from, float to)
    {
        _scale?.Kill();
        _scale = Tween.Run(owner, from, to, 1, s => owner.scale = new(s), Ease.OutBounce);
    }

    public void DecoUpdate()
    {
        var seconds = Host.Current.delta;
        if (Physics.Raycast(new(owner.worldPosition, owner.forward), out _, Sight, 1 << Layers.MapStructure)) _angle += (_turnsLeft ? Turn : -Turn) * seconds;
        owner.angles = new(0, _angle, movementAngleZ);
        owner.worldPosition += owner.forward * speed * seconds;
        var at = owner.worldPosition;
        _mustGo |= at.X * at.X + at.Z * at.Z > dieDistance * dieDistance || surivalTime > 0 && (_living += seconds) > surivalTime;
        if (!_mustGo) return;
        MapDecoManager.Instance.ReportDeadMapDeco(this);
        Grow(size, 0);
    }
}
