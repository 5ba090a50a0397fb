namespace Streetlore;

/// <summary>One of those in the tray, with its number.</summary>
public sealed class SelectIconPanelSuperFansIcon : SuperFansIcon
{
    public Text numberText = null!;

    public override void Show(mSuperFans data, Action<SuperFansIcon>? onPress)
    {
        isSelected = true;
        base.Show(data, onPress);
    }

    public void SetNumberText(string text) => numberText.text = text;
    public void OnPressRemove() => SelectIconPanelUI.Instance.Remove(data);
}

/// <summary>The tray at the bottom with the first stars that a player picks. It outlives the screens that they were picked in.</summary>
public sealed class SelectIconPanelUI : BaseSlideUpUI<SelectIconPanelUI>
{
    public List<SelectIconPanelSuperFansIcon> superFansIcons = [];
    public ScrollView scrollRect = null!;

    readonly List<mSuperFans> selectedIcons = [];
    readonly List<Action<mSuperFans>> onAdded = [], onRemoved = [];

    public IReadOnlyList<mSuperFans> selected => selectedIcons;

    /// <summary>Makes it ready; it comes up with the first star. The link that opened the game may name some.</summary>
    public void Show(bool handleDeepLink)
    {
        autoRelease = false;
        if (!handleDeepLink || DeepLinkService.handledDeeplink) return;
        foreach (var fans in FansInLink(DeepLinkService.GetAbsoluteURL())) Add(fans);
    }

    /// <summary>
    /// "redirect,afterLoginOrRegister," and then any number of "redirect,bookmarkIcons,ID" with bars between them, as it
    /// is or as a parameter of a web address. Whatever else stands there is for others.
    /// </summary>
    public static IEnumerable<mSuperFans> FansInLink(string link)
    {
        if (link.StartsWith("http")) link = Common.GetQueryParam(link, "code") ?? Common.GetQueryParam(link, "c") ?? link;
        if (link.Split(',', 3) is not ["redirect", "afterLoginOrRegister", var items]) return [];
        return from item in items.Split(items.Contains("%7C") ? "%7C" : "|")
               let parts = item.Split(',')
               where parts is ["redirect", "bookmarkIcons", _, ..]
               let fans = DataCollection.GetSuperFansById(parts[2])
               where fans is not null
               select fans;
    }

    public void Add(mSuperFans data)
    {
        if (selectedIcons.Contains(data)) return;
        selectedIcons.Add(data);
        UpdateLayout();
        Common.Delay(0, () => { if (scrollRect.IsAlive()) scrollRect.progress = 1; });
        foreach (var tell in onAdded.ToArray()) tell(data);
        if (selectedIcons.Count == 1) Show(0.3f);
    }

    public void Remove(mSuperFans data)
    {
        if (!selectedIcons.Remove(data)) return;
        UpdateLayout();
        foreach (var tell in onRemoved.ToArray()) tell(data);
        if (selectedIcons.Count == 0) Hide(0.3f);
    }

    public bool IsSelected(mSuperFans data) => selectedIcons.Contains(data);

    public void AddCallback(Action<mSuperFans> onAdded, Action<mSuperFans> onRemoved)
    {
        this.onAdded.Add(onAdded);
        this.onRemoved.Add(onRemoved);
    }

    public void RemoveCallback(Action<mSuperFans> onAdded, Action<mSuperFans> onRemoved)
    {
        this.onAdded.RemoveAll(known => known == onAdded);
        this.onRemoved.RemoveAll(known => known == onRemoved);
    }

    void UpdateLayout() => WidgetList.Show(superFansIcons, selectedIcons, (icon, fans) =>
    {
        icon.Show(fans, null);
        icon.SetNumberText($"{selectedIcons.IndexOf(fans) + 1}");
    });

    // ---- following them

    public void OnPressOK()
    {
        if (selectedIcons.Count == 0)
        {
            NewPopupUI.Instance.Show(null, "SuperFansBrowseUI__select_at_least_one_icon".Tr(), "Generic__confirm".Tr(),
                () => NewPopupUI.Instance.Hide(0.3f), false);
            return;
        }
        LoadingUI.Instance.Show(0.3f);
        var ids = selectedIcons.ConvertAll(fans => fans._id ?? "");
        ViewModel.Instance.StartSuperFans(ids, false, _ => BookmarkSuperFans(ids));
    }

    void BookmarkSuperFans(List<string> ids)
    {
        var model = ViewModel.Instance;
        model.BookmarkSuperFans(ids, true, _ => model.RefreshShops(() =>
        {
            LoadingUI.Here?.Hide(0.3f);
            NewPopupUI.Instance.Show("SuperFansBrowseUI__select_success_popup_title".Tr(),
                "SuperFansBrowseUI__select_success_popup_content".Tr(), "Generic__done".Tr(), () =>
            {
                NewPopupUI.Instance.Hide(0.3f);
                SearchIconUI.Here?.Hide(0.3f);
                NewSuperFansBrowseUI.Here?.Hide(0.3f);
                IconListUI.Here?.Hide(0.3f);
                ToHomePage();
            }, false);
        }));
    }

    void ToHomePage()
    {
        autoRelease = true;
        Hide(0.3f);
        // the player may have gone elsewhere
        if (SuperFansSceneController.HasInstance) SuperFansSceneController.Instance.ShowHomePage();
    }
}
