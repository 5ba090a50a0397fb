/*
 * Holds the player's fan clubs with their avatars, ranks and quiz answers, and sends changes to
 * them to the server. GetSuperFans is the hub: it stores the list, then loads avatars and the
 * daily points limit, then calls next and can raise FansChanged. Changes to bookmarks, equipment
 * and, if wanted, avatars end in that reload instead of patching the list in memory. Ranks and
 * quizzes are stored by fan ID and read from there, as their callbacks carry no value.
 */
namespace Streetlore;

// The player's fan clubs.
partial class ViewModel
{
    public mPlayerSuperFans? GetPlayerSuperFans(string? fanID) => superFans?.Find(fans => fans.fanID == fanID);
    public mPlayerSuperFans? GetPlayerSuperFansByID(string? fanID) => GetPlayerSuperFans(fanID);
    /// <summary>
    /// Gives an empty list before the clubs are loaded, so this alone cannot tell "follows none"
    /// from "not loaded"; BookmarkSuperFans tests superFans itself for that reason.
    /// </summary>
    public List<mPlayerSuperFans> GetBookmarkedPlayerSuperFans() => superFans?.FindAll(fans => fans.bookmarked) ?? [];
    public int SuperFansBookmarkCount() => GetBookmarkedPlayerSuperFans().Count;
    public mPlayerSuperFans? GetBookmarkedPlayerSuperFansByName(string name) => GetBookmarkedPlayerSuperFans().Find(fans => fans.data?.name == name);
    /// <summary>
    /// False while the avatars are not loaded, since comparing a null result with true gives false.
    /// </summary>
    public bool IsSuperFansAvatarOwned(string? avatarID) => superFansAvatars?.Exists(avatar => avatar.avatarID == avatarID) == true;

    /// <summary>The fan screens that are open show the new list.</summary>
    public event Action? FansChanged;

    /// <summary>
    /// Always asks for the FansChanged event; callers that want to stay quiet need the other
    /// overload with false.
    /// </summary>
    public void GetSuperFans(Action next) => GetSuperFans(true, _ => next());

    public void GetSuperFans(bool updateUiAfterApi, Action<List<mPlayerSuperFans>> next) => Ask(ApiService.GetSuperFans, list =>
    {
        // Stored before the two further requests, so lookups can already see the new clubs while
        // avatars and limit are still the old ones.
        superFans = list;
        // One after the other, so next can count on clubs, avatars and limit together. Each inner
        // call has its own retry that carries the rest of the chain, so repeating it does not
        // start over with the clubs.
        GetSuperFansAvatars(() => GetActionLimit("dailyFansPoints", limit =>
        {
            likeIconActionLimit = limit;
            // The caller comes before the event, so whatever it changes is in place when the open
            // screens redraw.
            next(list);
            if (updateUiAfterApi) FansChanged?.Invoke();
        }));
    }, () => GetSuperFans(updateUiAfterApi, next));

    public void GetSuperFansAvatars(Action next) => Ask(ApiService.GetSuperFansAvatars, list =>
    {
        superFansAvatars = list;
        next();
    }, () => GetSuperFansAvatars(next));

    public void StartSuperFans(List<string> fanIDs, bool updatePlayerData, Action<List<mPlayerSuperFans>> next, bool updateUiAfterApi = true) => Ask(() => ApiService.StartSuperFans(fanIDs), () =>
    {
        // Without the update, next gets the list as it was before this call, or an empty one if
        // none was loaded; the clubs just started need not be in it.
        if (updatePlayerData) GetSuperFans(updateUiAfterApi, next);
        else next(superFans ?? []);
    }, () => StartSuperFans(fanIDs, updatePlayerData, next, updateUiAfterApi));

    /// <summary>The server takes the whole set of followed clubs: it must be known before one of them changes.</summary>
    public void BookmarkSuperFans(List<string> fanIDs, bool setVal, Action<List<mPlayerSuperFans>> next)
    {
        if (superFans is null)
        {
            // Loads the clubs and then runs this method again. By then superFans is set, so the
            // second pass goes on to the request. Going on without the list would send only fanIDs
            // and lose the clubs already followed.
            GetSuperFans(() => BookmarkSuperFans(fanIDs, setVal, next));
            return;
        }
        var followed = GetBookmarkedPlayerSuperFans().ConvertAll(fans => fans.fanID ?? "");
        // Removing first prevents doubles when a club is already followed. With a, b followed and
        // b, c given, this leaves a; setting then sends a, b, c, and unsetting sends just a.
        followed.RemoveAll(fanIDs.Contains);
        if (setVal) followed.AddRange(fanIDs);
        // Nothing in memory is changed here. The new bookmarks arrive with the reload, so the
        // retry can work out the same set again from superFans.
        Ask(() => ApiService.BookmarkSuperFans(followed, "bookmarked", true), () => GetSuperFans(true, next), () => BookmarkSuperFans(fanIDs, setVal, next));
    }

