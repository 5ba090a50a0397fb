/*
 * Makes scene objects from templates by address and uses again those that were handed back. Order
 * first looks for a living one in the shared pool and instantiates only when there is none; then
 * it places the object, starts its AddressAsset and calls back. AddressAsset hands its object back
 * through InActive, by itself once poolTime is over. Objects are kept only while PoolActive is
 * true.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// Places things made from templates by their address: effects, drops, shots. What has had its time waits to serve
/// again.
/// </summary>
public static class AddressAssetFactory
{
    static readonly Dictionary<string, Stack<SceneObject>> AddressAssetPool = [];

    public static bool PoolActive { get; set; }
    public static void PoolOn() => PoolActive = true;

    /// <summary>Forgets what waits: it goes with its scene.</summary>
    public static void PoolClear()
    {
        AddressAssetPool.Clear();
        PoolActive = false;
    }

    public static void Order(string address, Vector3 position, Quaternion rotation = default) => Place(address, null, thing =>
    {
        thing.worldPosition = position;
        // A left-out rotation arrives as all zeros, which turns nothing properly, so Identity
        // takes its place.
        thing.worldRotation = rotation == default ? Quaternion.Identity : rotation;
    }, null);

    public static void Order(string address, SceneObject parent, Action<SceneObject>? callBack = null) => Place(address, parent, thing =>
    {
        thing.SetParent(parent);
        (thing.position, thing.angles) = (default, default);
    }, callBack);

    static void Place(string address, SceneObject? parent, Action<SceneObject> put, Action<SceneObject>? callBack)
    {
        void Finish(SceneObject thing)
        {
            // Loading may end after the parent has gone; the new object is then destroyed and
            // callBack is not called. A null parent means a place in the world.
            if (parent is not null && !parent.IsAlive())
            {
                thing.Destroy();
                return;
            }
            // Placed before Active, so the body does not appear at its old place first.
            put(thing);
            thing.Get<AddressAsset>()?.Active(address);
            callBack?.Invoke(thing);
        }
        // Drops dead objects until a living one turns up; an empty stack leads on to Instantiate.
        while (AddressAssetPool.TryGetValue(address, out var free) && free.TryPop(out var known))
        {
            if (!known.IsAlive()) continue;
            known.SetActive(true);
            Finish(known);
            return;
        }
        Scenes.Instantiate(address).Completed += load => { if (load.made is { } made) Finish(made); };
    }

    public static void PoolBack(AddressAsset asset, string address)
    {
        if (!PoolActive) return;
        asset.owner.SetActive(false);
        asset.owner.SetParent(null);
        if (!AddressAssetPool.TryGetValue(address, out var free)) AddressAssetPool[address] = free = new();
        free.Push(asset.owner);
    }
}

/// <summary>On such a template: shows its body when it is placed, and gives itself back after a while.</summary>
public sealed class AddressAsset : Behaviour
{
    public SceneObject? body;
    public float poolTime;
    string _address = "";

    protected override void Created() => body?.SetActive(false);

    public void Active(string address)
    {
        _address = address;
        body?.SetActive(true);
        // With a poolTime of 0 the object stays until someone calls InActive.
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
