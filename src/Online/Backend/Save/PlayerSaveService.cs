using System.Text.Json;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Keeps the player's progress in the cloud: every value that is written with <see cref="ConfigFlags.Sync"/>. Changes gather in a
/// journal, which goes to the server when there is one; where the server holds a newer save, that replaces the device's.
/// </summary>
public sealed class PlayerSaveService : Service<PlayerSaveService>
{
    internal const string ConnectCursorReason = "connect_cursor";
    internal const string TalvenIdKey = "talven_id";

    /// <summary>The game's time when the save was sent.</summary>
    internal const string TimeKey = "game_time_ms";

    const string RemoteNewerReason = "remote_newer";

    readonly PlayerSaveLog m_log = new();
    readonly PlayerSaveReset m_reset;
    readonly HashSet<string> m_invalidKeysLogged = [];
    PlayerSaveStore m_store = null!;
    PlayerSaveEngine m_engine = new();
    PlayerSaveUpload m_upload = null!;
    SyncedSettings m_synced = null!;
    PlayerSaveSeed m_seed = null!;
    bool m_isClosed;

    public PlayerSaveService() => m_reset = new PlayerSaveReset(this, m_log, OnMirrored, () => Listeners.Notify(ResetCompleted));

    /// <summary>
    /// A save of the server, or of another account, has become the base. The game hasn't read it yet, or goes on with its own on top.
    /// </summary>
    public event Action? RemoteSaveAdopted;

    /// <summary>The game has read the server's save.</summary>
    public event Action? ResetCompleted;

    /// <summary>Logs values that can't be read, and writes that are refused during a reset.</summary>
    [Authored] public bool EnableLogs { get; set; } = true;

    /// <summary>Logs every write, and every read that gives something new.</summary>
    [Authored] public bool EnableKeyLogs { get; set; }

    /// <summary>Changes are kept but never sent.</summary>
    [Authored] public bool EnableReadOnlyMode { get; set; }

    /// <summary>Progress that older versions have saved. It is copied from the disk when seeding, and a reset replaces it.</summary>
    [Authored] public List<string> SyncedKeys { get; set; } = [];

    /// <summary>Keys with these prefixes are progress too.</summary>
    [Authored] public List<string> SyncedPrefixes { get; set; } = [];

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

    /// <summary>
    /// The cloud save was replaced while disk and services still hold the old progress. Nothing is sent until a reset has
    /// completed; this survives a restart.
    /// </summary>
    public bool IsSwitchResetPending { get; private set; }

    /// <summary>
    /// For listeners of saved values: true while a change comes from the cloud save and their own state is still the old one.
    /// </summary>
    public static bool IsMirroring => Instance.IsResetting;

    /// <summary>Increases whenever another game takes the place of this device's.</summary>
    public int GameVersion => m_reset.BagVersion;

    /// <summary>The device's progress is being replaced right now, and writes are refused.</summary>
    public bool IsResetting => m_reset.IsResetting;

    /// <summary>Also while the reset waits for the menu. Whatever is granted meanwhile will be lost.</summary>
    public bool IsResetPending => m_reset.IsPending;

    /// <summary>Off while an account is being switched. A reset that was held back starts when it is on again.</summary>
    public bool CanReset
    {
        get => m_reset.CanReset;
        set => m_reset.CanReset = value;
    }

    public bool IsFlushInFlight => m_upload.IsFlushInFlight;

    public string LastFlushSummary => m_upload.LastFlushSummary;

    internal PlayerSaveOwner Owner { get; private set; } = null!;

    internal static int LevelOnDisk => Config.Get(PlayerSaveEngine.CurrentLevelKey, 1, ConfigFlags.Default);

    static BackendService Backend => BackendService.Instance;

    /// <summary>
    /// The account whose game this device holds. A login may have led to another one, whose game hasn't come yet.
    /// </summary>
    public static string OwnerId => PlayerSaveOwner.Id;

    public static bool IsSyncedKey(string? key) => Instance.m_synced.Contains(key);

    /// <param name="showLoading">Calls its first action behind a loading screen, and its second once that is gone.</param>
    /// <param name="mayChangePlayer">Whether another account's game may come; null if it always may.</param>
    public static void ConfigureResetUi(
        Func<bool>? isBusy, Action? closeAllPopups, Action<Action, Action>? showLoading, Func<bool>? mayChangePlayer = null) =>
        PlayerSaveReset.ConfigureUi(isBusy, closeAllPopups, showLoading, mayChangePlayer);

