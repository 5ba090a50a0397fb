/*
 * Builds the statuses by which a creature acts, each with an action and the changes that lead out
 * of it. Of returns the creature's own mind if it has one; otherwise it adds "start", which leads
 * to "come", lets the branch for the kind of boss add "come" and what follows, and wraps the list
 * in a Mindset. The methods share _statuses and link statuses by key alone, so a key must be spelt
 * alike where it is added and where a change names it. Some statuses are altered after they are
 * added, so the order of calls counts.
 */
namespace Streetlore.Server;

/// <summary>
/// How creatures make up their minds: statuses, what is done in each, and what leads on to the next. The scripts of the big
/// ones answer the messages that a status sends, and say what comes next.
/// </summary>
sealed class Mind
{
    /// <param name="To">The next status; of several with | between them, any.</param>
    sealed record Change(MindTrigger When, string To, double Value = 0, double Spread = 0, string Message = "");

    readonly List<MindStatus> _statuses = [];
    readonly List<Attack> _skills;
    readonly bool _circles;

    Mind(Creature creature) => (_skills, _circles) = (creature.skills, creature.circles);

    static Change Told(string message, string to) => new(MindTrigger.MessageReceive, to, Message: message);
    static Change Ready(int skill, string to) => new(MindTrigger.ReadyToUseSkillWithValueAsSkillId, to, skill);
    static Change Prepared(string to) => new(MindTrigger.SkillPrepareComplete, to);
    /// <summary>
    /// The seconds go into Value and more into Spread, so After(3, "nears", 3) has 3 fixed seconds
    /// and 3 for the random part.
    /// </summary>
    static Change After(double seconds, string to, double more = 0) => new(MindTrigger.Time, to, seconds, more);
    /// <summary>
    /// Throws when the creature lacks the skill, so hand_cannons needs "ConeStomp" and many_parts
    /// both broom sweeps.
    /// </summary>
    Attack Skill(string key) => _skills.First(skill => skill.key == key);

    /// <summary>
    /// Splits To at each |, so "come|shoot|shoot" gives three entries, with shoot twice. The status
    /// returned is the very one in the list, and callers set more fields on it afterwards.
    /// </summary>
    MindStatus Add(string key, MindAction action, params Change[] changes)
    {
        var status = new MindStatus
        {
            key = key,
            actionToTake = action,
            changes = [.. changes.Select(change => new MindChange
            {
                changeTriggerType = change.When,
                changeTriggerValue = change.Value,
                changeTriggerValueForRandom = change.Spread,
                changeTriggerMessage = change.Message,
                toStatus = [.. change.To.Split('|')],
            })],
        };
        _statuses.Add(status);
        return status;
    }

    /// <summary>Says something to the scripts as it begins.</summary>
    MindStatus Say(string key, string message, MindAction action, params Change[] changes)
    {
        var status = Add(key, action, changes);
        status.messagesToMonsterOnEnterStatus = [message];
        return status;
    }

    /// <summary>
    /// Joins each hand with what: "Left Right" and "HandLong" give LeftHandLong and RightHandLong.
    /// The status must have been added before, and messages it already had are replaced.
    /// </summary>
    void AlsoSay(string key, string hands, string what)
        => _statuses.First(status => status.key == key).messagesToMonsterOnEnterStatus = [.. hands.Split(' ').Select(hand => hand + what)];

    /// <summary>The one that somebody has written for it, else one made of its skills.</summary>
    public static Mindset Of(Creature creature)
    {
        if (creature.mind is { } own) return own;
        var mind = new Mind(creature);
        // A creature with neither boss nor skills needs no player to begin: it goes on when it
        // reaches its point, or after 8 seconds if it does not.
        if (creature is { boss: null, skills.Count: 0 })
            mind.Add("start", MindAction.MoveToSpawnPointAssignPosition, new(MindTrigger.ArriveSpawnAssignPoint, "come"), After(8, "come"));
        else if (creature.boss is null)
        {
            Change[] notices = [new(MindTrigger.SeePlayer, "come"), new(MindTrigger.BeAttacked, "come", 1)];
            // Walking leads to nears after a point or some seconds, but nears has the notices
            // alone, so from there only seeing the player or being hit leads on.
            mind.Add("start", MindAction.WalkAround, [.. notices, new(MindTrigger.ArriveTargetPoint, "nears"), After(3, "nears", 3)]);
            mind.Add("nears", MindAction.MoveTowardPlayer, notices);
        }
        else mind.Add("start", MindAction.Idle, new Change(MindTrigger.SeePlayer, "come"));
        // Each branch has to add "come", because "start" leads there whatever the creature is.
        switch (creature.boss)
        {
            case Boss.combo: mind.Combos(); break;
            case Boss.flying_cannon: mind.Cannon(); break;
            case Boss.flying_fox: mind.Say("come", "FreeFight", MindAction.SetupToUseSkill); break;
            case Boss.ghost: mind.Ghost(); break;
            case Boss.key_rat: mind.KeyRat(); break;
            case Boss.hand_cannons: mind.HandCannons(); break;
            case Boss.many_parts: mind.ManyParts(); break;
            default:
                if (mind._skills.Count > 0) mind.Fight("come", mind._skills, "come");
                else mind.Add("come", MindAction.WalkAround, new Change(MindTrigger.ArriveTargetPoint, "come"));
                break;
        }
        return new() { startStatus = "start", enemyGroup = [BattleGroup.Player, BattleGroup.Minion], status = mind._statuses };
    }

