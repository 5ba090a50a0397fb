/*
 * Tests how CustomRawImage gets, shares and gives up its pictures, whether drawn from models,
 * loaded by address or downloaded. Put makes an image on the game's canvas, and OnTheNet stores a
 * red picture as a finished download, so that no network is needed. A test then asks one image for
 * several things in turn and checks which picture is left and which callbacks ran. The model
 * pictures, the downloads and Assets.Gate are shared between images, so the order of requests
 * matters.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>Pictures that arrive while the game runs: of models, of our own content and from the net.</summary>
public class PictureRules : WithServer
{
    /// <summary>
    /// Null when the variable is not set; the screenshots then go to the device's data folder.
    /// </summary>
    static readonly string? Folder = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    CustomRawImage Put(float x = 0, float width = 100, float height = 100)
    {
        // Both anchors sit in the middle of the parent, so sizeDelta is the size itself.
        var thing = new SceneObject("picture", game.canvas.owner);
        (thing.rect!.anchorMin, thing.rect.anchorMax, thing.rect.sizeDelta, thing.rect.anchoredPosition) = (new(0.5f), new(0.5f),
            new(width, height), new(x, 0));
        thing.Add<Image>();
        return thing.Add<CustomRawImage>();
    }

    /// <summary>As if it had been fetched before.</summary>
    static string OnTheNet(string name, int width, int height)
    {
        var url = $"https://pictures.test/{name}.png";
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Clear(SKColors.Red);
        Downloads.Keep(Downloads.FileOf(url), Picture.Of(surface.Snapshot()).ToPng());
        return url;
    }

    void Look() => game.Screenshot(Path.Combine(Folder ?? Device.Current.dataFolder, "pictures-of-models.png"));

    [Test]
    public void ThingsAppearAsPicturesOfTheirModels()
    {
        ObjectImageRenderer.ClearPool();                    // another test may have left a tart
        CustomRawImage item = Put(-120), monster = Put(), prop = Put(120);
        var done = 0;
        item.SetItemImage("apple", () => done++);
        monster.SetMonsterImage("scallion_slime", () => done++);
        prop.SetPropImage("wooden_crate", () => done++);
        game.Step(0.1f);
        Look();
        CustomRawImage[] all = [item, monster, prop];
        Assert.That((done, all.Count(image => image.texture?.pixels is not null)), Is.EqualTo((3, 3)));
        var second = Put();
        Picture? found = null;
        second.SetItemImage("apple", () => found = second.texture);
        Assert.That(found, Is.SameAs(item.texture), "one that is known is there when its image hears of it");
        // The second request overtakes the first before any step, so the tart's callback must not
        // run. A tart already in the pool would call back at once and make done 4, which is why
        // the pool is cleared at the start.
        item.SetItemImage("egg_tart", () => done++);
        item.SetItemImage("milk_tea");
        game.Step(0.1f);
        Look();
        Assert.That(done, Is.EqualTo(3), "nobody waits for the tart any more");
        monster.SetMonsterImage(null);
        Assert.That(monster.texture, Is.Null);
    }

    [TestCase(true)]
    [TestCase(false)]
    public void AnImageThatServesAgainShowsWhatIsWantedNow(bool autoRelease)
    {
        var image = Put();
        image.autoRelease = autoRelease;
        Picture? Monster()
        {
            image.SetMonsterImage("scallion_slime");
            return image.texture;
        }
        var monster = Monster();
        image.SetPropImage("wooden_crate");
        var prop = image.texture;
        // Monster() runs first and puts the slime back; prop still holds the crate's picture from
        // before, so the second comparison is between two saved pictures.
        Assert.That((Monster() == monster, prop == monster), Is.EqualTo((true, false)));
        // This picture comes by another way than the image's own requests. Asking for the slime
        // again must not be skipped as if it were still on show.
        Common.SetCardTexture("apple", image);
        Assert.That((image.texture == monster, Monster() == monster), Is.EqualTo((false, true)),
            "also after somebody else has put a picture there");
    }

    [Test]
    public void LargePicturesStayAsLongAsTheyAreAmongTheLastTen()
    {
        string[] items = ["apple", "bean_bag", "bouncy_ball", "egg_tart", "fish_balls", "fishing_rod", "glimmer", "goldfish", "lotus_bun",
            "milk_tea", "paint_bomb"];
        var image = Put();
        Picture? Large(int i)
        {
            ObjectImageRenderer.SetHDCardTexture(items[i], image);
            return image.texture;
        }
        // ToList draws the ten pictures now and in order, which makes number 0 the oldest.
        var first = Enumerable.Range(0, 10).Select(Large).ToList();
        Assert.That(Large(0), Is.SameAs(first[0]), "wanted again, so no longer the oldest");
        Large(10);
        // The order of these calls matters. Number 10 has pushed out number 1, the oldest once 0
        // was renewed. Asking for 1 draws it anew and pushes out another, so it comes last, after
        // 0 and 2 were found.
        Assert.That((Large(0) == first[0], Large(2) == first[2], Large(1) == first[1]), Is.EqualTo((true, true, false)));
    }

    [Test]
    public void APictureThatComesLateIsDropped()
    {
        var (slow, quick, shown) = (OnTheNet("slow", 20, 10), OnTheNet("quick", 10, 20), new List<string>());
        // Holds the slow address back until the quick one is shown. When the gate opens, the late
        // picture must neither call back nor replace the other; the width of 10, not 20, tells
        // them apart.
        Assets.Gate = address => address != slow;
        var image = Put();
        image.SetImageUrl(slow, () => shown.Add("slow"));
        image.SetImageUrl(quick, () => shown.Add("quick"));
        game.Until(() => shown.Count > 0);
        Assets.Gate = null;
        game.Step(0.5f);
        image.SetImageUrl(quick, () => shown.Add("again"));
        Assert.That((string.Join(' ', shown), image.texture!.width), Is.EqualTo(("quick again", 10f)));

        var own = image.texture;
        image.SetAddressImage("model:apple");
        Assert.That((own.pixels, image.texture?.isPhoto), Is.EqualTo(((SKImage?)null, false)),
            "what was fetched for one image alone goes with it");
        image.CheckRelease();
        Assert.That(image.texture, Is.Null);
        image.SetAddressImage("model:apple");
        Assert.That(image.texture, Is.Not.Null, "a row that serves again asks again");
        image.SetAddressImage("model:apple", () => shown.Add("apple"));
        Assert.That(shown[^1], Is.EqualTo("apple"), "and hears that it is there already");
    }

    [Test]
    public void AScreenThatStaysHasItsPicturesAgain()
    {
        var image = Put();
        image.SetImageUrl(OnTheNet("banner", 10, 10));
        game.Until(() => image.texture is not null);
        image.owner.SetActive(false);
        // With comesBack the image remembers its address although its picture is gone, and loads
        // it again when it is switched on, without a new SetImageUrl.
        CustomRawImage.ReleaseAll(image.owner, comesBack: true);
        Assert.That(image.texture, Is.Null);
        image.owner.SetActive(true);
        game.Until(() => image.texture is not null);
    }

    [TestCase(200, 100, 200, 100)]
    [TestCase(100, 200, 100, 200)]
    [TestCase(40, 40, 100, 100)]
    public void APhotoCoversItsBox(int width, int height, float across, float up)
    {
        // The box is 100 by 100, and the photo is scaled until neither side falls short. 200 by
        // 100 fits as it is; 40 by 40 grows by 2.5 to 100 by 100.
        var image = Put();
        var frame = new SceneObject("frame", game.canvas.owner);
        frame.Add<Mask>();
        image.owner.SetParent(frame);
        var load = Assets.Load<Picture>(OnTheNet($"{width}x{height}", width, height));
        game.Until(() => load.isDone);
        // Made after the wait, so no step has passed over it before its size is read.
        var unseen = Put();
        unseen.owner.SetParent(frame);
        image.Show(load.asset!);
        unseen.Show(load.asset!);
        Assert.That((image.rect.sizeDelta, unseen.rect.sizeDelta), Is.EqualTo((new Vector2(across, up), new Vector2(across, up))),
            "also one that no layout has seen yet");
    }

    [Test]
    public void ANewAddressUnderTheSameKeyFreesTheOldDownload()
    {
        string Kept() => string.Concat(new[] { "one",
            "two" }.Where(name => File.Exists(Downloads.FileOf($"https://pictures.test/{name}.png"))));
        var (one, two) = (OnTheNet("one", 1, 1), OnTheNet("two", 1, 1));
        // The same address twice changes nothing. A different one under the key deletes the
        // earlier download and is remembered in its place.
        ImageCachingManager.CheckClearCache("banner", one);
        ImageCachingManager.CheckClearCache("banner", one);
        Assert.That(Kept(), Is.EqualTo("onetwo"));
        ImageCachingManager.CheckClearCache("banner", two);
        Assert.That((Kept(), StorageService.GetString("banner")), Is.EqualTo(("two", two)));
    }
}
