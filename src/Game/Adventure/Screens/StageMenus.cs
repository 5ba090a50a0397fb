/*
 * Shows what a stage is about before it starts, and starts it when the player presses the button.
 * Show or ShowGateway stores the stage and where it was found, and EnterStage later picks the
 * server request from those fields. QrStageMenuUI lists the targets of the first objective, and
 * passes a stage without any on to SimpleStageMenuUI. The button for more opens NewStageUI with a
 * callback that brings the same menu back.
 */
namespace Streetlore;

/// <summary>What stands between a stage and its start: what it is, what to do there, and the button.</summary>
public abstract class StageMenuUI<T> : BaseUI<T> where T : StageMenuUI<T>
{
    public Text nameText = null!, descriptionText = null!, startButtonText = null!;
    public SceneObject moreButton = null!;
    /// <summary>Plays when the menu opens.</summary>
    public Sound? audioClip;

    protected mScanResultStage? data;
    protected mMapEventData? eventData;
    protected mMapChangePointData? pointData;
    protected string? pointID;
    /// <summary>An event of the map that is only reported when the stage starts. No one leads here with one yet.</summary>
    protected string? _eventId;
    mGatewayResultStage? gatewayData;
    string? stageID;

    /// <summary>
    /// Forgets the gateway of an earlier showing first; otherwise EnterStage would take a scanned
    /// stage for a gateway's.
    /// </summary>
    public virtual void Show(mScanResultStage data, mMapEventData? eventData, mMapChangePointData? pointData, string? pointID)
    {
        (gatewayData, stageID) = (null, null);
        (this.eventData, this.pointData, this.pointID) = (eventData, pointData, pointID);
        SoundManager.Play2DSound(audioClip);
        Show(0.3f);
        this.data = data;
        moreButton.SetActive(true);
    }

    public void ShowGateway(
        mScanResultStage data, mMapEventData? eventData, mMapChangePointData? pointData, mGatewayResultStage? gatewayData, string? stageID)
    {
        // Has to come first: Show clears both gateway fields and turns the more button on, and the
        // lines after it set the fields and turn the button off.
        Show(data, eventData, pointData, null);
        (this.gatewayData, this.stageID) = (gatewayData, stageID);
        moreButton.SetActive(false);
    }

    public void OnPressClose() => Hide(0.3f);

    /// <summary>Everything that there is to know about the stage. Gateways have a start of their own, and no time for that.</summary>
    public void OnPressMore()
    {
        // Copies the fields, so that the callback reopens the menu with this stage even if another
        // Show has changed them meanwhile.
        var (stage, happening, point, place) = (data!, eventData, pointData, pointID);
        Hide(0.3f);
        NewStageUI.Instance.Show(stage, happening, point, place, () => Instance.Show(stage, happening, point, place));
    }

    /// <summary>
    /// With an event to report, the start waits for OnReportComplete, which ignores the rewards and
    /// enters the stage. Without one it enters directly.
    /// </summary>
    public void OnPressStart()
    {
        if (_eventId.NotEmpty() && eventData is not null) ViewModel.Instance.TriggerMapEvent(eventData, OnReportComplete);
        else EnterStage();
    }

    public void OnReportComplete(List<mReward>? rewards) => EnterStage();

    /// <summary>Whether it may be played is for the server to say.</summary>
    public virtual void EnterStage() => Common.StartStage(this, next =>
    {
        var scene = data!.sceneID ?? "";
        // gatewayData alone decides the request: without it the stage's own _id is sent, with it
        // the gateway's stageID and session. Missing ids go out as empty text.
        if (gatewayData is null) ViewModel.Instance.StartQrStage(data._id ?? "", scene, next);
        else ViewModel.Instance.StartGatewayStage(stageID ?? "", scene, gatewayData.sessionID ?? "", next);
    }, pointData, pointID);

    /// <summary>The partner's vote has stages of its own, and tells about itself there.</summary>
    protected static void ShowTips(mScanResultStage data)
    {
        // If any part of the configuration is missing, partners is null, the comparison with true
        // fails and no tips appear.
        var partners = ViewModel.Instance.gameConfigs?.varlo?.settings?.stageName;
        if (data.name.NotEmpty() && partners?.Contains(data.name) == true) Common.ShowVarloTipsPopup();
    }

    /// <summary>
    /// A goal's own name is used if it has one; no goal or an empty name gives the general words.
    /// </summary>
    protected static string StartWords(mAdventureScene_Objective? goal)
        => goal?.objectiveName.GetValue() is { Length: > 0 } own ? own : "start_adventure".Tr();

    /// <summary>
    /// Empty words hide the given object and leave its old text alone, since nobody sees it. The
    /// object may be the text itself or something around it.
    /// </summary>
    protected static void Write(Text text, string? words, SceneObject shown)
    {
        shown.SetActive(words.NotEmpty());
        if (words.NotEmpty()) text.text = words;
    }
}

