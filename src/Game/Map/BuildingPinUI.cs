using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>The names above the places of the map. They stand in the world, each on its building, and are used again.</summary>
public sealed class BuildingPinUI : BaseUI<BuildingPinUI>
{
    public Template pinTemplate = null!, mapTreasureTemplate = null!;

    readonly List<BuildingPin> pins = [], mapTreasurePins = [];
    readonly Dictionary<string, BuildingPin> activePins = [], activeMapTreasurePins = [];

    protected override void Destroyed()
    {
        base.Destroyed();
        foreach (var pin in pins.Concat(mapTreasurePins)) if (pin.IsAlive()) pin.owner.Destroy();
    }

    /// <summary>Pins whose building went without a word have gone with it.</summary>
    static void DropDead(List<BuildingPin> pool) => pool.RemoveAll(pin => !pin.IsAlive());

    public BuildingPin AddPin(mMapChange change, MapBuilding building)
    {
        var (pool, own, template) = change.IsMapTreasure
            ? (mapTreasurePins, activeMapTreasurePins, mapTreasureTemplate) : (pins, activePins, pinTemplate);
        DropDead(pool);
        var id = change.id ?? "";
        if (Find(id) is not { } pin)
        {
            pin = pool.Find(free => !Shown.Contains(free));       // one that is only hidden still has its building
            if (pin is null)
            {
                pin = template.Make().Get<BuildingPin>()!;
                pool.Add(pin);
            }
        }
        pin.Init(change, building);
        if (isHiding || content?.owner.active != true) pin.Hide(0);      // one that comes while the others fade in stays
        (activePins.ContainsKey(id) ? activePins : own)[id] = pin;
        return pin;
    }

    BuildingPin? Find(string id)
        => (activePins.GetValueOrDefault(id) ?? activeMapTreasurePins.GetValueOrDefault(id)) is { } known && known.IsAlive() ? known : null;

    public void RemovePin(mMapChange change)
    {
        var id = change.id ?? "";
        if (!activePins.Remove(id, out var pin) && !activeMapTreasurePins.Remove(id, out pin) || !pin.IsAlive()) return;
        pin.Hide(0);
        pin.owner.SetParent(null);                         // its building is going, and would take it along
        pin.owner.SetActive(false);
    }

    IEnumerable<BuildingPin> Shown => activePins.Values.Concat(activeMapTreasurePins.Values).Where(pin => pin.IsAlive());

    public override void Show(float sec)
    {
        base.Show(sec);
        foreach (var pin in Shown) if (pin.isHidden) pin.Show(sec);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        foreach (var pin in Shown) pin.Hide(sec);
    }

    public void OnBackMapModeFromAdventureHere() => Show(0.3f);

    /// <summary>Goes into a house that has a pin, by the id of what the map has put there.</summary>
    public void Enter(string id) => Find(id)?.Enter();

    // ---- room for all of them

    const float LookEvery = 0.2f;
    float _sinceLook;

    protected override void Frame()
    {
        _sinceLook += Host.Current.delta;
        if (_sinceLook < LookEvery || Camera.Main is not { } eye) return;
        _sinceLook = 0;
        MakeRoom(eye);
    }

    /// <summary>
    /// Nothing lies over the player's figure, below a button, over another pin or over its name: the door that the story has just
    /// opened comes first, then those to other adventures, new ones before those that are won, then what has just been found, then
    /// the nearest. The others wait until there is room, and names until they are seen whole.
    /// </summary>
    void MakeRoom(Camera eye)
    {
        var all = Shown.Where(pin => pin.isActive).OrderBy(pin => pin.DistanceTo(eye))
            .Select(pin => (Pin: pin, Place: pin.PlaceOnScreen(eye))).ToLookup(entry => RankOf(entry.Pin.data));
        List<SKRect> taken = [FigureOnScreen(eye), .. HomeUI.Here?.Covered() ?? []];
        SKRect[] finds = [.. AdventureHereUI.Here is { isActive: true } found ? found.PlacesOnScreen(eye) : []];
        var window = eye.size * Device.Current.window / Device.Current.size;                // it goes on beside the game
        var seen = SKRect.Create((eye.size.X - window.X) / 2, (eye.size.Y - window.Y) / 2, window.X, window.Y);
        void PlaceHeads(Rank rank)
        {
            foreach (var (pin, (head, _)) in all[rank])
                if (pin.hasRoom = IsFree(head, taken, pin.hasRoom)) taken.Add(head);
        }
        void PlaceNames(Rank rank)
        {
            foreach (var (pin, (head, name)) in all[rank])
                if (pin.hasRoomForName = pin.hasRoom && seen.Contains(name)
                    && IsFree(name, taken.Where(other => other != head).Concat(finds), pin.hasRoomForName)) taken.Add(name);
        }
        PlaceHeads(Rank.Next);
        PlaceNames(Rank.Next);
        PlaceHeads(Rank.News);
        PlaceNames(Rank.News);
        PlaceHeads(Rank.Won);
        taken.AddRange(finds);
        PlaceHeads(Rank.Other);
        PlaceNames(Rank.Won);
        PlaceNames(Rank.Other);
    }

