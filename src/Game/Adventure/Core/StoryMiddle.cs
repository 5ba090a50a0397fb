namespace Streetlore;

/// <summary>Says something about the story once half of the goal is reached. Play goes on meanwhile.</summary>
public sealed class StoryMiddle : PropPartMonoComponent
{
    const string Middle = "middle";
    /// <summary>A goal that has nothing to count is half reached after so long.</summary>
    const float SecondsWithoutCount = 20;

    mStageStoryLine? _line;
    float _played;

    public override void Setup(cPropPart partComponent)
    {
        _line = mStageStory.Of(partComponent).lines.Find(line => line.status == Middle);
        _played = 0;
    }

    public override void OnUpdate(float deltaTime)
    {
        _played += deltaTime;
        if (_line is not { } line || MovieUI.Here is { isOpen: true } || !IsHalfway(_played)) return;       // a film has its own words
        _line = null;
        StoryLineUI.Instance?.Tell(line);
    }

    static bool IsHalfway(float played)
    {
        if (cMonster.bigWorry is { unit.hurtAble: var health }) return health.hp * 2 <= health.maxHp;
        var goal = cAdventureObjective.Instance;
        var (left, all) = goal.data.objectiveType switch
        {
            AdventureScene_Objective.Type.KillTargetMonster => (goal.toKillMonster, goal.toKillMonsterAmount),
            AdventureScene_Objective.Type.TargetItemGet => (goal.toCollectTargetItem, goal.toCollectTargetItemAmount),
            _ => (goal.toTriggerSuccessEvent ?? [], goal.toTriggerSuccessEventAmount ?? []),
        };
        var count = all.Values.Sum();
        return count > 1 ? left.Values.Sum(number => Math.Max(0, number)) * 2 <= count : played > SecondsWithoutCount;
    }
}
