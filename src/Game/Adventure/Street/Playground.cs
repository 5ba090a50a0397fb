using System.Numerics;

namespace Streetlore;

/// <summary>A game in the street: so many idea points are wanted, and there may be a time for it.</summary>
public sealed class cAdventureHerePlayground : ECS_SingleComponent<cAdventureHerePlayground>
{
    public PlaygroundData.ObjectiveType playgroundObjectiveType;
    public bool displayWithImage, timeCountPause, completed, ended;
    public string displayImageAddress = "", displayObjective = "";
    public int currentIdeaPoint, targetIdeaPoint, possibleGetPoint;
    public float targetTime;
    public SceneObject entertainmentGroup = null!;

    /// <summary>The next tick looks whether it was enough.</summary>
    public static void Gain(int points)
    {
        Instance.currentIdeaPoint += points;
        Pool.AddEntity("Get Idea Point signal").AddComponent<flagCheckPlaygroundComplete>();
        ShowScore();
    }

    /// <summary>Shows on top of the street how the points stand.</summary>
    public static void ShowScore() { if (BattleUI.HasInstance) BattleUI.Instance.ahObjectiveGroup.UpdateScore(); }
}

/// <summary>Points have come: is it enough?</summary>
public sealed class flagCheckPlaygroundComplete : ECS_Component;

public sealed class sSetupAdventureHerePlayground : ECS_Systems
{
    public override void Excute()
    {
        if (MainSceneCore.hereData is not { IsBonus: true } zone || DataCollection.GetPlayground(zone.playgroundName)?.data is not { } data) return;
        var own = Pool.AddEntity("Adventure Here Data").AddComponent<cAdventureHerePlayground>();
        (own.currentIdeaPoint, own.targetIdeaPoint, own.possibleGetPoint, own.targetTime) = (0, data.targetPoint, 0, data.timeLimit);
        (own.playgroundObjectiveType, own.displayObjective, own.displayWithImage, own.displayImageAddress) = (data.objectiveType, data.objectiveDisplayName.GetValue() ?? "", data.displayWithImage, data.displayImageAddress ?? "");
        (own.completed, own.ended, own.timeCountPause) = (false, false, false);
        IdeaPoint.Init();
        if (AdventureHereFinalBoxController.HasInstance) AdventureHereFinalBoxController.Instance.Setup(own.targetIdeaPoint);
        own.entertainmentGroup = new SceneObject("Entertainment Group");
        EntertainmentElement.currentSceneElements.Clear();
        foreach (var record in data.entertainmentElements) Place(own, record, zone.zonePosition);
    }

    static void Place(cAdventureHerePlayground own, mEntertainmentElement record, Vector3 place)
    {
        var holder = new SceneObject("Entertainment", own.entertainmentGroup) { position = place };
        var load = Scenes.Instantiate(record.entertainmentElementName ?? "", holder);
        load.Completed += _ =>
        {
            if (load.made?.Get<EntertainmentElement>() is not { } element) return;
            element.Setup(record.ideaPoint, record.angle);
            own.possibleGetPoint += element.GetPossibleMaxPoint();
        };
        VogECS_Core.Instance.WaitFor(load);
    }
}

public sealed class sCheckPlaygroundComplete : ECS_Systems
{
    public override void Excute()
    {
        if (MainSceneCore.hereData?.IsBonus != true || !cAdventureHerePlayground.HasInstance) return;
        var own = cAdventureHerePlayground.Instance;
        if (own.ended)
        {
            Pool.ReleaseAllEntityWithComponent<flagCheckPlaygroundComplete>();
            return;
        }
        // what came in before the last second still counts
        if (!own.completed && own.currentIdeaPoint >= own.targetIdeaPoint && Pool.GetAccessComponentList<flagCheckPlaygroundComplete>().Count > 0) Win(own);
        else if (!own.completed && own.targetTime > 0 && !own.timeCountPause) Count(own);
        Pool.ReleaseAllEntityWithComponent<flagCheckPlaygroundComplete>();
    }

    static void Win(cAdventureHerePlayground own)
    {
        own.completed = true;
        PlayerActionRecord.ReportCompletePlayground();
        BattleUI.Instance.CheckAndCloseEndGameConfirmPopup();
        DrawOutTheRemainEntertainment();
        if (AdventureHereFinalBoxController.HasInstance) AdventureHereFinalBoxController.Instance.CallBoxOpen();
        else GameFinishedUI.Instance.Show(true);
    }

    static void Count(cAdventureHerePlayground own)
    {
        own.targetTime -= GameDefine.logicTime;
        BattleUI.Instance.UpdateTimer((int)MathF.Floor(MathF.Max(0, own.targetTime)));
        if (own.targetTime > 0) return;
        BattleUI.Instance.CheckAndCloseEndGameConfirmPopup();
        DrawOutTheRemainEntertainment();
        own.ended = true;
        if (AdventureHereFinalBoxController.HasInstance) AdventureHereFinalBoxController.Instance.CallBoxDisappear();
        else GameFinishedUI.Instance.Show(false);
    }

