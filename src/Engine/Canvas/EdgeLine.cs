/*
 * Draws a line just outside the shape in a mask picture, using the picture's alpha alone. For each
 * pixel the shader looks at eight points on a circle: it colours the pixel where one of them is
 * covered and the pixel itself is not. Describe reports what the look depends on, and Draw fills
 * the rectangle through the shader.
 */
using SkiaSharp;

namespace Engine;

/// <summary>Draws a line around everything that a camera sees before a clear background.</summary>
public sealed class EdgeLine : Graphic
{
    public LivePicture? mask { get; set; }
    /// <summary>In the mask's own pixels.</summary>
    public float lineWidth = 1.2f;

    static SKRuntimeShaderBuilder? _line;

    /// <summary>
    /// 0.7854 is a quarter of pi, so eight steps close the circle.
    /// </summary>
    const string Line = """
        uniform shader mask;
        uniform float2 pixels;
        uniform float reach;
        uniform half4 color;

        half there(float2 at) { return smoothstep(0.3, 0.7, mask.eval(at).a); }

        half4 main(float2 p) {
            float2 at = p*pixels;
            half near = 0;
            for (int i = 0; i < 8; i++) near = max(near, there(at + reach*float2(cos(float(i)*0.7854), sin(float(i)*0.7854))));
            return color*near*(1.0 - there(at));
        }
        """;

    public EdgeLine() => touchable = false;

    protected internal override void Describe(ref Fingerprint print)
    {
        base.Describe(ref print);
        print.Add(mask?.picture);
        print.Add(lineWidth);
    }

    protected internal override void Draw(SKCanvas canvas, float width, float height)
    {
        if (mask is not { isDisposed: false, picture.pixels: { } pixels }) return;
        _line ??= SKRuntimeEffect.BuildShader(Line);
        using var seen = pixels.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Linear));
        _line.Children["mask"] = seen;
        _line.Uniforms["pixels"] = new[] { mask.width / width, mask.height / height };
        _line.Uniforms["reach"] = lineWidth;
        var strength = color.Alpha / 255f;
        // The shader's colour must be premultiplied: full red at alpha 51 goes in as 0.2, 0, 0,
        // 0.2.
        _line.Uniforms["color"] = new[] { color.Red / 255f * strength, color.Green / 255f * strength, color.Blue / 255f * strength, strength };
        using var line = _line.Build();
        var paint = Ink(SKColors.White);
        paint.Shader = line;
        canvas.DrawRect(0, 0, width, height, paint);
        // The shader is disposed on return, so the paint must not keep it.
        paint.Shader = null;
    }
}
