using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What flies over the town.</summary>
public class SkyRules : GameTest
{
    /// <summary>A cloud covers much of the picture, and each of its steps has all of that drawn anew.</summary>
    [TestCase("map/Cloud", 5)]
    [TestCase("map/Gull", 60)]
    public void CloudsDriftInFewStepsAndStillGetAsFar(string address, int steps)
    {
        var flying = Enumerable.Range(0, 2).Select(_ => Content.Current[address].Make().Get<MapDeco>()!).ToList();
        foreach (var deco in flying)
        {
            deco.Setup(address);
            deco.owner.worldPosition = new(0, deco.minHeight, 0);          // whoever begins at the edge may leave
            game.Step(0.07f);                               // they come at any time
        }
        const int Seconds = 4;
        var (start, moved) = (flying[0].owner.worldPosition, 0);
        for (var end = game.host.time + Seconds; game.host.time < end;)
        {
            var before = flying.Select(deco => deco.owner.worldPosition).ToList();
            game.Step(1 / 60f);
            foreach (var deco in flying) deco.DecoUpdate();
            if (flying.Where((deco, k) => deco.owner.worldPosition != before[k]).Any()) moved++;
        }
        Assert.That(moved, Is.EqualTo(steps * Seconds).Within(2));
        Assert.That(Vector3.Distance(start, flying[0].owner.worldPosition), Is.EqualTo(flying[0].speed * Seconds).Within(1));
    }

    /// <summary>One that passes right before the eye would veil all of the town.</summary>
    [TestCase(20, 0, 0)]
    [TestCase(60, 80, 200)]
    [TestCase(90, 255, 255)]
    public void CloudsFadeAwayBeforeTheyComeNearTheEye(float distance, int least, int most)
    {
        var cloud = Content.Current["map/Cloud"].Make();
        var deco = cloud.Get<MapDeco>()!;
        deco.Setup("map/Cloud");
        new SceneObject("eye") { position = cloud.position + new Vector3(0, 0, -distance) }.Add<Camera>();
        deco.DecoUpdate();
        Assert.That(Material.Of(cloud).tint.Alpha, Is.InRange(least, most));
    }
}