    public override void OnCreate()
    {
        base.OnCreate();
        m_store = new PlayerSaveStore(OnConversionFailed);
        m_engine = m_store.Engine;
        m_synced = new SyncedSettings(this, m_engine);
        m_upload = new PlayerSaveUpload(m_store, MayFlush, OnAcknowledged, () => ResetToNewerSave(RemoteNewerReason));
        Config.AddRepo(new PlayerSaveConfigRepository(this));
        Owner = new PlayerSaveOwner(this, m_store);
        m_seed = new PlayerSaveSeed(this, m_store, m_synced);
        IsSwitchResetPending = PlayerSaveStore.ReadNote(PlayerSaveStore.ResetPendingNote) != null;
        m_seed.SeedExistingInstall();
        Backend.Connected += StartFlush;
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (IsSwitchResetPending) PlayerSaveLog.Fire(FinishResetAtStartAsync());
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        m_upload.CountDown();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (!hasFocus) StartFlush();
    }

    /// <summary>Whether the save that was agreed with the server holds the key, whatever has changed since.</summary>
    public bool BagHas(string key) => m_engine.Save.Data.ContainsKey(PlayerSaveEngine.MapKey(key));

    /// <inheritdoc cref="PlayerSaveEngine.IsOnServer"/>
    public bool IsOnServer(string key) => m_engine.IsOnServer(key);

    public T? Load<T>(string key, T? defaultValue = default) => TryLoad(key, out T? value) ? value : defaultValue;

    public bool TryLoad<T>(string key, out T? value)
    {
        bool isFound = m_engine.TryLoad(key, out value);
        if (EnableKeyLogs) m_log.LogLoad(key, isFound, value);
        return isFound;
    }

    /// <summary>The value that was last agreed with the server, whatever has changed since.</summary>
    public bool TryLoadFromBaseSave<T>(string key, out T? value) => m_engine.TryLoadFromSave(key, out value);

    public bool KeyExists(string key) => m_engine.KeyExists(key);

    public void GetKeys(List<string> keys) => m_engine.GetKeys(keys);

    /// <summary>Dropped during a reset and in a build that must be updated.</summary>
    public void Save<T>(string key, T value)
    {
        if (IsResetting && IsHarmlessDuringReset(key, value)) return;
        if (IsRefused(nameof(Save), key)) return;
        var result = m_engine.Set(key, value);
        if (EnableKeyLogs) Log.Message($"[PlayerSaveService] Save [{key}] = {PlayerSaveLog.Trunc(value)} -> {result}");
        OnMutation(key, result);
    }

    /// <inheritdoc cref="Save{T}"/>
    public void Delete(string key)
    {
        if (IsRefused(nameof(Delete), key)) return;
        var result = m_engine.Delete(key);
        if (EnableKeyLogs) Log.Message($"[PlayerSaveService] Delete [{key}] -> {result}");
        OnMutation(key, result);
    }

    /// <summary>
    /// Follows a login that has led to another account. Until the server has said what that one's game is, the device keeps its own;
    /// otherwise a new one would begin.
    /// </summary>
    /// <returns>False if the server hasn't, or the login leads elsewhere by now.</returns>
    public async Task<bool> FollowLoginAsync()
    {
        string? uid = PlayerSaveOwner.CurrentUid();
        var answer = await Backend.GetPlayerSaveAsync(known: null);
        if (answer?.Status != GetPlayerSaveResponseDto.None && !PlayerSaveEngine.HasValues(answer?.Save)) return false;

        // What is won until the reset begins belongs to the game that is put aside, and is lost with a deleted account. If the
        // connection ends meanwhile, the answer may be a day old before the next one.
        bool isDeleted = Backend.Auth?.DeletedPlayerId == PlayerSaveOwner.StoredUid;
        await Promise.WaitUntil(() => (isDeleted ? m_reset.MayBegin : m_reset.MayChangePlayer) || !CanReset);
        if (uid != PlayerSaveOwner.CurrentUid() || !CanReset || !Backend.IsConnected) return false;
        if (!PlayerSaveOwner.IsReplaced) return true;
        Log.Warning($"[PlayerSaveService] The login has led from {PlayerSaveOwner.StoredUid} to {uid}, whose game comes now.");
        AdoptForSwitch(answer!.Save);
        m_reset.Request(ConnectCursorReason);
        return true;
    }

