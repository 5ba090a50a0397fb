namespace Streetlore;

// What a call has changed at the server is asked for anew before its screen goes on.
partial class ViewModel
{
    /// <summary>
    /// Asks for one part after the other. The call itself has done its work by then: a part that gets lost is asked for again alone, and
    /// what is refused stays as it was.
    /// </summary>
    void Refresh(Action next, params Func<Task>[] parts)
    {
        if (parts is [var first, .. var others])
        {
            void GoOn() => Refresh(next, others);
            if (_isRefreshCovered) CoverTry();
            Ask(first, GoOn, onError: GoOn);
            return;
        }
        try { next(); }
        catch (Exception e) { Common.HandleError(e); }
    }

    /// <summary>An answer for one who has signed out meanwhile changes nothing, and nothing more is asked in their name.</summary>
    async Task Keep<T>(Task<T> request, Action<T> keep)
    {
        var session = _session;
        var fresh = await request;
        if (session != _session || !this.IsAlive()) throw new OperationCanceledException("The player has signed out.");
        keep(fresh);
    }

    // ---- the parts

    int _playerQuestions, _newestPlayer;

    /// <summary>
    /// None when a later question has its answer already: on a slow line an old answer would bring back what has been spent since.
    /// </summary>
    async Task<mAuth?> AskForPlayer()
    {
        var question = ++_playerQuestions;
        var auth = await ApiService.GetPlayer();
        if (question < _newestPlayer) return null;
        _newestPlayer = question;
        return auth;
    }

    void TakePlayer(mAuth? auth) { if (auth is not null) HandleAuthData(auth, handleToken: false, updateMapTreasureData: true); }

    Func<Task>[] FreshPlayer => [() => Keep(AskForPlayer(), TakePlayer), .. FreshFans];

    /// <summary>For whatever may have brought something new: the catalog is asked for, too, but nobody waits for it.</summary>
    Func<Task>[] FreshWhole => [.. FreshPlayer, () =>
    {
        GetUserCatalogs(() => { });
        return Task.CompletedTask;
    }];

    Func<Task>[] FreshFans =>
    [
        () => Keep(ApiService.GetSuperFans(), list => superFans = list),
        () => Keep(ApiService.GetSuperFansAvatars(), list => superFansAvatars = list),
        async () =>
        {
            await FreshLikes();
            FansChanged?.Invoke();
        },
    ];

    /// <summary>Whoever has cheered meanwhile knows better.</summary>
    async Task FreshLikes()
    {
        var known = likeIconActionLimit?.total;
        await Keep(ApiService.GetActionLimit("dailyFansPoints"),
            limit => { if (likeIconActionLimit?.total == known) likeIconActionLimit = limit; });
    }

    Task FreshCatalogs() => Keep(ApiService.GetUserCatalogs(), HandleCatalogs);
    Task FreshMissions() => Keep(ApiService.GetMissionStatus(null), HandleMissionStatus);
    Task FreshGifts() => Keep(ApiService.GetGifts(), HandleGifts);
    Task FreshShops() => Keep(ApiService.GetShops(), HandleShops);
    Task FreshShopItems(string shopID) => Keep(ApiService.GetShopItems(shopID), list => shopItems[shopID] = list);
    Task FreshTasks() => Keep(ApiService.GetNftTasks(), list => nftTasks = list);
    Task FreshVote() => Keep(ApiService.GetVarloUserInfo(), data => varloVoteData = data);
    Task FreshQuizzes(string fanID) => Keep(ApiService.GetFansPlayerQuizzes(fanID), quizzes => fansQuizResponses[fanID] = quizzes);
    Task FreshSnapMissions(string campaignID) => Keep(ApiService.GetSnapMissions(campaignID),
        list => snapCampaignDetails[campaignID] = list);

    /// <summary>The map shows what has changed on it; without one to be seen there is nothing to wait for.</summary>
    async Task FreshMap()
    {
        if (VectorMapController.Here is not { inited: true } map) return;
        var place = Place;
        await Keep(ApiService.GetMapData(place.lat, place.lng, null), data =>
        {
            mapDataActionLimits = data.actionLimits;
            if (map.IsAlive()) map.Renew(place, data);
        });
    }
}
