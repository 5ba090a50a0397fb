/*
 * Holds what teaches and guides the player: tutorials with their steps, single tutorial pages,
 * onboarding, tips and touch points. A mTutorial owns its steps in list order, and each step joins
 * a dialog with optional extras for the screen. These records only carry data. The exception is
 * SceneTutorialInformation, which keeps the training state of the running stage in one shared
 * instance and has to be reset by its users.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mTutorial : mRecord<mTutorial>
{
    public int toLevel;
    public List<mTutorialStep> steps = [];
    [WhenSet] public JsonObject? toTutorialData;
    public bool updateTutorialDataAtBegin;
}

/// <summary>
/// Only the dialog is declared as a part that has to be there. Check cursor, focusArea, endAction
/// and image for null before using them.
/// </summary>
public sealed class mTutorialStep : mRecord<mTutorialStep>
{
    public mTutorialStepDialog dialog = null!;
    [WhenSet] public mTutorialStepCursor? cursor;
    [WhenSet] public mTutorialStepFocusArea? focusArea;
    [WhenSet] public mCampaignIconData? endAction;
    [WhenSet] public mTutorialStepImage? image;
}

public sealed class mTutorialStepDialog : mRecord<mTutorialStepDialog>
{
    public string? npcName;
    public mLocaleText text = null!;
    public string? alignment;
    public Vector2 position;
}

public sealed class mTutorialStepCursor : mRecord<mTutorialStepCursor>
{
    public string? type;
    public Vector2 position;
    public float rotation;
    public string? alignment;
}

public sealed class mTutorialStepFocusArea : mRecord<mTutorialStepFocusArea>
{
    public Vector2 position;
    public Vector2 size;
    public string? alignment;
    public bool pressToContinue;
}

public sealed class mTutorialStepImage : mRecord<mTutorialStepImage>
{
    public Vector2 position;
    public Vector2 size;
    public string? alignment;
    /// <summary>
    /// A localised text rather than a plain string, so each language can have an address of its
    /// own; read it with GetValue.
    /// </summary>
    public mLocaleText url = null!;
}

/// <summary>
/// Its texts and buttonAction are nullable and start as null, so whoever shows the page has to cope
/// with each of them missing.
/// </summary>
public sealed class mNewTutorial : mNewBaseModel<mNewTutorial>
{
    public int v;
    public string? name;
    public mLocaleText? title;
    public mLocaleText? image;
    public mLocaleText? video;
    public mLocaleText? description;
    public mLocaleText? buttonText;
    public mActionData? buttonAction;
    public int playFrameTimeMs;
}

public sealed class mOnboarding : mRecord<mOnboarding>
{
    public mLocaleText imageAddress = null!;
    public mLocaleText text = null!;
    public mLocaleText startButtonText = null!;
}

public sealed class mTip : mRecord<mTip>
{
    [Required] public mLocaleText description = null!;
    /// <summary>
    /// The list starts empty, not null, but single entries may still be null.
    /// </summary>
    public List<string?> images = [];
    public int sequence;
    public bool permCheck;
    public mTipData data = null!;
    public string? name;
}

public sealed class mTipData : mRecord<mTipData>
{
    public string? webviewUrl;
}

public sealed class mTouchPoint : mRecord<mTouchPoint>
{
    public string? _id;
    public bool featured;
    public mLocaleText images = null!;
    public string? name;
    public mLocaleText displayName = null!;
    public string? type;
    public mLocaleText description = null!;
    public string? code;
    public string? codeSecond;
    [WhenGiven] public int minTutorialLevel;
    /// <summary>
    /// The high default leaves the upper end open in practice when no limit is given, as 0 does for
    /// the lower end.
    /// </summary>
    [WhenGiven] public int maxTutorialLevel = 999999;
    public mLocaleText beforeLoginImages = null!;
}

public sealed class mStepData : mRecord<mStepData>
{
    public int nextStep;
    public int time;
    public string? timeType;
    public int dayHour;
}

/// <summary>How far the player's training goes with the running stage.</summary>
public sealed class SceneTutorialInformation
{
    /// <summary>
    /// State shared by whoever reads Instance: values set for one stage stay for the next until
    /// they are assigned again or Reset is called.
    /// </summary>
    public static readonly SceneTutorialInformation Instance = new();

    public bool isTutorial;
    public int toTutorialLevel;
    /// <summary>
    /// Kept as raw JSON; it is not converted into the TutorialData class below.
    /// </summary>
    public JsonObject? tutorialData;

    /// <summary>What a lesson could teach, as a list of its own; the server's table is passed on unread.</summary>
    public sealed class TutorialData { public List<Data> dataSet = []; }
    public sealed class Data { public string k = ""; public int v; }

    /// <summary>
    /// Clears the three fields together, so that no level or table of an earlier lesson stays
    /// behind once isTutorial is false.
    /// </summary>
    public void Reset() => (isTutorial, toTutorialLevel, tutorialData) = (false, 0, null);
}
