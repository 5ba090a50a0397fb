using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Moves between scenes, behind a cover with a little plane that flies across while the next one loads.</summary>
public sealed class QimSceneTransitHandler : SingletonBehaviourNoDestroy<QimSceneTransitHandler>
{
    const float CoverSeconds = 0.5f, PlaneY = -20;

    public UiObject background = null!, plane = null!, qimLogo = null!;
    public Image progressBar = null!;

    public string lastSceneName { get; private set; } = "";
    /// <summary>On the way: another wish is not heard.</summary>
    public bool loading { get; private set; }

    Tween? _progress;

    // ---- the roads

    public void LoadIntoAdventureScene(mAdventureData data)
    {
        if (loading) return;
        if (data.mapAddress == "")                          // looked at first: the player stays where things still work
        {
            Log.Warn("No map address");
            return;
        }
        ViewModel.startAdventureFromScene = Scenes.active;
        VogECS_Core.CallToEndGame();
        mAdventureData.PassInPoIAdventureData(data);
        Begin(Adventure(data));
    }

    IEnumerator Adventure(mAdventureData data)
    {
        yield return null;
        yield return null;
        Pool.CleanAll();
        yield return Cover();
        RenderGraphicControl.SetRenderGraphicInStage();
        var load = Scenes.Load(data.mapAddress);
        while (!load.isDone)
        {
            UpdateProgress(0.5f * load.progress);
            yield return null;
        }
        if (load.hasFailed) { Fail(load); yield break; }
        UpdateProgress(0.5f);
        yield return null;
        foreach (var address in data.data.standAloneSystem ? ["StandAloneCore"] : (string[])["AdventureCore", "AdventurePlayer", "AdventureScreens"])
        {
            var made = Scenes.Instantiate(address);
            while (!made.isDone) yield return null;
            if (made.hasFailed) { Fail(made); yield break; }
        }
        if (data.data.standAloneSystem) EndTransit();
        else VogECS_Core.Instance.CoreStart();              // it tells the second half of the progress, and ends the way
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
        Pool.CleanAll();
        var target = ViewModel.startAdventureFromScene is { Length: > 0 } from ? from : "MapScene";
        ViewModel.startAdventureFromScene = "";
        yield return Into(target);
    }

    public void LoadIntoBoxHomeScene() => LoadIntoScene("BoxHomeScene");

    public void LoadIntoScene(string sceneAddressableName)
    {
        if (loading) return;
        lastSceneName = Scenes.active;
        VogECS_Core.CallToEndGame();
        Begin(Scene(sceneAddressableName));
    }

    IEnumerator Scene(string address)
    {
        yield return Cover();
        Pool.CleanAll();
        yield return Into(address);
    }

    public void LoadIntoLastScene() { if (lastSceneName != "") LoadIntoScene(lastSceneName); }

    /// <summary>Loads and uncovers. A scene whose core sets itself up ends the way when it is ready.</summary>
    Routine Into(string address) => StartRoutine(IntoSteps(address));

    IEnumerator IntoSteps(string address)
    {
        UpdateProgress(0.2f);
        if (address == "MapScene") RenderGraphicControl.SetRenderGraphicInMapMode();
        var load = Scenes.Load(address);
        while (!load.isDone) yield return null;
        if (load.hasFailed) { Fail(load); yield break; }
        yield return null;
        if (VogECS_Core.HasInstance) yield break;
        UpdateProgress(1);
        EndTransit();
    }

    /// <summary>The old scene still stands: the player is told, and stays there.</summary>
    void Fail(Loading load)
    {
        EndTransit();
        Common.HandleError(load.failure);
    }

    // ---- the cover

    void Begin(IEnumerator road)
    {
        loading = true;
        _progress?.Kill();
        progressBar.fill = 0;
        background.owner.SetActive(true);
        background.canvasGroup.blocksTouches = true;
        plane.DoMove(new(-17, PlaneY), 1, new Vector2(-251, PlaneY), Ease.OutCubic);
        qimLogo.owner.scale = Vector3.One;
        StartRoutine(road);
    }

    Routine Cover() => StartRoutine(CoverSteps());

    IEnumerator CoverSteps()
    {
        background.DoFade(1, CoverSeconds, 0);
        yield return Wait.Seconds(CoverSeconds);
    }

    public void UpdateProgress(float value)
    {
        _progress?.Kill();
        _progress = Tween.Run(owner, progressBar.fill, value, 0.15f, fill => progressBar.fill = fill);
    }

    public void EndTransit()
    {
        loading = false;
        if (VogECS_Core.HasInstance) VogECS_Core.Instance.ClearLoadHandler();
        plane.DoMove(new(251, PlaneY), 0.7f, null, Ease.InCubic);
        qimLogo.DoScale(new(1.1f, 1.1f, 1), 0.8f, Vector3.One, Ease.InOutCubic);
        background.DoFade(0, 0.8f, null, () => { if (!loading) background.owner.SetActive(false); });
        background.canvasGroup.blocksTouches = false;
    }
}
