/*
 * Checks how the Pool hands out, hides, releases and reuses entities and components. The small
 * component classes record what happens to them at their start and end, so the tests can read
 * order and ownership from them. Live shows the shown coins in the order of the list that the Pool
 * keeps. The tests work on the same static Pool, and the later ones cover awkward moments:
 * releases within releases, late additions and components that throw.
 */
namespace Streetlore.Tests;

public class EntityRules : GameTest
{
    /// <summary>
    /// Its worth is not cleared when it is reused, which makes an old coin recognisable. OnInit
    /// notes the owner, so a test can see that Entity is already set by then.
    /// </summary>
    sealed class cCoin : ECS_Component
    {
        public int worth;
        public ECS_Entity? ownerAtStart;
        public override void OnInit(Pool p) { base.OnInit(p); ownerAtStart = Entity; }
    }

    sealed class cShadow : ECS_Component
    {
        /// <summary>
        /// Static, so it gathers the endings of several components; a test has to empty it first.
        /// </summary>
        public static string ended = "";
        public ECS_Entity? follower;

        public override void OnRelease(Pool p)
        {
            base.OnRelease(p);
            // A hidden component does not count for HasComponent, so this tells whether it was
            // hidden when its end came.
            ended += Entity.HasComponent(typeof(cShadow)) ? "seen " : "hidden ";
            // Releases another entity while this release is still going on, which the Pool has to
            // bear.
            if (follower is not null) Pool.ReleaseEntity(follower);
        }
    }

    sealed class cOnly : ECS_SingleComponent<cOnly>;

    static ECS_Entity WithCoin(int worth)
    {
        var entity = Pool.AddEntity("coin");
        entity.AddComponent<cCoin>().worth = worth;
        return entity;
    }

    /// <summary>
    /// Gives the worths in list order, so "2 4 1" shows both who is live and who came last.
    /// </summary>
    static string Live => string.Join(" ", Pool.GetAccessComponentList<cCoin>().Select(coin => coin.worth));

    [Test]
    public void WhatIsFreeServesAgainInItsOrder()
    {
        var (first, second) = (WithCoin(1), WithCoin(2));
        Pool.ReleaseEntity([first, second]);                            // from the end of the list
        Assert.That((second.name, second.Released), Is.EqualTo(("Released", true)));
        // The second entity was freed first, so it is the first to serve again; its coin comes
        // back in the same way.
        var again = Pool.AddEntity("again");
        Assert.That(again, Is.SameAs(second));
        var coin = again.AddComponent<cCoin>();
        Assert.That((coin.worth, coin.ownerAtStart), Is.EqualTo((2, second)), "it keeps its old life until somebody fills it");
        // This one is free already. If it were put among the free ones twice, the next two calls
        // would both return it.
        Pool.ReleaseEntity(first);
        Assert.That((Pool.AddEntity("a"), Pool.AddEntity("b")), Is.Not.EqualTo((first, first)), "released twice, it has still one owner");
    }

    [Test]
    public void LiveListsFollowEveryChange()
    {
        var all = new[] { WithCoin(1), WithCoin(2), WithCoin(3) };
        Assert.That(Live, Is.EqualTo("1 2 3"));
        all[0].Hide<cCoin>();
        Assert.That((Live, all[0].HasComponent(typeof(cCoin)), all[0].AccessComponent<cCoin>()!.worth), Is.EqualTo(("2 3", false, 1)),
            "hidden, it is still there");
        WithCoin(4);
        // Showing puts the coin at the end: the list was 2 3 4, becomes 2 3 4 1, and is 2 4 1 once
        // coin 3 is removed.
        Assert.That(all[0].AddComponent<cCoin>().worth, Is.EqualTo(1), "adding shows the hidden one again");
        all[2].RemoveComponent<cCoin>();
        Assert.That(all[1].AddComponent<cCoin>(), Is.SameAs(all[1].AccessComponent<cCoin>()));
        Assert.That(Live, Is.EqualTo("2 4 1"));
        // No entity here has a cOnly, so having one of the named components is enough. The order
        // differs from that of the live list.
        Assert.That(Pool.pool.GetEntityWithComponents([typeof(cCoin), typeof(cOnly)])
            .Select(entity => entity.AccessComponent<cCoin>()!.worth), Is.EqualTo(new[] { 1, 2, 4 }),
            "entities keep the order of their birth");
        // Takes the coins away but leaves their entities in use, unlike the call for whole
        // entities further down.
        Pool.ReleaseComponentInPool<cCoin>();
        Assert.That((Live, all[0].Released), Is.EqualTo(("", false)));
        WithCoin(5);
        Pool.ReleaseAllEntityWithComponent<cCoin>();
        Assert.That((Live, Pool.GetEntityWithComponent(typeof(cCoin)).Count), Is.EqualTo(("", 0)));
    }

