/*
 * Makes a city map, steps the host until it is complete, and takes all figures from that one map
 * in turn.
 */
using Raylib_cs;

namespace Streetlore.Benchmark;

/// <summary>The map as a player sees it who stands still.</summary>
static class CityView
{
    public static (double Triangles, double Calls, double Seconds, double Walking, double Garbage) Measure(float distance)
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(450, 800), 450, 800);
        Raylib.SetTargetFPS(0);
        var map = Gallery.City.Make($"22.28795,114.16285,morning,{distance}");
        while (!map.isComplete) host.Step();
        var seconds = Clock.Of(window.Repaint, 100);           // a still picture is not drawn again
        (WorldShader.calls, WorldShader.triangles) = (0, 0);
        // A single repaint since the counters were set to zero, so they hold one frame's worth.
        window.Repaint();
        var drawn = (WorldShader.triangles, WorldShader.calls);
        // A ratio to a plain repaint, not seconds. Its 70 rounds, 10 of them warm-up, leave the
        // map moved.
        var walking = Clock.Ratio(() =>
        {
            map.owner.position += new System.Numerics.Vector3(0.05f, 0, 0.02f);
            host.Step();
        }, window.Repaint);
        return (drawn.triangles, drawn.calls, seconds, walking, Clock.Garbage(() => host.Step(), 60));
    }
}
