/*
 * Runs one scripted broadcast at a time, from loading its cast to turning its pages. Play clears
 * the studio, makes the pictures and loads the guests; when the last load has ended, LoadTimeLine
 * brings the timelines, ChangeActor gives their tracks to the guests, and ClickToNext opens the
 * first page. ReadContent then types the page, waits for its timelines and moves count on. The
 * flag skip links the two: false while a page runs, true once it is complete or a click asks for
 * haste. OnAirNewsUI is the screen, and hiding it ends the show through EnableObj(false).
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>The studio of the broadcasts. Who takes part comes by address, plays in timelines, and is filmed for the screen.</summary>
public sealed class NewsTimeLineManager : SingletonBehaviour<NewsTimeLineManager>
{
    const float AutoRest = 0.5f, PixelsPerMetre = 100;
    const int ScreenWidth = 750, ScreenHeight = 860;

    /// <summary>What always stands in the studio; the screen adds its own.</summary>
    public List<SceneObject> defaultObj = [];
    public Camera cam = null!;
    /// <summary>
    /// Timelines that are hurried run at skipSpeed, so 10 seconds left take 0.1; speakSpeed is
    /// seconds a letter, so 100 letters take about one second.
    /// </summary>
    public float skipSpeed = 100, speakSpeed = 0.01f;

    SceneObject? timeLineContent, timeLine;
    Text title = null!, content = null!;
    Button nextButton = null!;
    mNewsMessage? newsMessage;
    mNewsMessageData newsMessageData = null!;
    List<SceneObject> news = [];
    List<CustomRawImage> urlImg = [];
    LivePicture? _film;
    Routine? _reading;
    /// <summary>
    /// _show goes up whenever a show is cleared away. A load remembers the number it began with,
    /// and destroys what it made if the number has changed since.
    /// </summary>
    int loadingCount, _show;

    /// <summary>The page that comes next.</summary>
    public int count { get; private set; }
    /// <summary>The page is complete, or somebody wants it to be.</summary>
    public bool skip { get; private set; }
    public bool auto { get; private set; }
    public bool loop { get; private set; }

    public void Play(string name)
    {
        EnableObj(false);
        newsMessage = DataCollection.GetNewsMessageBlueprint(name);
        // A script must have at least one page: ClickToNext reads index[count] from 0, and its
        // clamp needs an upper bound that is not negative.
        if (newsMessage?.NewsData is not { index.Count: > 0 } script)
        {
            Log.Warn($"There is no broadcast \"{name}\".");
            return;
        }
        GetOnAirNewsUI();
        newsMessageData = script;
        count = 0;
        loadingCount = 0;
        // Without this the first ClickToNext would only ask for haste and open no page.
        skip = true;
        loop = script.loop;
        auto = script.auto;
        OnAirNewsUI.Instance.ShowAuto();
        foreach (var url in newsMessage.Images)
        {
            var picture = new SceneObject("picture", OnAirNewsUI.Instance.pictures).Add<CustomRawImage>();
            picture.SetImageUrl(url);
            urlImg.Add(picture);
        }
        // Failed loads count in ended as well, so with three addresses and one failure the
        // timeline still follows the third answer. Loads of an earlier show return before they are
        // counted.
        var (show, ended) = (_show, 0);
        foreach (var wanted in script.newsAddressObject)
            Scenes.Instantiate(wanted.newsAddressName ?? "").Completed += load =>
            {
                if (!this.IsAlive() || show != _show)
                {
                    load.made?.Destroy();
                    return;
                }
                if (load.made is { } go) Welcome(go, wanted);
                if (++ended == script.newsAddressObject.Count) LoadTimeLine();      // the others begin without whoever could not come
            };
        if (script.newsAddressObject.Count == 0) LoadTimeLine();
    }

    public void GetOnAirNewsUI()
    {
        var screen = OnAirNewsUI.Instance;
        screen.Show(0);
        (title, content, nextButton) = (screen.title, screen.contentText, screen.nextButton);
        nextButton.Only(ClickToNext);
        defaultObj = [.. defaultObj.Where(thing => thing.IsAlive()).Union(screen.defaultObj)];
        _film?.Dispose();
        cam.target = _film = new(ScreenWidth, ScreenHeight);
        screen.film.picture = _film.picture;
    }

    void Welcome(SceneObject go, mNewsMessageAddressObject wanted)
    {
        loadingCount++;
        var stage = FindObject("NewsObjContent")!;
        go.name = wanted.name ?? go.name;
        go.SetParent(stage);
        go.position = wanted.pos;                           // the studio may be turned with what it belongs to
        go.angles = wanted.rota;
        // A scale of (0, 0, 0) counts as not given and becomes (1, 1, 1).
        go.scale = wanted.scale == Vector3.Zero ? Vector3.One : wanted.scale;
        // Boards and pictures pair up by position, and the shorter list decides: three boards and
        // two pictures hang two.
        if (go.Get<NewsImgObj>() is { } boards)
            foreach (var (board, picture) in boards.sprite.Zip(urlImg)) StartRoutine(Hang(picture, board));
        // A group hands over its members under their own names. A single guest loses what follows
        // a bracket, "Anna(Clone)" becoming "Anna", because FindObject compares whole names.
        if (go.Get<SceneObjects>() is { } offered) news.AddRange(offered.goList);
        else
        {
            go.name = go.name.Split('(')[0];
            news.Add(go);
        }
    }

    /// <summary>A picture may arrive after its board.</summary>
    static IEnumerator Hang(CustomRawImage source, Sprite board)
    {
        while (source.IsAlive() && source.texture is null) yield return null;
        if (!source.IsAlive() || !board.IsAlive()) yield break;
        board.picture = source.texture;
        // a model fits its board
        if (source.texture is { isPhoto: true } photo) board.size = new Vector2(photo.width, photo.height) / PixelsPerMetre;
    }

    /// <summary>
    /// Runs only after the guests, since tracks are cast from them by name. If the timeline cannot
    /// be loaded, the pages are still read, without scenes.
    /// </summary>
    void LoadTimeLine()
    {
        var show = _show;
        Scenes.Instantiate(newsMessageData.timeLineName ?? "", FindObject("NewsObj")).Completed += load =>
        {
            if (this.IsAlive() && show == _show) OnLoadComplete(load);
            else load.made?.Destroy();
        };
    }

    public void OnLoadComplete(Loading load)
    {
        EnableObj(true);
        timeLineContent = load.made;
        timeLine = timeLineContent?.Get<SceneObjects>()?.goList.Find(thing => thing.name == "TimeLine");
        ChangeActor();
    }

    public void ChangeActor()
    {
        foreach (var scene in timeLine?.children ?? []) if (scene.Get<Timeline>() is { } director) PageReading.Cast(director, FindObject);
        ClickToNext();
    }

    /// <summary>On the air, or off again: then everyone who came for the show goes.</summary>
    public void EnableObj(bool b)
    {
        FindObject("NewsObj")?.SetActive(b);
        FindObject("content")?.SetActive(b);
        if (b) return;
        _show++;
        _reading?.Stop();
        foreach (var picture in urlImg) if (picture.IsAlive()) picture.owner.Destroy();
        // A copy of the children, because destroying them may change the list being walked.
        foreach (var guest in FindObject("NewsObjContent")?.children.ToArray() ?? []) guest.Destroy();
        if (timeLineContent.IsAlive()) timeLineContent.Destroy();
        urlImg = [];
        news = [];
        timeLineContent = null;
        timeLine = null;
    }

    public void SetAuto() => auto = !auto;

    public void ClickToNext()
    {
        if (!skip)
        {
            skip = true;
            return;
        }
        if (count >= newsMessageData.index.Count)
        {
            if (!loop)
            {
                EnableObj(false);
                OnAirNewsUI.Instance.Hide(0.3f);
                return;
            }
            // With five pages, an endLoopIndex of 2 goes back to the third page, 9 to the last and
            // -1 to the first.
            count = Math.Clamp(newsMessageData.endLoopIndex, 0, newsMessageData.index.Count - 1);
        }
        var page = newsMessageData.index[count];
        if (page.disableAllTimeLine) foreach (var scene in timeLine?.children ?? []) scene.SetActive(false);
        foreach (var gesture in page.animation) Perform(gesture.name, gesture.trigger);
        var playing = new List<Timeline>();
        foreach (var entry in page.timeLine)
        {
            if (timeLine?.children.FirstOrDefault(child => child.name == entry.name) is not { } scene) continue;
            scene.SetActive(entry.enable);
            if (!entry.enable || scene.Get<Timeline>() is not { } director) continue;
            // A hurried page may have left this timeline at skipSpeed.
            director.speed = 1;
            playing.Add(director);
        }
        // A click during the rest between pages would otherwise leave the old routine to turn a
        // second page. ReadContent may also stop itself here, so its call to ClickToNext has to
        // remain its last step.
        _reading?.Stop();
        _reading = StartRoutine(ReadContent(page.content?.ContentTr() ?? "", playing));
    }

    public void Perform(string? name, string? trigger)
    {
        if (FindObject(name ?? "")?.FirstWithin<Animator>() is { } body && trigger.NotEmpty()) body.SetTrigger(trigger);
    }

    IEnumerator ReadContent(string s, List<Timeline> pdList)
    {
        skip = false;
        var heading = newsMessageData.index[count].title?.ContentTr() ?? "";
        var hasWords = heading != "" || s != "";
        FindObject("TextPanel")?.SetActive(hasWords);
        title.text = heading;
        if (hasWords) yield return PageReading.Type(content, s, speakSpeed, () => skip);
        yield return PageReading.PlayOut(pdList, skipSpeed, () => skip);
        skip = true;
        count++;
        // The page to come decides by its own auto, or the player's switch does for all pages.
        // After the last page nothing turns by itself: closing or looping waits for a click.
        if (count >= newsMessageData.index.Count || !newsMessageData.index[count].auto && !auto) yield break;
        yield return Wait.Seconds(AutoRest);
        ClickToNext();
    }

    /// <summary>
    /// Guests come before the standing objects, so a guest with the same name takes the part.
    /// </summary>
    public SceneObject? FindObject(string name)
        => news.Find(thing => thing.IsAlive() && thing.name == name) ?? defaultObj.Find(thing => thing.IsAlive() && thing.name == name);

    protected override void Destroyed()
    {
        base.Destroyed();
        _film?.Dispose();
    }
}

/// <summary>Boards for the pictures of a show, in their order.</summary>
public sealed class NewsImgObj : Behaviour
{
    public List<int> index = [];
    public List<Sprite> sprite = [];
}

/// <summary>What the timelines of a show call out: "name,trigger".</summary>
public sealed class NewsSignalReveiver : Behaviour
{
    /// <summary>
    /// Plain text, not JSON: "Anna,wave" sets the trigger wave on Anna. Further pieces are ignored,
    /// a text without a comma does nothing, and spaces are not trimmed.
    /// </summary>
    public void SetAnimation(string json)
    {
        if (json.Split(',') is [var name, var trigger, ..]) NewsTimeLineManager.Instance.Perform(name, trigger);
    }
}

/// <summary>The television: what the studio films, and what is said.</summary>
public sealed class OnAirNewsUI : BaseUI<OnAirNewsUI>
{
    public List<SceneObject> defaultObj = [];
    public Text title = null!, contentText = null!;
    public Button nextButton = null!;
    public Image film = null!;
    /// <summary>Where the pictures of a show wait for their boards.</summary>
    public SceneObject pictures = null!;

    public SceneObject auto = null!;

    public void OnPressClose() => Hide(0.3f);

    public void OnPressAuto()
    {
        NewsTimeLineManager.Instance.SetAuto();
        ShowAuto();
    }

    public void ShowAuto() => auto.Wear(NewsTimeLineManager.Instance.auto ? "auto-on" : "auto-off");

    /// <summary>Nobody plays to a screen that is off.</summary>
    public override void OnHided(bool forceDestroy)
    {
        // Here may be null, so the screen can also be hidden when there is no studio.
        NewsTimeLineManager.Here?.EnableObj(false);
        base.OnHided(forceDestroy);
    }
}
