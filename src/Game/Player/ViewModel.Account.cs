/*
 * Signs players in, creates and changes their accounts, and sends pictures, phone codes, password
 * resets, tutorial levels and records. Methods hand a request of ApiService to Ask or AskOnce and
 * go on in a callback, so code that needs the result belongs in next. Replies to signing in and
 * creating a player pass through HandleAuthData before anything reads player. Profile changes,
 * linkages and a confirmed phone code end in Refresh with FreshPlayer, and next is handed on to
 * it.
 */
namespace Streetlore;

// Signing in, and what belongs to the account.
partial class ViewModel
{
    /// <param name="onError">When the player has read why they are not known any more.</param>
    public void Auth(Action next, Action? onError = null) => Ask(ApiService.Auth, auth =>
    {
        // Has to come first: the lines below read the player that this reply brings.
        HandleAuthData(auth, handleToken: true, updateMapTreasureData: false);
        if (player?.name.NotEmpty() == true)
        {
            // The empty callback means that signing in does not wait for the token to arrive.
            UpdatePushToken(() => { });
            // The player's id is part of the name, so players who share a device keep separate
            // lists. OnLogout does not list this name among those it deletes.
            playedZoneKeys = [.. StorageService.GetString(StorageService.playedZoneKeysKey + player._id)!.Split(',')];
        }
        next();
    }, onError: onError);

    /// <summary>What a provider has confirmed opens an account once.</summary>
    public void Login(string type, string id, string? password, Action next, string? apiUrl = null)
        => AskOnce((type, id), () => ApiService.Login(type, id, password, apiUrl), auth =>
        {
            HandleAuthData(auth, handleToken: true, updateMapTreasureData: false);
            // Reported only for a player who has a name already; a nameless one goes on to next
            // unreported.
            if (player?.name.NotEmpty() == true) AnalyticsService.Login(type);
            next();
        });

    /// <summary>Without type, e-mail and password it makes a guest.</summary>
    public void Register(string? type, string? email, string? password, Action next)
        => AskOnce((type, email), () => ApiService.Register(type, email, password), auth =>
        {
            // Comes before the refresh, so that the tokens of the new account are handled by the
            // time its player is asked for.
            HandleAuthData(auth, handleToken: true, updateMapTreasureData: false);
            Refresh(next, FreshPlayer);
        });

    public void CreatePlayer(string name, bool isMan, Picture? profileImage, Action next, Action? onError = null)
    {
        // A picture needs two requests, since the player is created with the address that the
        // upload returns. Retrying the second one starts the whole method again, upload included.
        if (profileImage is not null)
            UploadImage(profileImage, address => Ask(() => ApiService.CreatePlayer(name, isMan, address), Created,
                retry: () => CreatePlayer(name, isMan, profileImage, next, onError), onError: onError), "profiles");
        else Ask(() => ApiService.CreatePlayer(name, isMan, null), auth =>
        {
            // The first link in this order names the way of registering: a player linked by both
            // email and Google counts as "email", one without any as "guest". Without linkages
            // nothing is reported.
            if (auth.player?.linkages is { } links)
                AnalyticsService.Register(links.IsLinkedEmail ? "email" : links.IsLinkedFacebook ? "facebook"
                    : links.IsLinkedGoogle ? "google" : links.IsLinkedApple ? "apple" : "guest");
            Created(auth);
        }, onError: onError);

        void Created(mAuth auth)
        {
            // Unlike the sign-in methods, it leaves the tokens of the session alone.
            HandleAuthData(auth, handleToken: false, updateMapTreasureData: false);
            next();
        }
    }

    /// <summary>The whole player anew, with the fan clubs: callers go on when all of it is there.</summary>
    public void GetPlayer(Action next, bool getUserCatalogs, Action? onFailure = null) => Ask(AskForPlayer, auth =>
    {
        TakePlayer(auth);
        // Waits for the fan clubs before next, because callers rely on having both.
        GetSuperFans(() =>
        {
            // Only started here: next does not wait for the catalogs, so callers must not count on
            // them yet.
            if (getUserCatalogs) GetUserCatalogs(() => { });
            next();
        });
    }, onFailure: onFailure);

    // ---- the profile

    public void UploadImage(Picture texture, Action<string> next, string path)
    {
        // Resized outside the request, so that asking again sends the same picture without
        // shrinking it anew.
        var picture = ForUpload(texture);
        Ask(() => ApiService.UploadImage(picture, path), next);
    }

    /// <summary>What a camera takes is larger than the server wants.</summary>
    static Picture ForUpload(Picture texture)
    {
        const float MostPixels = 1600;
        // The limit is for the longer side, not for the number of pixels. 4000 by 3000 gives 0.4
        // and becomes 1600 by 1200; 800 by 600 gives 2 and stays as it is, since nothing is
        // enlarged.
        var factor = MostPixels / MathF.Max(texture.width, texture.height);
        return factor >= 1 ? texture : texture.ResizeTexture2D((int)(texture.width * factor), (int)(texture.height * factor));
    }