    /// <summary>Who gets room first: the story's next adventure, another that waits for the player, one that is won, or a shop.</summary>
    enum Rank { Next, News, Won, Other }
    static Rank RankOf(mMapChange change)
        => change.IsWon ? Rank.Won : !change.IsStage ? Rank.Other
            : change.pointData?.codeSecond == ViewModel.Instance.shownStage ? Rank.Next : Rank.News;

    /// <summary>What shows may be touched a little, and what comes back wants more room: else it would flicker as one walks.</summary>
    static bool IsFree(SKRect place, IEnumerable<SKRect> taken, bool isThere)
    {
        const float Touch = 0.12f;
        var by = place.Height * (isThere ? -Touch : Touch);
        place.Inflate(by, by);
        return !taken.Any(place.IntersectsWith);
    }

    static SKRect FigureOnScreen(Camera eye)
    {
        const float Height = 11, Share = 0.4f;              // of a figure eight times as large as life, and how wide it is
        if (PlayerOnMap.Here?.figure is not { isActive: true } figure) return SKRect.Empty;
        var (foot, head) = (eye.OnScreen(figure.worldPosition), eye.OnScreen(figure.worldPosition + new Vector3(0, Height, 0)));
        var half = (head.Y - foot.Y) * Share / 2;
        return new(foot.X - half, foot.Y, foot.X + half, head.Y);
    }
}

/// <summary>One name on its line, turned to whoever looks. Pressed, it tells about the house below it.</summary>
public class BuildingPin : Behaviour, IDraggable
{
    const float DefaultHeight = 30;

    public SceneObject content = null!, pin = null!;
    public Text nameText = null!;
    public CustomRawImage ownerIcon = null!;
    public UiObject uiObject = null!;
    public LookAtCamWithHeight lookAtCamWithHeight = null!;

    public mMapChange data { get; private set; } = null!;
    public SceneObject? target { get; private set; }
    protected float height;

    public bool isActive => this.IsAlive() && content.active;
    /// <summary>From the call to Hide on, also while it still fades.</summary>
    public bool isHidden { get; private set; }

    /// <summary>All of it but the group that comes and goes with the map's screens.</summary>
    public CanvasGroup head = null!;
    /// <summary>The words over its head, which go first where there is little room.</summary>
    public SceneObject label = null!;
    /// <summary>Whether its head and those words can be seen without covering a neighbour.</summary>
    public bool hasRoom = true, hasRoomForName = true;
    CanvasGroup _name = null!;

    protected override void FirstFrame()
    {
        ownerIcon.autoRelease = false;
        _name = label.GetOrAdd<CanvasGroup>();
    }

    public float DistanceTo(Camera eye) => Vector3.Distance(eye.owner.worldPosition, owner.worldPosition);

    /// <summary>From nearby it shrinks, from afar it grows, so that it can be read and never fills the window.</summary>
    protected override void LateFrame()
    {
        const float UsualDistance = 150, TooNear = 24;
        if (Camera.Main is not { } eye) return;
        var away = DistanceTo(eye);
        owner.scale = new(Math.Clamp(MathF.Pow(away / UsualDistance, 0.7f), 0.1f, 2.4f));
        _name.blocksTouches = hasRoomForName && away > TooNear;
        Fade(_name, _name.blocksTouches);
        Fade(head, hasRoom);
        head.blocksTouches = hasRoom;
    }

    static void Fade(CanvasGroup group, bool isThere)
    {
        const float Seconds = 0.2f;
        var step = Host.Current.delta / Seconds;
        group.alpha += Math.Clamp((isThere ? 1 : 0) - group.alpha, -step, step);
    }

    protected virtual float headWidth => 46;

    /// <summary>What its head and its name cover, in pixels from the lower left.</summary>
    public (SKRect Head, SKRect Name) PlaceOnScreen(Camera eye)
    {
        const float Scale = 0.18f, HeadHeight = 55, LabelFrom = 58;                        // as PinHead.xml has them
        var foot = eye.OnScreen(owner.worldPosition);
        if (foot.Z <= 0) return default;
        var metre = eye.OnScreen(owner.worldPosition + eye.owner.up).Y - foot.Y;
        var unit = metre * Scale * owner.scale.X;
        SKRect Above(float low, float width, float height)
            => SKRect.Create(foot.X - width * unit / 2, foot.Y + low * unit, width * unit, height * unit);
        var words = label.rect!;
        return (Above(0, headWidth, HeadHeight), Above(LabelFrom, words.width, words.height));
    }

