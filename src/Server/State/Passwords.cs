using System.Security.Cryptography;
using System.Text;

namespace Streetlore.Server;

/// <summary>Secrets, kept so that nobody can read them.</summary>
static class Passwords
{
    const int Rounds = 210_000;
    static readonly string Nobody = Hash("nobody");

    public static string Hash(string password)
    {
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{Rounds}:{Convert.ToHexString(salt)}:{Convert.ToHexString(Derive(password, salt, Rounds))}";
    }

    /// <param name="hash">None takes as long, so that nobody learns who has an account.</param>
    public static bool Fits(string password, string? hash)
    {
        if ((hash ?? Nobody).Split(':') is not [var rounds, var salt, var kept]) return false;
        var given = Derive(password, Convert.FromHexString(salt), int.Parse(rounds));
        return CryptographicOperations.FixedTimeEquals(Convert.FromHexString(kept), given) && hash is not null;
    }

    static byte[] Derive(string password, byte[] salt, int rounds)
        => Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA512, 32);

    public static string NewToken() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
    public static string OfToken(string token) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(token)));

    public static bool Same(string one, string other)
        => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(one), Encoding.UTF8.GetBytes(other));

    // ---- seals: what only this server can have said, such as "the provider's page has let this person in"

    static readonly byte[] Key = RandomNumberGenerator.GetBytes(32);

    /// <summary>Each is another one, so that it can be used up.</summary>
    public static string Seal(string kind, string text)
        => Seal(kind, Convert.ToHexStringLower(Encoding.UTF8.GetBytes(text)), Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(8)));

    static string Seal(string kind, string written, string number)
        => $"{written}.{number}.{Convert.ToHexStringLower(HMACSHA256.HashData(Key, Encoding.UTF8.GetBytes($"{kind}:{written}.{number}")))}";

    /// <summary>What was sealed; none when somebody else made it up.</summary>
    public static string? Unseal(string kind, string seal)
    {
        if (seal.Split('.') is not [var written, var number, _]) return null;
        return Same(Seal(kind, written, number), seal) ? Encoding.UTF8.GetString(Convert.FromHexString(written)) : null;
    }
}
