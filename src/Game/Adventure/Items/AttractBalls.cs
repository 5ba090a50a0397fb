/*
 * Implements a ball that collects things, as pooled components and the systems that work on them.
 * Signals ask for a ball and for its release; the ball then passes through three states: out,
 * resting, back. While it is out or resting it wears down the hp of items near it, and those at
 * zero are tied to it and follow it. When it is home, a kill flag ends the ball together with its
 * items. The systems pass their results on through components and short-lived flags, so their
 * order within a round matters.
 */
using System.Numerics;

namespace Streetlore;

// A ball that flies out, rests, pulls what is near towards itself and brings it back. No adventure has one so far: who wants
// it adds these systems to its logic, in this order, after sMove.

/// <summary>What the player's ball can do.</summary>
public sealed class cItemCollecter : ECS_SingleComponent<cItemCollecter>
{
    public int maxAttractBall;
    public List<cAttractBall> ballList = [];
    public float attractForce, attractRadius, flyDistance, flySpeed, stayTime;
    public Template? attractBall;
}

public sealed class cAttractBall : ECS_Component
{
    /// <summary>
    /// The states are passed in this order and sUpdateAttractBall alone moves them on; OnInit sets
    /// the first.
    /// </summary>
    public const int FliesOut = 0, Stays = 1, FliesBack = 2;

    public int currentStatus;
    /// <summary>
    /// flightDistance and flightTime are the ball's own progress. The others are copied from
    /// cItemCollecter when it is made, so a later change there does not reach a ball already made.
    /// </summary>
    public float radius, attractForce, speed, flyDistance, stayTime, flightDistance, flightTime;
    /// <summary>
    /// Where the ball was made and where it must come back to. It is taken from the pool in OnInit
    /// and given back in OnRelease, so nobody may hold on to it longer than the ball lives.
    /// </summary>
    public IntVector shootPos = null!;
    public bool Shooted;
    public List<cAttractable> attractedList = [];

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        (currentStatus, shootPos, flightDistance, flightTime) = (FliesOut, IntVector.Gen(), 0, 0);
        // Components are used again, so the items of an earlier ball must not be left in the list.
        attractedList.Clear();
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        shootPos.Release();
        attractedList.Clear();
    }
}

/// <summary>Something that a ball can pull off its place.</summary>
public sealed class cAttractable : ECS_Component
{
    public string itemName = "";
    /// <summary>How much pull it withstands.</summary>
    public float hp, maxHp;
    /// <summary>
    /// Set once hp has been used up. From then on no ball pulls at the item any more, and
    /// sUpdateAttracted makes it follow this one.
    /// </summary>
    public cAttractBall? attractedBy;

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        attractedBy = null;
    }
}

public sealed class flagCreateAttractBall : ECS_Signal;
public sealed class flagReleaseAttractBall : ECS_Signal;
public sealed class flagKillAttractBall : ECS_Signal;
/// <summary>
/// Lives within one round: sAttractItems sets it, sRestAttractableItem reads it, and
/// sHandleOnAttract takes it away.
/// </summary>
public sealed class flagOnAttract : ECS_Signal;
public sealed class flagHandleCollectItem : ECS_Signal;

public sealed class cCollectableItems : ECS_Component
{
    public string itemName = "";
    public bool inAttract;
}

public sealed class flagNervousBulletHitOnProp : ECS_Signal
{
    public ECS_Entity? prop_Entity;
    public string itemName = "";
    public int atk;

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        // Lets go of the entity, so that a signal used again does not point to an old one.
        prop_Entity = null;
    }
}

public sealed class flagReportUsedCard : ECS_Signal { public int cardID; }

public sealed class sSetupPlayerCollect : ECS_Systems
{
    public override void Excute()
    {
        // Must have run before sCreateAttractBall, which reads these values through
        // cItemCollecter.Instance.
        var own = cPlayer.Instance.AddComponent<cItemCollecter>();
        own.attractBall = Assets.Find<Template>("AttractBall/AttractBall");
        own.ballList = [];
        own.maxAttractBall = 1;
        own.attractForce = 150;
        own.attractRadius = 4;
        own.flyDistance = 37;
        own.flySpeed = 7.5f;
        own.stayTime = 1;
    }
}

