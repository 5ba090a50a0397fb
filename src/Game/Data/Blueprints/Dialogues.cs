/*
 * Describes what a talk with an NPC consists of. A dialogue is an ordered list of branches, and
 * each branch is a speech, a quiz or a change of the picture shown, all under one abstract base.
 * Links lead from one dialogue to the next and carry named conditions with a whole number to check
 * against. The classes hold data only; playing the branches and judging answers or conditions is
 * left to their readers.
 */
namespace Streetlore;

public sealed class NpcDialogueContentBlueprint { public NpcDialogue? npcDialogue; }

public sealed class NpcDialogue
{
    /// <summary>What is said, asked and shown, in order.</summary>
    List<NpcDialogueContentBranch>? contentBranches = null;

    /// <summary>
    /// Reading gives an empty list when nothing was set, so callers need no null test. Setting
    /// copies the entries into a new list, so later changes to the caller's list do not show here.
    /// </summary>
    public IReadOnlyList<NpcDialogueContentBranch> content { get => contentBranches ?? []; init => contentBranches = [.. value]; }
}

public abstract class NpcDialogueContentBranch
{
    protected internal string? branchType;
}

public sealed class NpcDialogueContent_Speech : NpcDialogueContentBranch
{
    public List<NpcDialogueOneSpeakerSpeech>? speakerSpeech;

    /// <summary>
    /// The tag is set while the object is built, so an author only has to pick the class.
    /// </summary>
    public NpcDialogueContent_Speech() => branchType = "Speech";
}

public sealed class NpcDialogueContent_Quiz : NpcDialogueContentBranch
{
    public string? quizName;
    public bool isTimeLimit;
    public int limitTime;
    public List<NpcDialogueQuizQuestion>? quizQuestions;

    public NpcDialogueContent_Quiz() => branchType = "Quiz";
}

public sealed class NpcDialogueContent_PresentUpdate : NpcDialogueContentBranch
{
    public enum PresentUpdateType { ShowImage, HideImage, ShowBanner, ShowVideo }

    public PresentUpdateType presentUpdateType;
    public string? urlOrAddress;
    public int width, height;
}

public sealed class NpcDialogueOneSpeakerSpeech
{
    public mLocaleText? speakerTitle, speakerName;
    public List<NpcDialogueOneSpeakerSpeechContent>? speakerSpeechContent;
}

public sealed class NpcDialogueOneSpeakerSpeechContent { public string? animationTriggerKey, speakerContent; }

public sealed class NpcDialogueQuizQuestion
{
    public string? quizQuestion;
    public List<NpcDialogueQuizChoice>? quizChoice;
    public int score, correctChoiceEffectKey;
    public string? correctChoiceEffectValue;
    public int wrongChoiceEffectKey;
    public string? wrongChoiceEffectValue;
}

/// <summary>
/// Each choice says for itself whether it is right. The choices can be reordered freely, and the
/// form allows several right ones or none.
/// </summary>
public sealed class NpcDialogueQuizChoice { public string? choice; public bool isCorrect; }

/// <summary>Leads to another dialogue once all its conditions hold.</summary>
public sealed class NpcDialogLink { public NpcDialogue? nextDialogue; public List<NpcDialogLinkCondition>? branchCondition; }

public sealed class NpcDialogLinkCondition { public string? checkName; public int checkValue; }

public sealed class NpcDialoguePresentChange { public string? imageUrl, npcAddress, npcAnimationTriggerKey; }
