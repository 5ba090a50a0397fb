namespace Streetlore;

/// <summary>What plays an adventure, in its order: a system sees what those before it have raised in the same tick.</summary>
public static class Adventure
{
    /// <summary>Only the map has a scene controller: who plays an adventure there plays in the street.</summary>
    public static bool isInStreet => SceneController.HasInstance;

    public static void SetSetupSystem(SystemsGroup group)
    {
        group.AddSystem<sSetupAssetSystem>();
        group.AddSystem<sSetupGestureTrace>();
        group.AddSystem<sSetupAdventureScene>();
        group.AddSystem<sSetupAdventureRecord>();
        group.AddSystem<sSetupAdventureObjective>();
        group.AddSystem<sSetupBattleWave>();                // before the monsters, who enter themselves into their wave
        group.AddSystem<sSetupPlayer>();                    // its entity also carries what the hand holds and collects
        group.AddSystem<sSetupInGameHotKeySlot>();
        group.AddSystem<sSetupItemInventory>();
        group.AddSystem<sSetupItemPicker>();
        group.AddSystem<sSetupPlayerCollect>();
        group.AddSystem<sRemovePropsPoint>();
        group.AddSystem<sSetupPropsPoint>();
        group.AddSystem<sSetupWayPoint>();
        group.AddSystem<sSetupObjectiveDisplay>();
        group.AddSystem<sSetupMonster>();
        group.AddSystem<sSetupLockOn>();
        group.AddSystem<sEnableAdventurePlayerComponentsFunction>();
        group.AddSystem<sTurnOnDeco>();
        group.AddSystem<sAddOnDeco>();
        group.AddSystem<sSetSceneSpecialSetting>();
    }

    public static void SetPostSetupSystem(SystemsGroup group)
    {
        group.AddSystem<sUpdateAStarPath>();                // only now does everything stand that one walks around
        group.AddSystem<sLinkUpTimeLineToSceneObject>();
        group.AddSystem<sPostSetupWayPoint>();
        group.AddSystem<sHandlePlayerStageStep>();
        group.AddSystem<sHandleSceneImagePath>();
    }

    public static void SetAdventureLogicSystem(SystemsGroup logicSystem)
    {
        logicSystem.AddSystem<sCoolDownItemUse>();
        logicSystem.AddSystem<sMove>();
        logicSystem.AddSystem<sPropStartEnd>();
        logicSystem.AddSystem<sPropEnd>();
        logicSystem.AddSystem<sAttractObjectUpdate>();
        logicSystem.AddSystem<sTakeAttrackObject>();
        logicSystem.AddSystem<sUnitGetDamage>();
        logicSystem.AddSystem<sMonsterDropReward>();        // reads the same signal as the next one, which gives it back
        logicSystem.AddSystem<sMonsterDoneDead>();
        logicSystem.AddSystem<sMonsterSearchEnemy>();
        logicSystem.AddSystem<sMonsterActionWalkAround>();
        logicSystem.AddSystem<sMonsterActionMoveToSpawnPointAssignPosition>();
        logicSystem.AddSystem<sMonsterActionMoveTowardPlayer>();
        logicSystem.AddSystem<sMonsterActionSetupToUseSkill>();
        logicSystem.AddSystem<sMonsterActionPrepareSkill>();
        logicSystem.AddSystem<sMonsterActionReleaseSkill>();
        logicSystem.AddSystem<sMonsterActionKeepDistanceFromTarget>();
        logicSystem.AddSystem<sMonsterEnterNextStatus>();
        logicSystem.AddSystem<sMonsterCompleteChangeStatus>();
        logicSystem.AddSystem<sMonsterMakeDecision>();
        logicSystem.AddSystem<sShootNervousBullet>();
        logicSystem.AddSystem<sThrowItem>();
        logicSystem.AddSystem<sEatItem>();
        logicSystem.AddSystem<sPickUpItem>();
        logicSystem.AddSystem<sPutDownItem>();
        logicSystem.AddSystem<sStoreItemPower>();
        logicSystem.AddSystem<sFindTrajectoryPoints>();
        logicSystem.AddSystem<sPropPartReactToTime>();
        logicSystem.AddSystem<sPropPartBoardCastKey>();
        logicSystem.AddSystem<sRemoveItemInInventory>();
        logicSystem.AddSystem<sHungryDecrease>();
        logicSystem.AddSystem<sPlayerLostHealthPoint>();    // the blow first: a meal in the same moment comes too late
        logicSystem.AddSystem<sRestorePlayer>();
        logicSystem.AddSystem<sCheckPlayerCameraLookDown>();
        logicSystem.AddSystem<sHandleSceneEvent>();         // asks whether that was the last of what is wanted
        logicSystem.AddSystem<sCheckObjectiveComplete>();   // before the clock: what is done in the last moment counts
        logicSystem.AddSystem<sObjectiveTimeRun>();
        logicSystem.AddSystem<sReactBroadCastMessage>();
        logicSystem.AddSystem<sPropPartReactToBroadcastMessage>();
        logicSystem.AddSystem<sClearBroadcastMessage>();    // everybody has heard them
    }

