/*
 * Directs the stage behind the fan screens: which figure stands there and from where it is seen.
 * Screens call FansSceneCore, which remembers the figure and the wanted view, passes the figure on
 * to its controller and aims the camera. A new figure does not move the camera by itself; that
 * happens when ReportOnLoadFigureComplete is called or the view is switched. SuperFanCamController
 * then glides to the target over several frames or jumps there.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>How much of the figure one sees: behind the page, above the wardrobe, or all of it.</summary>
public enum FanPageState { Home, Detail, Full }

/// <summary>The stage behind the fan screens: they say who stands there and how near one is.</summary>
public sealed class FansSceneCore : SingletonBehaviour<FansSceneCore>
{
    public SuperFanCamController camController = null!;
    public SuperFanFigureController figureController = null!;

    FanPageState _currentState;
    mFigureData? _currentFigureData;

    protected override void FirstFrame() => RenderGraphicControl.SetRenderGraphicInHome();

    public void ChangeAvatar(mSuperFansAvatar? avatar, string? profilePicUrl, bool init)
    {
        // An avatar without figure data changes nothing, so the previous figure and its data stay.
        if (avatar?.data?.figureData is { } figure) ChangeFigure(avatar.name ?? "", figure, avatar.IsOwned, profilePicUrl, false);
    }

    public void ChangeFigure(string avatarName, mFigureData data, bool owned, string? profilePicUrl, bool init)
    {
        _currentFigureData = data;
        figureController.ChangeFigure(avatarName, data, this, owned, profilePicUrl);
    }

    public void SwitchStatusForFigureDisplay(FanPageState targetStatus)
    {
        // Stored even when there is no figure yet, so the next aim uses the view asked for here.
        _currentState = targetStatus;
        Aim(_currentFigureData);
    }

    /// <param name="init">The first figure is there at once; later ones are travelled to.</param>
    public void SetCameraOnFigureChange(mFigureData data, bool init)
    {
        // Aiming must come first, because ImmediatelyToPos jumps to whatever target was set last.
        Aim(data);
        if (init) camController.ImmediatelyToPos();
    }

    public void ReportOnLoadFigureComplete(mFigureData data, bool init) => SetCameraOnFigureChange(data, init);

    /// <summary>Nobody on the stage yet: there is nothing to aim at.</summary>
    void Aim(mFigureData? data)
    {
        if (data is null) return;
        if (_currentState == FanPageState.Home) camController.UpdateCamToHomePos(data);
        else if (_currentState == FanPageState.Detail) camController.UpdateCamToDetailPos(data);
        else camController.UpdateCamToFullPos(data);
    }

    public void DraggedFigure(Vector2 deltaPixel) => figureController.RotateFigure(deltaPixel.X);
    public void ClickedFigure() => figureController.ClickedFigure();
}

/// <summary>Carries the eye of the stage softly from one view to the next.</summary>
public sealed class SuperFanCamController : SingletonBehaviour<SuperFanCamController>
{
    const float _maxUpdateTime = 3;

    Vector3 _targetPos, _targetEuler, _posSpeed, _rotSpeed, _currentRot;
    /// <summary>
    /// Any value above the maximum means the camera is at rest, so it starts without moving.
    /// </summary>
    float _updateTime = _maxUpdateTime + 1;

    public override void Initialise() => _currentRot = owner.angles;

    public void UpdateCamToHomePos(mFigureData data) => MoveTo(data.homeCameraData);
    public void UpdateCamToDetailPos(mFigureData data) => MoveTo(data.detailCameraData);
    public void UpdateCamToFullPos(mFigureData data) => MoveTo(data.fullFigureCameraData);

    void MoveTo(mFigureData.CameraViewProperties? view)
    {
        // A figure without data for this view leaves the current target and any running move as
        // they are.
        if (view is null) return;
        (_targetPos, _targetEuler) = (view.camPos, view.camRot);
        (_posSpeed, _rotSpeed, _updateTime) = (default, default, 0);
    }

    public void ImmediatelyToPos()
    {
        Place(_targetPos, _targetEuler);
        _updateTime = _maxUpdateTime + 1;
    }

    void Place(Vector3 position, Vector3 angles)
    {
        // Angles are kept in this field because the next step follows from them, not from the
        // rotation written below.
        _currentRot = angles;
        owner.worldPosition = position;
        owner.worldRotation = SceneObject.Turn(angles);
    }

    protected override void Frame() => UpdatePosAndRot(Host.Current.delta);

    public void UpdatePosAndRot(float seconds)
    {
        if (_updateTime > _maxUpdateTime) return;
        _updateTime += seconds;
        // The last step lands exactly on the target, which smooth following only approaches: at
        // 2.99 seconds a frame of 0.02 gives 3.01, so the camera is placed and later frames return
        // early. The smoothing time is 3 * 0.1 = 0.3 seconds.
        if (_updateTime > _maxUpdateTime) Place(_targetPos, _targetEuler);
        else Place(Smooth.Follow(owner.worldPosition, _targetPos, ref _posSpeed, _maxUpdateTime * 0.1f, seconds),
            Smooth.Follow(_currentRot, _targetEuler, ref _rotSpeed, _maxUpdateTime * 0.1f, seconds));
    }
}
