/*
 * Turns campaign pages into the records that clients read. PageRecord writes a page in two forms
 * at once: data holds its texts and images as PageEntry objects made by EntryOf, and data2 holds
 * its blocks of whatever kind in a fuller shape. EntryOf nests a row of buttons in each entry, and
 * Membership gives the condition that an entry or a button may carry.
 */
using System.Text.Json.Serialization;

namespace Streetlore.Server;

/// <summary>A picture, a text or a button of a page, and where it leads, as clients read it.</summary>
sealed class PageEntry
{
    public string type = "", image = "", redirect = "", data = "", address = "", lang = "";
    public int index;
    public int flex = 1;
    public Both text = new("", "");
    public bool blockUI, close;
    /// <summary>
    /// These three are left out of the JSON when null, so an entry made without buttons, as in
    /// Leaf, has no row at all.
    /// </summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public IEnumerable<PageEntry>? row;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public object? condition;
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] public object? redirectCondition;
}

// The pages of campaigns, in the older form and in the newer one with blocks.
partial class WorldData
{
    /// <summary>
    /// The older form takes pages first, then blocks, and numbers them after the filter: of an
    /// image, a block of another kind and a text, the text gets index 1. A page without a place is
    /// hidden and lies at 0, 0.
    /// </summary>
    internal object PageRecord(CampaignPage page, DateTime day) => new
    {
        _id = "page-" + page.name,
        name = page.name,
        displayName = page.Both(),
        icon = Picture(page.model),
        createdAt = day,
        address = "",
        link = OurPage(page.link),
        type = "",
        minTutorialLevel = 0,
        maxTutorialLevel = 999_999,
        layoutData = new { x = page.at?[0] ?? 0, y = page.at?[1] ?? 0, hidden = page.at is null, disableCloseButton = false },
        data = page.pages.Concat(page.blocks).Where(block => block.type is BlockKind.text or BlockKind.image).Select(EntryOf),
        data2 = page.blocks.Select(block => new
        {
            type = block.type,
            image = PictureOf(block.model, block.code),
            text = block.Both(),
            textStyle = new { color = "", fontSize = 15, bold = block.bold },
            padding = block.height,
            catalogName = block.book,
            code = block.code,
            fromDate = block.from.Select(text => text.Both()),
            toDate = block.to.Select(text => text.Both()),
            images = block.images.Select(image => new
            {
                imageUrl = Picture(image.model),
                width = image.width,
                height = image.height,
                code = image.code,
            }),
        }),
    };

    /// <summary>What has a code and no picture shows its sticker.</summary>
    static string PictureOf(string model, string code) => model == "" && code != "" ? "stickers/" + code : Picture(model);

    /// <summary>
    /// A code makes the entry itself lead to "code", with that code as its data. Buttons count from
    /// 0 again in each block, and one that joins takes the member of its block, so it has no
    /// condition where the block has no member.
    /// </summary>
    PageEntry EntryOf(PageBlock block, int index) => new()
    {
        type = $"{block.type}",
        index = index,
        image = PictureOf(block.model, block.code),
        redirect = block.code == "" ? "" : "code",
        data = block.code,
        text = block.Both(),
        lang = $"{block.only}",
        condition = Membership(block.member),
        row = block.buttons.Select((button, i) => new PageEntry
        {
            type = "text",
            index = i,
            text = button.Both(),
            redirect = $"{button.open}",
            data = button.opensPage ? OurPage(button.data) : button.data,
            flex = button.width,
            condition = button.joins ? Membership(block.member) : null,
            redirectCondition = button.needsEmail is { } words ? new { type = "linkedEmail", popupText = words.Both() } : null,
        }),
    };

    /// <summary>
    /// Null for no member keeps the condition out of the JSON altogether.
    /// </summary>
    static object? Membership(PageMember? member) => member is null ? null : new
    {
        type = "member",
        merchantID = member.partner,
        recordName = member.record,
        image = Picture(member.model),
        popupTitle = member.form.Both(),
        successText = member.thanks.Both(),
    };
}
