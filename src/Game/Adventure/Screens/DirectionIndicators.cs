using System.Numerics;

namespace Streetlore;

/// <summary>Shows at the edge of the view where its object is, as long as the player does not look there.</summary>
public sealed class DirectionIndicator : Behaviour
{
    public Picture? image;
    public Vector2 imgSize = new(100);
    public DirectionIndicatorIcon? icon { get; private set; }

    protected override void FirstFrame()
    {
        if (image is null || !DirectionIndicateUI.HasInstance) return;
        Scenes.Instantiate("DirectionIndicatorIcon", DirectionIndicateUI.Instance.root).Completed += load =>
        {
            if (load.made?.Get<DirectionIndicatorIcon>() is not { } made) return;
            if (!this.IsAlive())
            {
                made.End();
                return;
            }
            icon = made;
            icon.Setup(image);
            icon.image.rect.sizeDelta = imgSize;
            DirectionIndicateUI.Instance.RegDirectionIndicate(icon);
            if (!isOn) icon.TurnOff();
        };
    }

    protected override void Enabled() { if (icon.IsAlive()) icon.TurnOn(); }
    protected override void Disabled() { if (icon.IsAlive()) icon.TurnOff(); }
    protected override void Destroyed() { if (icon.IsAlive()) icon.End(); }

    protected override void Frame() => UpdateRotation();
    public void UpdateRotation() { if (icon.IsAlive() && MainCamera.HasInstance) icon.RotateAngle(AngleTo(owner)); }

    /// <summary>On a ring around the view, whose icons rest at its lower end: 180 lies straight ahead, 0 behind, 90 on the right.</summary>
    public static float AngleTo(SceneObject thing)
    {
        var eye = MainCamera.Instance.owner;
        return MathVog.ClosetAngle_xz(eye.forward, (thing.worldPosition - eye.worldPosition).Unit()) + 180;
    }

    /// <summary>So many degrees aside of the middle a thing needs no sign yet: a wide window shows more than the game alone.</summary>
    public static float SeenAside
    {
        get
        {
            const float Least = 30;
            if (Camera.Main is not { } camera) return Least;
            var slope = MathF.Tan(camera.fov * MathF.PI / 360) * Device.Current.window.X / Device.Current.size.Y;
            return MathF.Max(Least, MathF.Atan(slope) * 180 / MathF.PI);
        }
    }
}

public sealed class DirectionIndicatorIcon : Behaviour
{
    public Image image = null!;
    public SceneObject rotateGroup = null!, imageAntiRotate = null!;
    bool shouldHide;

    public void Setup(Picture sprite) => (image.picture, image.enabled, shouldHide) = (sprite, true, false);

    public void RotateAngle(float rotateAngle)
    {
        rotateGroup.angles = new(0, 0, rotateAngle);
        imageAntiRotate.angles = new(0, 0, -rotateAngle);
        UpdateVisible(rotateAngle);
    }

    public void UpdateVisible(float rotateAngle)
    {
        shouldHide = MathF.Abs(rotateAngle - 180) < DirectionIndicator.SeenAside;
        TurnOn();
    }

    public void TurnOn() => owner.SetActive(!shouldHide);
    public void TurnOff() => owner.SetActive(false);
    public void End() => owner.Destroy();
}

/// <summary>Where all those icons lie.</summary>
public sealed class DirectionIndicateUI : SingletonBehaviour<DirectionIndicateUI>
{
    public SceneObject root = null!;

    public void RegDirectionIndicate(DirectionIndicatorIcon indicatorIcon)
    {
        var icon = indicatorIcon.owner;
        icon.SetParent(root);
        (icon.position, icon.angles, icon.scale) = (default, default, Vector3.One);
    }
}
