/*
 * Builds models from templates and drafts and checks their meshes by measuring them: volume,
 * colour, extent, and whether two copies hold the same mesh object. Templates written with
 * `_content.Write` are found again as T0, T1 and so on, in the order given, and Make builds a
 * scene object whose Model holds the finished mesh. The later tests fill a Draft by hand, cut it
 * in parts and compare what comes out.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>Models are built from shapes that a template writes.</summary>
public class ShapeRules : WithContent
{
    /// <summary>A shape with a wrong size, a hole or a face turned inwards has a wrong volume.</summary>
    [TestCase("<box size='1 2 3'/>", 6)]
    [TestCase("<box size='1 2 3' bevel='0.05'/>", 6)]
    [TestCase("<ball r='1'/>", 4.2f)]
    [TestCase("<ball r='1 2 3' flat='true' rot='10 20 30'/>", 22)]
    [TestCase("<cylinder points='0 1 0' r='1'/>", 3.1f)]
    [TestCase("<cylinder points='1 0 0, 4 0 0' r='1 0'/>", 3.1f)]
    [TestCase("<limb points='0 0 0, 0 2 0' r='0.5'/>", 2.1f)]
    [TestCase("<lathe points='0 0, 1 0, 1 0, 1 1, 1 1, 0 1'/>", 3.1f)]
    [TestCase("<ring r='1 0.2'/>", 0.75f)]
    [TestCase("<slab points='0 0, 2 0, 2 1, 1 1, 1 2, 0 2' thick='1'/>", 3)]
    [TestCase("<slab points='0 2, 1 2, 1 1, 2 1, 2 0, 0 0' thick='1'/>", 3)]
    [TestCase("<box pos='2 2 2' rot='0 20 0' mirror='xyz'/>", 8)]
    [TestCase("<box pos='2 0 0' repeat='5'/>", 5)]
    [TestCase("<box pos='2 0 0' repeat='3000' step='0.5 0 0'/>", 3000)]         // more corners than an index can count
    [TestCase("<object mirror='x'><ball r='1' pos='2 0 0' repeat='2' step='0 3 0'/></object>", 16.8f)]
    public void AShapeIsClosedAndAsLargeAsItSays(string shape, float wanted)
    {
        var corners = _content.Write($"<object>{shape}</object>").Make().Get<Model>()!.meshes.corners;
        // Each triangle spans a tetrahedron with the origin, and their signed volumes add up to
        // that of a closed body wherever it stands. A face turned inwards subtracts instead. The
        // cone with radius 1 and length 3 gives π · 3 / 3 = 3.1, and a unit box mirrored in x, y
        // and z gives 2 · 2 · 2 = 8. Ten percent leaves room for round shapes made of flat faces.
        var volume = corners.Chunk(3).Sum(face => Vector3.Dot(face[0].Place, Vector3.Cross(face[1].Place, face[2].Place)) / 6);
        Assert.That(volume, Is.EqualTo(wanted).Within(10).Percent);
    }

    [Test]
    public void PartsMeltTogetherAndKeepTheirColours()
    {
        // T1 uses T0 twice: `one` sets the coat to a colour of its own, `two` names `all`, which
        // is looked up among the colours of T1 and gives green.
        _content.Write(
            """<object><Colors coat="#FF0000"/><box color="coat"/><object pos="1 0 0"><ball r="1"/></object><object id="lid"><box color="coat"/></object></object>""",
            """<object><Colors all="#00FF00"/><use template="T0" id="one" coat="#0000FF"/><use template="T0" id="two" coat="all"/></object>""");
        var made = Content.Current["T0"].Make();
        Assert.That(string.Join(" ", made.children.Select(child => child.name)), Is.EqualTo("lid"),
            "what stands still melts into its parent, what has an id stays");
        Assert.That(made.Get<Model>()!.meshes, Is.SameAs(Content.Current["T0"].Make().Get<Model>()!.meshes), "copies share their mesh");

        var both = Content.Current["T1"].Make();
        Assert.That((ColorOf(made), ColorOf(both.Find("one")!), ColorOf(both.Find("two")!)),
            Is.EqualTo((0xFF0000FF, 0xFFFF0000, 0xFF00FF00)), "each use has its own colours");
        // The clone begins with the shared mesh, so the new colour must give it one of its own, or
        // the first copy would turn white too.
        var copy = made.Clone();
        copy.Get<Colors>()!["coat"] = SKColors.White;
        Assert.That((ColorOf(copy), ColorOf(copy.Find("lid")!), ColorOf(made)), Is.EqualTo((0xFFFFFFFF, 0xFFFFFFFF, 0xFF0000FF)),
            "a change of colour reaches the parts of one copy alone");

        // The colour is packed with red in the lowest byte: 0xFF0000FF is red and 0xFFFF0000 is
        // blue. The first corner stands for the whole mesh.
        static uint ColorOf(SceneObject thing) => thing.Get<Model>()!.meshes.corners[0].Color;
    }

    /// <summary>Else an hour of play would hold the models of every place that it has seen.</summary>
    [TestCase(10, true)]
    [TestCase(3000, false)]
    public void ModelsOfPlacesLeftLongAgoGo(int frames, bool isKept)
    {
        _content.Write("<object><box/></object>", "<object/>");
        // Makes a fresh copy each time; it gets the same mesh object only while that one is still
        // kept for the template.
        Meshes Built() => Content.Current["T0"].Make().Get<Model>()!.meshes;
        var shown = Content.Current["T0"].Make().Get<Model>()!;
        var before = shown.meshes;
        // The waiting comes before the change of scene, so the age of the mesh decides: after 10
        // frames it is still kept, after 3000 it is built anew. The model in `shown` holds its
        // mesh in either case.
        for (var k = 0; k < frames; k++) _game.host.Step();
        Scenes.Load("T1");
        for (var k = 0; k < 3; k++) _game.host.Step();
        Assert.That((Scenes.active, Built() == before, shown.meshes == before), Is.EqualTo(("T1", isKept, true)), "who shows it keeps it");
    }

    /// <summary>Else all that lies between them is drawn anew whenever they move.</summary>
    [Test]
    public void WhoStandAroundAPlaceTogetherAreOnePartEach()
    {
        _content.Write("""<object><ball pos="9 0 0"/><ball pos="-9 0 1"/><ball pos="2 0 9"/></object>""");
        var parts = Content.Current["T0"].Make().Get<Model>()!.meshes.parts;
        // A ball is 1 wide by default. If the three shared a part, it would reach from -9.5 to
        // 9.5.
        Assert.That(parts.Select(part => part.Bounds.size.X), Is.EqualTo((float[])[1, 1, 1]).Within(0.1f));
    }

    /// <summary>More roofs than fit into one mesh, in a row that leads away.</summary>
    [Test]
    public void ATownCutInPartsKeepsAllItsTriangles([Values] bool isFlat)
    {
        const int Roofs = 30_000;
        var draft = new Draft();
        // As 7 and 30,000 have no common factor, each place from 0 to 29,999 comes up exactly
        // once, but triangles that follow each other lie 7 apart. Cutting the list in its given
        // order would therefore give parts that are far too long.
        for (var k = 0; k < Roofs; k++) draft.Triangle(new(k * 7 % Roofs, 0, 0), new(k * 7 % Roofs, 0, 1), new(k * 7 % Roofs + 1, 0, 0));
        // Sorted, because cutting may change the order of the triangles but must not lose or
        // double one.
        static List<float> Places(Draft draft) => [.. draft.Corners().Chunk(3).Select(corners => corners.Min(corner => corner.Place.X)).Order()];
        var before = Places(draft);
        draft.CutInParts(isFlat);
        Assert.That(Places(draft), Is.EqualTo(before));
        Assert.That(draft.parts.Max(part => part.Bounds.size.X), Is.LessThan(Roofs / 10f));
    }

    /// <summary>Else a whole town would be drawn anew, with its shadows, whenever a house in it changes.</summary>
    [TestCase(3, true), TestCase(4, false)]
    public void APieceOfATownThatIsMadeAnewLooksAsBeforeWhereNoHouseHasChanged(float tall, bool isSame)
    {
        static ulong LookOf(float tall)
        {
            var draft = new Draft();
            // Only house 200, at x = 2000, depends on `tall`. With 3 it is like all the others, so
            // two drafts built separately must get the same look; with 4 the look must differ.
            for (var k = 0; k < 300; k++) draft.Box(new(k * 10, 0, 0), Vector2.UnitX, new(8, k == 200 ? tall : 3, 8));
            draft.CutInParts();
            return draft.look;
        }
        Assert.That(LookOf(tall) == LookOf(3), Is.EqualTo(isSame));
    }
}
