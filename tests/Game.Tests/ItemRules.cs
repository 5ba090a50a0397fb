/*
 * Runs items through the real systems and scene: charging, throwing, eating, shooting, drops and
 * the ball that gathers things. Arrive builds the player, the data and the picker for each test,
 * Take puts an item into the hand, and Tick moves the scene on and then runs the shared group of
 * systems. Actions mostly leave orders that a later Tick carries out, so the number of ticks
 * between two checks is part of what is tested. Shots are either fired through the game's own path
 * or made directly by Fly and aimed at things from Stand and Row.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What items do in the hand, on their way, and when they come back.</summary>
public class ItemRules : GameTest
{
    /// <summary>
    /// The expected numbers of the tests come from these values. Display names and descriptions are
    /// left out here and put in by Arrive, in front of each "addresses".
    /// </summary>
    const string Items = """
        [{"_id":"i1","name":"bag","mainAction":"throwOut","addresses":{"itemAssetAddress":"bean_bag"},"properties":{"slotMaxAmount":5,"throwProperty":{"weight":30,"throwSpeed":12,"throwSpeedInc":6,"flyTime":0,"flyTimeInc":0.5},"powerProperties":{"maxPowerLevel":1,"powerStorageSpeed":500}}},
         {"_id":"i2","name":"gun","mainAction":"shootWith","addresses":{"itemAssetAddress":"cedar_slingshot"},"attribute":[{"field":"atk","value":25},{"field":"natk","value":9},{"field":"reach","value":3}],"skills":[{"skillName":"aim"},{"skillName":"calm"}],
          "properties":{"isinfinity":true,"shootProperties":{"shootProjectTileAddress":"adventure/shots/plain","bulletSpeed":20,"bulletSpeedInc":5,"bulletTime":1.5,"bulletTimeInc":0.5},"powerProperties":{"maxPowerLevel":3}}},
         {"_id":"i3","name":"bun","mainAction":"eatIn","mainActionPrepareTime":0.2,"addresses":{"itemAssetAddress":"lotus_bun"},"attribute":[{"field":"heal","value":20},{"field":"food_full","value":7}],"properties":{"slotMaxAmount":9}},
         {"_id":"i4","name":"ball","mainAction":"summonOn","addresses":{"itemAssetAddress":"bouncy_ball"},"properties":{"slotMaxAmount":9,"abstractToPlayerTime":2,"linkMinion":true,"minionName":"paper_tiger","summonBallAddress":"bouncy_ball","throwProperty":{"weight":30,"throwSpeed":3}}}]
        """;

    /// <summary>
    /// Shared by the tests of this class and filled once by Order; what changes from test to test
    /// lies in the pool and the scene.
    /// </summary>
    readonly SystemsGroup _logic = new();

    [OneTimeSetUp]
    public void Order()
    {
        _logic.AddSystem<sCoolDownItemUse>();
        _logic.AddSystem<sAttractObjectUpdate>();
        _logic.AddSystem<sTakeAttrackObject>();
        _logic.AddSystem<sShootNervousBullet>();
        _logic.AddSystem<sThrowItem>();
        _logic.AddSystem<sEatItem>();
        _logic.AddSystem<sPickUpItem>();
        _logic.AddSystem<sPutDownItem>();
        _logic.AddSystem<sStoreItemPower>();
        _logic.AddSystem<sFindTrajectoryPoints>();
        _logic.AddSystem<sRemoveItemInInventory>();
    }

    [SetUp]
    public void Arrive()
    {
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""{"missions":{},"items":{{Items.Replace("\"addresses\"", "\"displayName\":{},\"description\":{},\"addresses\"")}}}""")));
        new SceneObject("Services").Add<ViewModel>();
        Content.Current["AdventurePlayer"].Make();
        Content.Current["TempSummonData"].Make();
        Pool.AddEntity("PlayerInput").AddComponent<cPlayerAdventureInput>().onTapMainAction = false;
        var player = Pool.AddEntity("Player");
        player.AddComponent<cPlayer>();
        player.AddComponent<cItemInventory>().itemDict = [];
        new sSetupItemPicker().Excute();
        // The pause of bullets is static, and a test that failed between Pause and Resume would
        // otherwise leave it on for the next.
        NervousBullet.Resume();
        game.Step(0.1f);
    }

    static cItemPicker Picker => cItemPicker.Instance;
    /// <summary>
    /// Adds to the bag without touching the hand, and returns the stack, whose amount the tests go
    /// on reading.
    /// </summary>
    static cItem Own(string name, int amount) => cItemInventory.Mine!.Take(name, DataCollection.GetItemBlueprint(name)!, amount);

    /// <summary>
    /// The scene moves first and the systems run after it, so they see where things have got to in
    /// this tick.
    /// </summary>
    void Tick(int times = 1)
    {
        for (var i = 0; i < times; i++)
        {
            game.Step(GameDefine.logicTime);
            _logic.Excute();
        }
    }

    /// <summary>In the hand, with its model.</summary>
    cItem Take(string name, int amount = 3)
    {
        var item = Own(name, amount);
        Hand.Take(item);
        // The model is loaded along the way and needs a few ticks; the check then stops a test
        // from going on with the wrong item.
        Tick(4);
        Assert.That(Picker.currentHolding?.itemData.pickingItemName, Is.EqualTo(name));
        return item;
    }

    /// <summary>
    /// A cube with its centre at the given place. It is a prop unless told otherwise, which is what
    /// shots and balls meet in most tests.
    /// </summary>
    static T Stand<T>(Vector3 at, float size = 1, int layer = (int)Layer.Prop) where T : Behaviour, new()
    {
        var thing = new SceneObject(typeof(T).Name) { position = at, layer = layer };
        thing.Add<Collider>().size = new(size);
        return thing.Add<T>();
    }

    // ---- charging and throwing

    [Test]
    public void ThrowsFlyWhereTheLineShows([Values(1, 20, 45)] int charged)
    {
        Take("bag");
        // Looks a little up and to the side, so that a throw that ignores the eye would leave the
        // line.
        AdventurePlayerCameraController.Instance.eye.angles = new(-5, 20, 0);
        AdventureAction.StartStorePowerToUseItemMainAction();
        Tick(charged);
        var line = LineDrawer.Instance.Line;
        Assert.That(line.isOn);
        // Copied before the release, because that switches the line off.
        var shown = line.points.ToArray();
        // Kept before the release as well: afterwards the hand no longer has this model.
        var bag = Picker.currentHolding!.pickItemController!.owner;
        AdventureAction.ReleaseItemMainAction();
        // One run is enough both to throw the bag and to start fetching the next one.
        _logic.Excute();
        Assert.That((line.isOn, Picker.currentHolding!.pickItemController), Is.EqualTo((false, (PickingItem?)null)),
            "the next one is on its way into the hand");
        for (var seconds = 0.1f; seconds < 1.2f; seconds += 0.1f)
        {
            game.Step(0.1f);
            // Measures the distance to the nearest piece of the line and not to a point at a
            // certain time, so the path is compared and the speed is not.
            Assert.That(shown.Zip(shown.Skip(1), (a, b) => AwayFrom(a, b, bag.worldPosition)).Min(), Is.LessThan(0.1f),
                () => $"after {seconds:0.0} s");
        }

        // Drops the point onto the piece from a to b and holds the result between its ends. With a
        // at 0, b at 2 along X and the point at (3, 1, 0), the share 6 / 4 is held at 1, which
        // leaves 1.41 from b. The two ends must differ, as their distance is divided by.
        static float AwayFrom(Vector3 a, Vector3 b, Vector3 point)
            => Vector3.Distance(point, Vector3.Lerp(a, b, Math.Clamp(Vector3.Dot(point - a, b - a) / (b - a).LengthSquared(), 0, 1)));
    }

    [Test]
    public void AChargeIsFullWhenItHasPassedItsThousand()
    {
        Take("bag");
        AdventureAction.StartStorePowerToUseItemMainAction();
        Tick(40);
        // The store is already full at 1000, but the level goes up on a later tick. As the bag has
        // one level at most, the store then stays at 1000 and does not begin again.
        Assert.That((Picker.currentPowerLevel, Picker.currentStorage), Is.EqualTo((0, 1000f)));
        Tick(3);
        Assert.That((Picker.currentPowerLevel, Picker.currentStorage, Picker.currentHolding!.powerLevel), Is.EqualTo((1, 1000f, 1)));
        // Even the same kind of item starts without a charge; level and store belong to the one in
        // the hand.
        Hand.Take(Own("bag", 3));
        Tick();
        Assert.That((Picker.currentPowerLevel, Picker.currentHolding.powerLevel), Is.EqualTo((0, 0)),
            "another one in the hand begins anew");
    }

    /// <summary>Whoever looks through the hotbar faster than its things arrive.</summary>
    [Test]
    public void OnlyWhatIsHeldComesIntoTheHand()
    {
        // Holds back the model of the bag, so that it arrives long after the bag has left the
        // hand.
        Assets.Gate = address => address != "bean_bag";
        Hand.Take(Own("bag", 1));
        Tick();
        var (late, entity) = (Picker.currentHolding!, Picker.currentHolding!.Entity);
        // Takes buns until the pool hands out the very component and entity that the bag had. The
        // first round is forced, since at the start the bag itself still matches; after 50 rounds
        // the check below fails.
        for (var i = 0; i < 50 && (i == 0 || Picker.currentHolding != late || late.Entity != entity); i++)
        {
            Hand.Take(Own("bun", 1));
            Tick();
        }
        Assert.That((Picker.currentHolding, late.Entity), Is.EqualTo((late, entity)), "used again for a bun");
        Tick(4);
        // Now the bag's model arrives for a holder that has become a bun. It must notice this and
        // not join the bun's model in the hand.
        Assets.Gate = null;
        Tick(4);
        Assert.That(PlayerInAdventure.Instance.pickUpContainer.children, Has.Count.EqualTo(1));
    }

    [Test]
    public void WhoChargesTwiceSeesOneGlow()
    {
        AddressAssetFactory.PoolOn();
        Take("bag");
        // Keeps the glow from loading, so that the first charge is cancelled and the second begun
        // while the first glow is still on its way. When the gate opens, both may arrive.
        Assets.Gate = address => address != "DefaultThrowCharge";
        // Counts what is switched on, since pooling is on and a glow that was given back need not
        // be gone.
        int Glows() => PlayerInAdventure.Instance.pickUpContainer.children.Count(thing => thing.isActive && thing.Get<PowerStorePresent>() is not null);
        AdventureAction.StartStorePowerToUseItemMainAction();
        Tick();
        AdventureAction.CancelItemUsage();
        Tick();
        AdventureAction.StartStorePowerToUseItemMainAction();
        Tick();
        Assets.Gate = null;
        Tick(3);
        Assert.That(Glows(), Is.EqualTo(1));
        AdventureAction.CancelItemUsage();
        Tick();
        Assert.That(Glows(), Is.Zero);
    }

    [Test]
    public void WhatNobodyTakesComesBackAsACard()
    {
        var bags = Take("bag");
        AdventureAction.TakeAction(Item.Action.throwOut, false);
        Tick();
        Assert.That(bags.amount, Is.EqualTo(2));
        // Long enough for the bag to fly, find nobody and come back as the third piece.
        Tick(100);
        Assert.That(bags.amount, Is.EqualTo(3));
    }

    [TestCase((int)Layer.Ground, 1, 2)]
    [TestCase((int)Layer.Prop, 0, 3)]                       // the ball rolls off and comes home
    public void AlliesStepOutOnTheGroundAlone(int layer, int allies, int ballsLeft)
    {
        // The slab is 40 wide and 40 * 0.025 = 1 high; with its centre at -0.5 its top lies at
        // height 0.
        Stand<TriggerCalls>(new(0, -0.5f, 0), 40, layer).owner.scale = new(1, 0.025f, 1);
        var balls = Take("ball");
        AdventureAction.TakeAction(Item.Action.summonOn, false);
        // Covers the flight and, where no ally steps out, the ball's way home, so that the count
        // of balls is final.
        Tick(120);
        Assert.That((Pool.GetAccessComponentList<cMinion>().Count, balls.amount), Is.EqualTo((allies, ballsLeft)));
    }

    [Test]
    public void TheHandHoldsOneThingAtATime()
    {
        Take("bag");
        var bag = Picker.currentHolding!.pickItemController!.owner;
        // Two wishes in one tick: the bun is taken, the ball is dropped, and the holder of the bag
        // goes, which leaves a single cPickingItem.
        Hand.Take(Own("bun", 1));
        Hand.Take(Own("ball", 1));
        Tick();
        Assert.That((Picker.currentHolding!.itemData.pickingItemName, Pool.GetAccessComponentList<cPickingItem>().Count),
            Is.EqualTo(("bun", 1)), "the first wish counts");
        // Comes one tick after the bun was taken, when its model may still be loading.
        Pool.AddEntity("PickItemFlag").AddComponent<flagPutDownItem>();
        Tick(4);
        Assert.That((Picker.currentHolding, Pool.GetAccessComponentList<cPickingItem>().Count), Is.EqualTo(((cPickingItem?)null, 0)));
        Assert.That((bag.IsAlive(), PlayerInAdventure.Instance.pickUpContainer.children.Count), Is.EqualTo((false, 0)),
            "also what was still being loaded has gone");
    }

    // ---- eating

    [Test]
    public void AMealWaitsForTheHandAndIsEatenOnce()
    {
        var buns = Take("bun");
        // The list is a live one, so the counts below include meals that are added later. No
        // system in this group takes them away.
        var meals = Pool.GetAccessComponentList<flagRestorePlayer>();
        AdventureAction.TakeAction(Item.Action.eatIn, false);
        // Two orders in the same tick make one meal and cost one bun.
        AdventureAction.TakeAction(Item.Action.eatIn, false);
        Tick();
        Assert.That((meals.Count, meals[0].restoreHP, meals[0].restoreHungry, buns.amount), Is.EqualTo((1, 20, 7, 2)));
        // The bun needs 0.2 seconds before the hand is free again. The order is not lost
        // meanwhile: it is still waiting after three ticks and is carried out within the next two.
        AdventureAction.TakeAction(Item.Action.eatIn, false);
        Tick(3);
        Assert.That(buns.amount, Is.EqualTo(2), "the hand still recovers");
        Tick(2);
        Assert.That((meals.Count, buns.amount), Is.EqualTo((2, 1)));
        // With an empty hand the order must still be used up, otherwise it would wait and eat
        // whatever is taken next.
        Picker.currentHolding = null;
        Pool.AddEntity("EatSignal").AddComponent<flagEatItem>();
        Tick(6);
        Assert.That((meals.Count, Pool.GetAccessComponentList<flagEatItem>().Count), Is.EqualTo((2, 0)), "nothing to eat");
    }

    // ---- shooting

    [TestCase(0, 20, 30)]
    [TestCase(2, 30, 75)]
    public void ChargedShotsAreFasterAndGoFarther(int level, float speed, float distance)
    {
        // Speed is 20 + 5 a level and flying time 1.5 + 0.5 a level: 20 * 1.5 = 30 at level 0, and
        // 30 * 2.5 = 75 at level 2.
        Take("gun");
        Picker.currentHolding!.powerLevel = level;
        Assert.That(sShootNervousBullet.ShootBullet(MainCamera.Instance.cam, new(0, 50, 0), new(0.5f)));
        var bullet = game.All("plain").Single();
        Assert.That(bullet.Get<Engine.Body>()!.velocity.Length(), Is.EqualTo(speed).Within(0.01f));
        // Stops a tenth of a second before its time is up. A whole second of pause must then
        // neither move the bullet nor use up what it has left.
        game.Step(distance / speed - 0.1f);
        NervousBullet.Pause();
        game.Step(1);
        Assert.That((bullet.IsAlive(), (bullet.worldPosition - new Vector3(0, 50, 0)).Length()),
            Is.EqualTo((true, distance - speed * 0.1f))
            .Using<(bool, float)>((a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < 1));
        NervousBullet.Resume();
        game.Step(0.2f);
        Assert.That(bullet.IsAlive(), Is.False);
    }

    T Fly<T>(string shot, int level = 0, Action<T>? prepare = null) where T : NervousBullet
    {
        // The gun has to be in the hand first, because SetUp is given the data of the held item.
        Take("gun");
        var bullet = Content.Current["adventure/shots/" + shot].Make();
        bullet.worldPosition = new(0, 50, 0);
        var kind = bullet.Get<T>()!;
        // Runs before SetUp, so that a test's own values are there when the shot starts.
        prepare?.Invoke(kind);
        kind.SetUp(10, new(Picker.currentHolding!.itemData, level), 30);
        return kind;
    }

    /// <summary>Things in a row before the hand, each with how often it was shot.</summary>
    static int[] Row(int count)
    {
        var hits = new int[count];
        for (var i = 0; i < count; i++)
        {
            // The handler needs a copy: all of them would share the loop's i, which is past the
            // end of the array by the time something is hit.
            var at = i;
            Stand<ShootReactor>(new(0, 50, 4 + 4 * i)).React += (_, _) => hits[at]++;
        }
        return hits;
    }

    /// <summary>
    /// The digits are the hits on each target, the nearest first. A plain shot ends at the first; a
    /// piercing one goes through three, and through a fourth at level 1; a burst is four shots at
    /// level 0 and six at level 2.
    /// </summary>
    [TestCase("plain", 0, "1 0 0 0")]
    [TestCase("pierce", 0, "1 1 1 0")]
    [TestCase("pierce", 1, "1 1 1 1")]
    [TestCase("burst", 0, "4 0 0 0")]
    [TestCase("burst", 2, "6 0 0 0")]
    [TestCase("spread", 0, "5 0 0 0")]
    [TestCase("popcorn", 2, "8 0 0 0")]
    public void ShotsHitAsTheyAreMade(string shot, int level, string hits)
    {
        var row = Row(4);
        PlayerInAdventure.Instance.owner.position = new(0, 48.5f, 0);
        Fly<NervousBullet>(shot, level);
        game.Step(3);
        Assert.That(string.Join(" ", row), Is.EqualTo(hits));
    }

    [TestCase(0, 1, false)]
    [TestCase(2, 1.36f, true)]                              // power makes it look larger, not reach farther
    public void ABombGoesOffAtWhatItTouches(int level, float size, bool feelsBlasts)
    {
        // Both neighbours stand beside the point of impact, 1.5 and 3.5 to the side, and the blast
        // reaches just the nearer one at either level.
        var (near, far, touched) = (0, 0, 0);
        Stand<BurstReactor>(new(1.5f, 50, 4)).React += (_, _) => near++;
        Stand<BurstReactor>(new(3.5f, 50, 4)).React += (_, _) => far++;
        var post = Stand<ShootReactor>(new(0, 50, 5));
        post.React += (_, _) => touched++;
        // Such a post could be hit by the bump and by the blast. Both count into the same number,
        // so a double hit would show as 2.
        if (feelsBlasts) post.owner.Add<BurstReactor>().React += (_, _) => touched++;
        // The time limit is far longer than the way to the post, so it is the touch that sets the
        // bomb off.
        var bomb = Fly<NervousBomb>("bomb", level, bomb => bomb.targetExplosionTime = 3);
        game.Until(() => !bomb.IsAlive(), "the bang");
        Assert.That((near, far, touched), Is.EqualTo((1, 0, 1)), "what it bumps into is hit once, one way or the other");
        Assert.That(game.All("Pop").Single().scale.X, Is.EqualTo(size).Within(0.01f));
    }

    [Test]
    public void ABoomerangTurnsBack()
    {
        var shot = new SceneObject("boomerang") { position = new(0, 50, 0) };
        shot.Add<Engine.Body>().gravity = false;
        var boomerang = shot.Add<NervousBoomerang>();
        boomerang.TurnSpeed = 12;
        Take("gun");
        PlayerInAdventure.Instance.owner.position = new(0, 48.5f, 0);
        boomerang.SetUp(10, new(Picker.currentHolding!.itemData, 0), 30);
        // Looks twice, at 0.8 and at 1.5 seconds: the first time on the way out, the second on the
        // way back.
        game.Step(0.8f);
        var farthest = shot.worldPosition.Z;
        game.Step(0.7f);
        Assert.That((farthest, shot.worldPosition.Z),
            Is.EqualTo((4.2f, 1.5f)).Using<(float, float)>((a, b) => a.Item1 > 3 && a.Item2 < a.Item1 - 1));
    }

    [Test]
    public void AnItemMayTellHowFarItsBlastReaches()
    {
        var hits = 0;
        Stand<BurstReactor>(new(0, 50, 3.2f)).React += (_, _) => hits++;
        Take("gun");
        // The gun has no attribute called "nothing", so the bomb keeps its own distance of 1 and
        // misses what stands at 3.2. With "reach" the 3 applies and the near side of the cube, at
        // 2.7, is hit. The hits are not reset, as the first round must leave none.
        foreach (var attribute in (string[])["nothing", "reach"])           // the gun's reach is 3
        {
            var bomb = new SceneObject("bomb") { position = new(0, 50, 0) }.Add<NervousExplode>();
            (bomb._explosionDistance, bomb.ExplodeDistanceAttribute) = (1, attribute);
            // Its time is so short that it goes off during the next step, right where it was made.
            bomb.SetUp(0.001f, new(Picker.currentHolding!.itemData, 0), 30);
            game.Step(0.1f);
            Assert.That((bomb.IsAlive(), hits), Is.EqualTo((false, attribute == "reach" ? 1 : 0)));
        }
    }

    [Test]
    public void WhatHangsInTheSceneIsShotDown()
    {
        var counter = new SceneObject("counter").Add<ShootCounter>();
        var lantern = new SceneObject("lantern") { position = new(0, 1.6f, 6), layer = (int)Layer.Prop };
        var (shape, body) = (lantern.Add<Collider>(), lantern.Add<Engine.Body>());
        shape.size = new(2);
        (lantern.Add<ShootDownObject>().rigibody, lantern.Get<ShootDownObject>()!.collider) = (body, shape);
        Take("gun");
        // Several ticks have gone by in Take, so this shows that the lantern hangs still although
        // it has a body.
        Assert.That(lantern.position.Y, Is.EqualTo(1.6f));

        // The first order falls into the recovery and must not bring the lantern down; the second
        // comes after it has run out.
        Picker.coolDown = 0.1f;
        ShootingAction.OrderAnItemShoot(new(0.5f), false);
        Tick();
        Assert.That(counter.CurrentCount, Is.Zero, "the hand still recovers");
        Tick(2);
        ShootingAction.OrderAnItemShoot(new(0.5f), false);
        Tick(20);
        Assert.That((counter.CurrentCount, lantern.position.Y < 1), Is.EqualTo((1, true)));
        // What was shot down falls first and is removed some time later.
        Tick(100);
        Assert.That(lantern.IsAlive(), Is.False);
    }

    // ---- what an item is worth

    [TestCase(0, 25)]
    [TestCase(5, 28)]                                       // 10 + 5 of a hundred
    public void PracticeMakesItemsStronger(int calm, int atk)
    {
        // The gun names both skills, and their points add up to a percentage: 25 * 1.15 = 28.75,
        // of which 28 is kept. Without any stats the 25 stays as it is.
        ViewModel.Instance.stats = calm == 0 ? [] : [new() { statName = "aim", points = 10 }, new() { statName = "calm", points = calm }];
        var (gun, data) = (DataCollection.GetItemBlueprint("gun")!, new PickingItemData());
        // The plain values must be in before the skills are applied to them.
        data.SetItem("gun", gun);
        data.ApplyPlayerSkillEffectItem(gun);
        Assert.That((data.atk, data.damageable), Is.EqualTo((atk, true)));
    }

    // ---- drops

    [Test]
    public void DropsFillTheirSlotAndNoMore()
    {
        var bags = Own("bag", 2);
        DropItemFactory.BurstDropItem("bag", new(0, 1, 5), 2);
        Tick(80);
        Assert.That(bags.amount, Is.EqualTo(4));
        // The bag's slot holds 5, so of two more on top of 4 one is taken and the other is not
        // counted. The gun is endless and stays at 1 however many are found.
        DropItemFactory.BurstDropItem("bag", new(0, 1, 5), 2);
        DropItemFactory.BurstDropItem("gun", new(0, 1, 5), 2);
        Tick(80);
        Assert.That((bags.amount, cItemInventory.Mine!.itemDict["gun"].amount), Is.EqualTo((5, 1)), "one gun is enough for ever");
    }

    // ---- the ball that gathers things

    [Test]
    public void ABallBringsWhatIsLightEnough()
    {
        // A group of its own, which runs without the scene: here the systems alone move things.
        var ball = new SystemsGroup();
        ball.AddSystem<sMove>();
        ball.AddSystem<sCreateAttractBall>();
        ball.AddSystem<sUpdateAttractBall>();
        ball.AddSystem<sAttractItems>();
        ball.AddSystem<sRestAttractableItem>();
        ball.AddSystem<sHandleOnAttract>();
        ball.AddSystem<sUpdateAttracted>();
        ball.AddSystem<sKillAttractBall>();
        // Makes the collector, so its distance and speed can be set just after this.
        new sSetupPlayerCollect().Excute();
        (cItemCollecter.Instance.flyDistance, cItemCollecter.Instance.flySpeed) = (6, 10);

        cAttractable Lie(float z, float hp)
        {
            var leaf = Pool.AddEntity("leaf").AddComponent<cAttractable>();
            (leaf.hp, leaf.maxHp) = (hp, hp);
            leaf.AddComponent<cObject>();
            leaf.AddComponent<cTransform>().position.Set(new Vector3(0, 1.5f, z));
            return leaf;
        }
        // The leaf and the stone both lie about as far as the ball flies and differ in hp, while
        // the third is light but far out of reach.
        var (leaf, stone, away) = (Lie(6, 30), Lie(7, 10000), Lie(40, 1));
        Pool.AddEntity("throw").AddComponent<flagCreateAttractBall>();
        ball.Excute();
        // A second ball is asked for while the first is still in the hand, and must not be made.
        Pool.AddEntity("throw").AddComponent<flagCreateAttractBall>();
        for (var i = 0; i < 10; i++) ball.Excute();
        Assert.That((cItemCollecter.Instance.ballList.Count, cItemCollecter.Instance.ballList[0].flightDistance), Is.EqualTo((1, 0f)),
            "one at a time, and it waits in the hand");

        Pool.AddEntity("let go").AddComponent<flagReleaseAttractBall>();
        for (var i = 0; i < 60; i++) ball.Excute();
        // The stone keeps its full 10000, so what is too heavy is not worn down bit by bit either.
        // The ball itself is gone after its flight.
        Assert.That((leaf.Released, stone.Released, stone.hp, away.Released, cItemCollecter.Instance.ballList.Count),
            Is.EqualTo((true, false, 10000f, false, 0)));
    }
}
