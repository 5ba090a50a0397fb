/*
 * Brings together the requests for campaigns, missions, gifts, news, photo missions, merchants and
 * the vote. Fixed fields go to Ask as pairs; where the fields are known only at run time, as in
 * SubmitSnapMission and Referral, a whole JsonObject goes to AskWith. Values placed in a query are
 * escaped first. A photo mission is found through its campaign, then submitted or reset by its own
 * id. Counted builds the entries of item and count that the vote and the citizens' tasks send.
 */
namespace Streetlore;

// Campaigns, missions, news, gifts, photo missions, merchants and the vote.
partial class ApiService
{
    public static Task<mCompleteMissionResult> CompleteMission(string missionID)
        => Ask("post /game/completeMission", mCompleteMissionResult.Parse, ("missionID", missionID));
    /// <summary>
    /// campaignName may be null, for a request that is not tied to one campaign.
    /// </summary>
    public static Task<List<mMissionStatus>> GetMissionStatus(string? campaignName)
        => Ask("get /game/missionStatus", List("missions", mMissionStatus.ParseAll), ("campaignName?", campaignName));
    public static Task<List<mPlayerCatalog>> GetUserCatalogs() => Ask("get /players/catalog", List("catalog", mPlayerCatalog.ParseAll));
    public static Task<List<mGift>> GetGifts() => Ask("get /players/gifts", List("gifts", mGift.ParseAll));
    /// <summary>
    /// The key gifts holds rewards in this answer, but mGift entries in that of GetGifts, so the
    /// parsers differ although the key is the same.
    /// </summary>
    public static Task<List<mReward>> ClaimGifts(List<string?> playerGiftIDs)
        => Ask("post /players/claimGifts", List("gifts", AllRewards), ("playerGiftIDs", playerGiftIDs));
    public static Task<List<mNews>> GetNews() => Ask("get /qimapi/latestNews", List("latestNews", mNews.ParseAll));
    /// <summary>
    /// Named by newsRewardName and not by an id; the fan is optional.
    /// </summary>
    public static Task<List<mReward>> ClickNews(string newsRewardName, string? fanID)
        => Ask("post /qimapi/clickNews", Rewards, ("newsRewardName", newsRewardName), ("fanID?", Some(fanID)));
    public static Task<List<mCampaignIcon>> GetCampaignIcons() => Ask("get /game/campaignIcons", List("campaigns", mCampaignIcon.ParseAll));
    public static Task<mBuildingCampaign> GetBuildingCampaign(string pointID)
        => Ask("post /points/doCampaignPoint", mBuildingCampaign.Parse, ("pointID", pointID));
    public static Task<List<mBuildingNews>> GetBuildingNews() => Ask("get /points/buildings", List("buildings", mBuildingNews.ParseAll));

    // ---- photo missions

    public static Task<List<mSnapCampaign>> GetSnapCampaigns()
        => Ask("get /merchants/snapCampaigns", List("campaigns", mSnapCampaign.ParseAll));

    /// <summary>
    /// The campaign's id is also handed to the parser, because mSnapCampaignDetail.ParseAll takes
    /// it along with the list.
    /// </summary>
    public static Task<List<mSnapCampaignDetail>> GetSnapMissions(string campaignID)
        => Ask("get /merchants/snapMissions?campaignID=" + Escape(campaignID),
            List("missions", list => mSnapCampaignDetail.ParseAll(list, campaignID)));

    /// <param name="body">The answers of the form; the pictures are added to it.</param>
    public static Task SubmitSnapMission(string snapMissionID, List<string> imageURLs, JsonObject body)
    {
        (body["snapMissionID"], body["imageURLs"]) = (snapMissionID, imageURLs);
        // By now the caller's own body has been changed: the mission id and pictures were written
        // into it, in place of entries with the same names. Pass an object that is not needed
        // unchanged afterwards.
        return AskWith("post /merchants/submitSnap", body);
    }

    public static Task ResetSnapMission(string snapMissionID) => Ask("post /merchants/resetSnap", ("snapMissionID", snapMissionID));
    /// <summary>
    /// The result has the type that EndGame returns, so a check-in can be shown in the same way as
    /// a finished adventure. The position is sent in double precision.
    /// </summary>
    public static Task<mEndGameResult> SnapCheckIn(string snapCheckinID, double latitude, double longitude, string? imageURL, bool saved)
        => Ask("post /game/snapCheckin", mEndGameResult.Parse, ("snapCheckinID", snapCheckinID), ("latitude", latitude),
            ("longitude", longitude), ("imageURL", imageURL), ("saved", saved));

    // ---- merchants

    public static Task LinkMembership(string merchantName, string loginName, string password)
        => Ask("post /merchants/loginMembership", ("merchantName", merchantName), ("loginName", loginName), ("password", password));
    /// <summary>
    /// valueFieldName becomes the name of a field: "phone" with "123" sends phone: 123 as text. It
    /// must not be displayID or merchantName, which are set after it and would replace the value.
    /// </summary>
    public static Task Referral(string valueFieldName, string value, string? displayID, string merchantName)
        => AskWith("post /merchants/merchantReferral",
            new() { [valueFieldName] = value, ["displayID"] = displayID, ["merchantName"] = merchantName });
    /// <summary>
    /// The answer is read as one reward, which may be null.
    /// </summary>
    public static Task<mReward?> SetMerchantRecord(string merchantID, string recordName, string info)
        => Ask("post /merchants/saveRecord", new mReward().Parse, ("merchantID", merchantID), ("recordName", recordName), ("info", info));
    /// <summary>
    /// Merchant and record name are both escaped, so a &amp; or = in them stays part of the value.
    /// </summary>
    public static Task<mMemberRecordResult> GetMerchantsRecord(string merchantID, string recordName)
        => Ask($"get /merchants/record?merchantID={Escape(merchantID)}&recordName={Escape(recordName)}", mMemberRecordResult.Parse);

    // ---- the vote

    public static Task<mVarloVoteData> GetVarloUserInfo() => Ask("get /merchants/varloVote?recordName=rhqej4201", mVarloVoteData.Parse);
    /// <summary>
    /// Each selected item becomes an entry with count 1, so the same item chosen twice gives two
    /// entries and not one with count 2, as Packed would make. The two consents are sent as 1 or 0,
    /// not as true or false.
    /// </summary>
    public static Task VoteVarlo(string merchantID, string recordName, List<mPlayerItem> selectedItems, string firstName, string lastName,
        string email, string phone, bool optIn, bool promoOptIn)
        => Ask("post /merchants/voteVarlo", ("merchantID", merchantID), ("recordName", recordName),
            ("data", selectedItems.ConvertAll(item => Counted(item.itemID, 1))),
            ("firstName", firstName), ("lastName", lastName), ("email", email), ("phone", phone), ("optIn", optIn ? 1 : 0),
            ("promoOptIn", promoOptIn ? 1 : 0));

    /// <summary>
    /// Both keys are written even when itemID is null. Packed and VoteVarlo share this form, so a
    /// change to a key alters both requests.
    /// </summary>
    static JsonObject Counted(string? itemID, int count) => new() { ["itemID"] = itemID, ["count"] = count };
}
