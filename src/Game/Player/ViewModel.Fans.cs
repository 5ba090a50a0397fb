/*
 * Holds the fan clubs of the player and carries out what can be done in them: following, ordering,
 * cheering, chatting, quizzes and claiming rewards. The list superFans is the shared state behind
 * the lookups, and it stays null until GetSuperFans has had an answer. Loading is a chain of
 * clubs, then avatars, then the daily limit, and callers hear of it at the end of that chain.
 * Changes are sent to the server first and the clubs are then loaded again, except for a new
 * order, which is shown before it is sent. FansChanged tells open screens to read the list once
 * more.
 */
namespace Streetlore;

// The player's fan clubs.
partial class ViewModel
{
    public mPlayerSuperFans? GetPlayerSuperFansByID(string? fanID) => superFans?.Find(fans => fans.fanID == fanID);
    /// <summary>
    /// Gives a new list each time, and an empty one while the clubs are not loaded, so callers that
    /// must tell "none followed" from "not known" have to check superFans itself.
    /// </summary>
    public List<mPlayerSuperFans> GetBookmarkedPlayerSuperFans() => superFans?.FindAll(fans => fans.bookmarked) ?? [];
    public int SuperFansBookmarkCount() => GetBookmarkedPlayerSuperFans().Count;
    public mPlayerSuperFans? GetBookmarkedPlayerSuperFansByName(string name)
        => GetBookmarkedPlayerSuperFans().Find(fans => fans.data?.name == name);
    public bool IsSuperFansAvatarOwned(string? avatarID) => superFansAvatars?.Exists(avatar => avatar.avatarID == avatarID) == true;

    /// <summary>Followed clubs, their order or what belongs to them have changed: the fan screens that are open look again.</summary>
    public event Action? FansChanged;

    /// <param name="onError">When the player has read why there are none.</param>
    public void GetSuperFans(Action next, Action? onError = null) => GetSuperFans(true, _ => next(), onError);

    /// <summary>
    /// The three requests run one after the other, each with its own error handling. If the avatars
    /// fail, superFans is already the new list but next has not run, and a second try asks for the
    /// avatars alone.
    /// </summary>
    public void GetSuperFans(bool updateUiAfterApi, Action<List<mPlayerSuperFans>> next, Action? onError = null)
        => Ask(ApiService.GetSuperFans, list =>
    {
        superFans = list;
        GetSuperFansAvatars(() => GetActionLimit("dailyFansPoints", limit =>
        {
            likeIconActionLimit = limit;
            // Reads the field and not the list of the first answer, because SetSuperFansOrder may
            // have put another list there meanwhile. The caller comes before the event, so it is
            // done when other screens look again.
            next(superFans);
            if (updateUiAfterApi) FansChanged?.Invoke();
        }, onError), onError);
    }, onError: onError);

    /// <summary>After a change that the server has taken.</summary>
    public void RefreshSuperFans(Action next) => Refresh(next, FreshFans);
    public void RefreshLikes(Action next) => Refresh(next, FreshLikes);

    public void GetSuperFansAvatars(Action next, Action? onError = null) => Ask(ApiService.GetSuperFansAvatars, list =>
    {
        superFansAvatars = list;
        next();
    }, onError: onError);

    // ---- whom the player follows

    public void StartSuperFans(List<string> fanIDs, bool updatePlayerData, Action<List<mPlayerSuperFans>> next)
        => StartSuperFans(fanIDs, updatePlayerData, true, next);

    public void StartSuperFans(List<string> fanIDs, bool updatePlayerData, bool updateUiAfterApi, Action<List<mPlayerSuperFans>> next)
        => Ask(() => ApiService.StartSuperFans(fanIDs), () =>
    {
        // Without the update, next gets the list as it was before this call, in which clubs that
        // have just been started may be missing.
        if (updatePlayerData) GetSuperFans(updateUiAfterApi, next);
        else next(superFans ?? []);
    });

    /// <summary>The server takes the whole set of followed clubs, so it must be known before one of them changes.</summary>
    public void BookmarkSuperFans(List<string> fanIDs, bool setVal, Action<List<mPlayerSuperFans>> next)
    {
        // Loads the clubs and then calls itself again. By then superFans is set, so the second
        // pass goes on to the request.
        if (superFans is null) GetSuperFans(() => BookmarkSuperFans(fanIDs, setVal, next));
        else Ask(() => ApiService.BookmarkSuperFans(Followed(fanIDs, setVal), "bookmarked", true), () => GetSuperFans(true, next));
    }

    /// <summary>
    /// Works out the whole set to send. With a and b followed and b and c named, following gives a,
    /// b, c and unfollowing gives a. Neither changes superFans; that happens when the clubs are
    /// loaded afterwards.
    /// </summary>
    List<string> Followed(List<string> changed, bool follow)
    {
        var own = GetBookmarkedPlayerSuperFans().Select(fans => fans.fanID ?? "");
        return [.. follow ? own.Union(changed) : own.Except(changed)];
    }

