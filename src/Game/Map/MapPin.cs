using System.Numerics;

namespace Streetlore;

/// <summary>A pin that stands on the map: its head over a spot of the earth, on a line down to the ground.</summary>
public class MapPin : Behaviour
{
    const float Neighbourhood = 100, LowestHouse = 10;

    /// <summary>Everything that can be seen of it.</summary>
    public SceneObject content = null!, buttonLayer = null!;
    public UiObject uiObject = null!;
    public LookAtCamWithHeight lookAtCamWithHeight = null!;
    public Image pinLineImage = null!;
    public CustomRawImage? rewardImage;
    /// <summary>Stands as high as its template says, not above the houses around it.</summary>
    public bool fixedHeight;
    public float height = 60;

    public bool isActive => content.active;

    protected override void FirstFrame() { if (rewardImage is not null) rewardImage.autoRelease = false; }

    /// <summary>What it hangs under: a layer that follows the map.</summary>
    public virtual SceneObject GetParent() => VectorMapController.Instance.adventureHerePointLayer;
    public virtual void OnPress() { }

    public void AddToMapLayer(float latitude, float longitude)
        => AddToMapLayer(VectorMapController.Instance.GetVector3ByLatLng(latitude, longitude));
    public void AddToMapLayer(Vector3 position)
        => AddToMapLayer(position, MathF.Min((GoogleMapEye.Instance.lookFromDistance - 10) / 340, 1) * 0.3f + 0.2f);

    public void AddToMapLayer(Vector3 position, float scale)
    {
        buttonLayer.scale = new(scale);
        if (!fixedHeight) height = HighestAround(position) + scale * Chance.Range(20f, 45) + 30;
        lookAtCamWithHeight.height = height;
        owner.SetParent(GetParent());
        UpdatePosition(position with { Y = height });
        SizeLine(scale * 0.7f * 2, height * 0.75f);
    }

    static float HighestAround(Vector3 position)
        => MathF.Max(LowestHouse, VectorMapController.Instance.houses.HighestNear(position, Neighbourhood));

    public void UpdatePosition(Vector3 position) => owner.worldPosition = position;
    protected void SizeLine(float width, float length) => pinLineImage.rect.sizeDelta = new(width, length);

    public void Show(float sec)
    {
        content.SetActive(true);
        uiObject.DoFade(1, sec, 0);
        if (sec > 0) uiObject.DoMove(Vector2.Zero, 0.25f, new Vector2(0, 0.3f * height), Ease.InOutCubic);
    }

    public void Hide(float sec, bool destroyAfterHide = false)
    {
        void Go()
        {
            if (destroyAfterHide) owner.Destroy();
            else content.SetActive(false);
        }
        if (sec > 0 && content.isActive) uiObject.DoFade(0, sec, 1, Go);
        else Go();
    }
}
