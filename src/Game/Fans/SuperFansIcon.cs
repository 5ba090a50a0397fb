/*
 * Shows a star as an icon that can be pressed and marked, as a row around that icon, and as the
 * base of the screens that list them. A row passes its press to its screen, which opens the detail
 * page or, with isFromRegister set, adds the star to SelectIconPanelUI or removes it. The panel
 * answers through OnAddedIcon and OnRemovedIcon, and these mark the icons. A subclass supplies
 * Icons and calls Listen before InitRow, which reads isFromRegister.
 */
namespace Streetlore;

/// <summary>The face of a star, wherever stars are listed.</summary>
public class SuperFansIcon : Behaviour
{
    public CustomRawImage? groupImage;
    public CustomRawImage image = null!;
    public Text? nameText;
    public SceneObject? selectedBorder;
    public Action<SuperFansIcon>? onPress;

    public mSuperFans data { get; private set; } = null!;
    public bool isSelected { get; protected set; }

    /// <summary>
    /// Leaves isSelected as it was, so an icon shown again for another star keeps its old mark
    /// until SetSelected is called, as InitRow does.
    /// </summary>
    public virtual void Show(mSuperFans data, Action<SuperFansIcon>? onPress)
    {
        (this.data, this.onPress) = (data, onPress);
        owner.SetActive(true);
        groupImage?.owner.SetActive(data.GroupImageUrl != "");
        if (data.GroupImageUrl != "") groupImage?.SetImageUrl(data.GroupImageUrl);
        image.SetImageUrl(data.GetImageUrl());
        if (nameText is not null) nameText.text = data.DisplayName.Tr();
        UpdateSelectedBorder();
    }

    public void SetSelected(bool isSelected)
    {
        if (this.isSelected == isSelected) return;
        this.isSelected = isSelected;
        UpdateSelectedBorder();
    }

    public void UpdateSelectedBorder() => selectedBorder?.SetActive(isSelected);
    public void OnPress() => onPress?.Invoke(this);
}

/// <summary>A row with a star: to follow at once, or to pick while the first ones are chosen.</summary>
public class SuperFansRow : ListItem
{
    public SuperFansIcon superFansIcon = null!;
    public SuperFansBookmarkButton bookmarkButton = null!;
    Action<SuperFansRow>? onPress;

    public mSuperFans data { get; private set; } = null!;

    public void Show(mSuperFans data, bool withBookmarkButton, Action<SuperFansRow>? onPress)
    {
        (this.data, this.onPress) = (data, onPress);
        Show();
        // The icon gets no action of its own; the row takes the press and reports itself.
        superFansIcon.Show(data, null);
        if (withBookmarkButton) bookmarkButton.Show(data);
        else bookmarkButton.owner.SetActive(false);
    }

    public void OnPress() => onPress?.Invoke(this);
}

public sealed class IconListListItem : SuperFansRow;
public sealed class SuperFansIconRow : SuperFansRow;

/// <summary>
/// A screen that lists stars. While the player chooses the first ones, what is pressed goes into the tray below, and
/// every list that is open shows it as picked.
/// </summary>
public abstract class SuperFansListUI<T> : FollowingUI<T> where T : SuperFansListUI<T>
{
    public SceneObject selectIconPanelUISpacing = null!;
    protected bool isFromRegister;

    protected void Listen(bool isFromRegister)
    {
        this.isFromRegister = isFromRegister;
        selectIconPanelUISpacing.SetActive(isFromRegister);
        if (isFromRegister) SelectIconPanelUI.Instance.AddCallback(OnAddedIcon, OnRemovedIcon);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        // Delegates are equal when target and method are, so these two names stand for what Listen
        // registered; lambdas would not. Here may be null, and then there is nothing to leave.
        SelectIconPanelUI.Here?.RemoveCallback(OnAddedIcon, OnRemovedIcon);
    }

    public void OnAddedIcon(mSuperFans data) => Mark(data, true);
    public void OnRemovedIcon(mSuperFans data) => Mark(data, false);

    void Mark(mSuperFans data, bool isSelected)
    {
        // Stars match by name, not by reference, so two active icons of one star both change.
        // isActive is tested first because an icon not yet shown may hold no data.
        foreach (var icon in Icons)
            if (icon.owner.isActive && icon.data.name == data.name) icon.SetSelected(isSelected);
    }

    protected abstract IEnumerable<SuperFansIcon> Icons { get; }

    protected static void PickOrDrop(SuperFansIcon icon)
    {
        // Changes only the panel. The icon's own mark follows through the callbacks, which keeps
        // other icons of the same star in step.
        if (icon.isSelected) SelectIconPanelUI.Instance.Remove(icon.data);
        else SelectIconPanelUI.Instance.Add(icon.data);
    }

    // ---- for those with rows

    protected void InitRow(SceneObject item, mSuperFans fans)
    {
        var row = item.Get<SuperFansRow>()!;
        row.Show(fans, !isFromRegister, OnPressRow);
        // Outside the choice this is false without touching the panel, and it clears a mark left
        // from an earlier use of the row.
        row.superFansIcon.SetSelected(isFromRegister && SelectIconPanelUI.Instance.IsSelected(fans));
    }

    void OnPressRow(SuperFansRow row)
    {
        if (isFromRegister) PickOrDrop(row.superFansIcon);
        else NewSuperFansDetailUI.Instance.Show(row.data);
    }
}
