using System.Security.Cryptography;
using System.Text;

namespace Streetlore;

// Larger texts in files of their own, enciphered for this installation.
public static partial class Common
{
    /// <summary>A file is a stream of three records: a header, one text, and the end.</summary>
    static readonly byte[] StreamHeader = [0, 1, 0, 0, 0, 255, 255, 255, 255, 1, 0, 0, 0, 0, 0, 0, 0],
        TextRecord = [6, 1, 0, 0, 0], StreamEnd = [11];

    public static void SaveFile(string filename, string value) => SaveFile(filename, value, StorageService.GetEncryptionKey());

    /// <summary>On another thread: writing a large one takes longer than a frame.</summary>
    public static Task SaveFileAside(string filename, Func<string> value)
    {
        var key = StorageService.GetEncryptionKey();
        return Task.Run(() => SaveFile(filename, value(), key));
    }

    static void SaveFile(string filename, string value, string key)
        => LocalFile.Write(Path.Combine(Device.Current.dataFolder, filename), stream =>
    {
        using var writer = new BinaryWriter(stream, Encoding.UTF8, leaveOpen: true);
        writer.Write(StreamHeader);
        writer.Write(TextRecord);
        writer.Write(Crypto.Encrypt(value, key));
        writer.Write(StreamEnd);
    });

    /// <summary>None for a file that is missing, damaged, or from another installation.</summary>
    public static string? LoadFile(string filename)
    {
        var file = Path.Combine(Device.Current.dataFolder, filename);
        if (!File.Exists(file)) return null;
        try
        {
            using var reader = new BinaryReader(File.OpenRead(file));
            reader.ReadBytes(StreamHeader.Length);
            if (!reader.ReadBytes(TextRecord.Length).AsSpan().StartsWith(TextRecord.AsSpan(0, 1))) return null;
            return Crypto.Decrypt(reader.ReadString(), StorageService.GetEncryptionKey());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or CryptographicException or ArgumentException)
        {
            return null;
        }
    }

    public static string base64EncodeString(string value) => Convert.ToBase64String(Encoding.UTF8.GetBytes(value));
    public static string base64DecodeString(string value) => Encoding.UTF8.GetString(Convert.FromBase64String(value));
}
