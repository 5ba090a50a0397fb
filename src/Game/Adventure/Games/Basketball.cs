/*
 * Scores baskets in a combo, floats a number up for each of them and shows a trail behind a moving
 * ball. AddScore works out the points and hands them to OrderScoreText, which reuses a display if
 * it can and produces one otherwise. The display then sets itself up in Begin and rises in Step,
 * and the controller clears the pool of displays when it is destroyed.
 */
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>Baskets in quick succession are worth more and more.</summary>
public sealed class NuvBasketballGameController : PropPartMonoComponent
{
    public SceneObject _scoreDisplayLocation = null!;
    public Image? _timeBar;
    public float BaseScore = 10, ComboTimeLimit = 6, ComboMultiplier = 1;
    public int MaxScore = 30, ComboScore = 5;
    /// <summary>
    /// Seconds left to continue the combo. It may run below zero, since it is only tested for being
    /// above zero and clamped for the bar.
    /// </summary>
    float _comboTimer;
    int _comboCount;

    public override void Setup(cPropPart partComponent)
    {
        (_comboTimer, _comboCount) = (0, 0);
        if (_timeBar is not null) _timeBar.fill = 0;
    }

    public override void OnUpdate(float deltaTime)
    {
        _comboTimer -= deltaTime;
        if (_timeBar is not null) _timeBar.fill = Math.Clamp(_comboTimer / ComboTimeLimit, 0, 1);
    }

    /// <summary>
    /// With the default values, baskets in time bring 10, 15, 20, 25 and 30, and further ones stay
    /// at the limit of 30. A basket after the time is up starts again at 10. The timer is renewed
    /// last, because the count depends on what was left of it.
    /// </summary>
    public void AddScore()
    {
        _comboCount = _comboTimer > 0 ? _comboCount + 1 : 0;
        var score = Math.Min(MaxScore, (int)MathF.Floor(BaseScore + ComboMultiplier * _comboCount * ComboScore));
        NuvBasketballScoreDisplay.OrderScoreText(_scoreDisplayLocation.worldPosition, score, score / BaseScore);
        cAdventureScene.Gain(score);
        _comboTimer = ComboTimeLimit;
    }

    protected override void Destroyed() => NuvBasketballScoreDisplay.PoolClear();
}

public sealed class BasketballScoreTextProduce(Vector3 position, int score, float scale)
    : TextProduce<NuvBasketballScoreDisplay>("BasketballScoreDisplay", "Score Display Text", position, score, scale);

/// <summary>The score of a basket, larger for a better one.</summary>
public sealed class NuvBasketballScoreDisplay : FloatingNumber<NuvBasketballScoreDisplay>
{
    public float _jumpOutTime = 0.5f, _toDisplayTime = 1.5f, _maxBonus = 3, _maxBonusScale = 0.6f, targetHeight = 1;
    public string _scoreTextPrefix = "+";
    public bool isLookAtPlayer = true;
    public SKColor normalColor = SKColors.White, criticalColor = new(255, 210, 63);
    public Text scoreText = null!;
    float progressedTime;

    public static void OrderScoreText(Vector3 position, int score, float scale)
    {
        if (!Reuse(position, score, scale)) new BasketballScoreTextProduce(position, score, scale).Produce();
    }

    protected override float seconds => _toDisplayTime;
    protected override bool turns => isLookAtPlayer;

    protected override void Begin(int number, float scale)
    {
        // With the default values a scale of 1 gives 1.2 times the size and a scale of 3 gives
        // 1.6, which is also the upper limit.
        owner.scale = new(Math.Clamp(scale / _maxBonus * _maxBonusScale + 1, 1, _maxBonusScale + 1));
        scoreText.text = $"{_scoreTextPrefix}{number}";
        // The first basket of a combo has a scale of exactly 1 and keeps the normal colour.
        scoreText.color = scale > 1 ? criticalColor : normalColor;
        // A reused display has its last jump behind it and would not rise again without this.
        progressedTime = 0;
    }

    protected override void Step(float dt)
    {
        if (progressedTime >= _jumpOutTime) return;
        progressedTime += dt;
        owner.position = new(0, targetHeight * Ease.OutBack.Shape(MathF.Min(progressedTime / _jumpOutTime, 1)), 0);
    }
}

/// <summary>A ball that draws a trail while it flies.</summary>
public sealed class NuvBasketball : Behaviour
{
    public Engine.Body Rig = null!;
    public SceneObject Trail = null!;
    public float Threshold = 1, DisableTime = 0.3f;
    float? _disableTimer;

    /// <summary>
    /// Runs every frame while the ball is slow, so it must not restart a countdown that has begun.
    /// Null means that none is running.
    /// </summary>
    public void StartDisableCountdown() => _disableTimer ??= DisableTime;

    protected override void Frame()
    {
        // Only vertical speed counts. The delay bridges the top of a throw, where that speed
        // passes through zero.
        if (MathF.Abs(Rig.velocity.Y) > Threshold)
        {
            _disableTimer = null;
            Trail.SetActive(true);
            return;
        }
        StartDisableCountdown();
        if ((_disableTimer -= Host.Current.delta) <= 0) Trail.SetActive(false);
    }
}
