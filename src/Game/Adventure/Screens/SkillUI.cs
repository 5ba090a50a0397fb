/*
 * Lists the player's stats under one heading per type, regrouped on each showing: the screen
 * passes each group to a section, and the section passes each stat to a row.
 */
namespace Streetlore;

/// <summary>What the player can do, by kind.</summary>
public sealed class SkillUI : BaseUI<SkillUI>
{
    public List<SkillListSection> skillListSections = [];

    public override void Show(float sec)
    {
        base.Show(sec);
        // Stats without data drop out here; the data! in the sections and rows below relies on it.
        var known = (ViewModel.Instance.stats ?? []).Where(stat => stat.data is not null);
        var kinds = known.GroupBy(stat => stat.data!.type, (_, stats) => stats.ToList()).ToList();
        WidgetList.Show(skillListSections, kinds, (section, stats) => section.Show(stats));
    }
}

public sealed class SkillListSection : Behaviour
{
    public Text titleText = null!;
    public List<SkillListItem> items = [];

    public void Show(List<mPlayerStat> stats)
    {
        // GroupBy makes no empty group, so stats[0] exists, and its type name fits the whole
        // section.
        titleText.text = stats[0].data!.typeName.GetValue() ?? "";
        WidgetList.Show(items, stats, (item, stat) => item.Show(stat));
    }
}

public sealed class SkillListItem : Behaviour
{
    public Text titleText = null!, valueText = null!;
    public CustomRawImage iconImage = null!;

    public void Show(mPlayerStat stat)
    {
        titleText.text = stat.data!.displayName.GetValue() ?? "";
        iconImage.SetAddressImage(stat.data.icon);
        valueText.text = $"{stat.points}";
    }
}
