/*
 * Runs the panels that lie over the home; they share their state through BoxHomeManager: stage,
 * self, selfData, visitData and fdRoomList. BoxHomeProfilePanel.Init picks whose room to show by
 * Home.self and then calls BoxHomeUI.SetUI, which stores the stage and switches panels, cameras
 * and walls, so self has to be set before Init. The footer reads the stage to decide whether its
 * buttons leave, ask, save or start furnishing. Layouts and citizens go out through ViewModel, and
 * the local room data follows only in the reply. The address book, citizen and music panels fill
 * their lists with WidgetList, and their items call back into the panel or the manager.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What lies over the home: looking at it, furnishing it, visiting others.</summary>
public sealed class BoxHomeUI : Behaviour
{
    public static BoxHomeUI? Current { get; private set; }

    public BoxHomeProfilePanel profilePanel = null!;
    public BoxHomeItemEditPanel itemEditPanel = null!;
    public BoxHomeAddressBookPanel addressBookPanel = null!;
    public BoxHomeCitizenEditPanel citizenEditPanel = null!;
    public BoxHomeFooter footer = null!;
    public BoxHomeConfirmPanel confirmPanel = null!;
    public BoxHomePickMusicPanel? pickMusicPanel;

    protected override void Created() => Current = this;
    /// <summary>
    /// Cleared only while it still points here: if a newer UI was created before this one went,
    /// Current already belongs to that one and must stay.
    /// </summary>
    protected override void Destroyed() { if (Current == this) Current = null; }

    public void Init() => profilePanel.Init();

    /// <summary>
    /// Takes the name of a stageType. Both side panels close before the name is read, so a name
    /// that is no stage closes them and changes nothing else.
    /// </summary>
    public void SetUI(string type)
    {
        addressBookPanel.owner.SetActive(false);
        citizenEditPanel.owner.SetActive(false);
        // The match minds upper and lower case: "edit" is a stage, "Edit" is not.
        if (!Enum.TryParse<BoxHomeManager.stageType>(type, out var stage)) return;
        var home = BoxHomeManager.Instance;
        home.stage = stage;
        var isEdit = stage == BoxHomeManager.stageType.edit;
        profilePanel.owner.SetActive(!isEdit);
        itemEditPanel.owner.SetActive(isEdit);
        footer.Show(stage);
        // Without a room the stage and the panels still change; only cameras and walls are passed
        // over.
        if (home.spaceShip is { } room)
        {
            room.control.profileCam.SetActive(!isEdit);
            room.control.camTransform.SetActive(isEdit);
            room.wall.SetWallA(1, 1, 1, 1, 1);
            if (isEdit) room.wall.SetWall(false, true, true, false, false);
            else home.control.SetSpaceShipWallByViewCamIndex();
        }
        // Close and not Hide, because Hide only lowers the inventory and leaves its edge in view,
        // which is wanted while furnishing but not afterwards.
        if (!isEdit && BoxHomeInventoryUI.HasInstance) BoxHomeInventoryUI.Instance.Close();
        if (isEdit)
        {
            itemEditPanel.HideInventory();
            itemEditPanel.SetMoveGpUI("close", null);
        }
        // Switches the places, and with them whoever was put there: off while furnishing, on in
        // the profile. A visit leaves them as they are.
        if (stage != BoxHomeManager.stageType.visit) home.charactor.CharactorActive(!isEdit);
    }
}

/// <summary>Two buttons that always mean what the moment needs.</summary>
public sealed class BoxHomeFooter : Behaviour
{
    public SceneObject confirmBtn = null!, navigation = null!;
    public Text confirmText = null!;

    static BoxHomeManager Home => BoxHomeManager.Instance;

    /// <summary>
    /// A visitor gets no confirm button, and while furnishing the navigation is gone, so that the
    /// ways out are the two footer buttons.
    /// </summary>
    public void Show(BoxHomeManager.stageType stage)
    {
        confirmBtn.SetActive(stage != BoxHomeManager.stageType.visit);
        confirmText.text = (stage == BoxHomeManager.stageType.edit ? "complete" : "edit").Tr();
        navigation.SetActive(stage != BoxHomeManager.stageType.edit);
    }

    /// <summary>
    /// Leaves the present stage: from the profile to the last scene after a question, from a visit
    /// to the player's own room, from furnishing back to the profile. ConfirmBtnOnClick also hands
    /// this method to Save as its error action; as the stage is then still edit, a failed save ends
    /// in the last case.
    /// </summary>
    public void CloseBtnOnClick()
    {
        var ask = Home.UI.confirmPanel;
        switch (Home.stage)
        {
            case BoxHomeManager.stageType.profile:
                ask.Ask("BoxHome__exit_title".Tr(), "BoxHome__exit_content".Tr(), "cancel".Tr(), "ok".Tr(), QimSceneTransitHandler.Instance.LoadIntoLastScene);
                break;
            case BoxHomeManager.stageType.visit:
                Home.self = true;
                if (Home.selfData is { } own) Home.SwitchSpaceShip(Home.selfRoomId, own);
                break;
            default:
                // A yes from CheckSelfData goes back at once; otherwise the player is asked first,
                // since BackToSelf loads the kept copy over the present layout.
                if (Home.setup.CheckSelfData()) BackToSelf();
                else ask.Ask("BoxHome__edit_back_title".Tr(), "BoxHome__edit_back_content".Tr(), "cancel".Tr(), "ok".Tr(), BackToSelf);
                break;
        }
    }

    /// <summary>As if nothing had been moved.</summary>
    public void BackToSelf()
    {
        // Has to come before Init, which reads it to choose between the player's data and the
        // visited one, and between the stages "profile" and "visit".
        Home.self = true;
        Home.UI.profilePanel.Init();
        Home.setup.LoadSelfData();
        Home.control.ShowView();
    }

    public void ConfirmBtnOnClick()
    {
        if (Home.stage == BoxHomeManager.stageType.edit) Save(Home.setup.homeObjDatas, CloseBtnOnClick);
        else Home.UI.itemEditPanel.Init();
    }

    /// <summary>
    /// Converts the layout once, sends it, and uses that same list as the room's local data when
    /// the server agrees. Until then neither the room data nor the copy to go back to is touched
    /// here, so onError can still return to the older state.
    /// </summary>
    internal static void Save(List<BoxHomeObjData> layout, Action? onError)
    {
        var room = Home.GetRoomData(Home.selfData);
        var saved = BoxHomeTools.GetmBoxHomeFurnitureData(layout);
        ViewModel.Instance.SetBoxHomeFurnitureData(room?.roomID, saved, () =>
        {
            // The reply may come after the home has been left; then there is nothing here to
            // update.
            if (!Home.IsAlive()) return;
            if (room is not null) room.furnitureData = saved;
            Home.self = true;
            Home.setup.SaveSelfData();
            // Leaves the edit stage before SetupCharactor runs, because the citizens' places are
            // switched on at its end only if the stage is no longer edit.
            Home.UI.profilePanel.Init();
            Home.control.ShowView();
            Home.charactor.SetupCharactor();
        }, onError);
    }
}

/// <summary>Asks in front of everything else. It hides when one of its buttons has been pressed.</summary>
public sealed class BoxHomeConfirmPanel : Behaviour
{
    public SceneObject cancelBtn = null!;
    public Text TitleText = null!, contentText = null!, confirmText = null!, cancelText = null!;
    Action? _confirmed;

    /// <summary>
    /// Replaces whatever was asked before, together with its action. An empty cancel text hides
    /// that button, which leaves a message that can only be confirmed.
    /// </summary>
    public void Ask(string title, string content, string cancel, string confirm, Action? confirmed)
    {
        _confirmed = confirmed;
        (TitleText.text, contentText.text, cancelText.text, confirmText.text) = (title, content, cancel, confirm);
        cancelBtn.SetActive(cancel != "");
        owner.SetActive(true);
    }

    public void CancelBtnOnClick() => owner.SetActive(false);

    public void ConfirmBtnOnClick()
    {
        // Hides first, so that an action which asks the next question finds its panel still open
        // afterwards.
        owner.SetActive(false);
        _confirmed?.Invoke();
    }
}

/// <summary>Whose room this is, and what one can do here.</summary>
public sealed class BoxHomeProfilePanel : Behaviour
{
    public SceneObject bookBtn = null!, switchRoomBtn = null!, idAddBtn = null!, idAddedBtn = null!, toysBtn = null!, citizenAddBtn = null!, unlikeBtn = null!, likedBtn = null!;
    public CustomRawImage avatarIcon = null!;
    public Text nameText = null!, idText = null!, likeText = null!, unLikeText = null!;
    bool fdBool, likeBool;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    static bool IsVisit => Home.stage == BoxHomeManager.stageType.visit;

    /// <summary>
    /// Without room data it returns before anything is changed, the stage included. Otherwise it
    /// puts the buttons into the state for one's own home, and for a visit then sets the address
    /// book and like buttons from the visited data.
    /// </summary>
    public void Init()
    {
        var room = Home.GetRoomData(Home.self ? Home.selfData : Home.visitData);
        if (room is null) return;
        avatarIcon.SetImageUrl(Home.self ? ViewModel.Instance.player?.profileImage : Home.visitData?.profile?.profileImage);
        nameText.text = (Home.self ? ViewModel.Instance.player?.name : room.name) ?? "";
        idText.text = room.code ?? "";
        likeText.text = unLikeText.text = $"{room.like}";
        foreach (var own in (SceneObject[])[bookBtn, citizenAddBtn, switchRoomBtn, toysBtn]) own.SetActive(Home.self);
        foreach (var other in (SceneObject[])[idAddBtn, idAddedBtn, likedBtn]) other.SetActive(false);
        unlikeBtn.SetActive(true);
        Home.UI.SetUI(Home.self ? "profile" : "visit");
        if (Home.self) return;
        // An entry from the address book carries a friendID; one found on the server by its code
        // is built without it and so counts as not yet kept.
        SetUIFd(Home.visitData!.friendID.NotEmpty());
        SetUILike(room.likeBool);
    }

    void SetUIFd(bool isKept)
    {
        fdBool = isKept;
        idAddBtn.SetActive(!isKept);
        idAddedBtn.SetActive(isKept);
    }

    void SetUILike(bool isLiked)
    {
        likeBool = isLiked;
        unlikeBtn.SetActive(!isLiked);
        likedBtn.SetActive(isLiked);
    }

    public void LikeBtnOnClick() { if (IsVisit) SetUILike(!likeBool); }

    /// <summary>The address book knows its number, which removing needs.</summary>
    public void IdAddBtnOnClick()
    {
        if (!IsVisit || fdBool || Home.GetRoomData(Home.visitData) is not { } room) return;
        // Two requests, one after the other: the first adds the room, the second fetches the book
        // again. The entry with the same room then becomes visitData, because IdRemoveBtnOnClick
        // sends the _id of the entry and not that of the room. The buttons change only after the
        // second reply.
        ViewModel.Instance.AddBoxHomeToAddressBook("room", room._id, room.playerID, () => ViewModel.Instance.GetBoxHomeAddressBook(book =>
        {
            Home.fdRoomList = BoxHomeTools.ToMBoxHomeFdData(book).connections;
            if (Home.fdRoomList.Find(known => known.room[0]._id == room._id) is { } kept) Home.visitData = kept;
            SetUIFd(true);
        }));
    }

    public void IdRemoveBtnOnClick()
    {
        // Holds on to the entry in a local, so the reply removes the one that was asked for even
        // if visitData has changed meanwhile.
        if (!IsVisit || !fdBool || Home.visitData is not { } visit) return;
        ViewModel.Instance.RemoveBoxHomeToAddressBook("room", visit._id, () =>
        {
            Home.fdRoomList.RemoveAll(known => known._id == visit._id);
            SetUIFd(false);
        });
    }

    public void BookBtnOnClick() => ViewModel.Instance.GetBoxHomeAddressBook(book => Home.UI.addressBookPanel.Init(BoxHomeTools.ToMBoxHomeFdData(book), "BoxHome__addressbook_noItem"));
    public void CitizenAddBtnOnClick() => Home.UI.citizenEditPanel.Init();
    public void SwitchCamBtnOnClick() => Home.control.SwitchCam();
    public void TutorialBtnOnClick() => HomeOnboardingUI.Instance.Show();
    public void ToysBtnOnClick() => QimSceneTransitHandler.Instance.LoadIntoScene("InHomeScene");

    public void SwitchHomeSpaceShip()
    {
        Home.control.viewCamIndex = 0;
        if (Home.selfData is not { room: { Count: > 0 } rooms } own) return;
        // Goes round in a circle: with three rooms, place 2 leads to (2 + 1) % 3 = 0, the first. A
        // single room leads to itself, and a room that is not in the list (-1) leads nowhere.
        var place = rooms.FindIndex(room => room.roomID == Home.roomId);
        if (place >= 0) Home.SwitchSpaceShip(rooms[(place + 1) % rooms.Count].roomID, own);
    }
}

/// <summary>Homes that the player likes to visit.</summary>
public sealed class BoxHomeAddressBookPanel : Behaviour
{
    public Text emptyText = null!;
    public SceneObject bookPanel = null!, searchPanel = null!;
    public List<BoxHomeAddressBookItem> items = [];
    public InputField searchInputField = null!;

    static BoxHomeManager Home => BoxHomeManager.Instance;

    /// <summary>
    /// Shows the whole book as well as search results. Entries with a friendID replace their older
    /// namesakes by _id in Home.fdRoomList, so none stands there twice; others are only shown. The
    /// list passed in must not be fdRoomList itself, as that is changed while this one is being
    /// walked through.
    /// </summary>
    public void Init(mBoxHomeFdsData list, string emptyKey)
    {
        foreach (var kept in list.connections.Where(entry => entry.friendID.NotEmpty()))
        {
            Home.fdRoomList.RemoveAll(known => known._id == kept._id);
            Home.fdRoomList.Add(kept);
        }
        emptyText.owner.SetActive(list.connections.Count == 0);
        emptyText.text = emptyKey.Tr();
        WidgetList.Show(items, list.connections, (item, entry) => item.Show(entry));
        SetUI("book");
        owner.SetActive(true);
    }

    public void SetUI(string type)
    {
        bookPanel.SetActive(type == "book");
        searchPanel.SetActive(type == "search");
        if (type == "search") searchInputField.text = "";
    }

    public void SearchBtnOnClick() => SetUI("search");
    public void cancelBtnOnClick() => SetUI("book");
    public void BackBtnOnClick() => owner.SetActive(false);

    public void GoSearchBtnOnClick()
    {
        const string Nobody = "BoxHome__addressbook_search_noItem";
        var code = searchInputField.text;
        // Known homes are searched first, which saves a request and keeps the friendID, and with
        // it the delete button.
        if (Home.fdRoomList.Find(known => known.room[0].code == code) is { } found) Init(new() { connections = [found] }, Nobody);
        else ViewModel.Instance.GetBoxHomeByCode(code, reply => Init(new() { connections = reply.room?.code.NotEmpty() == true ? [new() { room = [reply.room], profile = reply.profile }] : [] }, Nobody));
    }
}

public sealed class BoxHomeAddressBookItem : Behaviour
{
    public CustomRawImage avatar = null!;
    public Text nameText = null!, idText = null!;
    public SceneObject deleteBtn = null!;
    mBoxHomeFdData data = null!;

    public void Show(mBoxHomeFdData data)
    {
        this.data = data;
        owner.SetActive(true);
        avatar.SetImageUrl(data.profile?.profileImage);
        (nameText.text, idText.text) = (data.room[0].name ?? "", data.room[0].code ?? "");
        deleteBtn.SetActive(data.friendID.NotEmpty());
    }

    /// <summary>
    /// Relies on each entry having at least one room, as Show does; the first one is the home that
    /// is visited.
    /// </summary>
    public void GoBtnOnClick() => BoxHomeManager.Instance.SwitchSpaceShip(data.room[0].roomID, data);

    public void DeleteBtnOnClick() => ViewModel.Instance.RemoveBoxHomeToAddressBook("room", data._id, () =>
    {
        BoxHomeManager.Instance.fdRoomList.RemoveAll(known => known._id == data._id);
        // The item may be gone when the reply comes, but the shared list has to lose the entry
        // either way.
        if (this.IsAlive()) owner.SetActive(false);
    });
}

/// <summary>Who lives here: tick them, and they move in.</summary>
public sealed class BoxHomeCitizenEditPanel : Behaviour
{
    public Text emptyText = null!;
    public List<BoxHomeCitizenEditItem> items = [];
    public List<BoxHomeCitizenAvatorItem> slots = [];

    static BoxHomeManager Home => BoxHomeManager.Instance;
    /// <summary>
    /// Ids in the order in which they were ticked, which is also the order of the slots. Items and
    /// slots keep no choice of their own and are drawn anew from this list.
    /// </summary>
    readonly List<string> _chosen = [];

    public void Init()
    {
        // Only items with a model address count, since a citizen is loaded from there. The same
        // citizen in several inventory entries is listed once.
        var owned = (ViewModel.Instance.inventory ?? []).Select(entry => DataCollection.GetItemById(entry.itemID)).Where(item => item?.properties?.citizenData?.itemAddress.NotEmpty() == true).DistinctBy(item => item!._id).ToList();
        emptyText.owner.SetActive(owned.Count == 0);
        _chosen.Clear();
        _chosen.AddRange(owned.Select(item => item!._id!).Where(Home.charactor.IsHere));
        // Gives the items their panel and id, which UpdateLayout needs to set the ticks.
        WidgetList.Show(items, owned, (item, citizen) => item.Show(citizen!, this));
        UpdateLayout();
        owner.SetActive(true);
    }

    public bool IsChosen(string? id) => id is not null && _chosen.Contains(id);

    /// <summary>In a full house somebody can only move out.</summary>
    public void Toggle(string id)
    {
        // Remove does the unticking and tells whether there was anything to untick; only if not,
        // and if there is room, the id is added. With a limit of 4 and four chosen, a fifth is
        // ignored, while pressing a chosen one leaves three.
        if (!_chosen.Remove(id) && _chosen.Count < Home.charactor.MAX_CHARACTOR_SPAWN) _chosen.Add(id);
        UpdateLayout();
    }

    void UpdateLayout()
    {
        foreach (var item in items) item.UpdateLayout();
        // Draws as many slots as there may be citizens. With two chosen and a limit of 4, the
        // first two get an id and the others null, which shows them empty.
        WidgetList.Show(slots, Enumerable.Range(0, Home.charactor.MAX_CHARACTOR_SPAWN).ToList(), (slot, i) => slot.Show(_chosen.ElementAtOrDefault(i)));
    }

    /// <summary>
    /// Builds a new list at each call, in the order of the items and not of ticking. Hidden items
    /// are left out because they keep the _id they last showed.
    /// </summary>
    public List<mBoxHomeCitizenData> homeCharactorDatas => items.Where(item => item.owner.active && IsChosen(item._id)).Select(item => new mBoxHomeCitizenData { itemID = item._id, data = new() { itemID = item._id } }).ToList();

    public void confrimBtnOnClick()
    {
        var (room, list) = (Home.GetRoomData(Home.selfData), homeCharactorDatas);
        ViewModel.Instance.SetBoxHomeCitizenData(room?.roomID, list, () =>
        {
            // Comes before SetupCharactor, which reads the citizens from the room data. It is done
            // even if the home has been left, so that the data agrees with what was sent.
            if (room is not null) room.citizenData = list;
            if (Home.IsAlive()) Home.charactor.SetupCharactor();
        });
        owner.SetActive(false);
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

    public void Show(mItemBlueprint citizen, BoxHomeCitizenEditPanel panel)
    {
        (_id, _panel) = (citizen._id, panel);
        owner.SetActive(true);
        avator.SetItemImage(citizen);
        nameText.text = citizen.displayName.GetValue() ?? "";
    }

    public void UpdateLayout() => tick.SetActive(_panel.IsChosen(_id));
    /// <summary>
    /// Only asks the panel, which may refuse in a full house; the tick follows when the panel calls
    /// UpdateLayout.
    /// </summary>
    public void OnClick() { if (_id is not null) _panel.Toggle(_id); }
}

public sealed class BoxHomeCitizenAvatorItem : Behaviour
{
    public CustomRawImage avator = null!;

    public void Show(string? id)
    {
        owner.SetActive(true);
        avator.owner.SetActive(id is not null);
        if (id is not null) avator.SetItemImage(DataCollection.GetItemById(id));
    }
}

/// <summary>The songs of a piece that plays more than one.</summary>
public sealed class BoxHomePickMusicPanel : Behaviour
{
    public List<HomePickMusicButton> musicButtons = [];

    public void SetupMusicButtons(List<TrackData> tracks, FurnitureObj piece)
    {
        WidgetList.Show(musicButtons, tracks, (button, track) => button.Setup(track, this, piece));
        owner.SetActive(true);
    }

    public void Close() => owner.SetActive(false);
}

public sealed class HomePickMusicButton : Behaviour
{
    public Text trackName = null!;
    TrackData trackData = null!;
    BoxHomePickMusicPanel panel = null!;
    FurnitureObj obj = null!;

    public void Setup(TrackData track, BoxHomePickMusicPanel panel, FurnitureObj piece)
    {
        (trackData, this.panel, obj) = (track, panel, piece);
        owner.SetActive(true);
        trackName.text = track.trackName ?? "";
    }

    public void OnClick()
    {
        // A path wins over an address name, as in FurnitureObj.Play. A track with neither starts
        // nothing, and the panel closes all the same.
        if (trackData.trackPath.NotEmpty()) BoxHomeManager.Instance.PlayHomeMusicByPath(trackData.trackPath!, obj);
        else if (trackData.addressName.NotEmpty()) BoxHomeManager.Instance.PlayHomeMusicByAddressable(trackData.addressName!, obj);
        panel.Close();
    }
}
