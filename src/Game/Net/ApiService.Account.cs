/*
 * Wraps the requests for accounts, start-up data, passwords and pictures in static methods. Each
 * hands Ask or AskWithoutRefresh a verb with a path, the fields as pairs of name and value and,
 * where a result is wanted, a parser for the answer; pictures go through UploadImage instead. Some
 * field names end in "?", which is part of the string passed on and differs between similar calls,
 * so keep it when editing. Resetting a password takes three calls in order: request, verify,
 * update.
 */
namespace Streetlore;

// Accounts, sessions, and what the game asks for when it starts.
partial class ApiService
{
    public static Task<mAuth> Register(string? type, string? id, string? password)
        => Ask("post /qimapi/register", mAuth.Parse, ("type?", type), ("handle?", id), ("password?", password));
    public static Task<mAuth> CreatePlayer(string name, bool isMan, string? profileImage)
        => Ask("post /qimapi/createPlayer", mAuth.Parse, ("name", name), ("gender", isMan ? "male" : "female"),
            ("profileImage", profileImage));
    /// <summary>
    /// Posts to the same path as Auth, which sends no fields. An apiUrl given here is passed on for
    /// this one call; without it, null is passed.
    /// </summary>
    public static Task<mAuth> Login(string? type, string? id, string? password, string? apiUrl = null)
        => AskWithoutRefresh("post /qimapi/login", mAuth.Parse, [("type", type), ("handle", id), ("password?", password)], apiUrl);
    /// <summary>Signs in again with the token that is known.</summary>
    public static Task<mAuth> Auth() => Ask("post /qimapi/login", mAuth.Parse);
    public static Task<mAuth> GetPlayer() => Ask("get /players/profile", mAuth.Parse);

    public static Task<mServerTime> GetServerTime() => Ask("get /utility/now", mServerTime.Parse);
    /// <summary>There is so much of it that reading it would hold up the picture.</summary>
    public static async Task<mGameData> GetGameData(string gameDataVersion)
    {
        // The lambda returns the answer as it is, so that parsing can be left to the next step.
        var data = await AskWithoutRefresh("get /qimapi/gameData?GAME_DATA_VERSION=" + Escape(gameDataVersion), data => data, []);
        // Parsing runs on the thread pool, so mGameData.Parse must not touch what belongs to the
        // main thread. A failure in it still reaches the caller through the await.
        return await Task.Run(() => mGameData.Parse(data));
    }
    /// <summary>
    /// The answer has to be a list at its top level; null or anything else throws a ParseException.
    /// </summary>
    public static async Task<List<mAppConfig>> GetAppConfigs()
        => mAppConfig.ParseAll(await Ask("get /qimapi/appConfig", [], true) as JsonList
            ?? throw new ParseException("The app configuration should be a list."));
    /// <summary>
    /// The list is taken from under gameConfigs and returned as raw JSON, for the caller to read.
    /// </summary>
    public static Task<JsonList> GetGameConfigs()
        => AskWithoutRefresh("get /game/gameConfig?client=true", result => Need(result, "gameConfigs") as JsonList
            ?? throw new ParseException("The game configuration should be a list."), []);

    public static Task UpdateProfile(string? name, string? profileImage)
        => Ask("put /players/editProfile", ("name?", name), ("profileImage?", profileImage));
    /// <summary>
    /// Uses the address of UpdateProfile; the flag is what asks for removal.
    /// </summary>
    public static Task RemoveProfile() => Ask("put /players/editProfile", ("removeProfileImg", true));
    public static Task Linkage(string? type, string? id, string? password)
        => Ask("post /qimapi/link", ("type?", type), ("handle?", id), ("password?", password));
    public static Task UpdatePushToken(string token) => Ask("post /qimapi/updatePushToken", ("pushToken", token));
    public static Task RequestOtp(string phone, string? hkid) => Ask("post /qimapi/verify", ("phone", phone), ("hkid?", hkid));
    /// <summary>
    /// Comes after RequestOtp. The phone number is not sent again, only the code and the hkid.
    /// </summary>
    public static Task VerifyOtp(string code, string? hkid) => Ask("post /qimapi/otp", ("code", code), ("hkid?", hkid));
    public static Task DeleteAccount() => Ask("post /qimapi/disableAccount");

    public static Task<mSendForgetPasswordVerificationCodeResponse> SendForgetPasswordVerificationCode(string email)
        => Ask("post /reset-password/request", mSendForgetPasswordVerificationCodeResponse.Parse, ("email", email));
    public static Task<mVerifyForgetPasswordOTPAndEmailResponse> VerifyForgetPasswordOTPAndEmail(string email, string code)
        => Ask("post /reset-password/verify", mVerifyForgetPasswordOTPAndEmailResponse.Parse, ("email", email), ("code", code));
    /// <summary>
    /// Email and code are sent once more along with the new password, so the caller has to keep
    /// both from the earlier steps.
    /// </summary>
    public static Task<mResetForgetPasswordResponse> ResetForgetPassword(string email, string code, string password)
        => Ask("post /reset-password/update", mResetForgetPasswordResponse.Parse, ("email", email), ("code", code), ("password", password));

    public static Task UpdateTutorialData(JsonObject dict) => Ask("post /qimapi/updatePlayerTutorialLevel", ("tutorialData", dict));
    public static Task SavePlayerRecord(string merchantID, string recordName, string recordVal, JsonObject? recordData)
        => Ask("post /merchants/savePlayerRecord", ("merchantID", merchantID), ("recordName", recordName), ("recordVal", recordVal),
            ("recordData", recordData));
    /// <summary>
    /// Both values are escaped, since a raw &amp; in one of them would start another query
    /// parameter.
    /// </summary>
    public static Task<List<mPlayerRecord>> GetPlayerRecord(string merchantID, string recordName)
        => Ask($"get /merchants/playerRecords?merchantID={Escape(merchantID)}&recordName={Escape(recordName)}",
            List("records", mBaseModel.ParseMany<mPlayerRecord>));

    /// <summary>Sends a picture while <paramref name="obj"/> lives, and hands over its address.</summary>
    public static void UploadImage(Behaviour obj, Picture texture, string? path, Action<string> onSuccess)
        => obj.StartRoutine(UploadImage(apiUrl, "/upload", userToken, texture, path, onSuccess));
    /// <summary>
    /// Address and token are read when this is called, so a login made during the upload does not
    /// change them for it.
    /// </summary>
    public static Task<string> UploadImage(Picture texture, string? path) => UploadImage(apiUrl, "/upload", userToken, texture, path);
}
