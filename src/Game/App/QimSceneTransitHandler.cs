using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Moves between scenes, behind a cover with a little plane that flies across while the next one loads.</summary>
public sealed class QimSceneTransitHandler : SingletonBehaviourNoDestroy<QimSceneTransitHandler>
{
    const float PlaneY = -20, Patience = 60, LongestLook = 2.5f;

    public UiObject background = null!, plane = null!, progressBar = null!, qimLogo = null!;

    public string lastSceneName { get; private set; } = "";
    /// <summary>On the way: another wish is not heard.</summary>
    public bool loading { get; private set; }

    /// <summary>Where a way that leads nowhere ends.</summary>
    string _origin = "";

    // ---- the roads

    public void LoadIntoAdventureScene(mAdventureData data)
    {
        if (loading) return;
        if (data.mapAddress == "")                          // looked at first: the player stays where things still work
        {
            Log.Warn("No map address");
            return;
        }
        // out of one adventure into the next the way back stays that of the first
        if (Scenes.active != mAdventureData.CurrentAdventureData?.mapAddress) ViewModel.startAdventureFromScene = Scenes.active;
        VogECS_Core.CallToEndGame();
        mAdventureData.PassInPoIAdventureData(data);
        Begin(Adventure(data));
    }

    IEnumerator Adventure(mAdventureData data)
    {
        yield return Wait.Frames(2);
        Pool.CleanAll();
        yield return Cover();
        RenderGraphicControl.SetRenderGraphicInStage();
        var load = Scenes.Load(data.mapAddress);
        while (!load.isDone)
        {
            UpdateProgress(0.5f * load.progress);
            yield return null;
        }
        if (load.hasFailed) { yield return GoBack(); yield break; }
        UpdateProgress(0.5f);
        yield return null;
        ReturnMemory();
        foreach (var address in data.data.standAloneSystem ? ["StandAloneCore"]
            : (string[])["AdventureCore", "AdventurePlayer", "AdventureScreens"])
        {
            var made = Scenes.Instantiate(address);
            yield return made;
            if (made.hasFailed) { yield return GoBack(); yield break; }
        }
        if (data.data.standAloneSystem)
        {
            yield return Polish();
            EndTransit();
        }
        else
        {
            VogECS_Core.Instance.CoreStart();               // it tells the second half of the progress, and ends the way
            yield return UntilReady();
        }
    }

    /// <summary>To the map, or to where the adventure began.</summary>
    public void LoadIntoMapScene()
    {
        if (loading) return;
        Begin(Map());
    }

    IEnumerator Map()
    {
        yield return Cover();
        mAdventureData.ClearCurrentAdventureData();
        mSnapCheckIn.currentSnapCheckIn = null;
        RenderGraphicControl.SetRenderGraphicInMapMode();
        UpdateProgress(0.2f);
        var target = ViewModel.startAdventureFromScene is { Length: > 0 } from ? from : SceneNames.Map;
        ViewModel.startAdventureFromScene = "";
        yield return Into(target);
    }

    /// <summary>Which place it shows has been said before.</summary>
    public void LoadIntoMapPreviewScene()
    {
        if (loading) return;
        Leave(MapPreview());
    }

    IEnumerator MapPreview()
    {
        yield return Wait.Frames(2);
        Pool.CleanAll();
        yield return Cover();
        RenderGraphicControl.SetRenderGraphicInMapMode();
        yield return Scenes.Load("EmptyScene");             // two maps at once would be too much for a small device
        yield return Wait.Seconds(0.5f);
        yield return Into(SceneNames.MapPreview);
    }

    public void LoadIntoBoxHomeScene() => LoadIntoScene(SceneNames.BoxHome);

    public void LoadIntoSnapCheckIn(mSnapCheckIn snapCheckIn)
    {
        if (loading) return;
        mSnapCheckIn.currentSnapCheckIn = snapCheckIn;
        Leave(SnapCheckIn());
    }

    IEnumerator SnapCheckIn()
    {
        yield return Cover();
        var load = Scenes.Load("SnapCheckIn");
        Pool.CleanAll();
        yield return load;
        if (load.hasFailed) { yield return GoBack(); yield break; }
        yield return null;
        SnapCheckInCore.Here?.Setup(this);
        yield return UntilReady();
    }

    public void LoadIntoScene(string sceneAddressableName)
    {
        if (loading) return;
        RememberScene(sceneAddressableName);
        Leave(Scene(sceneAddressableName));
    }

    /// <summary>
    /// Also for those who leave by a road of their own, and want to be led back. The toys stand in the home: whoever goes from one
    /// to the other has not come from elsewhere.
    /// </summary>
    public void RememberScene(string next) { if (!IsHome(Scenes.active) || !IsHome(next)) lastSceneName = Scenes.active; }

    static bool IsHome(string scene) => scene is SceneNames.BoxHome or SceneNames.Toys;

    public void LoadIntoLastScene() { if (lastSceneName != "") LoadIntoScene(lastSceneName); }

    void Leave(IEnumerator road)
    {
        VogECS_Core.CallToEndGame();
        Begin(road);
    }

