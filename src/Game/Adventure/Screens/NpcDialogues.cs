namespace Streetlore;

// A board on which somebody talks, asks and announces. It only holds its parts: whoever opens it fills them.

public sealed class NpcDialogueController : Behaviour
{
    public Camera? _camera;
    public NpcDialogue_OptionControl? _npcDialogueOptionControl;
    public NpcDialogue_SpeechControl? _npcDialogueSpeechControl;
    public NpcDialogue_RollBannerControl? _npcDialogueRollBannerControl;

    public void ClickOnBlankSpace() => Log.Note("Clicked On Blank Space");
}

public sealed class NpcDialogue_SpeechControl : Behaviour
{
    public Text speakerTitleText = null!, speakerNameText = null!, speechText = null!;
}

public sealed class NpcDialogue_OptionControl : Behaviour
{
    public Text questionText = null!;
    public List<NpcDialogue_OptionButton> optionButtons = [];
}

public sealed class NpcDialogue_OptionButton : Behaviour
{
    public Text displayText = null!;
    public Button button = null!;
}

public sealed class NpcDialogue_RollBannerControl : Behaviour;
