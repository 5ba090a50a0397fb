/*
 * Loads a glTF model and turns it into corners, poses and scene objects. The constructor of
 * ModelFile makes one Skin for each mesh piece it accepts, and a Skin copies the piece's corner
 * data out of the file. Pose gives matrices in the file's own space, and Write applies them and
 * mirrors the result, so a pose must never be mirrored beforehand. Read builds the object tree of
 * a template, while PosesOf works out a whole movement at its first request and keeps it.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SharpGLTF.Schema2;
using SkiaSharp;

namespace Engine;

/// <summary>A piece of a modelled figure in one material, as it was modelled. Its x is mirrored: the file is right-handed, and its front stays towards +z.</summary>
sealed class Skin(Node node, MeshPrimitive piece)
{
    /// <summary>
    /// A piece without one of these attributes gets an empty array, so Write looks at the length
    /// before it indexes.
    /// </summary>
    readonly Vector3[] _places = Read(piece, "POSITION", accessor => accessor.AsVector3Array()), _normals = Read(piece, "NORMAL", accessor => accessor.AsVector3Array());
    readonly Vector2[] _onPicture = Read(piece, "TEXCOORD_0", accessor => accessor.AsVector2Array());
    readonly Vector4[] _colors = Read(piece, "COLOR_0", accessor => accessor.AsColorArray(1));
    readonly Vector4[] _joints = Read(piece, "JOINTS_0", accessor => accessor.AsVector4Array()), _weights = Read(piece, "WEIGHTS_0", accessor => accessor.AsVector4Array());
    readonly Vector4 _paint = piece.Material?.FindChannel("BaseColor")?.Color ?? Vector4.One;

    /// <summary>
    /// B and C change places because mirroring x would otherwise turn each triangle's front to the
    /// back. The casts lose nothing, as the constructor of ModelFile lets in 65535 corners at most.
    /// </summary>
    public readonly ushort[] indices = [.. piece.GetTriangleIndices().SelectMany(triangle => (ushort[])[(ushort)triangle.A, (ushort)triangle.C, (ushort)triangle.B])];
    public readonly Picture? picture = PictureOf(piece);
    public string name => piece.Material?.Name is { Length: > 0 } own ? own : node.Name ?? "part";

    static T[] Read<T>(MeshPrimitive piece, string name, Func<Accessor, IList<T>> read) => piece.GetVertexAccessor(name) is { } accessor ? [.. read(accessor)] : [];

    static Picture? PictureOf(MeshPrimitive piece)
        => piece.Material?.FindChannel("BaseColor")?.Texture?.PrimaryImage?.Content.Content is { Length: > 0 } bytes ? new() { pixels = SKImage.FromEncodedData(bytes.ToArray()) } : null;

    /// <summary>What each joint does to the corners that hang on it, at a moment of a movement or as it was modelled.</summary>
    public Matrix4x4[] Pose(Animation? movement, float time)
    {
        // Without joints the node's own place is the single matrix, which Write takes as pose[0]
        // for every corner.
        if (node.Skin is not { } skin) return [PlaceOf(node)];
        var pose = new Matrix4x4[skin.JointsCount];
        for (var k = 0; k < pose.Length; k++)
        {
            var (joint, bind) = skin.GetJoint(k);
            // Vectors multiply from the left here: a corner first goes into the joint's space,
            // then with the joint into the scene.
            pose[k] = bind * PlaceOf(joint);
        }
        return pose;

        Matrix4x4 PlaceOf(Node at) => movement is null ? at.WorldMatrix : at.GetWorldMatrix(movement, time);
    }

    /// <summary>All corners in a pose, in the order that the indices mean.</summary>
    public void Write(Packed[] corners, Matrix4x4[] pose)
    {
        for (var k = 0; k < _places.Length; k++)
        {
            var way = _joints.Length == 0 || _weights.Length == 0 ? pose[0] : Blend(pose, _joints[k], _weights[k]);
            var (place, normal) = (Vector3.Transform(_places[k], way), _normals.Length > 0 ? Vector3.TransformNormal(_normals[k], way) : Vector3.UnitY);
            var color = _paint * (_colors.Length > 0 ? _colors[k] : Vector4.One);
            var at = _onPicture.Length > 0 ? _onPicture[k] : default;
            // Mirrored only after the pose has been applied, since the joints still count in the
            // file's right-handed space.
            corners[k] = new(place with { X = -place.X }, Draft.NormalOf(normal with { X = -normal.X }), Ink(color), default, default, (Half)at.X, (Half)at.Y);
        }
    }

    /// <summary>
    /// The sum is not divided by the weights, so they should add up to 1. A joint of weight 0 is
    /// looked up too and needs a valid index.
    /// </summary>
    static Matrix4x4 Blend(Matrix4x4[] pose, Vector4 joints, Vector4 weights)
        => pose[(int)joints.X] * weights.X + pose[(int)joints.Y] * weights.Y + pose[(int)joints.Z] * weights.Z + pose[(int)joints.W] * weights.W;

    /// <summary>The file counts colours as light, pictures as paint.</summary>
    static uint Ink(Vector4 light)
    {
        // The root stands in for the picture's colour curve: light of 0.25 becomes 0.5 and is
        // stored as 127. Alpha is no light and goes in without a root.
        static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255);
        return Byte(MathF.Sqrt(light.X)) | Byte(MathF.Sqrt(light.Y)) << 8 | Byte(MathF.Sqrt(light.Z)) << 16 | Byte(light.W) << 24;
    }

    public int count => _places.Length;

    /// <summary>As it was modelled, for everything that wants plain triangles.</summary>
    public Pieces<Corner> Corners()
    {
        var packed = new Packed[count];
        Write(packed, Pose(null, 0));
        var corners = new Pieces<Corner>();
        // Shared corners are repeated, one for each index, so every three in a row make a
        // triangle.
        foreach (var index in indices)
        {
            ref readonly var corner = ref packed[index];
            corners.Add(new(corner.Place, Draft.NormalFrom(corner.Normal), corner.Color, 0, 0, new((float)corner.Across, (float)corner.Down)));
        }
        return corners;
    }
}

/// <summary>A glTF file: a modelled figure or thing with its movements.</summary>
public sealed class ModelFile : IAsset
{
    const int FramesASecond = 30;

    readonly ModelRoot _root;
    /// <summary>
    /// By name, then frame, skin and joint. Callers get the kept arrays themselves, so writing into
    /// them would change later frames.
    /// </summary>
    readonly Dictionary<string, Matrix4x4[][][]> _baked = [];

    internal ModelFile(string file)
    {
        _root = ModelRoot.Load(file);
        // Pieces without places, or with more corners than 16-bit indices can reach, are left out
        // without a report.
        foreach (var node in Node.Flatten(_root.DefaultScene))
            foreach (var piece in node.Mesh?.Primitives ?? [])
                if (piece.GetVertexAccessor("POSITION") is { Count: <= ushort.MaxValue }) skins.Add(new(node, piece));
    }

    internal readonly List<Skin> skins = [];

    /// <summary>The names of its movements.</summary>
    public IEnumerable<string> movements => _root.LogicalAnimations.Select(movement => movement.Name);
    /// <summary>
    /// An unknown name gives 0 here, whereas PosesOf throws.
    /// </summary>
    public float SecondsOf(string movement) => Find(movement)?.Duration ?? 0;

    Animation? Find(string name) => _root.LogicalAnimations.FirstOrDefault(movement => movement.Name == name);

    /// <summary>The poses of all skins, frame by frame; worked out once.</summary>
    internal Matrix4x4[][][] PosesOf(string name)
    {
        if (_baked.TryGetValue(name, out var poses)) return poses;
        var movement = Find(name) ?? throw new ArgumentException($"There is no movement \"{name}\"{Vocabulary.Nearest(name, movements)}");
        // Rounded up, with one more pose for the end: 0.51 seconds give 16 steps and 17 poses, the
        // last held at 0.51 instead of 0.533. A movement of no length still gets two.
        var count = Math.Max(1, (int)MathF.Ceiling(movement.Duration * FramesASecond));
        float SecondsAt(int frame) => MathF.Min(frame / (float)FramesASecond, movement.Duration);
        return _baked[name] = [.. Enumerable.Range(0, count + 1).Select(frame => skins.Select(skin => skin.Pose(movement, SecondsAt(frame))).ToArray())];
    }

    /// <summary>
    /// Rounds down and stays on the last frame after the end: of 17 poses, 2 seconds give number
    /// 16. The count must be at least 1, or Clamp throws.
    /// </summary>
    internal static int FrameAt(float time, int count) => Math.Clamp((int)(time * FramesASecond), 0, count - 1);

    /// <summary>The objects of a template: one for each material, below one that can move them.</summary>
    internal static SceneObject Read(Content content, string file)
    {
        // Made before the try, so a file that fails still yields an object, with whatever parts
        // were finished by then.
        var thing = SceneObject.Asleep(Path.GetFileNameWithoutExtension(file), null);
        try
        {
            var model = new ModelFile(file);
            foreach (var skin in model.skins)
            {
                var part = SceneObject.Asleep(skin.name, thing);
                part.Add(new Model { form = Form.Of(skin.Corners) });
                if (skin.picture is not null) part.Add(new Material { picture = skin.picture });
            }
            if (model.movements.Any()) thing.Add(new Skeleton { file = model });
        }
        catch (Exception e) { content.Report(new(content.NameOf(file), 1, 1), $"this model cannot be read: {e.Message}"); }
        return thing;
    }
}
