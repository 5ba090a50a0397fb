/*
 * Lets the player choose who lives in their home, with a row of citizens to tick and a footer of
 * places that mirrors the ticks. Init builds both lists while no citizen is known, then sets each
 * tick by who stands in the room now. A click on an item changes its tick and passes it to
 * SetAvatorToFooter. Confirming turns the ticks into data, sends it through the ViewModel, and
 * sets up the characters again in the callback.
 */
namespace Streetlore;

/// <summary>Who lives here: tick them, and they move in.</summary>
public sealed class BoxHomeCitizenEditPanel : Behaviour
{
    public SceneObject content = null!, footerContent = null!, citizenEditItem = null!, citizenAvatorItem = null!;
    public Text emptyText = null!;
    /// <summary>Of a free place.</summary>
    public Picture? defaultTexture;
    /// <summary>All that the player has. Who comes later is here the next time.</summary>
    public List<mItem> citizens { get; } = [];

    static BoxHomeManager Home => BoxHomeManager.Instance;

    IEnumerable<BoxHomeCitizenEditItem> Items
        => content.children.Where(child => child.active).Select(child => child.Get<BoxHomeCitizenEditItem>())
            .OfType<BoxHomeCitizenEditItem>();

    /// <summary>
    /// Sleeping children are left out, so a template that is switched off does not count as a
    /// place; Copy wakes its clones for the same reason.
    /// </summary>
    IEnumerable<BoxHomeCitizenAvatorItem> Places
        => footerContent.children.Where(child => child.active).Select(child => child.Get<BoxHomeCitizenAvatorItem>())
            .OfType<BoxHomeCitizenAvatorItem>();

    public bool isFull => Items.Count(item => item.tick.active) >= Home.charactor.MAX_CHARACTOR_SPAWN;

    /// <summary>Not while they look for a seat: who has none yet would lose their tick.</summary>
    public void Init()
    {
        if (Home.charactor.isLoading) return;
        owner.SetActive(true);
        // The lists are kept between openings. As long as the player has no citizens they are
        // built anew each time.
        if (citizens.Count == 0) ListCitizens();
        foreach (var item in Items)
        {
            // The inner call runs first and looks at the furniture; its result goes in as
            // "otherwise", so standing at either kind of point is enough for a tick.
            var isHere = CheckCitizenEditItemActive(Home.charactor.defaultPoint, item._id,
                CheckCitizenEditItemActive(Home.charactor.furniturePoint, item._id, false));
            item.tick.SetActive(isHere);
            SetAvatorToFooter(isHere, item);
        }
    }

    void ListCitizens()
    {
        // Only the footer is cleared. The method runs while citizens is empty, so it has added no
        // rows to content yet.
        foreach (var old in footerContent.children.Where(child => child != citizenAvatorItem).ToList()) old.DestroyNow();
        for (var i = 0; i < Home.charactor.MAX_CHARACTOR_SPAWN; i++)
            Copy(citizenAvatorItem, footerContent).Get<BoxHomeCitizenAvatorItem>()!.Show(null, defaultTexture);
        foreach (var entry in ViewModel.Instance.inventory ?? [])
        {
            // Passes over what has no blueprint or no citizen address, and a citizen who is listed
            // already.
            if (DataCollection.GetItemById(entry.itemID) is not { properties.citizenData.itemAddress: { Length: > 0 } address } citizen
                || citizens.Exists(known => known.data?._id == citizen._id)) continue;
            citizens.Add(new() { itemName = citizen.name, count = entry.count });
            Copy(citizenEditItem, content).Get<BoxHomeCitizenEditItem>()!.Setup(this, citizen, address);
        }
        emptyText.owner.SetActive(citizens.Count == 0);
        emptyText.text = "BoxHome__citizen_noItem".Tr();
    }

    static SceneObject Copy(SceneObject template, SceneObject under)
    {
        var made = template.Clone(under);
        made.SetActive(true);
        return made;
    }

    /// <summary>
    /// Only the first child of a point is looked at, and points that are gone are skipped. A true
    /// "otherwise" settles it without a search.
    /// </summary>
    public static bool CheckCitizenEditItemActive(List<SceneObject> points, string? _id, bool otherwise)
        => otherwise || points.Exists(point => point.IsAlive()
            && point.children.FirstOrDefault()?.Get<BoxHomeCharactorObj>() is { } citizen && citizen._id == _id);

    /// <summary>Who is ticked takes the first free place; who leaves one frees it, and it goes to the end of the row.</summary>
    public void SetAvatorToFooter(bool chosen, BoxHomeCitizenEditItem item)
    {
        // Somebody who already has a place gets no second one, so Init can call this again for
        // each item. With places A, B and a free one, unticking A leaves B and two free ones, and
        // the next citizen lands right behind B.
        var own = Places.FirstOrDefault(place => place._id == item._id);
        if (chosen && own is null) Places.FirstOrDefault(place => !place.activeBool)?.Show(item._id, null);
        if (chosen || own is null) return;
        own.Show(null, defaultTexture);
        own.owner.SetParent(footerContent);
    }

    public List<mBoxHomeCitizenData> homeCharactorDatas
    {
        get
        {
            var chosen = Items.Where(item => item.tick.active);
            return [.. chosen.Select(item => new mBoxHomeCitizenData { itemID = item._id, data = new() { itemID = item._id } })];
        }
    }

    public void confrimBtnOnClick()
    {
        ResetCharactor(homeCharactorDatas);
        owner.SetActive(false);
    }

    /// <summary>
    /// The local room takes the list only in the callback, and the characters are set up after
    /// that, so that they can see the new list. The home may be gone by then, hence the check.
    /// </summary>
    public void ResetCharactor(List<mBoxHomeCitizenData> list)
    {
        var room = Home.GetRoomData(Home.selfData);
        ViewModel.Instance.SetBoxHomeCitizenData(room?.roomID, list, () =>
        {
            room?.citizenData = list;
            if (Home.IsAlive()) Home.charactor.SetupCharactor();
        });
    }

    public void BackBtnOnClick() => owner.SetActive(false);
}

public sealed class BoxHomeCitizenEditItem : Behaviour
{
    public SceneObject tick = null!;
    public CustomRawImage avator = null!;
    public Text nameText = null!;
    BoxHomeCitizenEditPanel _panel = null!;

    public string? _id { get; private set; }
    public string itemAddress { get; private set; } = "";

    public void Setup(BoxHomeCitizenEditPanel panel, mItemBlueprint citizen, string address)
    {
        (_panel, _id, itemAddress) = (panel, citizen._id, address);
        avator.SetItemImage(citizen);
        nameText.text = citizen.displayName.GetValue() ?? "";
    }

    /// <summary>In a full house somebody can only move out.</summary>
    public void OnClick()
    {
        // isFull is read before the tick changes. If three are allowed and three are ticked, a
        // click on one of them unticks it, and a click on a fourth leaves it unticked.
        tick.SetActive(!_panel.isFull && !tick.active);
        _panel.SetAvatorToFooter(tick.active, this);
    }
}

public sealed class BoxHomeCitizenAvatorItem : Behaviour
{
    public CustomRawImage avator = null!;
    public string _id { get; private set; } = "";
    /// <summary>
    /// An empty _id is the mark of a free place; Show turns null into it.
    /// </summary>
    public bool activeBool => _id != "";

    /// <summary>Nobody leaves the picture of a free place.</summary>
    public void Show(string? id, Picture? free)
    {
        _id = id ?? "";
        avator.ResetTexture();
        if (activeBool) avator.SetItemImage(DataCollection.GetItemById(id));
        else if (free is not null) avator.Show(free);
    }
}
