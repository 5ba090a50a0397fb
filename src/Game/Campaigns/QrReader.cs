/*
 * Turns camera frames into pixels and searches those for QR codes. Copy takes the pixels out of a
 * frame; Decode searches them as they are or after one of the grayscale methods, which share
 * Convert. No fields are kept, so calls meet only where they share a pixel array.
 */
using SkiaSharp;
using ZXing;

namespace Streetlore;

/// <summary>Finds the code in a picture. Any thread.</summary>
public static class QrReader
{
    public static string? Decode(SKColor[] pixels, int width, int height)
    {
        var reader = new BarcodeReaderGeneric { AutoRotate = true };
        (reader.Options.TryInverted, reader.Options.PossibleFormats) = (true, [BarcodeFormat.QR_CODE]);
        // The weights add up to 4, so the result fits a byte: (200, 100, 40) gives 440 / 4 = 110.
        var grey = Array.ConvertAll(pixels, pixel => (byte)((pixel.Red + 2 * pixel.Green + pixel.Blue) / 4));
        return reader.Decode(new RGBLuminanceSource(grey, width, height, RGBLuminanceSource.BitmapFormat.Gray8))?.Text;
    }

    /// <summary>As the eye sees them.</summary>
    public static SKColor[] ConvertToGrayscale1(SKColor[] pixels) => Convert(pixels, 1);

    /// <summary>With twice the contrast, for pale codes.</summary>
    public static SKColor[] ConvertToGrayscale2(SKColor[] pixels) => Convert(pixels, 2);

    /// <summary>
    /// Overwrites the array it is given and returns that same array.
    /// </summary>
    static SKColor[] Convert(SKColor[] pixels, int times)
    {
        float Part(byte channel) => (byte)(channel * times) / 255f;
        foreach (ref var pixel in pixels.AsSpan())
        {
            var light = 0.2126f * Part(pixel.Red) + 0.7152f * Part(pixel.Green) + 0.0722f * Part(pixel.Blue);
            var grey = (byte)MathF.Round(Math.Clamp(light, 0, 1) * 255);
            pixel = new(grey, grey, grey);
        }
        return pixels;
    }

    /// <summary>The camera's frame, to keep.</summary>
    public static SKColor[] Copy(SKImage frame)
    {
        using var bitmap = SKBitmap.FromImage(frame);
        return bitmap.Pixels;
    }
}
