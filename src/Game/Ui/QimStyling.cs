using System.Globalization;
using SkiaSharp;

namespace Streetlore;

// Design values that data and templates give by name, turned into how a widget looks.

public enum QimImageType { Image, RawImage, CustomRawImage, RoundedImage }

/// <summary>An image in a colour of the palette. There is one kind of image here: it takes pictures and round corners alike.</summary>
public class QimImage : Behaviour
{
    public QimImageType imageType;
    public QimColor color;
    public string hexColor = "";
    public byte colorOpacity = 100;

    protected override void Created() => UpdateLayout();

    public void UpdateLayout()
    {
        if (imageType == QimImageType.CustomRawImage) owner.GetOrAdd<CustomRawImage>();
        else this.RemoveComponent<CustomRawImage>();
        owner.GetOrAdd<Image>().color = hexColor == "" ? color.GetColor(colorOpacity) : hexColor.HexToColor(colorOpacity);
    }
}

public enum QimFont { NeueHelvetica, Inter, NotoSansHK, Barlow }

public enum QimFontStyle
{
    Bold, ExtraBold, SemiBold, Black, Condensed, Extended, Heavy, Light, ExtraLight, Medium, Roman, Thin, Regular,
    CondensedBlack, CondensedBold, ExtendedObl, BlackExtObl,
}

/// <summary>A label in a style of the design. Every family leads to the one typeface that has both languages.</summary>
public class QimText : Behaviour
{
    public QimFont font;
    public QimFontStyle fontStyle = QimFontStyle.Roman;
    public int fontSize = 12;
    public QimColor color = QimColor.V1Text;
    public string hexColor = "";
    public byte colorOpacity = 100;
    public bool localized, horizontalFit, verticalFit;

    protected override void Created() => UpdateLayout();

    public void UpdateLayout()
    {
        var text = owner.GetOrAdd<Text>();
        UpdateFont(text);
        text.fontSize = fontSize;
        text.color = hexColor == "" ? color.GetColor(colorOpacity) : hexColor.HexToColor(colorOpacity);
        if (localized) owner.GetOrAdd<LocalizationText>();
        else this.RemoveComponent<LocalizationText>();
        rect.FitContent(horizontalFit, verticalFit);
    }

    public void UpdateFont(Text text) => text.bold = new FontFace($"Fonts/{Families.ElementAtOrDefault((int)font)}{fontStyle}").isBold;

    static readonly string[] Families = ["HelveticaNeue-", "Inter-", "NotoSansHK-", "Barlow-"];
}

/// <summary>
/// A cut of a typeface by its address, such as "Fonts/Inter-SemiBold". All families lead to the one that has both languages.
/// </summary>
public sealed record FontFace(string address)
{
    public bool isBold => address.Split('-')[^1] is var style && (style.Contains("Bold") || style.Contains("Black") || style == "Heavy");
}

public enum QimShadowType { V2ShadowPanel, V2ShadowButton, V2ShadowDialogCharacter, Text, ShadowNormal, CardShadow }

/// <summary>One of the soft shadows of the design, below an image.</summary>
public class QimShadow : Behaviour
{
    /// <summary>Down and aside: 5.6 units in all.</summary>
    const float Slanted = 3.96f;

    public QimShadowType shadowType;

    protected override void Enabled() => UpdateLayout();
    protected override void Disabled() { if (owner.Get<Image>() is { } image) image.shadow = default; }

    public void UpdateLayout()
    {
        if (owner.Get<Image>() is not { } image) return;
        image.shadow = shadowType switch
        {
            QimShadowType.V2ShadowPanel => new(8, 2, 0.2f),
            QimShadowType.V2ShadowButton => new(4, 4, 0.2f),
            QimShadowType.V2ShadowDialogCharacter => new(4, Slanted, 0.25f),
            QimShadowType.Text => new(4, 0, 0.66f),
            QimShadowType.ShadowNormal => new(8, 2, 0.4f),
            QimShadowType.CardShadow => new(10, 0, 0.1f),
            _ => image.shadow,
        };
        image.shadowAside = shadowType == QimShadowType.V2ShadowDialogCharacter ? Slanted : 0;
    }
}

