using System.Numerics;
using SkiaSharp;

namespace Streetlore;

partial class Common
{
    /// <summary>What there is to tell about a screen is told when it opens: its next lesson, and once its card, which lies above that.</summary>
    public static void CheckTutorial(string uiName)
    {
        if (!ViewModel.HasInstance || ViewModel.Instance is not { player: { } player } model) return;
        if (model.tutorials.GetValueOrDefault($"{uiName}_{player.tutorialData.Get<int>(uiName)}") is { steps.Count: > 0 } lesson)
            TutorialUI.Instance.Show(lesson);
        if (model.newTutorials.GetValueOrDefault(uiName) is not { } card) return;
        var key = $"NewTutorialUI_{uiName}_{card.v}_{player.displayID}";
        if (StorageService.GetBool(key, false)) return;
        StorageService.SetBool(key, true);
        NewTutorialUI.Instance.Show(card);
    }
}

/// <summary>Shows a player around: somebody talks, and all but one place is dark.</summary>
public sealed class TutorialUI : BaseUI<TutorialUI>
{
    const float animTime = 0.3f, Below = 30;
    /// <summary>Larger than the window, so that its round corners stay outside.</summary>
    static Vector2 Everywhere => UIController.ScreenSize * Device.Current.window / Device.Current.size + new Vector2(40);

    /// <summary>Each holds its part at one of nine places of the screen.</summary>
    public Row dialogLayoutGroup = null!, focusAreaLayoutGroup = null!, cursorLayoutGroup = null!, imageLayoutGroup = null!;
    public NpcDialog dialog = null!;
    /// <summary>The hole in the dark.</summary>
    public UiObject focusAreaRT = null!;
    /// <summary>The dark around it.</summary>
    public Image focusAreaMask = null!;
    public TutorialCursor cursor = null!;
    public CustomRawImage image = null!;
    public SceneObject skipButton = null!;

    mTutorial data = null!;
    string currentNpcName = "";
    int index = -1;
    bool canPress;

    mTutorialStep Step => data.steps[index];
    Row[] Groups => [dialogLayoutGroup, focusAreaLayoutGroup, cursorLayoutGroup, imageLayoutGroup];

    protected override void Created()
    {
        base.Created();
        skipButton.SetActive(false);
        foreach (var group in Groups) group.padding = new(0, (int)Common.GetSafeAreaTopHeight(), 0, (int)Common.GetSafeAreaBottomHeight());
    }

    public void Show(mTutorial data)
    {
        this.data = data;
        if (data.updateTutorialDataAtBegin) Remember();
        Show(0.3f);
        (index, canPress, currentNpcName) = (-1, false, "");
        Place(focusAreaLayoutGroup, focusAreaRT.rect, "MiddleCenter", Vector2.Zero);
        focusAreaRT.rect.sizeDelta = data.steps[0].focusArea is { size: var size } && size == Vector2.Zero ? Vector2.Zero : Everywhere;
        ShowGroups(false);
        owner.GetOrAdd<UiObject>().Delay("start", 0.1f, () =>               // the screen below has its places by then
        {
            ShowGroups(true);
            next();
        });
    }

    void ShowGroups(bool shown) { foreach (var group in Groups) group.owner.SetActive(shown); }

    void Remember() { if (data.toTutorialData is { Count: > 0 } progress) ViewModel.Instance.UpdateTutorialData(progress); }

    /// <summary>Hangs a part to one of nine places, so far away from it.</summary>
    static void Place(Row group, CanvasRect part, string? alignment, Vector2 position)
    {
        var column = alignment?.EndsWith("Left") == true ? 0 : alignment?.EndsWith("Right") == true ? 2 : 1;
        var line = alignment?.StartsWith("Upper") == true ? 0 : alignment?.StartsWith("Lower") == true ? 2 : 1;
        group.align = (Align)(line * 3 + column);
        part.pivot = new(column / 2f, 1 - line / 2f);
        part.anchoredPosition = position;
        group.rect.LayOutNow();
    }

    public void next()
    {
        if (++index >= data.steps.Count)
        {
            end();
            return;
        }
        var step = Step;
        ShowDialog(step.dialog);
        PointOut(step);
        image.owner.SetActive(step.image is not null);
        if (step.image is not { } picture) return;
        Place(imageLayoutGroup, image.rect, picture.alignment, picture.position);
        image.rect.sizeDelta = picture.size;
        image.SetImageUrl(picture.url.GetValue());
    }

    /// <summary>Leaves one place light, and shows it with a finger.</summary>
    void PointOut(mTutorialStep step)
    {
        _window = Device.Current.window;
        var focus = step.focusArea ?? new() { size = Everywhere };
        var more = ShownBroad?.rect.width - UIController.ScreenSize.X ?? 0;
        foreach (var group in (Row[])[focusAreaLayoutGroup, cursorLayoutGroup]) group.rect.sizeDelta = new(more, 0);
        var from = focusAreaRT.rect.OnScreen(0.5f, 0.5f);
        Place(focusAreaLayoutGroup, focusAreaRT.rect, focus.alignment, focus.position);
        focusAreaRT.rect.screenPosition += from - focusAreaRT.rect.OnScreen(0.5f, 0.5f);        // it sets out from where it was
        focusAreaRT.DoSizeDelta(focus.size + (focus.size.X > UIController.ScreenSize.X * 0.9f ? new(more, 0) : default), animTime);
        focusAreaRT.DoMove(focus.position, animTime, callback: () => canPress = true);
        cursor.Show(step.cursor);
        if (step.cursor is { } pointer) Place(cursorLayoutGroup, cursor.rect, pointer.alignment, pointer.position);
    }

