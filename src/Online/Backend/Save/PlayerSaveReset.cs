namespace DorvoBrumo.Backend.Save;

/// <summary>Chooses the moment of a reset: when the menu is free, and behind its loading screen.</summary>
/// <param name="mirrored">Called when the disk holds the newest save.</param>
/// <param name="completed">Called at the very end.</param>
sealed class PlayerSaveReset(PlayerSaveService save, PlayerSaveLog log, Action mirrored, Action completed)
{
    const double MaxBusyWaitSeconds = 90;

    static Func<bool>? s_isBusy;
    static Func<bool>? s_mayChangePlayer;
    static Action? s_closeAllPopups;
    static Action<Action, Action>? s_showLoading;

    Task m_resetTask = Task.CompletedTask;
    bool m_resetWithLoadingInProgress;

    /// <summary>A reset was asked for while <see cref="CanReset"/> was off.</summary>
    bool m_resetRequired;

    /// <summary>The device's progress is being replaced right now, and writes are refused.</summary>
    public bool IsResetting { get; private set; }

    /// <inheritdoc cref="PlayerSaveService.IsResetPending"/>
    public bool IsPending => m_resetWithLoadingInProgress || IsResetting;

    /// <summary>The player wouldn't be interrupted, and no upload is unanswered.</summary>
    public bool MayBegin => s_isBusy?.Invoke() != true && !save.IsFlushInFlight;

    /// <summary>Nor does the player play a level, or read something.</summary>
    public bool MayChangePlayer => MayBegin && s_mayChangePlayer?.Invoke() != false;

    /// <inheritdoc cref="PlayerSaveService.CanReset"/>
    public bool CanReset
    {
        get;
        set
        {
            field = value;
            if (!value || !m_resetRequired) return;
            m_resetRequired = false;
            PlayerSaveLog.Fire(RunAsync(PlayerSaveService.ConnectCursorReason));
        }
    } = true;

    /// <summary>Increases whenever the cloud save is replaced.</summary>
    public int BagVersion { get; private set; }

    /// <summary>What the latest reset was caused by, for its report.</summary>
    public string Reason { get; private set; } = PlayerSaveService.ConnectCursorReason;

    /// <inheritdoc cref="PlayerSaveService.ConfigureResetUi"/>
    public static void ConfigureUi(
        Func<bool>? isBusy, Action? closeAllPopups, Action<Action, Action>? showLoading, Func<bool>? mayChangePlayer) =>
        (s_isBusy, s_closeAllPopups, s_showLoading, s_mayChangePlayer) = (isBusy, closeAllPopups, showLoading, mayChangePlayer);

    public void OnSaveReplaced() => BagVersion++;

    /// <summary>Drops a reset that was held back.</summary>
    public void CancelRequest() => m_resetRequired = false;

    /// <summary>Joins a reset that is running.</summary>
    public Task RunAsync(string reason)
    {
        if (!m_resetTask.IsCompleted) return m_resetTask;
        if (save.IsLockedForForcedUpdate)
            Log.Warning($"[PlayerSaveService] Reset to the remote save refused: locked for the forced update (reason={reason}).");
        return save.IsLockedForForcedUpdate || !CanReset ? Task.CompletedTask : m_resetTask = RunResetWithLoadingAsync(reason);
    }

    public void Request(string reason)
    {
        if (CanReset) PlayerSaveLog.Fire(RunAsync(reason));
        else m_resetRequired = true;
    }

    async Task RunResetWithLoadingAsync(string reason)
    {
        m_resetWithLoadingInProgress = true;
        int? version;
        try
        {
            // Repeats if yet another save arrived while the loading screen was up.
            do version = await ResetOnceAsync(reason);
            while (version != null && version != BagVersion);

            if (version != null) mirrored();
        }
        finally
        {
            IsResetting = m_resetWithLoadingInProgress = false;
        }

        Log.Message($"[PlayerSaveService] Reset to remote save {(version != null ? "completed" : "FAILED")}: reason={reason} "
            + $"level={PlayerSaveService.LevelOnDisk}");
        log.Forget();
        if (version == null) throw new InvalidOperationException("Reset to the remote player save did not complete.");
        completed();
    }

    /// <summary>Returns the <see cref="BagVersion"/> that is now on the disk; null after a failure.</summary>
    async Task<int?> ResetOnceAsync(string reason)
    {
        if (!await BackendClock.WaitUntilAsync(() => MayBegin, MaxBusyWaitSeconds))
            Log.Warning(
                $"[PlayerSaveService] Reset to remote save waited {MaxBusyWaitSeconds}s for the UI to become free; proceeding.");

        (IsResetting, Reason) = (true, reason);
        Log.Message($"[PlayerSaveService] Reset to remote save starting: reason={reason} "
            + $"bag={PlayerSaveLog.Iso(save.LocalSaveTimestamp)} keys={save.LocalSaveKeyCount} "
            + $"loadingScreen={s_showLoading != null}");
        s_closeAllPopups?.Invoke();

        int? version = null;
        bool isDone = false;
        ShowLoading(Reset, () => isDone = true);
        // However long that takes: the machine may go to sleep behind the loading screen.
        await Promise.WaitUntil(() => isDone);
        IsResetting = false;
        return version;

        void Reset() => PlayerSaveLog.Guard("Failed to reset to the remote player save.", () =>
        {
            save.ResetToRemoteSave();
            (version, IsResetting) = (BagVersion, false);
            // A save without an analytics id gets one, which needs a write.
            if (!save.KeyExists(PlayerSaveService.TalvenIdKey)) PlayerSaveService.ReloadTalvenId();
        });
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
