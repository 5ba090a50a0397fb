/*
 * Runs photo missions, merchant links and the vote against the server and keeps the answers in
 * fields shared with the rest of the class. Calls that change something mostly go through AskOnce
 * and then Refresh, so that the caller's callback finds renewed data. Plain queries store their
 * answer, where it is kept, before calling back. The synchronous lookups read only what such calls
 * have stored, and so have little to say before the first answer.
 */
using System.Globalization;

namespace Streetlore;

// Photo missions, merchants and the vote.
partial class ViewModel
{
    // ---- photo missions

    public bool snapCampaignsIsNull => snapCampaigns is null;
    /// <summary>
    /// Empty both before the list is loaded and when no campaign is active; snapCampaignsIsNull
    /// tells the two apart.
    /// </summary>
    public List<mSnapCampaign> GetActiveSnapCampaigns() => snapCampaigns?.FindAll(campaign => campaign.IsActive) ?? [];

    public void GetSnapCampaigns(Action next) => Ask(ApiService.GetSnapCampaigns, list =>
    {
        snapCampaigns = list;
        next();
    });

    /// <summary>
    /// The assignment stores the list and hands the same one to next.
    /// </summary>
    public void GetSnapMissions(string campaignID, Action<List<mSnapCampaignDetail>> next)
        => Ask(() => ApiService.GetSnapMissions(campaignID), list => next(snapCampaignDetails[campaignID] = list));

    /// <summary>The pictures go up side by side and keep their order. One that fails is sent again alone; the form waits for all.</summary>
    public void SubmitSnapMission(string campaignID, string snapMissionID, List<Picture> images, JsonObject body,
        Action<List<mSnapCampaignDetail>> next)
    {
        // One place for each picture, null until its address is here. The index keeps the order,
        // whichever upload ends first.
        var addresses = new string?[images.Count];
        foreach (var (i, image) in images.Index()) UploadImage(image, address =>
        {
            addresses[i] = address;
            // With three pictures and only the third done, the array is null, null, address, and
            // nothing is sent. The upload that fills the last gap submits the form.
            if (!addresses.Contains(null)) Submit();
        }, "snapCampaign");
        // Without pictures no upload calls back, so the form has to be sent from here.
        if (images.Count == 0) Submit();

        // No null is left by now; OfType only turns the array into one of non-null strings.
        void Submit() => AskOnce(snapMissionID, () => ApiService.SubmitSnapMission(snapMissionID, [.. addresses.OfType<string>()], body),
            () => ShowSnapMissions(campaignID, next));
    }

    /// <summary>
    /// Reads the cache after the refresh. If the new list was refused, next gets the one held
    /// before, or an empty one.
    /// </summary>
    void ShowSnapMissions(string campaignID, Action<List<mSnapCampaignDetail>> next)
        => Refresh(() => next(snapCampaignDetails.GetValueOrDefault(campaignID) ?? []), () => FreshSnapMissions(campaignID));

    /// <param name="missionID">Of the campaign, whose missions are new afterwards.</param>
    public void ResetSnapMission(string missionID, string snapMissionID, Action<List<mSnapCampaignDetail>> next)
        => Ask(() => ApiService.ResetSnapMission(snapMissionID), () => ShowSnapMissions(missionID, next));
    public void SnapCheckIn(string snapCheckinID, double latitude, double longitude, string? imageURL, bool saved,
        Action<mEndGameResult> next)
        => AskOnce(snapCheckinID, () => ApiService.SnapCheckIn(snapCheckinID, latitude, longitude, imageURL, saved),
            result => AfterAdventure(result, next));

    // ---- merchants