    /// <param name="cursor">The timestamp of the server's save; null if it holds none.</param>
    public async Task OnConnected(DateTime? cursor)
    {
        Owner.EnsureBagOwner();
        try
        {
            await CompareAsync(cursor);
        }
        finally
        {
            if (IsSwitchResetPending) m_reset.Request(ConnectCursorReason);
        }
    }

    public void OnRemoteSaveReceived(PlayerSave? save)
    {
        if (save == null) return;
        var before = LocalSaveTimestamp;
        bool isSeedPending = PlayerSaveSeed.IsPending;
        var result = m_engine.OnRemoteSaveReceived(save, preserveJournalOnEmptyBase: isSeedPending);
        Log.Message($"[PlayerSaveService] Remote save received: remote={PlayerSaveLog.Iso(save.Timestamp)} "
            + $"local={PlayerSaveLog.Iso(before)} seedPending={isSeedPending} "
            + $"adoptedAsBase={m_engine.LastRemoteAdoptedAsBase} -> {result}");
        if (m_engine.LastRemoteAdoptedAsBase)
        {
            m_store.PersistAll();
            PlayerSaveSeed.ClearPending();
            NotifyRemoteSaveAdopted();
            StartFlush();
        }
        else if (result == PlayerSaveRemoteResult.Reset)
        {
            ResetToNewerSave(ConnectCursorReason);
        }
    }

    /// <summary>For when the other account's login is stored. The caller then runs the reset.</summary>
    public void AdoptForSwitch(PlayerSave? save)
    {
        m_reset.CancelRequest();
        Owner.SetAside();
        m_engine.AdoptForSwitch(save);
        TakeReplacedBag();
        if (PlayerSaveOwner.CurrentUid() is { } uid) PlayerSaveStore.WriteNote(PlayerSaveStore.OwnerNote, uid);
        m_upload.CancelFlush();
        NotifyRemoteSaveAdopted();
    }

    public void ArmSwitchReset()
    {
        if (!IsSwitchResetPending)
            Log.Message(
                "[PlayerSaveService] Reset marker armed: the disk mirrors another state than the bag until a reset completes.");
        IsSwitchResetPending = true;
        PlayerSaveStore.WriteNote(PlayerSaveStore.ResetPendingNote, "1");
    }

    /// <inheritdoc cref="PlayerSaveUpload.FlushAsync"/>
    public Task FlushAsync(bool force) => m_upload.FlushAsync(force);

    public void OnApplicationPaused() => StartFlush();

    /// <summary>Uploads the pending changes at the end of a level.</summary>
    public void OnLevelEnded() => StartFlush();

    /// <summary>Joins a reset that is running. Fails if the game couldn't be reset; the next connect then asks again.</summary>
    public Task ResetToRemoteWithLoadingAsync() => m_reset.RunAsync(ConnectCursorReason);

    /// <summary>
    /// Resets at once, whatever is on the screen. Changes that the server hasn't accepted are dropped, but for those that were set
    /// aside when the account was last played.
    /// </summary>
    public void ResetToRemoteSave()
    {
        int fromLevel = LevelOnDisk;
        m_engine.DropChangesOfOldGame();
        m_store.PersistAll();
        m_store.TakeUp(PlayerSaveOwner.StoredUid);

        // Otherwise whatever was begun on a device whose clock is ahead would last longer here.
        Time.WallClock.GoOnFrom(DateTimeOffset.FromUnixTimeMilliseconds(Load<long>(TimeKey)));
        int toLevel = Load(PlayerSaveEngine.CurrentLevelKey, fromLevel);
        foreach (string key in m_synced.List())
            PlayerSaveLog.Guard($"Failed to mirror player-save key {key} to disk.", () => m_synced.Mirror(key));

        if (KeyExists(TalvenIdKey)) ReloadTalvenId();
        EventManager.SendEvent(new BeforeResetToRemoteSaveEvent());
        ReloadAllListeners();
        EventManager.SendEvent(new ResetToRemoteSaveEvent());
        EventManager.SendEvent(new AfterResetToRemoteSaveEvent());
        GlobalSave.SaveToDisk();
        TalvenAnalytics.SendEvent(new CloudSaveRestoredAnalyticsEvent(fromLevel, toLevel, m_reset.Reason));
    }

