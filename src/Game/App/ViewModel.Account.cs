/*
 * Sends the account's requests to ApiService and brings the model up to date with the replies.
 * They go through Ask, which gets one callback for the reply and one for a failure; the latter
 * repeats the same call with the same arguments, except in Recover, which leaves it to the screen.
 * Replies about the player are taken in by HandleAuthData, while changes to profile, linkage or
 * phone reload the player through GetPlayer before next runs.
 */
namespace Streetlore;

// Signing in, and what belongs to the account.
partial class ViewModel
{
    public void Auth(Action next) => Ask(ApiService.Auth, auth =>
    {
        // The reply has to be taken in before player is looked at. Only a player with a name gets
        // the push token sent and the zone keys read, which are stored by player id; next does not
        // wait for the token.
        HandleAuthData(auth, true, false);
        if (player?.name.NotEmpty() == true)
        {
            UpdatePushToken(() => { });
            playedZoneKeys = [.. StorageService.GetString(StorageService.playedZoneKeysKey + player._id)!.Split(',')];
        }
        next();
    }, () => Auth(next));

    public void Login(string type, string id, string? password, Action next, string? apiUrl = null) => Ask(() => ApiService.Login(type, id, password, apiUrl), auth =>
    {
        HandleAuthData(auth, true, false);
        if (player?.name.NotEmpty() == true) AnalyticsService.Login(type);
        next();
    }, () => Login(type, id, password, next, apiUrl));

    public void Register(string? type, string? email, string? password, Action next) => Ask(() => ApiService.Register(type, email, password), auth =>
    {
        HandleAuthData(auth, true, false);
        GetPlayer(next, false);
    }, () => Register(type, email, password, next));

    public void CreatePlayer(string name, bool isMan, byte[]? profileImage, Action next)
    {
        void Again() => CreatePlayer(name, isMan, profileImage, next);
        // Upload and creation are one request to Ask, so a repeat uploads the picture again.
        Ask(async () => await ApiService.CreatePlayer(name, isMan, profileImage is null ? null : await ApiService.UploadImage(profileImage, "profiles")), auth =>
        {
            // The first link that fits names the way of registering: with both email and Google
            // linked it is "email", with none of the four "guest".
            if (profileImage is null && auth.player?.linkages is { } links)
                AnalyticsService.Register(links.IsLinkedEmail ? "email" : links.IsLinkedFacebook ? "facebook" : links.IsLinkedGoogle ? "google" : links.IsLinkedApple ? "apple" : "guest");
            HandleAuthData(auth, false, false);
            next();
        }, Again);
    }

    /// <summary>The whole player anew, with what hangs on it: callers go on when all of it is there.</summary>
    public void GetPlayer(Action next, bool getUserCatalogs) => Ask(ApiService.GetPlayer, auth =>
    {
        HandleAuthData(auth, false, true);
        GetSuperFans(() =>
        {
            // Nobody waits for the catalogues: next may run before they are there, but not before
            // the super fans.
            if (getUserCatalogs) GetUserCatalogs(() => { });
            next();
        });
    }, () => GetPlayer(next, getUserCatalogs));

    public void UploadImage(byte[] png, Action<string> next, string path) => Ask(() => ApiService.UploadImage(png, path), next, () => UploadImage(png, next, path));

    public void UpdateProfile(string? name, byte[]? profileImage, Action next)
    {
        // The cast chooses the overload that takes an address, as a bare null would fit both.
        // After an upload, a failed update repeats with the address it has and does not upload
        // again.
        if (profileImage is null) UpdateProfile(name, (string?)null, next);
        else UploadImage(profileImage, address => UpdateProfile(name, address, next), "profiles");
    }

    /// <summary>
    /// Once the change has gone through, a failing reload repeats only GetPlayer, not the change.
    /// </summary>
    public void UpdateProfile(string? name, string? profileImage, Action next) => Ask(() => ApiService.UpdateProfile(name, profileImage), () => GetPlayer(next, false), () => UpdateProfile(name, profileImage, next));
    public void RemoveProfile(Action next) => Ask(ApiService.RemoveProfile, () => GetPlayer(next, false), () => RemoveProfile(next));

