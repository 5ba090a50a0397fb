namespace Streetlore;

// Stages, codes and the map.
partial class ViewModel
{
    public void StartAdventure(mPoiStage stage, Action<mAdventure> next) => Begin(() => ApiService.GetSceneData(stage._id), next);
    public void StartQrStage(string stageID, string sceneID, Action<mAdventure> next)
        => Begin(() => ApiService.StartQrStage(stageID, sceneID), next);
    public void EnterGatewayStage(string gatewayStageID, Action<mGatewayResultStage> next)
        => Ask(() => ApiService.EnterGatewayStage(gatewayStageID), next);
    public void StartGatewayStage(string stageID, string sceneID, string sessionID, Action<mAdventure> next)
        => Begin(() => ApiService.StartGatewayStage(stageID, sceneID, sessionID), next);

    /// <summary>How the last stage was begun, for those who want to try it again.</summary>
    Func<Task<mAdventure>>? _lastBeginning;

    void Begin(Func<Task<mAdventure>> begin, Action<mAdventure> next, Action? onError = null)
    {
        _lastBeginning = begin;
        Ask(begin, next, onError: onError);
    }

    public bool canBeginAgain => adventure is not null && _lastBeginning is not null;
    /// <param name="onError">When it may not be played again, and the player has read why.</param>
    public void BeginAgain(Action<mAdventure> next, Action onError) => Begin(_lastBeginning!, next, onError);

    public void OnStartAdventure(mAdventure adventure) => this.adventure = adventure;
    public void GetStageComments(string stageID, Action next) => Ask(() => ApiService.GetStageComments(stageID), next);

    // ---- codes

    public void Redeem(string code, string? codeSecond, Action<mScanResult> next, Action? onFail = null)
        => RedeemWithPointId(code, codeSecond, null, next, onFail);

    public void RedeemWithPointId(string code, string? codeSecond, string? pointId, Action<mScanResult> next, Action? onFail = null)
        => AskOnce((code, codeSecond), () => ApiService.Redeem(code, codeSecond, pointId, Place.lat, Place.lng), result =>
        {
            if (result.isGift) Refresh(() => next(result), FreshWhole);
            else next(result);
        }, onError: onFail);

    /// <summary>
    /// One after the other, each as "code,second code". The list is used up on the way; an empty one is nothing to ask for.
    /// </summary>
    public void RedeemMany(List<string> codes, Action<List<mScanResult>> next, List<mScanResult>? results = null)
    {
        results ??= [];
        codes.RemoveAll(code => code == "");
        if (codes.Count == 0) return;
        var parts = codes[0].Split(',');
        Redeem(parts[0], parts.ElementAtOrDefault(1), result =>
        {
            results.Add(result);
            codes.RemoveAt(0);
            if (codes.Count == 0) next(results);
            else RedeemMany(codes, next, results);
        });
    }

    // ---- the end of an adventure: one report, and the player as they are afterwards

    /// <param name="onError">When the server wants none of it, and the player has read why.</param>
    public void PoiEndGame(PlayerActionReport actionReport, Action<mEndGameResult> next, int score, mStepData? stepData,
        SceneTutorialInformation? tutorInfo, string? pointID, Action? onError = null)
        => AskOnce(adventure?.key, () =>
        {
            var played = adventure ?? throw new InvalidOperationException("No adventure is being played.");
            var kind = played.scene?.adventureTypeID ?? 0;
            return ApiService.EndGame(actionReport, played.key, kind, played.stringData, score, stepData, tutorInfo, pointID);
        }, result =>
        {
            adventure = null;
            AfterAdventure(result, next);
        }, onError: onError);

    /// <summary>Of the zone that the map has the player in.</summary>
    /// <param name="onError">When the server wants none of it, and the player has read why.</param>
    public void AdventureHereEndGame(PlayerActionReport actionReport, Action<mEndGameResult> next, Action? onError = null)
        => AskOnce(MainSceneCore.hereData?.key, () =>
        {
            var zone = MainSceneCore.hereData ?? throw new InvalidOperationException("No zone is being played.");
            return ApiService.EndGame(actionReport, zone.key, zone.adventureTypeID, zone.stringData, 0, null, null, null);
        }, result => AfterAdventure(result, next), onError: onError);

