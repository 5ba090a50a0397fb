/*
 * Introduces a stage's goal by fading in a title, a subtitle and a cell for each target, then
 * fades out and lets play begin. One of the SetKill or SetCollect methods has to fill it before
 * Perform, because they make the texts transparent and collect the cells that the routine walks
 * through. The routine itself starts the adventure and ends the pause. Each cell loads a picture
 * for both of its states and shows the one that fits.
 */
using System.Collections;

namespace Streetlore;

/// <summary>
/// Fades in, one after the other, what a stage is about. A scene that has one fills it, and lets it perform while play waits.
/// </summary>
public sealed class StartObjectiveFadeInUI : SingletonBehaviour<StartObjectiveFadeInUI>
{
    const float FadeSeconds = 1.3f;

    public Text title = null!, subTitle = null!;
    public SceneObject dropTargetContainer = null!, dropTargetCell = null!;
    public CanvasGroup CanvasGroup = null!;

    readonly List<DropTargetCellUI> _fadeInCellList = [];

    public override void Initialise() => owner.SetActive(false);

    /// <summary>
    /// Enough for a goal without named targets; the two methods below start with it and add their
    /// cells.
    /// </summary>
    public void SetKillAllMonster(string title, string subtitle)
    {
        Write(this.title, title);
        Write(subTitle, subtitle);
    }

    public void SetCollectTargetItem(string title, string subtitle, List<ObjectiveTargetItem> itemNames)
    {
        SetKillAllMonster(title, subtitle);
        foreach (var target in itemNames) SetDropTarget(target.itemName ?? "");
    }

    public void SetKillTargetMonster(string title, string subtitle, List<ObjectiveTargetMonster> monsterNames)
    {
        SetKillAllMonster(title, subtitle);
        foreach (var target in monsterNames) SetDropTarget(target.monsterName ?? "");
    }

    /// <summary>
    /// Alpha goes to 0 and the colour stays, so that ColorTo in Steps has something to fade in
    /// from.
    /// </summary>
    static void Write(Text text, string words) => (text.color, text.text) = (text.color.WithAlpha(0), words);

    public void SetDropTarget(string itemName)
    {
        var copy = dropTargetCell.Clone();
        copy.SetParent(dropTargetContainer);
        copy.SetActive(true);
        if (copy.Get<DropTargetCellUI>() is not { } cell) return;
        // Setup has to precede Hide, because it provides the CanvasGroup that Hide makes
        // transparent. Passing true shows the target as found, not pale.
        cell.Setup(itemName, true);
        cell.Hide();
        _fadeInCellList.Add(cell);
    }

    public void Perform()
    {
        owner.SetActive(true);
        StartRoutine(Steps());
    }

    /// <summary>
    /// With 2 cells the texts and cells take 0.8 + 2 × 0.4 = 1.6 seconds, the rest 1 + 2 × 0.3 =
    /// 1.6 and the fade 1.3, so play begins after about 4.5.
    /// </summary>
    IEnumerator Steps()
    {
        title.ColorTo(title.color.WithAlpha(255), FadeSeconds);
        yield return Wait.Seconds(0.8f);
        subTitle.ColorTo(subTitle.color.WithAlpha(255), FadeSeconds);
        foreach (var cell in _fadeInCellList)
        {
            yield return Wait.Seconds(0.4f);
            cell.FadeIn();
        }
        yield return Wait.Seconds(1 + 0.3f * _fadeInCellList.Count);
        CanvasGroup.FadeTo(0, FadeSeconds);
        yield return Wait.Seconds(FadeSeconds);
        BattleUI.Instance.battleControl.AdventureStart();
        Hud.Root?.TurnOnAllLayer();
        VogECS_Core.ResumeFromPauseGame();
        owner.SetActive(false);
    }
}

/// <summary>One thing to bring along, pale until it has been found.</summary>
public sealed class DropTargetCellUI : Behaviour
{
    public Image image = null!;
    CanvasGroup _cg = null!;
    Picture? sprite0, sprite1;
    bool isCollected;

    /// <summary>
    /// An item without blueprint or addresses gets no picture, but its state and CanvasGroup are
    /// set by then, so Hide and FadeIn still work.
    /// </summary>
    public void Setup(string itemName, bool isCollected)
    {
        this.isCollected = isCollected;
        _cg = owner.GetOrAdd<CanvasGroup>();
        if (DataCollection.GetItemBlueprint(itemName)?.addresses is not { } addresses) return;
        Load(addresses.emptyItemImageAddress, picture => sprite0 = picture);
        Load(addresses.itemImageAddress, picture => sprite1 = picture);
    }

    void Load(string? address, Action<Picture> keep)
    {
        // Loading may end after the cell is gone, hence the check. Each arrival refreshes the
        // image, so the order does not matter: if the empty picture comes first for a collected
        // item, the image stays null until the other arrives.
        void Take(Picture picture)
        {
            if (!this.IsAlive()) return;
            keep(picture);
            ShowPicture();
        }
        if (CustomRawImage.FindOwn(address) is { } own) Take(own);
        else AddressableService.Load<Picture>(address ?? "", Take);
    }

    void ShowPicture() => image.picture = isCollected ? sprite1 : sprite0;

    public void Hide() => _cg.alpha = 0;
    public void FadeIn() => _cg.FadeTo(1, 0.9f);

    public void SetCollected(bool isCollected)
    {
        if (isCollected == this.isCollected) return;
        this.isCollected = isCollected;
        ShowPicture();
    }
}

/// <summary>Marks where a scene shows its time; the screen over an adventure counts it.</summary>
public sealed class TimeLimitDisplayController : Behaviour;
