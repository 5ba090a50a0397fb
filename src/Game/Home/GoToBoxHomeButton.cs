using System.Collections;

namespace Streetlore;

/// <summary>A door straight into one's own home, without the cover. It stays until the home is there.</summary>
public sealed class GoToBoxHomeButton : Behaviour
{
    bool loading;

    public void Click() => LoadIntoHomeScene();

    public void LoadIntoHomeScene()
    {
        if (loading) return;
        QimSceneTransitHandler.Instance.RememberScene(SceneNames.BoxHome);
        owner.SetParent(null);
        owner.survivesScenes = true;
        VogECS_Core.CallToEndGame();
        QimSceneTransitHandler.ClearPoolOnTransit();
        loading = true;
        StartRoutine(Load());
    }

    IEnumerator Load()
    {
        yield return null;
        var load = Scenes.Load(SceneNames.BoxHome);
        yield return null;
        Pool.CleanAll();
        yield return load;
        owner.Destroy();
    }
}
