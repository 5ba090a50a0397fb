/*
 * Lets the player dress a star in a figure, a profile picture and a wallpaper, trying them on
 * before saving. Show notes what is worn as both origin and selected ids; a press changes a
 * selected id, and comparing the pairs tells whether there is anything to save. Saving runs as a
 * chain of callbacks: the player's record, the figure, the settings, then a refresh that closes
 * the screen, with steps skipped where nothing changed. Going back puts the worn things on the
 * stage again. The card types only draw an entry and report presses.
 */
namespace Streetlore;

/// <summary>
/// The wardrobe: which figure stands on the stage, and which picture and wallpaper belong to it. All of it is tried on at
/// once.
/// </summary>
public sealed class NewSuperFansEditAvatarUI : BaseUI<NewSuperFansEditAvatarUI>
{
    /// <summary>
    /// Default is the id of the made-up first card in both setting lists and means that no setting
    /// of the player's own is worn.
    /// </summary>
    const string Default = "default", DefaultWallpaper = "wallpapers/default";

    public CanvasRect rawImage = null!, bottomPanelRT = null!;
    public QimTabBar3 tabBar = null!;
    public UiObject virtualFigureGroup = null!, profileGroup = null!;
    public List<NewSuperFansEditAvatarFigureListItem> figureListItems = [];
    public List<NewSuperFansEditAvatarProfileListItem> profileListItems = [];
    public List<NewSuperFansEditAvatarWallpaperListItem> wallpaperListItems = [];
    public SceneObject noAvatarGroup = null!, wishHint = null!;
    public Text saveText = null!;
    public SuperFansNoFigureObject superFansNoFigureObject = null!;

    mSuperFans data = null!;
    mPlayerSuperFans playerSuperFans = null!;
    List<mSuperFansAvatar> allAvatars = [];
    List<mFansSetting> allProfilePics = [], allWallpapers = [];
    string originAvatarId = "", originProfileSettingID = "", originWallpaperSettingID = "";
    string selectedAvatarId = "", selectedProfileSettingID = "", selectedWallpaperSettingID = "";

    static ViewModel Model => ViewModel.Instance;
    bool IsAvatarNew => selectedAvatarId != originAvatarId;
    bool AreSettingsNew => selectedProfileSettingID != originProfileSettingID || selectedWallpaperSettingID != originWallpaperSettingID;

    public void Show(mSuperFans data)
    {
        // A star for whom the player has no record cannot be dressed, so the screen is not opened
        // and its fields stay as they were.
        if (Model.GetPlayerSuperFansByID(data._id) is not { } own) return;
        (this.data, playerSuperFans) = (data, own);
        Show(0.3f);
        FansSceneCore.Instance.SwitchStatusForFigureDisplay(FanPageState.Detail);
        Others(hide: true);
        SetupTabBar();
        OnPressTabBar(0);
        allAvatars = DataCollection.GetSuperFansAvatarsByFanId(data._id);
        // Builds the card for the usual look, so that it can be chosen like the others. It is put
        // first in its list, before the settings found for the star.
        mFansSetting Usual(string type, string? image) => new()
        {
            _id = Default,
            name = Default,
            type = type,
            image = image,
            asset = "",
            fanID = data._id,
            valid = true,
        };
        allProfilePics = [Usual("profile", data.images.FirstOrDefault()),
            .. DataCollection.GetSuperFansProfilePicsByFanId(data._id)];
        allWallpapers = [Usual("wallpaper", DefaultWallpaper), .. DataCollection.GetSuperFansWallpapersByFanId(data._id)];
        originAvatarId = selectedAvatarId = own.avatar?._id ?? "";
        // Without a worn picture the default card counts as worn. Origin and selected start equal,
        // so an untouched screen has nothing to save.
        originProfileSettingID = selectedProfileSettingID = own.profile?.data?._id ?? Default;
        originWallpaperSettingID = selectedWallpaperSettingID = own.wallpaper?.data?._id ?? Default;
        WidgetList.Show(figureListItems, allAvatars, (item, avatar) => item.Show(avatar, OnPressFigure));
        WidgetList.Show(profileListItems, allProfilePics, (item, setting) => item.Show(setting, OnPressProfile));
        WidgetList.Show(wallpaperListItems, allWallpapers, (item, setting) => item.Show(setting, OnPressWallpaper));
        noAvatarGroup.SetActive(allAvatars.Count == 0);
        // Must come after the lists are shown, because the cards clear their own mark in Show.
        Mark();
    }

    /// <summary>The figure keeps its room when the window is made lower.</summary>
    protected override void Frame() => bottomPanelRT.SetHeight(MathF.Max(250, Common.GetScreenSize().Y - rawImage.height + 40));