/// <summary>Mixes two colours down its image, in place of the image's own.</summary>
public class GradientUIObject : Behaviour
{
    public SKColor topColor = SKColors.White, bottomColor = SKColors.Black;

    protected override void Enabled() { if (owner.Get<Image>() is { } image) image.fade = [topColor, bottomColor]; }
    protected override void Disabled() { if (owner.Get<Image>() is { } image) image.fade = []; }
}

/// <summary>An image in one of the plain colours.</summary>
public class ImageHelper : Behaviour
{
    public enum ImageType { Image, RoundedImage }

    public ImageType type;
    public CustomColor customColor;
    public Picture? sprite;
    public float alpha = 1;

    protected override void Created() => UpdateLayout();

    public void UpdateLayout()
    {
        var image = owner.GetOrAdd<Image>();
        if (type == ImageType.Image) image.radius = default;
        (image.picture, image.color) = (sprite, customColor.GetColor().WithAlpha((byte)(Math.Clamp(alpha, 0, 1) * 255)));
    }
}

/// <summary>Dresses a label by a style block as design tools write it.</summary>
public class TextHelper : Behaviour
{
    public enum TextType { Normal, LocaleText, Custom }

    public TextType type;
    public string text = "", fontFamily = "", fontWeight = "", fontStyle = "", fontSize = "", lineHeight = "",
        letterSpacing = "", figmaCssStyle = "";
    public SKColor? color;

    protected override void Created() => UpdateLayout();

    public void UpdateLayout()
    {
        var label = owner.GetOrAdd<Text>();
        if (type != TextType.Custom) label.text = type == TextType.Normal ? text : text.Tr();
        foreach (var line in figmaCssStyle.Split('\n', StringSplitOptions.TrimEntries))
            if (line.Replace(": ", ":").Split(':') is [var name, var value]) Read(name, value.EndsWith(';') ? value[..^1] : value);
        if (fontStyle == "normal") label.bold = false;
        if (int.TryParse(fontSize, CultureInfo.InvariantCulture, out var size)) label.fontSize = size;
        if (fontFamily != "" && fontWeight != "")
            label.bold = Common.GetFont(fontFamily.Replace("'", "").Replace("\"", ""), fontWeight).isBold;
        if (color is { } ink) label.color = ink;
    }

    void Read(string name, string value)
    {
        switch (name)
        {
            case "font-style": fontStyle = value; break;
            case "font-family": fontFamily = value; break;
            case "font-weight": fontWeight = value; break;
            case "font-size": fontSize = value.Replace("px", ""); break;
            case "line-height": lineHeight = value; break;
            case "letter-spacing": letterSpacing = value; break;
            case "color": color = ReadColor(value); break;
        }
    }

    /// <summary>"#333333", "rgb(51, 51, 51)" or "rgba(51, 51, 51, 0.5)"; none for anything else.</summary>
    static SKColor? ReadColor(string text)
    {
        if (text.TrimStart('#') is { Length: 6 or 8 } hex && hex.All(char.IsAsciiHexDigit)) return hex.HexToColor();
        var parts = text.Replace("rgba(", "").Replace("rgb(", "").Replace(")", "").Replace(" ", "").Split(',');
        if (parts.Length < 3) return null;
        var alpha = 1f;
        if (byte.TryParse(parts[0], out var red) && byte.TryParse(parts[1], out var green) && byte.TryParse(parts[2], out var blue)
            && (parts.Length < 4 || float.TryParse(parts[3], CultureInfo.InvariantCulture, out alpha)))
            return new(red, green, blue, (byte)(Math.Clamp(alpha, 0, 1) * 255));
        Log.Warn($"\"{text}\" is no colour.");
        return null;
    }
}
