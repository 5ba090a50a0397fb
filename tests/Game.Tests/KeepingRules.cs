/*
 * Checks how settings, saved files, server configuration and ciphers behave, by writing through
 * StorageService, Common and AppConfig and reading back the result. Tests about lasting data call
 * Restart between the two, so that the answer has to come from disk. Some also damage, move or
 * inspect the files in Device.Current.dataFolder, which makes file names and bytes part of what is
 * fixed here. AppConfig is static, so the tests that fill it hand it an empty list at the end.
 */
using System.Security.Cryptography;

namespace Streetlore.Tests;

/// <summary>What the game keeps between runs, and in which form.</summary>
public class KeepingRules : GameTest
{
    /// <summary>The same installation, started again.</summary>
    void Restart()
    {
        // The read while the folder points elsewhere matters: it makes the service meet another
        // folder, so that the next read after switching back loads from disk instead of answering
        // from memory.
        var folder = Device.Current.dataFolder;
        Device.Current.dataFolder = Path.Combine(folder, "elsewhere");
        StorageService.GetInt("x");
        Device.Current.dataFolder = folder;
    }

    [Test]
    public void SettingsSurviveARestart()
    {
        // A null string is kept as an empty one, so it comes back as "" and not as the default
        // "else".
        StorageService.SetString("a", null);
        StorageService.SetInt("b", 3);
        StorageService.SetFloat("c", 1);
        StorageService.SetBool("d", true);
        var key = StorageService.GetEncryptionKey();
        Restart();
        Assert.That((StorageService.GetString("a", "else"), StorageService.GetInt("b"), StorageService.GetFloat("c"),
            StorageService.GetBool("d"), StorageService.GetEncryptionKey()), Is.EqualTo(("", 3, 1f, true, key)));
        // The default also stands in for a value of another kind: "a" holds text, so GetInt gives
        // 7.
        Assert.That((StorageService.GetString("none", "else"), StorageService.GetInt("a", 7), key.Length), Is.EqualTo(("else", 7, 16)));
        Assert.That(File.ReadAllText(Path.Combine(Device.Current.dataFolder, "settings")), Does.Not.Contain(key));
    }

    [Test]
    public void DamagedOrLostSettingsAreThoseOfBefore([Values("settings", "settings.key")] string name, [Values("", "half of wh", null)] string? left)
    {
        // The token is written before b, so the copy from before the last save already holds it.
        // Whether b, the last write, survives is not asserted.
        StorageService.SetString("accessTokenKey", "guest");
        StorageService.SetInt("b", 3);
        var file = Path.Combine(Device.Current.dataFolder, name);
        if (left is null) File.Delete(file);
        else File.WriteAllText(file, left);
        Restart();
        Assert.That(StorageService.GetString("accessTokenKey"), Is.EqualTo("guest"));
        Restart();
        Assert.That(StorageService.GetString("accessTokenKey"), Is.EqualTo("guest"), "also at the start after that");
    }

    [Test]
    public void AGameThatEndsWhileItKeepsSettingsLosesNone()
    {
        StorageService.SetString("accessTokenKey", "guest");
        var file = Path.Combine(Device.Current.dataFolder, "settings");
        // Builds the state between two steps of a save: no settings file, a whole one under .last
        // and a torn one under .old. Loading has to find the first and pass over the second.
        File.Move(file, file + ".last");
        File.WriteAllText(file + ".old", "half of wh");
        Restart();
        Assert.That(StorageService.GetString("accessTokenKey"), Is.EqualTo("guest"));
    }

    /// <summary>As on a full disk.</summary>
    [Test]
    public void ASettingThatCannotBeKeptStillCounts()
    {
        // A folder of that name keeps a file from being written there. The value is read back
        // without Restart, since it is only promised for this run.
        Directory.CreateDirectory(Path.Combine(Device.Current.dataFolder, "settings.old"));
        StorageService.SetString("a", "b");
        Assert.That(StorageService.GetString("a"), Is.EqualTo("b"));
    }

    [Test]
    public void SigningOutForgetsThePlayerAndNotTheDevice()
    {
        foreach (var key in (string[])["accessTokenKey", "userTokenKey", "tips", "home", "map", "ImagesUI", "InfoUI", "languageKey", "apiUrl"]) StorageService.SetString(key, "x");
        StorageService.SetString("tips", "home");
        StorageService.OnLogout(clearToken: false);
        // A null default tells a missing key from a stored one. Of nine keys, five outlast a
        // sign-out that keeps the tokens and three one that clears them.
        string Left() => string.Join(" ",
            ((string[])["accessTokenKey", "userTokenKey", "tips", "home", "map", "ImagesUI", "InfoUI", "languageKey", "apiUrl"])
            .Where(key => StorageService.GetString(key, null) is not null));
        Assert.That(Left(), Is.EqualTo("accessTokenKey userTokenKey map languageKey apiUrl"));
        StorageService.OnLogout(clearToken: true);
        Assert.That(Left(), Is.EqualTo("map languageKey apiUrl"));
    }

