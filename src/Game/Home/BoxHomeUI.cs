/*
 * Switches the home between looking, furnishing and visiting, and turns button presses into
 * saving, discarding or leaving. SetUI is the switch: it stores the stage on BoxHomeManager and
 * sets panels, cameras and walls to match, and the footer then reads that stage to decide what its
 * two buttons do. Leaving with unsaved changes goes through the confirm panel, which holds just
 * the two actions of its latest Init. Saving copies the layout out of the setup manager and moves
 * the saved state forward once the request succeeds. The song picker stands apart and is filled
 * when a piece with several tracks is touched.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What lies over the home: looking at it, furnishing it, visiting others.</summary>
public sealed class BoxHomeUI : Behaviour
{
    public static BoxHomeUI? Current { get; private set; }

    public BoxHomeFurnitureControl furnitureControl = null!;
    public BoxHomeProfilePanel profilePanel = null!;
    public BoxHomeItemEditPanel itemEditPanel = null!;
    public BoxHomeAddressBookPanel addressBookPanel = null!;
    public BoxHomeCitizenEditPanel citizenEditPanel = null!;
    public BoxHomeFooter footer = null!;
    public BoxHomeConfirmPanel confirmPanel = null!;
    public BoxHomePickMusicPanel pickMusicPanel = null!;

    protected override void Created() => Current = this;
    /// <summary>
    /// When a new home is created before the old one is destroyed, the old one must not wipe the
    /// newer reference.
    /// </summary>
    protected override void Destroyed() { if (Current == this) Current = null; }

    public void Init() => profilePanel.Init();

    /// <summary>
    /// The name must match a stageType member, case included. With an unknown name the address book
    /// and citizen panels still close, but the stage and everything else stay as they were.
    /// </summary>
    public void SetUI(string type)
    {
        addressBookPanel.owner.SetActive(false);
        citizenEditPanel.owner.SetActive(false);
        if (!Enum.TryParse<BoxHomeManager.stageType>(type, out var stage)) return;
        var home = BoxHomeManager.Instance;
        home.stage = stage;
        var isEdit = stage == BoxHomeManager.stageType.edit;
        profilePanel.owner.SetActive(!isEdit);
        itemEditPanel.owner.SetActive(isEdit);
        footer.Show(stage);
        var (cameras, wall) = (home.spaceShip!.control, home.spaceShip.wall);
        cameras.profileCam.SetActive(!isEdit);
        cameras.camTransform.SetActive(isEdit);
        if (isEdit)
        {
            wall.SetWallA(1, 1, 1, 1, 1);
            wall.SetWall(false, true, true, false, false);
            itemEditPanel.HideInventory();
            itemEditPanel.SetMoveGpUI(PieceButtons.close, default);
        }
        else
        {
            wall.SetWall(true, true, true, true, true);
            home.control.ShowView();
            BoxHomeInventoryUI.Here?.Close();
        }
        // A visit leaves the character as the caller has set it.
        if (stage != BoxHomeManager.stageType.visit) home.charactor.CharactorActive(!isEdit);
    }
}

/// <summary>Two buttons that always mean what the moment needs.</summary>
public sealed class BoxHomeFooter : Behaviour
{
    /// <summary>The button stands right above what lies at the bottom: the tabs, or the edge of the bag.</summary>
    const float AboveTabs = 106, AboveBag = 146;

    public SceneObject confirmBtn = null!, navigation = null!;
    public Text confirmText = null!;
    BoxHomeManager manager = null!;

    /// <summary>
    /// Has to run before either button is pressed, as both handlers read manager. Calling it again
    /// changes nothing.
    /// </summary>
    public void Init() => manager ??= BoxHomeManager.Instance;

    public void Show(BoxHomeManager.stageType stage)
    {
        confirmBtn.SetActive(stage != BoxHomeManager.stageType.visit);
        confirmBtn.rect!.anchoredPosition = new(0, stage == BoxHomeManager.stageType.edit ? AboveBag : AboveTabs);
        confirmText.text = (stage == BoxHomeManager.stageType.edit ? "complete" : "edit").Tr();
        navigation.SetActive(stage != BoxHomeManager.stageType.edit);
    }

    public void CloseBtnOnClick()
    {
        switch (manager.stage)
        {
            case BoxHomeManager.stageType.profile:
                Ask("BoxHome__exit", () =>
                {
                    LoadingUI2.Instance.Show(0.3f);
                    QimSceneTransitHandler.Instance.LoadIntoLastScene();
                });
                break;
            case BoxHomeManager.stageType.visit:
                manager.self = true;
                // Without own data there is no room to switch to, and only the flag changes.
                if (manager.selfData is { } own) manager.SwitchSpaceShip(manager.selfRoomId, own);
                break;
            case BoxHomeManager.stageType.edit:
                // The lists are compared pair by pair, so the same pieces in another order count
                // as a change. A piece still being dragged counts at its old place, because its
                // data is written when the drag ends.
                if (manager.setup.CheckSelfData()) BackToSelf();
                else Ask("BoxHome__edit_back", BackToSelf);
                break;
        }
    }

    /// <summary>
    /// The key is a stem: "BoxHome__exit" looks up "BoxHome__exit_title" and
    /// "BoxHome__exit_content". Cancel only hides the panel, while the confirmed action has to hide
    /// it itself if the scene goes on.
    /// </summary>
    void Ask(string key, Action confirmed)
    {
        var panel = manager.UI.confirmPanel;
        panel.Init((key + "_title").Tr(), (key + "_content").Tr(), "cancel".Tr(), "ok".Tr(), panel.Hide, confirmed);
    }

    /// <summary>As if nothing had been moved.</summary>
    public void BackToSelf()
    {
        manager.self = true;
        manager.UI.profilePanel.Init();
        // Rebuilds the room from copies of the saved pieces, so later edits leave the saved state
        // untouched. It also drops whatever was selected.
        manager.setup.LoadSelfData();
        manager.UI.confirmPanel.Hide();
        manager.control.SetSpaceShipWallByViewCamIndex();
    }

    public void ConfirmBtnOnClick()
    {
        // If saving fails, this acts like the close button: the stage is still edit, so changes
        // lead to the question whether to discard them.
        if (manager.stage == BoxHomeManager.stageType.edit) Save(manager.UI.footer.CloseBtnOnClick);
        else manager.UI.itemEditPanel.Init();
    }

    /// <summary>Keeps the room as it stands now, and goes back to looking at it.</summary>
    internal static void Save(Action? onError)
    {
        var home = BoxHomeManager.Instance;
        // Must come before the layout is built: a carried piece is set down here, and only then
        // does its data hold the new place.
        home.setup.LetGo();
        var (room, layout) = (home.GetRoomData(home.selfData), BoxHomeTools.GetmBoxHomeFurnitureData(home.setup.homeObjDatas));
        ViewModel.Instance.SetBoxHomeFurnitureData(room?.roomID, layout, () =>
        {
            // The answer may arrive after the home is gone.
            if (!home.IsAlive()) return;
            room?.furnitureData = layout;
            home.self = true;
            home.UI.profilePanel.Init();
            home.charactor.SetupCharactor();
            // From here on CheckSelfData compares with the room as it is now.
            home.setup.SaveSelfData();
        }, onError);
    }
}

/// <summary>Asks in front of everything else. Whoever asks also hides it.</summary>
public sealed class BoxHomeConfirmPanel : Behaviour
{
    public SceneObject cancelBtn = null!;
    public Text TitleText = null!, contentText = null!, confirmText = null!, cancelText = null!;
    Action? cancelOnClick, confirmOnClick;

    SceneObject panel => owner;

    /// <summary>
    /// A null or empty cancel text makes a notice with a single button.
    /// </summary>
    public void Init(string title, string content, string? cancel, string confirm, Action? cancelAction, Action? confirmAction)
    {
        TitleText.text = title;
        contentText.text = content;
        cancelText.text = cancel ?? "";
        confirmText.text = confirm;
        cancelBtn.SetActive(cancel.NotEmpty());
        // The parent of the confirm text must carry a KeyButton, or this fails before the panel is
        // shown.
        confirmText.owner.parent!.Get<KeyButton>()!.leadsOn = cancel.IsEmpty();
        (cancelOnClick, confirmOnClick) = (cancelAction, confirmAction);
        BoxHomeManager.Instance.UI.itemEditPanel.HideInventory();
        BoxHomeInventoryUI.Here?.Hidden(0.3f);              // it lies above the question, and would go on furnishing
        panel.SetActive(true);
    }

    public void Hide()
    {
        // Asked before the panel is switched off, so the bag returns only if a question was really
        // open; BackToSelf also calls this when nothing was asked.
        if (panel.active) BoxHomeInventoryUI.Here?.Display(0.3f);
        panel.SetActive(false);
    }
    public void CancelBtnOnClick() => cancelOnClick?.Invoke();
    public void ConfirmBtnOnClick() => confirmOnClick?.Invoke();
}

/// <summary>The songs of a piece that plays more than one.</summary>
public sealed class BoxHomePickMusicPanel : Behaviour
{
    public SceneObject musicButtonContent = null!, musicButtonTemplate = null!;
    readonly List<HomePickMusicButton> musicButtons = [];

    public void SetupMusicButtons(List<TrackData> tracks, FurnitureObj piece)
    {
        ClearMusicButtons();
        foreach (var track in tracks)
        {
            var button = musicButtonTemplate.Clone(musicButtonContent).Get<HomePickMusicButton>()!;
            button.owner.SetActive(true);
            // The count before adding serves as the index, so three tracks get 0, 1 and 2.
            button.Setup(musicButtons.Count, track, this, piece);
            musicButtons.Add(button);
        }
        owner.SetActive(true);
    }

    void ClearMusicButtons()
    {
        // The old buttons go first, otherwise the songs of the last piece would stay in the list
        // and the numbering would not restart at 0.
        foreach (var button in musicButtons) button.owner.Destroy();
        musicButtons.Clear();
    }

    public void Close() => owner.SetActive(false);
    public void MusicButtonClick(int id, TrackData track) => Log.Note($"{id} {track.trackName}");
}

/// <summary>
/// One song in the picker. Setup has to run before a click, since it supplies the track, panel and
/// piece that OnClick uses.
/// </summary>
public sealed class HomePickMusicButton : Behaviour
{
    public Text trackName = null!;
    public int id { get; private set; }
    TrackData trackData = null!;
    BoxHomePickMusicPanel panel = null!;
    FurnitureObj obj = null!;

    public void Setup(int id, TrackData track, BoxHomePickMusicPanel panel, FurnitureObj piece)
    {
        this.id = id;
        trackData = track;
        this.panel = panel;
        obj = piece;
        trackName.text = track.trackName?.ContentTr() ?? "";
    }

    public void OnClick()
    {
        panel.MusicButtonClick(id, trackData);
        // Marks the piece as playing, so that the next touch on it stops the music instead of
        // starting the first track again.
        obj.isPlaying = true;
        obj.Play(trackData);
        panel.Close();
    }
}

/// <summary>Writes the words of a key into a text that has its own way with them.</summary>
public sealed class SetLocalizetionStr : Behaviour
{
    public string text = "";

    /// <summary>
    /// Writes once, at creation, and only where a LocalizationText and a Text sit on the same
    /// object; changing the key later has no effect.
    /// </summary>
    protected override void Created()
    {
        if (owner.Get<LocalizationText>() is not null && owner.Get<Text>() is { } shown) shown.text = text.Tr();
    }
}
