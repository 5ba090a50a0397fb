/*
 * Shows a fixed list of ten equal sample rows. Created sets up the list view once, Show then fills
 * it, and each row writes the same fixed word as its name.
 */
namespace Streetlore;

/// <summary>A plain list of equal rows, to try out how a row looks.</summary>
public sealed class SuperFansCheckUI : BaseUI<SuperFansCheckUI>
{
    const int Rows = 10;

    public QimListView listView = null!;

    protected override void Created()
    {
        base.Created();
        listView.Setup(false, true);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        listView.Show(Rows, nameof(SuperFansCheckListItem), 343, 92, (_, item) => item.Get<SuperFansCheckListItem>()!.Show());
    }
}

public sealed class SuperFansCheckListItem : ListItem
{
    public Image image = null!;
    public Text nameText = null!;

    public override void Show()
    {
        base.Show();
        nameText.text = "NAME";
    }
}
