namespace Engine;

/// <summary>Shares out the rows of a picture that the processor draws.</summary>
static class Strips
{
    const int Threads = 4, Few = 30_000;

    /// <summary>So few pixels are done sooner than others wake up to help.</summary>
    public static bool AreFew(float pixels) => pixels < Few;

    /// <param name="pixels">That are to be made.</param>
    /// <param name="draw">Gets which of how many strips it is.</param>
    public static void Share(float pixels, Action<int, int> draw)
    {
        if (AreFew(pixels)) draw(0, 1);
        else Parallel.For(0, Threads, strip => draw(strip, Threads));
    }
}