    void AfterAdventure(mEndGameResult result, Action<mEndGameResult> next)
    {
        if (missionStatusIsNull && result.related.campaignNames.Count > 0) Refresh(() => next(result), [FreshMissions, .. FreshWhole]);
        else Refresh(() => next(result), FreshWhole);
    }

    // ---- the map

    /// <summary>How the player has turned the map, for the next time: its angle, its tilt, and how much closer it is than usual.</summary>
    [OfPlayer] public (float Angle, float Tilt, float Closer)? lastMapView;

    /// <summary>The newest adventure that the map has turned to.</summary>
    [OfPlayer] public string? shownStage;

    public void GetMapData(float lat, float lng, Action<mMapData> next) => Ask(() => ApiService.GetMapData(lat, lng, null), data =>
    {
        mapDataActionLimits = data.actionLimits;
        next(data);
    });

    /// <summary>What the last look around has found, and until when it is there: also after a story adventure, when the map is new.</summary>
    [OfPlayer] public (mAdventureHere Here, DateTime Until)? finds;

    public bool hasFinds => finds is { } last && last.Until > TimeService.Now && last.Here.zones.Exists(zone => zone.isActive());

    /// <summary>A look around may cost something, if somebody has asked for it.</summary>
    public void GetAdventureHereData(List<AdventureHerePoint> points, Action<mAdventureHere> next, bool isUnasked = false)
        => AskOnce(isUnasked, () => ApiService.GetAdventureHereData(Place.lat, Place.lng, points, isUnasked), here =>
        {
            // It is paid for: whoever has left the map by now finds it on the next one.
            if (!isUnasked) finds = (here, TimeService.Now.AddSeconds(adventureHereDisappearTime));
            if (here.rewards is { Count: > 0 }) Refresh(() => next(here), FreshWhole);
            else next(here);
        });

    const int MostPlayedZones = 50;

    /// <summary>Whoever gives up here starts anew on the map.</summary>
    public void StartZone(string key) => Ask(() => ApiService.StartZone($"{(VectorMapController.Here?.currentS2CellId)}", key), () =>
    {
        (playedZoneKeys ??= []).Add(key);
        if (playedZoneKeys.Count > MostPlayedZones) playedZoneKeys.RemoveAt(0);
        StorageService.SetString(StorageService.playedZoneKeysKey + player?._id, string.Join(',', playedZoneKeys));
    }, onError: Common.RestartGame);

    public void GetPoiInfo(string pointID, Action<mPoiInfo> next) => AskForFresh(poiInfos, pointID, ApiService.GetPoiInfo, next);

    /// <summary>Events are a bonus: when they cannot be had, nobody is told.</summary>
    public async void GetMapEvents(Action<mMapEvent> next)
    {
        var session = _session;
        try
        {
            var events = await ApiService.GetMapEvents(Place.lat, Place.lng);
            if (session == _session) next(events);
        }
        catch (Exception e) { Log.Note($"No map events: {e.Message}"); }
    }

    public void TriggerMapEvent(mMapEventData data, Action<List<mReward>?> next, Action? onError = null)
        => AskOnce(data._id, () => ApiService.TriggerMapEvent(data._id), rewards =>
        {
            AnalyticsService.DoEvent(data._id);
            next(rewards);
            Refresh(() => { }, FreshWhole);
        }, onError: onError);

    // ---- treasures on the map

    public void GetPlayerMapTreasure(Action next) => Ask(ApiService.GetPlayerMapTreasure, auth =>
    {
        HandleAuthData(auth, handleToken: false, updateMapTreasureData: true);
        next();
    });

    public void AddMapTreasure(string itemID, float lat, float lng, JsonObject mapTreasurePointData, Action next)
        => AskOnce(itemID, () => ApiService.AddMapTreasure(itemID, lat, lng, mapTreasurePointData),
            () => Refresh(next, [.. FreshWhole, FreshMap]));
    public void MapTreasuresClaimOwnerRewards(string? pointID, Action<List<mReward>> next)
        => AskOnce(pointID, () => ApiService.MapTreasuresClaimOwnerRewards(pointID),
            rewards => Refresh(() => next(rewards), [.. FreshWhole, FreshMap]));
    public void MapTreasuresClaimOtherPlayerRewards(string pointID, Action<mReward?> next)
        => AskOnce(pointID, () => ApiService.MapTreasuresClaimOtherPlayerRewards(pointID),
            reward => Refresh(() => next(reward), [.. FreshWhole, FreshMap]));
}
