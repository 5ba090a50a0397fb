using System.Text.Json.Nodes;

namespace Streetlore.Benchmark;

sealed partial class MapView
{
    /// <summary>Of a frame: the work of the main thread and of all together, and the most that any drew.</summary>
    public readonly record struct Effort(double Main, double All, int Calls, int Triangles)
    {
        public override string ToString()
            => FormattableString.Invariant($"{Main * 1000,5:0.0} /{All * 1000,5:0.0} ms {Calls,4} calls {Triangles,7} triangles");
    }

    public static List<string> Stages()
        => [.. JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "world", "stages.json")))!["stages"]!.AsArray()
            .Where(stage => stage!["standsAlone"] is null).Select(stage => (string)stage!["name"]!)];

    /// <summary>Gives the player what it takes to get into them: before the first, for a visit is not yet a win.</summary>
    public void Equip(List<string> stages)
    {
        foreach (var stage in stages)
        {
            var ready = _server.Equip(ViewModel.Instance.player!.playerID!, stage);
            Until(() => ready.IsCompleted);
        }
    }

    /// <summary>A whole visit, with all friends who may have stayed there.</summary>
    /// <param name="folder">Takes pictures of it, or none.</param>
    public (Effort Looking, Effort Turning, Effort Playing, Effort Ending) Play(string stage, string? folder)
    {
        const int Frames = 240, Directions = 6, Throw = 24, Charge = 12;
        void Picture(string what) { if (folder is { Length: > 0 }) Save(_window.Shown(), Path.Combine(folder, $"{stage} {what}.png")); }

        ToAdventure(stage);
        Play();
        foreach (var friend in TurnOnDeco.turnOnDecoList) friend.owner.SetActive(true);
        Settle(1);
        var looking = Watch(Frames / 4);
        var look = AdventurePlayerCameraController.Instance;
        var turning = Watch(Frames, frame =>
        {
            if (frame % (Frames / Directions) == 1) Picture($"{frame * Directions / Frames}");
            look.SetLockingDirection(new(0, frame * 360f / Frames, 0));
            look.eye.angles = look.targetRotation;
        });
        var playing = Watch(Frames, frame =>
        {
            if (frame % Throw == 0) Aim();
            if (frame % Throw == 1) Hold();
            if (frame % Throw == Charge) LetGo();
            if (frame == Frames / 2) Picture("played");
        });
        cAdventureObjective.Instance.objectiveCompleted = true;
        Hud.Root!.EndGame();
        Settle(2.6f);
        Picture("end");
        var ending = Watch(Frames / 6);
        Until(() => NewBattleResultUI.HasInstance);
        Settle(2);
        Way(NewBattleResultUI.Instance.OnPressNext, IsOnMap);
        for (var i = 0; i < 4; i++) SettleTips();
        return (looking, turning, playing, ending);
    }

    /// <param name="play">What the player does in each frame.</param>
    Effort Watch(int frames, Action<int>? play = null)
    {
        Raylib_cs.Raylib.SetTargetFPS(0);
        var (all, main, calls, triangles) = (AllSeconds(), ThreadSeconds(), 0, 0);
        for (var frame = 0; frame < frames; frame++)
        {
            play?.Invoke(frame);
            (WorldShader.calls, WorldShader.triangles) = (0, 0);
            _host.Step(1 / 30f);
            (calls, triangles) = (Math.Max(calls, WorldShader.calls), Math.Max(triangles, WorldShader.triangles));
        }
        return new((ThreadSeconds() - main) / frames, (AllSeconds() - all) / frames, calls, triangles);
    }
}
