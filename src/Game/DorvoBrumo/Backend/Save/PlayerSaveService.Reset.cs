using Engine.Loop;

namespace DorvoBrumo.Backend.Save;

/// <summary>Chooses the moment of a reset: when the menu is free, and behind its loading screen.</summary>
public sealed partial class PlayerSaveService
{
    const string ConnectCursorReason = "connect_cursor";
    const string RemoteNewerReason = "remote_newer";
    const double MaxBusyWaitSeconds = 90;
    const double MaxLoadingScreenSeconds = 60;

    static Func<bool>? s_isBusy;
    static Action? s_closeAllPopups;
    static Action<Action, Action>? s_showLoading;

    Task m_resetTask = Task.CompletedTask;
    string m_resetReason = ConnectCursorReason;
    bool m_resetWithLoadingInProgress;

    /// <summary>A reset was asked for while <see cref="CanReset"/> was off.</summary>
    bool m_resetRequired;

    static PlayerSaveService() => FreshStart.Add(static () => ConfigureResetUi(null, null, null));

    /// <summary>The game has read the server's save.</summary>
    public event Action? ResetCompleted;

    /// <summary>
    /// For listeners of saved values: true while a change comes from the cloud save and their own state is still the old one.
    /// </summary>
    public static bool IsMirroring => Instance.IsResetting;

    /// <summary>The device's progress is being replaced right now, and writes are refused.</summary>
    public bool IsResetting { get; private set; }

    /// <summary>Also while the reset waits for the menu. Whatever is granted meanwhile will be lost.</summary>
    public bool IsResetPending => m_resetWithLoadingInProgress || IsResetting;

    /// <summary>Off while an account is being switched. A reset that was held back starts when it is on again.</summary>
    public bool CanReset
    {
        get;
        set
        {
            field = value;
            if (!value || !m_resetRequired) return;
            m_resetRequired = false;
            Fire(ResetToRemoteWithLoadingAsync());
        }
    } = true;

    /// <param name="showLoading">Calls its first action behind a loading screen, and its second once that is gone.</param>
    public static void ConfigureResetUi(Func<bool>? isBusy, Action? closeAllPopups, Action<Action, Action>? showLoading) =>
        (s_isBusy, s_closeAllPopups, s_showLoading) = (isBusy, closeAllPopups, showLoading);

    /// <summary>Joins a reset that is running. Fails if the game couldn't be reset; the next connect then asks again.</summary>
    public Task ResetToRemoteWithLoadingAsync() => ResetToRemoteWithLoadingAsync(ConnectCursorReason);

    Task ResetToRemoteWithLoadingAsync(string reason)
    {
        if (!m_resetTask.IsCompleted) return m_resetTask;
        if (IsLockedForForcedUpdate)
            Log.Warning($"[PlayerSaveService] Reset to the remote save refused: locked for the forced update (reason={reason}).");
        return IsLockedForForcedUpdate || !CanReset ? Task.CompletedTask : m_resetTask = RunResetWithLoadingAsync(reason);
    }

    /// <summary>
    /// A reset needs no network. Whatever is won before it is lost, so one that the last run didn't get to comes before the menu.
    /// </summary>
    async Task FinishResetAtStartAsync()
    {
        await Promise.WaitUntil(static () => IsInitialized);
        // Only the server knows what to do with the save of another account or of a newer build.
        if (OwnerUid == CurrentUid() && !BaseSaveUpdateRequired) await ResetToRemoteWithLoadingAsync();
    }

    void RequestReset(string reason)
    {
        if (CanReset) Fire(ResetToRemoteWithLoadingAsync(reason));
        else m_resetRequired = true;
    }

    async Task RunResetWithLoadingAsync(string reason)
    {
        m_resetWithLoadingInProgress = true;
        int? mirrored;
        try
        {
            // Repeats if yet another save arrived while the loading screen was up.
            do mirrored = await ResetOnceAsync(reason);
            while (mirrored != null && mirrored != BagVersion);

            if (mirrored != null)
            {
                ClearSwitchResetPending();
                RewriteSyncedVariables();
                StartFlush();
            }
        }
        finally
        {
            IsResetting = m_resetWithLoadingInProgress = false;
        }

        Log.Message($"[PlayerSaveService] Reset to remote save {(mirrored != null ? "completed" : "FAILED")}: reason={reason} "
            + $"level={LevelOnDisk}");
        m_lastLoggedLoads.Clear();
        m_lastLoggedValues.Clear();
        if (mirrored == null) throw new InvalidOperationException("Reset to the remote player save did not complete.");
        ResetCompleted?.Invoke();
    }

    /// <summary>Returns the <see cref="BagVersion"/> that is now on the disk; null after a failure.</summary>
    async Task<int?> ResetOnceAsync(string reason)
    {
        if (!await BackendClock.WaitUntilAsync(() => s_isBusy?.Invoke() != true && !IsFlushInFlight, MaxBusyWaitSeconds))
            Log.Warning(
                $"[PlayerSaveService] Reset to remote save waited {MaxBusyWaitSeconds}s for the UI to become free; proceeding.");

        (IsResetting, m_resetReason) = (true, reason);
        Log.Message($"[PlayerSaveService] Reset to remote save starting: reason={reason} bag={Iso(LocalSaveTimestamp)} "
            + $"keys={LocalSaveKeyCount} loadingScreen={s_showLoading != null}");
        s_closeAllPopups?.Invoke();

        int? mirrored = null;
        bool mayRun = true, isDone = false;
        ShowLoading(Reset, () => isDone = true);
        await BackendClock.WaitUntilAsync(() => isDone, MaxLoadingScreenSeconds);
        mayRun = IsResetting = false;
        // The marker may go only when a restart would find the new progress on the disk.
        await GlobalSave.SaveToDiskAsync();
        return mirrored;

        void Reset()
        {
            if (!mayRun) return;
            mayRun = false;
            Guard("Failed to reset to the remote player save.", () =>
            {
                ResetToRemoteSave();
                (mirrored, IsResetting) = (BagVersion, false);
                GameClock.OnSaveReplaced();
                // A save without an analytics id gets one, which needs a write.
                if (!KeyExists(TalvenIdKey)) ReloadTalvenId();
            });
        }
    }

    void ShowLoading(Action reset, Action done)
    {
        try
        {
            s_showLoading?.Invoke(reset, done);
            if (s_showLoading != null) return;
        }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException("[PlayerSaveService] Failed to show the player-save loading screen.", e));
        }

        reset();
        done();
    }
}
