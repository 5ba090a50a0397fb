using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Notes down what a camera sees, so that <see cref="Movers"/> can tell what of it looks other than before.</summary>
sealed class Sketch(Brush brush)
{
    public readonly List<Trace> traces = [];
    /// <summary>Stands for the eye, the light and all else that concerns the whole picture.</summary>
    public ulong view { get; private set; }
    /// <summary>Stands for what the camera's stack draws over that; 0 for nothing.</summary>
    public ulong above { get; private set; }
    /// <summary>The way from the world to the picture.</summary>
    public Matrix4x4 onScreen { get; private set; }
    Sunshine? _sun;
    float _ground;

    /// <param name="print">What else concerns the whole picture.</param>
    public void Take(Fingerprint print, Sight sight, Camera? camera, Matrix4x4 onScreen, bool hasShadows = true)
    {
        var (eye, light) = (sight.EyeOf(camera), sight.daylight ?? Daylight.Noon);
        (this.onScreen, _sun, _ground, above) = (onScreen, hasShadows ? eye.In(light) : null, sight.ground.Y, 0);
        traces.Clear();
        light.Describe(ref print);
        print.AddWhich(RenderQuality.Current);
        print.Add(RenderQuality.Share);
        Describe(ref print, sight, eye, camera?.layers ?? ~0);
        if (camera is not null)
        {
            print.Add((ulong)camera.backdrop);
            print.Add(camera.background);
            TakeAbove(sight, camera);
        }
        view = print.sum;
    }

    void TakeAbove(Sight sight, Camera camera)
    {
        var (first, stack) = (traces.Count, new Fingerprint());
        foreach (var own in camera.stack)
            if (own.IsAlive() && own.isOn) Describe(ref stack, sight, sight.EyeOf(own), own.layers);
        if (traces.Count == first) return;
        for (var k = first; k < traces.Count; k++) stack.Add(traces[k].Fingerprint);
        traces.RemoveRange(first, traces.Count - first);    // another eye sees them somewhere else
        above = stack.sum;
    }

    void Describe(ref Fingerprint print, Sight sight, Eye eye, int layers)
    {
        eye.Describe(ref print);
        print.Add((ulong)layers);
        sight.Trace(traces, layers);
        sight.TraceLamps(traces, eye);
        brush.Start(eye.Place);
        foreach (var (loose, place, finish, _) in sight.looses)
        {
            if ((layers & 1 << loose.owner.layer) == 0) continue;
            var first = brush.count;
            loose.Paint(brush, place);
            if (brush.count == first) continue;
            var corners = brush.corners.AsSpan(first, brush.count - first);
            var own = new Fingerprint();
            finish.Describe(ref own);
            own.Add(MemoryMarshal.AsBytes(corners));
            var bounds = Bounds.None;
            foreach (ref readonly var corner in corners) bounds = bounds.With(corner.Place);
            traces.Add(new(own.sum, bounds, Matrix4x4.Identity, false, IsFree: true));
        }
    }

    /// <summary>The parts that look other than when these were asked last.</summary>
    /// <param name="hasFree">Else those who are free do not count.</param>
    /// <param name="hasAbove">What lies over all of it counts, too.</param>
    public IReadOnlyList<SKRect> Compare(Movers movers, bool hasFree = true, bool hasAbove = false)
        => movers.Find(traces, hasAbove ? view + above : view, onScreen, _sun, _ground, hasFree);
}