    public static void DrawOutTheRemainEntertainment()
    {
        EntertainmentElement.TakeOutAllRemainPlaygroundElement();
        cAdventureHerePlayground.ShowScore();
    }
}

public sealed class sClearAdventureHerePlayground : ECS_Systems
{
    public override void Excute()
    {
        if (!cAdventureHerePlayground.HasInstance) return;
        cAdventureHerePlayground.Instance.entertainmentGroup.Destroy();
        Pool.ReleaseEntity(cAdventureHerePlayground.Instance.Entity);
    }
}

/// <summary>A thing of a playground that pays idea points: by its base value, or more for a good and a perfect hit.</summary>
public class EntertainmentElement : Behaviour
{
    public enum Type { normal, excellent, perfect }

    public static readonly List<EntertainmentElement> currentSceneElements = [];

    public int _ideaPoint = 1, excellentMultiply = 1, perfectMultiply = 1;
    public SceneObject? view;
    public Type myGetPointType { get; protected set; }

    protected static cAdventureHerePlayground? Playground => cAdventureHerePlayground.HasInstance ? cAdventureHerePlayground.Instance : null;

    public virtual void RegisterElement() => currentSceneElements.Add(this);

    public virtual void Setup(int ideaPoint, int angle)
    {
        _ideaPoint = ideaPoint;
        owner.angles = new(0, angle, 0);
        RegisterElement();
    }

    public virtual int GetPossibleMaxPoint() => _ideaPoint * perfectMultiply;

    public void PlaygroundGetPoint(int getPoint) { if (Playground is not null) cAdventureHerePlayground.Gain(getPoint); }

    public virtual void GetNormalPointAndEnd(Vector3 burstPos) => Pay(Type.normal, _ideaPoint, "GoodFX", burstPos);
    public virtual void GetExcellentPointAndEnd(Vector3 burstPos) => Pay(Type.excellent, _ideaPoint * excellentMultiply, "ExcellentFX", burstPos);
    public virtual void GetPerfectPointAndEnd(Vector3 burstPos) => Pay(Type.perfect, _ideaPoint * perfectMultiply, "PerfectFX", burstPos);

    /// <summary>By the grade of the hit.</summary>
    protected void GetPointAndEnd(Type grade, Vector3 burstPos)
    {
        if (grade == Type.perfect) GetPerfectPointAndEnd(burstPos);
        else if (grade == Type.excellent) GetExcellentPointAndEnd(burstPos);
        else GetNormalPointAndEnd(burstPos);
    }

    void Pay(Type grade, int points, string effect, Vector3 place)
    {
        if (Playground is not { ended: false }) return;
        myGetPointType = grade;
        AddressAssetFactory.Order(effect, place);
        IdeaPoint.BurstPoint(place, points);
        PlaygroundGetPoint(points);
        SuccessEnd();
    }

    void Leave()
    {
        owner.SetActive(false);
        TakeFromPossible(GetPossibleMaxPoint());
    }

    protected static void TakeFromPossible(int points)
    {
        if (Playground is { } own) own.possibleGetPoint = Math.Max(0, own.possibleGetPoint - points);
        cAdventureHerePlayground.ShowScore();
    }

    public virtual void SuccessEnd()
    {
        Leave();
        currentSceneElements.Remove(this);
    }

    public virtual void Dead() => SuccessEnd();
    public virtual void OnPlaygroundFailed() => Leave();

    public static void TakeOutAllRemainPlaygroundElement()
    {
        foreach (var element in currentSceneElements.ToArray()) if (element.IsAlive()) element.OnPlaygroundFailed();
        currentSceneElements.Clear();
    }
}

/// <summary>A game that pays again and again, and stays until the playground ends.</summary>
public abstract class LastingElement : EntertainmentElement
{
    public override void SuccessEnd() => TakeFromPossible(myGetPointType switch
    {
        Type.perfect => _ideaPoint * perfectMultiply,
        Type.excellent => _ideaPoint * excellentMultiply,
        _ => _ideaPoint,
    });
}

/// <summary>Several things that belong together.</summary>
public sealed class PlaygroundGroup : EntertainmentElement
{
    public List<EntertainmentElement> elements = [];

    public override void Setup(int ideaPoint, int angle)
    {
        owner.angles = new(0, angle, 0);
        foreach (var element in elements) element.Setup(ideaPoint, 0);
    }

    public override int GetPossibleMaxPoint() => elements.Sum(element => element.GetPossibleMaxPoint());
}

/// <summary>How near the middle a hit was.</summary>
public sealed class HitDistanceCheck : Behaviour
{
    public float perfectDistance, excellentDistance;

    public int GetPerformance(Vector3 hitPos)
    {
        var distance = Vector3.Distance(owner.worldPosition, hitPos);
        return distance < perfectDistance ? 2 : distance < excellentDistance ? 1 : 0;
    }
}
