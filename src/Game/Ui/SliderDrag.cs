namespace Streetlore;

/// <summary>Stands beside a slider and tells where the finger has left it.</summary>
public sealed class SliderDrag : Behaviour
{
    public event Action<float>? EndDrag;

    protected override void Created()
    {
        var slider = owner.Get<Slider>()!;
        slider.onRelease.Add(() => EndDrag?.Invoke(slider.value));
    }
}
