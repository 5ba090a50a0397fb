/*
 * Measures what the user interface costs in a headless game: the garbage of a still page, the rows
 * a long list keeps showing, a scrolled frame against an idle one, and objects made from a
 * template against objects made in code. Each measurement gets a game of its own from Start and
 * disposes it at the end. Garbage and scrolling are taken over Frame, a step of the host followed
 * by a drawing.
 */
namespace Streetlore.Benchmark;

static class Screens
{
    static Headless Start()
    {
        var game = new Headless();
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        return game;
    }

    static void Frame(Headless game)
    {
        game.host.Step();
        game.Draw();
    }

    public static double IdleGarbage()
    {
        using var game = Start();
        BattleUI.Instance.Show(0);
        game.Step(4);
        return Clock.Garbage(() => Frame(game));
    }

    static QimListView ShowList(Headless game)
    {
        // It stays inactive until the scroll view and the list have been given their content, so
        // neither becomes active without it.
        var place = new SceneObject("list", game.canvas.owner) { active = false };
        var content = new SceneObject("content", place);
        (content.rect!.anchorMin, content.rect.anchorMax) = (new(0, 1), new(1, 1));
        (content.rect.pivot, content.rect.fit) = (new(0.5f, 1), Fit.Height);
        content.Add<Column>();
        place.Add<ScrollView>().content = content;
        var list = place.Add<QimListView>();
        list.content = content;
        place.SetActive(true);
        list.Show(1000, "ShopDetailListItem", 166, 184, (i, card)
            => card.Get<ShopDetailListItem>()!.Show(new() { itemCount = i, reqItemCount = i, worldLimit = -1, personalLimit = -1 }));
        return list;
    }

    public static double RowsAlive()
    {
        using var game = Start();
        var list = ShowList(game);
        game.Step(0.5f);
        for (var i = 0; i < 5; i++) game.Drag(new(187, 100), new(187, 600));
        return list.listItemContainers.Count(place => place.IsShowing);
    }

    public static double Scrolling()
    {
        using var game = Start();
        ShowList(game);
        game.Step(1);
        for (var i = 0; i < 5; i++) game.Drag(new(187, 100), new(187, 600));        // into the middle of the list
        game.Step(4);
        var idle = Clock.Of(() => Frame(game), 500);
        game.Press(new(187, 500));
        var (y, way) = (500f, -8f);
        return Clock.Of(() =>
        {
            // The finger stays down and turns at both ends: from 500 it sinks by 8 a frame to 92,
            // which is below 100, so the next move takes it back up to 100.
            if (y is < 100 or > 600) way = -way;
            game.host.fingers.Move(0, new(187, y += way));
            Frame(game);
        }, 500) / idle;
    }

    /// <summary>From a template that has been read, and the same number of objects put together in code.</summary>
    public static (double Made, double Plain) Making()
    {
        using var game = Start();
        var template = Content.Current["Components"];
        var objects = Count(template.Make(game.canvas.owner));
        // Scaled to 60 objects, as many as the plain way makes with its top and 59 parts: a
        // template of 120 objects counts for half its time.
        var made = Clock.Of(() => template.Make(game.canvas.owner).DestroyNow()) * 60 / objects;
        var plain = Clock.Of(() =>
        {
            var top = new SceneObject("top", game.canvas.owner);
            for (var i = 1; i < 60; i++) new SceneObject("part", top).Add<Image>();
            top.DestroyNow();
        });
        return (made, plain);
    }

    static int Count(SceneObject thing) => 1 + thing.children.Sum(Count);
}
