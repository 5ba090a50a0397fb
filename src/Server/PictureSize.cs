using System.Buffers.Binary;

namespace Streetlore.Server;

/// <summary>How large a picture is, read from its head alone.</summary>
readonly record struct PictureSize(int Width, int Height)
{
    public static PictureSize? Of(ReadOnlySpan<byte> picture) => picture is [0x89, ..] ? OfPng(picture) : OfJpeg(picture);

    static PictureSize? OfPng(ReadOnlySpan<byte> picture)
    {
        const int WidthAt = 16, HeightAt = 20;
        if (picture.Length < HeightAt + 4) return null;
        return new(BinaryPrimitives.ReadInt32BigEndian(picture[WidthAt..]), BinaryPrimitives.ReadInt32BigEndian(picture[HeightAt..]));
    }

    /// <summary>It is a row of parts with their lengths, and the one that begins the frame tells the size.</summary>
    static PictureSize? OfJpeg(ReadOnlySpan<byte> picture)
    {
        for (var at = 2; at + 9 <= picture.Length && picture[at] == 0xff;)
        {
            var kind = picture[at + 1];
            var isFrame = kind is >= 0xc0 and <= 0xcf and not (0xc4 or 0xc8 or 0xcc);
            if (isFrame) return new(Number(picture, at + 7), Number(picture, at + 5));
            at += 2 + Number(picture, at + 2);
        }
        return null;

        static int Number(ReadOnlySpan<byte> picture, int at) => BinaryPrimitives.ReadUInt16BigEndian(picture[at..]);
    }
}
