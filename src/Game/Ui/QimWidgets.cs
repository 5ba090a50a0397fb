using SkiaSharp;

namespace Streetlore;

/// <summary>The parts of a panel that slides up: screens read them.</summary>
public class QimPanel : Behaviour
{
    public UiObject? overlay;
    public UiObject panelContent = null!;
    public List<ClickReactUIObject> slideDownAreas = [];
}

public enum QimButtonAnimationType { Scale }

/// <summary>A button whose picture and words tell whether it is chosen.</summary>
public class QimButton : Behaviour
{
    /// <summary>Every button gives way under the finger; there is no other way yet.</summary>
    public QimButtonAnimationType buttonAnimationType;
    public bool horizontalFit, verticalFit;
    public Text? text;
    public Picture? normalSprite, selectedSprite;
    public string normalTextColor = "", selectedTextColor = "";

    protected override void Created() => UpdateLayout();

    public void UpdateLayout()
    {
        owner.GetOrAdd<Button>();
        rect.FitContent(horizontalFit, verticalFit);
    }

    public virtual void SetEnabled(bool on)
    {
        if (owner.Get<Button>() is { } button) button.enabled = on;
    }

    public void SetSelectedSprite(bool selected)
    {
        if ((selected ? selectedSprite ?? normalSprite : normalSprite) is { } picture && owner.Get<Image>() is { } image)
            image.picture = picture;
        var color = selected && selectedTextColor != "" ? selectedTextColor : normalTextColor;
        if (text is not null && color != "") text.color = color.HexToColor();
    }
}

/// <summary>The main button of a page: sunny while it can be pressed, grey while not.</summary>
public class QimButton5 : QimButton
{
    public Image bg = null!;

    public override void SetEnabled(bool on)
    {
        base.SetEnabled(on);
        bg.color = on ? new SKColor(244, 185, 29) : new SKColor(118, 118, 118);
        if (text is not null) text.color = SKColors.White.WithAlpha(on ? (byte)255 : (byte)127);
    }
}

public enum QimColor
{
    None, V2NotUsedBasicWhite_F8, V1Text, White_F8, V1PrimaryColor, V1PrimaryV2, V2GradientGrey, V1Grey, V1White, V2NotUsedBasicBlack19,
    V1SecondaryV2, V1MainColor, V1DarkGray, V1Secondary, V1SecondaryV3, V2BackgroundPanel, V2PrimaryV2, V2PrimaryColor, V2Text, V2Secondary,
    V2TagColourGreyNormal, V2PrimaryV3, V2SecondaryV2, V2GreyLighter, V2PrimaryLight, V2GreyNormal, V2PrimaryLight2, V2Primary,
    MainPrimary1, MainGradientRed,
}

public static class QimColors
{
    static readonly uint[] Table =
    [
        0xFFFFFF, 0xF8F8F8, 0x333333, 0xF8F8F8, 0x267DA1, 0x176180, 0xE0E0E0, 0xCCCCCC, 0xFFFFFF, 0x191919,
        0xE7A800, 0xE9E8E6, 0x333333, 0xF4B91D, 0x54C3E7, 0xEAF5FF, 0x176180, 0x267DA1, 0x333333, 0xF4B91D,
        0x767676, 0x54C3E7, 0xE7A800, 0xD0D0D0, 0x267DA1, 0x767676, 0xA8DCE7, 0x176180, 0x176180,
    ];

    /// <param name="opacity">In percent. Entries without a colour of their own are black, whatever it says.</param>
    public static SKColor GetColor(this QimColor entry, byte opacity = 100)
        => (int)entry >= 0 && (int)entry < Table.Length ? new SKColor(0xFF000000 | Table[(int)entry])
            .WithAlpha((byte)(opacity * 255 / 100)) : SKColors.Black;
}

public enum CustomColor { White, Red }

public static class CustomColorsExtensions
{
    public static SKColor GetColor(this CustomColor color) => color == CustomColor.Red ? new(0xED, 0x33, 0x26) : SKColors.White;
}