public sealed class sCreateAttractBall : ECS_Systems
{
    public override void Excute()
    {
        var own = cItemCollecter.Instance;
        // However many requests there are, at most one ball is made in a round, and none while
        // maxAttractBall are out. The requests are cleared either way, so one that was refused
        // does not come up again later.
        if (Pool.GetAccessComponentList<flagCreateAttractBall>().Count > 0 && own.ballList.Count < own.maxAttractBall) Create(own);
        Pool.ReleaseAllEntityWithComponent<flagCreateAttractBall>();

        if (Pool.GetAccessComponentList<flagReleaseAttractBall>().Count == 0) return;
        // Lets go of all balls in the list. Since creating comes first, a ball asked for and
        // released in the same round leaves at once.
        foreach (var ball in own.ballList)
        {
            ball.Shooted = true;
            ball.Entity.UnHide<cMove>();
        }
        Pool.ReleaseAllEntityWithComponent<flagReleaseAttractBall>();
    }

    static void Create(cItemCollecter own)
    {
        var (entity, eye) = (Pool.AddEntity("AttractBall"), MainCamera.Instance.owner);
        var ball = entity.AddComponent<cAttractBall>();
        ball.attractForce = own.attractForce;
        ball.flyDistance = own.flyDistance;
        ball.stayTime = own.stayTime;
        ball.radius = own.attractRadius;
        ball.speed = own.flySpeed;
        ball.Shooted = false;
        ball.shootPos.Set(eye.worldPosition);
        var place = entity.AddComponent<cTransform>();
        place.position.Set(eye.worldPosition);
        place.rotation.Set(eye.angles);
        place.scale.Set(eye.worldScale);
        var thing = entity.AddComponent<cObject>();
        // Without a template the ball has no visible object, but its entity and its movement are
        // still made.
        thing.sceneObject = own.attractBall?.Make();
        thing.sceneObject?.worldPosition = eye.worldPosition;
        var move = entity.AddComponent<cMove>();
        (move.cT, move.cG) = (place, thing);
        move.moveSpeed = own.flySpeed;
        move.movedDistance = 0;
        move.smoothVelocity = default;
        move.moveDir.Set(eye.forward);
        // The list holds the place against maxAttractBall until sKillAttractBall removes the ball.
        own.ballList.Add(ball);
        entity.Hide<cMove>();                               // it waits in the hand
    }
}

public sealed class sUpdateAttractBall : ECS_Systems
{
    /// <summary>
    /// How near to its starting point a returning ball counts as back. The ball passes through a
    /// stretch of 1 in all, so a single step must stay shorter than that.
    /// </summary>
    const float Home = 0.5f;

    public override void Excute()
    {
        foreach (var ball in Pool.GetAccessComponentList<cAttractBall>()) Update(ball, ball.AccessComponent<cMove>()!);
    }

    static void Update(cAttractBall ball, cMove move)
    {
        if (ball.currentStatus == cAttractBall.FliesOut)
        {
            // Adds up what sMove has covered, which is why this system comes after it. With
            // flyDistance 37 the ball stops on the first round that brings the sum above 37, so it
            // may rest slightly farther out.
            ball.flightDistance += move.movedDistance;
            if (ball.flightDistance <= ball.flyDistance) return;
            (ball.flightDistance, ball.currentStatus, move.moveSpeed) = (0, cAttractBall.Stays, 0);
        }
        else if (ball.currentStatus == cAttractBall.Stays)
        {
            ball.flightTime += GameDefine.logicTime;
            if (ball.flightTime <= ball.stayTime) return;
            (ball.currentStatus, move.moveSpeed) = (cAttractBall.FliesBack, ball.speed);
            // The way out was straight, so turning the direction round leads back to shootPos
            // without aiming anew.
            move.moveDir.Scale(-1);
        }
        else if (IntVector.Distance(move.cT.position, ball.shootPos) <= Home) ball.AddComponent<flagKillAttractBall>();
    }
}

