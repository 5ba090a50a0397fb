/*
 * Renders a PNG for each rarity and kind of picture, and one for the empty slot. Draw dresses an
 * item slot in a rarity and uses its edge, face and tab as colour samples. Box, Coloured and
 * Letter build the shapes on a board, which Paint renders to a file.
 */
using SkiaSharp;

namespace Streetlore.Gallery;

/// <summary>
/// Draws the pictures that stand for rarities, in the colours that the styles give an item slot: backs of slots and cards,
/// and letters. Run it again when those colours change.
/// </summary>
static class Kinds
{
    /// <summary>
    /// Pixels to a unit: a board of 60 by 60 becomes a file of 120 by 120.
    /// </summary>
    const int Sharpness = 2;

    public static void Draw(string folder)
    {
        using var host = new Host();
        foreach (var rarity in Enum.GetValues<Item.CardRarity>())
        {
            var slot = Content.Current["ItemSlot"].Make(Canvas.Make(375, 667).owner);
            // Has to come before the painting, which copies the colours the slot has at that
            // moment.
            slot.Wear(rarity.ToString());
            Image edge = slot.Get<Image>()!, face = slot.Find("face")!.Get<Image>()!, tab = slot.Find("tab")!.Get<Image>()!;

            void Paint(string kind, int width, int height, Action<SceneObject> build)
                => Kinds.Paint(width, height, build, $"{folder}/{kind}/{rarity}.png");

            Paint("Items/SlotRarityBackgrounds", 60, 60, board =>
            {
                Coloured(Box(board, 0, 0, 60, 60, 12), edge);
                // This white box keeps the edge from showing through where the face is
                // translucent. Of the 60 units it leaves 2 at the left, top and right and 5 at the
                // bottom, where the edge stays visible.
                Box(board, 2, 2, 56, 53, 10);
                Coloured(Box(board, 2, 2, 56, 53, 10), face);
            });
            Paint("Cards/Backgrounds", 150, 210, board =>
            {
                Coloured(Box(board, 0, 0, 150, 210, 16), edge);
                Box(board, 5, 5, 140, 200, 12);
                Coloured(Box(board, 5, 5, 140, 200, 12), face);
                Box(board, 15, 40, 120, 120, 60, 0.6f);
            });
            Paint("Cards/DetailBackgrounds", 375, 320, board =>
            {
                Coloured(Box(board, 0, 0, 375, 320, 0), edge);
                // Both boxes are circles around (187, 160): 52 + 135 and 82 + 105 across, 25 + 135
                // and 55 + 105 down.
                Box(board, 52, 25, 270, 270, 135, 0.16f);
                Box(board, 82, 55, 210, 210, 105, 0.2f);
            });
            Paint("Cards/RarityIcons", 44, 24, board => Letter(Coloured(Box(board, 0, 0, 44, 24, 12), tab), rarity, 14));
            Paint("Cards/CardRarityIcons", 48, 48, board =>
            {
                Box(board, 0, 0, 48, 48, 24);
                // SSS takes the colour of the edge instead of the tab, and smaller type for its
                // three letters.
                Letter(Coloured(Box(board, 3, 3, 42, 42, 21), rarity == Item.CardRarity.SSS ? edge : tab), rarity, rarity == Item.CardRarity.SSS ? 15 : 18);
            });
        }
        Paint(60, 60, board => Content.Current["EmptySlot"].Make(board), $"{folder}/Items/SlotRarityBackgrounds/Empty.png");
    }

    static void Paint(int width, int height, Action<SceneObject> build, string file)
    {
        var wall = Canvas.Make(width * Sharpness, height * Sharpness);
        (wall.units, wall.pixels) = (width, wall.pixels);
        build(wall.owner);
        Host.Current.Step();
        using var surface = SKSurface.Create(new SKImageInfo(width * Sharpness, height * Sharpness));
        wall.Draw(surface.Canvas);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        Sheet.Save(surface.Snapshot(), file);
        wall.owner.DestroyNow();
    }

    /// <summary>
    /// Places are measured from the top left corner of the parent, where y grows upwards, so a top
    /// of 40 becomes -40.
    /// </summary>
    static SceneObject Box(SceneObject parent, float left, float top, float width, float height, float radius, float strength = 1)
    {
        var box = new SceneObject("box", parent);
        (box.rect!.anchorMin, box.rect.anchorMax, box.rect.pivot) = (new(0, 1), new(0, 1), new(0, 1));
        (box.rect.sizeDelta, box.rect.anchoredPosition) = (new(width, height), new(left, -top));
        var image = box.Add<Image>();
        (image.color, image.radius) = (SKColors.White.WithAlpha((byte)(255 * strength)), new(radius, radius, radius, radius));
        return box;
    }

    static SceneObject Coloured(SceneObject box, Image like)
    {
        // The sample's colour replaces the white and the strength that Box gave; the rounded
        // corners stay.
        var image = box.Get<Image>()!;
        (image.color, image.fade, image.fadeTo) = (like.color, like.fade, like.fadeTo);
        return box;
    }

    static void Letter(SceneObject box, Item.CardRarity rarity, float size)
    {
        var text = new SceneObject("letter", box).Add<Text>();
        (text.text, text.fontSize, text.bold, text.color, text.align) = (rarity.ToString(), size, true, SKColors.White, Align.Center);
        text.rect.Stretch();
    }
}
