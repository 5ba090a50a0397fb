namespace Streetlore.Tests;

/// <summary>A game without a window and templates of its own. Whatever it logs as an error fails the test.</summary>
public abstract class WithContent
{
    protected Headless _game = null!;
    protected TestContent _content = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        (_content, _game) = (new(), new());
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        _content.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }
}
