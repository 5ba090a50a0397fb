using SkiaSharp;

namespace Streetlore;

/// <summary>Which part of a picture that is too high stays.</summary>
public enum CropType { center, bottom }

// Colours and pictures that stand for kinds, and work on pictures.
partial class CustomExtensions
{
    public static SKColor GetColor(this Item.Type type) => type switch
    {
        Item.Type.Magic => new(0xFFBC3315),
        Item.Type.Food => new(0xFFF4B91D),
        Item.Type.Material => new(0xFF8A784D),
        _ => new(0xFF54C4E7),
    };

    public static SKColor GetColor(this AdventureStage.Type type) => new(0xFF267DA1);

    public static Picture? GetIcon(this Item.Type type) => Assets.Find<Picture>($"Items/TypeIcons/{type}");
    public static Picture? GetIcon(this AdventureStage.Type type) => Assets.Find<Picture>($"StageIcon/stage_icon_{type}");

    public static Picture? GetSlotBackgroundImage(this Item.CardRarity rarity) => Of(rarity, "Items/SlotRarityBackgrounds", "Empty");
    public static Picture? GetCardBackgroundImage(this Item.CardRarity rarity) => Of(rarity, "Cards/Backgrounds");
    public static Picture? GetCardDetailBackgroundImage(this Item.CardRarity rarity) => Of(rarity, "Cards/DetailBackgrounds");
    public static Picture? GetRarityIcon(this Item.CardRarity rarity) => Of(rarity, "Cards/RarityIcons");
    public static Picture? GetCardRarityIcon(this Item.CardRarity rarity) => Of(rarity, "Cards/CardRarityIcons");

    static Picture? Of(Item.CardRarity rarity, string folder, string otherwise = nameof(Item.CardRarity.E))
        => Assets.Find<Picture>($"{folder}/{rarity}") ?? Assets.Find<Picture>($"{folder}/{otherwise}");

    // ---- pixels

    public static Picture ResizeTexture2D(this Picture texture, int width, int height) => texture.Resized(width, height);

    /// <summary>A part as a picture of its own, measured from the lower left.</summary>
    /// <param name="autoRelease">The whole one is no longer needed.</param>
    public static Picture CropTexture2D(this Picture texture, int x, int y, int w, int h, bool autoRelease)
    {
        var part = texture.Part(x, y, w, h);
        if (autoRelease) texture.Release();
        return part;
    }

    public static Picture CropTexture2D(this Picture texture, mRect rect, bool autoRelease)
        => texture.CropTexture2D((int)rect.x, (int)rect.y, (int)rect.w, (int)rect.h, autoRelease);

    /// <summary>The largest part whose width is so many times its height.</summary>
    public static Picture CropTexture2D(this Picture texture, float ratio, bool autoRelease, CropType anchor = CropType.center)
    {
        int width = (int)texture.width, height = (int)texture.height;
        if (ratio < width / (float)height)
        {
            var w = (int)MathF.Floor(height * ratio);
            return texture.CropTexture2D((width - w) / 2, 0, w, height, autoRelease);
        }
        var h = (int)MathF.Floor(width / ratio);
        var y = anchor == CropType.center ? (height - h) / 2 : (int)MathF.Round((height - h) * 0.5f * 1.7f);
        return texture.CropTexture2D(0, y, width, h, autoRelease);
    }

    /// <summary>What a camera has drawn, as it is now; none before its first frame.</summary>
    public static Picture? ToTexture2D(this LivePicture target) => target.Read() is { } pixels ? Picture.Of(pixels) : null;
}
