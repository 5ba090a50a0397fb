using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>Paints a scene that has its shadows: first all that is solid, then the sky, and at last what is clear.</summary>
sealed class Painter
{
    const string Lamps = "LAMPS 2", Shadows = "SHADOWS", Pictures = "PICTURE";

    /// <summary>One for each kind of thing and scene, built when one first needs it.</summary>
    readonly WorldShader?[] _shaders = new WorldShader?[8];
    readonly Sky _sky = new();
    readonly Textures _textures = new();
    readonly List<(int First, int End, Finish Finish)> _strokes = [];
    /// <summary>The one of them that draws now, and the way from the world to the screen.</summary>
    WorldShader _shader = null!;
    Matrix4x4 _way;
    /// <summary>As much of the picture as is drawn.</summary>
    SKRect _seen;
    /// <summary>What lights this view, for each shader that draws a part of it.</summary>
    (Daylight Light, Vector3 ToSun, Eye Eye, List<(Lamp Lamp, Vector3 Place, float)> Lamps) _light;
    int _views;
    SunShadows _shadows = null!;
    Skyline? _skyline;
    Finish _finish;
    Blend _blend;

    public readonly Brush brush = new();

    /// <summary>Reads a picture before somebody paints with it. True when there is nothing to wait for.</summary>
    public bool Prepare(Picture? picture) => _textures.Prepare(picture);

    /// <param name="seen">The part of the picture that is wanted; all else may stay as it is.</param>
    /// <param name="hasLoose">Sparks and trails belong to those who pass before the scene.</param>
    public void Paint(Sight sight, Eye eye, Daylight light, SunShadows shadows, Matrix4x4 onScreen, SKRect seen, Paper paper, bool hasLoose = true)
    {
        (_shadows, _seen, _skyline) = (shadows, seen, sight.skyline);
        Cover(paper);
        Pass.Enter();
        SetLight(light, Vector3.Normalize(light.toSun), eye, sight.lamps);
        Begin(onScreen);
        DrawModels(sight, clear: false);
        Rlgl.DisableColorBlend();
        if (paper.Backdrop == Backdrop.Sky) _sky.Draw(eye, light, onScreen);
        Rlgl.EnableColorBlend();
        Rlgl.DisableDepthMask();
        if (paper.Backdrop == Backdrop.Sky && Sky.HasStars(light))
        {
            SetBlend(Blend.Add);
            _sky.DrawStars(eye, light, onScreen, seen);
        }
        SetBlend(Blend.Cover);
        DrawHidden(sight, onScreen);
        Begin(onScreen);
        DrawModels(sight, clear: true);
        if (hasLoose) DrawLoose(sight, eye, paper.Layers);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableDepthMask();
        Pass.Leave();
    }

    static void Cover(Paper paper)
    {
        if (paper.Backdrop == Backdrop.Nothing) return;
        Rlgl.DrawRenderBatchActive();
        if (paper.Backdrop == Backdrop.Depth) Rlgl.ColorMask(false, false, false, false);
        Rlgl.ClearColor(paper.Color.Red, paper.Color.Green, paper.Color.Blue, paper.Color.Alpha);
        Rlgl.ClearScreenBuffers();
        Rlgl.ColorMask(true, true, true, true);
    }

    /// <summary>In a texture, clear things must not punch holes into the picture.</summary>
    void SetBlend(Blend blend)
    {
        _blend = blend;
        if (blend == Blend.Add) Rlgl.SetBlendFactorsSeparate(0x0302, 1, 0, 1, 0x8006, 0x8006);
        else Rlgl.SetBlendFactorsSeparate(0x0302, 0x0303, 1, 0x0303, 0x8006, 0x8006);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
        _shader.Resume();                                   // changing the mode makes the library draw what it has, with a shader of its own
    }

    WorldShader ShaderFor(Finish finish)
    {
        var (hasLamps, hasShadows, hasPicture) = (_light.Lamps.Count > 0, _shadows.texel > 0 && !finish.ShinesThrough, finish.Picture is not null);
        ref var shader = ref _shaders[(hasLamps ? 1 : 0) + (hasShadows ? 2 : 0) + (hasPicture ? 4 : 0)];
        string?[] defines = [hasLamps ? Lamps : null, hasShadows ? Shadows : null, hasPicture ? Pictures : null];
        shader ??= new("world.vs", "world.fs", [.. defines.OfType<string>()]);
        if (shader.view == _views) return shader;
        shader.view = _views;
        SetLight(shader);
        if (hasShadows) SetShadows(shader);
        if (hasLamps) SetLamps(shader, _light.Lamps);
        return shader;
    }