    public static void SetAdventureFpsSystem(SystemsGroup fpsSystem)
    {
        fpsSystem.AddSystem<sGestureTrace_FPS>();
        fpsSystem.AddSystem<sSwitchLockTarget>();
        fpsSystem.AddSystem<sPropReactToItem>();
        fpsSystem.AddSystem<sPropTriggerActionResult>();
        fpsSystem.AddSystem<sCheckUnitDead>();              // first clears away the hits of the last frame, which those below have read
        fpsSystem.AddSystem<sMonsterReactToItem>();         // makes hits of what has met a monster, for the next two
        fpsSystem.AddSystem<sAlertMonstersOnAllyTakeDamage>();
        fpsSystem.AddSystem<sMonsterGetDamageFromPlayer>();
        fpsSystem.AddSystem<sMonsterOnDie>();
        fpsSystem.AddSystem<sMonsterReactToMessage>();
        fpsSystem.AddSystem<sPropPartReactToItem>();
        fpsSystem.AddSystem<sPropPartTriggerTapByItem>();
        fpsSystem.AddSystem<sPropPartReactToMono>();
        fpsSystem.AddSystem<sPropPartEnterNextStatus>();
        fpsSystem.AddSystem<sPropPartMonoUpdate>();
        fpsSystem.AddSystem<sReactionSignalFromPropPart>();
        fpsSystem.AddSystem<sMonoUpdate>();
    }

    /// <summary>An adventure mostly ends in a pause, which must not hold those who walk elsewhere.</summary>
    public static void LetEverythingMove()
    {
        var resume = new SystemsGroup();
        SetPauseAndResume(new(), resume);
        resume.Excute();
    }

    public static void SetPauseAndResume(SystemsGroup pause, SystemsGroup resume)
    {
        pause.AddSystem<sAStarMovePause>();
        pause.AddSystem<sProjectilesPause>();
        resume.AddSystem<sAStarMoveResume>();
        resume.AddSystem<sProjectilesResume>();
    }
}

public sealed class cAdventureScene : ECS_SingleComponent<cAdventureScene>
{
    public List<string> receivedSignal = [];
    public int score;

    public mStepData? stepData => StageStepsController.HasInstance ? StageStepsController.Instance.SetUpStepData() : null;

    /// <summary>Adds points, and shows the new sum.</summary>
    public static void Gain(int points)
    {
        if (!HasInstance) return;
        Instance.score += points;
        Hud.Root?.UpdateScore(Instance.score);
    }
}

/// <summary>What the point on the map says about the scene's decorations.</summary>
public sealed class cAdventurePointData : ECS_SingleComponent<cAdventurePointData>
{
    public HashSet<string> turnOnDeco = [];
    public Dictionary<int, (string address, string displayText)> addOnDeco = [];
}

/// <summary>Loads what every adventure needs behind the cover. It starts without what cannot be had.</summary>
public sealed class sSetupAssetSystem : ECS_Systems
{
    static readonly string[] Effects = ["GoodFX", "WrongFX", "ExcellentFX", "PerfectFX", "CloudFX", "HitImpactFX"];

    public override void Excute()
    {
        AddressAssetFactory.PoolOn();
        foreach (var address in Effects) Announce(Assets.Load<Template>(address), ReportLoadComplete);
        Announce(Assets.Load<Sound>("Audio/ThrowItem"), ReportLoadAudioComplete);
    }

    static void Announce(Loading handle, Action<Loading> complete)
    {
        handle.Completed += complete;
        VogECS_Core.Instance.RectLoading(handle);
    }

    public static void ReportLoadComplete(Loading handle) { if (VogECS_Core.HasInstance) VogECS_Core.Instance.ReportLoadComplete(); }
    public static void ReportLoadAudioComplete(Loading handle) => ReportLoadComplete(handle);
}

public sealed class sSetupAdventureScene : ECS_Systems
{
    public override void Excute()
    {
        var scene = Pool.AddEntity("Scene").AddComponent<cAdventureScene>();
        (scene.receivedSignal, scene.score) = ([], 0);
        AdventureAction.EnableTap();
        Adventure.LetEverythingMove();
        if (mAdventureData.CurrentAdventureData?.pointData is not { } point) return;
        var data = Pool.AddEntity("PointData").AddComponent<cAdventurePointData>();
        data.turnOnDeco = [.. point.turnOnDeco.OfType<string>()];
        data.addOnDeco = point.addOnDeco.ToDictionary(deco => deco.id, deco => (deco.address ?? "", deco.displayText ?? ""));
    }
}

public sealed class sProjectilesPause : ECS_Systems
{
    public override void Excute()
    {
        MonsterProjectile.Pause();
        NervousBullet.Pause();
    }
}

public sealed class sProjectilesResume : ECS_Systems
{
    public override void Excute()
    {
        MonsterProjectile.Resume();
        NervousBullet.Resume();
    }
}

public sealed class sClearPool : ECS_Systems
{
    public override void Excute()
    {
        Adventure.LetEverythingMove();
        ScenePools.Clear();
        WayPointMoveController.Here?.UnlinkAll();
        WayPoint.allWayPointComponent.Clear();
        BroadCastMessageReactor.AllRelease();
        Pool.CleanAll();
    }
}

public sealed class sBackToMapScene : ECS_Systems
{
    public override void Excute() => BackToMapScene();
    public static void BackToMapScene() => QimSceneTransitHandler.Instance.LoadIntoMapScene();
}

// ---- points

public sealed class flagGainAdventureSceneScore : ECS_Signal { public int gainScore; }

public sealed class sGainAdventureSceneScore : ECS_Systems
{
    public override void Excute()
    {
        var gains = Pool.GetAccessComponentList<flagGainAdventureSceneScore>();
        if (gains.Count == 0) return;
        cAdventureScene.Gain(gains.Sum(gain => gain.gainScore));
        Pool.ReleaseAllEntityWithComponent<flagGainAdventureSceneScore>();
    }
}
