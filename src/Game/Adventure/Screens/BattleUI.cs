/*
 * Keeps the display of a running adventure: health, time, score, goals, the mark for aiming and
 * the ways out. Show(string) resets the common parts, and the versions for a stage and for a
 * street zone build on it, adding goals and a timer. While playing, progress arrives by name and
 * is passed to the goal row with the same target. BattleControlSlot reports which item is taken up
 * or put down, and that decides the mode label and the aim. BattleTimer and BattleScore remember
 * their last value, so that they react only to a change.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What stays on top of an adventure while it is played.</summary>
public sealed class BattleUI : BaseUI<BattleUI>
{
    /// <summary>Nobody shows hunger: its bar and number lie ready in the template.</summary>
    public BattleProgressBar hpBar = null!, hungryBar = null!;
    public BattleProgressBarDisplay hpBarDisplay = null!, hungryBarDisplay = null!;
    public BattleTimer timer = null!;
    public BattleScore score = null!;
    public BattleCombo combo = null!;
    public List<BattleObjectiveItem> objectiveItems = [];
    public SceneObject exitButton = null!, completeButton = null!, wayOut = null!;
    public Text hpText = null!, stageNameText = null!, completedButtonText = null!, shootingTypeText = null!;
    public Image modeIcon = null!;
    public BattleObjectivePopup objectivePopup = null!;
    public BattleControl battleControl = null!;
    public BattleAim battleAim = null!;
    /// <summary>What there is to do, under the name of the stage.</summary>
    public CanvasGroup goals = null!;
    public SceneObject objectiveGroup = null!, bagButton = null!, controlIndexGroup = null!;
    public AdventureHereObjective ahObjectiveGroup = null!;
    public CanvasRect rowsTran = null!;

    /// <summary>
    /// Held while the question is open, so that the end of the adventure can close it; forgotten as
    /// soon as it is answered or dismissed.
    /// </summary>
    PopupUI? endGameConfirmPopup;

    protected override void Created()
    {
        base.Created();
        completeButton.Get<KeyButton>()!.enabled = false;       // whoever closes a tip with two presses would be gone
    }

    /// <summary>What is told of the story stands in the place of the goals.</summary>
    protected override void Frame() => goals.alpha = 1 - (StoryLineUI.Here?.content!.alpha ?? 0);

    // ---- opening

    public void Show(string displayName)
    {
        // The common ground of the other two versions. It hides timer and score and takes back
        // completion, so whatever they switch on has to come after this call.
        base.Show(0.3f);
        UpdateHPBar();
        HideTimer();
        score.owner.SetActive(false);
        SetCompleted(false);
        stageNameText.text = displayName;
        stageNameText.owner.SetActive(displayName != "");
        // The bag is missing only outside the street, in a stage that prescribes its items.
        // Without stage data it is shown.
        bagButton.SetActive(Adventure.isInStreet || mAdventureData.CurrentAdventureData?.data is not { isUseSpecificItem: true });
    }

    public void Show(mAdventureData data)
    {
        Show(data.displayName.GetValue());
        objectiveGroup.SetActive(true);
        ahObjectiveGroup.owner.SetActive(false);
        // Rows of an earlier adventure are hidden first, since some of the ways below fill none.
        HideAllListItems(objectiveItems);
        var goal = data.objectives;
        // A stage that was finished before has nothing left to do: it offers the exit and shows
        // neither goals nor time limit.
        if (data.playerStageStep?.completed == true)
        {
            OfferExit();
            return;
        }
        if (goal is { isTimeLimited: true })
        {
            ShowTimer();
            timer.UpdateTime(goal.limitedTime);
        }
        score.owner.SetActive(goal?.showScore == true);
        UpdateScore(0);
        switch (goal?.objectiveType)
        {
            // This goal has no target to be found by, so it gets a single row, and
            // UpdateKillAllMonsterObjective relies on that being row 0.
            case AdventureScene_Objective.Type.KillAllMonster: Rows([0], (row, _) => row.Show("kill_all_monster".Tr(), 0, 0)); break;
            case AdventureScene_Objective.Type.KillTargetMonster: ShowKillTargetMonsterObjectives(goal.targetMonsters); break;
            case AdventureScene_Objective.Type.TargetItemGet:
                Rows(goal.targetItems, (row, target) => row.Show(target.GetDescription(), 0, target.amount, targetItem: target));
                break;
            // Returns instead of breaking, because the line after the switch would replace the
            // "exit" label.
            case AdventureScene_Objective.Type.No: OfferExit(); return;
            case AdventureScene_Objective.Type.SceneEventTrigger:
                Rows(goal.targetEvents, (row, target) => row.Show(target.GetDescription(), 0, target.triggerAmount, targetEvent: target));
                break;
        }
        completedButtonText.text = "completed_adventure".Tr();
    }

    /// <summary>Where there is nothing to finish, one may leave at any time.</summary>
    void OfferExit()
    {
        SetCompleted(true);
        // Has to follow SetCompleted, which dresses the button as "finish" every time.
        wayOut.Wear("leave");
        completedButtonText.text = "exit".Tr();
    }

    public void Show(mAdventureHereZone zone)
    {
        HideAllListItems(objectiveItems);
        objectiveGroup.SetActive(!zone.IsBonus);
        // Must stand before the timer is set up below, because it hides the timer. The empty name
        // hides the stage's title as well.
        Show("");
        ahObjectiveGroup.owner.SetActive(zone.IsBonus);
        ahObjectiveGroup.Setup();
        // A time limit counts only above 0. The seconds are rounded to whole ones, with halves
        // going to the even number: 90.5 gives 90.
        if (cAdventureHerePlayground.HasInstance && cAdventureHerePlayground.Instance is { targetTime: > 0 and var seconds })
        {
            ShowTimer();
            timer.UpdateTime((int)MathF.Round(seconds));
        }
        if (zone.IsMonster)
        {
            var monsters = zone.target.Where(target => target.IsMonster);
            // Street zones name their monsters without a number, so each target becomes a goal of
            // one. The same list serves the rows here and the objective panel.
            var targets = monsters.Select(target => new mObjectiveTargetMonster { monsterName = target.monsterName, amount = 1 }).ToList();
            ShowKillTargetMonsterObjectives(targets);
            BattleObjectiveUI.Instance.Show(targets, 0);
        }
        Common.CheckAndShowTips(TipsType.adventure_here);
        completedButtonText.text = "completed_adventure".Tr();
    }

    void Rows<T>(List<T> targets, Action<BattleObjectiveItem, T> fill) => WidgetList.Show(objectiveItems, targets, fill);

    public void ShowKillTargetMonsterObjectives(List<mObjectiveTargetMonster> targetMonsters)
        => Rows(targetMonsters, (row, target) => row.Show(target.GetDescription(), 0, target.amount, targetMonster: target));

    // ---- what changes

    public void SetCompleted(bool completed)
    {
        // The two buttons exclude each other: one gives up, the other leaves a finished adventure.
        exitButton.SetActive(!completed);
        completeButton.SetActive(completed);
        wayOut.Wear("finish");
    }

    public void UpdateHPBar()
    {
        if (!cPlayer.HasInstance) return;
        var health = cPlayer.Instance.unit.hurtAble;
        hpText.text = $"{health.hp} / {health.maxHp}";
        // The cast keeps the fraction: 45 of 60 gives 0.75, where whole numbers would give 0. A
        // maximum of 0 shows an empty bar instead of dividing by it.
        hpBar.SetValue(health.maxHp > 0 ? health.hp / (float)health.maxHp : 0);
    }

    public void ShowHealDisplay(int value) => hpBarDisplay.Show(value);
    public void UpdateHungryBar() { }
    public void ShowHungryDisplay(int value) { }
    public void ChangeHungryStatusAlert(int status) { }
    public void UpdateScore(int value) => score.UpdateScore(value);
    public void ShowCombo() => combo.owner.SetActive(true);
    public void SetCombo(int count) => combo.UpdateCombo(count);
    public void ShowTimer() => timer.owner.SetActive(true);
    public void HideTimer() => timer.owner.SetActive(false);
    public void UpdateTimer(int time) => timer.UpdateTime(time);

    /// <summary>
    /// Finds the first row with this target. If none has it, the report is dropped, so progress may
    /// be told for things that are not goals.
    /// </summary>
    void Progress(string target, int done, int wanted) => objectiveItems.Find(row => row.target == target)?.UpdateProgress(done, wanted);
    public void UpdateGetItemObjective(string itemName, int done, int wanted) => Progress(itemName, done, wanted);
    public void UpdateKillMonsterObjective(string monsterName, int done, int wanted) => Progress(monsterName, done, wanted);
    public void UpdateFinishEventObjective(string triggerKey, int done, int wanted) => Progress(triggerKey, done, wanted);
    /// <summary>
    /// There is nothing to count, so the state is told by the numbers alone: -1 for both when done,
    /// 0 for both when not. The row must have been filled by Show.
    /// </summary>
    public void UpdateKillAllMonsterObjective(bool completed) => objectiveItems[0].UpdateProgress(completed ? -1 : 0, completed ? -1 : 0);

    public void ShowItemObjectivePopup(string text, mObjectiveTargetItem item) => objectivePopup.ShowItem(text, item);
    public void ShowMonsterObjectivePopup(string text, mObjectiveTargetMonster monster) => objectivePopup.ShowMonster(text, monster);
    public void ShowPropObjectivePopup(string text, mObjectiveTargetEvent prop) => objectivePopup.ShowProp(text, prop);

    public void OnPickUpItem(mItemBlueprint item)
    {
        var (shoots, throws) = (item.mainAction == Item.Action.shootWith, item.mainAction == Item.Action.throwOut);
        // Label and picture change only for these two actions. For any other item they keep their
        // old content, which is not seen because their group is hidden below.
        if (shoots || throws)
        {
            shootingTypeText.text = (shoots ? "shooting_type" : "throwing_type").Tr();
            modeIcon.picture = Assets.Find<Picture>(shoots ? "icons/shoot" : "icons/throw");
        }
        shootingTypeText.owner.parent!.SetActive(shoots || throws);
        // Throwing shows its mode but no aim.
        battleAim.owner.SetActive(shoots);
    }

    /// <summary>
    /// Called also when a slot is merely unselected, so whoever selects another one must do that
    /// afterwards or its marks vanish.
    /// </summary>
    public void OnPutDownItem()
    {
        shootingTypeText.owner.parent!.SetActive(false);
        battleAim.owner.SetActive(false);
    }

    public void Shake()
    {
        rowsTran.owner.ShakePosition(0.8f, 5, 15);
        hpBar.owner.ShakePosition(0.8f, 15, 15);
    }

    // ---- buttons

    public void OnPressMenu() => BattleMenuUI.Instance.Show(0.3f);
    public void OnPressInventory() => InventoryUI.Instance.Show(true);
    public void OnPressComplete() => Hud.Root?.EndGame();

    public void OnPressEndGame()
    {
        if (VogECS_Core.Here is { hasEnded: true }) return;         // one is on the way out already
        var leave = new PopupUI.ActonButtonData("end_game_button".Tr(), Leave);
        // Leaving happens only through the button's own action. The last argument clears the
        // reference when the question is dismissed, so that nothing later closes a popup that is
        // gone.
        endGameConfirmPopup = Common.Popups?.ShowPopup2("end_game".Tr(), "end_game_des".Tr(), leave, true, ForgetPopup);
    }

    void ForgetPopup() => endGameConfirmPopup = null;

    void Leave()
    {
        // Forgotten before the game ends, so the cleaning up at the end does not try to hide the
        // popup that has just been answered.
        endGameConfirmPopup = null;
        Hud.Root?.EndGame();
    }

    /// <summary>What stands in front of an adventure that is over would only be in the way.</summary>
    public void ClosePopups()
    {
        CheckAndCloseEndGameConfirmPopup();
        objectivePopup.Hide(0.3f);
        InventoryUI.Here?.Hide(0.3f);
    }

    public void CheckAndCloseEndGameConfirmPopup()
    {
        // The popup may already have been destroyed, and then there is only the reference to drop.
        if (endGameConfirmPopup.IsAlive()) endGameConfirmPopup.Hide(0.3f);
        endGameConfirmPopup = null;
    }
}

public sealed class BattleProgressBar : CustomProgressBar;

/// <summary>"+30" beside a bar.</summary>
public sealed class BattleProgressBarDisplay : UiObject
{
    public Text valueText = null!;

    public void Show(int value)
    {
        valueText.text = $"+{value}";
        DoFade(1, 0.2f);
        DoScale(Vector3.One, 0.2f, null, Ease.InOutCubic);
        // Stands for 2 seconds and then shrinks to nothing; the next Show scales it up again.
        Delay("1", 2, () => DoScale(new(0, 0, 1), 0.2f, null, Ease.InOutCubic));
    }
}

public sealed class BattleTimer : Behaviour
{
    const int Urgent = 10;
    public SceneObject timerGroup1 = null!, timerGroup2 = null!;
    public Text timerText1 = null!, timerText2 = null!;

    /// <summary>
    /// From 11 upwards the plain group counts, from 10 down to 0 the urgent one. Negative times are
    /// shown as 0.
    /// </summary>
    public void UpdateTime(int time)
    {
        time = Math.Max(0, time);
        timerGroup1.SetActive(time > Urgent);
        timerGroup2.SetActive(time <= Urgent);
        if (time > Urgent)
        {
            timerText1.text = $"{time}";
            return;
        }
        // The time may be reported more often than once a second. The text already shown serves as
        // memory, so each number shakes and sounds once.
        if (timerText2.text == $"{time}") return;
        timerText2.text = $"{time}";
        // Zero is still written, but without the shake and the sound.
        if (time == 0) return;
        timerGroup2.ShakePosition(0.4f, 2.5f);
        SoundManager.Play2DSound("Audio/TimerLastSeconds");
    }
}

public sealed class BattleScore : Behaviour
{
    public Text scoreText = null!;
    int _last;

    public void UpdateScore(int score)
    {
        scoreText.text = $"{score}";
        // Only a rise is celebrated, and only while the score is on: 100 to 150 bounces, 150 again
        // or back to 0 does not.
        if (score > _last && isOn) scoreText.owner.PunchScale(new(0.25f, 0.25f, 0), 0.3f, 3, 0);
        // Remembered even while hidden, so a reset to 0 makes the first points of the next
        // adventure a rise again.
        _last = score;
    }
}

public sealed class BattleCombo : Behaviour
{
    public Text comboText = null!;
    public void UpdateCombo(int count) => comboText.text = $"{count}";
}

/// <summary>Marks the middle, where shots go.</summary>
public sealed class BattleAim : SingletonBehaviour<BattleAim>;