    public virtual void Init(mMapChange change, MapBuilding building)
    {
        owner.SetActive(true);
        Show(0.3f);
        (data, target) = (change, building.owner);
        UpdateLayout();
        lookAtCamWithHeight.height = height = GetBuildingHeight(building);
        owner.SetParent(target);
        owner.worldPosition = target.worldPosition + new Vector3(0, height, 0);        // on a house that has sunk, too
    }

    public virtual float GetBuildingHeight(MapBuilding building) => data.pointData?.height is > 0 and var own ? own : DefaultHeight;

    public virtual void UpdateLayout()
    {
        nameText.text = data.building?.ownerName ?? "";
        ownerIcon.SetImageUrl(data.building?.icon);
        pin.Wear(data.IsWon ? "won" : data.IsStage ? "stage" : data.IsCampaign ? "event" : "shop");
    }

    /// <summary>Tells about the house. Its page has a button that leads inside.</summary>
    public virtual void OnPress()
    {
        if (!MainSceneCore.IsBusy && data.building is { } building) Common.ShowBuildingNewsDetail(building, false);
    }

    /// <summary>As a tap on the house itself does.</summary>
    public void Enter() => target.GetAllComponents<TappedBuilding>().Find(house => house.data?.id == data.id)?.OnClick(null);

    /// <summary>Turns the map, as beside it.</summary>
    public void OnDrag(Pointer pointer)
    {
        if (GoogleMapEye.HasInstance && !GoogleMapEye.Instance.isLocked) GoogleMapEye.Instance.Rotate(pointer.delta.X, pointer.delta.Y);
    }

    public void Show(float sec)
    {
        isHidden = false;
        content.SetActive(true);
        uiObject.DoFade(1, MathF.Max(sec, 0));
    }

    public void Hide(float sec)
    {
        isHidden = true;
        if (sec > 0 && content.isActive) uiObject.DoFade(0, sec, 1, () => content.SetActive(false));
        else
        {
            uiObject.canvasGroup.alpha = 0;
            content.SetActive(false);
        }
    }
}

/// <summary>The chest of a player: whose it is, how long it stays, and whether there is still something in it.</summary>
public sealed class MapTreasureBuildingPin : BuildingPin
{
    const string Open = "267DA1", Empty = "767676";

    public Text hourText = null!, minuteText = null!, secondText = null!;
    public SceneObject claimIconObject = null!, claimedIconObject = null!;
    /// <summary>Stands for an owner without a picture.</summary>
    public SceneObject nobody = null!;
    public Image bgImage = null!, pinImage = null!;

    mItemBlueprint? item;
    int nextUpdate = 1;
    bool claimed;

    /// <summary>With the gift beside it.</summary>
    protected override float headWidth => 74;

    public override void Init(mMapChange change, MapBuilding building)
    {
        (item, claimed) = (DataCollection.GetItemById(change.itemID), !change.OtherPlayerCanGetReward);
        base.Init(change, building);
    }

    /// <summary>Over the head of whoever stands at the chest, else right over the chest.</summary>
    protected override void LateFrame()
    {
        const float OverHead = 15;
        base.LateFrame();
        var chest = target!.worldPosition;                  // the player stands at the origin
        owner.worldPosition = chest with { Y = chest.Y + MathF.Max(height, OverHead - new Vector2(chest.X, chest.Z).Length()) };
    }

    public override float GetBuildingHeight(MapBuilding building)
        => item?.mapTreasure?.data?.targetItem?.pinHeight ?? base.GetBuildingHeight(building);

    public override void UpdateLayout()
    {
        var hasPicture = data.owner?.profileImage.NotEmpty() == true;
        ownerIcon.owner.Get<Image>()!.color = hasPicture ? SKColors.White : SKColors.Transparent;
        if (hasPicture) ownerIcon.SetImageUrl(data.owner!.profileImage);
        nobody.SetActive(!hasPicture);
        UpdateTime();
        claimIconObject.SetActive(!claimed);
        claimedIconObject.SetActive(claimed);
        bgImage.color = pinImage.color = (claimed ? Empty : Open).HexToColor(100);
    }

    void UpdateTime() => EverySecond.ShowRest(data, hourText, minuteText, secondText);

    protected override void Frame() { if (EverySecond.Passed(ref nextUpdate)) UpdateTime(); }

    public override void OnPress() => MapTreasureUI.Instance.Show(data, OnOtherUserClaimedCallback);

    public void OnOtherUserClaimedCallback()
    {
        claimed = true;
        UpdateLayout();
    }
}
