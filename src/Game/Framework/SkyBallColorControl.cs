using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>A time of the day over the map.</summary>
[Record]
public sealed class SkyColor
{
    /// <summary>What lies under its sky: sun, shade and lamps, and every colour that is not named here.</summary>
    public Template? light;
    public SKColor skyTop, skyBot, fog, overlay;
    /// <summary>When it ends: from 0 to 24 o'clock.</summary>
    public int endHour, endMinute;

    internal Daylight? daylight => light?.ready.Get<Daylight>();
    internal SKColor top => skyTop == default && daylight is { } all ? all.skyTop : skyTop;
    internal SKColor bottom => skyBot == default && daylight is { } all ? all.skyBottom : skyBot;
    internal SKColor air => fog == default && daylight is { } all ? all.fog : fog;
}

/// <summary>Colours sky and air by the server's clock, and lets the map's music follow.</summary>
public sealed class SkyBallColorControl : SingletonBehaviour<SkyBallColorControl>
{
    /// <summary>In the order of the day; the last one ends at 24.</summary>
    public List<SkyColor> timeColor = [];
    /// <summary>The music of each of them.</summary>
    public List<SoundManager.BgmType> timeBgm = [];
    public float smoothColorTime = 5;

    Daylight _mat = null!;
    Daylight? _light;
    /// <summary>What one sees; whoever asks for a colour may have moved the current one on.</summary>
    int _shown;

    public int currentSkyColorIndex { get; private set; }
    public SKColor currentTopColor { get; private set; }
    public SKColor currentBotColor { get; private set; }
    public SKColor currentOverlayColor { get; private set; }

    /// <summary>The scene may ask for its music before the first frame.</summary>
    public override void Initialise() => currentSkyColorIndex = GetCurrentTimeColorIndex(Common.GetCurrentTime());

    protected override void FirstFrame()
    {
        _mat = owner.AddAndGetComponent<Daylight>();
        Take(timeColor[_shown = currentSkyColorIndex]);
        Finish();
        StartRoutine(Watch());
    }

    // ---- periods

    public int GetCurrentTimeColorIndex(DateTime time)
        => Math.Max(0, timeColor.FindIndex(period => !CheckOverCurrentTimeOver(time, period)));

    /// <summary>Over after its last minute; one that ends at 24 is over when the clock shows 0.</summary>
    public static bool CheckOverCurrentTimeOver(DateTime time, SkyColor period)
        => time.Hour > period.endHour || time.Hour == period.endHour && time.Minute > period.endMinute || time.Hour == 0
            && period.endHour == 24;

    public SKColor GetCurrentOverlayColor()
    {
        currentSkyColorIndex = GetCurrentTimeColorIndex(Common.GetCurrentTime());
        return timeColor[currentSkyColorIndex].overlay;
    }

    IEnumerator Watch()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            currentSkyColorIndex = GetCurrentTimeColorIndex(Common.GetCurrentTime());
            if (currentSkyColorIndex == _shown) continue;
            _shown = currentSkyColorIndex;
            SoundManager.OnSkyColorUpdated();
            StartRoutine(Blend(timeColor[_shown]));
        }
    }

    // ---- colours

    void Take(SkyColor period)
    {
        (currentTopColor, currentBotColor, currentOverlayColor) = (period.top, period.bottom, period.overlay);
        _light = period.daylight;
    }

    IEnumerator Blend(SkyColor next)
    {
        var (lastTop, lastBot, lastLight) = (currentTopColor, currentBotColor, _light);
        Take(next);
        for (var left = smoothColorTime; left > 0;)
        {
            yield return null;
            left -= Host.Current.delta;
            var t = 1 - Math.Clamp(left / smoothColorTime, 0, 1);
            (_mat.skyTop, _mat.skyBottom) = (Moves.Mix(lastTop, currentTopColor, t), Moves.Mix(lastBot, currentBotColor, t));
            if (lastLight is not null && _light is not null) _mat.LightBetween(lastLight, _light, t);
        }
        Finish();
    }

    /// <summary>The fog changes in one go, when the sky has settled.</summary>
    void Finish()
    {
        (_mat.skyTop, _mat.skyBottom, _mat.fog) = (currentTopColor, currentBotColor, timeColor[currentSkyColorIndex].air);
        if (_light is not null) _mat.LightBetween(_light, _light, 1);
    }
}
