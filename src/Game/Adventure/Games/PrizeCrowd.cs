using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A crowd in which everybody carries a present. Who is tapped lets go of it.</summary>
public sealed class Prop_Varlocast_SpawnController : PropPartMonoComponent
{
    const float ExplosionSeconds = 2;

    public Template explosion = null!;
    public SceneObject emeny = null!, emenyContent = null!;
    public bool isWin;
    /// <summary>How many keys with presents there can be, and how many people come.</summary>
    public int MAX_SONG_NUMBER = 10, MAX_PEOPLE_NUMBER = 5;
    cPropPart myPart = null!;

    cProp myProp => myPart.Prop;

    public override void Setup(cPropPart partComponent)
    {
        myPart = partComponent;
        StartRoutine(Spawn());
    }

    public override void OnUpdate(float deltaTime) { }

    public void Send(string text) => myPart.monoMessageToPart = text;

    /// <summary>Whoever has nothing to give makes room for another, as long as there are keys.</summary>
    IEnumerator Spawn()
    {
        var order = RandomArray(MAX_SONG_NUMBER);
        var limit = MAX_PEOPLE_NUMBER;
        for (var index = 0; index < Math.Min(limit, order.Count); index++) if (!SpownEmeny(order[index])) limit++;
        yield return Wait.PhysicsStep;
    }

    public static List<int> RandomArray(int max)
    {
        var numbers = Enumerable.Range(0, max).ToList();
        numbers.Shuffle();
        return numbers;
    }

    /// <summary>Whether there was a present for that key: nobody comes with empty hands.</summary>
    public bool SpownEmeny(int number)
    {
        var key = $"DropItem_{number}";
        var person = emeny.Clone(emenyContent).Get<Prop_Varlocast_People>()!;
        if (!SetPropReactionDropPoint(person, key))
        {
            person.owner.Destroy();
            return false;
        }
        person.owner.SetActive(true);
        foreach (var touched in new[] { person.owner, person.canvas })          // the sign, too: it is what one sees first
            if (touched is not null) touched.GetOrAdd<TapReactor>().React += _ => Pop(person, key);
        return true;
    }

    /// <summary>Gives them a present to carry, if there is one left, and its name to show.</summary>
    bool SetPropReactionDropPoint(Prop_Varlocast_People person, string key)
    {
        person.propReactionDropPoint.Key = key;
        if (person.propReactionDropPoint.Fill(myProp) is not { } present) return false;
        var name = DataCollection.GetItemBlueprint(present.itemName)?.displayName?.GetValue() ?? "";
        foreach (var label in new[] { person.text1P, person.text, person.text2 }) if (label is not null) label.text = name;
        return true;
    }

    void Pop(Prop_Varlocast_People person, string key)
    {
        myProp.triggerKey.Add(new(key, PropResult.TriggerInfo.TriggerReason.SimpleClick, 0, "", false));
        explosion.ShowAt(person.owner.worldPosition, ExplosionSeconds, person.owner.worldRotation);
        if (!isWin) Send("TriggerWin");
        person.owner.SetActive(false);
    }
}

/// <summary>Strolls about, stands for a while, and strolls on.</summary>
public sealed class Prop_Varlocast_People : Behaviour
{
    const float Far = 10, Look = 0.5f, Patience = 5;
    /// <summary>The label of somebody close by would hide the others: from here on it looks no larger.</summary>
    const float LabelFrom = 5.5f;

    /// <summary>Around which everybody strolls, and to which the labels turn.</summary>
    public SceneObject main = null!;
    public SceneObject? canvas;
    public Text? text1P, text, text2;
    public PropReactionDropPoint propReactionDropPoint = null!;
    public PathFollower navMeshAgent = null!;
    public Animator ani = null!;

    protected override void Created()
    {
        owner.worldPosition = Ground(RandomPosition()) ?? owner.worldPosition;
        owner.angles = new(0, Chance.Next(360), 0);
    }

    protected override void FirstFrame()
    {
        // whoever it is today walks on their own legs
        navMeshAgent.animator ??= ani.owner.children.Find(look => look.active)?.Get<Animator>();
        StartRoutine(Walk());
    }

    protected override void Frame()
    {
        if (canvas is null) return;
        var way = (main.worldPosition - canvas.worldPosition) with { Y = 0 };
        canvas.LookAlong(way);
        canvas.scale = new(MathF.Min(1, way.Length() / LabelFrom));
    }

    public Vector3 RandomPosition() => main.worldPosition + new Vector3(Chance.Range(-Far, Far), 0, Chance.Range(-Far, Far));

    static Vector3? Ground(Vector3 near) => PathGrid.Current is not { } grid ? near : grid.Nearest(near, out var place) ? place : null;

    public void GoToWalk()
    {
        var next = RandomPosition();
        if (Ground(owner.worldPosition) is not null) navMeshAgent.destination = next;
        ani.SetTrigger("walk");
    }

    IEnumerator Walk()
    {
        while (true)
        {
            for (var waited = 0f; navMeshAgent.isOnTheWay && waited <= Patience; waited += Look) yield return Wait.Seconds(Look);
            if (!navMeshAgent.isOnTheWay)
            {
                ani.SetTrigger("idle");
                yield return Wait.Seconds(Chance.Range(2, 10));
            }
            GoToWalk();
            yield return Wait.Seconds(Look);
        }
    }
}

/// <summary>Tells how the vote went, once it is over.</summary>
public sealed class Prop_Varlocast_GoToVoteController : PropMessageReactor
{
    public bool isWin;

    public override void OnReaction() { if (ViewModel.IsVarloExpired()) Common.ShowVarloEnd(); }
    public void Send(string text) => TellPart(text);
}

/// <summary>A ticket of the vote: a song, and who sings it.</summary>
[Record]
public sealed class Gen_Varloadio_Ticket_Data
{
    public int id;
    public string song = "", singer = "";
}

public sealed class Gen_Varloadio_Ticket : Behaviour;
