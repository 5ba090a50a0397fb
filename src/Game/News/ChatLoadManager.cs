using System.Collections;

namespace Streetlore;

/// <summary>Plays a story in the middle of an adventure, which waits until everything has been said.</summary>
public sealed class ChatLoadManager : SingletonBehaviour<ChatLoadManager>
{
    /// <summary>Lies on the window, and says so when it is there.</summary>
    public ChatLoadUI UI { get; set; } = null!;
    public ChatLoadData data = null!;
    public ChatTool tool = null!;
    /// <summary>This line is complete: the next press goes on.</summary>
    public bool next;
    /// <summary>Lines go on by themselves, unless "skip" holds them.</summary>
    public bool auto, skip;
    public float skipSpeed = 100, speakSpeed = 0.01f;
    /// <summary>
    /// Runs at each Close and is not cleared there, so it stays set for the next story.
    /// </summary>
    public Action? onComplete;
    /// <summary>
    /// Pairs each pause with one resume: a Play in the middle of a story doesn't pause again, and a
    /// Close without a story doesn't resume.
    /// </summary>
    bool _isPlaying;

    public void Play(string name)
    {
        if (!_isPlaying) VogECS_Core.CallToPauseGameLogic();
        _isPlaying = true;
        // The old line would otherwise go on typing, and under auto play even move on, while the
        // new file loads.
        UI.StopReading();
        data.json = new() { storyName = name };
        data.Init();
    }

    public void SetAuto() => auto = !auto;
    public void SetSkip() => skip = !skip;

    public void Close()
    {
        // Reading stops first, because its routine may still be playing timelines of the
        // characters that Clear destroys.
        UI.Leave();
        tool.cam.SetActive(false);
        tool.Clear();
        data.templates = [];
        if (_isPlaying) VogECS_Core.ResumeFromPauseGame();
        _isPlaying = false;
        // Last, when the state is already reset, so that a callback may call Play and have the
        // game paused again.
        onComplete?.Invoke();
    }
}

/// <summary>The story that is told, its characters, and where it has got to.</summary>
public sealed class ChatLoadData : Behaviour
{
    const string Stories = "stories/";

    public ChatLoadManager manager = null!;
    public List<SceneObject> templates { get; set; } = [];
    public mChatJson json { get; set; } = new();
    mChatSpeech? _currentSpeech;

    public static string AddressOf(string? story) => Stories + story;

    /// <summary>
    /// Setting it is what moves the story on; null ends it.
    /// </summary>
    public mChatSpeech? currentSpeech
    {
        get => _currentSpeech;
        set
        {
            _currentSpeech = value;
            if (value is null)
            {
                manager.Close();                            // it led nowhere
                return;
            }
            manager.UI.title.text = value.title?.GetValue() ?? "";
            // Before ReadContent, since the routine collects timelines only from characters that
            // are active, and this decides who is.
            manager.tool.SetupScene(templates, value);
            manager.UI.ReadContent();
        }
    }

    /// <summary>
    /// Looks for the line's own index, not its place in the list. Without a match the result is
    /// null, and assigning that closes the story.
    /// </summary>
    public mChatSpeech? Line(int index) => json.speech?.Find(speech => speech.index == index);

    public void Init()
    {
        var (wanted, file) = (json, Assets.Load<TextFile>(AddressOf(json.storyName)));
        file.Completed += _ =>
        {
            // Another Play has put a new json in place meanwhile, so this file belongs to a story
            // that nobody waits for.
            if (!this.IsAlive() || wanted != json) return;
            try { json = file.asset is { } found ? mChatJson.Parse(Json.ReadObject(found.text)) : new(); }
            catch (Exception e) when (e is ParseException or System.Text.Json.JsonException)
            {
                Log.Warn($"The story \"{wanted.storyName}\" cannot be read: {e.Message}");
            }
            // A missing file has given an empty story, and an unreadable one has left json as Play
            // made it, with only a name.
            if (json.speech is null)
            {
                manager.Close();                            // the adventure waits for its end
                return;
            }
            InitAddress();
        };
    }

    public void InitAddress()
    {
        manager.tool.Clear();
        templates = [];
        var cast = json.address ?? [];
        // Each call is told how many others come: of three characters each gets 2, and the third
        // arrival calls Begin. The array is a copy because an arrival may add to json.address,
        // which is this same list.
        foreach (var who in cast.ToArray()) manager.tool.AddAddress(json, templates, who.addressName, cast.Count - 1, Begin);
        // With no characters there is no arrival that could begin the story.
        if (cast.Count == 0) Begin();
    }

    void Begin()
    {
        manager.UI.Init(manager);
        manager.tool.cam.SetActive(true);
        // Has to follow UI.Init, as the reading that starts here uses the manager given there.
        currentSpeech = Line(0);
    }
}

/// <summary>Who speaks, what they say, and what one may answer.</summary>
public sealed class ChatLoadUI : Behaviour
{
    const float AutoRest = 0.5f;

