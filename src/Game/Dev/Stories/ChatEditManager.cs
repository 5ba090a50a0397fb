using System.Numerics;

namespace Streetlore;

/// <summary>The writers' desk: opens a story, shows it line by line on its stage, and keeps what they change.</summary>
public sealed class ChatEditManager : SingletonBehaviour<ChatEditManager>
{
    public ChatEditUI UI { get; set; } = null!;
    public ChatEditData data = null!;
    public ChatTool tool = null!;

    protected override void FirstFrame()
    {
        data.Init();
        UI.Init();
    }
}

/// <summary>The story as it stands, and the line that is being written.</summary>
public sealed class ChatEditData : Behaviour
{
    const string Folder = "_Templates/Items/ChatJson";

    public ChatEditManager manager = null!;
    /// <summary>The story that opens with the desk.</summary>
    public string storyName = "";

    public TextFile? jsonTxt { get; private set; }
    public List<SceneObject> templates { get; private set; } = [];
    public mChatJson json { get; private set; } = new();
    /// <summary>The largest id that any line has had.</summary>
    public int indexCounter { get; private set; }
    mChatSpeech _currentSpeech = new();

    string StoryFile => FileOf(json.storyName);
    static string FileOf(string? name) => Path.Combine(Device.Current.dataFolder, Folder, name + ".txt");

    public mChatSpeech currentSpeech
    {
        get => _currentSpeech;
        set
        {
            _currentSpeech = value;
            value.title ??= new();
            value.content ??= new();
            manager.UI.ShowLine(value);
            manager.tool.SetupScene(templates, value);
            manager.tool.AddTimeLineList(templates);
        }
    }

    // ---- opening

    public void Init()
    {
        json = new() { storyName = storyName };
        var load = Assets.Load<TextFile>(ChatLoadData.AddressOf(storyName));
        load.Completed += _ =>
        {
            if (!this.IsAlive()) return;
            jsonTxt = load.asset;
            json = Open();
            json.speech ??= [];
            json.address ??= [];
            InitIndexCounter();
            InitAddress();
        };
    }

    /// <summary>
    /// What was saved here goes before what came with the game. Beside a file that cannot be read, another one is begun:
    /// it may still be mended.
    /// </summary>
    mChatJson Open()
    {
        var name = storyName;
        for (; File.Exists(FileOf(name)); name += "_new")
            if (Read(name, () => File.ReadAllText(FileOf(name))) is { } saved) return saved;
        var shipped = jsonTxt is { } file ? Read(name, () => file.text) : new();
        if (shipped is null) return new() { storyName = name + "_new" };
        shipped.storyName = name;
        return shipped;
    }

    static mChatJson? Read(string name, Func<string> text)
    {
        try { return mChatJson.Parse(Json.ReadObject(text())); }
        catch (Exception e) when (e is ParseException or System.Text.Json.JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The story \"{name}\" cannot be read: {e.Message}");
            return null;
        }
    }

    public void InitIndexCounter() => indexCounter = json.speech!.Select(speech => speech.index).Append(indexCounter).Max();

    public void InitAddress()
    {
        templates = [];
        foreach (var who in json.address!.ToArray())
            manager.tool.AddAddress(json, templates, who.addressName, json.address!.Count - 1, () => ResetCurrentSpeech(0));
        if (json.address.Count == 0) ResetCurrentSpeech(0);
    }

    mChatSpeech? Line(int index) => json.speech!.Find(speech => speech.index == index);

    /// <summary>A new line begins with the speaker and the people of the one before; saving adds it to the story.</summary>
    public void ResetCurrentSpeech(int nextIndex) => currentSpeech = Line(nextIndex) ?? new()
    {
        index = nextIndex,
        address = _currentSpeech.address ?? [],
        nextIndex = [],
        title = new() { zh = manager.UI.zhTitleField.text, en = manager.UI.enTitleField.text },
        content = new() { zh = "", en = "" },
    };

    // ---- keeping

    public void Save()
    {
        var (speech, tool) = (currentSpeech, manager.tool);
        speech.address = [.. tool.content.children.Where(who => who.active).Select(AddressOf)];
        (speech.camPos, speech.camRota) = (Rounded(tool.cam.worldPosition), Rounded(tool.cam.angles));
        SetSpeech(speech);
        WriteTextToFile(Json.Write(RecordWriting.ToJson(json, withNulls: true)));
    }

    static mChatAddress AddressOf(SceneObject who) => new()
    {
        addressName = who.name.Split("(Clone)")[0],
        currentAnimation = who.Get<ChatAddressTemplate>()!.currentAnimation,
    };

    static mVector3 Rounded(Vector3 value)
    {
        static float Cut(float number) => (float)Math.Round((double)number, 2);
        return ChatTool.SetmVector3(Cut(value.X), Cut(value.Y), Cut(value.Z));
    }

    /// <summary>In the place of the line with its id, or at the end.</summary>
    public void SetSpeech(mChatSpeech speech)
    {
        if (Line(speech.index) is not { } known) json.speech!.Add(speech);
        else
        {
            known.nextIndex = speech.nextIndex;
            known.address = speech.address;
            known.title = speech.title;
            known.content = speech.content;
            known.camPos = speech.camPos;
            known.camRota = speech.camRota;
        }
    }

    public void WriteTextToFile(string content)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(StoryFile)!);
            LocalFile.Write(StoryFile, stream => stream.Write(System.Text.Encoding.UTF8.GetBytes(content)));
            Log.Note("Save " + content);
            manager.UI.Tell("ChatEditUI__saved".Tr());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warn($"The story could not be saved: {e.Message}");
            manager.UI.Tell("ChatEditUI__not_saved".Tr());
        }
    }

    // ---- from line to line

    /// <param name="nextIndex">-1 follows the first way on, and makes one where there is none.</param>
    public void MultiNext(int nextIndex)
    {
        if (nextIndex == -1) nextIndex = (currentSpeech.nextIndex?.FirstOrDefault() ?? CreateMultiNext()).index;
        Save();
        ResetCurrentSpeech(nextIndex);
        Log.Note("MultiNext-currentSpeech " + Json.Write(currentSpeech));
    }

    public mChatNextIndex CreateMultiNext()
    {
        var way = new mChatNextIndex { index = ++indexCounter, title = new() { zh = "", en = "" } };
        (currentSpeech.nextIndex ??= []).Add(way);
        return way;
    }

    public void RemoveMultiNext(mChatNextIndex nextIndex) => currentSpeech.nextIndex?.Remove(nextIndex);

    public void SearchSpeechByIndex(int index)
    {
        Save();
        if (Line(index) is { } found) currentSpeech = found;
    }

    /// <summary>The lines that lead here.</summary>
    public List<int> BackIndex()
        => [.. json.speech!.Where(LeadsHere).Select(speech => speech.index)];

    bool LeadsHere(mChatSpeech speech) => speech.nextIndex?.Exists(way => way.index == currentSpeech.index) == true;
}
