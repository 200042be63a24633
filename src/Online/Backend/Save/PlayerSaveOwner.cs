using DorvoBrumo.Backend.Auth;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Whose progress this device holds. A login can change the account; at the next connect the progress moves along to one that was
/// just created for this device, and is kept out of any other.
/// </summary>
sealed class PlayerSaveOwner(PlayerSaveService save, PlayerSaveStore store)
{
    /// <summary>Joined here, since features ask for the owner in each frame.</summary>
    const string StoredUidKey = GlobalSave.PrivatePrefix + PlayerSaveStore.OwnerNote;

    /// <summary>The server has made the account for this device. What is written now is in its first save.</summary>
    public event Action? AccountCreated;

    /// <summary>
    /// The account that the device's progress belongs to. After a login that is still the one before until the connect, unless the
    /// new one inherits the progress.
    /// </summary>
    public static string Id => StoredUid is { Length: > 0 } owner && !IsNewAccount ? owner : BackendService.StoredPlayerId;

    /// <summary>The account that the layers in use belong to; empty before the first connect.</summary>
    public static string StoredUid => GlobalSave.ReadString(StoredUidKey) ?? "";

    /// <summary>A login has led to another account, which doesn't inherit the progress.</summary>
    public static bool IsReplaced => CurrentUid() != null && !IsSignedIn && !IsNewAccount;

    /// <summary>The progress may be sent to the account that is signed in.</summary>
    public static bool IsSignedIn => CurrentUid() is { } uid && (StoredUid.Length == 0 || StoredUid == uid);

    static BackendService Backend => BackendService.Instance;

    /// <summary>The server has just made the account for this device. That is known also at the next start, before the login.</summary>
    static bool IsNewAccount =>
        Backend.Auth is { Mode: not BackendAuthMode.Legacy, CreatedThisLaunchPlayerId: { } created } && created == CurrentUid();

    /// <summary>The account that is signed in; null before the first login.</summary>
    public static string? CurrentUid() => BackendService.StoredPlayerId is { Length: > 0 } id ? id : null;

    /// <summary>Gives the progress to the account that is signed in. It may have been created for this device just now.</summary>
    public void EnsureBagOwner()
    {
        if (CurrentUid() is not { } uid) return;
        if (StoredUid != uid) ChangeBagOwner(StoredUid, uid);
        ForgetCreatedPlayerAsync().Forget();
    }

    /// <summary>What the server doesn't have yet waits until the account is played again.</summary>
    public void SetAside()
    {
        if (StoredUid is not { Length: > 0 } owner) return;
        if (owner == Backend.Auth?.DeletedPlayerId) store.DropAside(owner);
        else if (save.HasPendingUpdates && !save.IsSwitchResetPending) store.SetAside(owner);
    }

    void ChangeBagOwner(string owner, string uid)
    {
        bool isNew = IsNewAccount;
        if (owner.Length > 0) MoveToNewAccount(owner, uid);
        PlayerSaveStore.WriteNote(PlayerSaveStore.OwnerNote, uid);
        if (isNew) Listeners.Notify(AccountCreated);
    }

    /// <summary>Not before the disk has the new owner: the next start would take the progress for another account's.</summary>
    static async Promise ForgetCreatedPlayerAsync()
    {
        if (await GlobalSave.SaveToDiskAsync()) Backend.Auth?.ForgetCreatedPlayer();
    }

    void MoveToNewAccount(string owner, string uid)
    {
        Log.Warning($"[PlayerSaveService] Player save bag belongs to {owner}, but this launch created {uid}: "
            + "keeping the local progress for the new account.");
        // If the old account is only out of this device's reach, its player may sign in to it again.
        SetAside();
        // Until a reset, changes belong to the state that it will replace.
        if (save.IsSwitchResetPending) store.Engine.ClearPendingUpdates();
        store.Engine.MoveToNewAccount();
        store.PersistAll();
    }
}
