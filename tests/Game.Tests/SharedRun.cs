using NUnit.Framework.Interfaces;

[assembly: Streetlore.Tests.SharedRun]

namespace Streetlore.Tests;

/// <summary>
/// Several processes can share one run: each test goes to whoever takes it first, and the others pass it over.
/// STREETLORE_SHARED names the folder in which they leave word; without it, one process runs everything.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class SharedRunAttribute : TestActionAttribute
{
    static readonly string? Folder = Environment.GetEnvironmentVariable("STREETLORE_SHARED");

    public override ActionTargets Targets => ActionTargets.Test;

    public override void BeforeTest(ITest test)
    {
        if (Folder is not null && !Take(test)) Assert.Ignore("another process has it");
    }

    static bool Take(ITest test)
    {
        var note = NoteOf(test);
        if (File.Exists(note)) return false;
        try
        {
            using var file = new StreamWriter(new FileStream(note, FileMode.CreateNew));
            file.WriteLine(test.FullName);
            return true;
        }
        catch (IOException) when (File.Exists(note)) { return false; }
    }

    static string NoteOf(ITest test) => Path.Combine(Folder!, test.Id);
}
