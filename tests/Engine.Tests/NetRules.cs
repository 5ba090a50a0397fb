/*
 * Checks downloads, catalogs, the limits on guest content and media by URL against a small HTTP
 * server on this machine. Each test puts bytes into Server.files, often through Offer, which also
 * writes the catalog's list, then loads by address while the game is stepped until the load is
 * done. Server answers from a background task and notes each path in asked, so tests can count
 * requests. End requires an empty log, so a test that expects errors clears them itself.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Text;
using System.Xml.Linq;

namespace Streetlore.Tests;

/// <summary>What comes from a server arrives whole, stays on disk, and may do no more than it should.</summary>
public class NetRules
{
    Headless _game = null!;
    Server _server = null!;
    string _folder = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _folder = Directory.CreateTempSubdirectory().FullName;
        // The client's own Lamp has no model, unlike the one a catalog offers later, so Get<Model>
        // tells which of them was found.
        File.WriteAllText(Path.Combine(_folder, "Lamp.xml"), "<object name=\"ours\"/>");
        // Not kept here, yet Assets.Find reaches it: making it is enough to put it in place.
        _ = new Content(_folder);
        _game = new();
        _server = new();
    }

    [TearDown]
    public void End()
    {
        _server.Dispose();
        _game.Dispose();
        Directory.Delete(_folder, recursive: true);
        Assert.That(Log.Errors, Is.Empty);
    }

    /// <summary>A few files behind a port of this machine.</summary>
    sealed class Server : IDisposable
    {
        /// <summary>Whoever asks for this is never answered.</summary>
        public const string Silent = "silent";
        /// <summary>And this comes letter by letter.</summary>
        public const string Slow = "slow";
        readonly HttpListener _listener;
        /// <summary>
        /// Tests write here while the server's task reads, hence the concurrent collections.
        /// </summary>
        public readonly ConcurrentDictionary<string, byte[]> files = new();
        public readonly ConcurrentBag<string> asked = [];
        public string address { get; }

        public Server()
        {
            _listener = OwnDoor.Open(out var door);
            address = door;
            // Answers one call at a time. Closing the listener ends the loop, and nobody waits for
            // this task.
            _ = Task.Run(async () =>
            {
                while (_listener.IsListening)
                {
                    var call = await _listener.GetContextAsync();
                    // Without the leading slash, so that it equals the keys of files.
                    var path = call.Request.Url!.AbsolutePath[1..];
                    asked.Add(path);
                    // The response is left open, so the caller gets neither an answer nor an end.
                    if (path == Silent) continue;
                    // Seven letters, 200 ms apart, take 1.4 seconds: longer than the patience of
                    // one second in the test, though no single gap is.
                    if (path == Slow)
                        for (var i = 0; i < 7; i++)
                        {
                            call.Response.OutputStream.Write("."u8);
                            await Task.Delay(200);
                        }
                    else if (files.TryGetValue(path, out var bytes)) call.Response.OutputStream.Write(bytes);
                    else call.Response.StatusCode = 404;
                    call.Response.Close();
                }
            });
        }

        /// <summary>Puts the files of a catalog there and writes its list.</summary>
        public string Offer(string name, params (string Path, string Text)[] offered)
        {
            // Stored first, because the list takes hash and size from these very bytes.
            foreach (var (path, text) in offered) files[path] = Encoding.UTF8.GetBytes(text);
            var list = offered.Select(file => $$"""{ "path": "{{file.Path}}", "hash": "{{Downloads.Hash(files[file.Path])}}", "size": {{files[file.Path].Length}} }""");
            files[name] = Encoding.UTF8.GetBytes($$"""{ "files": [ {{string.Join(",", list)}} ] }""");
            return address + name;
        }

        public void Dispose() => _listener.Close();
    }

    [Test]
    public void NobodyWaitsForASilentLineButForASlowOne()
    {
        // Static, so the old value is put back for other tests.
        var before = Downloads.patience;
        Downloads.patience = TimeSpan.FromSeconds(1);
        var slow = Downloads.Fetch(_server.address + Server.Slow);
        _game.Until(() => slow.IsCompleted);
        Assert.That(slow.Result, Has.Length.EqualTo(7));
        Assert.Throws<HttpRequestException>(() => _game.Run(() => Downloads.Fetch(_server.address + Server.Silent)));
        Downloads.patience = before;
    }

    Loading Load(string url)
    {
        var load = Catalogs.Load(url);
        // Steps the game while waiting; a load that failed is done as well, so callers look at
        // hasFailed.
        _game.Until(() => load.isDone);
        return load;
    }

    [Test]
    public void ACatalogAddsToWhatIsThereAndStaysOnDisk()
    {
        var one = _server.Offer("one.json", ("props/Lantern.xml", "<object><box/></object>"), ("Lamp.xml", "<object><box/></object>"),
            ("story.txt", "A story"));
        var two = _server.Offer("two.json", ("scenes/Pier.xml", "<object/>"));
        Assert.That((Load(one).hasFailed, Load(two).hasFailed), Is.EqualTo((false, false)));
        // Found by the file's name alone, without its folder or ending.
        Assert.That(Assets.Find<Template>("Lantern")!.Make().Get<Model>(), Is.Not.Null);
        Assert.That(Assets.Find<TextFile>("story")!.text, Is.EqualTo("A story"));
        Assert.That(Assets.Find<Template>("Lamp")!.Make().Get<Model>(), Is.Null, "the client's own keep their addresses");

        Catalogs.Clear();
        // Clear takes away what both catalogs brought and leaves the client's own Lamp.
        Assert.That((Assets.Find<Template>("Lantern"), Assets.Find<Template>("scenes/Pier"), Assets.Find<Template>("Lamp") is null),
            Is.EqualTo(((Template?)null, (Template?)null, false)));
        Load(one);
        // Clear forgets the assets but not the files on disk, so loading again asks for the list
        // and not for the lantern. Only ClearDownloads makes the count go to 2.
        Assert.That(_server.asked.Count(path => path == "props/Lantern.xml"), Is.EqualTo(1), "what has not changed is not fetched again");
        Catalogs.ClearDownloads();
        Load(one);
        Assert.That(_server.asked.Count(path => path == "props/Lantern.xml"), Is.EqualTo(2));
    }

    /// <summary>
    /// A climb to a parent folder, an absolute path, an empty folder name and a file type that is
    /// no content: each fails the catalog.
    /// </summary>
    [TestCase("../../evil.xml")]
    [TestCase("/etc/evil.xml")]
    [TestCase("a//b.xml")]
    [TestCase("evil.so")]
    public void NoFileLeavesItsFolder(string path) => Assert.That(Load(_server.Offer("list.json", (path, "<object/>"))).hasFailed);

    [Test]
    public void AFileThatIsNotWhatWasPromisedFails()
    {
        var url = _server.Offer("list.json", ("Lantern.xml", "<object/>"));
        // Changed after the list was written, so neither hash nor size fits, and nothing of it may
        // be found.
        _server.files["Lantern.xml"] = Encoding.UTF8.GetBytes("<object><Spin/></object>");
        Assert.That((Load(url).hasFailed, Load(_server.address + "nothing.json").hasFailed, Assets.Find<Template>("Lantern")),
            Is.EqualTo((true, true, (Template?)null)));
    }

    /// <summary>The client's own content may do all of this.</summary>
    [Test]
    public void GuestsUseOnlyWhatIsAllowed()
    {
        // Allows the type and this one method; Spend stays forbidden although it is public.
        Guests.Default.Allow<Purse>("Show");
        Load(_server.Offer("list.json", ("Thief.xml", """<object><Purse/><Arrival/><object id="box" tap="Spend; Show; box.SetActive(false)"/></object>""")));
        var thief = Assets.Find<Template>("Thief")!.Make();
        // What is not allowed is left out, and the rest of the object is still made.
        Assert.That((thief.Get<Arrival>(), thief.Get<Purse>() is null), Is.EqualTo(((Arrival?)null, false)));
        // Names stand in quotes in the log, so Show" with its closing quote would mean that the
        // allowed call was refused.
        Assert.That(string.Join("\n", Log.Errors),
            Does.Contain("may not use Arrival").And.Contain("nothing here offers \"Spend\"").And.Not.Contain("Show\"")
            .And.Not.Contain("SetActive"));
        // These errors were wanted; End would fail on them.
        Log.Errors.Clear();
    }

    [Test]
    public void SoundsAndPicturesComeByUrl()
    {
        _server.files["voice"] = Synth.ToWav(Synth.Effect(XElement.Parse("<effect room='0'><tone from='440' seconds='1.5'/></effect>")));
        // Eight bytes that are neither a sound nor a picture: they arrive well and fail only when
        // read.
        _server.files["noise"] = [1, 2, 3, 4, 5, 6, 7, 8];
        var voice = Assets.Load<Sound>(_server.address + "voice");
        var noise = Assets.Load<Sound>(_server.address + "noise");
        var picture = Assets.Load<Picture>(_server.address + "noise");
        var missing = Assets.Load<Picture>(_server.address + "missing");
        _game.Until(() => voice.isDone && noise.isDone && picture.isDone && missing.isDone);
        Assert.That(voice.asset!.seconds, Is.EqualTo(1.5f).Within(0.01f));
        Assert.That((noise.hasFailed, picture.hasFailed, missing.hasFailed), Is.EqualTo((true, true, true)));

        // The same address now gives a real picture. Had the unreadable bytes been kept, this load
        // would fail like the first.
        _server.files["noise"] = Picture.Of(SkiaSharp.SKImage.FromBitmap(new(1, 1))).ToPng();
        picture = Assets.Load<Picture>(_server.address + "noise");
        _game.Until(() => picture.isDone);
        Assert.That(picture.hasFailed, Is.False, "what could not be read is fetched again");
    }

    [Test]
    public void AFilmThatCameAsAPageIsFetchedAgain()
    {
        if (!Ffmpeg.isThere) Assert.Ignore("no ffmpeg here");
        var player = new SceneObject("board", _game.canvas.owner).Add<VideoPlayer>();
        var failures = 0;
        player.Failed += () => failures++;
        player.url = _server.address + "film";
        // Nothing is stored under "film" yet, so the first try fails with a 404; the second gets a
        // page instead of a film.
        player.Prepare();
        _game.Until(() => failures == 1);
        _server.files["film"] = "<html>"u8.ToArray();
        player.Prepare();
        _game.Until(() => failures == 2);
        _server.files["film"] = Picture.Of(SkiaSharp.SKImage.FromBitmap(new(1, 1))).ToPng();         // a short one
        player.Prepare();
        // A third failure ends the wait too, so that the test fails instead of hanging.
        _game.Until(() => player.isPrepared || failures > 2);
        Assert.That(player.isPrepared);
    }
}

public sealed class Purse : Behaviour
{
    /// <summary>
    /// Both do nothing: the test only looks at whether a template may name them.
    /// </summary>
    public void Show() { }
    public void Spend() { }
}