    Vector2 _window;

    /// <summary>In a window of another size that place is elsewhere, as soon as the page below has found its own.</summary>
    protected override void Frame()
    {
        if (index < 0 || index >= data.steps.Count || _window == Device.Current.window) return;
        _window = Device.Current.window;
        owner.GetOrAdd<UiObject>().Delay("window", 0.1f, () => { if (index < data.steps.Count) PointOut(Step); });
    }

    /// <summary>A page that is broad in this window: its edges lie farther out than a lesson knows.</summary>
    static Broad? ShownBroad => Canvas.Main!.owner.GetAllComponents<Broad>().LastOrDefault(page => page.isOn && page.owner.isActive);

    void ShowDialog(mTutorialStepDialog words)
    {
        var (box, isNew) = (dialog.owner.GetOrAdd<UiObject>(), words.npcName != currentNpcName);
        currentNpcName = words.npcName ?? "";
        dialog.Show(currentNpcName, words.text.GetValue() ?? "", false, onDialogEnd, true);
        var from = dialog.rect.anchoredPosition;
        Place(dialogLayoutGroup, dialog.rect, words.alignment, words.position);
        box.DoMove(words.position, animTime, isNew ? words.position - new Vector2(0, Below) : from, isNew ? Ease.OutBack : Ease.OutQuad);
        if (isNew) box.DoFade(1, animTime, 0);
    }

    /// <summary>Whether the talk may end: some steps wait for a button that is not there yet.</summary>
    public bool onDialogEnd()
    {
        if (Step.endAction is not { } action)
        {
            next();
            return true;
        }
        var scans = action.redirect == "scanAH";
        if (scans && !(HomeUI.HasInstance && HomeUI.Instance.isActive && HomeUI.Instance.exploreButton.active)) return false;
        if (action.blockUI) LoadingUI.Instance.Show(true, 0.3f);
        Common.HandleRedirect(action.redirect, action.data, callback: () =>
        {
            if (action.blockUI) LoadingUI.Here?.Hide(0.3f);
            if (!scans && this.IsAlive()) next();
        });
        if (scans) next();
        return true;
    }

    public void onPressFocusArea() { if (canPress) dialog.OnPress(); }

    public void OnPressBg() { if (canPress && index < data.steps.Count && Step.focusArea is { pressToContinue: false }) dialog.OnPress(); }

    public void OnPressSkip()
    {
        ViewModel.Instance.SkipTutorialAsync();
        Hide(0.3f);
    }

    public void end()
    {
        if (!data.updateTutorialDataAtBegin) Remember();
        Hide(0.3f);
    }
}

public sealed class TutorialCursor : Behaviour
{
    public SceneObject fingerGO = null!, arrowGO = null!;

    public void Show(mTutorialStepCursor? data)
    {
        owner.SetActive(data is not null);
        if (data is null) return;
        fingerGO.SetActive(data.type == "finger");
        arrowGO.SetActive(data.type == "arrow");
        owner.angles = new(0, 0, data.rotation);
    }
}

/// <summary>One card about a screen, with a picture or a film.</summary>
public sealed class NewTutorialUI : BasePopupUI<NewTutorialUI>
{
    public Text titleText = null!, descriptionText = null!, buttonText = null!;
    public CustomRawImage image = null!;
    public VideoPlayer videoPlayer = null!;
    public Image rawImage = null!;
    mNewTutorial data = null!;

    public void Show(mNewTutorial data)
    {
        this.data = data;
        Show(0.3f);
        titleText.Say(data.title?.GetValue(), titleText.owner.parent);
        descriptionText.Say(data.description?.GetValue());
        buttonText.Say(data.buttonText?.GetValue());
        var (video, picture) = (data.video?.GetValue(), data.image?.GetValue());
        videoPlayer.owner.SetActive(video.NotEmpty());
        image.owner.SetActive(video.IsEmpty() && picture.NotEmpty());
        if (video.IsEmpty()) image.SetImageUrl(picture);
        else
        {
            rawImage.color = SKColors.White.WithAlpha(0);
            videoPlayer.Prepared -= OnVideoPrepared;                    // a card may follow another
            videoPlayer.Prepared += OnVideoPrepared;
            videoPlayer.url = video;
            videoPlayer.Prepare();
        }
    }

    public void OnVideoPrepared()
    {
        (rawImage.picture, rawImage.color) = (videoPlayer.picture, SKColors.White);
        videoPlayer.Play();
    }

    public void OnPressActionButton()
    {
        Hide(0.3f);
        Common.HandleActionData(data.buttonAction);
    }
}
