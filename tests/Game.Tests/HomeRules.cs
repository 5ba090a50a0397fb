/*
 * Checks furniture placement on a room's grid of heights, the turning of pieces, and the limits on
 * walls, camera pitch and tool buttons. The placement test walks one room through a fixed
 * sequence, so its later checks depend on what SetSpace put in or took out before. CheckHomeSpace
 * answers whether a piece fits, and PlaceHomeSpace gives the position it would get.
 */
namespace Streetlore.Tests;

/// <summary>What may stand where in a room.</summary>
public class HomeRules
{
    static BoxHomeSetupManager Room(int size = 10)
    {
        var room = new BoxHomeSetupManager { MAX_X_SPACE = size, MAX_Z_SPACE = size, MAX_H_SPACE = 6, UNIT = 0.5f };
        room.ResetUseSpace();
        return room;
    }

    /// <summary>
    /// Rows run along X and the numbers in a row along Z; a number is the height that cell fills,
    /// so [2, 2], [2, 2] covers two by two cells, two high.
    /// </summary>
    static List<List<int>> Piece(params int[][] rows) => [.. rows.Select(row => row.ToList())];

    [Test]
    public void PiecesStandOnTheFloorOrWhollyOnOthers()
    {
        var room = Room();
        List<List<int>> table = Piece([2, 2], [2, 2]), lamp = Piece([1]), capped = Piece([-1]), arch = Piece([0, 1]), hook = Piece([1, 0]);
        room.SetSpace(table, 0, 0, true);
        Assert.Multiple(() =>
        {
            Assert.That(room.CheckHomeSpace(1, 1, lamp), "a lamp fits onto a table");
            Assert.That(room.PlaceHomeSpace(lamp, 1, 1).Y, Is.EqualTo(1f));
            // At 1, 1 it would cover one table cell of height 2 and three floor cells of height 0.
            Assert.That(room.CheckHomeSpace(1, 1, table), Is.False, "a table does not fit half onto another");
            Assert.That(room.CheckHomeSpace(0, 1, arch), Is.False, "what it fills stands lower than its first cell");
            Assert.That(room.CheckHomeSpace(0, 1, hook), "its free cell may hang over the floor");
            // 2 for the table and 5 on top make 7, above the limit of 6.
            Assert.That(room.CheckHomeSpace(0, 0, Piece([5])), Is.False, "the ceiling is in the way");
            // -1.4 is held at 0, and 8.6 at 10 - 3 = 7 cells, which is 3.5 at 0.5 a cell.
            Assert.That(room.PlaceHomeSpace(Piece([1, 1, 1], [1, 1, 1]), -1.4f, 8.6f), Is.EqualTo(new System.Numerics.Vector3(0, 0, 3.5f)),
                "what is pushed over the edge stays at it");
        });
        // SetSpace takes lengths where the checks take cells: 2 / 0.5 is cell 4.
        room.SetSpace(capped, 2, 2, true);
        Assert.That((room.homeSpace[4][4], room.CheckHomeSpace(4, 4, lamp)), Is.EqualTo((-1, false)), "nothing stands on what is capped");
        room.SetSpace(capped, 2, 2, false);
        room.SetSpace(table, 0, 0, false);
        Assert.That(room.homeSpace.SelectMany(row => row), Is.All.Zero, "everything taken away leaves an empty floor");
    }

    [Test]
    public void FourTurnsLeadBack()
    {
        var piece = Piece([1, 2, 3], [4, 5, 6]);
        var turned = BoxHomeFurnitureRota.RotateMatrix(piece);
        Assert.That(turned, Is.EqualTo(Piece([4, 1], [5, 2], [6, 3])));
        for (var i = 0; i < 3; i++) turned = BoxHomeFurnitureRota.RotateMatrix(turned);
        Assert.That(turned, Is.EqualTo(piece));
    }

    /// <summary>The wall that one looks out of is not there.</summary>
    [TestCase(90, 0, 2, 1, 1)]
    [TestCase(0, 1, 3, 2, 0)]
    [TestCase(315, 2.5f, 0.5f, 1.5f, 0.5f)]
    public void WallsInTheWayFade(float yaw, float left, float right, float front, float back)
        => Assert.That(BoxHomeSpaceShipWall.Opacities(yaw, 0), Is.EqualTo(new[] { left, right, front, 0, back }).Within(0.001f));

    /// <summary>
    /// 350 stands for ten degrees below zero, so 300 goes up to 350 and not down to 60.
    /// </summary>
    [TestCase(100, 60)]
    [TestCase(300, 350)]
    [TestCase(20, 20)]
    public void TheEyeStaysAboveTheFloor(float pitch, float allowed)
        => Assert.That(BoxHomeControl.LimitPitch(pitch, 350, 60), Is.EqualTo(allowed));

    sealed class WideDevice(float width) : Device { public override System.Numerics.Vector2 window => new(width, size.Y); }

    [TestCase(375, 78, Description = "they do not leave it")]
    [TestCase(1200, -100)]
    public void ButtonsGoWithTheirPieceAsFarAsTheWindowReaches(float window, float expected)
    {
        using var game = new Headless(device: new WideDevice(window));
        var buttons = new SceneObject("buttons", game.canvas.owner).rect!;
        BoxHomeTools.PutOver(buttons, new(-100, 300, 5), 78);
        Assert.That(buttons.screenPosition.X, Is.EqualTo(expected).Within(0.01f));
    }
}
