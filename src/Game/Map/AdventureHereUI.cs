/*
 * Keeps pins on the map for the adventures found, until each runs out of time or is pressed. Show
 * stores the answer with its end time in ViewModel.finds, grows the list of pins where needed and
 * gives each zone to the pin of the same index. Frame lets pins leave when their time is up, and
 * OnBackMapModeFromAdventureHere brings back those still valid after a visit to the street. A pin
 * has left when its pinsDisappearTime is null; hiding alone keeps the time, so such a pin can
 * return.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>The adventures that the last look around has found, each with a pin on its spot.</summary>
public sealed class AdventureHereUI : BaseUI<AdventureHereUI>
{
    public Template pinTemplate = null!;
    /// <summary>
    /// Reused from one answer to the next and never shortened here, so it can hold more pins than
    /// there are zones.
    /// </summary>
    readonly List<AdventureHerePin> pins = [];
    mAdventureHere? adventureHere;

    protected override void Created()
    {
        base.Created();
        var first = pinTemplate.Make().Get<AdventureHerePin>()!;
        first.owner.SetActive(false);
        pins.Add(first);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        // Init puts the pins on the map layer, so they are destroyed here by hand; those that have
        // already gone are skipped.
        foreach (var pin in pins) if (pin.IsAlive()) pin.owner.Destroy();
    }

    public void Show(mAdventureHere answer)
        => Show(answer, TimeService.Now.AddSeconds(ViewModel.Instance.adventureHereDisappearTime));

    /// <summary>The map is new, and what has been found on the last one may still be there.</summary>
    public static void ShowLastFinds()
    {
        // Passes on the old end time, so coming back to the map does not prolong the finds.
        if (ViewModel.Instance.finds is { } finds && finds.Until > TimeService.Now) Instance.Show(finds.Here, finds.Until);
    }

    void Show(mAdventureHere answer, DateTime until)
    {
        // This change is what makes an Explore that is still waiting drop its own answer.
        ViewModel.Instance.finds = (answer, until);
        Show(0.3f);
        // Compares the zones by their stringData, order included, since pins are matched by index.
        // With the same zones the pins stay up instead of vanishing and appearing again.
        var isSame = adventureHere is { } last
            && last.zones.Select(zone => zone.stringData).SequenceEqual(answer.zones.Select(zone => zone.stringData));
        EnsureListHaveEnoughItems(pins, answer.zones.Count);
        if (!isSame) HideAllListItems(pins);
        adventureHere = answer;
        foreach (var (i, zone) in answer.zones.Index()) pins[i].Init(zone, until);
        if (MainSceneCore.IsBusy) Hide(0);                  // who has gone down meanwhile meets them on the way back
        else Common.CheckAndShowTips(TipsType.explore);
    }

    /// <summary>
    /// The pins keep their end times, unlike with Leave, and so can be shown again later.
    /// </summary>
    public override void Hide(float sec)
    {
        base.Hide(sec);
        foreach (var pin in pins) pin.Hide(0.3f);
    }

    protected override void Frame()
    {
        // Nothing leaves while the screen is hidden; OnBackMapModeFromAdventureHere catches up on
        // what ran out meanwhile.
        if (!content!.owner.active) return;
        // A null time compares as false, so a pin that has left is not made to leave again.
        foreach (var pin in pins) if (pin.pinsDisappearTime < TimeService.Now) pin.Leave(0.3f);
    }

    public void OnBackMapModeFromAdventureHere()
    {
        Show(0.3f);
        // Three cases: run out while away, leaves at once; still valid, fades in; null, stays
        // hidden.
        foreach (var pin in pins)
            if (pin.pinsDisappearTime < TimeService.Now) pin.Leave(0);
            else if (pin.pinsDisappearTime is not null) pin.Show(0.3f);
    }

    /// <summary>
    /// The list itself, with hidden and departed pins in it; changing it changes the pins of this
    /// screen.
    /// </summary>
    public List<AdventureHerePin> GetAllPins() => pins;

    /// <summary>Where they are seen: names and shops keep away from there.</summary>
    public IEnumerable<SKRect> PlacesOnScreen(Camera eye)
        => pins.Where(pin => pin.IsAlive() && pin.owner.isActive && pin.isActive).Select(pin => pin.PlaceOnScreen(eye));
}

/// <summary>One of them. Pressed, it leads down into the street.</summary>
public sealed class AdventureHerePin : MapPin
{
    const string DefaultCutScene = "DefaultOrganizationCutScene";
    const float LongestRest = 5.5f;

    /// <summary>What flies over the spot, or stands there.</summary>
    public SceneObject objectPresentLayer = null!;
    public CustomRawImage iconImage = null!;
    public Animator? tweenAnimation;
    public Picture? bonusIcon, monsterIcon, propIcon, npcIcon;
    public Image? borderImage, pinImage;

    mAdventureHereZone? zone;
    /// <summary>
    /// Models from Present, null while one loads or where the zone has none.
    /// </summary>
    SceneObject? currentPresentObject, propOnStreet;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        iconImage.autoRelease = false;
    }

    /// <summary>What its head covers, in pixels from the lower left.</summary>
    public SKRect PlaceOnScreen(Camera eye)
    {
        const float Width = 28, Height = 33;                // as AdventureHerePin.xml has them, before its layer is scaled
        var foot = eye.OnScreen(owner.worldPosition);
        // A spot at or behind the eye has no place on the screen, and its projected numbers would
        // mislead.
        if (foot.Z <= 0) return SKRect.Empty;
        // Pixels for one unit of the layer, measured by projecting a point one unit higher. If
        // that lies 4 pixels up and the layer scale is 0.5, a unit is 2 pixels and the head covers
        // 56 by 66, centred on the projected spot.
        var unit = (eye.OnScreen(owner.worldPosition + eye.owner.up).Y - foot.Y) * buttonLayer.scale.X;
        return SKRect.Create(foot.X - Width / 2 * unit, foot.Y - Height / 2 * unit, Width * unit, Height * unit);
    }

    /// <summary>Null once it has gone.</summary>
    public DateTime? pinsDisappearTime { get; private set; }

    /// <summary>
    /// Fills the pin for a zone. An inactive zone makes it leave; a pin that already shows this
    /// zone with its picture is not set up again, so its models and animation do not restart.
    /// </summary>
    public void Init(mAdventureHereZone zone, DateTime until)
    {
        var playground = zone.IsBonus ? DataCollection.GetPlayground(zone.playgroundName)?.data : null;
        if (!zone.isActive())
        {
            Leave(0);
            propOnStreet?.SetActive(false);
        }
        else if (this.zone?.stringData != zone.stringData || !isActive || rewardImage!.texture is null)
        {
            ShowWhatWaits(zone);
            pinsDisappearTime = until;
            owner.SetActive(true);
            Show(0.75f);
            // Must come before Present, which remembers the zone to recognise a model that arrives
            // too late.
            this.zone = zone;
            AddToMapLayer(zone.latitude, zone.longitude);
            SizeLine(1, height);
            if (tweenAnimation is not null) StartRoutine(RestartAnimation());
            Present(currentPresentObject, playground?.organizationMapPresentAddress, made => currentPresentObject = made);
            Present(propOnStreet, zone.IsProp ? zone.propSpawnPoints.FirstOrDefault()?.prop.data?.propData.propDisplayAddress
                : null, made => propOnStreet = made);
        }
        // A bonus zone can name a cut scene of its own; a missing or empty address falls back to
        // the default. The player may have left before it is loaded, hence the test for being
        // alive.
        Assets.Load<Template>(playground?.organizationCutSceneAddress is { Length: > 0 } own
            ? own : DefaultCutScene).Completed += load => { if (!load.hasFailed && this.IsAlive()) owner.SetActive(true); };
        if (!MapSceneController.CanDisplayByMapFilter(zone.tags)) owner.GetOrAdd<HidedByMapFilter>().Hide();
    }

    void ShowWhatWaits(mAdventureHereZone zone)
    {
        // The first target stands for the whole zone; without one, a monster or prop zone gets the
        // plain icon.
        var (image, target) = (rewardImage!, zone.target.FirstOrDefault());
        var isKnown = true;
        if (zone.IsMonster && target is not null) image.SetMonsterImage(target.monsterName);
        else if (zone.IsProp && target is not null) image.SetPropImage(target.propName);
        else if (zone.IsBonus && zone.playgroundRewards.FirstOrDefault() is { } reward)
        {
            if (reward.IsCoupon) image.SetImageUrl(DataCollection.GetCouponById(reward.rewardID)?.icon);
            else if (DataCollection.GetItemById(reward.rewardID) is { } item) image.SetItemImage(item.name);
        }
        else isKnown = false;
        // One of the two is on and the other off, so a reused pin does not show its former picture
        // beside the icon.
        image.owner.SetActive(isKnown);
        iconImage.owner.SetActive(!isKnown);
        iconImage.owner.Get<Image>()!.picture = zone.IsBonus ? bonusIcon : zone.IsMonster ? monsterIcon : zone.IsProp ? propIcon : npcIcon;
    }

    System.Collections.IEnumerator RestartAnimation()
    {
        // A random rest of up to 5.5 seconds keeps pins that appear together from moving in step.
        yield return Wait.Seconds(Chance.Range(0f, LongestRest));
        tweenAnimation!.SetTrigger("play");
    }

    /// <summary>
    /// Replaces a model on the pin. It arrives later, so keep is called with null at once, so that
    /// the field does not hold a destroyed object, and again when the new one is there.
    /// </summary>
    void Present(SceneObject? last, string? address, Action<SceneObject?> keep)
    {
        last?.Destroy();
        keep(null);
        if (address.IsEmpty()) return;
        // If the pin changes from zone A to B while the model for A loads, that model is destroyed
        // on arrival instead of standing over B.
        var asked = zone;
        Scenes.Instantiate(address, objectPresentLayer).Completed += load =>
        {
            if (load.made is not { } made) return;
            if (zone != asked) made.Destroy();
            else keep(made);
        };
    }

    /// <summary>
    /// For good, where Hide is for the moment: without an end time, neither Frame nor the return to
    /// the map picks the pin up until Init gives it a new one.
    /// </summary>
    public void Leave(float sec)
    {
        pinsDisappearTime = null;
        Hide(sec);
    }

    public override void OnPress()
    {
        if (zone is null || MainSceneCore.IsBusy) return;
        propOnStreet?.SetActive(false);
        // Leaves before the switch to the street, so this pin does not come back with the others
        // afterwards.
        Leave(0.3f);
        AnalyticsService.EnterAdventureHere();
        ViewModel.Instance.StartZone(zone.key ?? "");
        MainSceneCore.Handle!.RequestSwitchToStreetMode(zone);
    }
}
