using System.Numerics;

namespace Engine;

/// <summary>
/// How many pixels the player's picture gets. Where the processor draws, fewer will do while the eye goes along, and while much of a
/// wide picture changes; a card gets no more than it draws in time.
/// </summary>
/// <param name="finer">How many for each one of the window, in each direction.</param>
sealed class Grain(int finer, Pace pace)
{
    readonly bool _isSlow = GraphicsCard.isMissing, _isPlain = Easel.isPlain;
    /// <summary>How much of the picture has been drawn anew lately, in each frame.</summary>
    float _drawn;
    Vector3 _stood, _looked;
    int _wentIn = int.MinValue / 2;

    public int width { get; private set; }
    public int height { get; private set; }
    /// <summary>Of the window's pixels, in each direction.</summary>
    public float share { get; private set; }
    /// <summary>The window shows so much beside the game that all of it gets fewer.</summary>
    public bool isWide { get; private set; }
    public bool isGoing { get; private set; }
    /// <summary>All of it changes, or nearly.</summary>
    public bool isBusy { get; private set; }

    public void Choose(Eye eye, Vector3 ground, Viewport window, Viewport game)
    {
        var quality = RenderQuality.Current;
        float Beside(float most) => _isSlow ? MathF.Min(1, MathF.Sqrt(most * game.Width * game.Height / (window.Width * window.Height))) : 1;
        var saves = Beside(quality.wideAndBusy) < Beside(quality.wide);
        isGoing = (_isSlow && quality.going < 1 || saves) && IsGoing(eye, ground);
        isBusy = isGoing || saves && _drawn > (isBusy ? 0.4f : 0.6f);
        share = RenderQuality.Share * finer * (isGoing ? quality.going : 1);
        if (_isPlain) share = MathF.Min(share, 1);     // finer edges would cost it four times the frame
        share = pace.Fit(share, window.Size, Scenes.active);
        var beside = Beside(isBusy ? quality.wideAndBusy : quality.wide);
        (width, height) = ((int)(window.Width * share * beside), (int)(window.Height * share * beside));
        (share, isWide) = (share * beside, beside < 1);
    }

    /// <summary>So much of the picture is drawn anew now.</summary>
    public void Note(float drawn) => _drawn += (MathF.Min(1, drawn) - _drawn) * 0.05f;

    /// <summary>Somebody walks or looks around, or has just stopped. Who only comes to rest is close enough to it.</summary>
    bool IsGoing(Eye eye, Vector3 ground)
    {
        const int Halt = 10;                                // frames
        const float Way = 0.02f, Turn = 0.002f;             // in one of them: metres; of the way ahead
        var (stands, looks) = (eye.Place.Translation - ground, Vector3.TransformNormal(Vector3.UnitZ, eye.Place));
        if (Vector3.Distance(stands, _stood) > Way || Vector3.Distance(looks, _looked) > Turn) _wentIn = Host.Current.frame;
        (_stood, _looked) = (stands, looks);
        return Host.Current.frame - _wentIn < Halt;
    }
}