    public SceneObject canvas = null!, panel = null!, titleRect = null!, contentRect = null!;
    public Text title = null!, content = null!;
    public Button nextButton = null!, skipButton = null!, AutoButton = null!;
    public ChatLoadMultiNextPanel loadMultiNextPanel = null!;
    ChatLoadManager manager = null!;
    Routine? reading;

    /// <summary>
    /// The manager has to exist by now, or this UI is not registered with it.
    /// </summary>
    protected override void Created() { if (ChatLoadManager.HasInstance) ChatLoadManager.Instance.UI = this; }

    public void Init(ChatLoadManager manager)
    {
        this.manager = loadMultiNextPanel.manager = manager;
        canvas.SetActive(true);
        panel.SetActive(true);
        nextButton.Only(ClickToNext);
        skipButton.Only(manager.Close);
        AutoButton.Only(() =>
        {
            manager.SetAuto();
            ShowAuto();
            // The routine of a complete line may have ended before auto was switched on, so
            // nothing else would go on.
            if (manager.next) ClickToNext();
        });
        ShowAuto();
    }

    void ShowAuto() => AutoButton.owner.Wear(manager.auto ? "auto-on" : "auto-off");

    public void ReadContent()
    {
        // Two routines at once would write into the same text and the same flag.
        StopReading();
        reading = StartRoutine(Read());
    }

    public void StopReading()
    {
        reading?.Stop();
        reading = null;
    }

    public void Leave()
    {
        StopReading();
        loadMultiNextPanel.panel.SetActive(false);
        panel.SetActive(false);
        canvas.SetActive(false);
    }

    public void DisplayContent(bool b)
    {
        // Reads the title's text, so that must be set before the call. A line without a speaker
        // shows its words alone.
        titleRect.SetActive(b && title.text != "");
        contentRect.SetActive(b);
    }

    IEnumerator Read()
    {
        // Still true from the line before, which would make this one count as complete at once.
        manager.next = false;
        var speech = manager.data.currentSpeech!;
        var (who, words) = (speech.title?.GetValue() ?? "", speech.content?.GetValue() ?? "");
        title.text = who;
        DisplayContent(who != "" || words != "");
        if (contentRect.active) yield return PageReading.Type(content, words, manager.speakSpeed, () => manager.next);
        yield return PageReading.PlayOut(manager.tool.AddTimeLineList(manager.data.templates), manager.skipSpeed, () => manager.next);
        manager.next = true;
        // Asked only now, so a switch made while the line was being read still counts; skip is
        // asked even later, after the rest.
        if (!manager.auto) yield break;
        yield return Wait.Seconds(AutoRest);
        // Must remain the last step: the next line stops this very routine when it starts its own.
        if (!manager.skip) ClickToNext();
    }

    /// <summary>The first press completes the line, the next one goes on.</summary>
    public void ClickToNext()
    {
        if (!manager.next)
        {
            manager.next = true;
            return;
        }
        if (loadMultiNextPanel.panel.active) return;        // it waits for an answer
        // No way on ends the story, and a single way without a title is taken directly. Several
        // ways, or one with a title, are offered as answers.
        switch (manager.data.currentSpeech?.nextIndex)
        {
            case null or []: manager.Close(); break;
            case [var only] when string.IsNullOrEmpty(only.title?.GetValue()):
                manager.data.currentSpeech = manager.data.Line(only.index);
                break;
            default: loadMultiNextPanel.Init(); break;
        }
    }
}

public sealed class ChatLoadMultiNextPanel : Behaviour
{
    public SceneObject panel = null!, content = null!;
    public Template template = null!;
    public ChatLoadManager manager { get; set; } = null!;

    public void Init()
    {
        panel.SetActive(true);
        SetData(manager.data.currentSpeech!);
    }

    public void SetData(mChatSpeech speech)
    {
        // Over a copy, since destroying a child changes the list of children.
        foreach (var old in content.children.ToArray()) old.DestroyNow();
        foreach (var way in speech.nextIndex ?? []) SpawnTemplate(way);
    }

    public void SpawnTemplate(mChatNextIndex nextIndex)
    {
        var answer = template.Make<ChatLoadMultiNextButton>(content);
        answer.index = nextIndex.index;
        answer.content.text = nextIndex.title?.GetValue() ?? "";
        answer.nextBtn.Only(() =>
        {
            // Hidden before the next line starts, because ClickToNext does nothing on a complete
            // line while the panel is active.
            panel.SetActive(false);
            manager.data.currentSpeech = manager.data.Line(answer.index);
        });
    }
}

public sealed class ChatLoadMultiNextButton : Behaviour
{
    /// <summary>
    /// The index of the line that this answer leads to, not its place among the answers.
    /// </summary>
    public int index;
    public Text content = null!;
    public Button nextBtn = null!;
}
