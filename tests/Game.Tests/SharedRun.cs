using System.Security.Cryptography;
using System.Text;
using NUnit.Framework.Interfaces;

[assembly: Streetlore.Tests.SharedRun]

namespace Streetlore.Tests;

/// <summary>
/// Several processes can share one run: each test goes to whoever takes it first, and the others pass it over.
/// STREETLORE_SHARED names the folder in which they leave a note for each; without it, one process runs everything.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class SharedRunAttribute : TestActionAttribute
{
    static readonly string? Folder = Environment.GetEnvironmentVariable("STREETLORE_SHARED");

    string? _note;

    public override ActionTargets Targets => ActionTargets.Test;

    public override void BeforeTest(ITest test)
    {
        if (Folder is null) return;
        var note = Path.Combine(Folder, Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(test.FullName))));
        if (!Take(note, test.FullName)) Assert.Ignore("another process has it");
        _note = note;
    }

    static bool Take(string note, string name)
    {
        if (File.Exists(note)) return false;
        try
        {
            using var writer = new StreamWriter(new FileStream(note, FileMode.CreateNew));
            writer.WriteLine(name);
            return true;
        }
        catch (IOException) when (File.Exists(note)) { return false; }
    }

    /// <summary>A note that does not say so names the test in which a process has gone.</summary>
    public override void AfterTest(ITest test)
    {
        if (_note is not null) File.AppendAllText(_note, "done\n");
        _note = null;
    }
}
