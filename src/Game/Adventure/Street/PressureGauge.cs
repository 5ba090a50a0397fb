/*
 * Turns hits on a pump, a fire and a water part into pressure, and time spent in the right band
 * into points. Setup hooks the three reactors to the Apply methods, which change the water and
 * pressure levels, both kept from 0 to 1. Each frame Run lets pressure leak, moves the display
 * towards the true levels and adds energy while the pressure is in the band. Energy doesn't fall,
 * and each new step of it calls GetPoint.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A boiler: water, fire and pump raise its pressure, time takes it away. While the needle is in the band, it pays.</summary>
public sealed class AH_PressureGaugeSystem : EntertainmentElement
{
    /// <summary>
    /// Degrees for the whole scale: a level of 0.5 puts the needle at 90.
    /// </summary>
    const float HalfRound = 180;

    /// <summary>For trying it out: a press on a part counts as the right shot.</summary>
    public bool EditorTest;
    public AttributeShootReactor? _pumpReactors, _fireReactors, _watereReactors;
    public SceneObject? WaterTransform, PressureTransform;
    public SceneObject SpawnPoint = null!;
    /// <summary>
    /// PressureDropSpeed is the share of the scale lost each second: at 0.1 a full gauge is empty
    /// after ten seconds. PressureShowSpeed changes just how fast the needle follows.
    /// </summary>
    public float FireCooldownTime = 2, PressureShowSpeed = 1, PressureDropSpeed = 0.1f;
    public float WaterShowSpeed = 5, _waterScaleYMax = 1, _waterPlacement = -1;
    /// <summary>
    /// The water and pump rates are added for each hit, the energy rate for each second in the
    /// band. WaterToPressureRate is a factor: at 1, water of 0.3 gives pressure of 0.3.
    /// </summary>
    public float ApplyWaterRate = 0.1f, PumpToPressureRate = 0.05f, WaterToPressureRate = 1, ApplyEnergyRate = 0.1f;
    /// <summary>The band, from low to high.</summary>
    public Vector2 PressureTarget = new(0.4f, 0.6f);
    public Image? PressureTargetUI, EnergyLevelUI;
    /// <summary>Once, when it has been warm long enough.</summary>
    public Calls Filled = new();
    /// <summary>
    /// Also the number of steps the energy is cut into: 100 makes each step 0.01 wide.
    /// </summary>
    public int TotalPoints = 100;

    bool _isOnCooldown;
    /// <summary>
    /// The Show values trail behind the true levels and serve the display alone; the band is judged
    /// by the true pressure.
    /// </summary>
    float _coolDownTimer, _waterLevelShow, _pressureLevelShow, _energyLevel, _pointRate = 0.01f;
    /// <summary>
    /// The highest step paid so far. It goes up and not down, so no step pays twice.
    /// </summary>
    int _lastPoint;

    public float _waterLevel { get; private set; }
    public float _pressureLevel { get; private set; }

    public override int GetPossibleMaxPoint() => TotalPoints;

    public override void Setup(int ideaPoint, int angle)
    {
        (_ideaPoint, _pointRate) = (ideaPoint, 1f / TotalPoints);
        _pumpReactors?.Setup(PumpSuccessHit, null);
        _fireReactors?.Setup(FireSuccessHit, null);
        _watereReactors?.Setup(WaterSuccessHit, null);
    }

    // ---- what reaches it

    public void PumpSuccessHit() => ApplyPump();

    public void FireSuccessHit()
    {
        Log.Note("_fireReactors::OnSuccess");
        ApplyFire();
    }

    public void WaterSuccessHit()
    {
        Log.Note("_waterReactors::OnSuccess");
        ApplyWater();
    }

    public void ApplyPump() => _pressureLevel = Math.Clamp(_pressureLevel + PumpToPressureRate, 0, 1);
    public void ApplyWater() { if (!_isOnCooldown) _waterLevel = Math.Clamp(_waterLevel + ApplyWaterRate, 0, 1); }

    /// <summary>All the water becomes steam, and the fire has to catch its breath.</summary>
    public void ApplyFire()
    {
        // Water can't be added during the cooldown and each fire empties it, so another fire
        // before the time is up ends here and doesn't make the cooldown longer.
        if (_isOnCooldown && _waterLevel <= 0) return;
        (_isOnCooldown, _coolDownTimer) = (true, FireCooldownTime);
        // Has to come before the water is emptied. Pressure 0.2 and water 0.3 at a rate of 1 give
        // 0.5. Without water the fire adds nothing but still starts its cooldown.
        _pressureLevel = Math.Clamp(_pressureLevel + _waterLevel * WaterToPressureRate, 0, 1);
        _waterLevel = 0;
    }

    // ---- every frame

    protected override void Frame() => Run(PlayTime.delta);

    /// <summary>
    /// The order counts: the pressure leaks before UpdateEnergyLevel looks at it, so the band is
    /// judged by this frame's value.
    /// </summary>
    public void Run(float seconds)
    {
        TestInput();
        UpdatePressureTarget();
        UpdatePressureLevel(seconds);
        UpdateWaterLevel(seconds);
        UpdateEnergyLevel(seconds);
        if (_isOnCooldown) _isOnCooldown = (_coolDownTimer -= seconds) > 0;
    }

    void TestInput()
    {
        if (!EditorTest || !PointerRay.Pressed(out var hit)) return;
        Log.Note("hit " + hit.owner.name);
        hit.owner.Get<AttributeShootReactor>()?.OnSuccess?.Invoke();
    }

    void UpdatePressureTarget()
    {
        if (PressureTargetUI is not { } band) return;
        // The band is turned to its low end and filled by its width. From 0.4 to 0.6 that is 72
        // degrees and a fill of 0.1, as the scale takes up half of a full round.
        band.owner.angles = new(0, 0, PressureTarget.X * HalfRound);
        band.fill = (PressureTarget.Y - PressureTarget.X) * 0.5f;
    }

    /// <summary>
    /// The clamp keeps a long frame from overshooting the level. At speed 5, a frame of 0.02
    /// seconds closes a tenth of the gap.
    /// </summary>
    static float Follow(float shown, float level, float part) => float.Lerp(shown, level, Math.Clamp(part, 0, 1));

    void UpdatePressureLevel(float seconds)
    {
        _pressureLevel = Math.Clamp(_pressureLevel - PressureDropSpeed * seconds, 0, 1);
        _pressureLevelShow = Follow(_pressureLevelShow, _pressureLevel, PressureShowSpeed * seconds);
        if (PressureTransform is { } needle) needle.angles = new(0, 0, _pressureLevelShow * HalfRound);
    }

    void UpdateWaterLevel(float seconds)
    {
        _waterLevelShow = Follow(_waterLevelShow, _waterLevel, WaterShowSpeed * seconds);
        if (WaterTransform is not { } water) return;
        // Height and position grow by the same amount, so a shape that reaches one unit below its
        // middle keeps its bottom still while it fills.
        water.scale = water.scale with { Y = _waterLevelShow * _waterScaleYMax };
        water.position = water.position with { Y = _waterPlacement + _waterLevelShow * _waterScaleYMax };
    }

    void UpdateEnergyLevel(float seconds)
    {
        if (_pressureLevel >= PressureTarget.X && _pressureLevel <= PressureTarget.Y)
        {
            // Energy stays at 1 once it gets there, so this can be true for the last time in the
            // frame that fills it, and Filled runs once.
            var isNew = _energyLevel < 1;
            _energyLevel = Math.Clamp(_energyLevel + ApplyEnergyRate * seconds, 0, 1);
            if (isNew && _energyLevel >= 1) Filled.Run();
            // Rounded up, so the first trace of energy already pays. An energy of 0.025 with steps
            // of 0.01 stands at step 3.
            var step = (int)MathF.Ceiling(_energyLevel / _pointRate);
            if (step > _lastPoint)
            {
                _lastPoint = step;
                GetPoint();
            }
        }
        if (EnergyLevelUI is not null) EnergyLevelUI.fill = _energyLevel;
    }

    public void GetPoint() => PayAndStay(SpawnPoint.worldPosition);
}
