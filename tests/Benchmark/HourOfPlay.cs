namespace Streetlore.Benchmark;

/// <summary>An hour of play in a hurry: in every round the same walk, adventures, places and pages.</summary>
static class HourOfPlay
{
    /// <summary>Gives the megabytes on the map after each round.</summary>
    public static IEnumerable<double> Play(MapView game, int rounds)
    {
        for (var round = 0; round < rounds; round++)
        {
            game.Walk(600);
            foreach (var stage in (string[])["lantern_alley", "gone_fishing", "night_market", "neighbours_games"])
            {
                game.ToAdventure(stage);
                game.Play();
                game.ToMap();
                game.Calm();
            }
            foreach (var scene in (string[])["BoxHomeScene", "InHomeScene", SceneController.Home, "MapScene"]) game.Go(scene);
            foreach (var (_, open) in Evening.Pages) game.Glance(open);
            game.Settle(11);                                // what pages have freed goes back every ten seconds
            yield return MapView.Megabytes();
        }
    }
}
