/*
 * Moves a figure by writing its corners anew on the processor whenever another frame of the
 * movement is due. Play fetches the poses, LateFrame advances the time and picks the frame, and
 * Pose sends the corners to the card. Load runs once, before the first pose; skins, child objects
 * and the poses within a frame must share one order.
 */
using System.Numerics;
using Raylib_cs;

namespace Engine;

/// <summary>Plays the movements that a modelled figure brought along.</summary>
public sealed class Skeleton : Behaviour
{
    public ModelFile? file;
    /// <summary>Plays when it is switched on.</summary>
    public string movement = "";
    public bool loop = true;
    public float speed = 1;

    readonly List<(Skin Skin, Model Model, Packed[] Corners, Draft.Loaded Mesh)> _parts = [];
    Matrix4x4[][][]? _poses;
    /// <summary>
    /// At -1 it equals no frame, so even frame 0 is posed after Play.
    /// </summary>
    int _shown = -1;

    public float time { get; private set; }
    public bool isPlaying => _poses is not null && (loop || time < file!.SecondsOf(movement));
    public IEnumerable<string> movements => file?.movements ?? [];

    public void Play(string movement)
    {
        (this.movement, time, _shown) = (movement, 0, -1);
        _poses = file?.PosesOf(movement);
    }

    /// <summary>
    /// Time and the corners last written stay, so the figure freezes as it stands.
    /// </summary>
    public void Stop() => _poses = null;

    protected override void Enabled() { if (movement != "") Play(movement); }

    protected override void LateFrame()
    {
        if (_poses is null) return;
        var length = file!.SecondsOf(movement);
        time += Host.Current.delta * speed;
        // With a length of 2, a time of 2.5 becomes 0.5 in a loop, else 2. A length of 0 must not
        // reach the remainder, which would be NaN.
        if (time > length) time = loop && length > 0 ? time % length : length;
        var frame = ModelFile.FrameAt(time, _poses.Length);
        if (frame == _shown || Host.Current.Draw is null) return;
        if (_parts.Count == 0) Load();
        _shown = frame;
        for (var k = 0; k < _parts.Count; k++) Pose(_parts[k], _poses[frame][k]);
    }

    /// <summary>From now on it has corners of its own, which move.</summary>
    void Load()
    {
        for (var k = 0; k < file!.skins.Count && k < owner.children.Count; k++)
        {
            var skin = file.skins[k];
            var model = owner.children[k].Get<Model>()!;
            var corners = new Packed[skin.count];
            skin.Write(corners, skin.Pose(null, 0));
            var loaded = new List<Draft.Loaded>();
            Draft.Of(corners, skin.indices).Load(loaded);
            var bounds = model.meshes.bounds;
            // Poses may reach beyond the resting shape, and these bounds are not measured again: 0
            // to 2 becomes -1 to 3.
            model.baked = new(bounds with { Low = bounds.Low - bounds.size / 2, High = bounds.High + bounds.size / 2 }, loaded, [], throwsShadow: true);
            _parts.Add((skin, model, corners, loaded[0]));
        }
        Own(() => { if (Host.Current.Draw is not null) foreach (var part in _parts) part.Mesh.Unload(); });
    }

    static unsafe void Pose((Skin Skin, Model Model, Packed[] Corners, Draft.Loaded Mesh) part, Matrix4x4[] pose)
    {
        part.Model.stance.Change();
        part.Skin.Write(part.Corners, pose);
        fixed (Packed* data = part.Corners) Rlgl.UpdateVertexBuffer(part.Mesh.Corners, data, part.Corners.Length * sizeof(Packed), 0);
    }
}
