using System.Numerics;
using Raylib_cs;

namespace Engine;

/// <summary>Where a picture of the world is drawn before its edges are smoothed.</summary>
sealed class Plate
{
    RenderTexture2D _texture;
    public RenderTexture2D texture => _texture;

    public RenderTexture2D Of(int width, int height)
    {
        if (Has(width, height)) return _texture;
        Tear();
        Platform.MakeRoom(width * height * 2 * sizeof(int));                    // colours and depths
        _texture = Raylib.LoadRenderTexture(width, height);
        if (Easel.isPlain) GraphicsCard.KeepAsSkia(_texture.Texture.Id, width, height);
        Raylib.SetTextureFilter(_texture.Texture, TextureFilter.Bilinear);
        Raylib.SetTextureWrap(_texture.Texture, TextureWrap.Clamp);
        return _texture;
    }

    public bool Has(int width, int height) => (_texture.Texture.Width, _texture.Texture.Height) == (width, height);

    public bool Is(RenderTexture2D texture) => _texture.Id != 0 && texture.Id == _texture.Id;

    /// <summary>Fills what is drawn on right now.</summary>
    public void Print(Press press, int width, int height, bool isSmooth = false) => press.Print(_texture.Texture, width, height, isSmooth);

    public void Tear()
    {
        if (_texture.Id != 0) Raylib.UnloadRenderTexture(_texture);
        _texture = default;
    }
}

/// <summary>Copies a picture of the world and smooths its edges: where the processor draws, the card's own way would cost four times the frame.</summary>
sealed class Press
{
    readonly WorldShader[] _copy = [new("screen.vs", "smooth.fs", "COPY")];
    readonly WorldShader[] _smooth = Easel.isPlain
        ? [new("screen.vs", "smooth.fs", "FIND"), new("screen.vs", "smooth.fs")]
        : [new("screen.vs", "smooth.fs", "AT_ONCE")];
    readonly uint _corners = Rlgl.LoadVertexArray();

    /// <summary>Around what is new, smoothing may find other edges than before: so many pixels.</summary>
    public const int Around = 16;

    /// <summary>Smooths what is new on a paper, and puts it at the same place of another one.</summary>
    public void Smooth(Paper drawn, RenderTexture2D smooth)
    {
        Raylib.BeginTextureMode(smooth);
        drawn.Cut(Around);
        Print(drawn.Texture.Texture, drawn.Width, drawn.Height, isSmooth: false);
        Rlgl.DisableScissorTest();
        Raylib.EndTextureMode();
    }

    /// <param name="isSmooth">Or need not be: it is only copied.</param>
    public void Print(Texture2D picture, int width, int height, bool isSmooth)
    {
        Rlgl.DrawRenderBatchActive();
        Rlgl.DisableColorBlend();
        var shaders = isSmooth ? _copy : _smooth;
        if (shaders.Length > 1)
        {
            Rlgl.ClearScreenBuffers();                      // the edges of the last picture still stand in the depth
            Rlgl.EnableDepthTest();
            Rlgl.EnableDepthMask();
        }
        Rlgl.EnableVertexArray(_corners);
        foreach (var shader in shaders)
        {
            shader.Set("picture", picture.Id, slot: 6);
            shader.Set("size", new Vector2(width, height));
            shader.Set("texel", Vector2.One / new Vector2(picture.Width, picture.Height));
            shader.Resume();
            Rlgl.DrawVertexArray(0, 3);
        }
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableDepthTest();
        Rlgl.EnableColorBlend();
    }
}