    public bool isLinkedMerchant(string merchantName) => getPlayerMembership(merchantName) is not null;
    /// <summary>
    /// Goes by the merchant's name, not its ID, and gives null while no memberships are loaded.
    /// </summary>
    public mPlayerMembership? getPlayerMembership(string merchantName)
        => memberships?.Find(membership => membership.data?.name == merchantName);
    public void LinkMembership(string merchantName, string loginName, string password, Action next)
        => AskOnce((merchantName, loginName, password), () => ApiService.LinkMembership(merchantName, loginName, password),
            () => Refresh(next, FreshPlayer));
    public void Referral(string valueFieldName, string value, string? displayID, string merchantName, Action next)
        => AskOnce((merchantName, value), () => ApiService.Referral(valueFieldName, value, displayID, merchantName),
            () => Refresh(next, FreshPlayer));

    /// <summary>
    /// Merchant "m1" and record "visit" give "m1_visit". Readers and writers of linkedMerchants
    /// must build the key here, or they miss each other's entries.
    /// </summary>
    static string RecordKey(string merchantID, string recordName) => $"{merchantID}_{recordName}";

    public void SetMerchantRecord(string merchantID, string recordName, string info, Action<mReward?> callback)
        => AskOnce((merchantID, recordName, info), () => ApiService.SetMerchantRecord(merchantID, recordName, info), reward =>
        {
            // From here on IslinkedMerchant answers true for this record without asking, even if
            // it had remembered false.
            linkedMerchants[RecordKey(merchantID, recordName)] = true;
            // Only a reward with an ID is worth a refresh. Otherwise the callback gets null at
            // once, even if a reward object came.
            if (reward?.rewardID.NotEmpty() == true) Refresh(() => callback(reward), FreshWhole);
            else callback(null);
        });

    /// <summary>
    /// Asks on each call and neither reads nor fills linkedMerchants; IslinkedMerchant does that
    /// around it.
    /// </summary>
    public void GetMerchantsRecord(string merchantID, string recordName, Action<bool> callback)
        => Ask(() => ApiService.GetMerchantsRecord(merchantID, recordName), reply => callback(reply.record.valid));

    /// <summary>Asks the server once for each record, then remembers the answer.</summary>
    public void IslinkedMerchant(string merchantID, string recordName, Action<bool> callback)
    {
        // This is about one record of a merchant ID, whereas isLinkedMerchant looks for a
        // membership by merchant name.
        var key = RecordKey(merchantID, recordName);
        if (linkedMerchants.TryGetValue(key, out var known))
        {
            callback(known);
            return;
        }
        Cover.Over<bool>(next => GetMerchantsRecord(merchantID, recordName, next), valid =>
        {
            // A false is remembered as well, so a record set elsewhere is not noticed through this
            // method while the entry stands.
            linkedMerchants[key] = valid;
            callback(valid);
        });
    }

    // ---- the vote

    public List<mPlayerItem> GetVarloTickets() => inventory.FindAll(item => item.data?.type == Item.Type.rhqej4201);
    /// <summary>A vote whose end nobody can read is over.</summary>
    public static bool IsVarloExpired()
        => !HasInstance || Instance.gameConfigs?.varlo is not { } varlo
            || !DateTime.TryParse(varlo.settings.expiryDate, CultureInfo.InvariantCulture, out var expiry)
            || Common.GetCurrentTime() > expiry;
    /// <summary>
    /// False also while varloVoteData is not loaded; GetVarloUserInfo or the refresh after
    /// VoteVarlo fills it.
    /// </summary>
    public static bool IsVarloVoted() => HasInstance && Instance.varloVoteData?.votes is { Count: > 0 };

    public void GetVarloUserInfo(Action next) => Ask(ApiService.GetVarloUserInfo, data =>
    {
        varloVoteData = data;
        next();
    });

    public void VoteVarlo(string merchantID, string recordName, List<mPlayerItem> selectedItems, string firstName, string lastName,
        string email, string phone, bool optIn, bool promoOptIn, Action next)
        => AskOnce((merchantID, recordName),
            () => ApiService.VoteVarlo(merchantID, recordName, selectedItems, firstName, lastName, email, phone, optIn, promoOptIn),
            () => Refresh(next, FreshVote));
}
