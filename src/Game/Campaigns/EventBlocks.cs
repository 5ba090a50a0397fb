/*
 * Turns the blocks of an event page into rows of pictures and texts, and carries out a press on
 * them. EventBlocks.Show hides the rows it is given, grows both lists to the number needed and
 * hands each block to the first hidden row of its kind. A press runs through _OnPress, which asks
 * the block's condition, and then through Redirect; the row buttons of a picture take the same way
 * with their own data. Conditions answer through callbacks, so a picture first checks that it
 * still shows the same block.
 */
namespace Streetlore;

/// <summary>Pictures and texts in the order of a page.</summary>
public static class EventBlocks
{
    public static void Show(List<mCampaignIconData> blocks, List<EventDetailImage> images, List<EventDetailText> texts, float width)
    {
        // A hidden row counts as a free one below, so the rows of the last page must all be hidden
        // before any is handed out.
        WidgetList.HideAll(images);
        WidgetList.HideAll(texts);
        WidgetList.Grow(images, blocks.Count(block => block.IsImage));
        WidgetList.Grow(texts, blocks.Count(block => block.IsText));
        foreach (var (i, block) in blocks.Index())
        {
            // Finds the first free row. It is taken once its Show switches it on; a Show that did
            // not would let the next block overwrite it.
            EventDetailComponent? row = block.IsImage ? images.Find(image => !image.owner.active)
                : block.IsText ? texts.Find(text => !text.owner.active)
                : null;
            if (row is null) continue;
            // The parent stays the same and only the place among its children changes, so pictures
            // and texts mix in page order. The place is capped at the last child: with 3 children,
            // block 5 goes to place 2.
            row.owner.SetParent(row.owner.parent, Math.Min(i, row.owner.parent!.children.Count - 1));
            row.Show(block, width);
        }
    }
}

/// <summary>One block of a page, and where it leads. Some ways open only to members, or to those who can be written to.</summary>
public abstract class EventDetailComponent : Behaviour
{
    protected mCampaignIconData data { get; private set; } = null!;
    protected float width { get; private set; }

    public virtual void Show(mCampaignIconData data, float width)
    {
        (this.data, this.width) = (data, width);
        owner.SetActive(true);
    }

    public void OnPress() => _OnPress(data);
    /// <summary>
    /// The button's index is its position in GetRow, so this needs a block that has a row.
    /// </summary>
    public void OnPressRowButton(int index) => _OnPress(data.GetRow()![index]);

    public virtual void _OnPress(mCampaignIconData data)
    {
        // Without a condition the way is open at once. Otherwise the answer comes by callback, and
        // a player who does not meet it gets a popup whose button leads to linking an email.
        if (data.redirectCondition is not { } condition) Redirect(data);
        else condition.IsAchieved(met =>
        {
            if (met) Redirect(data);
            else Common.Popups?.ShowPopup(null, condition.popupText.GetValue(),
                [new("ok".Tr(), () => ProfileUI.Instance.OnPressLinkEmail())], true);
        });
    }

    public void Redirect(mCampaignIconData data)
    {
        // Linking a member takes its values from the condition and reports back through
        // AfterLinkMember; the other redirects pass the block's own data.
        if (data is { redirect: "linkMember", condition: { } member })
            Common.HandleRedirect(data.redirect, member.merchantID, member.recordName, member.popupTitle, member.successText,
                AfterLinkMember);
        else Common.HandleRedirect(data.redirect, data.data);
        if (!data.close) return;
        EventDetailUI.Here?.Hide(0.3f);
        EventDetailUI2.Here?.Hide(0.3f);
    }

    public virtual void AfterLinkMember() { }
}

/// <summary>A picture that may lead somewhere, with a second one over it for those who have been there.</summary>
public sealed class EventDetailImage : EventDetailComponent
{
    public CustomRawImage image = null!;
    public CustomRawImage? image2;
    public List<EventDetailImageRowButton> rowButtons = [];
    public bool canClick { get; private set; } = true;

    public override void Show(mCampaignIconData data, float width)
    {
        // Rows are used again for other blocks, so a lock left by an earlier one must be lifted.
        canClick = true;
        base.Show(data, width);
        image2?.owner.SetActive(false);
        if (data.address.NotEmpty()) image.SetAddressImage(data.address);
        else image.SetImageUrl(data.image);
        data.condition?.IsAchieved(met =>
        {
            // The row may have been given another block before the answer came, and that block
            // must not get this one's second picture. For the type "member" the picture also stops
            // taking presses.
            if (met && this.IsAlive() && this.data == data) ShowAchieved(data.condition.type == "member");
        });
        WidgetList.HideAll(rowButtons);
        if (rowButtons.Count > 0 && data.GetRow() is { } row)
            WidgetList.Show(rowButtons, [.. row.Index()], (zone, entry) =>
            {
                var (index, button) = entry;
                // A flex of 0 or less counts as 1, so that each zone keeps a share of the width.
                zone.Show(index, button.flex > 0 ? button.flex : 1, button.text?.GetValue(), OnPressRowButton);
            });
    }

    void ShowAchieved(bool isOver)
    {
        if (isOver) canClick = false;
        image2?.owner.SetActive(true);
        image2?.SetImageUrl(data.condition?.image);
    }

    /// <summary>
    /// Presses on the picture and on its row buttons both pass here, so canClick locks them
    /// together.
    /// </summary>
    public override void _OnPress(mCampaignIconData data) { if (canClick) base._OnPress(data); }
    public override void AfterLinkMember() => ShowAchieved(true);
}

/// <summary>A part of a picture with a way of its own.</summary>
public sealed class EventDetailImageRowButton : Behaviour
{
    public Text? text;
    CanvasRect layoutElement => rect;
    int index;
    Action<int>? onPress;

    public void Show(int index, int flex, string? words, Action<int> onPress)
    {
        (this.index, this.onPress) = (index, onPress);
        owner.SetActive(true);
        layoutElement.grow = flex;
        text?.Say(words, text.owner.parent);
    }

    public void OnPress() => onPress?.Invoke(index);
}

public sealed class EventDetailText : EventDetailComponent
{
    public Text text = null!;

    public override void Show(mCampaignIconData data, float width)
    {
        base.Show(data, width);
        // Turns a written backslash and n, two characters in the text, into a real line break.
        text.text = (data.text.GetValue() ?? "").Replace("\\n", "\n");
    }
}
