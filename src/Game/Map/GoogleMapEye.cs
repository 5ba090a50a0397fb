/*
 * Steers the camera around the player on the map and flies it into a street adventure and back.
 * Fingers change only the wished angle, angleY and humanLookFromDistance; Frame then eases two rig
 * objects towards them, and the camera rides along as a child of mapModeCameraSim. For flights and
 * glides the camera changes its parent and isLocked keeps GestureControl out. A trip into an
 * adventure runs through TransitToAdventureHerePoint and CompleteTransitToAdventureHere;
 * TransitToMapMode leads back and unlocks by itself. The view is stored in ViewModel on
 * destruction and taken up again at the next start.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Looks at the player on the map: a finger turns and tilts, two fingers or the wheel come closer.</summary>
public sealed class GoogleMapEye : SingletonBehaviour<GoogleMapEye>
{
    const float LowestPitch = -6, HighestPitch = 90, Nearest = 50, Furthest = 500, PinchSpeed = 9000, FlightSeconds = 3, GlideSeconds = 2;

    public SceneObject cameraRotateLayer = null!, mapModeCameraSim = null!, viewCamera = null!, adventureHereCameraSim = null!,
        playerPositionT = null!;
    public float playerEyeLevel = 6, angle, angleY = 38, lookFromDistance = 74, humanLookFromDistance, rotationSpeed = 10;
    public bool isLocked, isAutoRotate;

    /// <summary>
    /// Becomes true when TouchManager reports a touch and false when the last finger is lifted, so
    /// a gesture unknown to TouchManager does not move the eye.
    /// </summary>
    bool ableToMoveEye, _adventureHereMode;
    Vector2? lastTouchPosition;
    float? lastTouchDistance;
    /// <summary>
    /// The largest number of fingers since the gesture began. It falls back to 0 only when none is
    /// left.
    /// </summary>
    int maxTouch;
    Vector3 zonePosition;

    /// <summary>What whoever has set up a street adventure shows on the way there.</summary>
    OrganizationCutSceneHandler? currentAdventureHereCutScene;
    public static bool IsAdventureHereCutScenePlaying => HasInstance && Instance.currentAdventureHereCutScene is { isPlaying: true };

    public bool looking => isLocked;
    public void SetLocked(bool on) => isLocked = on;
    public void SetAutoRotate(bool on) => isAutoRotate = on;
    /// <summary>
    /// The fingers change only humanLookFromDistance, a signed offset. With the base of 74, Zoom's
    /// limits of 50 and 500 let it run from -24 to 426.
    /// </summary>
    float Distance => lookFromDistance + humanLookFromDistance;

    /// <summary>The map is seen from above through a narrow lens, the street from within through a wide one.</summary>
    readonly record struct Lens(float Fov, float Near, float Focus, float Shadows)
    {
        public static readonly Lens Street = new(62, 0.1f, 7, 16);
        public static Lens Of(Camera eye) => new(eye.fov, eye.near, eye.focus, eye.shadows);

        /// <summary>Gives the eye a lens between this one, at 0, and another, at 1.</summary>
        public void Put(Camera eye, Lens to, float t)
        {
            (eye.fov, eye.near, eye.focus) = (float.Lerp(Fov, to.Fov, t), float.Lerp(Near, to.Near, t), float.Lerp(Focus, to.Focus, t));
            eye.shadows = 0;                                // which goes by the focus, and is no number to come near to
            // With shadows at 0 the reach follows from the focus just set, which gives a real
            // number to blend with when either lens has 0.
            var byFocus = eye.shadowReach;
            float Reach(float shadows) => shadows > 0 ? shadows : byFocus;
            // At the end the target's own value is stored, even a 0, so that the reach goes by the
            // focus again instead of staying fixed at a blended number.
            eye.shadows = t < 1 ? float.Lerp(Reach(Shadows), Reach(to.Shadows), t) : to.Shadows;
        }
    }

    /// <summary>
    /// Taken from the camera at the start, before any flight has altered it; Back returns to it.
    /// </summary>
    Lens _mapLens;
    Camera Eye => viewCamera.Get<Camera>()!;

    protected override void FirstFrame()
    {
        _mapLens = Lens.Of(Eye);
        SetToMapMode();
        if (!PreviewModeSceneController.HasInstance && ViewModel.HasInstance && ViewModel.Instance.lastMapView is { } last)
            (angle, angleY, humanLookFromDistance) = last;
        // A step of 1 puts the rig straight at the restored view, so the map does not open with a
        // swing.
        Look(1);
        TouchManager.Instance.OnTouchBegan += StartsOutside;
        TouchManager.Instance.OnTouchMoved += StartsOutside;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (!PreviewModeSceneController.HasInstance && ViewModel.Here is { player: not null } model)        // else they have signed out
            model.lastMapView = (angle, angleY, humanLookFromDistance);
        // The singleton may already be gone when the scene closes, and then there is nothing to
        // unsubscribe from.
        if (!TouchManager.HasInstance) return;
        TouchManager.Instance.OnTouchBegan -= StartsOutside;
        TouchManager.Instance.OnTouchMoved -= StartsOutside;
    }

    void StartsOutside(GenericTouch touch) => ableToMoveEye = true;

    public void SetToMapMode()
    {
        _adventureHereMode = false;
        SitOn(mapModeCameraSim);
    }

    /// <summary>
    /// Clearing the local place and angles makes the camera coincide with its anchor, so whatever
    /// moves the anchor now moves the camera.
    /// </summary>
    void SitOn(SceneObject anchor)
    {
        viewCamera.SetParent(anchor);
        (viewCamera.position, viewCamera.angles) = (default, default);
    }

    protected override void Frame()
    {
        GestureControl();
        if (isAutoRotate)
        {
            // Turning by itself sets the rig directly, without easing, and leaves tilt and
            // distance as they are.
            angle += rotationSpeed * Host.Current.delta;
            cameraRotateLayer.angles = new(0, angle, 0);
        }
        else CalViewCamPos();
        // Comes after the rig has turned, so the locator gets this frame's heading, the eased one
        // and not the wished angle.
        Device.Current.locator.heading = cameraRotateLayer.angles.Y;
    }

    /// <summary>
    /// Covers a share of the remaining way: about a sixth in a frame of 1/60 second, all of it from
    /// 0.1 seconds on. It runs while isLocked too, so the map's anchor stays current while the
    /// camera is elsewhere.
    /// </summary>
    public void CalViewCamPos() => Look(Math.Clamp(10 * Host.Current.delta, 0, 1));

    void Look(float t)
    {
        cameraRotateLayer.rotation = Quaternion.Slerp(cameraRotateLayer.rotation, SceneObject.Turn(new(0, angle, 0)), t);
        mapModeCameraSim.rotation = Quaternion.Slerp(mapModeCameraSim.rotation, SceneObject.Turn(new(angleY, 0, 0)), t);
        // Must follow the two turns above, since Anchor steps back along the new forward
        // direction.
        var place = Anchor();
        // Keeps the eye from sinking into the ground. At a pitch of -6 and 74 metres it would lie
        // about 7.7 metres below eye level; the height is raised, the direction stays.
        mapModeCameraSim.worldPosition = place with { Y = MathF.Max(place.Y, playerEyeLevel) };
    }

    Vector3 Anchor() => owner.worldPosition + new Vector3(0, playerEyeLevel, 0) - mapModeCameraSim.forward * Distance;

    // ---- fingers

    public void GestureControl()
    {
        if (isLocked || isAutoRotate || !ableToMoveEye) return;
        var touches = Host.Current.fingers.touches;
        // A change in the number of fingers forgets the last measurements, so the view does not
        // jump from one finger's place to another's.
        if (touches.Count != maxTouch) (lastTouchPosition, lastTouchDistance) = (null, null);
        maxTouch = Math.Max(maxTouch, touches.Count);
        // After a pinch, one remaining finger meets a maxTouch of 2 and does nothing; turning
        // works again once all fingers have been lifted.
        if (touches.Count == 0) (maxTouch, ableToMoveEye) = (0, false);
        else if (touches.Count == 2 && maxTouch == 2) UpdateZoom(Vector2.Distance(touches[0].position, touches[1].position));
        else if (touches.Count == 1 && maxTouch == 1) UpdateAngle(touches[0].position);
    }

    void UpdateAngle(Vector2 at)
    {
        // The first call of a gesture only notes the place, as there is nothing to compare it
        // with.
        if (lastTouchPosition is { } last) Rotate(at.X - last.X, at.Y - last.Y);
        lastTouchPosition = at;
    }

    /// <summary>Half a screen turns by 45 degrees. A rig that lies on its side swaps the two ways.</summary>
    public void Rotate(float dx, float dy)
    {
        var right = cameraRotateLayer.right;
        // The result is the length of the right vector's level part: 1 for an upright rig, 0 for
        // one on its side or when that part is too short to normalize.
        var level = new Vector3(right.X, 0, right.Z) is var flat && flat.Length() > 0.00001f
            ? Vector3.Dot(Vector3.Normalize(flat), right) : 0;
        // The roll in degrees from 0 up to 360; the added 360 lifts negative angles before the
        // remainder is taken.
        var roll = (MathF.Atan2(right.Y, cameraRotateLayer.up.Y) * 180 / MathF.PI + 360) % 360;
        var (tilt, turn) = (dy * level, dx * level);
        if (roll is > 90 and < 270) (tilt, turn) = (-tilt, -turn);
        // Blends the two ways by how far the rig leans. Upright, rest is 0 and dx turns while dy
        // tilts; on its side at a roll of 90, level is 0, so dx tilts and dy turns, both with
        // reversed sign.
        var rest = 1 - level;
        (tilt, turn) = roll > 180 ? (dx * rest + tilt, dy * rest + turn) : (tilt - dx * rest, turn - dy * rest);
        var screen = Canvas.Main!.pixels;
        angle += turn / screen.X * 90;
        // Only the tilt is limited. The angle may grow past 360, which does no harm as it is used
        // through rotations.
        angleY = Math.Clamp(angleY - tilt / screen.Y * 90, LowestPitch, HighestPitch);
    }

    public void OnTouchMovedFromPreview(GenericTouch touch) => OnTouchMoved(touch);
    public void OnTouchMoved(GenericTouch touch)
    {
        // Turns directly from the touch's own movement, without the finger counting of
        // GestureControl, and is ignored inside a street adventure.
        if (!isLocked && !_adventureHereMode) Rotate(touch.deltaPosition.X, touch.deltaPosition.Y);
    }

    public void UpdateZoom(float apart)
    {
        // Fingers moving apart give a negative number and bring the eye closer: 10 pixels on a
        // canvas 1000 wide, in a frame of 1/60 second, make 1.5 metres.
        if (lastTouchDistance is { } last) Zoom((last - apart) / Canvas.Main!.pixels.X * PinchSpeed * Host.Current.delta);
        lastTouchDistance = apart;
    }

    /// <summary>Away from the player by so many metres.</summary>
    public void Zoom(float by) => humanLookFromDistance = Math.Clamp(Distance + by, Nearest, Furthest) - lookFromDistance;

    /// <summary>Who places or seeks something small wants to see it.</summary>
    public void ComeClose() => humanLookFromDistance = MathF.Min(humanLookFromDistance, 0);

    /// <summary>Turns to a place that the window does not show, and draws back until it lies ahead.</summary>
    public void BringIntoView(Vector3 place)
    {
        const float Ahead = 0.28f, LeastSlope = 5;           // of the lens, above the middle
        // A place that can be seen already leaves the player's view untouched.
        if (IsInView(Eye.OnScreen(place))) return;
        var way = place - owner.worldPosition;
        // With x first, 0 degrees points along +Z and 90 along +X, as the rig's angle does. Only
        // the wish is set; Look eases towards it.
        angle = MathF.Atan2(way.X, way.Z) * 180 / MathF.PI;
        var (tilt, slope) = (float.DegreesToRadians(angleY), float.DegreesToRadians(MathF.Max(LeastSlope, angleY - Eye.fov * Ahead)));
        // The eye stands sin(tilt) up and cos(tilt) behind per metre of distance, and a ray
        // falling at slope meets the ground this far beyond the player. With angleY 38 and a lens
        // of 40 degrees, slope is 26.8 and the result about 0.43, so a place 100 metres off needs
        // roughly 232 metres of distance.
        var seenAhead = MathF.Sin(tilt) / MathF.Tan(slope) - MathF.Cos(tilt);           // for each metre between eye and player
        // Only ever draws back, and no further than Zoom allows. At a flat tilt seenAhead is not
        // positive, no distance would help, and the turn alone remains.
        if (seenAhead > 0) Zoom(MathF.Max(0, new Vector2(way.X, way.Z).Length() / seenAhead - Distance));
    }

    /// <summary>Above the buttons at the bottom, and with room for its pin and name.</summary>
    static bool IsInView(Vector3 onScreen)
    {
        var size = Device.Current.size;
        // The margin of 15 percent is added to the distance from the middle: with game and window
        // both 1000 wide, a place counts up to 350 pixels to either side.
        var aside = MathF.Abs(onScreen.X - size.X / 2) + size.X * 0.15f;
        return onScreen.Z > 0 && aside < Device.Current.window.X / 2 && onScreen.Y > size.Y * 0.3f && onScreen.Y < size.Y * 0.75f;
    }

    // ---- into a street adventure and back

    public void StartCutScene(Vector3 position, mAdventureHereZone zone)
    {
        // The camera leaves the rig but keeps its place in the world, so the map's easing no
        // longer carries it.
        viewCamera.SetParentInPlace(null);
        isLocked = true;
        playerPositionT.worldPosition = zonePosition = position;
        // Only a bonus zone can bring its own scene; other zones, and playgrounds without an
        // address, get the default one.
        var own = zone.IsBonus ? DataCollection.GetPlayground(zone.playgroundName)?.data?.organizationCutSceneAddress : null;
        Scenes.Instantiate(own is { Length: > 0 } ? own : OrganizationCutSceneHandler.Default).Completed += load =>
        {
            // Clears away the scene of an earlier call, as loads can finish after one another.
            EndCutScene();
            // The player may have arrived or gone back to the map while it loaded. Then, or when
            // Setup refuses, the new scene is destroyed instead of kept.
            if (load.made?.Get<OrganizationCutSceneHandler>() is { } scene && isLocked && !_adventureHereMode && scene.Setup())
                currentAdventureHereCutScene = scene;
            else load.made?.Destroy();
        };
    }

    public void EndCutScene()
    {
        // Done even when no scene is playing, so the method can be called at any time.
        Daylight.Current.sunShines = true;
        if (currentAdventureHereCutScene.IsAlive()) currentAdventureHereCutScene.owner.Destroy();
        currentAdventureHereCutScene = null;
    }

    public void SetAdventureHerePlayerPosition(Vector3 position) => playerPositionT.worldPosition = position;

    public IEnumerator TransitToAdventureHerePoint()
    {
        viewCamera.SetParentInPlace(null);
        isLocked = true;
        yield return null;
        // The target is passed as functions and read in every frame, so the flight still ends at
        // the anchor if that moves. The turn uses InExpo and comes almost wholly at the end.
        yield return Fly(() => adventureHereCameraSim.worldPosition, () => adventureHereCameraSim.forward, t => Ease.InExpo.Shape(t),
            Lens.Street);
        // Switched after the flight, while Back switches before its own, so both flights run with
        // the map's graphics.
        RenderGraphicControl.SetRenderGraphicInAdventureHere();
    }

    /// <summary>Nobody needs to know how the phone is held until somebody looks through it.</summary>
    static void RestGyro() => GyroManager.Here?.DisableGyro();

    /// <summary>
    /// Ends the journey by seating the camera on the adventure's anchor. It leaves isLocked as it
    /// is, so the map's gestures stay off.
    /// </summary>
    public void CompleteTransitToAdventureHere()
    {
        EndCutScene();
        RestGyro();
        SitOn(adventureHereCameraSim);
        _adventureHereMode = true;
    }

    public void TransitToMapMode()
    {
        RestGyro();
        viewCamera.SetParentInPlace(null);
        isLocked = true;
        StartRoutine(Back());
    }

    IEnumerator Back()
    {
        RenderGraphicControl.SetRenderGraphicInMapMode();
        // OutExpo turns the camera towards the player early, while most of the way still lies
        // ahead.
        yield return Fly(Anchor, () => mapModeCameraSim.forward, t => Ease.OutExpo.Shape(t), _mapLens, isWaitedFor: true);
        CompleteTransitToMapMode();
    }

    public void CompleteTransitToMapMode()
    {
        adventureHereCameraSim.angles = default;
        SetToMapMode();
        isLocked = false;
        // Told last, when the camera is seated and unlocked, so that the core finds the map ready
        // for use.
        if (MainSceneCore.Handle is { } core) core.OnBackToMapModeTransitComplete();
    }

    /// <param name="isWaitedFor">Then a slow computer shows less of the way, and takes no longer.</param>
    Routine Fly(Func<Vector3> to, Func<Vector3> look, Func<float, float> turn, Lens lens, bool isWaitedFor = false)
        => StartRoutine(Flight(to, look, turn, lens, isWaitedFor));

    IEnumerator Flight(Func<Vector3> to, Func<Vector3> look, Func<float, float> turn, Lens lens, bool isWaitedFor)
    {
        // The starting values are fixed once, since the loop overwrites the camera's own in each
        // step.
        var (start, forward, from) = (viewCamera.worldPosition, viewCamera.forward, Lens.Of(Eye));
        for (var t = 0f; t < 1;)
        {
            // Capping at 1 makes the last step land exactly on the target and lets Put store the
            // final lens.
            t = MathF.Min(1, t + (isWaitedFor ? Host.Current.trueDelta : Host.Current.delta) / FlightSeconds);
            var way = Ease.InOutCubic.Shape(t);
            viewCamera.worldPosition = Vector3.Lerp(start, to(), way);
            viewCamera.worldRotation = Quaternion.Slerp(SceneObject.Towards(forward), SceneObject.Towards(look()), turn(t));
            from.Put(Eye, lens, way);
            yield return null;
        }
    }

    // ---- to a place worth looking at

    public void RequestDoFocus(SceneObject point) => Glide(point);
    public void RequestGoBack() => Glide(mapModeCameraSim);

    Tween? _glide;

    void Glide(SceneObject to)
    {
        // Two glides at once would both write the camera's place, so the earlier one is stopped.
        _glide?.Kill();
        viewCamera.SetParentInPlace(to);
        isLocked = true;
        // Read after the change of parent, these are the offsets from the target. Shrinking them
        // to nothing brings the camera there even if the target moves meanwhile.
        var (place, turn) = (viewCamera.position, viewCamera.rotation);
        _glide = Tween.Run(owner, 0, 1, GlideSeconds, t =>
        {
            viewCamera.position = place * (1 - Ease.InOutSine.Shape(t));
            var late = Ease.InSine.Shape(t);                // it keeps in sight what it leaves
            // The tween itself runs evenly, because place and turn each have their own curve here.
            // The lock is lifted only when it finishes.
            viewCamera.rotation = Quaternion.Slerp(turn, Quaternion.Identity, late);
        }, Ease.Linear, () => isLocked = false);
    }
}
