using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Pixels that the display of Linux reads by itself. On its way through a driver without a card, the picture of the window would be
/// copied three times, and kept as often.
/// </summary>
sealed unsafe class SharedPaper : IDisposable
{
    readonly nint _display = WindowEvents.display, _window = WindowEvents.window, _tools;
    readonly Segment* _memory = (Segment*)NativeMemory.AllocZeroed((nuint)sizeof(Segment));
    readonly XImage* _image;
    readonly bool _isShared;
    bool _isRead = true;

    /// <summary>The display counts as one on another machine.</summary>
    internal static bool isFar;

    SharedPaper(SKSizeI size)
    {
        const int Private = 0, New = 0x200, ForMe = 0x180, Remove = 0, WholePixels = 2;
        _memory->Number = shmget(Private, (nint)size.Width * size.Height * sizeof(int), New | ForMe);
        _memory->Start = shmat(_memory->Number, 0, 0);
        if (_memory->Start != -1)
        {
            _tools = XCreateGC(_display, _window, 0, 0);
            _ = XGetWindowAttributes(_display, _window, out var looks);
            _image = XShmCreateImage(_display, looks.Visual, looks.Depth, WholePixels, _memory->Start, _memory, size.Width, size.Height);
            _isShared = Attach();
        }
        _ = shmctl(_memory->Number, Remove, 0);             // as soon as nobody has it any more, however the game ends
    }

    /// <summary>None where the display has no such memory, since it is on another machine, or keeps colours in a way of its own.</summary>
    public static SharedPaper? Make(SKSizeI size)
    {
        if (WindowEvents.window == 0 || isFar) return null; // nobody has heard of it yet
        var paper = new SharedPaper(size);
        if (paper._isShared && paper._image->IsUsual) return paper;
        paper.Dispose();
        return null;
    }

    public SKSurface Open()
        => SKSurface.Create(new SKImageInfo(_image->Width, _image->Height, SKColorType.Bgra8888, SKAlphaType.Premul), _memory->Start, _image->BytesInRow);

    /// <summary>The display copies it soon: <see cref="Wait"/> before you draw on it again. A few pixels are sent, which is quicker than to wait.</summary>
    public void Show(SKRectI part)
    {
        const int Few = 16_000;
        if (part.Width * part.Height < Few)
        {
            _ = XPutImage(_display, _window, _tools, _image, part.Left, part.Top, part.Left, part.Top, part.Width, part.Height);
            return;
        }
        _ = XShmPutImage(_display, _window, _tools, _image, part.Left, part.Top, part.Left, part.Top, part.Width, part.Height, 0);
        _isRead = false;
    }

    public void Wait()
    {
        if (!_isRead) _ = XSync(_display, 0);
        _isRead = true;
    }

    public void Dispose()
    {
        if (_isShared) _ = XShmDetach(_display, _memory);
        if (_image != null) _ = XFree(_image);
        if (_tools != 0) _ = XFreeGC(_display, _tools);
        if (_memory->Start != -1) _ = shmdt(_memory->Start);
        NativeMemory.Free(_memory);
    }

    // ---- a display that refuses would end the program

    static bool _isRefused;

    bool Attach()
    {
        _isRefused = false;
        var usual = XSetErrorHandler(&OnError);
        var isKnown = XShmAttach(_display, _memory) != 0;
        _ = XSync(_display, 0);
        _ = XSetErrorHandler(usual);
        return isKnown && !_isRefused;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnError(nint display, nint what)
    {
        _isRefused = true;
        return 0;
    }

    // ---- as the libraries have it

    [StructLayout(LayoutKind.Sequential)]
    struct Segment
    {
        readonly nint _name;
        public int Number;
        public nint Start;
        readonly int _isReadOnly;
    }

    [StructLayout(LayoutKind.Sequential)]
    readonly struct XImage
    {
        public readonly int Width, Height;
        readonly int _offset, _format;
        readonly nint _pixels;
        readonly int _lowestByteLast, _unit, _lowestBitLast, _pad, _depth;
        public readonly int BytesInRow;
        readonly int _bits;
        readonly nint _red, _green, _blue;

        /// <summary>Keeps colours as Skia does here.</summary>
        public bool IsUsual => (_bits, _red, _green, _blue, _lowestByteLast) == (32, 0xFF0000, 0xFF00, 0xFF, 0);
    }

    [StructLayout(LayoutKind.Explicit, Size = 136)]
    readonly struct Looks
    {
        [FieldOffset(20)] public readonly int Depth;
        [FieldOffset(24)] public readonly nint Visual;
    }

    [DllImport("libX11.so.6")] static extern nint XCreateGC(nint display, nint window, nint which, nint values);
    [DllImport("libX11.so.6")] static extern int XFreeGC(nint display, nint tools);
    [DllImport("libX11.so.6")] static extern int XFree(XImage* image);
    [DllImport("libX11.so.6")] static extern int XSync(nint display, int forgetsEvents);
    [DllImport("libX11.so.6")] static extern int XGetWindowAttributes(nint display, nint window, out Looks looks);
    [DllImport("libX11.so.6")]
    static extern delegate* unmanaged[Cdecl]<nint, nint, int> XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> told);
    [DllImport("libX11.so.6")]
    static extern int XPutImage(nint display, nint window, nint tools, XImage* image, int fromX, int fromY, int toX, int toY, int width, int height);
    [DllImport("libXext.so.6")] static extern int XShmAttach(nint display, Segment* memory);
    [DllImport("libXext.so.6")] static extern int XShmDetach(nint display, Segment* memory);
    [DllImport("libXext.so.6")]
    static extern XImage* XShmCreateImage(nint display, nint visual, int depth, int format, nint pixels, Segment* memory, int width, int height);
    [DllImport("libXext.so.6")]
    static extern int XShmPutImage(nint display, nint window, nint tools, XImage* image, int fromX, int fromY, int toX, int toY, int width, int height, int tells);
    [DllImport("libc")] static extern int shmget(int key, nint size, int flags);
    [DllImport("libc")] static extern nint shmat(int number, nint where, int flags);
    [DllImport("libc")] static extern int shmdt(nint start);
    [DllImport("libc")] static extern int shmctl(int number, int what, nint values);
}
