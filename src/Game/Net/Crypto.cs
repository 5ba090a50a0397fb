/*
 * Turns text into base64 ciphertext and back, in two ways. Crypto only forwards: to AES, which
 * derives its key from the password and chains blocks from a vector, or to AESECB, which takes the
 * password's bytes as the key and needs no vector. Each call makes and disposes its own cipher
 * object, so calls share nothing but the constant salt and vector. Decrypting needs the same way,
 * password, salt and vector as encrypting; failures throw, and the caller handles them.
 */
using System.Security.Cryptography;
using System.Text;

namespace Streetlore;

/// <summary>Enciphers short texts: local files, stage records, codes. Plain texts are UTF-8, the others base64.</summary>
public static class Crypto
{
    public static string Encrypt(string plainText, string password) => AES.Encrypt(plainText, password);
    public static string Decrypt(string cipherText, string password) => AES.Decrypt(cipherText, password);
    public static string EncryptECB(string plainText, string password) => AESECB.Encrypt(plainText, password);
    public static string DecryptECB(string cipherText, string password) => AESECB.Decrypt(cipherText, password);
}

/// <summary>With a key derived from a password. Salt and vector are fixed unless given: files and the server rely on them.</summary>
public static class AES
{
    const string _SALT = "Tk7pWm2r", _INITVECTOR = "bHq39Lsv*Ue4PjoN";
    /// <summary>
    /// A vector must come to 16 bytes, the block size of AES, and so must one that a caller gives.
    /// </summary>
    static readonly byte[] _saltBytes = Encoding.UTF8.GetBytes(_SALT), _initVectorBytes = Encoding.UTF8.GetBytes(_INITVECTOR);

    /// <summary>
    /// Null and "" both choose the built-in bytes.
    /// </summary>
    static byte[] BytesOr(string? text, byte[] otherwise) => string.IsNullOrEmpty(text) ? otherwise : Encoding.UTF8.GetBytes(text);

    static Aes Cipher(string password, string? salt)
    {
        var aes = Aes.Create();
        // The 32 bytes asked for make this AES-256, however long the password is. Round count and
        // hash are part of the format: change either and texts enciphered earlier no longer open.
        aes.Key = Rfc2898DeriveBytes.Pbkdf2(Encoding.UTF8.GetBytes(password), BytesOr(salt, _saltBytes), 1000, HashAlgorithmName.SHA1, 32);
        return aes;
    }

    public static string Encrypt(string plainText, string password, string? salt = null, string? initialVector = null)
        => Convert.ToBase64String(EncryptToBytes(plainText, password, salt, initialVector));

    public static byte[] EncryptToBytes(string plainText, string password, string? salt = null, string? initialVector = null)
        => EncryptToBytes(Encoding.UTF8.GetBytes(plainText), password, salt, initialVector);

    public static byte[] EncryptToBytes(byte[] plainText, string password, string? salt = null, string? initialVector = null)
    {
        using var aes = Cipher(password, salt);
        // The default padding is PKCS7, which adds 1 to 16 bytes: 5 bytes become 16, and 16 become
        // 32.
        return aes.EncryptCbc(plainText, BytesOr(initialVector, _initVectorBytes));
    }

    public static string Decrypt(string cipherText, string password, string? salt = null, string? initialVector = null)
    {
        using var aes = Cipher(password, salt);
        // A plus sign in base64 turns into a space when a text passes through form decoding, so
        // spaces are turned back first. Zero characters at the end are cut off, so a plain text
        // that ends in them comes back shorter.
        return Encoding.UTF8.GetString(aes.DecryptCbc(Convert.FromBase64String(cipherText.Replace(' ', '+')),
            BytesOr(initialVector, _initVectorBytes))).TrimEnd('\0');
    }
}

/// <summary>With the password itself as the key: 16, 24 or 32 bytes, as the sponsor's site expects it.</summary>
public static class AESECB
{
    static Aes Cipher(string password)
    {
        var aes = Aes.Create();
        // Bytes count here, not characters: "é" takes two in UTF-8. Another length than those
        // three throws when the key is set.
        aes.Key = Encoding.UTF8.GetBytes(password);
        return aes;
    }

    public static string Encrypt(string plainText, string password)
    {
        using var aes = Cipher(password);
        return Convert.ToBase64String(aes.EncryptEcb(Encoding.UTF8.GetBytes(plainText), PaddingMode.PKCS7));
    }

    public static string Decrypt(string cipherText, string password)
    {
        using var aes = Cipher(password);
        // Unlike AES.Decrypt this restores no plus signs and trims no zeros, so the text must
        // arrive exactly as Encrypt returned it.
        return Encoding.UTF8.GetString(aes.DecryptEcb(Convert.FromBase64String(cipherText), PaddingMode.PKCS7));
    }
}
