/*
 * Shows the map around a chest that may lie far off, with the player's figure hidden, and puts
 * everything back on leaving. MapTreasureUI leaves map mode and stops the events before it calls
 * Show; Hide undoes both.
 */
namespace Streetlore;

/// <summary>A look at one's own chest, however far away it lies.</summary>
public sealed class MapPreviewUI : BaseUI<MapPreviewUI>
{
    public Text nameText = null!;
    mMapChange? data;
    bool mapTreasureListUIHided;

    public void Show(mMapChange data, bool mapTreasureListUIHided)
    {
        (this.data, this.mapTreasureListUIHided) = (data, mapTreasureListUIHided);
        Show(0.3f);
        nameText.text = Common.GetItemById(data.itemID)?.displayName.GetValue() ?? "";
        PlayerOnMap.Instance.owner.SetActive(false);        // who looks there has stayed where they were
        VectorMapController.Instance.StartMapPreviewMode(data.latitude, data.longitude);
        GoogleMapEye.Here?.ComeClose();
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        // The chest doubles as the sign that a preview is open. Without it Hide stops here, so a
        // second call cannot bring the panels back twice.
        if (data is not { } seen) return;
        data = null;
        if (mapTreasureListUIHided) MapTreasureListUI.Instance.Show(0.3f);
        MapTreasureUI.Instance.Show(seen, null);
        MainSceneCore.ReturnToMapMode();
        MapSceneController.Instance.ResumeMapEvent();
        MainSceneCore.Handle!.EndMapPlacing();
        VectorMapController.Instance.StopMapPreviewMode();
        PlayerOnMap.Instance.owner.SetActive(true);
    }
}