    /// <summary>All that is drawn until the next call goes this way onto the screen.</summary>
    void Begin(Matrix4x4 onScreen)
    {
        _way = onScreen;
        _shader.Begin(onScreen, _seen, _skyline);
    }

    /// <summary>Another view begins.</summary>
    void SetLight(Daylight light, Vector3 toSun, Eye eye, List<(Lamp Lamp, Vector3 Place, float)> lamps)
    {
        _light = (light, toSun, eye, lamps);
        _views++;
        _shader = ShaderFor(Finish.Plain);
        SetFinish(Finish.Plain);
    }

    void SetAir(WorldShader shader)
    {
        shader.Set("eye", _light.Eye.Place.Translation);
        shader.Set("sunDirection", _light.ToSun);
        shader.Set("lamps", _light.Light.lamps);
    }

    void SetLight(WorldShader shader)
    {
        var (light, _, eye, _) = _light;
        SetAir(shader);
        shader.Set("sunLight", light.sunShines ? light.sun.linear : Vector3.Zero);
        shader.Set("skyLight", light.sky.linear);
        shader.Set("groundLight", light.ground.linear);
        shader.Set("rimLight", light.rim.linear);
        var (fog, start, length) = (light.fog.ToVector(), light.fogRange.X + (light.fogBehindFocus ? eye.Focus : 0), light.fogRange.Y - light.fogRange.X);
        shader.Set("fogLight", fog * fog);
        shader.Set("fog", new Vector3(1 / length, -start / length, light.fogMost));
        shader.Set("fogTop", 1 / light.fogTop);
        SetSightLine(shader, eye);
    }

    /// <summary>
    /// A shadow begins nearly two points of the map away from what throws it. On a map finer than this one, the flat sides of a round edge
    /// would shade each other; the houses of a town have none.
    /// </summary>
    float offsetOfShadows
    {
        get
        {
            const float Points = 1024, InTown = 0.06f, Away = 1.7f;         // of a side; metres; points
            var (own, coarser) = (_shadows.texelInWorld, _shadows.texelInWorld / (_shadows.texel * Points));
            return MathF.Max(own, MathF.Min(coarser, InTown)) * Away;
        }
    }

    void SetShadows(WorldShader shader)
    {
        shader.Set("shadowTexel", _shadows.texel);
        shader.Set("shadowOffset", offsetOfShadows);
        shader.Set("sunMatrix", _shadows.matrix);
        shader.Set("shadowMap", _shadows.texture, slot: 7);
    }

    /// <summary>Without a figure the eye is in no house's way.</summary>
    static void SetSightLine(WorldShader shader, Eye eye)
    {
        var line = new SightLine(eye.Subject ?? eye.Place.Translation, eye.Place.Translation);
        shader.Set("figure", new Vector4(line.Figure.X, line.Figure.Z, line.way.X, line.way.Y));
        shader.Set("sightLine", new Vector2(line.rise, line.strength));
    }

    void SetLamps(WorldShader shader, List<(Lamp Lamp, Vector3 Place, float)> lamps)
    {
        var (first, second) = (lamps[0], lamps.Count > 1 ? lamps[1] : lamps[0]);
        shader.Set("lampPosition[0]", new Vector4(first.Place, 1 / first.Lamp.reach));
        shader.Set("lampLight[0]", first.Lamp.Shine(_light.Light));
        shader.Set("lampPosition[1]", new Vector4(second.Place, 1 / second.Lamp.reach));
        shader.Set("lampLight[1]", lamps.Count > 1 ? second.Lamp.Shine(_light.Light) : Vector3.Zero);
    }

    /// <summary>What can be made out behind houses lies in nobody's shadow.</summary>
    void SetFinish(Finish finish)
    {
        _finish = finish;
        var shader = ShaderFor(finish);
        if (shader != _shader)
        {
            _shader = shader;
            _shader.Begin(_way, _seen, _skyline);
        }
        _shader.Set("ownTint", finish.Tint);
        _shader.Set("shine", finish.Shine);
        _shader.Set("ownRim", finish.Rim);
        _shader.Set("emission", finish.Emission * finish.Emission);
        if (finish.Picture is null) return;
        var (texture, isFlipped) = _textures.Of(finish.Picture);
        _shader.Set("texture0", texture, slot: 6);
        _shader.Set("flipped", isFlipped ? 1 : 0);
    }

