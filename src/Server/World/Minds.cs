using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>
/// How creatures make up their minds: statuses, what is done in each, and what leads on to the next. The scripts of the big
/// ones answer the messages that a status sends, and say what comes next.
/// </summary>
sealed class Mind
{
    /// <param name="To">The next status; of several with | between them, any.</param>
    sealed record Change(string When, string To, double Value = 0, double Spread = 0, string Message = "");

    readonly JsonArray _statuses = [];
    readonly List<JsonNode> _skills;

    Mind(JsonNode creature) => _skills = [.. creature.List("skills")];

    static Change Told(string message, string to) => new("MessageReceive", to, Message: message);
    static Change After(double seconds, string to, double more = 0) => new("Time", to, seconds, more);
    JsonNode Skill(string key) => _skills.First(skill => skill.Text("key") == key);

    JsonObject Add(string key, string action, params Change[] changes)
    {
        var status = new JsonObject
        {
            ["key"] = key, ["actionToTake"] = action, ["actionToTakeValue"] = 0, ["moveSpeedNormalizeChange"] = 0.0, ["damageTakeInc"] = 0.0, ["attackKeys"] = new JsonArray(), ["messagesToMonsterOnEnterStatus"] = new JsonArray(),
            ["changes"] = changes.Select(change => (JsonNode)new JsonObject
            {
                ["changeTriggerType"] = change.When, ["changeTriggerValue"] = change.Value, ["changeTriggerValueForRandom"] = change.Spread, ["changeTriggerMessage"] = change.Message, ["toStatus"] = change.To.Split('|').Select(to => (JsonNode)to).ToArray(),
            }).ToArray(),
        };
        _statuses.Add(status);
        return status;
    }

    /// <summary>Says something to the scripts as it begins.</summary>
    void Say(string key, string message, string action, params Change[] changes) => Add(key, action, changes)["messagesToMonsterOnEnterStatus"] = new JsonArray(message);

    void AlsoSay(string key, string hands, string what)
        => _statuses.First(status => status!.Text("key") == key)!["messagesToMonsterOnEnterStatus"] = new JsonArray([.. hands.Split(' ').Select(hand => (JsonNode)(hand + what))]);

    /// <summary>The one that somebody has written for it, else one made of its skills.</summary>
    public static JsonObject Of(JsonNode creature)
    {
        if (creature["mind"] is JsonObject own) return (JsonObject)own.DeepClone();
        var mind = new Mind(creature);
        if (creature["boss"] is null)
        {
            Change[] notices = [new("SeePlayer", "come"), new("BeAttacked", "come", 1)];
            mind.Add("start", "WalkAround", [.. notices, new("ArriveTargetPoint", "nears"), After(3, "nears", 3)]);
            mind.Add("nears", "MoveTowardPlayer", notices);
        }
        else mind.Add("start", "Idle", new Change("SeePlayer", "come"));
        switch (creature.Text("boss"))
        {
            case "combo": mind.Combos(); break;
            case "flying_cannon": mind.Cannon(); break;
            case "flying_fox": mind.Say("come", "FreeFight", "SetupToUseSkill"); break;
            case "ghost": mind.Ghost(); break;
            case "key_rat": mind.KeyRat(); break;
            case "hand_cannons": mind.HandCannons(); break;
            case "many_parts": mind.ManyParts(); break;
            default:
                if (mind._skills.Count > 0) mind.Fight("come", mind._skills, "come");
                else mind.Add("come", "WalkAround", new Change("ArriveTargetPoint", "start"));
                break;
        }
        return new() { ["startStatus"] = "start", ["belongToGroup"] = "Monster", ["enemyGroup"] = new JsonArray("Player", "Minion"), ["status"] = mind._statuses };
    }

    /// <summary>
    /// Comes near, takes a breath, and strikes; then it backs off for a while. Some hits in time spoil the strike, and while
    /// it jumps it is at its softest.
    /// </summary>
    void Fight(string name, IReadOnlyList<JsonNode> skills, string then, double haste = 0, int spoiledBy = 2, bool backsOff = true, params Change[] besides)
    {
        var come = Add(name, "SetupToUseSkill", [.. besides, .. skills.Select(skill => new Change("ReadyToUseSkillWithValueAsSkillId", name + "_breath", skill.Int("id")))]);
        come["attackKeys"] = new JsonArray([.. skills.Select(skill => (JsonNode)skill.Text("key"))]);
        var breath = Add(name + "_breath", "PrepareSkill", Told("Cut", name + "_back"), new Change("BeAttacked", name + "_back", spoiledBy),
            new Change("SkillPrepareComplete", name + "_strike"));
        breath["animationTriggerOnEnterStatus"] = "Prepare";
        var strike = Add(name + "_strike", "ReleaseSkill", After(0.8, name + "_back"));
        (strike["animationTriggerOnEnterStatus"], strike["damageTakeInc"]) = ("Attack", 0.5);
        var rest = Math.Max(0.5, skills.Average(skill => skill.Number("cooldown", 3)) / (1 + haste) - 1);
        var back = Add(name + "_back", backsOff ? "KeepDistanceFromPlayer" : "Idle", After(rest, then, 1));
        back["actionToTakeValue"] = 2;
        foreach (var status in new[] { come, back }) status["moveSpeedNormalizeChange"] = haste;
    }

