using System.Numerics;

namespace Streetlore;

/// <summary>A trolley full of snacks, and a party on its way to it. Opens and closes the game, and tells its part how it went.</summary>
public sealed class SnackTrolley : PropPartMonoComponent
{
    public TowerDefenseController game = null!;
    public SceneObject buttons = null!;
    public List<SceneObject> snacks = [];
    cPropPart _part = null!;
    bool _isOpen;
    int _laughter;

    public override void Setup(cPropPart partComponent) => _part = partComponent;

    public override void OnUpdate(float deltaTime)
    {
        if (game.isStart == _isOpen) return;
        _isOpen = game.isStart;
        buttons.SetActive(_isOpen);
        if (_isOpen)
        {
            foreach (var snack in snacks) snack.SetActive(true);
            _laughter = 0;
            return;
        }
        var isHeld = snacks.Exists(snack => snack.active);
        if (!isHeld) cAdventureScene.Gain(-_laughter);      // else whoever fails once has more than whoever does it well
        _part.monoMessageToPart = isHeld ? "held" : "eaten";
    }

    internal void Laugh(int points)
    {
        if (!_isOpen) return;                               // guests who are late for an empty trolley
        _laughter += points;
        cAdventureScene.Gain(points);
    }

    internal void Lose()
    {
        snacks.Find(snack => snack.active)?.SetActive(false);
        if (!snacks.Exists(snack => snack.active)) game.GameOver();
    }
}

/// <summary>Takes one snack at the end of its way, unless it has laughed too much before.</summary>
public sealed class SnackThief : Behaviour
{
    public SnackTrolley trolley = null!;
    public Animator look = null!;
    public Template? giggles;
    public int patience = 3;

    protected override void Frame() => owner.Get<SplineFollower>()!.enabled = !PlayTime.isPaused;

    public void Take()
    {
        trolley.Lose();
        SoundManager.Play2DSound("Audio/QuizWrong");
        owner.Destroy();
    }

    internal void Tickle()
    {
        look.SetTrigger("hurt");
        if (--patience > 0) return;
        if (giggles is not null) AddressAssetFactory.Order(giggles.address, owner.worldPosition + Vector3.UnitY * 0.5f);
        trolley.Laugh(20);
        owner.Destroy();
    }
}

/// <summary>Tickles whoever passes, until it is tired.</summary>
public sealed class TicklingTiger : Behaviour
{
    public TowerDefenseController game = null!;
    public Animator look = null!;
    public float reach = 2.2f, every = 1, tiredAfter = 25;
    float _rests, _age;

    protected override void Frame()
    {
        var seconds = PlayTime.delta;
        if ((_age += seconds) > tiredAfter)
        {
            AddressAssetFactory.Order("CloudFX", owner.worldPosition);
            owner.Destroy();
            return;
        }
        if ((_rests -= seconds) > 0) return;
        float Away(SceneObject guest) => Vector3.Distance(guest.worldPosition, owner.worldPosition);
        var near = game.activeEnemies.Where(guest => guest.IsAlive() && Away(guest) < reach).MinBy(Away);
        if (near?.Get<SnackThief>() is not { } thief) return;
        _rests = every;
        owner.LookAlong((near.worldPosition - owner.worldPosition) with { Y = 0 });
        look.SetTrigger("attack");
        thief.Tickle();
    }
}