    /// <summary>
    /// Undoes what Show did to the rest: the stage goes back to its home state and the screens set
    /// aside return.
    /// </summary>
    public override void Hide(float sec)
    {
        base.Hide(sec);
        FansSceneCore.Here?.SwitchStatusForFigureDisplay(FanPageState.Home);
        Others(hide: false);
    }

    /// <summary>Only the stage is to be seen while the player chooses.</summary>
    static void Others(bool hide)
    {
        void One<T>() where T : BaseUI<T>
        {
            if (!BaseUI<T>.HasInstance) return;
            if (hide) BaseUI<T>.Instance.Hidden(0.3f);
            else BaseUI<T>.Instance.Display(0.3f);
        }
        One<NewSuperFansHomeUI>();
        One<SelectIconPanelUI>();
        One<NewSuperFansBrowseUI>();
        One<SuperFansMyListUI>();
        One<NewSuperFansDetailUI>();
        One<IconListUI>();
        One<SuperFansHomeMenuUI>();
    }

    void SetupTabBar() => tabBar.Show(
    [
        new("NewSuperFansEditAvatarUI__virtual_figure".Tr(), () => OnPressTabBar(0)),
        new("NewSuperFansEditAvatarUI__profile".Tr(), () => OnPressTabBar(1)),
    ]);

    void OnPressTabBar(int index)
    {
        var (shown, hidden) = index == 0 ? (virtualFigureGroup, profileGroup) : (profileGroup, virtualFigureGroup);
        shown.Show(0.3f);
        hidden.Hide(0.3f);
    }

    // ---- trying on

    void Mark()
    {
        // A selected figure that the player does not own is a wish. It can still be tried on and
        // sent with the save button, whose words change along with the hint.
        var wish = allAvatars.Find(avatar => avatar._id == selectedAvatarId && !avatar.IsOwned);
        if (wish is not null) superFansNoFigureObject.Show(wish);
        else superFansNoFigureObject.Hide();
        wishHint.SetActive(wish is not null);
        saveText.text = (wish is null ? "NewSuperFansEditAvatarUI__save" : "NewSuperFansEditAvatarUI__wish").Tr();
        // A widget out of use may have no data yet, so only active ones are compared.
        foreach (var item in figureListItems.Where(item => item.owner.active)) item.SetSelected(item.data._id == selectedAvatarId);
        foreach (var item in profileListItems.Where(item => item.owner.active)) item.SetSelected(item.data._id == selectedProfileSettingID);
        foreach (var item in wallpaperListItems.Where(item => item.owner.active))
            item.SetSelected(item.data._id == selectedWallpaperSettingID);
    }

    /// <summary>
    /// Takes the field by reference, so Mark already reads the new choice. Returns false when the
    /// selected card is pressed again, and the caller then leaves the stage alone.
    /// </summary>
    bool Choose(ref string selected, string? id)
    {
        if (selected == id) return false;
        selected = id ?? "";
        Mark();
        return true;
    }

    void OnPressFigure(NewSuperFansEditAvatarFigureListItem item)
    {
        if (Choose(ref selectedAvatarId, item.data._id)) Wear(data.GetImageUrl());
    }

    void OnPressProfile(NewSuperFansEditAvatarSettingListItem item)
    {
        if (Choose(ref selectedProfileSettingID, item.data._id)) Wear(item.data.image);
    }

    void OnPressWallpaper(NewSuperFansEditAvatarSettingListItem item)
    {
        // The default card has a picture for its own face, but the wallpaper is given an empty
        // name instead of it.
        if (Choose(ref selectedWallpaperSettingID, item.data._id))
            FansWallpaper.Instance.SetWallPaper(item.data._id == Default ? "" : item.data.image);
    }

    void Wear(string? picture) => FansSceneCore.Instance.ChangeAvatar(allAvatars.Find(avatar => avatar._id == selectedAvatarId), picture, false);

    /// <summary>Back without saving: the stage shows again what the player has.</summary>
    public override void OnPressBack()
    {
        if (IsAvatarNew || AreSettingsNew)
        {
            FansSceneCore.Instance.ChangeAvatar(playerSuperFans.avatar, data.GetImageUrl(), false);
            FansWallpaper.Instance.SetWallPaper(playerSuperFans.wallpaper?.data?.image);
        }
        base.OnPressBack();
    }

    // ---- saving, step by step

    public void OnPressSave()
    {
        if (!IsAvatarNew && !AreSettingsNew)
        {
            OnPressBack();
            return;
        }
        LoadingUI.Instance.Show(0.3f);
        // Show asked for a record too, but it is asked for again because the player's records may
        // have changed while the screen was open. Without one the star is started first.
        if (Model.GetPlayerSuperFansByID(data._id) is null) Model.StartSuperFans([data._id ?? ""], true, false, _ => SaveAvatar());
        else SaveAvatar();
    }

