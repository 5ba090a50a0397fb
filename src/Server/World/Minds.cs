using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>How creatures make up their minds: statuses, what is done in each, and what leads on to the next.</summary>
sealed class Mind
{
    readonly JsonArray _statuses = [];
    readonly List<JsonNode> _skills;

    Mind(JsonNode creature) => _skills = [.. creature.List("skills")];

    sealed record Change(string When, double Value, string To, double Spread = 0, string Message = "");

    JsonObject Add(string key, string action, params Change[] changes)
    {
        var status = new JsonObject
        {
            ["key"] = key, ["actionToTake"] = action, ["actionToTakeValue"] = 0, ["moveSpeedNormalizeChange"] = 0.0, ["damageTakeInc"] = 0.0, ["attackKeys"] = new JsonArray(),
            ["changes"] = changes.Select(change => (JsonNode)new JsonObject
            {
                ["changeTriggerType"] = change.When, ["changeTriggerValue"] = change.Value, ["changeTriggerValueForRandom"] = change.Spread, ["changeTriggerMessage"] = change.Message, ["toStatus"] = new JsonArray(change.To),
            }).ToArray(),
        };
        _statuses.Add(status);
        return status;
    }

    public static JsonObject Of(JsonNode creature)
    {
        var mind = new Mind(creature);
        if (mind._skills.Count == 0) mind.Add("come", "WalkAround", new Change("ArriveTargetPoint", 0, "start"));
        else mind.Fight("come", mind._skills, 0);
        mind.Add("start", "Idle", new Change("SeePlayer", 0, "come"));
        return new() { ["startStatus"] = "start", ["belongToGroup"] = "Monster", ["enemyGroup"] = new JsonArray("Player", "Minion"), ["status"] = mind._statuses };
    }

    /// <summary>
    /// Comes near, takes a breath, and strikes; then it backs off for a while. Two hits in time spoil the strike, and while
    /// it jumps it is at its softest.
    /// </summary>
    void Fight(string name, List<JsonNode> skills, double haste)
    {
        var come = Add(name, "SetupToUseSkill", [.. skills.Select(skill => new Change("ReadyToUseSkillWithValueAsSkillId", skill.Int("id"), name + "_breath"))]);
        come["attackKeys"] = new JsonArray([.. skills.Select(skill => (JsonNode)skill.Text("key"))]);
        Add(name + "_breath", "PrepareSkill", new Change("BeAttacked", 2, name + "_back"), new Change("SkillPrepareComplete", 0, name + "_strike"));
        var strike = Add(name + "_strike", "ReleaseSkill", new Change("Time", 0.8, name + "_back"));
        (strike["animationTriggerOnEnterStatus"], strike["damageTakeInc"]) = ("Attack", 0.5);
        var rest = skills.Average(skill => skill.Number("cooldown", 3)) / (1 + haste);
        var back = Add(name + "_back", "KeepDistanceFromPlayer", new Change("Time", Math.Max(0.5, rest - 1), name, Spread: 1));
        back["actionToTakeValue"] = 2;
        foreach (var status in new[] { come, back }) status["moveSpeedNormalizeChange"] = haste;
    }
}
