using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The rules of weight, touch and sight that games trip over.</summary>
public class PhysicsRules
{
    Headless _game = null!;

    [SetUp] public void Start() { Log.Errors.Clear(); _game = new(); }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    static Collider Put(Vector3 at, Vector3 size, ColliderShape shape = ColliderShape.Box, bool trigger = false, int layer = 0, Body? body = null)
    {
        var thing = new SceneObject("thing", null) { position = at, layer = layer, active = false };
        if (body is not null) thing.Add(body);
        var collider = thing.Add<Collider>();
        (collider.size, collider.shape, collider.isTrigger) = (size, shape, trigger);
        thing.SetActive(true);
        return collider;
    }

    sealed class Diary : Behaviour, ITrigger, ICollision
    {
        public string text = "";
        public void TriggerEnter(Collider other) => text += "enter ";
        public void TriggerExit(Collider other) => text += "exit ";
        public void CollisionEnter(Contact contact) => text += "bump ";
    }

    [TestCase(ColliderShape.Ball, 0.5f)]
    [TestCase(ColliderShape.Box, 1)]
    public void ThingsFallBumpAndRest(ColliderShape shape, float size)
    {
        Put(new(0, -0.5f, 0), new(20, 1, 20));
        var ball = Put(new(0, 3, 0), new(size), shape, body: new Body());
        var diary = ball.owner.Add<Diary>();
        _game.Step(4);
        Assert.Multiple(() =>
        {
            Assert.That(ball.owner.position.Y, Is.EqualTo(0.5f).Within(0.05f));
            Assert.That(ball.body!.isResting);
            Assert.That(diary.text, Does.StartWith("bump"));
        });
    }

    [Test]
    public void WhatAScriptMovesThroughATriggerEntersAndLeavesOnce()
    {
        var gate = Put(Vector3.Zero, new(2), trigger: true);
        var missile = Put(new(-5, 0, 0), new(0.2f), ColliderShape.Ball, body: new Body { kinematic = true });
        var (atGate, atMissile) = (gate.owner.Add<Diary>(), missile.owner.Add<Diary>());
        for (var i = 0; i < 100; i++)
        {
            missile.owner.position += new Vector3(0.1f, 0, 0);
            _game.host.Step();
        }
        Assert.That((atGate.text, atMissile.text), Is.EqualTo(("enter exit ", "enter exit ")));
        missile.owner.position = Vector3.Zero;
        _game.Step(0.1f);
        missile.owner.Destroy();
        _game.Step(0.1f);
        Assert.That(atGate.text, Is.EqualTo("enter exit enter exit "), "who ends inside leaves as well");
    }

    [Test]
    public void RaysMeetTheNearestOfTheirLayersButNotWhatTheyStartIn()
    {
        Put(Vector3.Zero, new(2), trigger: true);
        var near = Put(new(0, 0, 5), new(1), layer: 9);
        var far = Put(new(0, 0, 9), new(0.5f), ColliderShape.Ball, layer: 7);
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);
        Assert.Multiple(() =>
        {
            Assert.That(Physics.Raycast(ray, out var hit) ? (hit.collider, hit.distance) : default, Is.EqualTo((near, 4.5f)));
            Assert.That(Physics.Raycast(ray, out hit, layers: 1 << 7) ? hit.collider : null, Is.EqualTo(far));
            Assert.That(Physics.Raycast(ray, out _, distance: 4), Is.False);
            Assert.That(Physics.RaycastAll(ray).ConvertAll(h => h.collider), Is.EqualTo(new[] { near, far }));
            Assert.That(Physics.SphereCast(new(new(0, 1, 0), Vector3.UnitZ), 0.6f, out hit, layers: 1 << 9) ? hit.distance : 0, Is.EqualTo(4.17f).Within(0.05f));
            Assert.That(Physics.OverlapSphere(new(0, 0, 8), 1), Is.EqualTo(new[] { far }));
            Assert.That(Physics.ClosestPoint(near, new(0, 0, 0)), Is.EqualTo(new Vector3(0, 0, 4.5f)));
        });
    }

    [Test]
    public void PlacesInTheWorldFollowTheirParents()
    {
        var parent = new SceneObject("parent") { position = new(1, 0, 0), angles = new(0, 90, 0) };
        var child = new SceneObject("child", parent) { position = new(0, 0, 2) };
        Assert.That(child.worldPosition, Is.EqualTo(new Vector3(3, 0, 0)).Using<Vector3>((a, b) => (a - b).Length() < 1e-4f));
        Assert.That(child.forward.X, Is.EqualTo(1).Within(1e-4f), "positive yaw turns right");
        child.LookAt(new(3, 0, 5));
        Assert.That((child.forward - Vector3.UnitZ).Length(), Is.LessThan(1e-4f));
        foreach (var angles in new Vector3[] { new(10, 20, 30), new(-80, 170, 5), new(0, -90, 0) })
            Assert.That((SceneObject.Angles(SceneObject.Turn(angles)) - angles).Length(), Is.LessThan(0.01f));
    }
}
