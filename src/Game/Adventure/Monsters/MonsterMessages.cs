/*
 * Scripts on a monster's model that each answer one named message. Setup enters Reaction in a
 * MessageReactor under triggerMessage and hands that table back for the monster to keep; raising
 * the message then runs Reaction. Setup must come first, as it also supplies the monster that a
 * reaction may need. RandomOutLook has no part in this and picks a look on its first frame.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Answers one message of its monster.</summary>
public abstract class MonsterMessageReactor : Behaviour
{
    public string triggerMessage = "";
    /// <summary>The object with the table of messages; none means its own.</summary>
    public SceneObject? messageReactorTransform;

    protected MessageReactor _reactor = null!;
    protected cMonster monster = null!;

    /// <summary>
    /// Scripts that point to the same object share one table, because GetOrAdd makes it only once.
    /// An override may return null to stay out of the monster's list.
    /// </summary>
    public virtual MessageReactor? Setup(cMonster theMonster)
    {
        monster = theMonster;
        _reactor = (messageReactorTransform ?? owner).GetOrAdd<MessageReactor>();
        _reactor.RegReact(triggerMessage, Reaction);
        return _reactor;
    }

    public virtual void Reaction() { }
}

public sealed class MonsterMessageGainPoint : MonsterMessageReactor
{
    public int gainPoint;
    public override void Reaction() => cAdventureScene.Gain(gainPoint);
}

public sealed class MonsterMessageOnOffObject : MonsterMessageReactor
{
    public SceneObject? target;
    public bool targetOnOff;
    public override void Reaction() => target?.SetActive(targetOnOff);
}

/// <summary>Put it on a child of its own: it moves its object to where the copy should be.</summary>
public sealed class MonsterMessageSpawnObject : MonsterMessageReactor
{
    public Template? spawnObject;
    public bool detectParent;
    public float dieTime;
    public Vector3 targetScale = Vector3.One, offSet;

    /// <summary>
    /// The order counts. The copy is made under owner, moves with it to offSet, and only then is
    /// let go where it stands; let go sooner, it would miss the offset. The scale comes last, so
    /// for a freed copy it no longer depends on owner.
    /// </summary>
    public override void Reaction()
    {
        if (spawnObject is null) return;
        var copy = spawnObject.Make(owner);
        if (dieTime > 0) copy.DestroyIn(dieTime);
        owner.position = offSet;
        if (detectParent) copy.SetParentInPlace(null);
        copy.scale = targetScale;
    }
}

public sealed class MonsterMessageToAi : MonsterMessageReactor
{
    public string messageEffectToMonsterMind = "";
    public override void Reaction() => monster.monsterMind.toMonsterAiMessage = messageEffectToMonsterMind;
}

public sealed class MonsterMessageToEnableObject : MonsterMessageReactor
{
    public SceneObject? target;

    /// <summary>
    /// Without a target it takes itself off and is not registered, which is what allows target! in
    /// Reaction.
    /// </summary>
    public override MessageReactor? Setup(cMonster theMonster)
    {
        if (target is not null) return base.Setup(theMonster);
        owner.Remove(this);
        return null;
    }

    public override void Reaction() => target!.SetActive(true);
}

public sealed class MonsterMessageChangeMat : MonsterMessageReactor
{
    public SceneObject? targetMesh;
    /// <summary>The new look of the whole thing.</summary>
    public SKColor targetMat = SKColors.White;
    public override void Reaction() { if (targetMesh is not null) Material.Of(targetMesh).tint = targetMat; }
}

/// <summary>Lights up for a moment.</summary>
public sealed class MonsterDamageFlash : MonsterMessageReactor
{
    public SKColor flashColor = new(179, 26, 13);
    public float targetFlashTime = 0.5f;
    public SceneObject? renderer;

    public override void Reaction()
    {
        if (!isOn) return;                                  // the last blow may already have put it out of sight
        StopRoutines();
        StartRoutine(Flash(Material.Of(renderer ?? owner)));
    }

    IEnumerator Flash(Material material)
    {
        // The time is taken off before the colour is set, so the last pass has a progress of 1 or
        // more and leaves the emission dark. A targetFlashTime of zero skips the loop, and with it
        // the division.
        for (var remaining = targetFlashTime; remaining > 0;)
        {
            remaining -= Host.Current.delta;
            material.emission = Dimmed(flashColor, Strength(1 - remaining / targetFlashTime));
            yield return null;
        }
    }

    /// <summary>Up to the middle of its time, and down again.</summary>
    public static float Strength(float progress)
    {
        // Phase climbs to 1 and falls back, and the cube makes the rise quick at first: progress
        // 0.25 gives phase 0.5 and so 1 - 0.125 = 0.875, 0.5 gives 1, and 1 or more gives 0.
        var phase = progress < 0.5f ? MathF.Min(2 * progress, 1) : MathF.Max(2 * (1 - progress), 0);
        return 1 - MathF.Pow(1 - phase, 3);
    }

    static SKColor Dimmed(SKColor color, float part)
    {
        byte Dim(byte light) => (byte)(light * part);
        return new(Dim(color.Red), Dim(color.Green), Dim(color.Blue), Dim(color.Alpha));
    }
}

/// <summary>One of several looks, another one each time.</summary>
public sealed class RandomOutLook : Behaviour
{
    public List<SceneObject> outLookList = [];

    protected override void FirstFrame()
    {
        foreach (var look in outLookList) look.SetActive(false);
        if (outLookList.Count > 0) Chance.Of(outLookList).SetActive(true);
    }
}
