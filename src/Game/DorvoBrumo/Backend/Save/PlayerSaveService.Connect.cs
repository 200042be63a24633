using DorvoBrumo.Backend.Auth;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>Decides at each connect whether the device's save or the server's wins, and adopts the server's if so.</summary>
public sealed partial class PlayerSaveService
{
    const string SwitchResetPendingKey = "player_save_switch_reset_pending";

    bool m_reinstallHandled;

    /// <summary>A save of the server, or of another account, has become the base. The game hasn't read it yet.</summary>
    public event Action? RemoteSaveAdopted;

    /// <summary>
    /// The cloud save was replaced while disk and services still hold the old progress. Nothing is sent until a reset has
    /// completed; this survives a restart.
    /// </summary>
    public bool IsSwitchResetPending { get; private set; }

    /// <summary>Increases whenever the cloud save is replaced.</summary>
    int BagVersion { get; set; }

    /// <param name="cursor">The timestamp of the server's save; null if it holds none.</param>
    public async Task OnConnected(DateTime? cursor)
    {
        EnsureBagOwner();
        try
        {
            await CompareAsync(cursor);
        }
        finally
        {
            if (IsSwitchResetPending) RequestReset(ConnectCursorReason);
        }
    }

    public void OnRemoteSaveReceived(PlayerSave? save)
    {
        if (save == null) return;
        var before = LocalSaveTimestamp;
        bool isSeedPending = IsSeedPending;
        var result = m_engine.OnRemoteSaveReceived(save, preserveJournalOnEmptyBase: isSeedPending);
        Log.Message($"[PlayerSaveService] Remote save received: remote={Iso(save.Timestamp)} local={Iso(before)} "
            + $"seedPending={isSeedPending} adoptedAsBase={m_engine.LastRemoteAdoptedAsBase} -> {result}");
        if (m_engine.LastRemoteAdoptedAsBase)
        {
            PersistSave();
            ClearSeedPending();
            NotifyRemoteSaveAdopted();
            StartFlush();
        }
        else if (result == PlayerSaveRemoteResult.Reset)
        {
            ResetToNewerSave(ConnectCursorReason);
        }
    }

    /// <summary>For the sign-in, once it has stored the other account's login. It then reconnects and runs the reset.</summary>
    public void AdoptForSwitch(PlayerSave? save)
    {
        m_resetRequired = false;
        m_engine.AdoptForSwitch(save);
        TakeReplacedBag();
        if (CurrentUid() is { } uid) StorePreference(OwnerUidKey, uid);
        m_flushTimer = NoFlush;
        NotifyRemoteSaveAdopted();
    }

    public void ArmSwitchReset()
    {
        if (!IsSwitchResetPending)
            Log.Message(
                "[PlayerSaveService] Reset marker armed: the disk mirrors another state than the bag until a reset completes.");
        IsSwitchResetPending = true;
        StorePreference(SwitchResetPendingKey, "1");
    }

    void ClearSwitchResetPending()
    {
        IsSwitchResetPending = false;
        StorePreference(SwitchResetPendingKey, null);
    }

    async Task CompareAsync(DateTime? cursor)
    {
        if (cursor != null) HandleReinstallBeforeFirstConnect();
        var before = LocalSaveTimestamp;
        var result = m_engine.OnConnected(cursor);
        Log.Message($"[PlayerSaveService] Connected: cursor={Iso(cursor)} local={Iso(before)} journal={m_engine.HasJournal} "
            + $"sent={m_engine.Sent != null} resetPending={IsSwitchResetPending} -> {result}");
        if (LocalSaveTimestamp != before)
        {
            Log.Message("[PlayerSaveService] Cloud save missing for a device that had synced before: backfilling the full bag "
                + "from disk.");
            // In this order, a program that is killed in between repeats these steps at its next start.
            if (!IsSwitchResetPending) SeedFromDisk();
            PersistJournal();
            PersistSave();
        }

        if (result == PlayerSaveConnectResult.Fetch) await FetchAsync();
        if (result == PlayerSaveConnectResult.FlushSent) await FlushAsync(force: true);
        else StartFlush();
    }

    async Task FetchAsync()
    {
        string? uid = CurrentUid();
        var answer = await Backend!.GetPlayerSaveAsync(LocalSaveTimestamp);
        Log.Message($"[PlayerSaveService] Fetch: status={(answer == null ? "null" : answer.Status)} "
            + $"remote={Iso(answer?.Save?.Timestamp)} keys={answer?.Save?.Data?.Count ?? 0}");
        if (answer?.Status == GetPlayerSaveResponseDto.Changed && uid == CurrentUid()) OnRemoteSaveReceived(answer.Save);
    }

    /// <summary>What a fresh install has written so far must not compete with the account's save.</summary>
    void HandleReinstallBeforeFirstConnect()
    {
        if (m_reinstallHandled) return;
        m_reinstallHandled = true;
        bool isReinstall = Backend.Auth is { Mode: BackendAuthMode.Backend } auth
            ? auth.RestoredWithoutLocalData
            : BackendAuth.Firebase is { RetainedUserWithoutLocalData: true };
        if (!isReinstall || m_engine.HasSynced || m_engine.Sent != null) return;

        Log.Message("[PlayerSaveService] Reinstall of a retained identity: discarding fresh-install seed/journal "
            + "so the cloud save is restored wholesale.");
        ClearSeedPending();
        m_engine.ClearPendingUpdates();
        PersistJournal();
    }

    void ResetToNewerSave(string reason)
    {
        TakeReplacedBag();
        NotifyRemoteSaveAdopted();
        RequestReset(reason);
    }

    void TakeReplacedBag()
    {
        BagVersion++;
        ArmSwitchReset();
        PersistAll();
        ClearSeedPending();
    }

    void NotifyRemoteSaveAdopted() => Guard("A RemoteSaveAdopted handler threw.", () => RemoteSaveAdopted?.Invoke());
}
