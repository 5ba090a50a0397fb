/*
 * Checks the calculations behind the map on small made-up inputs: the numbers that buildings get
 * from their ids, the ranges and conditions that choose their outlook, and the averaging and
 * measuring of positions. The last test plays a cut scene and follows the main camera's stack
 * while it runs. Apart from that one, the tests call the methods directly and let no time pass.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The map's houses, cells and positions, without a city around them.</summary>
public class MapHouseRules : GameTest
{
    /// <summary>
    /// The last id holds the largest int, so whatever is worked out from it must not overflow. An
    /// id without a number still gets a valid one, here 22.
    /// </summary>
    [TestCase("bldg-205", 45)]
    [TestCase("bldg-x", 22, Description = "no number counts as 0")]
    [TestCase("bldg-2147483647", 9)]
    public void NeighboursHaveNumbersFarApart(string id, int number) => Assert.That(VectorMapFeature.NumberOf(id), Is.EqualTo(number));

    /// <summary>
    /// The lower bound belongs to the range. An open "-20" takes 20 but not 19, so it does not mean
    /// "up to 20". Text that is no range matches nothing, not even 0.
    /// </summary>
    [TestCase("10-20", 10, true)]
    [TestCase("10-20", 21, false)]
    [TestCase("-20", 20, true)]
    [TestCase("-20", 19, false)]
    [TestCase("7", 7, true)]
    [TestCase("x", 0, false)]
    [TestCase("-", 0, false)]
    [TestCase("1-2-3", 2, false)]
    public void NumbersAreMeantByRanges(string range, int number, bool isMeant)
        => Assert.That(VectorMapFeature.IsMatch(number, range), Is.EqualTo(isMeant));

    /// <summary>
    /// A square footprint with its corner at the origin: the default side of 12 gives an area of
    /// 144, a side of 4 only 16.
    /// </summary>
    static Building House(string id, float height, float side = 12)
        => new(id, [new(0, 0), new(side, 0), new(side, side), new(0, side)], height, null, 0);

    [Test]
    public void HousesWearWhatTheirNumberAndHeightAllow()
    {
        var outlooks = new BuildingOutlooks(mBuildingOutlook.Parse(Json.ReadObject("""
            {
                "general": {
                    "roof": { "45": { "roof": "map/roofs/Garden", "conditions": { "minHeight": 10 } } },
                    "side": {}, "material": { "0-99": { "wallMaterial": "FF0000", "conditions": { "maxHeight": 9 } } }
                },
                "specify": { "bldg-7": { "roofMaterial": "00FF00" } }
            }
            """)));
        var tall = outlooks.DressFor(House("bldg-205", 12))!;
        // The house has number 45. At height 12 it passes the roof's minimum of 10 and fails the
        // wall's maximum of 9, so it gets a garden and no wall colour. The turn of 162 is 45
        // hundredths of 360 degrees.
        Assert.That((tall.OnRoof is not null, tall.Wall, tall.Turn), Is.EqualTo((true, (uint?)null, 162f)));
        // The roof is too small and the wall rule does not fit the height, and with nothing to
        // wear the whole dress is null.
        Assert.That(outlooks.DressFor(House("bldg-205", 12, side: 4)), Is.Null, "a garden needs a roof below it");
        Assert.That(outlooks.DressFor(House("bldg-205", 8))!.Wall, Is.EqualTo(0xFF0000u));
        var own = outlooks.DressFor(House("bldg-7", 8))!;
        // The rule for this id names only a roof colour, and the wall stays null: the general
        // rules do not fill in what it leaves out.
        Assert.That((own.Wall, own.Roof), Is.EqualTo(((uint?)null, (uint?)0x00FF00)), "its own rule stands above the general ones");
    }

    [Test]
    public void ThePlaceIsTheMeanOfTheLastSecond()
    {
        var (here, there) = (new Location(22.288f, 114.163f, 0), new Location(22.289f, 114.163f, 0));
        var window = Enumerable.Repeat(here, 9).ToList();
        Assert.That(sUpdateLocation.Mean(window), Is.Null, "too few");
        window.Add(here);
        // Compared without tolerance: averaging ten equal values must not shift them by a rounding
        // error.
        Assert.That((sUpdateLocation.Mean(window)!.lat, sUpdateLocation.Mean(window)!.lng), Is.EqualTo((here.lat, here.lng)),
            "who stands still stays exactly there");
        window.AddRange(Enumerable.Repeat(there, 10));
        // Ten readings of each place are in the window now, so the mean lies halfway.
        Assert.That(sUpdateLocation.Mean(window)!.lat, Is.EqualTo(22.2885f).Within(1e-5f));
        // A thousandth of a degree of latitude is about 111.3 metres. Near 22 a float moves in
        // steps of about 0.2 metres, hence the tolerance.
        Assert.That(Location.GetDistance(here, there), Is.EqualTo(111.3).Within(0.3));
        Assert.That(Location.EquirectangularProjection(here, here), Is.EqualTo(Vector3.Zero));
    }

    [Test]
    public void ACutSceneIsOverAtItsSignal()
    {
        // Camera.Main is read below, so a camera with the main tag has to exist before the scene
        // is set up.
        new SceneObject("eye") { tag = Camera.MainTag }.Add<Camera>();
        var scene = Content.Current[OrganizationCutSceneHandler.Default].Make().Get<OrganizationCutSceneHandler>()!;
        // The tuple is evaluated from left to right, so Setup has run before the other two values
        // are read.
        Assert.That((scene.Setup(), scene.isPlaying, Camera.Main!.stack.Count), Is.EqualTo((true, true, 1)));
        game.Step(3.5f);
        // The scene has to take its camera off the stack again, or it would stay over the main
        // one.
        Assert.That((scene.isPlaying, Camera.Main.stack.Count), Is.EqualTo((false, 0)));

        var empty = new SceneObject("empty").Add<OrganizationCutSceneHandler>();
        Assert.That(empty.Setup(), Is.False);
        game.Step(0.1f);
        Assert.That(empty.IsAlive(), Is.False, "nothing to play, nothing left");
    }
}
