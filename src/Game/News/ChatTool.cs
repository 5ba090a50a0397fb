using System.Numerics;

namespace Streetlore;

/// <summary>Somebody or something that appears in stories: where they stand, what they can do, and how they are seen best.</summary>
public sealed class ChatAddressTemplate : Behaviour
{
    public string currentAnimation = "";
    public List<string> animation = [];
    public float posX, posY, posZ, rotaX, rotaY, rotaZ, scaleX = 1, scaleY = 1, scaleZ = 1;
    /// <summary>The editor looks from there at whoever is chosen.</summary>
    public bool setCamBool;
    public float camPosX, camPosY, camPosZ, camRotaX, camRotaY, camRotaZ;
    public bool isTimeLineBool;
    public Animator? animator;
    public Timeline? timeline;

    public bool playsTimeline => isTimeLineBool && timeline is not null;
    public void Perform(string trigger) { if (trigger != "") animator?.SetTrigger(trigger); }
}

/// <summary>
/// The stage of a story: brings its characters in and shows who takes part in a line. The player and the editor share it.
/// </summary>
public sealed class ChatTool : Behaviour
{
    public static ChatTool instance { get; private set; } = null!;

    /// <summary>What always stands there, and who came for this story.</summary>
    public SceneObject defaultcontent = null!, content = null!;
    public SceneObject cam = null!;
    int _loadingCount, _story;

    protected override void Created() => instance = this;

    /// <summary>Sends everyone away, also those who are still on their way.</summary>
    public void Clear()
    {
        _story++;
        _loadingCount = 0;
        foreach (var who in content.children.ToArray()) who.DestroyNow();
    }

    /// <param name="loadingCount">How many others come along; the last to arrive completes them.</param>
    public void AddAddress(mChatJson json, List<SceneObject> templates, string? str, int loadingCount, Action? OnComplete)
    {
        var story = _story;
        Scenes.Instantiate(str ?? "").Completed += load =>
        {
            if (!this.IsAlive() || story != _story)
            {
                load.made?.Destroy();
                return;
            }
            if (load.made is { } go) Welcome(json, templates, go);
            if (loadingCount == _loadingCount)
            {
                _loadingCount = 0;
                OnComplete?.Invoke();
            }
            else if (loadingCount != 0) _loadingCount++;        // whoever could not come is not waited for
        };
    }

    void Welcome(mChatJson json, List<SceneObject> templates, SceneObject go)
    {
        if (go.Get<ChatAddressTemplate>() is null)
        {
            Log.Warn($"{go.name} has no place in stories.");
            go.Destroy();
            return;
        }
        SetTemplates(go);
        if (templates.Exists(other => other.name == go.name))
        {
            go.Destroy();
            return;
        }
        templates.Add(go);
        if (json.address?.Exists(entry => NameOf(entry.addressName) == go.name) != true) TemplatesToJson(json, go);
    }

    static string NameOf(string? address) => address?.Split("(Clone)")[0] ?? "";

    public void SetTemplates(SceneObject go)
    {
        var own = go.Get<ChatAddressTemplate>()!;
        go.SetParent(content);
        go.name = NameOf(go.name);
        go.position = new(own.posX, own.posY, own.posZ);        // on the stage, wherever that stands: on the map it lies below the town
        go.angles = new(own.rotaX, own.rotaY, own.rotaZ);
        go.scale = new(own.scaleX, own.scaleY, own.scaleZ);
        go.SetActive(false);
    }

    public void TemplatesToJson(mChatJson json, SceneObject go)
    {
        var own = go.Get<ChatAddressTemplate>()!;
        (json.address ??= []).Add(new()
        {
            addressName = NameOf(go.name), animation = [.. own.animation],
            pos = SetmVector3(own.posX, own.posY, own.posZ),
            rota = SetmVector3(own.rotaX, own.rotaY, own.rotaZ),
            scale = SetmVector3(own.scaleX, own.scaleY, own.scaleZ),
        });
    }

    public static mVector3 SetmVector3(float x, float y, float z) => new() { x = x, y = y, z = z };

    public void LookFrom(mVector3 place, mVector3? turn)
    {
        cam.position = new(place.x, place.y, place.z);
        if (turn is not null) cam.angles = new(turn.x, turn.y, turn.z);
    }

    public void SetupScene(List<SceneObject> templates, mChatSpeech speech)
    {
        if (speech.camPos is { } place && templates.Count > 0) LookFrom(place, speech.camRota);
        foreach (var who in templates)
        {
            var (own, part) = (who.Get<ChatAddressTemplate>()!, speech.address?.Find(entry => entry.addressName == who.name));
            own.currentAnimation = part?.currentAnimation ?? "";
            who.SetActive(part is not null);
            if (part is null) continue;
            own.Perform(own.currentAnimation);
            if (own.playsTimeline) ChangeActor(own.timeline!);
        }
    }

    public void ChangeActor(Timeline pd) => PageReading.Cast(pd, FindObject);

    /// <summary>What plays beside this line, at its usual speed.</summary>
    public List<Timeline> AddTimeLineList(List<SceneObject> templates)
    {
        var shown = templates.Where(who => who.active).Select(who => who.Get<ChatAddressTemplate>()!);
        List<Timeline> playing = [.. shown.Where(own => own.playsTimeline && own.timeline!.tracks.Count > 0).Select(own => own.timeline!)];
        foreach (var timeline in playing) timeline.speed = 1;
        return playing;
    }

    public SceneObject? FindObject(string name)
        => content.children.FirstOrDefault(child => child.name == name) ?? defaultcontent.children.FirstOrDefault(child => child.name == name);
}

/// <summary>What the timelines of characters call out: "name,trigger".</summary>
public sealed class ChatSignalReveiver : Behaviour
{
    public void SetAnimation(string json)
    {
        if (json.Split(',') is [var name, var trigger, ..])
            ChatTool.instance.FindObject(name)?.Get<ChatAddressTemplate>()?.Perform(trigger);
    }
}
