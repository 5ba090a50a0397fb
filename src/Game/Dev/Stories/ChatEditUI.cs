/*
 * Joins the fields and buttons of the writers' desk to ChatEditData, which holds the story, and to
 * ChatTool, which holds the stage and the camera. What is typed goes straight into the current
 * line or its ways, and reaches the disk only through ChatEditData.Save, which also runs when a
 * button here moves to another line. In return, the setter of currentSpeech calls ShowLine. The
 * panels derive from ChatEditPanel: each Init opens the panel, empties it and makes rows from the
 * story as it stands, and the handlers of those rows change the story or the stage.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The line in both languages, and the ways to the others.</summary>
public sealed class ChatEditUI : Behaviour
{
    public Text indexText = null!, messageText = null!;
    public InputField zhTitleField = null!, zhContentField = null!, enTitleField = null!,
        enContentField = null!, searchField = null!, addAddressField = null!;
    public Button backBtn = null!, nextBtn = null!, multiNextBtn = null!, goBtn = null!,
        saveBtn = null!, logBtn = null!, selectAddressBtn = null!, addAddressBtn = null!;
    public ChatEditAddressPanel addressPanel = null!;
    public ChatEditMultiNextPanel multiNextPanel = null!;
    public ChatEditMultiBackPanel multiBackPanel = null!;
    public ChatEditAddressAnimationPanel addressAnimationPanel = null!;

    static ChatEditManager manager => ChatEditManager.Instance;
    static ChatEditData Data => manager.data;

    /// <summary>
    /// The manager calls UI.Init in its first frame, so this must have run by then.
    /// </summary>
    protected override void Created() => manager.UI = this;

    public void Init()
    {
        backBtn.Only(BackBtn);
        nextBtn.Only(() => Data.MultiNext(-1));
        multiNextBtn.Only(multiNextPanel.Init);
        // Text that is no whole number does nothing; a number without a line still saves, as
        // SearchSpeechByIndex saves before it looks.
        goBtn.Only(() => { if (int.TryParse(searchField.text, out var index)) Data.SearchSpeechByIndex(index); });
        saveBtn.Only(Data.Save);
        logBtn.Only(() => Log.Note(Json.Write(Data.json)));
        selectAddressBtn.Only(addressPanel.Init);
        addAddressBtn.Only(() => manager.tool.AddAddress(Data.json, Data.templates, addAddressField.text, 0, null));
        // Each handler looks up currentSpeech when it runs, so one registration serves all lines.
        // The setter stores the new line and fills in its title and content before ShowLine
        // touches the fields, so a change reported then lands in the right line.
        zhTitleField.onValueChanged.Add(() => Data.currentSpeech.title!.zh = zhTitleField.text);
        enTitleField.onValueChanged.Add(() => Data.currentSpeech.title!.en = enTitleField.text);
        zhContentField.onValueChanged.Add(() => Data.currentSpeech.content!.zh = zhContentField.text);
        enContentField.onValueChanged.Add(() => Data.currentSpeech.content!.en = enContentField.text);
    }

    public void ShowLine(mChatSpeech speech)
    {
        indexText.text = $"{speech.index}";
        (zhTitleField.text, enTitleField.text) = (speech.title?.zh ?? "", speech.title?.en ?? "");
        (zhContentField.text, enContentField.text) = (speech.content?.zh ?? "", speech.content?.en ?? "");
    }

    public void Tell(string text) => messageText.text = text;

    public void BackBtn()
    {
        switch (Data.BackIndex())
        {
            case []: Log.Note("no back"); break;
            case [var only]: Data.SearchSpeechByIndex(only); break;
            default: multiBackPanel.Init(); break;
        }
    }

    // ---- where the camera stands: it looks on in the same direction

    public void Ahead(float step) => Move(new(0, 0, step));
    public void Aside(float step) => Move(new(step, 0, 0));
    public void Up(float step) => Move(new(0, step, 0));
    /// <summary>
    /// The step is in the camera's own axes and is rotated into the world: for a camera that looks
    /// along world X, Ahead(2) adds (2, 0, 0). With a tilted camera, Ahead changes the height too.
    /// </summary>
    static void Move(Vector3 step) => manager.tool.cam.worldPosition += Vector3.Transform(step, manager.tool.cam.worldRotation);
    public void Turn(float degrees) => manager.tool.cam.angles += new Vector3(0, degrees, 0);
    public void Tilt(float degrees) => manager.tool.cam.angles += new Vector3(degrees, 0, 0);
}

/// <summary>A list over the desk: its rows are made anew each time it opens.</summary>
public abstract class ChatEditPanel : Behaviour
{
    /// <summary>
    /// The content may hold nothing but rows, since Clear destroys all its children.
    /// </summary>
    public SceneObject panel = null!, content = null!;
    public Template template = null!;

    protected static ChatEditManager manager => ChatEditManager.Instance;
    public void Close() => panel.SetActive(false);

    protected void Open()
    {
        panel.SetActive(true);
        Clear();
    }

    /// <summary>
    /// The copy keeps the walk steady while rows leave the list.
    /// </summary>
    protected void Clear() { foreach (var row in content.children.ToArray()) row.DestroyNow(); }
}

// ---- who is there

public sealed class ChatEditAddressPanel : ChatEditPanel
{
    public Button confirmBtn = null!;

    public void Init()
    {
        Open();
        foreach (var who in manager.data.json.address!)
        {
            var row = template.Make<ChatEditAddressButton>(content);
            var hasTriggers = who.animation is { Count: > 0 };
            row.data = who;
            row.addressNameText.text = who.addressName ?? "";
            row.addressToggle.value = manager.data.currentSpeech.address?.Exists(entry => entry.addressName == who.addressName) == true;
            row.aniBtn.owner.SetActive(hasTriggers);
            // The person's chosen animation goes first, then the first trigger, then nothing: with
            // none chosen and the triggers wave and sit, the row shows wave.
            row.aniText.text = who.currentAnimation.NotEmpty() ? who.currentAnimation : hasTriggers ? who.animation![0] ?? "" : "";
            row.aniBtn.Only(() => manager.UI.addressAnimationPanel.Init(row));
        }
        confirmBtn.Only(Confirm);
    }

    /// <summary>
    /// Carries the rows over to the figures on the stage, matched by name; a row without a figure
    /// is skipped. The line itself learns who is there at the next Save, which reads the active
    /// figures.
    /// </summary>
    void Confirm()
    {
        foreach (var row in content.children.Select(child => child.Get<ChatEditAddressButton>()!))
        {
            if (manager.tool.content.children.FirstOrDefault(child => child.name == row.addressNameText.text) is not { } who) continue;
            who.SetActive(row.addressToggle.value);
            if (!row.addressToggle.value) continue;
            var own = who.Get<ChatAddressTemplate>()!;
            own.currentAnimation = row.aniText.text;
            own.Perform(own.currentAnimation);
            // Each ticked person with this flag calls LookFrom in the order of the rows, so the
            // last one's call comes last.
            if (!own.setCamBool) continue;
            var place = ChatTool.SetmVector3(own.camPosX, own.camPosY, own.camPosZ);
            manager.tool.LookFrom(place, ChatTool.SetmVector3(own.camRotaX, own.camRotaY, own.camRotaZ));
        }
        Close();
    }
}

public sealed class ChatEditAddressButton : Behaviour
{
    public Toggle addressToggle = null!;
    public Button aniBtn = null!;
    public Text addressNameText = null!, aniText = null!;
    public mChatAddress data { get; set; } = null!;
}

public sealed class ChatEditAddressAnimationPanel : ChatEditPanel
{
    /// <summary>
    /// Needs a list of triggers: the button that leads here is shown only where there is at least
    /// one.
    /// </summary>
    public void Init(ChatEditAddressButton scr)
    {
        Open();
        foreach (var trigger in scr.data.animation!)
        {
            var row = template.Make<ChatEditAddressAnimationButton>(content);
            row.text.text = trigger ?? "";
            row.button.Only(() =>
            {
                // The data is the person in the story itself, not a copy, so the story changes at
                // once, while the figure follows only when Confirm reads aniText.
                scr.data.currentAnimation = scr.aniText.text = row.text.text;
                Close();
            });
        }
    }
}

public sealed class ChatEditAddressAnimationButton : Behaviour
{
    public Text text = null!;
    public Button button = null!;
}

// ---- where it goes on, and where it came from

public sealed class ChatEditMultiNextPanel : ChatEditPanel
{
    public Button createBtn = null!;

    public void Init()
    {
        Open();
        createBtn.Only(CreateOnClick);
        SetData(manager.data.currentSpeech);
    }

    /// <summary>
    /// Clears by itself, so it can also be called without Init; a line whose nextIndex is null
    /// gives no rows.
    /// </summary>
    public void SetData(mChatSpeech speech)
    {
        Clear();
        foreach (var way in speech.nextIndex ?? []) SpawnTemplate(way);
    }

    public void SpawnTemplate(mChatNextIndex nextIndex)
    {
        var row = template.Make<ChatEditMultiNextButton>(content);
        nextIndex.title ??= new();
        row.index = nextIndex.index;
        row.zhContentField.text = nextIndex.title.zh ?? "";
        row.enContentField.text = nextIndex.title.en ?? "";
        row.nextindexField.text = $"{nextIndex.index}";
        // These handlers are added after the texts are set, so filling the row writes nothing back
        // to the way.
        row.zhContentField.onValueChanged.Add(() => nextIndex.title.zh = row.zhContentField.text);
        row.enContentField.onValueChanged.Add(() => nextIndex.title.en = row.enContentField.text);
        // The way follows each change of the field: typing 12 leads first to 1 and then to 12, and
        // an emptied field leads to 0.
        row.nextindexField.onValueChanged.Add(() => row.index = nextIndex.index = row.target);
        row.deleteBtn.Only(() =>
        {
            manager.data.RemoveMultiNext(nextIndex);
            row.owner.Destroy();
        });
        row.nextBtn.Only(() =>
        {
            // Takes the number now in the field. The rows belong to the line being left, so the
            // panel closes afterwards.
            manager.data.MultiNext(row.target);
            Close();
        });
    }

    /// <summary>
    /// CreateMultiNext has already put the way into the current line, so only its row is added and
    /// the others stay.
    /// </summary>
    public void CreateOnClick() => SpawnTemplate(manager.data.CreateMultiNext());
}

public sealed class ChatEditMultiNextButton : Behaviour
{
    public InputField zhContentField = null!, enContentField = null!, nextindexField = null!;
    public Button nextBtn = null!, deleteBtn = null!;
    public int index { get; set; }
    /// <summary>What is no number leads to the start.</summary>
    public int target => int.TryParse(nextindexField.text, out var number) ? number : 0;
}

public sealed class ChatEditMultiBackPanel : ChatEditPanel
{
    public Button CloseBtn = null!;

    public void Init()
    {
        Open();
        CloseBtn.Only(Close);
        SetData();
    }

    /// <summary>
    /// Does not clear, so it relies on Open having emptied the list; calling it twice would double
    /// the rows.
    /// </summary>
    public void SetData() { foreach (var index in manager.data.BackIndex()) SpawnTemplate(index); }

    public void SpawnTemplate(int index)
    {
        var row = template.Make<ChatEditMultiBackButton>(content);
        row.indexText.text = $"{index}";
        row.confirmBtn.Only(() =>
        {
            manager.data.SearchSpeechByIndex(index);
            Close();
        });
    }
}

public sealed class ChatEditMultiBackButton : Behaviour
{
    public Button confirmBtn = null!;
    public Text indexText = null!;
}
