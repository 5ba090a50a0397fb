/*
 * Shows the goals of a battle as rows with progress, as a popup for a closer look, and as an
 * announcement that pauses the game. A BattleObjectiveItem keeps its target and text, and a press
 * hands both to BattleUI by the kind of target. BattleObjectivePopup shows such a text, with a
 * picture only where there is a name for it. BattleObjectiveUI works apart from these: it opens,
 * pauses, waits until it has been seen long enough, then hides and resumes.
 */
using System.Collections;

namespace Streetlore;

/// <summary>One thing to do, and how far one is with it.</summary>
public sealed class BattleObjectiveItem : CustomUIObject
{
    const string FinishedClip = "BattleObjectiveItemFinished";

    /// <summary>The styles of a row that waits, is under way, and is done.</summary>
    public List<string> backgroundSprites = ["waiting", "under-way", "done"];
    public Text desText = null!;
    public Image backgroundImage = null!, icon = null!, completedShadow = null!;
    public Animator animation = null!;
    public mObjectiveTargetItem? targetItem { get; private set; }
    public mObjectiveTargetMonster? targetMonster { get; private set; }
    public mObjectiveTargetEvent? targetEvent { get; private set; }
    string des = "";

    /// <summary>The name under which its progress is told.</summary>
    internal string? target => targetItem?.itemName ?? targetMonster?.monsterName ?? targetEvent?.triggerKey;

    /// <summary>
    /// At most one target is expected: where several are given, the item goes before the others,
    /// while the name, the icon and the press each pick by their own order of checks.
    /// </summary>
    public void Show(
        string des, int value, int maxValue,
        mObjectiveTargetItem? targetItem = null, mObjectiveTargetMonster? targetMonster = null, mObjectiveTargetEvent? targetEvent = null)
    {
        owner.SetActive(true);
        (this.des, this.targetItem, this.targetMonster, this.targetEvent) = (des, targetItem, targetMonster, targetEvent);
        UpdateProgress(value, maxValue);
    }

    public void UpdateProgress(int value, int maxValue)
    {
        // Done means that both numbers agree and are above zero or exactly -1: 3 of 3 and -1 of -1
        // are done, 0 of 0 is not.
        var isDone = value == maxValue && value is > 0 or -1;
        // Picks from the three styles by index: 0 of 3 gives 0, 1 of 3 gives 1, 3 of 3 gives 2.
        // The list therefore needs its three entries in this order.
        backgroundImage.owner.Wear(backgroundSprites[isDone ? 2 : value == 0 || value == maxValue ? 0 : 1]);
        icon.picture = Assets.Find<Picture>(isDone ? "icons/check" : Kind);
        // The shadow still holds the state of the last update, so the clip plays only when the row
        // turns done. Setting the shadow first would keep it from ever playing.
        if (isDone && !completedShadow.enabled) animation.Play(FinishedClip);
        completedShadow.enabled = isDone;
        // Without a positive maximum there is nothing to count, so -1 of -1 shows the bare
        // description, while 1 of 3 adds "(1/3)".
        desText.text = maxValue <= 0 ? des : $"{des} ({value}/{maxValue})";
    }

    /// <summary>
    /// The monster icon is also what a row without a target gets.
    /// </summary>
    string Kind => targetItem is not null ? "icons/bag" : targetEvent is not null ? "icons/star" : "icons/monster";

    public void OnPress()
    {
        if (targetItem is not null) BattleUI.Instance.ShowItemObjectivePopup(desText.text, targetItem);
        else if (targetMonster is not null) BattleUI.Instance.ShowMonsterObjectivePopup(desText.text, targetMonster);
        else if (targetEvent is not null) BattleUI.Instance.ShowPropObjectivePopup(desText.text, targetEvent);
    }
}

/// <summary>A closer look at one of them.</summary>
public sealed class BattleObjectivePopup : CustomUIObject
{
    public Text desText = null!;
    public CustomRawImage itemImage = null!;

    /// <summary>
    /// The three public ways in share this. The picture action runs only with a name that isn't
    /// empty, so the actions given can count on the data being there; without one the frame around
    /// the picture goes too.
    /// </summary>
    void Show(string text, string? name, Action picture)
    {
        Show(0.3f);
        desText.text = text;
        itemImage.owner.parent!.SetActive(name.NotEmpty());
        if (name.NotEmpty()) picture();
    }

    public void ShowItem(string text, mObjectiveTargetItem item) => Show(text, item.data?.name, () => itemImage.SetItemImage(item.data));

    public void ShowMonster(string text, mObjectiveTargetMonster monster)
        => Show(text, monster.data?.name, () => itemImage.SetMonsterImage(monster.data?.name));

    public void ShowProp(string text, mObjectiveTargetEvent prop) => Show(text, null, () => { });
    public void OnPressClose() => Hide(0.3f);
}

/// <summary>Says what it is about, while everything waits.</summary>
public sealed class BattleObjectiveUI : BaseUI<BattleObjectiveUI>
{
    const float Seconds = 3;
    public CustomRawImage image = null!;
    public Text objectiveText = null!, timeText = null!;
    public SceneObject timeGroup = null!;
    public Image? topImage, bottomImage;

    void Open(string text, int timeLimit)
    {
        base.Show(0.3f);
        VogECS_Core.CallToPauseGameLogic();
        objectiveText.text = text;
        timeGroup.SetActive(timeLimit > 0);
        timeText.text = "time_limte_objective_text".Tr().ReplaceAll("{seconds}", $"{timeLimit}");
        StartRoutine(Close());
    }

    IEnumerator Close()
    {
        // Counts the time of each frame up to three seconds. While a tip is active the count is
        // set back to zero, so the full time runs again once the tip is gone.
        for (var seen = 0f; seen < Seconds; seen += Host.Current.delta)
        {
            yield return null;
            if (TipsUI.Here?.isActive == true) seen = 0;            // a tip lies over it: nobody has read it yet
        }
        CountTimeTurnOffObjectiveDisplay();
    }

    public void Show(string objectiveText, int timeLimit, string? imageAddress)
    {
        Open(objectiveText, timeLimit);
        image.owner.SetActive(imageAddress.NotEmpty());
        if (imageAddress.NotEmpty()) image.SetAddressImage(imageAddress);
    }

    public void Show(List<mObjectiveTargetMonster> monster, int timeLimit)
    {
        // Each target gets a line of its own, but only the first one lends its picture; an empty
        // list leaves text and picture empty.
        Open(string.Join('\n', monster.Select(target => target.GetDescription())), timeLimit);
        image.owner.SetActive(monster.Count > 0);
        if (monster.Count > 0) image.SetMonsterImage(monster[0].data?.name);
    }

    /// <summary>
    /// Ends the pause that Open began. Close calls it when the time is up.
    /// </summary>
    public void CountTimeTurnOffObjectiveDisplay()
    {
        Hide(0.3f);
        VogECS_Core.ResumeFromPauseGame();
    }
}