    /// <summary>
    /// 60 stands in both for a missing entry and for one that is no number.
    /// </summary>
    [TestCase(null, 60)]
    [TestCase("30", 30)]
    [TestCase("fast", 60)]
    public void FrameRate(string? configured, int expected)
    {
        AppConfig.Setup(configured is null ? [] : [new() { configName = "DEFAULT_FPS", config = configured }]);
        Assert.That(StorageService.GetFpsSetting(), Is.EqualTo(expected));
        AppConfig.Setup([]);
    }

    [Test]
    public void TheServerTunesTheClient()
    {
        AppConfig.Setup([new() { configName = "HOT_BAR_COUNT", config = "6" }, new() { configName = "METAMASK_ENABLED", config = "true" }]);
        Assert.That((AppConfig.hotBarCount, AppConfig.IsOn(AppConfig.Key.METAMASK_ENABLED), AppConfig.Get<string?>(AppConfig.Key.TNC_URL)),
            Is.EqualTo((6, false, (string?)null)), "only a 1 is on");
        Assert.Throws<FormatException>(() => AppConfig.Get<int>(AppConfig.Key.METAMASK_ENABLED));
        AppConfig.Setup([]);
        Assert.That(AppConfig.hotBarCount, Is.Zero, "a new list forgets the old one");
    }

    [Test]
    public void FilesBelongToTheirInstallation()
    {
        Common.SaveFile("notes", "first");
        Common.SaveFile("notes", "光影 \0");
        Common.SaveFile("empty", "");
        Restart();
        Assert.That((Common.LoadFile("notes"), Common.LoadFile("empty"), Common.LoadFile("none")), Is.EqualTo(("光影 ", "", (string?)null)),
            "zeros at the end do not come back");

        // 17, 5 and 1 bytes make the 23 compared at the start. The encrypted text before the last
        // byte depends on the installation's key and is left out.
        var bytes = File.ReadAllBytes(Path.Combine(Device.Current.dataFolder, "empty"));
        Assert.That(Convert.ToHexString(bytes[..23]) + Convert.ToHexString(bytes[^1..]),
            Is.EqualTo("0001000000FFFFFFFF0100000000000000" + "0601000000" + "18" + "0B"),
            "header, text, end: as files have always been written");

        File.WriteAllBytes(Path.Combine(Device.Current.dataFolder, "notes"), bytes[..30]);
        Assert.That(Common.LoadFile("notes"), Is.Null, "a damaged one counts as none");
        // The file itself stays untouched, but without the key that wrote it its text cannot be
        // read.
        StorageService.DeleteKey(StorageService.encryptionKey);
        Assert.That(Common.LoadFile("empty"), Is.Null, "and so does one of another installation");
    }

    /// <summary>Old files, the server and a sponsor's site rely on these very letters.</summary>
    [Test]
    public void Ciphers()
    {
        Assert.That((Crypto.Encrypt("street", "lantern"), Crypto.EncryptECB("0123456789abcdef", "0123456789abcdef")),
            Is.EqualTo(("qupCuJx+NNnkUf+d/ImXSQ==", "cnJ+iB7c/QEApxhoeQm1ZTdyIuBhqSTFkc2cJ+oWPtQ=")));
        // Not every cipher text has a plus sign, so the first of 99 that does is taken; First
        // throws if there is none.
        var text = Enumerable.Range(0, 99).Select(i => (Plain: $"lamp {i}", Cipher: Crypto.Encrypt($"lamp {i}", "lantern")))
            .First(pair => pair.Cipher.Contains('+'));
        Assert.That(Crypto.Decrypt(text.Cipher.Replace('+', ' '), "lantern"), Is.EqualTo(text.Plain),
            "an address turns plus signs into blanks");
        Assert.That(Crypto.DecryptECB(Crypto.EncryptECB("燈", "0123456789abcdef"), "0123456789abcdef"), Is.EqualTo("燈"));
        Assert.Throws<CryptographicException>(() => Crypto.EncryptECB("燈", "ten-bytes!"));
    }
}
