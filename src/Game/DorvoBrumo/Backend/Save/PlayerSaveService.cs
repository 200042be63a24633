using Engine.Device;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Keeps the player's progress in the cloud: every value that is written with <see cref="ConfigFlags.Sync"/>. Changes gather in a
/// journal, which goes to the server when there is one; where the server holds a newer save, that replaces the device's.
/// </summary>
public sealed partial class PlayerSaveService : Service<PlayerSaveService>
{
    PlayerSaveStore m_store = null!;
    PlayerSaveEngine m_engine = new();
    Func<bool> m_persistChangedJournal = null!;
    bool m_isJournalChanged;
    bool m_isJournalStuck;
    bool m_isSaveDue;

    /// <summary>Logs values that can't be read, and writes that are refused during a reset.</summary>
    [Authored] public bool EnableLogs { get; set; } = true;

    /// <summary>Logs every write, and every read that gives something new.</summary>
    [Authored] public bool EnableKeyLogs { get; set; }

    /// <summary>Changes are kept but never sent.</summary>
    [Authored] public bool EnableReadOnlyMode { get; set; }

    /// <summary>Before the variables, which read through it.</summary>
    public override int ExecutionOrder => -100_010;

    /// <summary>This build must be updated: until the program ends nothing is written, sent or reset.</summary>
    public bool IsLockedForForcedUpdate { get; private set; }

    public bool HasPendingUpdates => PendingUpdateCount > 0;

    public int PendingUpdateCount => m_engine.Journal.Data.Count + m_engine.Journal.DeletedKeys.Count
        + (m_engine.Sent is { } sent ? sent.Data.Count + sent.DeletedKeys.Count : 0);

    /// <summary>The zero date while no save of the server is known.</summary>
    public DateTime LocalSaveTimestamp => m_engine.Save.Timestamp;

    public int LocalSaveKeyCount => m_engine.Save.Data.Count;

    /// <summary>A newer build has written the save.</summary>
    public bool BaseSaveUpdateRequired => m_engine.Save.UpdateRequired;

    static BackendService Backend => BackendService.Instance;

    public override void OnCreate()
    {
        base.OnCreate();
        m_persistChangedJournal = PersistChangedJournal;
        m_store = new PlayerSaveStore();
        var journal = m_store.ReadJournal();
        m_engine = new PlayerSaveEngine(m_store.ReadSave(), journal, m_store.ReadSent(), OnConversionFailed);
        if (journal != null && journal != m_engine.Journal) PersistJournal();
        Config.AddRepo(new PlayerSaveConfigRepository(this));
        IsSwitchResetPending = Preferences.GetInt(SwitchResetPendingKey) == 1;
        SeedExistingInstall();
        Backend.Connected += StartFlush;
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (IsSwitchResetPending) Fire(FinishResetAtStartAsync());
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        CountDownToFlush();
    }

    public override void OnLateUpdate()
    {
        if (!m_isSaveDue) return;
        m_isSaveDue = false;
        GlobalSave.SaveToDisk();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (!hasFocus) StartFlush();
    }

    /// <summary>Whether the save that was agreed with the server holds the key, whatever has changed since.</summary>
    public bool BagHas(string key) => m_engine.Save.Data.ContainsKey(PlayerSaveEngine.MapKey(key));

    public void LockForForcedUpdate(string reason)
    {
        if (IsLockedForForcedUpdate) return;
        IsLockedForForcedUpdate = true;
        Log.Warning($"[PlayerSaveService] Player save locked for the forced update ({reason}): no saves, flushes or resets from "
            + "this build.");
    }

    static string? CurrentUid() => BackendService.StoredPlayerId is { Length: > 0 } id ? id : null;

    static string Iso(DateTime? time) => time is { Ticks: > 0 } known ? known.ToString("O") : "none";

    static void StorePreference(string key, string? value)
    {
        if (value == null) Preferences.Delete(key);
        else Preferences.SetText(key, value);
        Preferences.Save();
    }

    /// <summary>
    /// The journal is stored once a frame, always before the disk save: its values override those on disk, so an older journal
    /// would undo half of an atomic save step.
    /// </summary>
    void OnJournalChanged()
    {
        m_isJournalChanged = m_isSaveDue = true;
        GlobalSave.CurrentFile.PrecedeNextSave(m_persistChangedJournal);
        m_flushTimer = FlushDebounceSeconds;
    }

    /// <summary>False on a full disk, say. Then the disk save waits as well, since the older journal would hide half of it.</summary>
    bool PersistChangedJournal()
    {
        try
        {
            if (m_isJournalChanged) PersistJournal();
            m_isJournalStuck = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (!m_isJournalStuck)
                Log.Exception(new IOException(
                    "[PlayerSaveService] The journal can't be stored; it is tried again with the next save.", e));
            m_isJournalStuck = true;
        }

        return !m_isJournalStuck;
    }

    void PersistSave() => m_store.WriteSave(m_engine.Save);

    void PersistSent() => m_store.WriteSent(m_engine.Sent);

    void PersistJournal()
    {
        m_store.WriteJournal(m_engine.Journal);
        m_isJournalChanged = false;
    }

    /// <summary>
    /// The changes are written first: after a kill in between, they must not sit on top of a save they weren't made for.
    /// </summary>
    void PersistAll()
    {
        PersistJournal();
        PersistSent();
        PersistSave();
    }

    void Fire(Task task) => _ = WatchAsync(task);

    async Task WatchAsync(Task task)
    {
        try { await task; }
        catch (Exception e) { Log.Warning("[PlayerSaveService] Player-save task failed: " + e.GetBaseException().Message); }
    }

    /// <summary>One step that fails is logged and doesn't stop the others.</summary>
    void Guard(string failure, Action step)
    {
        try { step(); }
        catch (Exception e) { Log.Exception(new InvalidOperationException($"[PlayerSaveService] {failure}", e)); }
    }
}
