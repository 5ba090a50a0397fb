namespace Streetlore.Tests;

/// <summary>A computer that sleeps: its clocks go on, and nothing else does. They are right again when it is disposed of.</summary>
sealed class Nap : IDisposable
{
    readonly (Func<TimeSpan> Clock, TimeSpan Ahead) _before = (TimeService.clock, DeviceClock.ahead);
    TimeSpan _slept;

    public Nap() => TimeService.clock = () => _before.Clock() + _slept;

    public void Take(TimeSpan time)
    {
        _slept += time;
        DeviceClock.ahead += time;
    }

    public void Dispose() => (TimeService.clock, DeviceClock.ahead) = _before;
}
