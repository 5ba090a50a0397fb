using System.Collections;

namespace Streetlore;

/// <summary>What stays on top of an adventure while it is played.</summary>
public sealed class BattleUI : BaseUI<BattleUI>
{
    public BattleProgressBar hpBar = null!;
    public BattleTimer timer = null!;
    public Text score = null!, stageNameText = null!;
    public List<BattleObjectiveItem> objectiveItems = [];
    public List<BattleControlItem> items = [];
    public SceneObject exitButton = null!, completeButton = null!;

    public void ShowObjectives(params ReadOnlySpan<(string Name, int Done, int Target)> objectives)
    {
        while (objectiveItems.Count < objectives.Length) objectiveItems.Add(objectiveItems[0].owner.Clone().Get<BattleObjectiveItem>()!);
        for (var i = 0; i < objectives.Length; i++) objectiveItems[i].Show(objectives[i].Name, objectives[i].Done, objectives[i].Target);
    }

    public void SetCompleted(bool completed)
    {
        exitButton.SetActive(!completed);
        completeButton.SetActive(completed);
    }

    public void OnPressMenu() { }
    public void OnPressInventory() { }
    public void OnPressEndGame() => Hide(0.3f);
    public void OnPressComplete() => Hide(0.3f);
}

/// <summary>A bar that runs to its new value. What was lost stays in sight for a while.</summary>
public sealed class BattleProgressBar : Behaviour
{
    public Image bar = null!, trail = null!;
    public Text text = null!;

    public void SetValue(int value, int most)
    {
        text.text = $"{value} / {most}";
        StopRoutines();
        StartRoutine(Run(value / (float)most));
    }

    IEnumerator Run(float part)
    {
        trail.fill = MathF.Max(trail.fill, bar.fill);
        Tween.Run(owner, bar.fill, part, 0.3f, fill => bar.fill = fill);
        yield return Wait.Seconds(2);
        Tween.Run(owner, trail.fill, part, 1, fill => trail.fill = fill);
    }
}

public sealed class BattleTimer : Behaviour
{
    public SceneObject timerGroup1 = null!, timerGroup2 = null!;
    public Text timerText1 = null!, timerText2 = null!;

    public void UpdateTime(int seconds)
    {
        timerGroup1.SetActive(seconds > 10);
        timerGroup2.SetActive(seconds <= 10);
        timerText1.text = timerText2.text = seconds < 60 ? $"{seconds}" : $"{seconds / 60}:{seconds % 60:00}";
    }
}

public sealed class BattleObjectiveItem : Behaviour
{
    public Text nameText = null!, amountText = null!;

    public void Show(string name, int done, int target)
    {
        owner.SetActive(true);
        nameText.text = name;
        amountText.text = $"({done}/{target})";
        amountText.owner.SetActive(done < target);
        owner.Wear(done == 0 ? "waiting" : done < target ? "under-way" : "done");
    }
}

/// <summary>A slot of the hotbar.</summary>
public sealed class BattleControlItem : Behaviour
{
    public Image icon = null!, selected = null!;
    public Text count = null!;

    public void OnPress() => selected.owner.SetActive(!selected.owner.active);
}
