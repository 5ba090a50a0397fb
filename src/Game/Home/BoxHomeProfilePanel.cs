/*
 * Shows whose room is open and offers what can be done there, and lists the homes in the address
 * book or found by code. Init of the profile panel fills it from the manager's shown room and then
 * sets the buttons for an owner or a visitor. Adding and removing go through the ViewModel, and
 * their callbacks update Home.fdRoomList, which both panels share. The address book builds one
 * item for each entry and gives it its go and delete actions. Callbacks check first that what they
 * change still exists.
 */
namespace Streetlore;

/// <summary>Whose room this is, and what one can do here.</summary>
public sealed class BoxHomeProfilePanel : Behaviour
{
    public SceneObject bookBtn = null!, switchRoomBtn = null!, idAddBtn = null!, idAddedBtn = null!;
    public SceneObject citizenAddBtn = null!, likedBtn = null!;
    /// <summary>What else belongs to one's own room.</summary>
    public SceneObject point = null!;
    public Button unlikeBtn = null!;
    public CustomRawImage avatarIcon = null!;
    public Text nameText = null!, idText = null!, likeText = null!, unLikeText = null!;
    bool fdBool, likeBool;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    static bool IsVisit => Home.stage == BoxHomeManager.stageType.visit;

    public void Init()
    {
        // Without a room the panel keeps what it showed before.
        if (Home.shownRoom is not { } room) return;
        avatarIcon.SetImageUrl(Home.self ? ViewModel.Instance.player?.profileImage : Home.visitData?.profile?.profileImage);
        nameText.text = (Home.self ? ViewModel.Instance.player?.name : room.name) ?? "";
        idText.text = room.code ?? "";
        likeText.text = unLikeText.text = $"{room.like}";
        SetUI(room.self);
        // Only a visitor gets further, so visitData has been set by the manager's Init.
        if (room.self) return;
        SetUIFd(Home.visitData!.friendID.NotEmpty());
        SetUILike(room.likeBool);
    }

    void SetUI(bool own)
    {
        foreach (var mine in (SceneObject[])[bookBtn, point, citizenAddBtn, switchRoomBtn]) mine.SetActive(own);
        // In someone else's room these are left to SetUIFd and SetUILike, which know which of each
        // pair to show.
        if (own) foreach (var others in (SceneObject[])[idAddBtn, idAddedBtn, likedBtn]) others.SetActive(false);
        if (own) unlikeBtn.owner.SetActive(true);
        // In one's own room the button stays visible but cannot be pressed, so it only shows the
        // number of likes.
        unlikeBtn.interactable = !own;
        Home.UI.SetUI(own ? "profile" : "visit");
    }

    void SetUIFd(bool fd)
    {
        fdBool = fd;
        idAddBtn.SetActive(!fd);
        idAddedBtn.SetActive(fd);
    }

    void SetUILike(bool like)
    {
        likeBool = like;
        unlikeBtn.owner.SetActive(!like);
        likedBtn.SetActive(like);
    }

    public void LikeBtnOnClick() { if (IsVisit) SetUILike(!likeBool); }

    /// <summary>The address book knows the number of the entry, which removing it needs.</summary>
    public void IdAddBtnOnClick()
    {
        if (!IsVisit || fdBool || Home.GetRoomData(Home.visitData) is not { } room) return;
        // The book is read again after adding, because only its entry carries the _id that
        // IdRemoveBtnOnClick sends.
        ViewModel.Instance.AddBoxHomeToAddressBook("room", room._id, room.playerID, () => ViewModel.Instance.GetBoxHomeAddressBook(book =>
        {
            if (!this.IsAlive()) return;
            Home.fdRoomList = BoxHomeTools.ToMBoxHomeFdData(book).connections;
            if (Home.GetRoomData(Home.visitData)?._id != room._id) return;      // gone on to another home meanwhile
            // visitData becomes the entry from the book, so the home can be removed again without
            // being visited anew.
            if (Home.fdRoomList.Find(known => known.room[0]._id == room._id) is { } kept) Home.visitData = kept;
            SetUIFd(true);
        }));
    }

    public void IdRemoveBtnOnClick()
    {
        if (!IsVisit || !fdBool || Home.visitData is not { } visit) return;
        ViewModel.Instance.RemoveBoxHomeToAddressBook("room", visit._id, () =>
        {
            if (!this.IsAlive()) return;
            // The entry leaves the list even if the player has gone on to another home; the
            // buttons change only if this one is still being visited.
            Home.fdRoomList.RemoveAll(known => known._id == visit._id);
            if (Home.visitData == visit) SetUIFd(false);
        });
    }

    public void BookBtnOnClick() => ViewModel.Instance.GetBoxHomeAddressBook(book =>
    {
        if (this.IsAlive()) Home.UI.addressBookPanel.Init(BoxHomeTools.ToMBoxHomeFdData(book), "BoxHome__addressbook_noItem");
    });

    public void CitizenAddBtnOnClick() => Home.UI.citizenEditPanel.Init();
    public void SwitchCamBtnOnClick() => Home.control.SwitchCam();
    public void TutorialBtnOnClick() => HomeOnboardingUI.Instance.Show();
    public void ToysBtnOnClick() => QimSceneTransitHandler.Instance.LoadIntoScene(SceneNames.Toys);

