namespace VogTools.Int;

/// <summary>Numbers in whole thousandths, which add up the same everywhere.</summary>
public abstract class IntFloat
{
    public const int IntFloatScale = 1000;

    /// <summary>The nearest thousandth, halves to the even one.</summary>
    public static int ToI(float f)
    {
        var thousandths = Math.Round(Math.Round((double)f, 3) * IntFloatScale);
        return thousandths is >= int.MinValue and <= int.MaxValue ? (int)thousandths : int.MinValue;
    }

    public static float ToF(int i) => (float)i / IntFloatScale;
    public static float Sum(float a, float b) => ToF(ToI(a) + ToI(b));
}
