using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>
/// Three reels. A pull lets them run; they slow down by themselves, and stop one after the other on what they were told.
/// With the next pull they go on as slowly as they ended.
/// </summary>
public sealed class SlotMachineController : Behaviour
{
    /// <summary>From 6 on, an even status waits for the next reel to stop, and an odd one lets it come to rest.</summary>
    const int Idle = 0, Pulled = 1, Running = 6;
    const float FullSpeed = 25, SlideSeconds = 0.2f, LuckSeconds = 0.8f;

    /// <summary>The symbols. Each reel has them all, in an order of its own.</summary>
    public List<Picture> displaySprites = [];
    public SceneObject slotPieceReference = null!, leftSlotParent = null!, midSlotParent = null!, rightSlotParent = null!;
    public float slotPieceDistance = 1, bottomHeight = -2, maxSlotHeight = 2, slowDownThreshold = 22;
    /// <summary>What comes of it: three alike, two, or one alone.</summary>
    public Calls wonAll = new(), wonPair = new(), wonNothing = new();

    sealed class Reel
    {
        public readonly List<SlotPiece> pieces = [];
        public List<int> order = [];
        public float speed = FullSpeed;
    }

    Reel[] _reels = [];
    int resultID, resultRank;
    public int slotingStatus { get; private set; }

    protected override void FirstFrame() => Init();

    public void Init()
    {
        slotingStatus = Idle;
        if (_reels.Length == 0) PrepareSlotPiece();
        ResetSpeed();
    }

    void ResetSpeed() { foreach (var reel in _reels) reel.speed = FullSpeed; }

    void PrepareSlotPiece()
    {
        _reels = [new(), new(), new()];
        foreach (var (row, reel) in _reels.Index())
        {
            reel.order = [.. Enumerable.Range(0, displaySprites.Count)];
            reel.order.Shuffle();
            foreach (var (i, id) in reel.order.Index())
            {
                var piece = slotPieceReference.Clone(new[] { leftSlotParent, midSlotParent, rightSlotParent }[row]).Get<SlotPiece>()!;
                piece.Init(this, row, slotPieceDistance * displaySprites.Count, bottomHeight, id);
                piece.SetSprite(displaySprites[id]);
                piece.SetSlotHeight(bottomHeight + slotPieceDistance * i);
                piece.owner.SetActive(true);
                reel.pieces.Add(piece);
            }
        }
    }

    public void Slot() { if (slotingStatus == Idle) slotingStatus = Pulled; }

    public void SetResult(int rID, int rRank)
    {
        resultID = rID;
        resultRank = rRank;
        slotingStatus = Running;
    }

    /// <summary>Pulls the lever, and lets luck decide. It takes its time, or reels that are slow already would stop at once.</summary>
    public void Spin()
    {
        if (slotingStatus != Idle || displaySprites.Count < 3) return;
        Slot();
        StartRoutine(Decide());
    }

    IEnumerator Decide()
    {
        yield return Wait.Seconds(LuckSeconds);
        SetResult(Chance.Next(displaySprites.Count), Chance.Next(10) switch { < 4 => 2, < 8 => 1, _ => 0 });
    }

    /// <summary>Nobody decides about a pull that was broken off: the next one counts.</summary>
    protected override void Disabled() { if (slotingStatus == Pulled) slotingStatus = Idle; }

    bool Moves(int row) => row switch
    {
        0 => slotingStatus is Pulled or Running,
        1 => slotingStatus is >= Running and <= 8,
        _ => slotingStatus is >= Running and <= 10,
    };

    protected override void Frame()
    {
        for (var row = 0; row < _reels.Length; row++)
            if (Moves(row)) foreach (var piece in _reels[row].pieces) piece.MoveDown(Host.Current.delta * _reels[row].speed);
    }

    public void ReportSlotPieceReachedBottom(int row, int id)
    {
        var reel = _reels[row];
        reel.speed = MathF.Max(1, reel.speed - 0.1f);
        if (slotingStatus <= Running + 2 * row)
        {
            reel.order.Add(reel.order[0]);
            reel.order.RemoveAt(0);
        }
        if (slotingStatus is not (Running or 8 or 10) || reel.order.Count < 3) return;
        var turn = (slotingStatus - Running) / 2;
        var isWanted = turn == 0 || resultRank >= turn;                    // the others may stop on anything else
        if (_reels[turn].order[2] == resultID == isWanted && _reels[turn].speed < slowDownThreshold) Stop(turn);
    }

    void Stop(int row)
    {
        slotingStatus++;
        var reel = _reels[row];
        foreach (var (i, id) in reel.order.Index())
        {
            var piece = reel.pieces.Find(piece => piece.Id == id)!;
            var height = bottomHeight + slotPieceDistance * i;
            var seen = MathF.Min(height, maxSlotHeight);
            Tween.Run(piece.owner, piece.Height, seen, SlideSeconds, piece.SetSlotHeight, done: () => piece.SetSlotHeight(height));
        }
        SoundManager.Play2DSound("Audio/CountdownTick");
        Tween.Run(owner, SlideSeconds, static _ => { }, done: () =>
        {
            slotingStatus = row == 2 ? Idle : slotingStatus + 1;
            if (row == 2) PresentResultEffect();
        });
    }

    /// <summary>What one sees counts: the last two may be alike by chance.</summary>
    public void PresentResultEffect()
    {
        Log.Note($"Present Result Effect: Rank {resultRank}");
        (_reels.Select(reel => reel.order[2]).Distinct().Count() switch { 1 => wonAll, 2 => wonPair, _ => wonNothing }).Run();
    }
}

/// <summary>One symbol on its reel.</summary>
public sealed class SlotPiece : Behaviour
{
    public Image spriteRenderer = null!;
    /// <summary>How far it moves on the board for each unit of height.</summary>
    public float unit = 40;
    SlotMachineController _slotMachineController = null!;
    int _row;
    float _topHeight = 2, _bottomHeight = -2;

    public int Id { get; private set; }
    public float Height { get; private set; }

    public void Init(SlotMachineController slotMachineController, int row, float topHeight, float bottomHeight, int id)
    {
        _slotMachineController = slotMachineController;
        _row = row;
        _topHeight = topHeight;
        _bottomHeight = bottomHeight;
        Id = id;
    }

    /// <summary>Its image is as large as every other, whatever the picture's size.</summary>
    public void SetSprite(Picture? sprite)
    {
        if (sprite is null) Log.Warn("Sprite 為空，無法調整大小！");
        spriteRenderer.picture = sprite;
    }

    public void SetSlotHeight(float height)
    {
        Height = height;
        UpdateHeight();
    }

    public void UpdateHeight()
        => rect.anchoredPosition = new(0, Math.Clamp(Height, _bottomHeight, _slotMachineController.maxSlotHeight) * unit);

    public void MoveDown(float distance)
    {
        SetSlotHeight(Height - distance);
        if (Height > _bottomHeight) return;
        _slotMachineController.ReportSlotPieceReachedBottom(_row, Id);
        Height = _topHeight + _bottomHeight;                // shown there from the next frame on
    }

    public void Flash()
    {
        StopRoutines();
        StartRoutine(Blink());
    }

    IEnumerator Blink()
    {
        for (var i = 0; i < 6; i++)
        {
            spriteRenderer.color = i % 2 == 0 ? new(255, 0, 0) : SKColors.White;
            yield return Wait.Seconds(0.1f);
        }
    }
}
