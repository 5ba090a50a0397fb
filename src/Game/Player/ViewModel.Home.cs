/*
 * Reads and changes the player's home, sends citizens on tasks and links wallets. Home requests
 * mostly go through AskCovered, which hides the screen until the answer is here, while tasks use
 * AskOnce, so that one press counts once. What changes the player is followed by a Refresh that
 * receives next.
 */
namespace Streetlore;

// The home, the citizens' tasks and wallets.
partial class ViewModel
{
    public void GetBoxHomeProfileData(Action<mBoxHomeRoomData> next) => AskCovered(ApiService.GetBoxHomeProfileData, next);
    public void GetBoxHomeByCode(string roomId, Action<mBoxHomeOtherProfileData> next)
        => AskCovered(() => ApiService.GetBoxHomeByCode(roomId), next);

    /// <summary>
    /// Manages its own cover instead of using AskCovered. The retry runs the whole method, so that
    /// each Hide has its Show; repeating the request alone would hide a cover that was not shown
    /// again.
    /// </summary>
    public void SetBoxHomeFurnitureData(string? roomID, List<mBoxHomeFurnitureData>? data, Action next, Action? onError = null)
    {
        LoadingUI.Instance.Show(1);
        Ask(() => ApiService.SetBoxHomeFurnitureData(roomID, data), () =>
        {
            LoadingUI.Here?.Hide(1);
            Refresh(next, FreshPlayer);
        }, retry: () => SetBoxHomeFurnitureData(roomID, data, next, onError), onError: onError);
    }

    public void SetBoxHomeCitizenData(string? roomID, List<mBoxHomeCitizenData>? data, Action next)
        => AskCovered(() => ApiService.SetBoxHomeCitizenData(roomID, data), () => Refresh(next, FreshPlayer));

    public void AddBoxHomeToAddressBook(string? type, string? data, string? friendID, Action next)
        => AskCovered(() => ApiService.AddBoxHomeToAddressBook(type, data, friendID), next);
    public void RemoveBoxHomeToAddressBook(string? type, string? connectionID, Action next)
        => AskCovered(() => ApiService.RemoveBoxHomeToAddressBook(type, connectionID), next);
    public void GetBoxHomeAddressBook(Action<mBoxOneHomeFdsData> next) => AskCovered(ApiService.GetBoxHomeAddressBook, next);

    // ---- citizens on their way

    /// <summary>Tasks whose time is over and that wait for the player.</summary>
    public int GetFinishedTaskCount() => nftTasks?.Count(task => task.IsInProgress && task.IsDone) ?? 0;
    /// <summary>
    /// Gives an empty text when the configuration is not loaded, the collection has no entry or the
    /// entry has no value.
    /// </summary>
    public string GetCitizenDescription(string? collectionName)
        => gameConfigs?.citizenDescriptions.Find(entry => entry.name == collectionName)?.description.GetValue() ?? "";
    /// <summary>
    /// Items without data are left out, as are those whose data lacks the attribute.
    /// </summary>
    public List<mPlayerItem> GetCitizenTaskItemsFromInventory()
        => inventory.FindAll(item => item.data?.GetAttribute(ItemAttributeKey.citizen_task) is not null);

    public void GetNftTasks(Action next) => Ask(ApiService.GetNftTasks, list =>
    {
        nftTasks = list;
        next();
    });

    /// <param name="items">For each citizen, at the same place, what it takes along.</param>
    public void AssignNftTask(string citizenTaskID, List<mCitizen> citizens, List<List<mItem>> items, Action next)
        => AskOnce(citizenTaskID, () => ApiService.AssignNftTask(citizenTaskID, citizens, items),
            () => Refresh(next, [.. FreshWhole, FreshTasks]));
    /// <summary>
    /// The key is the id of the player's own running task, not the citizenTaskID that AssignNftTask
    /// takes.
    /// </summary>
    public void CompleteNftTask(string playerCitizenTaskID, Action<mNftTaskResult> next)
        => AskOnce(playerCitizenTaskID, () => ApiService.CompleteNftTask(playerCitizenTaskID),
            result => Refresh(() => next(result), [FreshTasks, .. FreshWhole]));

    // ---- wallets

    public void CheckPlayerWallet(Action<mPlayerWalletCheck> next) => Ask(ApiService.CheckPlayerWallet, next);
    /// <summary>
    /// The hash is worked out from the address inside the request, so a second try computes it
    /// anew. The player is refreshed after the server has accepted the link.
    /// </summary>
    public void LinkMetaMask(string address, Action next)
        => Ask(() => ApiService.LinkMetaMask(address, Common.GetHashForWalletAddress(address)), () => Refresh(next, FreshPlayer));
    public void UnlinkMetaMask(string walletId, Action next)
        => Ask(() => ApiService.UnlinkMetaMask(walletId), () => Refresh(next, FreshPlayer));
}
