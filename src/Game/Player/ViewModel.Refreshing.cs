namespace Streetlore;

// What a call has changed at the server is asked for anew. It has done its work by then, so nothing here holds up the player.
partial class ViewModel
{
    /// <summary>So long may the player wait for new numbers before the way goes on with the old ones.</summary>
    internal static TimeSpan refreshPatience = TimeSpan.FromSeconds(4);

    const int FirstPause = 1, LongestPause = 10;

    /// <summary>
    /// Asks for all parts, one after the other, and goes on in any case. What is late comes later, and <see cref="Changed"/>
    /// tells the screens.
    /// </summary>
    async void Refresh(Action next, params Func<Task>[] parts)
    {
        var session = _session;
        if (_isRefreshCovered) CoverTry();
        try { await Fetch(parts).WaitAsync(refreshPatience); }
        catch (TimeoutException) { Log.Warn("The refresh is late, and the player goes on without it."); }
        UncoverTry();
        if (session != _session || !this.IsAlive()) return;
        try { next(); }
        catch (Exception e) { Common.HandleError(e); }
    }

    /// <summary>What gets lost is asked for again, less and less often, without a word.</summary>
    async Task Fetch(Func<Task>[] parts)
    {
        var session = _session;
        foreach (var part in parts)
            for (var pause = FirstPause; session == _session && !await HasCome(part); pause = Math.Min(2 * pause, LongestPause))
                await Task.Delay(TimeSpan.FromSeconds(pause));
    }

    /// <summary>What the server refuses counts as come: asking again would not change its mind.</summary>
    static async Task<bool> HasCome(Func<Task> part)
    {
        try { await part(); }
        catch (Exception e)
        {
            Log.Warn($"Something could not be refreshed: {e.Message}");
            return !Common.IsLost(e);
        }
        return true;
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

    async Task FreshPlayer()
    {
        await Keep(AskForPlayer(), TakePlayer);
        await FreshFans();
    }

    /// <summary>With the catalog: for whatever may have brought something new.</summary>
    async Task FreshWhole()
    {
        await FreshPlayer();
        await FreshCatalogs();
    }

    async Task FreshFans()
    {
        await Keep(ApiService.GetSuperFans(), list => superFans = list);
        await Keep(ApiService.GetSuperFansAvatars(), list => superFansAvatars = list);
        await Keep(ApiService.GetActionLimit("dailyFansPoints"), limit => likeIconActionLimit = limit);
        FansChanged?.Invoke();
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
