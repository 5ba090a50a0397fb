/*
 * Lets a group of monsters attack a friend, and reports the outcome as the message Saved or Die on
 * the prop part. Setup hands its callbacks to the monsters and starts at once or on startMessage.
 * From then on OnUpdate drives the monsters until the friend has no health left, and both their
 * attacks and the player's stray shots end in NpcGetDamage.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Somebody is beset by pests, and the player shoots them away. Whoever aims badly hits the friend.</summary>
public sealed class PropComponent_NpcAttackByMonster : PropPartMonoComponent
{
    const string Saved = "Saved", Die = "Die", Hurt = "Hurt";

    public Collider npcCollider = null!;
    public Animator? npcActor;
    public List<PropComponentElement_AttackNpcMonster> monsters = [];
    public int npcMaxHp;
    /// <summary>The word of its prop that begins it; without one it begins at once.</summary>
    public string startMessage = "";
    public MessageReactor? msgReactor;

    cPropPart _me = null!;
    int _monsterCount, _currentHp;
    bool _started;

    public override void Setup(cPropPart partComponent)
    {
        _me = partComponent;
        _monsterCount = monsters.Count;
        _currentHp = npcMaxHp;
        _started = false;
        foreach (var monster in monsters) monster.Setup(CallBackOnMonsterKill, CallBackOnMonsterAttack);
        npcCollider.owner.GetOrAdd<ShootReactor>().React += NpcGetShoot;
        // Hidden until PreformAndStart shows it again, which may be right below.
        owner.SetActive(false);
        if (startMessage == "")
        {
            PreformAndStart();
            return;
        }
        _me.Prop.Answer(owner, startMessage, PreformAndStart);
        msgReactor = owner.Get<MessageReactor>();
    }

    public void PreformAndStart()
    {
        _started = true;
        owner.SetActive(true);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (!_started || _currentHp <= 0) return;
        foreach (var monster in monsters) monster.OnUpdate(deltaTime);
    }

    public void CallBackOnMonsterKill(PropComponentElement_AttackNpcMonster monster)
    {
        monsters.Remove(monster);
        var isLost = _me.monoMessageToPart == Die;          // who has lost does not win on top of it
        // The count goes down even after a loss, because it is lowered before isLost is looked at.
        if (--_monsterCount <= 0 && !isLost) _me.monoMessageToPart = Saved;
    }

    public void CallBackOnMonsterAttack(int damage) => NpcGetDamage(damage);
    public void NpcGetShoot(NervousBullet nb, Vector3 shootAt)
    {
        var (item, powerLevel) = nb.bulletData;
        // A shot for which DamageOf gives null leaves the friend unhurt.
        if (PropComponentElement_AttackNpcMonster.DamageOf(item, powerLevel) is { } damage) NpcGetDamage(damage);
    }

    public void NpcGetDamage(int damage)
    {
        _currentHp -= damage;
        // With 3 health, a damage of 2 leaves 1 and triggers Hurt; 2 more gives -1 and triggers
        // Die.
        if (_currentHp <= 0) _me.monoMessageToPart = Die;
        npcActor?.SetTrigger(_currentHp <= 0 ? Die : Hurt);
    }
}