    public void Linkage(string type, string email, string? password, Action next) => Ask(() => ApiService.Linkage(type, email, password), () =>
    {
        AnalyticsService.Linkage(type);
        GetPlayer(next, false);
    }, () => Linkage(type, email, password, next));

    public void UpdatePushToken(Action next)
    {
        // Without a token there is nothing to send, and next runs at once.
        if (NotificationService.token.IsEmpty()) next();
        else Ask(() => ApiService.UpdatePushToken(NotificationService.token!), next, () => UpdatePushToken(next));
    }

    public void RequestOtp(string phone, string? hkid, Action next) => Ask(() => ApiService.RequestOtp(phone, hkid), next, () => RequestOtp(phone, hkid, next));
    public void VerifyOtp(string code, string? hkid, Action next) => Ask(() => ApiService.VerifyOtp(code, hkid), () => GetPlayer(next, false), () => VerifyOtp(code, hkid, next));
    public void DeleteAccount(Action next) => Ask(ApiService.DeleteAccount, next, () => DeleteAccount(next));

    // ---- a forgotten password: a failure goes back to the screen, which lets the player try again

    void Recover<T>(Func<Task<T>> request, Action<T> next, Action onError)
    {
        LoadingUI.Instance.Show(1);
        // The loading screen goes on both ways out, and only after the callback has run, so that
        // the screen is already up to date beneath it.
        Ask(request, reply =>
        {
            next(reply);
            LoadingUI.Instance.Hide(1);
        }, () =>
        {
            onError();
            LoadingUI.Instance.Hide(1);
        });
    }

    /// <summary>
    /// Nothing is kept here between the three steps: the screen holds the email and the code and
    /// hands them in again.
    /// </summary>
    public void GetForgetPasswordVerificationCode(string email, Action<mSendForgetPasswordVerificationCodeResponse> next, Action onError) => Recover(() => ApiService.SendForgetPasswordVerificationCode(email), next, onError);
    public void VerifyForgetPasswordOTPAndEmail(string email, string code, Action<mVerifyForgetPasswordOTPAndEmailResponse> next, Action onError) => Recover(() => ApiService.VerifyForgetPasswordOTPAndEmail(email, code), next, onError);
    public void ResetForgetPassword(string email, string code, string password, Action<mResetForgetPasswordResponse> next, Action onError) => Recover(() => ApiService.ResetForgetPassword(email, code, password), next, onError);

    // ---- tutorials and records

    /// <summary>Here at once, at the server a little later.</summary>
    public void UpdateTutorialData(JsonObject dict)
    {
        // Written before the server answers, so that CheckTutorial finds the new level at once:
        // with MapUI at 1 it looks for the lesson "MapUI_1". A repeat writes the same values
        // again.
        if (player is not null) foreach (var (screen, level) in dict) (player.tutorialData ??= [])[screen] = level;
        Ask(() => ApiService.UpdateTutorialData(dict), () => { }, () => UpdateTutorialData(dict));
    }

    /// <summary>
    /// Sets levels instead of adding to them, and leaves screens that are not named here as they
    /// are. There is nothing to await.
    /// </summary>
    public void SkipTutorialAsync() => UpdateTutorialData(new() { ["CenterUI"] = 2, ["NewBattleResultUI"] = 1, ["MapUI"] = 1, ["AdventureHereUI"] = 1 });

    public void SavePlayerRecord(string merchantID, string recordName, string recordVal, JsonObject recordData, Action next)
        => Ask(() => ApiService.SavePlayerRecord(merchantID, recordName, recordVal, recordData), next, () => SavePlayerRecord(merchantID, recordName, recordVal, recordData, next));
    public void GetPlayerRecord(string merchantID, string recordName, Action<List<mPlayerRecord>> next)
        => Ask(() => ApiService.GetPlayerRecord(merchantID, recordName), next, () => GetPlayerRecord(merchantID, recordName, next));
}