    /// <summary>
    /// Comes near, takes a breath, and strikes; then it backs off, and sneaks up again or comes round from elsewhere.
    /// Some hits in time spoil the strike, and while it jumps it is at its softest.
    /// </summary>
    void Fight(string name, IReadOnlyList<Attack> skills, string then, double haste = 0, int spoiledBy = 2, bool backsOff = true,
        params Change[] besides)
    {
        // Each skill has its own change by id, yet all lead to the same breath. The name is a
        // prefix that keeps several fights in one mind apart.
        var come = Add(name, MindAction.SetupToUseSkill, [.. besides, .. skills.Select(skill => Ready(skill.id, name + "_breath"))]);
        come.attackKeys = [.. skills.Select(skill => skill.key)];
        // Being cut or hit often enough goes straight to _back and skips the strike; only a
        // finished preparation reaches it.
        var breath = Add(name + "_breath", MindAction.PrepareSkill, Told("Cut", name + "_back"),
            new Change(MindTrigger.BeAttacked, name + "_back", spoiledBy),
            Prepared(name + "_strike"));
        breath.animationTriggerOnEnterStatus = "Prepare";
        var strike = Add(name + "_strike", MindAction.ReleaseSkill, After(0.8, name + "_back"));
        strike.animationTriggerOnEnterStatus = "Attack";
        strike.damageTakeInc = 0.5;
        // There must be a skill, or Average throws. Cooldowns of 4 and 6 average 5, which leaves 4
        // seconds of rest without haste and about 1.8 with a haste of 0.8; a cooldown of 1 would
        // leave 0, so 0.5 is the least.
        var rest = Math.Max(0.5, skills.Average(skill => skill.cooldown) / (1 + haste) - 1);
        come.moveSpeedNormalizeChange = haste;
        if (!backsOff)
        {
            Add(name + "_back", MindAction.Idle, After(rest, then, 1));
            return;
        }
        const double WayBack = 1, OnTiptoe = -0.84;              // slower would pass for stuck
        // Splits the rest in two: of 4 seconds, 1 goes to backing off and 3 to waiting, while a
        // rest of 0.5 is all spent on backing off.
        var back = Add(name + "_back", MindAction.KeepDistanceFromPlayer, After(Math.Min(rest, WayBack), name + "_waits"));
        (back.actionToTakeValue, back.moveSpeedNormalizeChange) = (2, haste);
        var waits = Add(name + "_waits", _circles ? MindAction.WalkAround : MindAction.MoveTowardPlayer, After(Math.Max(0, rest - WayBack), then, 1));
        waits.moveSpeedNormalizeChange = _circles ? haste : OnTiptoe;
    }

    /// <summary>One status for each skill; half calmed, all of them once more and faster.</summary>
    void Combos()
    {
        // Each skill is ordered by its key, or by its key with Fast before it. These are the
        // status keys too, so a skill must not be called come, start or sulk.
        var orders = _skills.SelectMany(skill => (Change[])[Told(skill.key, skill.key), Told("Fast" + skill.key, "Fast" + skill.key)]);
        Say("come", "MakeDecision", MindAction.SetupToUseSkill, [Told("PhaseTwo", "sulk"), .. orders]);
        foreach (var skill in _skills)
        {
            Fight(skill.key, [skill], "come", spoiledBy: 4);
            Fight("Fast" + skill.key, [skill], "come", haste: 0.8, spoiledBy: 5);
        }
        Say("sulk", "Sulk", MindAction.Idle, After(2, "come"));
    }

    /// <summary>The great shot can be spoilt; then the kettle needs a moment.</summary>
    void Cannon()
    {
        Say("come", "FreeFight", MindAction.SetupToUseSkill, Told("OrderCannonShoot", "cannon"), Told("OrderShootGun", "gun"));
        // The ids 1 here and 2 for the gun are fixed and not looked up, so the creature's
        // CannonShoot must have id 1 and its GunShoot id 2.
        Add("cannon", MindAction.SetupToUseSkill, Told("CutCannon", "cut"), Ready(1, "cannon_breath")).attackKeys = ["CannonShoot"];
        var breath = Add("cannon_breath", MindAction.PrepareSkill, Told("CutCannon", "cut"), Prepared("cannon_strike"));
        breath.animationTriggerOnEnterStatus = "Prepare";
        Add("cannon_strike", MindAction.ReleaseSkill, After(1, "cannon_end")).animationTriggerOnEnterStatus = "Attack";
        // A spoilt shot leads to cannon_end just as a fired one does, so the scripts hear
        // CannonShootEnd in both cases.
        Add("cut", MindAction.Idle, After(2.5, "cannon_end")).damageTakeInc = 0.5;
        Say("cannon_end", "CannonShootEnd", MindAction.Idle, After(0.2, "come"));
        Add("gun", MindAction.SetupToUseSkill, Ready(2, "gun_breath")).attackKeys = ["GunShoot"];
        Add("gun_breath", MindAction.PrepareSkill, Prepared("gun_strike")).animationTriggerOnEnterStatus = "Prepare";
        Add("gun_strike", MindAction.ReleaseSkill, After(0.4, "gun_end")).animationTriggerOnEnterStatus = "Attack";
        Say("gun_end", "AfterOrbitGunShootOne", MindAction.Idle, After(0.2, "come"));
    }

