using System.Numerics;
using Engine;

namespace MainUI;

/// <summary>
/// Moves the board below its view. The place that it is scrolled to lies in the middle, so that every place can come there;
/// only the size of the board ends it.
/// </summary>
public sealed class BoardScroll : Behaviour, IDraggable
{
    public UI_Board board = null!;

    Vector2 _size = new(PanelUISettings.DEFAULT_BOARD_WIDTH, PanelUISettings.DEFAULT_BOARD_HEIGHT), _at, _last;

    public Vector2 size { get => _size; set { _size = value; at = _at; } }
    public Vector2 at
    {
        get => _at;
        set
        {
            _at = Vector2.Clamp(value, Vector2.Zero, _size);
            var corner = this.Size() / 2 - _at;
            board.m_board_size.PutAt(corner);
            board.m_board_size.rect.sizeDelta = _size;
            board.m_group_line.PutAt(corner);
            board.m_group_state.PutAt(corner);
        }
    }
    /// <summary>How far it is moved, from 0 to 1.</summary>
    public Vector2 part { get => _at / _size; set => at = value * _size; }

    public void OnBeginDrag(Pointer pointer) => _last = this.Local(pointer.position);

    public void OnDrag(Pointer pointer)
    {
        var now = this.Local(pointer.position);
        at += _last - now;
        _last = now;
    }
}