    void SaveAvatar()
    {
        if (!IsAvatarNew) SaveSettings();
        else Model.EditSuperFansAvatar(selectedAvatarId, playerSuperFans.avatarID, playerSuperFans.fanID ?? "", SaveSettings, false);
    }

    void SaveSettings()
    {
        if (!AreSettingsNew) Finish();
        else
        {
            var own = playerSuperFans.fansSettings ?? [];
            string[] worn = [selectedProfileSettingID, selectedWallpaperSettingID];
            // One flag for each setting in the player's record, in the same order as the ids sent
            // below. With P1, P2 and W1 owned, choosing P2 and the default wallpaper gives false,
            // true, false: the default id matches none of them, so W1 is not worn.
            var isWorn = own.ConvertAll(setting => worn.Contains(setting.fansSettingID));
            Model.UpdateSuperFansEquipSettings(own.ConvertAll(setting => setting._id ?? ""), isWorn, Finish);
        }
    }

    /// <summary>
    /// Hides directly instead of through OnPressBack, which would still see the selected ids differ
    /// from the origin ones and put the old look back on the stage.
    /// </summary>
    void Finish() => Model.RefreshSuperFans(() =>
    {
        LoadingUI.Here?.Hide(0.3f);
        if (this.IsAlive()) Hide(0.3f);
    });
}

/// <summary>A figure on its card.</summary>
public sealed class SuperFansAvatar : Behaviour
{
    public Image? boxImage;
    public CustomRawImage image = null!;
    public Text? nameText, amountText;
    public SceneObject? ownedIcon;
    Action? onPress;

    public void Show(mSuperFansAvatar data, Action? onPress, bool showOwnedIcon)
    {
        this.onPress = onPress;
        var isOwned = data.IsOwned;
        boxImage?.enabled = false;                          // an empty box would wait for its figure
        image.SetImageUrl(isOwned ? data.data?.ownedImage : data.data?.notOwnedImage, () => boxImage?.enabled = true);
        if (nameText is not null) nameText.text = data.DisplayName;
        if (amountText is not null) amountText.text = "x 1";
        ownedIcon?.SetActive(isOwned && showOwnedIcon);
    }

    /// <summary>The figure that a reward brings.</summary>
    public void Show(mReward data, Action? onPress, bool showOwnedIcon)
    {
        // A reward without a figure leaves the card as it was.
        if (data.avatarData is { } avatar) Show(avatar, onPress, showOwnedIcon);
    }

    public void OnPress() => onPress?.Invoke();
}

public sealed class NewSuperFansEditAvatarFigureListItem : Behaviour
{
    public SceneObject borderObject = null!;
    public SuperFansAvatar avatar = null!;
    Action<NewSuperFansEditAvatarFigureListItem>? onPress;

    public mSuperFansAvatar data { get; private set; } = null!;

    public void Show(mSuperFansAvatar data, Action<NewSuperFansEditAvatarFigureListItem> onPress)
    {
        (this.data, this.onPress) = (data, onPress);
        SetSelected(false);
        // The inner card gets no action, because this item handles the press and passes itself on.
        avatar.Show(data, null, true);
    }

    public void SetSelected(bool isSelected) => borderObject.SetActive(isSelected);
    public void OnPress() => onPress?.Invoke(this);
}

/// <summary>A picture or a wallpaper; a lock lies on those that are still to be won.</summary>
public abstract class NewSuperFansEditAvatarSettingListItem : Behaviour
{
    public CustomRawImage image = null!;
    public SceneObject borderObject = null!, lockObject = null!;
    Action<NewSuperFansEditAvatarSettingListItem>? onPress;

    public mFansSetting data { get; private set; } = null!;
    public bool isOwned { get; private set; }

    public void Show(mFansSetting data, Action<NewSuperFansEditAvatarSettingListItem> onPress)
    {
        (this.data, this.onPress, isOwned) = (data, onPress, data.IsOwned);
        image.SetImageUrl(data.image);
        SetSelected(false);
        lockObject.SetActive(!isOwned);
    }

    public void SetSelected(bool isSelected) => borderObject.SetActive(isSelected);
    /// <summary>
    /// A locked card does not answer, so unlike a figure it cannot be tried on. Ownership was read
    /// in Show, so a setting won later needs another Show.
    /// </summary>
    public void OnPress() { if (isOwned) onPress?.Invoke(this); }
}

/// <summary>
/// Adds nothing to its base; the separate type keeps picture cards and wallpaper cards apart in the
/// screen's lists.
/// </summary>
public sealed class NewSuperFansEditAvatarProfileListItem : NewSuperFansEditAvatarSettingListItem;
public sealed class NewSuperFansEditAvatarWallpaperListItem : NewSuperFansEditAvatarSettingListItem;