/// <summary>With a banner and a row for each goal.</summary>
public sealed class QrStageMenuUI : StageMenuUI<QrStageMenuUI>
{
    public CustomRawImage bannerImage = null!;
    public SceneObject bottomGroup = null!, timerGroup = null!, objectiveGroup = null!;
    public List<MenuObjectiveItem> objectiveItems = [];
    public Text timerText = null!;

    public override void Show(mScanResultStage data, mMapEventData? eventData, mMapChangePointData? pointData, string? pointID)
    {
        // Failed events count towards the choice of menu, though only targets get a row below. Two
        // items and one monster make 3, so the stage stays here.
        static int Rows(mAdventureScene_Objective goal)
            => goal.targetMonsters.Count + goal.targetItems.Count + goal.targetEvents.Count + goal.failedEvents.Count;
        // Leaves before base.Show, so that this menu does not open behind the simple one.
        if (data.objectives.FirstOrDefault() is not { } goal || Rows(goal) == 0)
        {
            SimpleStageMenuUI.Instance.Show(data, eventData, pointData, pointID);
            return;
        }
        base.Show(data, eventData, pointData, pointID);
        if (data.images.Count > 0) bannerImage.SetImageUrl(data.images[0]);
        // Hides the parent of the text and not just the text, so that what surrounds it goes too.
        Write(nameText, data.displayName.GetValue(), nameText.owner.parent!);
        Write(descriptionText, data.description.GetValue(), descriptionText.owner.parent!);
        bottomGroup.SetActive(true);
        objectiveGroup.SetActive(true);
        timerGroup.SetActive(goal.isTimeLimited);
        if (goal.isTimeLimited) timerText.text = goal.limitedTime + "second".Tr();
        // Rows are reused between stages. After a stage with 5 targets, one with 2 shows two rows
        // again and leaves three hidden.
        HideAllListItems(objectiveItems);
        EnsureListHaveEnoughItems(objectiveItems, goal.targetItems.Count + goal.targetEvents.Count + goal.targetMonsters.Count);
        var next = 0;
        // One index runs through all three loops, so the count ensured above has to match their
        // sum. With 2 items, 1 event and 1 monster, the items take rows 0 and 1, the event 2 and
        // the monster 3.
        foreach (var target in goal.targetItems) objectiveItems[next++].Show(target);
        foreach (var target in goal.targetEvents) objectiveItems[next++].Show(target);
        foreach (var target in goal.targetMonsters) objectiveItems[next++].Show(target);
        // Only an objective of type No may put its own name on the button; null makes StartWords
        // fall back to the general words.
        startButtonText.text = StartWords(goal.objectiveType == AdventureScene_Objective.Type.No ? goal : null);
        ShowTips(data);
    }
}

/// <summary>For a stage that has nothing to list.</summary>
public sealed class SimpleStageMenuUI : StageMenuUI<SimpleStageMenuUI>
{
    public CustomRawImage backgroundImage = null!;

    public override void Show(mScanResultStage data, mMapEventData? eventData, mMapChangePointData? pointData, string? pointID)
    {
        base.Show(data, eventData, pointData, pointID);
        Write(nameText, data.displayName.GetValue(), nameText.owner);
        Write(descriptionText, data.description.GetValue(), descriptionText.owner);
        backgroundImage.SetImageUrl(data.images.FirstOrDefault());
        // Unlike the menu with rows, this one offers the objective's name whatever its type.
        startButtonText.text = StartWords(data.objectives.FirstOrDefault());
        ShowTips(data);
    }
}

/// <summary>One goal of a stage that has not begun. Things have a picture before their words.</summary>
public sealed class MenuObjectiveItem : CustomUIObject
{
    const float BesidePicture = 53.25f, AtEdge = 15;

    public Text nameText = null!;
    public CustomRawImage targetImage = null!;

    public void Show(mObjectiveTargetItem data)
    {
        Show(data.GetDescription(), true);
        Common.SetCardTexture(data.itemName, targetImage);
    }

    public void Show(mObjectiveTargetMonster data) => Show(data.GetDescription(), false);
    public void Show(mObjectiveTargetEvent data) => Show(data.GetDescription(), false);

    /// <summary>
    /// Rows are reused, so both the picture's frame and the text's left edge are set each time:
    /// 53.25 beside a picture, 15 without. The with expression changes X and keeps the lower edge.
    /// </summary>
    void Show(string text, bool hasPicture)
    {
        owner.SetActive(true);
        nameText.text = text;
        targetImage.owner.parent!.SetActive(hasPicture);
        nameText.rect.offsetMin = nameText.rect.offsetMin with { X = hasPicture ? BesidePicture : AtEdge };
    }
}