    /// <summary>One status for each skill; half calmed, all of them once more and faster.</summary>
    void Combos()
    {
        var orders = _skills.SelectMany(skill => (Change[])[Told(skill.Text("key"), skill.Text("key")), Told("Fast" + skill.Text("key"), "Fast" + skill.Text("key"))]);
        Say("come", "MakeDecision", "SetupToUseSkill", [Told("PhaseTwo", "sulk"), .. orders]);
        foreach (var skill in _skills)
        {
            Fight(skill.Text("key"), [skill], "come", spoiledBy: 4);
            Fight("Fast" + skill.Text("key"), [skill], "come", haste: 0.8, spoiledBy: 5);
        }
        Say("sulk", "Sulk", "Idle", After(2, "come"));
    }

    /// <summary>The great shot can be spoilt; then the kettle needs a moment.</summary>
    void Cannon()
    {
        Say("come", "FreeFight", "SetupToUseSkill", Told("OrderCannonShoot", "cannon"), Told("OrderShootGun", "gun"));
        Add("cannon", "SetupToUseSkill", Told("CutCannon", "cut"), new("ReadyToUseSkillWithValueAsSkillId", "cannon_breath", 1))["attackKeys"] = new JsonArray("CannonShoot");
        var breath = Add("cannon_breath", "PrepareSkill", Told("CutCannon", "cut"), new("SkillPrepareComplete", "cannon_strike"));
        breath["animationTriggerOnEnterStatus"] = "Prepare";
        Add("cannon_strike", "ReleaseSkill", After(1, "cannon_end"))["animationTriggerOnEnterStatus"] = "Attack";
        Add("cut", "Idle", After(2.5, "cannon_end"))["damageTakeInc"] = 0.5;
        Say("cannon_end", "CannonShootEnd", "Idle", After(0.2, "come"));
        Add("gun", "SetupToUseSkill", new Change("ReadyToUseSkillWithValueAsSkillId", "gun_breath", 2))["attackKeys"] = new JsonArray("GunShoot");
        Add("gun_breath", "PrepareSkill", new Change("SkillPrepareComplete", "gun_strike"))["animationTriggerOnEnterStatus"] = "Prepare";
        Add("gun_strike", "ReleaseSkill", After(0.4, "gun_end"))["animationTriggerOnEnterStatus"] = "Attack";
        Say("gun_end", "AfterOrbitGunShootOne", "Idle", After(0.2, "come"));
    }

    void Ghost()
    {
        Say("come", "FreeFight", "SetupToUseSkill", Told("OrderFight", "fight"));
        Fight("fight", _skills, "come", spoiledBy: 4, backsOff: false);
    }

    void KeyRat()
    {
        JsonObject Runs(JsonObject status) { status["animationBoolTrueOnEnterStatus"] = "Move"; return status; }
        Say("come", "MakeDecision", "SetupToUseSkill", Told("Run", "run"), Told("Fly", "fly"), Told("Throw", "throw"), Told("GetHurt", "hurt"));
        Say("run", "RunEnter", "Idle", new("ArriveTargetPoint", "stand"), After(6, "stand"));
        Runs((JsonObject)_statuses[^1]!);
        Add("stand", "Idle", After(0.3, "come"))["animationBoolFalseOnEnterStatus"] = "Move";
        Say("fly", "FlyEnter", "Idle", Told("FlyEnd", "aloft"), After(6, "stand"));
        Runs((JsonObject)_statuses[^1]!);
        Add("aloft", "Idle", After(1.2, "aloft_thinks"))["animationBoolFalseOnEnterStatus"] = "Move";
        Say("aloft_thinks", "FlyThinkingEnter", "SetupToUseSkill", Told("Throw", "toss"), Told("Land", "land"), Told("GetHurt", "land"));
        Say("land", "ToGroundEnter", "Idle", Told("FlyEnd", "landed"), After(6, "stand"));
        Add("landed", "Idle", After(1.2, "stand"));
        Say("hurt", "HurtEnter", "Idle", Told("Run", "run"), Told("Fly", "fly"));
        Fight("throw", _skills, "come", spoiledBy: 3, backsOff: false);
        Fight("toss", _skills, "land", spoiledBy: 3, backsOff: false);
    }

    void HandCannons()
    {
        Fight("come", [Skill("ConeStomp")], "come|shoot|shoot", spoiledBy: 4);
        Say("shoot", "GoShoot", "SetupToUseSkill", Told("EndShoot", "come"));
    }

    void ManyParts()
    {
        Say("come", "MakeDecision", "SetupToUseSkill", Told("PhaseTwo", "bare"), Told("UseLeftAttack", "left"), Told("UseRightAttack", "right"), Told("UseMiddleAttack", "middle"), Told("UseTrap", "trap"), Told("UseShooting", "shooting"));
        Fight("left", [Skill("BroomSweepLeft")], "come", spoiledBy: 5, backsOff: false);
        Fight("right", [Skill("BroomSweepRight")], "come", spoiledBy: 5, backsOff: false);
        Fight("middle", [Skill("BroomSweepLeft"), Skill("BroomSweepRight")], "come", haste: 0.5, spoiledBy: 6, backsOff: false);
        foreach (var (name, hands) in new[] { ("left", "Left"), ("right", "Right"), ("middle", "Left Right") })
        {
            AlsoSay(name + "_breath", hands, "HandLong");
            AlsoSay(name + "_back", hands, "HandShort");
        }
        Say("trap", "GoTrap", "Idle", After(2, "trap_closes"));
        Say("trap_closes", "ReleaseTrap", "Idle", After(2, "come"));
        Say("shooting", "Aim", "SetupToUseSkill", Told("EndShooting", "come"));
        Say("bare", "GetIntoPhaseTwo", "Idle", After(1.5, "flutter"));
        Add("flutter", "SetupToUseSkill");
    }
}
