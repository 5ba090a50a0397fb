/*
 * Holds news articles as lists of blocks. mNews counts its blocks and finds its description by
 * their type, while mNewsContent adds layout to the localised text it inherits. Parsing a block
 * therefore fills the text part first and its own fields after it.
 */
namespace Streetlore;

public sealed class mNews : mRecord<mNews>
{
    public string? createdAt;
    [Required] public mLocaleText subject = null!;
    public string? link;
    public string? coverImage;
    public List<mNewsContent> content = [];
    public List<mRetailPointButton> buttonData = [];
    public string? fanCategory;
    public bool publicCheck;

    public int GetTextContentCount() => content.Count(block => block.IsText);
    public int GetImageContentCount() => content.Count(block => block.IsImage);
    /// <summary>
    /// The first text block in list order, in the player's language; null when the article has
    /// none.
    /// </summary>
    public string? GetDescription() => content?.Find(block => block.IsText)?.GetValue();
}

/// <summary>A block of an article: a text, or the address of a picture, for each language.</summary>
public sealed class mNewsContent : mLocaleText, IRecord
{
    public string? type;
    public int index;
    public string? image;
    public int fontSize;
    public string? color;
    public bool bold;
    public mCampaignIconData? actionData;

    public bool IsText => type == "text";
    public bool IsImage => type == "image";

    /// <summary>
    /// Hides the instance Parse of mLocaleText, which would read the text alone; this one makes a
    /// whole block through Fill.
    /// </summary>
    public static new mNewsContent Parse(JsonObject? dict) => KeyedValues.Record<mNewsContent>(dict);
    public static new List<mNewsContent> ParseAll(JsonList? list) => KeyedValues.Records<mNewsContent>(list);

    void IRecord.Fill(JsonObject dict)
    {
        // Take fills zh, en and the source of the other languages; without it GetValue would have
        // nothing to show.
        Take(dict);
        (type, index, image) = (dict.Get<string?>("type"), dict.Get<int>("index"), dict.Get<string?>("image"));
        (fontSize, color, bold) = (dict.Get<int>("fontSize"), dict.Get<string?>("color"), dict.Get<bool>("bold"));
        // Without the key actionData stays null, so check it before use.
        if (dict.ContainsKey("actionData")) actionData = mCampaignIconData.Parse(dict.Get<JsonObject>("actionData"));
    }
}
