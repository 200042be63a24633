using DorvoBrumo.Backend.Auth;
using Engine.Device;

namespace DorvoBrumo.Backend.Save;

/// <summary>Tracks which account the progress belongs to, and seeds the cloud save with progress that was only on disk.</summary>
public sealed partial class PlayerSaveService
{
    const string SeedKey = "player_save_seed_v1";
    const string SeedPendingKey = "player_save_seed_pending";
    const string OwnerUidKey = "player_save_owner_uid";

    /// <summary>
    /// The settings that are progress, besides those that services declare: copied from the disk when seeding, and replaced on the
    /// disk by a reset.
    /// </summary>
    [Authored] public List<string> SyncedKeys { get; set; } = [];

    /// <summary>Keys with these prefixes are progress too.</summary>
    [Authored] public List<string> SyncedPrefixes { get; set; } = [];

    static string OwnerUid => Preferences.GetText(OwnerUidKey);

    /// <summary>Values from the disk are in the journal, and the server hasn't taken them yet.</summary>
    static bool IsSeedPending => Preferences.GetInt(SeedPendingKey) == 1;

    static IEnumerable<Variable> Variables => VariableService.Instance.Variables;

    IEnumerable<string> NamedKeys => SyncedKeys
        .Concat(ServiceLoader.Instance!.Managers.OfType<ISyncedSettings>().SelectMany(static service => service.SyncedKeys))
        .Concat(Variables.Where(each => each.IsSynced).Select(each => each.ConfigName));

    public static bool IsSyncedKey(string? key) =>
        !string.IsNullOrEmpty(key) && PlayerSaveEngine.UnmapKey(key) is var local
        && (Instance.HasSyncedPrefix(local) || Instance.NamedKeys.Contains(local));

    static void ClearSeedPending() => StorePreference(SeedPendingKey, null);

    bool HasSyncedPrefix(string key) => SyncedPrefixes.Exists(prefix => key.StartsWith(prefix, StringComparison.Ordinal));

    /// <summary>The listed keys, plus the keys on disk or in the save that have a synced prefix.</summary>
    List<string> ListSyncedKeys()
    {
        var held = m_engine.Save.Data.Keys.ToList();
        GlobalSave.GetKeys(held);
        return [.. NamedKeys.Union(held.Where(HasSyncedPrefix))];
    }

    void SeedExistingInstall()
    {
        if (Preferences.Has(SeedKey)) return;
        if (SeedFromDisk()) Preferences.SetInt(SeedPendingKey, 1);
        Preferences.SetInt(SeedKey, 1);
    }

    /// <summary>Returns whether anything was copied.</summary>
    bool SeedFromDisk()
    {
        var missing = ListSyncedKeys().FindAll(key => GlobalSave.HasKey(key) && !m_engine.IsInSaveOrJournal(key));
        foreach (string key in missing) Save(key, GlobalSave.ReadString(key));
        PersistChangedJournal();
        return missing.Count > 0;
    }

    /// <summary>Keeps one account's progress out of another, unless that account was just created for this device.</summary>
    void EnsureBagOwner()
    {
        if (CurrentUid() is not { } uid) return;
        var auth = Backend.Auth;
        string owner = OwnerUid;
        if (owner.Length > 0 && owner != uid)
        {
            bool isNew = auth is { Mode: BackendAuthMode.Backend } && auth.CreatedThisLaunchPlayerId == uid;
            if (isNew && !IsSwitchResetPending) KeepRestoredDiskForNewAccount(owner, uid);
            else DiscardBag(owner, uid);
        }

        StorePreference(OwnerUidKey, uid);
        auth?.ForgetCreatedPlayer();
    }

    void KeepRestoredDiskForNewAccount(string owner, string uid)
    {
        Log.Warning($"[PlayerSaveService] Player save bag belongs to {owner}, but this launch created {uid}: "
            + "keeping the local progress for the new account.");
        m_engine.ClearLocalCaches();
        PersistAll();
        if (SeedFromDisk()) Preferences.SetInt(SeedPendingKey, 1);
    }

    void DiscardBag(string owner, string uid)
    {
        Log.Warning($"[PlayerSaveService] Player save bag belongs to another identity ({owner}); discarding it for {uid}.");
        m_engine.ClearLocalCaches();
        TakeReplacedBag();
    }
}