    public void UpdateProfile(string? name, Picture? profileImage, Action next)
    {
        // The cast picks the overload that takes an address; a bare null would fit both and not
        // compile.
        if (profileImage is null) UpdateProfile(name, (string?)null, next);
        else UploadImage(profileImage, address => UpdateProfile(name, address, next), "profiles");
    }

    public void UpdateProfile(string? name, string? profileImage, Action next)
        => Ask(() => ApiService.UpdateProfile(name, profileImage), () => Refresh(next, FreshPlayer));
    public void RemoveProfile(Action next) => Ask(ApiService.RemoveProfile, () => Refresh(next, FreshPlayer));

    /// <summary>
    /// The password is part of what identifies the request, so another try with a corrected one
    /// counts as a new request.
    /// </summary>
    public void Linkage(string type, string email, string? password, Action next)
        => AskOnce((type, email, password), () => ApiService.Linkage(type, email, password), () =>
        {
            AnalyticsService.Linkage(type);
            Refresh(next, FreshPlayer);
        });

    public void UpdatePushToken(Action next)
    {
        // Without a token, as on a desktop, there is nothing to send, but next still runs so that
        // callers can go on.
        if (NotificationService.token.IsEmpty()) next();
        else Ask(() => ApiService.UpdatePushToken(NotificationService.token), next);
    }

    public void RequestOtp(string phone, string? hkid, Action next) => Ask(() => ApiService.RequestOtp(phone, hkid), next);
    /// <summary>Sent again after a lost answer, the same code still counts once.</summary>
    public void VerifyOtp(string code, string? hkid, Action next)
        => AskOnce(code, () => ApiService.VerifyOtp(code, hkid), () => Refresh(next, FreshPlayer));
    /// <summary>
    /// Asks the server and nothing more; clearing what this device holds is left to next.
    /// </summary>
    public void DeleteAccount(Action next) => Ask(ApiService.DeleteAccount, next);

    // ---- a forgotten password: "retry" goes back to the screen, where the player may type something else

    void Recover<T>(Func<Task<T>> request, Action<T> next, Action onError)
    {
        // Both ways out below have to hide this again, or it stays over the screen.
        LoadingUI.Instance.Show(0.3f);
        Ask(request, reply =>
        {
            // Runs before the hiding, so that the loading screen still covers whatever next opens.
            next(reply);
            LoadingUI.Here?.Hide(0.3f);
        }, retry: () =>
        {
            onError();
            LoadingUI.Here?.Hide(0.3f);
        });
    }

    public void GetForgetPasswordVerificationCode(string email, Action<mSendForgetPasswordVerificationCodeResponse> next, Action onError)
        => Recover(() => ApiService.SendForgetPasswordVerificationCode(email), next, onError);
    public void VerifyForgetPasswordOTPAndEmail(string email, string code,
        Action<mVerifyForgetPasswordOTPAndEmailResponse> next, Action onError)
        => Recover(() => ApiService.VerifyForgetPasswordOTPAndEmail(email, code), next, onError);
    public void ResetForgetPassword(string email, string code, string password, Action<mResetForgetPasswordResponse> next, Action onError)
        => Recover(() => ApiService.ResetForgetPassword(email, code, password), next, onError);

    // ---- tutorials and records

    /// <summary>Here at once, at the server a little later.</summary>
    public void UpdateTutorialData(JsonObject dict)
    {
        // Merges level by level: screens that dict does not name keep theirs. Without a player
        // only the server is told.
        if (player is not null) foreach (var (screen, level) in dict) (player.tutorialData ??= [])[screen] = level;
        Ask(() => ApiService.UpdateTutorialData(dict), () => { });
    }

    /// <summary>
    /// Goes through the same merge, so levels of screens other than these four are untouched.
    /// </summary>
    public void SkipTutorialAsync()
        => UpdateTutorialData(new() { ["CenterUI"] = 2, ["NewBattleResultUI"] = 1, ["MapUI"] = 1, ["AdventureHereUI"] = 1 });

    /// <summary>
    /// Merchant, name and value identify the record; recordData is sent along but takes no part in
    /// that.
    /// </summary>
    public void SavePlayerRecord(string merchantID, string recordName, string recordVal, JsonObject? recordData, Action next)
        => AskOnce((merchantID, recordName, recordVal),
            () => ApiService.SavePlayerRecord(merchantID, recordName, recordVal, recordData), next);
    public void GetPlayerRecord(string merchantID, string recordName, Action<List<mPlayerRecord>> next)
        => Ask(() => ApiService.GetPlayerRecord(merchantID, recordName), next);
}
