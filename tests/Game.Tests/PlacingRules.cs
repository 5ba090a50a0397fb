/*
 * Checks how scene objects ordered by address go back to a pool and come out again, how an effect
 * switches itself off, how pictures reach materials, and how AssetController hands rows out and
 * takes them back. The pool is static, so it is switched on before a test and cleared after it.
 * Order hides that a placed object arrives through a callback.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Things that are ordered by their address, used for a while and used again.</summary>
public class PlacingRules : GameTest
{
    [SetUp] public void Open2() => AddressAssetFactory.PoolOn();
    [TearDown] public void Forget() => AddressAssetFactory.PoolClear();

    SceneObject Order(string address, SceneObject? parent = null)
    {
        SceneObject? made = null;
        AddressAssetFactory.Order(address, parent, placed => made = placed);
        // The object may arrive some frames after the order, so the game runs on until the
        // callback has set it.
        game.Until(() => made is not null);
        return made!;
    }

    [Test]
    public void WhatComesBackServesAgain()
    {
        var first = Order("tree");
        var second = Order("tree");
        // The second tree is handed back twice on purpose: a pool that noted it twice would give
        // one object to two orders.
        foreach (var tree in new[] { first, second, second }) AddressAssetFactory.PoolBack(tree.AddAndGetComponent<AddressAsset>(), "tree");
        // A tuple is evaluated from left to right, so first.active is read before the two orders
        // take the trees out again.
        Assert.That((first.active, Order("tree"), Order("tree")), Is.EqualTo((false, second, first)), "the last one first, and each once");
        AddressAssetFactory.PoolBack(first.Get<AddressAsset>()!, "tree");
        // It is destroyed while it lies in the pool, so the next order must not hand it out.
        first.DestroyNow();
        Assert.That(Order("tree").IsAlive(), Is.True, "one that went with its scene is passed over");
        AddressAssetFactory.PoolActive = false;
        AddressAssetFactory.PoolBack(second.Get<AddressAsset>()!, "tree");
        Assert.That(second.active, Is.True);
    }

    [Test]
    public void AnEffectEndsByItself()
    {
        var spark = Order("tree");
        var asset = spark.AddAndGetComponent<AddressAsset>();
        (asset.poolTime, asset.body) = (2, new SceneObject("body", spark));
        asset.Active("tree");
        game.Step(1);
        asset.Active("tree");                               // placed anew: its time starts over
        // That makes 2.5 seconds since the first start but 1.5 since the second, under the
        // poolTime of 2. The next 0.6 bring it to 2.1 and end it.
        game.Step(1.5f);
        Assert.That(asset.body.active, Is.True);
        game.Step(0.6f);
        Assert.That((asset.body.active, spark.active), Is.EqualTo((false, false)));
        var parent = new SceneObject("parent") { position = Vector3.One };
        Assert.That((Order("tree", parent), spark.parent, spark.position, asset.body.active),
            Is.EqualTo((spark, parent, Vector3.Zero, true)));
    }

    [Test]
    public void PicturesArriveOnTheirThings()
    {
        var (first, second) = (new SceneObject("first"), new SceneObject("second"));
        // The address without a picture stands first, so the test also shows that it does not keep
        // the next entry from loading.
        new SceneObject("loader").Add(new AddressImageLoader
        {
            addressImageLoaderDatas = [new() { address = "nowhere", targetRenderers = [second] },
                new() { address = "icons/star", targetRenderers = [first] }],
        });
        game.Step(0.1f);
        Assert.That((first.Get<Material>()?.picture, second.Get<Material>()),
            Is.EqualTo((Assets.Find<Picture>("icons/star"), (Material?)null)));
    }

    [Test]
    public void RowsGoBackToTheirShelf()
    {
        var shelf = AssetController.Instance;
        var row = shelf.Get("EmptySlot", game.canvas.owner);
        shelf.Remove("EmptySlot", row);
        shelf.Remove("EmptySlot", row);
        Assert.That((shelf.Get("EmptySlot", game.canvas.owner), row.active), Is.EqualTo((row, false)), "still off until someone shows it");
        // The row was removed twice but taken out once by now, so a second Get must not find it
        // again.
        Assert.That(shelf.Get("EmptySlot", game.canvas.owner), Is.Not.SameAs(row));
        shelf.Remove("EmptySlot", row);
        shelf.Release("EmptySlot");
        game.host.Step();
        Assert.That(row.IsAlive(), Is.False);
        shelf.owner.DestroyNow();
        Assert.That(AssetController.Instance, Is.Not.SameAs(shelf));
    }
}
