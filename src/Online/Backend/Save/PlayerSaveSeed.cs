using DorvoBrumo.Backend.Auth;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Takes progress that only the disk holds into the journal: that from before the cloud save, and all of it when the server has lost
/// its copy.
/// </summary>
sealed class PlayerSaveSeed(PlayerSaveService save, PlayerSaveStore store, SyncedSettings synced)
{
    readonly PlayerSaveEngine m_engine = store.Engine;
    bool m_reinstallHandled;

    /// <summary>Values from the disk are in the journal, and the server hasn't taken them yet.</summary>
    public static bool IsPending => PlayerSaveStore.ReadNote(PlayerSaveStore.SeedPendingNote) != null;

    public static void ClearPending() => PlayerSaveStore.WriteNote(PlayerSaveStore.SeedPendingNote, null);

    public void SeedExistingInstall()
    {
        if (PlayerSaveStore.ReadNote(PlayerSaveStore.SeedNote) != null) return;
        if (SeedFromDisk()) PlayerSaveStore.WriteNote(PlayerSaveStore.SeedPendingNote, "1");
        PlayerSaveStore.WriteNote(PlayerSaveStore.SeedNote, "1");
    }

    /// <summary>Returns whether anything was copied.</summary>
    public bool SeedFromDisk()
    {
        var missing = synced.List().FindAll(key => GlobalSave.HasKey(key) && !m_engine.IsInSaveOrJournal(key));
        foreach (string key in missing) save.Save(key, GlobalSave.ReadString(key));
        return missing.Count > 0;
    }

    /// <summary>What a fresh install has written so far must not compete with the account's save.</summary>
    public void HandleReinstallBeforeFirstConnect()
    {
        if (m_reinstallHandled) return;
        m_reinstallHandled = true;
        bool isReinstall = BackendService.Instance.Auth is { Mode: BackendAuthMode.Backend } auth
            ? auth.RestoredWithoutLocalData
            : BackendAuth.Firebase is { RetainedUserWithoutLocalData: true };
        if (!isReinstall || m_engine.HasSynced || m_engine.Sent != null) return;

        Log.Message("[PlayerSaveService] Reinstall of a retained identity: discarding fresh-install seed/journal "
            + "so the cloud save is restored wholesale.");
        ClearPending();
        m_engine.ClearPendingUpdates();
        store.PersistAll();
    }
}
