using System.Numerics;

namespace Streetlore;

/// <summary>The names above the places of the map, on the screen where the eye sees them.</summary>
public sealed class BuildingPinUI : BaseUI<BuildingPinUI>
{
    public BuildingPin buildingPinTemplate = null!;
    public MapTreasureBuildingPin mapTreasurePinTemplate = null!;

    readonly List<BuildingPin> buildingPins = [], mapTreasurePins = [];
    readonly Dictionary<string, BuildingPin> activePins = [];

    protected override void Created()
    {
        base.Created();
        buildingPinTemplate.owner.SetActive(false);
        mapTreasurePinTemplate.owner.SetActive(false);
    }

    public BuildingPin AddPin(mMapChange change, SceneObject building)
    {
        if (!activePins.TryGetValue(change.id!, out var pin))
        {
            var (pool, template) = change.IsMapTreasure ? (mapTreasurePins, mapTreasurePinTemplate) : (buildingPins, buildingPinTemplate);
            pin = pool.Find(free => !free.isActive);
            if (pin is null)
            {
                pin = template.owner.Clone().Get<BuildingPin>()!;
                pool.Add(pin);
            }
        }
        activePins[change.id!] = pin;
        pin.Init(change, building);
        return pin;
    }

    public void RemovePin(mMapChange change) { if (activePins.Remove(change.id ?? "", out var pin)) pin.Hide(0); }
    public void OnBackMapModeFromAdventureHere() => Show(0.3f);
}

/// <summary>One name. It follows its building, and steps back where too many crowd.</summary>
public class BuildingPin : Behaviour
{
    const float DefaultHeight = 30, SmallFrom = 90, Furthest = 330;

    public Image ownerIcon = null!;
    public Text nameText = null!;
    public CanvasGroup content = null!;

    protected mMapChange data = null!;
    float height;
    Tween? _fade;
    float _faded;

    public bool isActive => owner.active;
    /// <summary>What it stands over.</summary>
    public SceneObject? target { get; private set; }

    public virtual void Init(mMapChange change, SceneObject building)
    {
        (data, target) = (change, building);
        owner.SetActive(true);
        Show(0.3f);
        UpdateLayout();
        height = GetBuildingHeight();
        Follow();
    }

    public virtual float GetBuildingHeight() => data.pointData?.height is > 0 and var own ? own : target?.Get<VectorMapFeature>()?.GetHeight() is > 0 and var roof ? roof + 3 : DefaultHeight;

    public virtual void UpdateLayout()
    {
        nameText.text = data.building?.displayName is { Length: > 0 } name ? name : data.building?.ownerName ?? "";
        owner.Wear(data.IsStage ? "stage" : data.IsCampaign ? "event" : "shop");
        ownerIcon.picture = Content.Current.Picture(data.IsStage ? "icons/target" : data.IsCampaign ? "icons/star" : "icons/shop");
    }

    protected override void Frame() => Follow();

    void Follow()
    {
        if (!target.IsAlive())
        {
            Hide(0);
            return;
        }
        if (Camera.Main is not { } eye) return;
        var place = target!.worldPosition with { Y = height };
        var distance = Vector3.Distance(place, eye.owner.worldPosition);
        var isSeen = distance < Furthest && Vector3.Dot(place - eye.owner.worldPosition, eye.owner.forward) > 1;
        (content.alpha, content.blocksTouches) = (isSeen ? _faded : 0, isSeen);
        if (!isSeen) return;
        var point = eye.OnScreen(place);
        rect.screenPosition = new(point.X, point.Y);
        var size = Math.Clamp(SmallFrom / distance, 0.55f, 1);
        owner.scale = new(size, size, 1);
    }

    public void OnPress()
    {
        if (!MainSceneCore.IsBusy) target?.Get<TappedBuilding>()?.OnClick(null!);
    }

    public void Show(float sec)
    {
        owner.SetActive(true);
        _fade?.Kill();
        _fade = Tween.Run(owner, _faded, 1, MathF.Max(sec, 0.01f), alpha => _faded = alpha);
    }

    public void Hide(float sec)
    {
        _fade?.Kill();
        if (sec <= 0) owner.SetActive(false);
        else _fade = Tween.Run(owner, _faded, 0, sec, alpha => _faded = alpha, done: () => owner.SetActive(false));
    }
}

/// <summary>The chest of a player: whose it is, and how long it stays.</summary>
public sealed class MapTreasureBuildingPin : BuildingPin
{
    public Text timeText = null!;
    bool claimed;
    float nextUpdate;

    public override void Init(mMapChange change, SceneObject building)
    {
        claimed = !change.OtherPlayerCanGetReward;
        base.Init(change, building);
    }

    public override float GetBuildingHeight() => Common.GetItemById(data.itemID)?.mapTreasure?.data?.targetItem?.pinHeight is > 0 and var own ? own : 8;

    public override void UpdateLayout()
    {
        nameText.text = data.owner?.name ?? "";
        owner.Wear("treasure");
        ownerIcon.picture = Content.Current.Picture(claimed ? "icons/check" : "icons/chest");
        timeText.text = TimeLeft(data.GetRemainTime());
    }

    public static string TimeLeft(int seconds) => $"{seconds / 3600:00}:{seconds / 60 % 60:00}:{seconds % 60:00}";

    protected override void Frame()
    {
        base.Frame();
        if (Host.Current.time < nextUpdate) return;
        nextUpdate = MathF.Floor((float)Host.Current.time) + 1;
        timeText.text = TimeLeft(data.GetRemainTime());
    }

    public void OnOtherUserClaimedCallback()
    {
        claimed = true;
        UpdateLayout();
    }
}
