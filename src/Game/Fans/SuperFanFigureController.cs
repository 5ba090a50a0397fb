/*
 * Shows one figure at a time on a turntable and loads those that are not in its cache.
 * ChangeFigure puts the old figure away, then displays a cached one at once or a loaded one when
 * it arrives, provided it is still wanted. RotateFigure only moves the target angle; Frame lets
 * the table follow it. A figure lends its effect and background to two layers outside itself in
 * ShowUp and takes them back in HideBack, so the two calls belong together.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The turntable: fetches figures, keeps the last ones, and turns the one on show with the finger.</summary>
public sealed class SuperFanFigureController : SingletonBehaviour<SuperFanFigureController>
{
    /// <summary>
    /// The front is at 720, two full turns up, which leaves room to turn either way before Frame
    /// shifts the angle by a round.
    /// </summary>
    public const float BaseAngle = 720, UpAngle = 1080, LoAngle = 360;
    const float TurnSeconds = 0.2f;

    public SceneObject overlayEffectLayer = null!, backgroundLayer = null!;
    public int maxCacheFigure = 1;

    readonly Dictionary<string, SuperFanFigure> _cachedFigure = [];
    readonly List<string> _accessOrder = [];                // the one shown longest ago comes first
    SuperFanFigure? _currentDisplayFigure;
    float _currentAngle = BaseAngle, _targetAngle = BaseAngle, _currentRotateSpeed;
    int id;

    public string currentAddress { get; private set; } = "";
    public SuperFanFigure? shown => _currentDisplayFigure;
    public float angle => _currentAngle;

    public void ChangeFigure(string avatarName, mFigureData data, FansSceneCore sceneController, bool owned, string? profilePicUrl)
    {
        // The real figure and its shadow have separate addresses, so they are also cached as
        // separate figures.
        var address = (owned ? data.figureAddress : data.shadowAddress) ?? "";
        var isFirst = _currentDisplayFigure is null;
        if (!isFirst)
        {
            _currentDisplayFigure!.HideBack();
            _targetAngle = BaseAngle;
        }
        // Set before the cache is searched, so that a load still under way for another address is
        // turned away even when this figure comes from the cache.
        currentAddress = address;
        if (_cachedFigure.TryGetValue(address, out var known))
        {
            DisplayFigure(known, owned);
            sceneController.SetCameraOnFigureChange(data, isFirst);
            _accessOrder.Remove(address);
            // Moving the address to the end marks it as the latest shown, which keeps it longest
            // from being dropped.
            _accessOrder.Add(address);
            known.UpdateImagePath(profilePicUrl);
            return;
        }
        var own = ++id;
        Scenes.Instantiate(address, owner).Completed += load =>
        {
            if (load.made is not { } made) return;
            // The address alone is not enough: if A is asked for, then B, then A again, both loads
            // of A match it, and only the number tells the first from the last.
            if (!this.IsAlive() || currentAddress != address || id != own)      // somebody else is wanted by now
            {
                made.Destroy();
                return;
            }
            if (made.Get<SuperFanFigure>() is { } figure)
            {
                figure.Setup(avatarName, address, profilePicUrl);
                _cachedFigure[address] = figure;
                _accessOrder.Add(address);
                sceneController.SetCameraOnFigureChange(data, isFirst);
                DisplayFigure(figure, owned);
                // One figure came in, so at most one has to go. With a limit of 1, the second
                // figure pushes out the first; the new one stands last in the order and is spared
                // as long as the limit is at least 1.
                if (_cachedFigure.Count > maxCacheFigure) Forget(_accessOrder[0]);
            }
            made.angles = default;
        };
    }

    void Forget(string address)
    {
        _accessOrder.Remove(address);
        if (!_cachedFigure.Remove(address, out var figure)) return;
        // Brings effect and background home first; otherwise they would stay behind on the shared
        // layers when the figure is destroyed.
        figure.HideBack();
        figure.owner.Destroy();
    }

    public void DisplayFigure(SuperFanFigure figure, bool owned)
    {
        _currentDisplayFigure = figure;
        if (owned)
        {
            // An owned figure faces front at once and greets; a shadow appears at whatever angle
            // the table has.
            _currentAngle = BaseAngle;
            Turn();
            Common.Delay(1, ClickedFigure);
        }
        figure.ShowUp(overlayEffectLayer, backgroundLayer);
    }

    /// <summary>All the way across the window is once around.</summary>
    public void RotateFigure(float pixels)
    {
        // On a window 1200 wide, 300 pixels make 90 degrees. The loops keep the target within one
        // turn of the current angle, so long swipes do not pile up rounds: at 720, a target of 330
        // becomes 690.
        _targetAngle -= pixels / Device.Current.size.X * 360;
        while (_targetAngle > _currentAngle + 360) _targetAngle -= 360;
        while (_targetAngle < _currentAngle - 360) _targetAngle += 360;
    }

    protected override void Frame()
    {
        if (MathF.Abs(_targetAngle - _currentAngle) < 1) return;
        // Both angles shift together, so the distance left stays the same and nothing jumps: 350
        // on the way to 330 becomes 710 on the way to 690.
        var round = _currentAngle < LoAngle ? 360 : _currentAngle > UpAngle ? -360 : 0;
        (_currentAngle, _targetAngle) = (_currentAngle + round, _targetAngle + round);
        var speed = new Vector3(_currentRotateSpeed, 0, 0);
        _currentAngle = Smooth.Follow(new(_currentAngle, 0, 0), new(_targetAngle, 0, 0), ref speed, TurnSeconds, Host.Current.delta).X;
        _currentRotateSpeed = speed.X;
        // Settles exactly on the target once less than a degree is left, and drops the speed so
        // the next turn starts from rest.
        if (MathF.Abs(_targetAngle - _currentAngle) < 1) (_currentAngle, _currentRotateSpeed) = (_targetAngle, 0);
        Turn();
    }

    void Turn() => owner.angles = new(0, _currentAngle, 0);

    /// <summary>
    /// The greeting comes after a delay, by which time the figure may have been destroyed.
    /// </summary>
    public void ClickedFigure() { if (_currentDisplayFigure.IsAlive()) _currentDisplayFigure.Greet(); }
}

/// <summary>A figure that can stand on the turntable. What flies around it and what lies behind it do not turn along.</summary>
public class SuperFanFigure : Behaviour
{
    const string Greeting = "Trigger";

    public Animator? animator;
    public SceneObject? effect, background, displayBase;

    string _myAddress = "", _avatarName = "";
    public string addreessReferenced => _myAddress;
    public string avatarName => _avatarName;

    public virtual void Setup(string avatarName, string referenceAddress, string? imagePath)
        => (_avatarName, _myAddress) = (avatarName, referenceAddress);

    /// <summary>For figures that wear the picture of their star.</summary>
    public virtual void UpdateImagePath(string? imagePath) { }

    public void ShowUp(SceneObject effectLayer, SceneObject backgroundLayer)
    {
        owner.SetActive(true);
        Move(background, backgroundLayer);
        Move(effect, effectLayer);
    }

    public void HideBack()
    {
        Move(background, owner);
        Move(effect, owner);
        owner.SetActive(false);
    }

    static void Move(SceneObject? part, SceneObject to)
    {
        if (!part.IsAlive()) return;
        part.SetParent(to);
        // Set after the change of parent, to undo whatever turn the table had given the part.
        part.worldRotation = Quaternion.Identity;
    }

    /// <summary>A figure that stands breathes.</summary>
    protected override void Frame()
    {
        if (displayBase is null) return;
        // The scale of the first frame is kept as the base. Multiplying the current scale instead
        // would add one breath to the next and let the base drift.
        _rest ??= displayBase.scale;
        // At its peak the base is 0.55 percent taller and about 0.28 percent narrower each way, so
        // its volume hardly changes.
        var breath = 0.0055f * MathF.Sin(Host.Current.time * 1.1f);
        displayBase.scale = _rest.Value * new Vector3(1 - breath / 2, 1 + breath, 1 - breath / 2);
    }

    Vector3? _rest;

    public void Greet() => animator?.SetTrigger(Greeting);
}

/// <summary>One with a picture from elsewhere on it.</summary>
public sealed class SuperFanFigure_ImageLoad : SuperFanFigure
{
    public SceneObject? meshRenderer;
    string _wanted = "";

    public override void Setup(string avatarName, string referenceAddress, string? imagePath)
    {
        base.Setup(avatarName, referenceAddress, imagePath);
        // The base class ignores the picture path, so it has to be applied here for a newly loaded
        // figure.
        UpdateImagePath(imagePath);
    }

    public override void UpdateImagePath(string? imagePath)
    {
        // Without a path the figure keeps the picture it has.
        if (meshRenderer is null || imagePath.IsEmpty()) return;
        // Noted before the search, because one of our own pictures calls back before Find returns;
        // a slow answer for an earlier path then no longer matches.
        _wanted = imagePath;
        FansPictures.Find(imagePath,
            picture => { if (meshRenderer.IsAlive() && _wanted == imagePath) Material.Of(meshRenderer).picture = picture; });
    }
}

static class FansPictures
{
    /// <summary>One of ours at once, else from the net; what cannot be had calls nobody back.</summary>
    public static void Find(string url, Action<Picture> found)
    {
        // Calls back before Find returns, unlike a picture that must be loaded first, so callers
        // need their state ready beforehand.
        if (CustomRawImage.FindOwn(url) is { } own) found(own);
        else if (url.StartsWith("http")) AddressableService.Load(url, found);
    }
}