    void Ghost()
    {
        Say("come", "FreeFight", MindAction.SetupToUseSkill, Told("OrderFight", "fight"));
        Fight("fight", _skills, "come", spoiledBy: 4, backsOff: false);
        // Fight returns nothing, so its first status is looked up by key, which works only after
        // that call.
        _statuses.First(status => status.key == "fight").animationBoolFalseOnEnterStatus = "Scream";
    }

    void KeyRat()
    {
        Say("come", "MakeDecision", MindAction.SetupToUseSkill, Told("Run", "run"), Told("Fly", "fly"), Told("Throw", "throw"),
            Told("GetHurt", "hurt"));
        Say("run", "RunEnter", MindAction.Idle, new(MindTrigger.ArriveTargetPoint, "stand"), After(6, "stand"));
        // The index ^1 means the status just added, so nothing may be added in between. Move goes
        // on here and off in stand, where both ways out of run lead.
        _statuses[^1].animationBoolTrueOnEnterStatus = "Move";
        Add("stand", MindAction.Idle, After(0.3, "come")).animationBoolFalseOnEnterStatus = "Move";
        Say("fly", "FlyEnter", MindAction.Idle, Told("FlyEnd", "aloft"), After(6, "stand"));
        _statuses[^1].animationBoolTrueOnEnterStatus = "Move";
        Add("aloft", MindAction.Idle, After(1.2, "aloft_thinks")).animationBoolFalseOnEnterStatus = "Move";
        // The same message Throw leads to toss up here and to throw on the ground: toss ends in
        // land, so that the way back to stand goes through the landing.
        Say("aloft_thinks", "FlyThinkingEnter", MindAction.SetupToUseSkill, Told("Throw", "toss"), Told("Land", "land"),
            Told("GetHurt", "land"));
        Say("land", "ToGroundEnter", MindAction.Idle, Told("FlyEnd", "landed"), After(6, "stand"));
        Add("landed", MindAction.Idle, After(1.2, "stand"));
        Say("hurt", "HurtEnter", MindAction.Idle, Told("Run", "run"), Told("Fly", "fly"));
        Fight("throw", _skills, "hurt", spoiledBy: 3, backsOff: false);              // then it looks for another place
        Fight("toss", _skills, "land", spoiledBy: 3, backsOff: false);
    }

    void HandCannons()
    {
        Fight("come", [Skill("ConeStomp")], "come|shoot|shoot", spoiledBy: 4);
        Say("shoot", "GoShoot", MindAction.SetupToUseSkill, Told("EndShoot", "come"));
    }

    void ManyParts()
    {
        Say("come", "MakeDecision", MindAction.SetupToUseSkill, Told("PhaseTwo", "bare"), Told("UseLeftAttack", "left"),
            Told("UseRightAttack", "right"), Told("UseMiddleAttack", "middle"), Told("UseTrap", "trap"), Told("UseShooting", "shooting"));
        Fight("left", [Skill("BroomSweepLeft")], "come", spoiledBy: 5, backsOff: false);
        Fight("right", [Skill("BroomSweepRight")], "come", spoiledBy: 5, backsOff: false);
        Fight("middle", [Skill("BroomSweepLeft"), Skill("BroomSweepRight")], "come", haste: 0.5, spoiledBy: 6, backsOff: false);
        // The three fights must have been added already. A strike and a spoilt breath both pass
        // through _back, so HandShort follows HandLong either way.
        foreach (var (name, hands) in new[] { ("left", "Left"), ("right", "Right"), ("middle", "Left Right") })
        {
            AlsoSay(name + "_breath", hands, "HandLong");
            AlsoSay(name + "_back", hands, "HandShort");
        }
        Say("trap", "GoTrap", MindAction.Idle, After(2, "trap_closes"));
        Say("trap_closes", "ReleaseTrap", MindAction.Idle, After(2, "come"));
        Say("shooting", "Aim", MindAction.SetupToUseSkill, Told("EndShooting", "come"));
        Say("bare", "GetIntoPhaseTwo", MindAction.Idle, After(1.5, "flutter"));
        // No change leads out of this one, so there is no return to the statuses before PhaseTwo.
        Add("flutter", MindAction.SetupToUseSkill);
    }
}
