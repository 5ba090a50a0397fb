namespace Streetlore;

/// <summary>Tells how the story of a stage ends: after the last thing that the player does there, before the results.</summary>
public sealed class StageEnding : ShortFilm
{
    /// <summary>For those who look at the picture first and read without hurry. Whoever is quicker taps.</summary>
    const float SecondsAgain = 3, MostSeconds = 10, SecondsToArrive = 2.5f, SecondsPerLetter = 0.06f, SecondsPerCharacter = 0.2f;
    const string Told = "told", Wave = "Trigger", Talk = "talk", Ends = "StoryEnds";

    static StageEnding? _teller;

    /// <summary>The eye, and the places of those who say good-bye. They stay until the results cover them.</summary>
    public SceneObject farewell = null!, speaker = null!;
    /// <summary>Where those stand whom the line is about.</summary>
    public List<SceneObject> friends = [];

    mStageStory _story = null!;
    cPropPart _part = null!;

    public static bool isTelling => _teller.IsAlive() && _teller.isPlaying;

    public override void Setup(cPropPart partComponent) => (_part, _story, _teller) = (partComponent, mStageStory.Of(partComponent), this);
    public override void OnUpdate(float deltaTime) { }

    /// <summary>Before the report: the stage remembers that it has been told.</summary>
    public static void Tell() { if (_teller.IsAlive() && _teller.isOn) _teller.Begin(); }

    void Begin()
    {
        if (_story.lines.Find(line => line.status == _part.CurrentPartStatus.key) is not { } line) return;
        ClearTheStage();
        BroadCastMessageReactor.TryReact(Ends);             // at once: nobody passes words on any more
        farewell.SetActive(true);
        Invite(line.model, speaker, Talk);
        foreach (var (friend, place) in line.friends.Zip(friends)) Invite(friend, place, Wave);
        FilmUI.Instance?.Tell(line, Stop);
        var wasTold = PlayerStageRecord.GetCachedBBoolean(Told);
        PlayerStageRecord.CacheSaveBoolean(Told, true);
        Play(wasTold ? SecondsAgain : SecondsFor(line.text.GetValue() ?? ""));
    }

    /// <summary>What one has played with would only stand before those who tell.</summary>
    void ClearTheStage()
    {
        var creatures = Pool.GetAccessComponentList<cMonster>().Select(monster => monster.unit.root);
        var things = Pool.GetAccessComponentList<cProp>().Where(thing => thing != _part.Prop).Select(thing => thing.root);
        foreach (var thing in creatures.Concat(things).ToList()) if (thing.IsAlive()) thing.SetActive(false);
    }

    static float SecondsFor(string words)
    {
        var one = LocalizationService.lang == LocalizationService.LanguageType.zh ? SecondsPerCharacter : SecondsPerLetter;
        return MathF.Min(SecondsToArrive + words.Length * one, MostSeconds);
    }

    static void Invite(string? model, SceneObject place, string greeting)
    {
        if (model.IsEmpty()) return;
        Scenes.Instantiate(model, place).Completed += load => load.made?.FirstWithin<Animator>()?.SetTrigger(greeting);
    }
}