    /// <summary>Here at once: those that are named come first, in their new order.</summary>
    public void SetSuperFansOrder(List<string> fansIDs, Action next)
    {
        // With a, b, c loaded and c, x, a named, the result is c, a, b: the unknown x is dropped,
        // and Union adds the rest in their old order without repeating any. Clubs that are not
        // named are therefore kept.
        if (superFans is not null) superFans = [.. fansIDs.Select(GetPlayerSuperFansByID).OfType<mPlayerSuperFans>().Union(superFans)];
        FansChanged?.Invoke();
        // The retry repeats the whole method, so the order is applied again to whatever list is
        // there by then. A failure does not take the new order back.
        Ask(() => ApiService.SetSuperFansOrder(fansIDs), next, retry: () => SetSuperFansOrder(fansIDs, next));
    }

    /// <summary>
    /// A second try asks for the refresh even if the caller did not want one, so next then waits
    /// for the clubs as well.
    /// </summary>
    public void EditSuperFansAvatar(string avatarID, string? oldAvatarID, string fanID, Action next, bool updateSuperFansData)
        => Ask(() => ApiService.EditSuperFansAvatar(avatarID, oldAvatarID, fanID), () =>
    {
        if (updateSuperFansData) RefreshSuperFans(next);
        else next();
    }, retry: () => EditSuperFansAvatar(avatarID, oldAvatarID, fanID, next, updateSuperFansData: true));

    public void UpdateSuperFansEquipSettings(List<string> playerSettingIDs, List<bool> playerSettingVals, Action next)
        => Ask(() => ApiService.UpdateSuperFansEquipSettings(playerSettingIDs, playerSettingVals), () => RefreshSuperFans(next));

    // ---- what goes on there

    public void EnterStage(string stageID, Action<mGatewayResultStage> next) => Ask(() => ApiService.EnterStage(stageID), next);
    /// <summary>Every call is another cheer, also while the last one of a page that was left is still under way.</summary>
    /// <param name="onError">When the player has read why it was not taken.</param>
    public void AddSuperFansPoints(string fanID, int points, Action next, Action? onError = null)
        => AskOnce(new object(), () => ApiService.AddSuperFansPoints(fanID, points), next, onError: onError);
    /// <summary>
    /// A second press for the same club while the first is under way is dropped: neither next nor
    /// onError is called for it.
    /// </summary>
    public void ClaimSuperFansPointsRewards(string fanID, Action<List<mReward>> next, Action? onError = null)
        => AskOnce(fanID, () => ApiService.ClaimSuperFansPointsRewards(fanID),
            rewards => Refresh(() => next(rewards), FreshWhole), onError: onError);

    public void GetFansContents(string fanID, string? lastChatID, string? lastContentID, Action<List<mFansContent>> next)
        => Ask(() => ApiService.GetFansContents(fanID, lastChatID, lastContentID), next);
    public void UnlockFansContent(string fansContentID, Action next)
        => AskOnce(fansContentID, () => ApiService.UnlockFansContent(fansContentID), () => Refresh(next, FreshWhole));
    /// <summary>
    /// Club and text together make the press. The same text cannot go out twice at once, but it can
    /// be sent again after the answer has come, as the key is removed then.
    /// </summary>
    public void SendFansChat(string fanID, string content, Action next)
        => AskOnce((fanID, content), () => ApiService.SendFansChat(fanID, content), next);
    public void LikeChatroomContent(string fanID, string fansContentID, Action next)
        => AskOnce(fansContentID, () => ApiService.LikeChatroomContent(fanID, fansContentID), next);

    // ---- ranks and quizzes

    public void GetFansPlayerRank(string fanID, Action next) => Ask(() => ApiService.GetFansPlayerRank(fanID), rank =>
    {
        playerFanRanks[fanID] = rank;
        next();
    });

    public void GetPlayerRanking(string fanID, int lastRank, string? type, Action<mPlayerRankings> next)
        => Ask(() => ApiService.GetPlayerRanking(fanID, lastRank, type), next);

    public void GetFansPlayerQuizzes(string fanID, Action next) => Ask(() => ApiService.GetFansPlayerQuizzes(fanID), quizzes =>
    {
        fansQuizResponses[fanID] = quizzes;
        next();
    });

    /// <summary>
    /// The answer is part of the key, so choosing another answer to the same quiz is a new press,
    /// with a mark of its own.
    /// </summary>
    public void AnswerFansQuiz(string fanID, string quizID, int answerID, Action next, Action? onError)
        => AskOnce((quizID, answerID), () => ApiService.AnswerFansQuiz(fanID, quizID, answerID), next, onError: onError);
    /// <summary>
    /// The quizzes are fetched per club, so that step is wrapped in a lambda that brings the club's
    /// id along.
    /// </summary>
    public void RedeemFansQuiz(string fanID, string quizID, Action<List<mReward>> next)
        => AskOnce(quizID, () => ApiService.RedeemFansQuiz(fanID, quizID),
            rewards => Refresh(() => next(rewards), [() => FreshQuizzes(fanID), .. FreshWhole]));
}