    IEnumerator Scene(string address)
    {
        yield return Cover();
        var arrival = Into(address);
        Pool.CleanAll();
        yield return arrival;
    }

    /// <summary>Loads, and uncovers as soon as there is something to see.</summary>
    Routine Into(string address) => StartRoutine(IntoSteps(address));

    IEnumerator IntoSteps(string address)
    {
        var load = Scenes.Load(address);
        yield return load;
        if (load.hasFailed) { yield return GoBack(); yield break; }
        // the first ones take long, and the cover would be gone before anybody has seen it go
        yield return null;
        ReturnMemory();
        yield return null;
        for (var left = LongestLook; left > 0 && SceneController.HasInstance
            && !SceneController.Instance.isInSight; left -= Host.Current.delta)
        {
            UpdateProgress(1 - 0.5f * left / LongestLook);
            yield return null;
        }
        UpdateProgress(1);
        yield return Polish();
        EndTransit();
    }

    /// <summary>That of the old scene.</summary>
    static void ReturnMemory() { if (Host.Current.Draw is not null) Platform.ReturnMemory(); }

    /// <summary>Nothing that the new scene shows for the first time shall hold up the cover as it goes.</summary>
    public static IEnumerator Polish()
    {
        yield return null;
        for (var left = LongestLook; left > 0 && Host.Current.Prepare?.Invoke() == false; left -= Host.Current.delta) yield return null;
        yield return null;                                  // the last of it takes a frame of its own
    }

    // ---- when it goes wrong

    /// <summary>The player is told, and is where they were: that scene begins anew, for its game has ended.</summary>
    IEnumerator GoBack()
    {
        ForgetVisit();
        Pool.CleanAll();                                    // what had been set up there already
        if (_origin != "") yield return Scenes.Load(_origin);
        EndTransit();
        yield return null;                                  // its screens are there by now
        Common.Popups?.ShowErrorPopup("place_unavailable".Tr(), null, true);
    }

    static void ForgetVisit()
    {
        mAdventureData.ClearCurrentAdventureData();
        (ViewModel.startAdventureFromScene, mSnapCheckIn.currentSnapCheckIn) = ("", null);
    }

    /// <summary>Whoever signs out on the way does not arrive, and the next player has not been where they were.</summary>
    public void Abandon()
    {
        ForgetVisit();
        if (!loading) return;
        StopRoutines();
        EndTransit();
    }

    /// <summary>A core that never gets ready must not keep the player under the cover for good.</summary>
    IEnumerator UntilReady()
    {
        for (var left = Patience; loading && left > 0; left -= Host.Current.delta) yield return null;
        if (!loading) yield break;
        Log.Warn($"{Scenes.active} does not get ready.");
        yield return GoBack();
    }

    // ---- the cover

    void Begin(IEnumerator road)
    {
        // an adventure that has been left is over
        (loading, _origin) = (true, SceneController.HasInstance ? Scenes.active : SceneNames.Map);
        progressBar.DoFillAmount(0, 0);
        background.owner.SetActive(true);
        plane.DoMove(new(-17, PlaneY), 1, new Vector2(-251, PlaneY), Ease.OutCubic);
        qimLogo.owner.scale = Vector3.One;
        StartRoutine(road);
    }

    /// <summary>
    /// Nothing below it can be pressed any more, also while it is still pale; what the old scene shows goes when it is hidden.
    /// </summary>
    IEnumerator Cover()
    {
        background.DoFade(1, 1, 0);
        background.canvasGroup.blocksTouches = true;
        yield return Wait.Seconds(1);
        ClearPoolOnTransit();
    }

    /// <summary>By at least two pixels: the window is drawn anew each time.</summary>
    public void UpdateProgress(float value)
    {
        const float Step = 0.01f;
        var way = MathF.Abs(value - progressBar.owner.Get<Image>()!.fill);
        if (way >= Step || value >= 1) progressBar.DoFillAmount(value, way > 3 * Step ? 0.15f : 0);
    }

    public void EndTransit()
    {
        loading = false;
        VogECS_Core.Here?.ClearLoadHandler();
        plane.DoMove(new(251, PlaneY), 1, null, Ease.InCubic);
        qimLogo.DoScale(new(1.1f, 1.1f, 1), 1.3f, null, Ease.InOutCubic);
        background.DoFade(0, 1.3f, null, () => background.owner.SetActive(false));
    }

    /// <summary>What was kept to be used again belongs to the scene that goes.</summary>
    public static void ClearPoolOnTransit()
    {
        ScenePools.Clear();
        WayPointMoveController.Here?.UnlinkAll();
        UrlImageController.ClearCachedImage();
        UrlImageLoader.ClearCachedImage();
        VogOverlayUI.Here?.ClearAllOverlays();
    }
}

/// <summary>Opens the map without any cover, once.</summary>
public sealed class EnterMapSceneController : SingletonBehaviourNoDestroy<EnterMapSceneController>
{
    public void ProcessLoadToMapScene() => StartRoutine(LoadToMapScene());

    IEnumerator LoadToMapScene()
    {
        yield return null;
        yield return Scenes.Load(SceneNames.Map);
        owner.Destroy();
    }
}