    public void SwitchHomeSpaceShip()
    {
        // Back to the first view before the next room comes.
        Home.control.viewCamIndex = 0;
        if (Home.selfData is not { } own || Home.data is not { } all) return;
        var place = own.room.FindIndex(room => room.roomID == Home.roomId);
        // Goes round: of three rooms the one at place 2 is followed by (2 + 1) % 3 = 0. A room
        // that is not among the player's own switches nothing.
        if (place >= 0) Home.SwitchSpaceShip(own.room[(place + 1) % own.room.Count].roomID, all);
    }
}

/// <summary>Homes that the player likes to visit.</summary>
public sealed class BoxHomeAddressBookPanel : Behaviour
{
    public Text titleText = null!, emptyText = null!;
    public SceneObject bookPanel = null!, searchPanel = null!, content = null!, addressBookItem = null!, backBtn = null!, cancelBtn = null!;
    public InputField searchInputField = null!;

    static BoxHomeManager Home => BoxHomeManager.Instance;

    protected override void Created() => titleText.text = "BoxHome__addressbook_title".Tr();

    public void Init(mBoxHomeFdsData list, string emptyKey)
    {
        // The template lies in the same parent and has to survive, as Add clones it.
        foreach (var old in content.children.Where(child => child != addressBookItem).ToList()) old.Destroy();
        emptyText.owner.SetActive(list.connections.Count == 0);
        emptyText.text = emptyKey.Tr();
        // The list must not be Home.fdRoomList itself, since Add changes that one during this
        // loop.
        foreach (var entry in list.connections) Add(entry);
        SetUI("book");
        owner.SetActive(true);
    }

    void Add(mBoxHomeFdData entry)
    {
        var item = addressBookItem.Clone(content).Get<BoxHomeAddressBookItem>()!;
        item.owner.SetActive(true);
        item.avatar.SetImageUrl(entry.profile?.profileImage);
        (item.nameText.text, item.idText.text) = (entry.room[0].name ?? "", entry.room[0].code ?? "");
        // Only an entry of the address book has a friendID. A home just found by code has none,
        // and so gets no delete button and stays out of fdRoomList.
        var isKept = entry.friendID.NotEmpty();
        item.deleteBtn.SetActive(isKept);
        item.go = () => Home.SwitchSpaceShip(entry.room[0].roomID, entry);
        if (!isKept) return;
        // Removed before it is added, so that showing the book again replaces an entry instead of
        // doubling it.
        Home.fdRoomList.RemoveAll(known => known._id == entry._id);
        Home.fdRoomList.Add(entry);
        item.delete = () => ViewModel.Instance.RemoveBoxHomeToAddressBook("room", entry._id, () =>
        {
            if (this.IsAlive()) Home.fdRoomList.RemoveAll(known => known._id == entry._id);
            // The list may have been built anew before the reply came, and this item destroyed
            // with the old rows.
            if (!item.IsAlive()) return;
            // Destroyed at once, because the next line looks at the children to see whether only
            // the template is left.
            item.owner.DestroyNow();
            emptyText.owner.SetActive(content.children.All(child => child == addressBookItem));
        });
    }

    public void SetUI(string type)
    {
        // Any other name changes nothing.
        if (type is not ("book" or "search")) return;
        bookPanel.SetActive(type == "book");
        searchPanel.SetActive(type == "search");
        if (type != "search") return;
        searchInputField.text = "";
        searchInputField.Focus();
    }

    public void SearchBtnOnClick() => SetUI("search");
    public void cancelBtnOnClick() => SetUI("book");
    public void BackBtnOnClick() => owner.SetActive(false);

    public void GoSearchBtnOnClick()
    {
        const string Nobody = "BoxHome__addressbook_search_noItem";
        var code = searchInputField.text;
        // Homes already in the book are found without a request, and keep their friendID and with
        // it their delete button.
        if (Home.fdRoomList.Find(known => known.room[0].code == code) is { } found)
        {
            Init(new() { connections = [found] }, Nobody);
            return;
        }
        ViewModel.Instance.GetBoxHomeByCode(code, reply =>
        {
            if (!this.IsAlive()) return;
            // A reply without a room, or with a room that has no code, counts as nobody found and
            // gives an empty list with its own text.
            var isHome = reply.room?.code.NotEmpty() == true;
            Init(new() { connections = isHome ? [new() { room = [reply.room!], profile = reply.profile }] : [] }, Nobody);
        });
    }
}

/// <summary>
/// Holds one row, whose actions come from the panel's Add. delete stays null for a home that is not
/// kept, and the click then does nothing.
/// </summary>
public sealed class BoxHomeAddressBookItem : Behaviour
{
    public CustomRawImage avatar = null!;
    public Text nameText = null!, idText = null!;
    public SceneObject deleteBtn = null!;
    public Action? delete { get; set; }
    public Action? go { get; set; }

    public void GoBtnOnClick() => go?.Invoke();
    public void DeleteBtnOnClick() => delete?.Invoke();
}
