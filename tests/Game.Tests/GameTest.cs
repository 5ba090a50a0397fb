namespace Streetlore.Tests;

/// <summary>A fresh game for every test, in English and with its own content. An error in the log that nobody expected fails it.</summary>
public abstract class GameTest
{
    protected Headless game = null!;
    SameDay.Clocks _clocks = null!;

    [SetUp]
    public void Open()
    {
        Log.Errors.Clear();
        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        AdventureSceneCore.EndDisableTouch();               // a test that failed may have ended in the middle of a film
        game = new();
        _clocks = new(game);
        Pool.CleanAll();
    }

    [TearDown]
    public void Close()
    {
        Pool.CleanAll();
        _clocks.Dispose();
        game.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    /// <summary>The log names these, in this order, and nothing else.</summary>
    protected static void ExpectErrors(params string[] starts)
    {
        Assert.That(Log.Errors.Select((error, i) => i < starts.Length && error.StartsWith(starts[i]) ? starts[i] : error),
            Is.EqualTo(starts));
        Log.Errors.Clear();
    }
}