    /// <summary>Metres: what is lit as if it stood so much nearer to the sun lies in no shadow of its own old form.</summary>
    const float AboveOldRoofs = 0.8f;

    /// <summary>Solid ones from near to far, clear ones the other way round.</summary>
    void DrawModels(Sight sight, bool clear)
    {
        for (var k = 0; k < sight.chosen; k++)
        {
            ref readonly var model = ref sight.Chosen(clear ? sight.chosen - 1 - k : k);
            var isFaint = model.Finish.isClear;
            if (isFaint && !clear || clear && !isFaint && !model.Drawn.hasClear) continue;
            if (model.Finish != _finish) SetFinish(model.Finish);
            if (!clear) MixOnly(model.Finish.Picture is not null);
            if (clear && model.Finish.Blend != _blend) SetBlend(model.Finish.Blend);
            if (isFaint && model.Finish.Blend == Blend.Cover) DrawDepth(model);
            var isNew = !clear && _shadows.AreOldFor(model);
            if (isNew) _shader.Set("shadowOffset", MathF.Max(offsetOfShadows, AboveOldRoofs));
            if (!clear || isFaint) Draw(model.Drawn.solid, model.Place);
            if (isNew) _shader.Set("shadowOffset", offsetOfShadows);
            if (clear) Draw(model.Drawn.clear, model.Place);
        }
    }

    /// <summary>Solid colours need not look at what lies behind them. A picture may have holes.</summary>
    static void MixOnly(bool isClear)
    {
        if (isClear) Rlgl.EnableColorBlend();
        else Rlgl.DisableColorBlend();
    }

    /// <summary>Draws faintly, and nearer than anything else, what can be made out behind a house; then once more where it is free.</summary>
    void DrawHidden(Sight sight, Matrix4x4 onScreen)
    {
        const float Faint = 0.3f;
        var nearer = new Matrix4x4(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0.05f, 0, 0, 0, -0.95f, 1);
        for (var round = 0; round < 2; round++)
            for (var k = 0; k < sight.chosen; k++)
            {
                ref readonly var model = ref sight.Chosen(k);
                if (!model.Finish.ShinesThrough || model.Finish.isClear) continue;
                Begin(round == 0 ? onScreen * nearer : onScreen);
                SetFinish(round == 0 ? model.Finish with { Tint = model.Finish.Tint with { W = Faint } } : model.Finish);
                Draw(model.Drawn.solid, model.Place);
            }
    }

    /// <summary>Sparks, trails and pictures that face the eye: all corners go to the GPU at once, the furthest first.</summary>
    void DrawLoose(Sight sight, Eye eye, int layers)
    {
        if (sight.looses.Count == 0) return;
        brush.Start(eye.Place);
        _strokes.Clear();
        foreach (var (loose, place, finish, _) in sight.looses)
        {
            if ((layers & 1 << loose.owner.layer) == 0) continue;
            var first = brush.count;
            loose.Paint(brush, place);
            if (brush.count > first) _strokes.Add((first, brush.count, finish));
        }
        if (_strokes.Count == 0) return;
        brush.Upload();
        Rlgl.DisableBackfaceCulling();
        foreach (var (first, end, finish) in _strokes)
        {
            if (finish != _finish) SetFinish(finish);
            _shader.SetPlace(Matrix4x4.Identity);
            if (finish.Blend != _blend) SetBlend(finish.Blend);
            brush.Draw(first, end);
        }
        Rlgl.EnableBackfaceCulling();
    }

    /// <summary>What shines through must not show its own back.</summary>
    void DrawDepth(in Sight.Seen model)
    {
        Rlgl.EnableDepthMask();
        Rlgl.ColorMask(false, false, false, false);
        Draw(model.Drawn.solid, model.Place);
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.DisableDepthMask();
    }

    void Draw(List<Draft.Loaded> meshes, Matrix4x4 place)
    {
        foreach (var loaded in meshes) _shader.Draw(loaded, place);
    }

    public static Meshes Ball()
    {
        var ball = new Solid();
        ball.Start(round: true);
        ball.Sphere(sides: 24);
        return new Meshes(ball.corners);
    }
}