    public void LockForForcedUpdate(string reason)
    {
        if (IsLockedForForcedUpdate) return;
        IsLockedForForcedUpdate = true;
        Log.Warning($"[PlayerSaveService] Player save locked for the forced update ({reason}): no saves, flushes or resets from "
            + "this build.");
    }

    public void DebugFlushNow() => PlayerSaveLog.Fire(FlushAsync(force: true));

    public void DebugResetToRemote() => PlayerSaveLog.Fire(ResetToRemoteWithLoadingAsync());

    /// <summary>The owner and a pending reset stay.</summary>
    public void DebugClearLocalCaches()
    {
        if (IsFlushInFlight) Log.Warning("[PlayerSaveService] Cannot clear player-save caches while a flush is in flight.");
        else ClearLayers();
    }

    public void ClearLocalCaches()
    {
        ClearLayers();
        ClearSwitchResetPending();
        PlayerSaveStore.WriteNote(PlayerSaveStore.OwnerNote, null);
    }

    /// <summary>For a wipe: forgets everything, and takes and sends nothing until the program ends.</summary>
    public void Close()
    {
        ClearLocalCaches();
        m_isClosed = EnableReadOnlyMode = true;
    }

    public string DebugExportJson() => JsonSerializer.Serialize(
        new
        {
            exported_at_utc = PlayerSaveLog.Iso(BackendClock.UtcNow),
            bag_timestamp = PlayerSaveLog.Iso(LocalSaveTimestamp),
            bag = m_engine.Save.Data,
            journal_set = m_engine.Journal.Data,
            journal_unset = m_engine.Journal.DeletedKeys,
            sent_set = m_engine.Sent?.Data ?? [],
            reset_marker_armed = IsSwitchResetPending,
            owner_uid = PlayerSaveOwner.StoredUid,
        },
        new JsonSerializerOptions { WriteIndented = true, Converters = { new OpenValueJsonConverter() } });

    internal static void ReloadTalvenId() =>
        PlayerSaveLog.Guard("Failed to reload the Talven ID after the player-save reset.", AnalyticsManager.Instance.ReloadTalvenId);

    /// <summary>Such a write is dropped without a warning.</summary>
    bool IsHarmlessDuringReset<T>(string key, T value)
    {
        // Code that reloads its state writes back what it has just read.
        if (m_engine.TryLoad(key, out T? held)) return Equals(held, value);

        // The save lacks the key: an empty text changes nothing, and a variable is sent when the reset is over.
        return value is "" || SyncedSettings.IsVariable(key);
    }

    bool IsRefused(string operation, string key)
    {
        if (IsResetting && EnableLogs)
            Log.Warning($"[PlayerSaveService] {operation} refused while the remote save is being mirrored to disk. ({key})");
        else if (IsLockedForForcedUpdate && EnableKeyLogs)
            Log.Message($"[PlayerSaveService] {operation} refused: locked for the forced update. ({key})");
        return IsResetting || IsLockedForForcedUpdate || m_isClosed;
    }

    void OnMutation(string? key, PlayerSaveMutationResult result)
    {
        switch (result)
        {
            case PlayerSaveMutationResult.InvalidKey when m_invalidKeysLogged.Add(key ?? ""):
                Log.Error($"[PlayerSaveService] Player-save key is not allowed: '{key ?? "(null)"}'.");
                break;
            case PlayerSaveMutationResult.NullValue:
                Log.Exception(new ArgumentException(
                    $"[PlayerSaveService] Cannot save null value for key {key}. Use Delete() instead."));
                break;
            case PlayerSaveMutationResult.ChangedExistingNull:
                Log.Exception(new InvalidDataException(
                    $"[PlayerSaveService] Existing value for key {key} is null, overwriting."));
                OnJournalChanged(key!);
                break;
            case PlayerSaveMutationResult.Changed:
                OnJournalChanged(key!);
                break;
        }
    }

    void OnConversionFailed(string key, Type wanted, object stored)
    {
        if (EnableLogs) m_log.OnConversionFailed(key, wanted, stored);
    }

    void OnJournalChanged(string key)
    {
        m_synced.Remember(key);
        m_store.PersistChange(key);
        GlobalSave.SaveToDisk();
        m_upload.FlushSoon();
    }

    void StartFlush() => m_upload.StartFlush();

    bool MayFlush(bool force) =>
        Backend.IsConnected
        && !EnableReadOnlyMode && !IsLockedForForcedUpdate && !IsSwitchResetPending && (force || !IsResetting)
        && PlayerSaveOwner.IsSignedIn;

