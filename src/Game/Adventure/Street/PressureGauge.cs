using System.Numerics;

namespace Streetlore;

/// <summary>A boiler: water, fire and pump raise its pressure, time takes it away. While the needle is in the band, it pays.</summary>
public sealed class AH_PressureGaugeSystem : LastingElement
{
    const float HalfRound = 180;

    public SceneObject _pumpReactors = null!, _fireReactors = null!, _watereReactors = null!;
    public SceneObject? WaterTransform, PressureTransform, SpawnPoint;
    public float FireCooldownTime = 2, WaterShowSpeed = 5, _waterScaleYMax = 1, _waterPlacement = -1, PressureShowSpeed = 1, PressureDropSpeed = 0.1f;
    public float ApplyWaterRate = 0.1f, PumpToPressureRate = 0.05f, WaterToPressureRate = 1, ApplyEnergyRate = 0.1f;
    /// <summary>The band, from low to high.</summary>
    public Vector2 PressureTarget = new(0.4f, 0.6f);
    public Image? EnergyLevelUI;
    public int TotalPoints = 100;

    float _coolDownTimer, _waterLevelShow, _pressureLevelShow, _energyLevel;
    int _lastPoint;

    public float _waterLevel { get; private set; }
    public float _pressureLevel { get; private set; }

    public override int GetPossibleMaxPoint() => TotalPoints * _ideaPoint;

    public override void Setup(int ideaPoint, int angle)
    {
        base.Setup(ideaPoint, angle);
        AnyHit.AddTo(_pumpReactors, (_, _) => ApplyPump());
        AnyHit.AddTo(_fireReactors, (_, _) => ApplyFire());
        AnyHit.AddTo(_watereReactors, (_, _) => ApplyWater());
    }

    public void ApplyPump() => _pressureLevel = Math.Clamp(_pressureLevel + PumpToPressureRate, 0, 1);
    public void ApplyWater() { if (_coolDownTimer <= 0) _waterLevel = Math.Clamp(_waterLevel + ApplyWaterRate, 0, 1); }

    /// <summary>All the water becomes steam, and the fire has to catch its breath.</summary>
    public void ApplyFire()
    {
        if (_coolDownTimer > 0 && _waterLevel <= 0) return;
        _coolDownTimer = FireCooldownTime;
        _pressureLevel = Math.Clamp(_pressureLevel + _waterLevel * WaterToPressureRate, 0, 1);
        _waterLevel = 0;
    }

    protected override void Frame() => Run(Host.Current.delta);

    public void Run(float seconds)
    {
        _pressureLevel = Math.Clamp(_pressureLevel - PressureDropSpeed * seconds, 0, 1);
        _pressureLevelShow = float.Lerp(_pressureLevelShow, _pressureLevel, Math.Clamp(PressureShowSpeed * seconds, 0, 1));
        if (PressureTransform is { } needle) needle.angles = needle.angles with { Z = -_pressureLevelShow * HalfRound };
        _waterLevelShow = float.Lerp(_waterLevelShow, _waterLevel, Math.Clamp(WaterShowSpeed * seconds, 0, 1));
        if (WaterTransform is { } water)
        {
            water.scale = water.scale with { Y = MathF.Max(0.01f, _waterLevelShow * _waterScaleYMax) };
            water.position = water.position with { Y = _waterPlacement + _waterLevelShow * _waterScaleYMax };
        }
        UpdateEnergyLevel(seconds);
        _coolDownTimer = MathF.Max(0, _coolDownTimer - seconds);
    }

    void UpdateEnergyLevel(float seconds)
    {
        if (_pressureLevel >= PressureTarget.X && _pressureLevel <= PressureTarget.Y) _energyLevel = Math.Clamp(_energyLevel + ApplyEnergyRate * seconds, 0, 1);
        if (EnergyLevelUI is not null) EnergyLevelUI.fill = _energyLevel;
        var step = (int)MathF.Ceiling(_energyLevel * TotalPoints);
        if (step <= _lastPoint) return;
        _lastPoint = step;
        GetNormalPointAndEnd((SpawnPoint ?? owner).worldPosition);
    }
}
