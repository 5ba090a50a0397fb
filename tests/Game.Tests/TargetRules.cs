/*
 * Tests how props take damage from shots and how their weak points appear, move, time out and come
 * back. A test calls Set to build a prop from the content and set up its damage script, then
 * alternates Hit, which fires a shot at one damage point and returns the message the part got,
 * with Pass, which lets game time go by. Body and Weak pick the points to aim at, and Kind gives
 * the behaviour particular to the prop. High HP values keep a target alive where only its weak
 * points matter.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Things that are worked on with shots, as the game has them, and where each kind wants to be hit.</summary>
public class TargetRules : PropTest
{
    sealed class Shot : NervousBullet { public Shot(PickingItemData data, int level) => bulletData = new(data, level); }

    PropComponent_ShootDamageSystem target = null!;
    ShootReactor_ResourceDamagePoint Body => target.DamagePoints.Find(point => !point.IsWeakPoint)!;
    /// <summary>
    /// Builds a new list on each call in the order of DamagePoints, so an index means the same
    /// point only while that order holds.
    /// </summary>
    List<ShootReactor_ResourceDamagePoint> Weak => target.DamagePoints.FindAll(point => point.IsWeakPoint);
    T Kind<T>() where T : DamagePointBehaviour => (T)target.DPBehaviour!;

    void Set(string name, params (string Key, float Value)[] numbers)
    {
        var made = Content.Current["props/" + name].Make(thing);
        // The record has to be in place before Setup is given the part. Tests that change fields
        // of the script do so after Set, on the finished target.
        part.shareKeyData = numbers.ToDictionary(one => one.Key, one => one.Value);
        target = made.Get<PropPart>()!.Scripts<PropPartMonoComponent>([]).OfType<PropComponent_ShootDamageSystem>().Single();
        target.Setup(part);
        game.Step(0.05f);
    }

    /// <summary>What the part hears of a hit.</summary>
    string? Hit(ShootReactor_ResourceDamagePoint point, int atk = 10, int level = 0, Vector3? at = null, params string[] attributes)
    {
        // Clearing the last message lets a null result mean that this very hit sent none.
        part.monoMessageToPart = null;
        var data = new PickingItemData { pickingItemName = "pea", atk = atk,
            itemAttributes = new(attributes.Append("mining").Append("chopping").Append("sweeping")
                .Select(one => KeyValuePair.Create(one, 4))), powerProperties = new() { powerLevelEffect = 0.5f } };
        point.React!(new Shot(data, level), at ?? point.owner.worldPosition);
        return part.monoMessageToPart;
    }

    void Pass(float seconds)
    {
        // Runs steps of 0.05 seconds, 20 to the second, with a started step counted as a whole
        // one. The script is updated by hand before each game step.
        for (var i = 0; i < seconds * 20; i++)
        {
            target.OnUpdate(0.05f);
            game.Step(0.05f);
        }
    }

    /// <summary>
    /// Charge and weak point multiply: 10 × (1 + 2 × 0.5) × 3 = 60 for a level 2 shot at a weak
    /// point.
    /// </summary>
    [TestCase(false, 0, 10)]
    [TestCase(false, 2, 20)]                                // half as much again for each level
    [TestCase(true, 0, 30)]
    [TestCase(true, 2, 60)]
    public void AHitCountsByItsChargeAndItsPlace(bool isWeak, int level, float damage)
    {
        Set("StubbornRock", ("HP", 100), ("weak", 3));
        Assert.That((Hit(isWeak ? Weak[0] : Body, level: level), target.CurrentHp),
            Is.EqualTo((isWeak ? "OnWeakPointHit" : "OnDamagePointHit", 100 - damage)));
    }

    [Test]
    public void OnlyWhatFitsWorksAndTheLastHitEndsIt()
    {
        Set("StubbornRock", ("HP", 20));
        // Shots carry mining, chopping and sweeping at 4, so a demand of 5 turns them away, while
        // 4 is just enough.
        target.ReactToAttributes[0].value = 5;
        Assert.That((Hit(Body), target.CurrentHp), Is.EqualTo(((string?)null, 20f)), "too weak a tool");
        target.ReactToAttributes[0].value = 4;
        target.BasicDamageAttributeName = "mining";
        // The damage is the 4 of the named attribute, not the atk of 50, so 20 drops to 16.
        Hit(Body, atk: 50);
        Assert.That(target.CurrentHp, Is.EqualTo(16), "its own worth counts, though the item is stronger");
        target.BasicDamageAttributeName = "";
        Assert.That((Hit(Body, atk: 50), target.IsActive), Is.EqualTo(("OnDie", true)));
        // The fatal hit leaves the target active at first; it goes off while time passes, and a
        // hit after that sends no message.
        Pass(0.1f);
        Assert.That((Hit(Body), target.owner.active, target.IsActive), Is.EqualTo(((string?)null, false, false)));
    }

    [Test]
    public void ARocksWeakPointJumpsAboutNearTheFirstHit()
    {
        Set("StubbornRock", ("HP", 999), ("WeakPointDuration", 1));
        var (kind, first) = (Kind<DamagePointBehaviour_Rock>(), Body.owner.worldPosition + new Vector3(0.1f, 0.7f, 1));
        Hit(Body, at: first);
        var (origin, reach, place) = (kind.WeakPointSpawnArea.ClosestPoint(first), kind.StartSpawnRadius, Weak[0].owner.worldPosition);
        Hit(Body, at: first + Vector3.UnitX);
        Assert.That(Weak[0].owner.worldPosition, Is.EqualTo(place), "another hit beside it does not move it");
        for (var i = 0; i < 6; i++)
        {
            // Shrinks before the first check, so even the first place lies within the start radius
            // times the decay rate. The larger of the X and Y distances counts, which makes the
            // reach a square around the origin.
            reach *= kind.SpawnRadiusDecayRate;
            var way = Weak[0].owner.worldPosition - origin;
            Assert.That(MathF.Max(MathF.Abs(way.X), MathF.Abs(way.Y)), Is.LessThanOrEqualTo(reach + 0.001f));
            Hit(Weak[0]);
        }
        // The last weak hit restarts the 1 second: the point is still there at 0.9 and gone at
        // 1.1.
        Pass(0.9f);
        Assert.That(Weak[0].owner.isActive, "each hit gives it new time");
        Pass(0.2f);
        Assert.That(Weak[0].owner.isActive, Is.False);
    }

    [Test]
    public void ACrystalFallsWithItsShareOfTheRockAndAnswersEachToolInItsOwnWay()
    {
        Set("CrystalRock", ("HP", 100));
        target.BasicDamageAttributeName = "";
        var kind = Kind<DamagePointBehaviour_GoldRush>();
        kind.specialActions = [new() { onHitMsg = "sticky", reactToAttributes = [new() { field = "sweet" }] },
            new() { onHitMsg = "wet", reactToAttributes = [new() { field = "chopping" }] }];
        // The first shot carries chopping as well as sweet, so it fits both actions, and the one
        // listed first answers.
        Assert.That((Hit(Body, atk: 45, attributes: "sweet"), Hit(Body, atk: 1)), Is.EqualTo(("sticky", "wet")));
        Assert.That(kind.visualStages.Select(stage => stage.tr.parent is null), Is.EqualTo(new[] { false, false }));
        Hit(Body, atk: 54);
        Assert.That(kind.visualStages.Select(stage => stage.tr.parent is null), Is.EqualTo(new[] { true, true }), "both at once");
        // The fallen stages no longer have a parent, so the test destroys them itself.
        foreach (var stage in kind.visualStages) stage.tr.Destroy();
    }

    [Test]
    public void ATreesNotchStaysWhereItWasCut()
    {
        Set("ShaggyTree", ("HP", 999), ("WeakPointDuration", 1));
        var cut = Body.owner.worldPosition + new Vector3(0.3f, 2, 1);
        Hit(Body, at: cut);
        // 0.8 and 0.8 make 1.6 seconds, past the duration of 1, so the hit between them must have
        // renewed the time without moving the point.
        Pass(0.8f);
        Hit(Weak[0]);
        Pass(0.8f);
        Assert.That((Weak[0].owner.isActive, Vector3.Distance(Weak[0].owner.worldPosition, cut) < 0.001f), Is.EqualTo((true, true)));
    }

    [Test]
    public void WhoHitsAllBottlesStartsThemAnew()
    {
        Set("DizzyBottles", ("HP", 999));
        Assert.That(Weak.Select(point => point.owner.isActive), Has.None.True);
        Hit(Body);
        // Each bottle hit goes out and the rest stay lit: before the second hit the states are
        // false, true, true. Hitting the last one lights all three again.
        foreach (var (i, point) in Weak.Index())
        {
            Assert.That(Weak.Select(one => one.owner.isActive), Is.EqualTo(Enumerable.Range(0, 3).Select(n => n >= i)));
            Hit(point);
        }
        Assert.That(Weak.Select(point => point.owner.isActive), Has.All.True);
        Pass(2.1f);
        Assert.That(Weak.Select(point => point.owner.isActive), Has.None.True);
    }

    [Test]
    public void SparksGoOutOneByOneAndTheThirdLightsThemAgain()
    {
        Set("FuseBox", ("HP", 999), ("WeakPointDuration", 2));
        Hit(Body);
        Pass(1.5f);
        Hit(Weak[0]);
        // By now 2.5 seconds have passed since the body hit, more than the duration of 2; the
        // other two are still lit because hitting the first renewed their time.
        Pass(1);
        Assert.That(Weak.Select(point => point.owner.isActive), Is.EqualTo(new[] { false, true, true }), "the others are charged again");
        Hit(Weak[1]);
        Hit(Weak[2]);
        Assert.That(Weak.Select(point => point.owner.isActive), Has.All.True);
        Pass(2.1f);
        Assert.That(Weak.Select(point => point.owner.isActive), Has.None.True);
    }

    [Test]
    public void AWokIsScrubbedInTime()
    {
        Set("SootyWok", ("HP", 999), ("weak", 3), ("HitTime", 1), ("HitTimeBuffer", 0.2f));
        Hit(Body);
        Pass(0.5f);
        var before = target.CurrentHp;
        Hit(Weak[0]);
        Assert.That(before - target.CurrentHp, Is.EqualTo(10), "off the beat");
        // Brings the time since the body hit to 1, the HitTime, so this hit gets the factor 3. The
        // early one at 0.5 lay outside the buffer of 0.2 and counted plainly.
        Pass(0.5f);
        before = target.CurrentHp;
        Hit(Weak[0]);
        Assert.That(before - target.CurrentHp, Is.EqualTo(30));
        part.monoMessageToPart = null;
        // The field is used here as a time in seconds; waiting a little longer than it ends the
        // weak point and sends the message.
        Pass(Kind<DamagePointBehaviour_Dirt>()._numOfWeakPointPerCountdown + 0.1f);
        Assert.That((part.monoMessageToPart, Weak[0].owner.isActive), Is.EqualTo(("OnWeakPointEnd", false)));
    }

    [Test]
    public void OnlyTheGuestsOfABookCount()
    {
        // An atk of 10 taken from 4.5 would end it at the first bug, yet the fifth does, as with 1
        // a bug: four leave 0.5. The body hit is reported but costs nothing.
        Set("BookHotel", ("HP", 4.5f));
        Assert.That(Weak.Select(point => point.owner.name), Is.EqualTo(new[] { "bug_0", "bug_1", "bug_2", "bug_3", "bug_4" }));
        Assert.That((Hit(Body), target.CurrentHp), Is.EqualTo(("OnDamagePointHit", 4.5f)));
        Pass(0.5f);
        var area = Kind<DamagePointBehaviour_Bug>()._moveArea.bounds;
        foreach (var bug in Weak)
        {
            // Clamping leaves a position unchanged if it is inside the box, so equality proves
            // that the bug kept to its area.
            Assert.That((bug.owner.isActive, Vector3.Clamp(bug.owner.worldPosition, area.Low, area.High)),
                Is.EqualTo((true, bug.owner.worldPosition)));
            Assert.That(Hit(bug), Is.EqualTo(bug == Weak[^1] ? "OnDie" : "OnWeakPointHit"));
        }
    }

    /// <summary>
    /// Null stands for a record without the key, which hides the part just as 0 does.
    /// </summary>
    [TestCase(1, true)]
    [TestCase(0, false)]
    [TestCase(null, false)]
    public void APartShowsWhereItsRecordWantsIt(int? value, bool isShown)
    {
        part.shareKeyData = value is { } number ? new() { ["flag"] = number } : [];
        new PropComponent_OnOffByShareKey { OnOffKeyname = "flag" }.Setup(part);
        Assert.That(thing.active, Is.EqualTo(isShown));
    }
}