    void OnAcknowledged()
    {
        PlayerSaveSeed.ClearPending();
        if (m_engine.LastRemoteAdoptedAsBase) NotifyRemoteSaveAdopted();
    }

    /// <summary>Decides whether the device's save or the server's wins.</summary>
    async Task CompareAsync(DateTime? cursor)
    {
        if (cursor != null) m_seed.HandleReinstallBeforeFirstConnect();
        var before = LocalSaveTimestamp;
        var result = m_engine.OnConnected(cursor);
        Log.Message($"[PlayerSaveService] Connected: cursor={PlayerSaveLog.Iso(cursor)} local={PlayerSaveLog.Iso(before)} "
            + $"journal={m_engine.HasJournal} sent={m_engine.Sent != null} resetPending={IsSwitchResetPending} -> {result}");
        if (LocalSaveTimestamp != before)
        {
            Log.Message("[PlayerSaveService] Cloud save missing for a device that had synced before: backfilling the full bag "
                + "from disk.");
            if (!IsSwitchResetPending) m_seed.SeedFromDisk();
            m_store.PersistAll();
        }

        if (result == PlayerSaveConnectResult.Fetch) await FetchAsync();
        if (result == PlayerSaveConnectResult.FlushSent) await FlushAsync(force: true);
        else StartFlush();
    }

    async Task FetchAsync()
    {
        string? uid = PlayerSaveOwner.CurrentUid();
        var answer = await Backend.GetPlayerSaveAsync(BaseSaveUpdateRequired ? DateTime.MinValue : LocalSaveTimestamp);
        Log.Message($"[PlayerSaveService] Fetch: status={(answer == null ? "null" : answer.Status)} "
            + $"remote={PlayerSaveLog.Iso(answer?.Save?.Timestamp)} keys={answer?.Save?.Data?.Count ?? 0}");
        if (answer?.Status == GetPlayerSaveResponseDto.Changed && uid == PlayerSaveOwner.CurrentUid())
            OnRemoteSaveReceived(answer.Save);
    }

    void ResetToNewerSave(string reason)
    {
        TakeReplacedBag();
        NotifyRemoteSaveAdopted();
        m_reset.Request(reason);
    }

    /// <summary>The cloud save holds another game now, which takes the place of the device's with the next reset.</summary>
    internal void TakeReplacedBag()
    {
        m_reset.OnSaveReplaced();
        ArmSwitchReset();
        m_store.PersistAll();
        PlayerSaveSeed.ClearPending();
    }

    void NotifyRemoteSaveAdopted() => PlayerSaveLog.Guard("A RemoteSaveAdopted handler threw.", () => RemoteSaveAdopted?.Invoke());

    /// <summary>
    /// A reset needs no network. Whatever is won before it is lost, so one that the last run didn't get to comes before the menu.
    /// </summary>
    async Task FinishResetAtStartAsync()
    {
        await Promise.WaitUntil(static () => IsInitialized);
        // Only the server knows what to do with the save of another account or of a newer build.
        if (PlayerSaveOwner.StoredUid == PlayerSaveOwner.CurrentUid() && !BaseSaveUpdateRequired)
            await ResetToRemoteWithLoadingAsync();
    }

    void ReloadAllListeners()
    {
        foreach (var service in Services) Reload(service, service.TypeName);
        foreach (var component in Scenes.FindComponents<IPlayerSaveReloadable>(includeInactive: true))
            Reload(component, component.GetType().Name);
        if (Variable.IsInitialized) Variable.ReloadVariableValues();
        CountdownService.Instance.Reload();

        void Reload(object anybody, string name)
        {
            if (anybody is IPlayerSaveReloadable reloadable)
                PlayerSaveLog.Guard($"Failed to reload {name} after player-save reset.", reloadable.OnPlayerSaveReset);
        }
    }

    void OnMirrored()
    {
        ClearSwitchResetPending();
        m_store.DropAside(PlayerSaveOwner.StoredUid);
        m_synced.RewriteVariables();
        StartFlush();
    }

    void ClearSwitchResetPending()
    {
        IsSwitchResetPending = false;
        PlayerSaveStore.WriteNote(PlayerSaveStore.ResetPendingNote, null);
    }

    void ClearLayers()
    {
        m_engine.ClearLocalCaches();
        m_store.Clear();
        m_upload.CancelFlush();
    }
}