    public void SetSuperFansOrder(List<string> fansIDs, Action next) => Ask(() => ApiService.SetSuperFansOrder(fansIDs), next, () => SetSuperFansOrder(fansIDs, next));

    public void EditSuperFansAvatar(string avatarID, string? oldAvatarID, string fanID, Action next, bool updateSuperFansData) => Ask(() => ApiService.EditSuperFansAvatar(avatarID, oldAvatarID, fanID), () =>
    {
        if (updateSuperFansData) GetSuperFans(next);
        else next();
    }, () => EditSuperFansAvatar(avatarID, oldAvatarID, fanID, next, true));

    public void EnterStage(string stageID, Action<mGatewayResultStage> next) => Ask(() => ApiService.EnterStage(stageID), next, () => EnterStage(stageID, next));
    public void AddSuperFansPoints(string fanID, int points, Action next) => Ask(() => ApiService.AddSuperFansPoints(fanID, points), next, () => AddSuperFansPoints(fanID, points, next));
    public void ClaimSuperFansPointsRewards(string fanID, Action<List<mReward>> next) => Ask(() => ApiService.ClaimSuperFansPointsRewards(fanID), rewards => GetPlayer(() => next(rewards), true), () => ClaimSuperFansPointsRewards(fanID, next));
    public void UpdateSuperFansEquipSettings(List<string> playerSettingIDs, List<bool> playerSettingVals, Action next)
        => Ask(() => ApiService.UpdateSuperFansEquipSettings(playerSettingIDs, playerSettingVals), () => GetSuperFans(next), () => UpdateSuperFansEquipSettings(playerSettingIDs, playerSettingVals, next));

    public void GetFansContents(string fanID, string? lastChatID, string? lastContentID, Action<List<mFansContent>> next) => Ask(() => ApiService.GetFansContents(fanID, lastChatID, lastContentID), next, () => GetFansContents(fanID, lastChatID, lastContentID, next));
    public void UnlockFansContent(string fansContentID, Action next) => Ask(() => ApiService.UnlockFansContent(fansContentID), () => GetPlayer(next, true), () => UnlockFansContent(fansContentID, next));
    public void SendFansChat(string fanID, string content, Action next) => Ask(() => ApiService.SendFansChat(fanID, content), next, () => SendFansChat(fanID, content, next));
    public void LikeChatroomContent(string fanID, string fansContentID, Action next) => Ask(() => ApiService.LikeChatroomContent(fanID, fansContentID), next, () => LikeChatroomContent(fanID, fansContentID, next));

    /// <summary>
    /// The rank is put into playerFanRanks under the fan ID before next runs, which is where the
    /// caller finds it.
    /// </summary>
    public void GetFansPlayerRank(string fanID, Action next) => Ask(() => ApiService.GetFansPlayerRank(fanID), rank =>
    {
        playerFanRanks[fanID] = rank;
        next();
    }, () => GetFansPlayerRank(fanID, next));

    public void GetFansPlayerQuizzes(string fanID, Action next) => Ask(() => ApiService.GetFansPlayerQuizzes(fanID), quizzes =>
    {
        fansQuizResponses[fanID] = quizzes;
        next();
    }, () => GetFansPlayerQuizzes(fanID, next));

    /// <summary>
    /// The caller's onError goes to Ask and also into the retry, so a repeated attempt that fails
    /// reports to the same place.
    /// </summary>
    public void AnswerFansQuiz(string fanID, string quizID, int answerID, Action next, Action onError) => Ask(() => ApiService.AnswerFansQuiz(fanID, quizID, answerID), next, () => AnswerFansQuiz(fanID, quizID, answerID, next, onError), onError);
    /// <summary>
    /// The quizzes are loaded again before the player, so when next gets the rewards both the quiz
    /// state and the inventory are new.
    /// </summary>
    public void RedeemFansQuiz(string fanID, string quizID, Action<List<mReward>> next)
        => Ask(() => ApiService.RedeemFansQuiz(fanID, quizID), rewards => GetFansPlayerQuizzes(fanID, () => GetPlayer(() => next(rewards), true)), () => RedeemFansQuiz(fanID, quizID, next));
    public void GetPlayerRanking(string fanID, int lastRank, string? type, Action<mPlayerRankings> next) => Ask(() => ApiService.GetPlayerRanking(fanID, lastRank, type), next, () => GetPlayerRanking(fanID, lastRank, type, next));
}
