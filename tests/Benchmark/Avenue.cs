/*
 * Compares the time the engine takes to repaint a street of houses with the time raylib takes to
 * draw the same triangles from bare meshes. Melted makes the whole street from one scene file,
 * Single makes house after house; both hand their builder to Measure, which sets up host, window,
 * camera and light before running it. Plain then gathers the triangles of the finished street, and
 * Upload turns them into meshes. Garbage stands apart and counts allocated bytes instead of time.
 */
using System.Numerics;
using Raylib_cs;
using Model = Engine.Model;

namespace Streetlore.Benchmark;

/// <summary>Four hundred houses in two long rows, seen from the middle of the road.</summary>
static class Avenue
{
    const int Count = 400, Width = 450, Height = 800;

    /// <summary>
    /// Even numbers stand at x = -9, odd ones at 9, and each pair is 9 further on: 0 gives (-9, 0,
    /// 0), 1 gives (9, 0, 0), 399 gives (9, 0, 1791).
    /// </summary>
    static Vector3 PlaceOf(int i) => new(i % 2 == 0 ? -9 : 9, 0, i / 2 * 9);

    public static double Melted() => Measure(() =>
    {
        var file = Path.Combine(Path.GetTempPath(), $"street-{Environment.ProcessId}");
        Directory.CreateDirectory(file);
        try
        {
            var flats = File.ReadAllText(Content.Current.FileOf("scenes/Flats.xml"));
            File.WriteAllText(Path.Combine(file, "Flats.xml"), flats);
            File.Copy(Content.Current.FileOf("styles.xml"), Path.Combine(file, "styles.xml"), overwrite: true);
            var row = Enumerable.Range(0, Count).Select(i => $"<use template=\"Flats\" pos=\"{PlaceOf(i).X} 0 {PlaceOf(i).Z}\"/>");
            File.WriteAllText(Path.Combine(file, "Row.xml"), $"<object>{string.Concat(row)}</object>");
            // Kept so that later lookups find the ordinary content again once the street is made
            // from the temporary folder.
            var before = Content.Current;
            var street = new Content(file)["Row"].Make();
            Content.Current = before;
            return street;
        }
        finally { Directory.Delete(file, recursive: true); }
    });

    public static double Single() => Measure(() =>
    {
        var street = new SceneObject("street");
        for (var i = 0; i < Count; i++) Content.Current["Flats"].Make(street).position = PlaceOf(i);
        return street;
    });

    /// <summary>Bytes that a frame in the window leaves behind, with a scene and a screen in it.</summary>
    public static double Garbage()
    {
        using var host = new Host(new WindowDevice("Streetlore"));
        var canvas = Canvas.Make(Width, Height);
        using var window = new Window(canvas, Width, Height);
        Content.Current["scenes/LanternAlley"].Make();
        Content.Current["UIController"].Make(canvas.owner).rect!.Stretch();
        BattleUI.Instance.Show(0);
        return Clock.Garbage(() => window.Run(1), 120);
    }

    static double Measure(Func<SceneObject> build)
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(Width, Height), Width, Height);
        // With no cap on frames, EndDrawing does not wait, and no waiting is measured as drawing.
        Raylib.SetTargetFPS(0);
        var eye = new SceneObject("eye") { position = new(0, 6, -20) };
        eye.Add<Camera>().far = 1000;                        // as far as the library's own camera
        Content.Current["light/noon"].Make();
        var street = build();
        host.Step();
        // Plain runs once, before the first round, so gathering and uploading are not timed. A
        // result of 2 means that the engine takes twice as long.
        return Clock.Ratio(window.Repaint, Plain(street));
    }

    /// <summary>
    /// Equal corners share one vertex: A B C A C D gives the indices 0 1 2 0 2 3 and four vertices.
    /// The indices are ushort, so one call can take at most 65536 different corners.
    /// </summary>
    static Mesh Upload(Corner[] corners)
    {
        var known = new Dictionary<Corner, ushort>();
        var indices = new ushort[corners.Length];
        for (var k = 0; k < corners.Length; k++)
            if (!known.TryGetValue(corners[k], out indices[k])) known[corners[k]] = indices[k] = (ushort)known.Count;
        var mesh = new Mesh(known.Count, indices.Length / 3);
        mesh.AllocVertices();
        mesh.AllocNormals();
        mesh.AllocColors();
        mesh.AllocTexCoords();
        mesh.AllocIndices();
        foreach (var (corner, index) in known)
        {
            mesh.VerticesAs<Vector3>()[index] = corner.Place;
            mesh.NormalsAs<Vector3>()[index] = corner.Normal;
            mesh.ColorsAs<uint>()[index] = corner.Color;
        }
        indices.CopyTo(mesh.IndicesAs<ushort>());
        Raylib.UploadMesh(ref mesh, false);
        return mesh;
    }

    /// <summary>All triangles of the street as one heap, drawn by the library's own calls and nothing else.</summary>
    static Action Plain(SceneObject street)
    {
        var corners = new List<Corner>();
        Collect(street, Matrix4x4.Identity);
        // 60000 is a multiple of 3, so no triangle is split between two meshes, and it stays
        // within what a ushort index can reach.
        var meshes = corners.Chunk(60000).Select(Upload).ToList();
        var material = Raylib.LoadMaterialDefault();
        // Looks towards -Z from z = 20, which mirrors the eye at z = -20 in Measure.
        var camera = new Camera3D(new(0, 6, 20), new(0, 6, 0), Vector3.UnitY, 60, CameraProjection.Perspective);
        return () =>
        {
            Raylib.BeginDrawing();
            Raylib.ClearBackground(Color.SkyBlue);
            Raylib.BeginMode3D(camera);
            foreach (var mesh in meshes) Raylib.DrawMesh(mesh, material, Matrix4x4.Identity);
            Raylib.EndMode3D();
            Raylib.EndDrawing();
        };

        void Collect(SceneObject thing, Matrix4x4 parent)
        {
            var place = thing.local * parent;
            if (thing.Get<Model>() is { } model)
                foreach (var corner in model.meshes.corners)
                {
                    var at = Vector3.Transform(corner.Place, place);
                    corners.Add(corner with { Place = at with { Z = -at.Z } });        // the library's world is mirrored
                }
            foreach (var child in thing.children) Collect(child, place);
        }
    }
}
