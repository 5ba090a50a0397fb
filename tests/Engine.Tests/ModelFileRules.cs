/*
 * Builds a small glTF file in memory and checks that Content loads it as a template with a mesh, a
 * material and an animation. Flag writes the geometry, the clip and the JSON around them; the test
 * saves it beside a broken model, makes the figure and looks at its corners, poses and playing.
 * Content.Check must name the broken file, while the log stays empty.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Figures that were modelled elsewhere.</summary>
public class ModelFileRules
{
    /// <summary>A red triangle that looks ahead and rises by a metre in a second.</summary>
    internal static string Flag()
    {
        // The offsets in the JSON count bytes of these floats: 9 for places and 9 for normals take
        // 36 each, 2 times take 8 and 2 ways take 24, so the indices begin at 104.
        float[] numbers = [0, 0, 0, 1, 0, 0, 0, 2, 0, /* normals */ 0, 0, 1, 0, 0, 1, 0, 0, 1, /* times */ 0, 1, /* ways */ 0, 0, 0, 0, 1, 0];
        // The indices 0, 1, 2 follow as 16-bit little-endian numbers; two more zeros fill up to
        // 112 bytes, a multiple of four.
        byte[] bytes = [.. numbers.SelectMany(BitConverter.GetBytes), 0, 0, 1, 0, 2, 0, 0, 0];
        return $$"""
            { "asset": { "version": "2.0" }, "scene": 0, "scenes": [{ "nodes": [0] }], "nodes": [{ "mesh": 0, "name": "cloth" }],
              "meshes": [{ "primitives": [{ "attributes": { "POSITION": 0, "NORMAL": 1 }, "indices": 4, "material": 0 }] }],
              "materials": [{ "name": "silk", "pbrMetallicRoughness": { "baseColorFactor": [1, 0, 0, 1] } }],
              "animations": [{ "name": "rise", "samplers": [{ "input": 2, "output": 3 }], "channels": [{ "sampler": 0, "target": { "node": 0, "path": "translation" } }] }],
              "buffers": [{ "byteLength": {{bytes.Length}}, "uri": "data:application/octet-stream;base64,{{Convert.ToBase64String(bytes)}}" }],
              "bufferViews": [{ "buffer": 0, "byteLength": 36 }, { "buffer": 0, "byteOffset": 36, "byteLength": 36 }, { "buffer": 0, "byteOffset": 72, "byteLength": 8 },
                { "buffer": 0, "byteOffset": 80, "byteLength": 24 }, { "buffer": 0, "byteOffset": 104, "byteLength": 6 }],
              "accessors": [{ "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0, 0, 0], "max": [1, 2, 0] }, { "bufferView": 1, "componentType": 5126, "count": 3, "type": "VEC3" },
                { "bufferView": 2, "componentType": 5126, "count": 2, "type": "SCALAR", "min": [0], "max": [1] }, { "bufferView": 3, "componentType": 5126, "count": 2, "type": "VEC3" },
                { "bufferView": 4, "componentType": 5123, "count": 3, "type": "SCALAR" }] }
            """;
    }

    [Test]
    public void AModelFileIsATemplateLikeAnyOther()
    {
        Log.Errors.Clear();
        var folder = Directory.CreateTempSubdirectory();
        File.WriteAllText(Path.Combine(folder.FullName, "Flag.gltf"), Flag());
        File.WriteAllText(Path.Combine(folder.FullName, "Broken.glb"), "no model");
        var content = new Content(folder.FullName);
        using var game = new Headless();

        var flag = content["Flag"].Make();
        var corners = flag.Find("silk")!.Get<Model>()!.meshes.corners;
        // The cross product depends on the order of the corners, so it tells which side the
        // triangle shows.
        var outwards = Vector3.Normalize(Vector3.Cross(corners[1].Place - corners[0].Place, corners[2].Place - corners[0].Place));
        Assert.That((corners.Min(corner => corner.Place.X), outwards, corners[0].Normal.Z, corners[0].Color),
            Is.EqualTo((-1f, Vector3.UnitZ, 1f, 0xFF0000FF)),
            "right and left change places, and its front stays in front");

        var bones = flag.Get<Skeleton>()!;
        // Pose 15 is halfway up, where the clip is after half a second: 30 poses to a second.
        Assert.That((string.Join(" ", bones.movements), bones.file!.PosesOf("rise")[15][0][0].Translation),
            Is.EqualTo(("rise", new Vector3(0, 0.5f, 0))));
        // Without the loop the one-second clip still plays after 0.5 seconds and is over after
        // 1.5.
        bones.loop = false;
        bones.Play("rise");
        game.Step(0.5f);
        var halfway = bones.isPlaying;
        game.Step(1);
        Assert.That((halfway, bones.isPlaying), Is.EqualTo((true, false)));

        Assert.That(content.Check().Select(mistake => mistake.ToString()), Has.One.Contains("Broken.glb(1,1)"));
        Assert.That(Log.Errors, Is.Empty);
        folder.Delete(recursive: true);
    }
}
