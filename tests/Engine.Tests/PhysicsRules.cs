/*
 * Plays small scenes in a windowless game and checks where bodies end up, which touch events were
 * sent and what rays meet. A test places its things with Put, lets time pass and then asserts. Two
 * clocks are used: `_game.Step` takes a span such as 5 or 0.1f, while `_game.host.Step` plays one
 * frame of 1/60 second, for tests that move things between frames. Diary and Mark sit on a thing's
 * owner and write down the calls they get. Log.Errors is shared by all tests, so it is emptied
 * before each one and must still be empty after it.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Streetlore.Tests;

/// <summary>The rules of weight, touch and sight that games trip over.</summary>
public class PhysicsRules
{
    Headless _game = null!;

    [SetUp] public void Start() { Log.Errors.Clear(); _game = new(); }

    [TearDown]
    public void End()
    {
        // Disposing comes before the check, so errors logged while the game shuts down count too,
        // and a failing check does not leave the game open.
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    static Collider Put(Vector3 at, Vector3 size, ColliderShape shape = ColliderShape.Box, bool trigger = false, int layer = 0,
        Body? body = null)
    {
        // The thing starts inactive and is switched on only when body, collider, size, shape and
        // trigger flag are set, so it does not enter play half made with default values.
        var thing = new SceneObject("thing", null) { position = at, layer = layer, active = false };
        if (body is not null) thing.Add(body);
        var collider = thing.Add<Collider>();
        (collider.size, collider.shape, collider.isTrigger) = (size, shape, trigger);
        thing.SetActive(true);
        return collider;
    }

    /// <summary>
    /// Writes events down in order, each followed by a space, so comparing with "enter exit "
    /// proves the order and that nothing came twice. Stays are only counted, because their number
    /// depends on the frames played.
    /// </summary>
    sealed class Diary : Behaviour, ITrigger, ICollision
    {
        public string text = "";
        public int stays;
        public void TriggerEnter(Collider other) => text += "enter ";
        public void TriggerStay(Collider other) => stays++;
        public void TriggerExit(Collider other) => text += "exit ";
        /// <summary>
        /// The speed is rounded to a whole number, so small differences in the solver do not change
        /// the text.
        /// </summary>
        public void CollisionEnter(Contact contact) => text += $"bump at {contact.speed:0} ";
        public void CollisionExit(Collider other) => text += "part ";
    }

    sealed class Mark : Behaviour, ICollision
    {
        public Vector3? at;
        /// <summary>
        /// Only the first contact is kept; a later bounce elsewhere does not overwrite it. Without
        /// a contact `at` stays null, and reading its value makes the test fail.
        /// </summary>
        public void CollisionEnter(Contact contact) => at ??= contact.point;
        public void CollisionExit(Collider other) { }
    }

    /// <summary>A pyramid without a middle: only its triangles hold what lies on it.</summary>
    static readonly Vector3[] Roof = [new(-1, 0, -1), new(0, 1, 0), new(1, 0, -1), new(1, 0, -1), new(0, 1, 0), new(1, 0, 1), new(1, 0, 1),
        new(0, 1, 0), new(-1, 0, 1), new(-1, 0, 1), new(0, 1, 0), new(-1, 0, -1)];

    /// <summary>
    /// The last number is the height at which the owner rests. A ball's size is its radius, so 0.5
    /// rests at 0.5; a box's is its full edge, so 1 rests at 0.5; the roof has its origin at its
    /// base and rests at 0.
    /// </summary>
    [TestCase(ColliderShape.Ball, 0.5f, 0.5f)]
    [TestCase(ColliderShape.Box, 1, 0.5f)]
    [TestCase(ColliderShape.Capsule, 0.5f, 0.5f)]
    [TestCase(ColliderShape.Mesh, 0, 0)]
    public void ThingsFallBumpAndRest(ColliderShape shape, float size, float height)
    {
        Put(new(0, -0.5f, 0), new(20, 1, 20));
        // Each shape falls 2.5 onto a floor whose top is at 0, so it lands at about √(2 · 9.81 ·
        // 2.5) = 7.0, the "bump at 7 ". With no bounce there must be exactly one bump.
        var thing = Put(new(0, height + 2.5f, 0), new(size), shape, body: new Body { bounce = 0 });
        // Triangles and diary arrive after the thing is active but before the first step, early
        // enough for the fall and its bump.
        if (shape == ColliderShape.Mesh) thing.triangles = Roof;
        var diary = thing.owner.Add<Diary>();
        _game.Step(5);
        Assert.Multiple(() =>
        {
            Assert.That(thing.owner.position.Y, Is.EqualTo(height).Within(0.03f));
            Assert.That(thing.body!.isResting);
            Assert.That(diary.text, Is.EqualTo("bump at 7 "));
        });
    }

    [Test]
    public void WhatStandsOnItsFeetTipsOverWhenItIsHitHighUp()
    {
        Put(new(0, -0.5f, 0), new(20, 1, 20));
        // The owner's position is at the feet: with the centre raised by half the height, the box
        // reaches from 0 to 1 and stands exactly on the floor.
        var pin = Put(new(0, 0, 0), new(0.2f, 1, 0.2f), body: new Body());
        pin.center = new(0, 0.5f, 0);                       // as models are made
        _game.Step(1);
        Assert.That(pin.owner.up.Y, Is.EqualTo(1).Within(0.001f), "it stands");
        // The ball flies level, as it has no gravity, and hits at 0.9, which is 0.4 above the
        // pin's centre. That lever tips the pin instead of only sliding it.
        var ball = Put(new(0, 0.9f, -3), new(0.15f), ColliderShape.Ball, body: new Body { gravity = false });
        ball.body!.velocity = new(0, 0, 12);
        _game.Step(3);
        // An up.Y below 0.2 means a tilt of more than 78 degrees, so the pin lies down rather than
        // leans.
        Assert.That(pin.owner.up.Y, Is.LessThan(0.2f));
        Assert.That(pin.owner.position.Z, Is.GreaterThan(0.2f));
    }

    [Test]
    public void WhatLiesOnSomethingFallsWhenThatGoesAway()
    {
        Put(new(0, -0.5f, 0), new(20, 1, 20));
        var table = Put(new(0, 1, 0), new(2, 0.2f, 2));
        var cup = Put(new(0, 1.3f, 0), new(0.2f), body: new Body());
        _game.Step(3);
        Assert.That((cup.body!.isResting, cup.owner.position.Y > 1), Is.EqualTo((true, true)));
        // The cup is at rest by now and nothing new touches it, so switching off its support has
        // to wake it. It then falls to the floor and lies at half its size, 0.1.
        table.enabled = false;
        _game.Step(2);
        Assert.That(cup.owner.position.Y, Is.EqualTo(0.1f).Within(0.03f));
    }

    [Test]
    public void ALiftCarriesAndPushesWhatIsFree()
    {
        // The lift's top is at 0.1 and the crate's half height is 0.25, so at 0.35 they just
        // touch. Only the lift is moved, 1.2 sideways and 2.4 up in 120 frames; the crate has to
        // follow through contact alone.
        var lift = Put(new(0, 0, 0), new(3, 0.2f, 3), body: new Body { kinematic = true });
        var crate = Put(new(0, 0.35f, 0), new(0.5f), body: new Body());
        for (var i = 0; i < 120; i++)
        {
            lift.owner.position += new Vector3(0.01f, 0.02f, 0);
            _game.host.Step();
        }
        Assert.That(Vector3.Distance(crate.owner.position, lift.owner.position + new Vector3(0, 0.35f, 0)), Is.LessThan(0.15f));
    }

    [Test]
    public void WhatIsThrownLeavesTheHandAndFliesSmoothly()
    {
        var hand = new SceneObject("hand") { position = new(0, 1, 0) };
        var stone = Put(default, new(0.1f), ColliderShape.Ball, body: new Body { kinematic = true, gravity = false, mass = 2 });
        stone.owner.SetParent(hand);
        for (var i = 0; i < 30; i++)
        {
            hand.position += new Vector3(0, 0.05f, 0);
            _game.host.Step();
        }
        // The stone's position was (0, 0, 0) relative to the hand, which has risen from 1 to 2.5
        // in 30 frames. Letting go in place must turn this into the world position (0, 2.5, 0).
        stone.owner.SetParentInPlace(null);
        stone.body!.kinematic = false;
        // An impulse of 6 on a mass of 2 gives a speed of 3, hence 3/60 for each frame below.
        stone.body.AddImpulse(new(0, 0, 6));
        Assert.That(stone.owner.position, Is.EqualTo(new Vector3(0, 2.5f, 0)).Using<Vector3>((a, b) => (a - b).Length() < 0.001f));
        _game.Step(0.1f);
        for (var i = 0; i < 20; i++)
        {
            var before = stone.owner.position;
            _game.host.Step();
            Assert.That((stone.owner.position - before).Z, Is.EqualTo(3 / 60f).Within(0.002f), "though steps are longer than frames");
        }
        // The hand rose at 3 per second, yet the stone, free of gravity, keeps its height: it does
        // not inherit the hand's speed.
        Assert.That(stone.owner.position.Y, Is.EqualTo(2.5f).Within(0.001f));
    }

    [Test]
    public void FrozenWaysStayAsTheyAre()
    {
        var cart = Put(new(0, 0, 0), new(1), body: new Body { frozen = Freeze.MoveY | Freeze.Turn });
        // The push acts off the centre and would turn the cart, and gravity would pull it down.
        // Height and angles are compared without tolerance, so the frozen ways must stay at
        // exactly 0.
        cart.body!.AddImpulse(new(2, 0, 0), at: new(0, 0.5f, 0.5f));
        _game.Step(0.5f);
        Assert.That((cart.owner.position.X > 0.5f, cart.owner.position.Y, cart.owner.angles), Is.EqualTo((true, 0f, Vector3.Zero)));
    }

    [TestCase(true, TestName = "a trigger moves by script, too")]
    [TestCase(false, TestName = "the trigger stands still")]
    public void WhatAScriptMovesThroughATriggerEntersAndLeavesOnce(bool both)
    {
        // Without a body the gate is a fixed trigger; with a kinematic one both sides are moved by
        // script. The gate then rises by only 0.1 in all and stays in the missile's way.
        var gate = Put(Vector3.Zero, new(2), trigger: true, body: both ? new Body { kinematic = true } : null);
        var missile = Put(new(-5, 0, 0), new(0.2f), ColliderShape.Ball, body: new Body { kinematic = true });
        var (atGate, atMissile) = (gate.owner.Add<Diary>(), missile.owner.Add<Diary>());
        for (var i = 0; i < 100; i++)
        {
            // The missile goes from -5 to 5 and overlaps the gate between -1.2 and 1.2, about 24
            // frames, so more than 10 stays leaves some slack.
            missile.owner.position += new Vector3(0.1f, 0, 0);
            if (both) gate.owner.position += new Vector3(0, 0.001f, 0);
            _game.host.Step();
        }
        Assert.That((atGate.text, atMissile.text), Is.EqualTo(("enter exit ", "enter exit ")));
        Assert.That(atGate.stays, Is.GreaterThan(10));
    }

    [TestCase("off")]
    [TestCase("collider off")]
    [TestCase("body off")]
    [TestCase("destroyed")]
    [TestCase("jumps away")]
    public void WhoEndsInsideATriggerLeavesOnce(string how)
    {
        var atGate = Put(Vector3.Zero, new(2), trigger: true).owner.Add<Diary>();
        var guest = Put(Vector3.Zero, new(0.2f), ColliderShape.Ball, body: new Body { kinematic = true });
        _game.Step(0.5f);
        // The guest does not move for about 30 frames, so the stays show that a trigger keeps
        // reporting a thing at rest.
        Assert.That((atGate.text, atGate.stays > 10), Is.EqualTo(("enter ", true)), "resting inside it stays");
        // Five ways to stop overlapping, each of which must give the gate one exit, even where the
        // guest is switched off or gone and can no longer be tested for overlap.
        if (how == "off") guest.owner.SetActive(false);
        else if (how == "collider off") guest.enabled = false;
        else if (how == "body off") guest.body!.enabled = false;
        else if (how == "destroyed") guest.owner.Destroy();
        else guest.owner.position = new(50, 0, 0);
        _game.Step(0.1f);
        Assert.That(atGate.text, Is.EqualTo("enter exit "));
    }

    /// <summary>
    /// Switches its owner off in the middle of the enter call, while the other side may not yet
    /// have been told.
    /// </summary>
    sealed class Bubble : Behaviour, ITrigger { public void TriggerEnter(Collider other) => owner.SetActive(false); }

    [TestCase(true)]
    [TestCase(false)]
    public void WhoBurstsOnTouchHasStillBeenThere(bool first)
    {
        // `first` decides whether the gate is made before or after the bubble, so the result
        // cannot hang on the order in which the two are told.
        var atGate = first ? Put(Vector3.Zero, new(2), trigger: true).owner.Add<Diary>() : null;
        var bubble = Put(Vector3.Zero, new(0.2f), ColliderShape.Ball, body: new Body { kinematic = true });
        bubble.owner.Add<Bubble>();
        atGate ??= Put(Vector3.Zero, new(2), trigger: true).owner.Add<Diary>();
        _game.Step(0.1f);
        Assert.That((atGate.text, bubble.owner.active), Is.EqualTo(("enter exit ", false)));
    }

    [TestCase(float.PositiveInfinity)]
    [TestCase(float.NaN)]
    public void WhoIsSentToNowhereHarmsNobody(float nowhere)
    {
        Put(new(0, -0.5f, 0), new(100_000, 1, 100_000));
        var lost = Put(Vector3.Zero, new(1), body: new Body { kinematic = true });
        var faller = Put(new(0, 3, 0), new(1), body: new Body());
        // All three coordinates become infinite or NaN. The floor must still be found by a ray and
        // the falling box must keep a finite height, so one bad position does not spoil the shared
        // search structure.
        lost.owner.position = new(nowhere);
        _game.Step(2);
        Assert.That(Physics.Raycast(new(new(5, 3, 0), -Vector3.UnitY), out _));
        lost.owner.position = new(0, 0.5f, 0);
        lost.body!.enabled = false;
        _game.Step(0.1f);
        // Back at a height of 0.5, a cube of 1 has its low corner at (-0.5, 0, -0.5). The exact
        // match shows that nothing of the bad position lingers in its bounds.
        Assert.That(lost.bounds.Low, Is.EqualTo(new Vector3(-0.5f, 0, -0.5f)));
        Assert.That(float.IsFinite(faller.owner.position.Y));
    }

    [TestCase(0.1f)]
    [TestCase(1)]
    public void WhatBouncesOffAtOnceTellsWhereItHit(float bounce)
    {
        // The wall's near face is at 3 - 0.5 = 2.5. At speed 20 the ball covers 0.33 in a frame,
        // more than the tolerance of 0.25, so the contact must tell the place of impact and not
        // where the ball is afterwards.
        Put(new(0, 0, 3), new(8, 8, 1));
        var mark = Put(new(2, 1, 0), new(0.1f), ColliderShape.Ball,
            body: new Body { gravity = false, bounce = bounce, velocity = new(0, 0, 20) }).owner.Add<Mark>();
        _game.Step(0.5f);
        Assert.That(Vector3.Distance(mark.at!.Value, new(2, 1, 2.5f)), Is.LessThan(0.25f));
    }

    [Test]
    public void LayersThatDoNotMeetPassThroughEachOther()
    {
        // The table of layers is static and outlives the game, so the finally block restores it
        // for the tests that follow.
        Physics.LetMeet(8, 12, false);
        try
        {
            var floor = Put(new(0, -0.5f, 0), new(20, 1, 20), layer: 12).owner.Add<Diary>();
            var ghost = Put(new(0, 1, 0), new(0.5f), layer: 8, body: new Body());
            _game.Step(2);
            Assert.That((floor.text, ghost.owner.position.Y < -5), Is.EqualTo(("", true)));
        }
        finally { Physics.LetMeet(8, 12, true); }
    }

    [Test]
    public void RaysMeetTheNearestOfTheirLayersButNotWhatTheyStartIn()
    {
        Put(Vector3.Zero, new(2), trigger: true);
        var near = Put(new(0, 0, 5), new(1), layer: 9);
        var far = Put(new(0, 0, 9), new(0.5f), ColliderShape.Ball, layer: 7);
        // The ray starts inside the trigger, which must not be reported. The near box begins at 5
        // - 0.5 = 4.5, and the far ball behind it shows only when the mask `1 << 7` leaves layer 9
        // out.
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);
        Assert.Multiple(() =>
        {
            Assert.That(Physics.Raycast(ray, out var hit) ? (hit.collider, hit.distance) : default, Is.EqualTo((near, 4.5f)));
            Assert.That(Physics.Raycast(ray, out hit, layers: 1 << 7) ? hit.collider : null, Is.EqualTo(far));
            Assert.That(Physics.Raycast(ray, out _, distance: 4), Is.False);
            Assert.That(Physics.RaycastAll(ray).ConvertAll(h => h.collider), Is.EqualTo(new[] { near, far }));
            // The sphere's centre passes 0.5 above the box's top edge, so with radius 0.6 it
            // touches √(0.36 - 0.25) = 0.33 before the face: 4.5 - 0.33 = 4.17.
            Assert.That(Physics.SphereCast(new(new(0, 1, 0), Vector3.UnitZ), 0.6f, out hit, layers: 1 << 9) ? hit.distance : 0,
                Is.EqualTo(4.17f).Within(0.05f));
            Assert.That(Physics.OverlapSphere(new(0, 0, 8), 1), Is.EqualTo(new[] { far }));
            Assert.That(near.ClosestPoint(new(0, 0, 0)), Is.EqualTo(new Vector3(0, 0, 4.5f)));
        });
    }

    [Test]
    public void AHouseIsMetFromOutsideOnly()
    {
        var house = Put(new(0, 0, 5), default, ColliderShape.Mesh);
        house.triangles = Roof;
        Assert.Multiple(() =>
        {
            Assert.That(Physics.Raycast(new(new(0, 5, 5), -Vector3.UnitY), out var hit) ? hit.distance : 0, Is.EqualTo(4).Within(0.001f));
            // The direction is 2000 long, but the distance is in world units. At height 0.5 the 45
            // degree slope is half a unit from the middle, so the hit is at 4.5.
            Assert.That(Physics.Raycast(new(new(0, 0.5f, 0), new(0, 0, 2000)), out hit) ? hit.distance : 0, Is.EqualTo(4.5f).Within(0.001f),
                "a way is not a length");
            Assert.That(hit.normal.Z, Is.LessThan(-0.7f));
            // From within, a ray meets only the backs of the triangles, which do not count. A
            // sphere that already overlaps the roof at its start counts only with `alsoInside`.
            Assert.That(Physics.Raycast(new(new(0, 0.2f, 5), Vector3.UnitY), out _), Is.False);
            Assert.That(Physics.SphereCast(new(new(0, 0.4f, 5), Vector3.UnitY), 0.5f, out _), Is.False);
            Assert.That(Physics.SphereCast(new(new(0, 0.4f, 5), Vector3.UnitY), 0.5f, out _, alsoInside: true));
            // The expected 3.29 is where the sphere would touch the slopes if they ran on; the tip
            // itself is met at 3.5. The tolerance covers both.
            Assert.That(Physics.SphereCast(new(new(0, 5, 5), -Vector3.UnitY), 0.5f, out hit) ? hit.distance : 0,
                Is.EqualTo(4 - 0.5f * MathF.Sqrt(2) + 0.0f).Within(0.3f));
        });
        // No step follows the move, so the ray must use the owner's present position and not that
        // of the last step.
        house.owner.position = new(0, 0, 9);
        Assert.That(Physics.Raycast(new(new(0, 0.5f, 0), Vector3.UnitZ), out var moved) ? moved.distance : 0,
            Is.EqualTo(8.5f).Within(0.001f), "scripts move things between the steps");
    }

    [Test]
    public void WhatRestsLeavesNoGarbageAndKeepsAsking()
    {
        Put(new(0, -0.5f, 0), new(200, 1, 200));
        // The crates are 0.5 wide and 1 apart, already on the floor, so they rest without touching
        // each other.
        for (var i = 0; i < 100; i++) Put(new(i % 10, 0.25f, i / 10), new(0.5f), body: new Body());
        var mover = Put(new(0, 5, 0), new(1), trigger: true, body: new Body { kinematic = true });
        void Play()
        {
            for (var i = 0; i < 300; i++)
            {
                mover.owner.position = new(i * 0.01f, 5, 0);
                Physics.Raycast(new(new(0, 3, 0), -Vector3.UnitY), out _);
                _game.host.Step();
            }
        }
        // The first round is for warming up: code is compiled, buffers grow and the crates come to
        // rest. Only the second is measured, and only for this thread.
        Play();
        var before = GC.GetAllocatedBytesForCurrentThread();
        Play();
        var spent = GC.GetAllocatedBytesForCurrentThread() - before;
        Assert.That(spent, Is.Zero);
    }

    [Test]
    public void PlacesInTheWorldFollowTheirParents()
    {
        var parent = new SceneObject("parent") { position = new(1, 0, 0), angles = new(0, 90, 0) };
        var child = new SceneObject("child", parent) { position = new(0, 0, 2) };
        // A yaw of 90 turns the child's way of 2 along Z into X, so it stands at 1 + 2 = 3.
        Assert.That(child.worldPosition, Is.EqualTo(new Vector3(3, 0, 0)).Using<Vector3>((a, b) => (a - b).Length() < 1e-4f));
        Assert.That(child.forward.X, Is.EqualTo(1).Within(1e-4f), "positive yaw turns right");
        // The target is given in the world: from (3, 0, 0) it lies straight along Z, whatever the
        // parent's turn.
        child.LookAt(new(3, 0, 5));
        Assert.That((child.forward - Vector3.UnitZ).Length(), Is.LessThan(1e-4f));
        // The pitches stay within ±90 degrees, where a turn has one set of such angles, so going
        // there and back can be compared.
        foreach (var angles in new Vector3[] { new(10, 20, 30), new(-80, 170, 5), new(0, -90, 0) })
            Assert.That((SceneObject.Angles(SceneObject.Turn(angles)) - angles).Length(), Is.LessThan(0.01f));
    }

    /// <summary>It would hold all that it knows of its scene.</summary>
    [Test]
    public void ABodyThatWentIsForgottenAlsoWhereNothingFalls()
    {
        // The body lives through a step, so the engine has met it, and is then destroyed. The next
        // step runs with just a trigger and no body at all, and must still let go of it.
        var gone = PutAndTake();
        Put(Vector3.Zero, Vector3.One, trigger: true);
        _game.Step(0.1f);
        GC.Collect();
        Assert.That(gone.IsAlive, Is.False);

        [MethodImpl(MethodImplOptions.NoInlining)]          // else this test would hold it
        WeakReference PutAndTake()
        {
            var body = new Body { kinematic = true };
            Put(Vector3.Zero, Vector3.One, body: body);
            _game.Step(0.1f);
            body.owner.Destroy();
            return new(body);
        }
    }
}
