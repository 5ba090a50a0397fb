/*
 * Lights random lamps at ever shorter intervals and pays more for each hit in a row. The
 * controller moves a lamp from the pool to the active list when it lights it. A shot reaches the
 * lamp's Shine, which compares the bullet's attributes with the lit colour and reports a hit or a
 * miss to the controller. A hit puts the lamp out and returns it to the pool, while a miss ends
 * the combo and leaves the lamp as it is.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Lamps that light up blue or orange, faster and faster, until somebody shines back at them in their colour.</summary>
public sealed class Brontel_Controller : PropPartMonoComponent
{
    const float nextTime = 2, comboTime = 4.5f;

    public List<Brontel_Reaction> towerList = [];
    public float speedUpAccelerate = 0.05f;
    public Sound? comboSound, hitSound;

    readonly List<Brontel_Reaction> activeTowerList = [], poolTowerList = [];
    float nextTimeCount, comboTimeCount, speedUp = 1;
    bool _active;

    public int combo { get; private set; }

    public override void Setup(cPropPart partComponent)
    {
        (_active, nextTimeCount) = (true, 0);
        activeTowerList.Clear();
        poolTowerList.Clear();
        foreach (var tower in towerList)
        {
            tower.Setup(this);
            poolTowerList.Add(tower);
        }
    }

    public override void OnUpdate(float deltaTime)
    {
        if (!_active) return;
        nextTimeCount -= deltaTime;
        if (nextTimeCount <= 0)
        {
            RandomActiveOne();
            // With the default values the waits are 2, then 2 / 1.05 = 1.90, then 2 / 1.1 = 1.82
            // seconds. The pace also rises when no lamp was free to light.
            nextTimeCount = nextTime / speedUp;
            speedUp += speedUpAccelerate;
        }
        // The time runs only while there is a combo. Running out counts as a miss without a lamp.
        if (combo > 0 && (comboTimeCount -= deltaTime) <= 0) ReportMiss(null);
    }

    public void RandomActiveOne()
    {
        if (poolTowerList.Count == 0) return;
        var tower = Chance.Of(poolTowerList);
        poolTowerList.Remove(tower);
        activeTowerList.Add(tower.Active(Chance.Next(2) == 0 ? Brontel_Reaction.Blue : Brontel_Reaction.Orange));
    }

    /// <summary>
    /// The first hit pays 20 and leaves 4.5 / 1.1 = 4.09 seconds for the next; the third pays 60
    /// and leaves 4.5 / 1.3 = 3.46. The sound is chosen before the count goes up, so the first hit
    /// sounds different from those that follow.
    /// </summary>
    public void ReportHit(Brontel_Reaction tower)
    {
        SoundManager.Play2DSound(combo == 0 ? hitSound : comboSound);
        combo++;
        comboTimeCount = comboTime / (combo * 0.1f + 1);
        cAdventureScene.Gain(20 * combo);
        activeTowerList.Remove(tower);
        poolTowerList.Add(tower);
    }

    public void ReportMiss(Brontel_Reaction? tower) => (combo, comboTimeCount) = (0, 0);
}

/// <summary>One of the lamps.</summary>
public sealed class Brontel_Reaction : Behaviour
{
    public const int Off = 0, Blue = 1, Orange = 2;

    public Collider? _collider;
    public SceneObject _blueColorDisplay = null!, _orangeColorDisplay = null!, _turnOffDisplay = null!;
    Brontel_Controller _controller = null!;

    public int _currentActiveColor { get; private set; }

    /// <summary>
    /// Goes dark before the first round and listens for shots if there is a collider.
    /// </summary>
    public void Setup(Brontel_Controller controller)
    {
        _controller = controller;
        Active(Off);
        if (_collider is not null) _collider.owner.GetOrAdd<ShootReactor>().React += OnShoot;
    }

    public Brontel_Reaction Active(int color)
    {
        _currentActiveColor = color;
        UpdateDisplay();
        return this;
    }

    public void UpdateDisplay()
    {
        _blueColorDisplay.SetActive(_currentActiveColor == Blue);
        _orangeColorDisplay.SetActive(_currentActiveColor == Orange);
        _turnOffDisplay.SetActive(_currentActiveColor == Off);
    }

    void OnShoot(NervousBullet bullet, Vector3 hitPosition) => Shine(bullet.bulletData.PickingItemData.itemAttributes, hitPosition);

    internal void Shine(Dictionary<string, int> light, Vector3 hitPosition)
    {
        // A dark lamp wants nothing, so shooting at it is wrong and costs the combo.
        var wanted = _currentActiveColor switch { Blue => "Brontel_Blue", Orange => "Brontel_Orange", _ => null };
        // Only the presence of the attribute matters, not its value.
        var isRight = wanted is not null && light.ContainsKey(wanted);
        AddressAssetFactory.Order(isRight ? "GoodFX" : "WrongFX", hitPosition);
        if (!isRight)
        {
            _controller.ReportMiss(this);
            return;
        }
        _controller.ReportHit(this);
        flagSceneEvenet.Raise(_currentActiveColor == Blue ? "ToSceneSignalFrom_BlueTower" : "ToSceneSignalFrom_OrangeTower", "GameDone");
        // Comes last, because the signal above still needs the colour that was hit.
        Active(Off);
    }
}
