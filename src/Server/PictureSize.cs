using System.Buffers.Binary;

namespace Streetlore.Server;

/// <summary>How large a picture is, read from its head alone.</summary>
readonly record struct PictureSize(int Width, int Height)
{
    public static PictureSize? Of(ReadOnlySpan<byte> picture) => picture is [0x89, ..] ? OfPng(picture) : OfJpeg(picture);

    static PictureSize? OfPng(ReadOnlySpan<byte> picture)
    {
        const int HeadAt = 12, WidthAt = 16, HeightAt = 20;
        if (picture.Length < HeightAt + 4 || !picture[HeadAt..].StartsWith("IHDR"u8)) return null;
        return new(BinaryPrimitives.ReadInt32BigEndian(picture[WidthAt..]), BinaryPrimitives.ReadInt32BigEndian(picture[HeightAt..]));
    }

    /// <summary>
    /// It is a row of parts with their lengths, and the one that begins the frame tells the size. Where a part is none of these,
    /// whoever draws the picture may find another size than we do.
    /// </summary>
    static PictureSize? OfJpeg(ReadOnlySpan<byte> picture)
    {
        for (var at = 2; at + 9 <= picture.Length && picture[at] == 0xff;)
        {
            var kind = picture[at + 1];
            var isFrame = kind is >= 0xc0 and <= 0xcf and not (0xc4 or 0xc8 or 0xcc);
            var hasLength = kind is > 0x01 and not (>= 0xd0 and <= 0xd9);
            if (isFrame) return new(Number(picture, at + 7), Number(picture, at + 5));
            if (!hasLength) return null;
            at += kind == 0xff ? 1 : 2 + Number(picture, at + 2);           // before a part may stand any number of these
        }
        return null;

        static int Number(ReadOnlySpan<byte> picture, int at) => BinaryPrimitives.ReadUInt16BigEndian(picture[at..]);
    }
}
