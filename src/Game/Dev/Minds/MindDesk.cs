using System.Numerics;
using Engine;
using MainUI;
using Streetlore;

namespace VisualState;

/// <summary>The place where monsters get their minds: lets one choose a monster, and gives the editor the room of a desktop.</summary>
public sealed class MindDesk : Behaviour
{
    const int Width = 1920, Height = 1080;
    static readonly Vector2 Room = new(1280, 720);

    public ComboBox monsters = null!;
    public Text message = null!;

    static string _monster = "";
    static (float Units, Vector2 Size) _phone;

    static Device Phone => Device.Current;

    protected override void Created()
    {
        if (Canvas.Main!.units < Width) TakeRoom(Canvas.Main);
        monsters.items = [.. DataCollection.MonsterNames.Order()];
        monsters.value = _monster;
        monsters.onChanged = () => Open(monsters.value);
        _monster = monsters.value;
        if (_monster == "") return;
        var asset = owner.GetOrAdd<Main>().LoadInData = MindShelf.Open(_monster);
        var keep = asset.Saved;
        asset.Saved = () =>
        {
            keep?.Invoke();
            message.text = "MindDesk__saved".Tr();
        };
        message.text = MindShelf.IsChanged(_monster) ? "MindDesk__changed".Tr() : "";
    }

    static void TakeRoom(Canvas canvas)
    {
        _phone = (canvas.units, Phone.size);
        canvas.units = Width;
        if (_phone.Size.X < _phone.Size.Y) Phone.Reshape(Room * Phone.pixelScale);
    }

    /// <summary>A window that is lower than the desk would hide what lies at its lower edge.</summary>
    protected override void Frame()
    {
        var canvas = Canvas.Main!;
        var units = MathF.Max(Width, Height * canvas.pixels.X / canvas.pixels.Y);
        if (canvas.units != units) canvas.units = units;
    }

    /// <summary>Another monster opens the same scene again.</summary>
    protected override void Destroyed() => Host.Current.Post(() =>
    {
        if (Scenes.active == nameof(MindDesk)) return;
        Canvas.Main!.units = _phone.Units;
        Phone.Reshape(_phone.Size);
    });

    static void Open(string monster)
    {
        _monster = monster;
        Scenes.Load(Scenes.active);
    }

    /// <summary>Forgets what has been saved here.</summary>
    public void Restore()
    {
        MindShelf.Forget(_monster);
        Open(_monster);
    }
}
