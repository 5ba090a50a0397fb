/*
 * Handles the fan clubs: whom the player follows, their avatars, points, chat room, ranks and
 * quizzes. Each method sends one request and returns its task. Two addresses, /fans/setFans and
 * /fans/playerRanking, serve two methods each, and there the fields sent tell the uses apart.
 * Parsers such as new mFansContent().ManyParse are methods of an object made for that one call.
 */
namespace Streetlore;

// Fan clubs: whom the player follows, and what goes on there.
partial class ApiService
{
    public static Task<List<mPlayerSuperFans>> GetSuperFans()
        => Ask("get /fans/playerFans", List("fans", new mPlayerSuperFans().ManyParse));
    public static Task StartSuperFans(List<string> fanIDs) => Ask("post /fans/startFans", ("fanIDs", fanIDs));
    /// <summary>
    /// One type and one value go with the whole list, so fans that need different values take
    /// separate calls.
    /// </summary>
    public static Task BookmarkSuperFans(List<string> fanIDs, string type, bool setVal)
        => Ask("put /fans/setFans", ("fanIDs", fanIDs), ("type", type), ("setVal", setVal));
    /// <summary>
    /// Sends the ids without type and setVal, which sets it apart from BookmarkSuperFans at the
    /// same address. The sequence of the list is the order being saved.
    /// </summary>
    public static Task SetSuperFansOrder(List<string> fanIDs) => Ask("put /fans/setFans", ("fanIDs", fanIDs));
    public static Task<List<mPlayerSuperFansAvatar>> GetSuperFansAvatars()
        => Ask("get /avatars/playerAvatars", List("avatars", new mPlayerSuperFansAvatar().ManyParse));
    public static Task EditSuperFansAvatar(string avatarID, string? oldAvatarID, string fanID)
        => Ask("post /avatars/edit", ("avatarID", avatarID), ("fanID", fanID), ("oldAvatarID?", Some(oldAvatarID)));
    /// <summary>
    /// The lists run in parallel: the value at place 0 belongs to the id at place 0. Build them
    /// together, with equal lengths.
    /// </summary>
    public static Task UpdateSuperFansEquipSettings(List<string> playerSettingIDs, List<bool> playerSettingVals)
        => Ask("put /fans/equipSettings", ("playerSettingIDs", playerSettingIDs), ("playerSettingVals", playerSettingVals));

    /// <summary>
    /// The answer has the same type as that of EnterGatewayStage, but address and id are different.
    /// </summary>
    public static Task<mGatewayResultStage> EnterStage(string stageID)
        => Ask("post /game/enterStage", mGatewayResultStage.Parse, ("stageID", stageID));
    public static Task AddSuperFansPoints(string fanID, int points) => Ask("post /fans/addPoints", ("fanID", fanID), ("points", points));
    public static Task<List<mReward>> ClaimSuperFansPointsRewards(string fanID)
        => Ask("post /fans/claimPointsRewards", Rewards, ("fanID", fanID));

    // ---- the chat room

    public static Task<List<mFansContent>> GetFansContents(string fanID, string? lastChatID, string? lastContentID)
        => Ask("get /fans/playerContents", List("contents", new mFansContent().ManyParse), ("fanID", fanID),
            ("lastChatID?", Some(lastChatID)), ("lastContentID?", Some(lastContentID)));
    /// <summary>
    /// The id of the content is enough here, while LikeChatroomContent sends the fan's id too.
    /// </summary>
    public static Task UnlockFansContent(string fansContentID) => Ask("post /fans/unlockContent", ("fansContentID", fansContentID));
    public static Task SendFansChat(string fanID, string content) => Ask("post /fans/sendContent", ("fanID", fanID), ("content", content));
    public static Task LikeChatroomContent(string fanID, string fansContentID)
        => Ask("post /fans/likeContent", ("fanID", fanID), ("fansContentID", fansContentID));

    // ---- ranks and quizzes

    public static Task<mPlayerFanRank> GetFansPlayerRank(string fanID)
        => Ask("get /fans/playerRanking", result => new mPlayerFanRank().Parse(result)!, ("fanID", fanID));
    /// <summary>
    /// Asks at the address of GetFansPlayerRank, but adds lastRank and type and reads the answer as
    /// mPlayerRankings, so the two parsers can't be swapped.
    /// </summary>
    public static Task<mPlayerRankings> GetPlayerRanking(string fanID, int lastRank, string? type)
        => Ask("get /fans/playerRanking", result => new mPlayerRankings().Parse(result)!, ("fanID", fanID), ("lastRank", lastRank),
            ("type?", Some(type)));
    public static Task<mFansQuizResponse> GetFansPlayerQuizzes(string fanID)
        => Ask("get /fans/playerQuizzes", result => new mFansQuizResponse().Parse(result)!, ("fanID", fanID));
    /// <summary>
    /// The task has no result; rewards are fetched separately, with RedeemFansQuiz.
    /// </summary>
    public static Task AnswerFansQuiz(string fanID, string quizID, int answerID)
        => Ask("post /fans/answerQuiz", ("fanID", fanID), ("quizID", quizID), ("answerID", answerID));
    /// <summary>
    /// Without a rewards key the result is an empty list, so callers can loop without testing for
    /// null.
    /// </summary>
    public static Task<List<mReward>> RedeemFansQuiz(string fanID, string quizID)
        => Ask("post /fans/redeemQuiz", result => result.ContainsKey("rewards") ? Rewards(result) : [], ("fanID", fanID),
            ("quizID", quizID));
}