public sealed class sAttractItems : ECS_Systems
{
    public override void Excute()
    {
        foreach (var ball in Pool.GetAccessComponentList<cAttractBall>())
        {
            // A ball in the hand or on its way back wins no new items; those it already has still
            // follow it.
            if (ball is not { Shooted: true, currentStatus: cAttractBall.FliesOut or cAttractBall.Stays }) continue;
            foreach (var item in Pool.GetAccessComponentList<cAttractable>())
                if (item.attractedBy is null && Apart(ball, item) <= ball.radius) Pull(ball, item);
        }
    }

    static float Apart(ECS_Component one, ECS_Component other)
        => IntVector.Distance(one.AccessComponent<cTransform>()!.position, other.AccessComponent<cTransform>()!.position);

    static void Pull(cAttractBall ball, cAttractable item)
    {
        // With a force of 150 and a logicTime of 0.02, each round costs 3 hp, so an item with 30
        // gives in after ten rounds. Two balls in reach add up.
        item.hp -= ball.attractForce * GameDefine.logicTime;
        // Set before the hp is tested, so that sRestAttractableItem does not refill an item in the
        // very round in which it was pulled.
        item.AddComponent<flagOnAttract>();
        if (item.hp > 0) return;
        item.attractedBy = ball;
        ball.attractedList.Add(item);
    }
}

/// <summary>Whoever is no longer pulled has its old strength again.</summary>
public sealed class sRestAttractableItem : ECS_Systems
{
    /// <summary>
    /// Must run between sAttractItems and sHandleOnAttract: earlier the flags are not set yet,
    /// later they are gone. A single round out of reach gives back the full maxHp.
    /// </summary>
    public override void Excute()
    {
        foreach (var item in Pool.GetAccessComponentList<cAttractable>())
            if (item.AccessComponent<flagOnAttract>() is null) item.hp = item.maxHp;
    }
}

public sealed class sHandleOnAttract : ECS_Systems { public override void Excute() => Pool.ReleaseComponentInPool<flagOnAttract>(); }

public sealed class sUpdateAttracted : ECS_Systems
{
    /// <summary>
    /// Faster than the 7.5 that sSetupPlayerCollect gives the ball, so that items can catch up with
    /// it.
    /// </summary>
    const float Speed = 10;

    public override void Excute()
    {
        foreach (var item in Pool.GetAccessComponentList<cAttractable>())
        {
            if (item.attractedBy is not { } ball) continue;
            var move = item.AddComponent<cMove>();
            (move.cT, move.cG, move.moveSpeed) = (item.AccessComponent<cTransform>()!, item.AccessComponent<cObject>()!, Speed);
            // Aimed anew each round, because the ball moves on while the item follows.
            move.moveDir.Set((ball.AccessComponent<cTransform>()!.position.Vector3() - move.cT.position.Vector3()).Unit());
        }
    }
}

/// <summary>A ball that is back ends, with all that it has brought.</summary>
public sealed class sKillAttractBall : ECS_Systems
{
    /// <summary>
    /// Filled during the walk over the flags and released after it, so that the pool is not changed
    /// while it is being walked. It is kept between rounds and emptied each time.
    /// </summary>
    readonly List<ECS_Entity> ReleaseList = [];

    public override void Excute()
    {
        foreach (var end in Pool.GetAccessComponentList<flagKillAttractBall>())
        {
            Log.Note("kill");
            var ball = end.AccessComponent<cAttractBall>()!;
            foreach (var item in ball.attractedList) ReleaseList.Add(item.Entity);
            ReleaseList.Add(ball.Entity);
            // Makes room for the next ball, which sCreateAttractBall refuses while the list is
            // full.
            cItemCollecter.Instance.ballList.Remove(ball);
        }
        Pool.ReleaseEntity(ReleaseList);
        ReleaseList.Clear();
    }
}
