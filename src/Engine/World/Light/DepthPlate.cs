using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>A square texture on which only the depth of what is drawn stays.</summary>
/// <param name="spare">For the next place: the driver would hold on to those of its last frames, and make others beside them.</param>
sealed class DepthPlate(List<DepthPlate.Sheet> spare)
{
    public readonly record struct Sheet(int Size, uint FrameBuffer, uint Texture);

    Sheet _sheet;

    public int size => _sheet.Size;
    public uint texture => _sheet.Texture;

    /// <summary>True where that took time.</summary>
    public bool Fit(int size)
    {
        if (size == _sheet.Size) return false;
        if (_sheet.Size > 0) spare.Add(_sheet);
        _sheet = spare.Find(sheet => sheet.Size == size);
        if (size == 0 || spare.Remove(_sheet)) return false;
        _sheet = new(size, Rlgl.LoadFramebuffer(), GraphicsCard.LoadDepth(size));
        Rlgl.FramebufferAttach(_sheet.FrameBuffer, texture, FramebufferAttachType.Depth, FramebufferAttachTextureType.Texture2D, 0);
        return true;
    }

    /// <summary>All is drawn onto it from now on.</summary>
    public void Begin() => Rlgl.EnableFramebuffer(_sheet.FrameBuffer);

    /// <summary>The same, over what another one shows.</summary>
    public void BeginOver(DepthPlate other)
    {
        Fit(other.size);
        var all = SKRectI.Create(size, size);
        Pane.Copy(other._sheet.FrameBuffer, all, _sheet.FrameBuffer, all, hasDepth: true);
        Begin();
    }
}