    [Test]
    public void WhatComesTooLateEndsAsWell()
    {
        var entity = WithCoin(1);
        Assert.That(Live, Is.EqualTo("1"));
        Pool.ReleaseEntity(entity);
        // The entity is free by now, yet the coin still becomes live, so releasing by component
        // has to find it there.
        entity.AddComponent<cCoin>().worth = 2;             // by someone who has not heard of its end
        Pool.ReleaseAllEntityWithComponent<cCoin>();
        Assert.That(Live, Is.Empty, "or every tick would see it again");
        entity.AddComponent<cCoin>().worth = 3;
        // The values are read from left to right: the entity is handed out again first, and then
        // must have no coin and leave the live list empty.
        Assert.That((Pool.AddEntity("next"), entity.AccessComponent<cCoin>(), Live), Is.EqualTo((entity, (cCoin?)null, "")),
            "nor does it go to the next owner");
    }

    [Test]
    public void ASceneHasOneOfAKind()
    {
        var (one, other) = (Pool.AddEntity("one"), Pool.AddEntity("other"));
        var first = one.AddComponent<cOnly>();
        other.AddComponent<cOnly>();
        // The second of a kind is reported as an error but is still added, so its release must not
        // clear the Instance that belongs to the first.
        ExpectErrors("Error: double instance: cOnly");
        Pool.ReleaseEntity(other);
        Assert.That(cOnly.Instance, Is.SameAs(first), "the end of the second leaves the first in its place");
        Pool.CleanAll();
        Assert.That(cOnly.HasInstance, Is.False);
    }

    [Test]
    public void TheEndOfAllReachesEveryComponentOnce()
    {
        // Left over from other tests otherwise, since the text is static.
        cShadow.ended = "";
        var (leader, follower) = (Pool.AddEntity("leader"), Pool.AddEntity("follower"));
        leader.AddComponent<cShadow>().follower = follower;
        follower.AddComponent<cShadow>();
        follower.Hide<cShadow>();
        // The list is fetched before the end of all, so the check sees that this very list is
        // emptied.
        var live = Pool.GetAccessComponentList<cShadow>();
        Pool.CleanAll();
        Assert.That((cShadow.ended, live.Count), Is.EqualTo(("seen hidden ", 0)), "one may take another along");
        // After CleanAll the old entities do not serve again, as they would after ReleaseEntity.
        Assert.That(Pool.AddEntity("next"), Is.Not.SameAs(leader).And.Not.SameAs(follower), "what comes afterwards is new");
    }

    /// <summary>
    /// Removes the coin beside it while their entity is being released, so the coin could be given
    /// back twice.
    /// </summary>
    sealed class cTwin : ECS_Component { public override void OnRelease(Pool p) => Entity.RemoveComponent<cCoin>(); }

    [Test]
    public void AComponentHasOneOwner()
    {
        var entity = Pool.AddEntity("entity");
        entity.AddComponent<cTwin>();
        entity.AddComponent<cCoin>();
        Pool.ReleaseEntity(entity);
        // A coin given back twice would now go to both entities.
        Assert.That(Pool.AddEntity("one").AddComponent<cCoin>(), Is.Not.SameAs(Pool.AddEntity("other").AddComponent<cCoin>()));
    }

    sealed class cStubborn : ECS_Component { public override void OnRelease(Pool p) => throw new InvalidOperationException("no"); }

    [Test]
    public void OneThatFailsToEndTakesNobodyAlong()
    {
        var entity = Pool.AddEntity("entity");
        entity.AddComponent<cStubborn>();
        entity.AddComponent<cCoin>();
        var live = Pool.GetAccessComponentList<cStubborn>();
        Pool.ReleaseEntity(entity);
        // The exception does not leave ReleaseEntity; it is logged, and the coin and the entity
        // are released all the same.
        ExpectErrors("cStubborn failed to end");
        Assert.That((live.Count, Live, entity.Released), Is.EqualTo((0, "", true)));
    }

    [Test]
    public void SignalsLeaveNoGarbage()
    {
        Pool.GetAccessComponentList<cCoin>();
        // Forty rounds let pools and lists grow to the size they need. The thousand that follow
        // may then not allocate a single byte.
        for (var i = 0; i < 40; i++) SendAndTake();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++) SendAndTake();
        var spent = GC.GetAllocatedBytesForCurrentThread() - before;
        Assert.That(spent, Is.Zero);

        // A round gives back whatever it takes, ten coins and a player, so the rounds do not need
        // more and more room.
        static void SendAndTake()
        {
            for (var i = 0; i < 10; i++) WithCoin(i);
            var player = Pool.AddEntity("player");
            player.AddComponent<cMove>();
            player.Hide<cMove>();
            player.UnHide<cMove>();
            // The move component goes back before its entity does, so the release of the player
            // below finds it already gone.
            Pool.ReleaseComponentInPool<cMove>();
            Pool.ReleaseAllEntityWithComponent<cCoin>();
            Pool.ReleaseEntity(player);
        }
    }
}
