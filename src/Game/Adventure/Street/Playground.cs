/*
 * Runs a bonus zone's playground from start to end. sSetupAdventureHerePlayground makes the one
 * cAdventureHerePlayground component and starts loading its elements, and the other code here
 * reads and changes that shared component. Points come in through Pay, which leaves a signal
 * entity behind; sCheckPlaygroundComplete picks it up on its next run, compares the score with the
 * target and otherwise lets the clock run. A win or a timeout goes on to the final box if there is
 * one, or straight to the finish screen. sClearAdventureHerePlayground takes the scene objects and
 * the component away.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A game in the street: so many idea points are wanted, and there may be a time for it.</summary>
public sealed class cAdventureHerePlayground : ECS_SingleComponent<cAdventureHerePlayground>
{
    public PlaygroundData.ObjectiveType playgroundObjectiveType;
    /// <summary>
    /// completed is set at the moment of the win and stops the clock and the check. ended shuts
    /// Pay: a timeout sets it at once, a win with a final box sets it when the box has had its
    /// show.
    /// </summary>
    public bool displayWithImage, timeCountPause, completed, ended;
    public string displayImageAddress = "", displayObjective = "";
    /// <summary>
    /// possibleGetPoint is what the loaded elements can still give. It grows as each one arrives
    /// and shrinks as points are paid or lost.
    /// </summary>
    public int currentIdeaPoint, targetIdeaPoint, possibleGetPoint;
    /// <summary>
    /// Seconds left, counted down in place. A value of zero or less from the start means there is
    /// no time limit.
    /// </summary>
    public float targetTime;
    public SceneObject entertainmentGroup = null!;

    /// <summary>Bursts points out of something that stays where it is, if the playground still runs.</summary>
    public static bool Pay(Vector3 place, int points)
    {
        // False tells the caller that nothing burst and nothing was counted.
        if (!HasInstance || Instance.ended) return false;
        IdeaPoint.BurstPoint(place, points);
        TakeFromPossible(points);
        Gain(points);
        return true;
    }

    /// <summary>So many points can no longer be had.</summary>
    public static void TakeFromPossible(int points)
    {
        // Held at zero: with 5 still to be had, taking away 8 leaves 0.
        if (HasInstance) Instance.possibleGetPoint = Math.Max(0, Instance.possibleGetPoint - points);
        ShowScore();
    }

    /// <summary>The next tick looks whether it was enough.</summary>
    public static void Gain(int points)
    {
        // Needs a living playground, which Pay has looked for before it calls this.
        Instance.currentIdeaPoint += points;
        // The score is not judged here. The signal waits for sCheckPlaygroundComplete, so several
        // gains before its next run are settled by one check.
        Pool.AddEntity("Get Idea Point signal").AddComponent<flagCheckPlaygroundComplete>();
        ShowScore();
    }

    /// <summary>Shows on top of the street how the points stand.</summary>
    public static void ShowScore() => BattleUI.Here?.ahObjectiveGroup.UpdateScore();
}

/// <summary>Points have come: is it enough?</summary>
public sealed class flagCheckPlaygroundComplete : ECS_Signal;

public sealed class sSetupAdventureHerePlayground : ECS_Systems
{
    public override void Excute()
    {
        // Without a bonus zone, or with a playground name that has no data, no component is made,
        // and the other systems here then find nothing to do.
        if (MainSceneCore.hereData is not { IsBonus: true } zone || DataCollection.GetPlayground(zone.playgroundName)?.data is not { } data)
            return;
        var own = Pool.AddEntity("Adventure Here Data").AddComponent<cAdventureHerePlayground>();
        own.currentIdeaPoint = 0;
        own.targetIdeaPoint = data.targetPoint;
        // Starts at zero because the loads below add to it one after another as they complete.
        own.possibleGetPoint = 0;
        own.targetTime = data.timeLimit;
        own.playgroundObjectiveType = data.objectiveType;
        own.displayObjective = data.objectiveDisplayName.GetValue() ?? "";
        own.displayWithImage = data.displayWithImage;
        own.displayImageAddress = data.displayImageAddress ?? "";
        own.completed = own.ended = own.timeCountPause = false;
        IdeaPoint.Init();
        AdventureHereFinalBoxController.Here?.Setup(own.targetIdeaPoint);
        // One parent for all the elements, so that clearing the playground takes a single Destroy.
        own.entertainmentGroup = new SceneObject("Entertainment Group");
        // This list is static and outlives a playground, so it is emptied before the new elements
        // are placed.
        EntertainmentElement.currentSceneElements.Clear();
        foreach (var record in data.entertainmentElements) Place(own, record, zone.zonePosition);
    }

    static void Place(cAdventureHerePlayground own, mEntertainmentElement record, Vector3 place)
    {
        // The holder stands at the zone's position before the load is done, so the element appears
        // in the right place whenever it arrives.
        var holder = new SceneObject("Entertainment", own.entertainmentGroup) { position = place };
        var load = Scenes.Instantiate(record.entertainmentElementName ?? "", holder);
        load.Completed += _ =>
        {
            // A load that failed, or a scene without an EntertainmentElement, adds nothing to the
            // possible points.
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
        // Signals are thrown away here too, or those left over would pile up while nobody judges
        // them.
        if (own.ended || cPlayer.HasInstance && cPlayer.Instance.isDown)        // the screen of the fallen is there already
        {
            Pool.ReleaseAllEntityWithComponent<flagCheckPlaygroundComplete>();
            return;
        }
        // Has to be read before the release at the end, which removes the signals.
        var hasNew = Pool.GetAccessComponentList<flagCheckPlaygroundComplete>().Count > 0;
        if (!own.completed)
        {
            // The win is tested before the clock. With a target of 100, a gain from 95 to 100 wins
            // in the same tick in which the time would have run out.
            if (hasNew && own.currentIdeaPoint >= own.targetIdeaPoint) Win(own);        // also in the last second
            else if (own.targetTime > 0 && !own.timeCountPause) Count(own);
        }
        Pool.ReleaseAllEntityWithComponent<flagCheckPlaygroundComplete>();
    }

    static void Win(cAdventureHerePlayground own)
    {
        // Set first, so that later points can't win a second time and the clock stands still while
        // the box opens.
        own.completed = true;
        PlayerActionRecord.ReportCompletePlayground();
        OverPlay.Close();
        DrawOutTheRemainEntertainment();
        if (AdventureHereFinalBoxController.HasInstance) AdventureHereFinalBoxController.Instance.CallBoxOpen();
        else GameFinishedUI.Instance.Show(true);
    }

    static void Count(cAdventureHerePlayground own)
    {
        own.targetTime -= GameDefine.logicTime;
        // Whole seconds, rounded down and not below zero: 3.9 shows 3, 0.4 shows 0, and so does
        // -0.02.
        BattleUI.Instance.UpdateTimer((int)MathF.Floor(MathF.Max(0, own.targetTime)));
        if (own.targetTime > 0) return;
        OverPlay.Close();
        DrawOutTheRemainEntertainment();
        // From here Pay refuses, and the check system returns early on each later run.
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
        // The group goes first, since it is reached through the component that the next line gives
        // back.
        cAdventureHerePlayground.Instance.entertainmentGroup.Destroy();
        Pool.ReleaseEntity(cAdventureHerePlayground.Instance.Entity);
    }
}
