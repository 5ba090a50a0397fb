using Streetlore.Gallery;

namespace Streetlore.Benchmark;

sealed partial class MapView
{
    /// <summary>Opens one of the game's pages as a player finds it, and waits until all of it is there.</summary>
    /// <param name="watch">Sees it come.</param>
    public void Open(Page page, Action? watch = null)
    {
        const int Patience = 15_000;
        foreach (var tip in Enum.GetNames<TipsType>()) StorageService.SetBool(tip, true);       // they would lie over it
        if (!page.Stays) Pages.Clear();
        page.Open();
        watch?.Invoke();
        var end = Environment.TickCount64 + Patience;
        do Settle(1);
        while (Environment.TickCount64 < end && (WebService.isAsking || ModelPictures.areWaiting || QimSceneTransitHandler.Here?.loading == true));
        ImagesUI.Here?.Hide(0);
        InfoUI.Here?.Hide(0);
    }
}
