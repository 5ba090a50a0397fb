using System.Text;

namespace Streetlore;

// Larger texts in files of our own, enciphered for this installation.
public static partial class Common
{
    /// <summary>A file is a stream of three records: a header, one text, and the end.</summary>
    static readonly byte[] Header = [0, 1, 0, 0, 0, 255, 255, 255, 255, 1, 0, 0, 0, 0, 0, 0, 0, 6, 1, 0, 0, 0];
    const byte End = 11;

    public static void SaveFile(string filename, string value)
    {
        Directory.CreateDirectory(StorageService.DataFolder);
        var file = Path.Combine(StorageService.DataFolder, filename);
        using (var writer = new BinaryWriter(File.Create(file + ".new")))
        {
            writer.Write(Header);
            writer.Write(Crypto.Encrypt(value, StorageService.GetEncryptionKey()));
            writer.Write(End);
        }
        File.Move(file + ".new", file, overwrite: true);
    }

    /// <summary>None for a file that is missing, damaged, or from another installation.</summary>
    public static string? LoadFile(string filename)
    {
        var file = Path.Combine(StorageService.DataFolder, filename);
        if (!File.Exists(file)) return null;
        try
        {
            using var reader = new BinaryReader(File.OpenRead(file));
            if (!reader.ReadBytes(Header.Length).AsSpan().SequenceEqual(Header)) return null;
            return Crypto.Decrypt(reader.ReadString(), StorageService.GetEncryptionKey());
        }
        catch (Exception e) when (e is IOException or FormatException or System.Security.Cryptography.CryptographicException or ArgumentException) { return null; }
    }

    public static string base64EncodeString(string value) => Convert.ToBase64String(Encoding.UTF8.GetBytes(value));
    public static string base64DecodeString(string value) => Encoding.UTF8.GetString(Convert.FromBase64String(value));
}
