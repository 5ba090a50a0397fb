using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>What the driver tells about the card. Call it where there is a window.</summary>
static unsafe partial class GraphicsCard
{
    const int Accelerated = 0x8186, VideoMemory = 0x8187, TotalKilobytes = 0x9048;

    [LibraryImport("libGL.so.1", EntryPoint = "glXGetProcAddressARB", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint FindOnLinux(string name);
    [LibraryImport("opengl32", EntryPoint = "wglGetProcAddress", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint FindOnWindows(string name);
    [LibraryImport("libGL.so.1", EntryPoint = "glGetIntegerv")] private static partial void Get(int name, int* value);
    [LibraryImport("libGL.so.1", EntryPoint = "glGetError")] private static partial int GetError();
    [LibraryImport("libGL.so.1", EntryPoint = "glTexImage2D")]
    private static partial void Fill(int what, int level, int kept, int width, int height, int border, int given, int type, void* pixels);

    [LibraryImport("libGL.so.1", EntryPoint = "glReadPixels")]
    private static partial void Read(int left, int low, int width, int height, int colors, int type, void* pixels);

    [LibraryImport("libGL.so.1", EntryPoint = "glTexSubImage2D")]
    private static partial void Write(int what, int level, int left, int first, int width, int height, int colors, int type, void* pixels);

    /// <summary>Where a call of the driver lies; 0 for one that it does not have.</summary>
    public static nint Find(string name)
    {
        const string OnMac = "/System/Library/Frameworks/OpenGL.framework/OpenGL";
        if (OperatingSystem.IsLinux()) return FindOnLinux(name);
        if (OperatingSystem.IsWindows()) return FindOnWindows(name);
        return NativeLibrary.TryLoad(OnMac, out var driver) && NativeLibrary.TryGetExport(driver, name, out var call) ? call : 0;
    }

    /// <summary>Its megabytes; 0 where nobody can say, or where the processor draws: the town is worth its shadows there, too.</summary>
    public static int megabytes
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return 0;
            try
            {
                if (Ask(Accelerated) is { } isThere) return isThere != 0 ? Ask(VideoMemory) ?? 0 : 0;
                var value = 0;
                Get(TotalKilobytes, &value);
                _ = GetError();                             // a driver that does not know the question
                return value / 1024;
            }
            catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException) { return 0; }
        }
    }

    /// <summary>The processor draws, as far as anybody can say.</summary>
    public static bool isMissing
    {
        get
        {
            try { return OperatingSystem.IsLinux() && Ask(Accelerated) == 0; }
            catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException) { return false; }
        }
    }

    [LibraryImport("libGL.so.1", EntryPoint = "glReleaseShaderCompiler")] private static partial void ForgetCompiler();

    /// <summary>Where the processor draws, the driver keeps 7 MB ready for more shaders, and has them again in two milliseconds.</summary>
    public static void ReleaseCompiler() { if (isMissing) ForgetCompiler(); }

    /// <summary>A square texture for depths. Shadows need no more than 16 bits each; Raylib takes twice as many.</summary>
    public static uint LoadDepth(int size)
    {
        const int Depth = 0x1902, Depth16 = 0x81A5, Short = 0x1403;
        if (!OperatingSystem.IsLinux()) return Rlgl.LoadTextureDepth(size, size, false);
        var texture = Rlgl.LoadTextureDepth(1, 1, false);
        Rlgl.EnableTexture(texture);
        Platform.MakeRoom(size * size * sizeof(short));
        Fill(Texture, 0, Depth16, size, size, 0, Depth, Short, null);
        Rlgl.DisableTexture();
        return texture;
    }

    const int Texture = 0x0DE1, SkiaColors = 0x80E1, Bytes = 0x1401;

    /// <summary>A texture that keeps colours as Skia and most windows do.</summary>
    public static uint LoadColors(int width, int height)
    {
        var texture = Rlgl.LoadTexture(null, 1, 1, PixelFormat.UncompressedR8G8B8A8, 1);
        KeepAsSkia(texture, width, height);
        return texture;
    }

    /// <summary>What it holds is lost. Where Skia reads or writes it, the driver need not turn each colour around any more.</summary>
    public static void KeepAsSkia(uint texture, int width, int height)
    {
        const int Colors = 0x1908;
        Rlgl.EnableTexture(texture);
        Fill(Texture, 0, Colors, width, height, 0, SkiaColors, Bytes, null);
        Rlgl.DisableTexture();
    }

    /// <summary>Some rows of it.</summary>
    public static void Write(uint texture, int width, int first, int end, void* pixels)
    {
        Rlgl.EnableTexture(texture);
        Write(Texture, 0, 0, first, width, end - first, SkiaColors, Bytes, pixels);
        Rlgl.DisableTexture();
    }

    /// <summary>A part of what has been drawn.</summary>
    /// <param name="part">From the upper left corner.</param>
    /// <param name="pixels">Begins with the lowest row of it.</param>
    public static void Read(RenderTexture2D drawn, SKRectI part, Span<uint> pixels)
    {
        Rlgl.EnableFramebuffer(drawn.Id);
        fixed (uint* target = pixels) Read(part.Left, drawn.Texture.Height - part.Bottom, part.Width, part.Height, SkiaColors, Bytes, target);
        Rlgl.DisableFramebuffer();
    }

    /// <summary>
    /// Where the processor draws, the driver notes down all of a picture before its threads begin with it. Told to begin earlier, they
    /// are done earlier, and of a large town there are never more notes than those of some parts.
    /// </summary>
    public static void BeginDrawing()
    {
        const int AllSoFar = 0x9117;
        const long Patience = 1_000_000_000;                // nanoseconds
        if (!isMissing) return;
        Flush();
        ref var last = ref _begun[_parts++ % _begun.Length];
        if (last != 0)
        {
            _ = ((delegate* unmanaged<nint, int, long, int>)Find("glClientWaitSync"))(last, 0, Patience);
            ((delegate* unmanaged<nint, void>)Find("glDeleteSync"))(last);
        }
        last = ((delegate* unmanaged<int, int, nint>)Find("glFenceSync"))(AllSoFar, 0);
    }

    /// <summary>The parts of a picture that it may be drawing. Those of a window that has closed are done.</summary>
    static readonly nint[] _begun = new nint[2];
    static uint _parts;

    [LibraryImport("libGL.so.1", EntryPoint = "glFlush")] private static partial void Flush();

    static int? Ask(int what)
    {
        var value = 0;
        var ask = (delegate* unmanaged<int, int*, int>)Find("glXQueryCurrentRendererIntegerMESA");
        return ask != null && ask(what, &value) != 0 ? value : null;
    }
}
