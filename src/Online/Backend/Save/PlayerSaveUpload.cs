using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>Uploads the journal once changes pause (debounced), and retries until it is answered.</summary>
/// <param name="isAllowed">Asked with whether the upload is forced.</param>
/// <param name="acknowledged">The server has taken the update, and that is on the disk.</param>
/// <param name="resetToNewerSave">The server's save was newer and has taken the place of the device's.</param>
sealed class PlayerSaveUpload(PlayerSaveStore store, Func<bool, bool> isAllowed, Action acknowledged, Action resetToNewerSave)
{
    const string DebounceKey = "cloud_save_sync_debounce_sec";
    const float DefaultDebounceSeconds = 2;
    const float NoFlush = -1;

    static readonly TimeSpan s_flushTimeout = TimeSpan.FromSeconds(15);

    readonly PlayerSaveEngine m_engine = store.Engine;

    /// <summary>Seconds until the next upload.</summary>
    float m_flushTimer = NoFlush;

    public bool IsFlushInFlight { get; private set; }

    public string LastFlushSummary { get; private set; } = "none yet";

    static float FlushDebounceSeconds => BackendService.Instance.RemoteConfig is { } config
        ? float.MaxNumber(0, config.GetFloat(DebounceKey, DefaultDebounceSeconds))
        : DefaultDebounceSeconds;

    static string TimeOfDay => $"{Time.LocalNow:HH:mm:ss}";

    public void FlushSoon() => m_flushTimer = FlushDebounceSeconds;

    public void CancelFlush() => m_flushTimer = NoFlush;

    /// <param name="force">Also before the server's save has been compared, and during a reset.</param>
    public async Task FlushAsync(bool force)
    {
        if (!MayFlush(force)) return;
        if (m_engine.HasJournal) m_engine.Set(PlayerSaveService.TimeKey, TimeUtility.UnixMilliseconds);
        if (m_engine.BuildFlushRequest(force) is not { } request) return;
        IsFlushInFlight = true;
        try
        {
            string owner = PlayerSaveOwner.CurrentUid()!;
            store.PersistAll();
            // Started again, the device must know what it has sent, or the answer would look like somebody else's save. On a disk that
            // takes nothing, the server's save is the only one that keeps what is played.
            await GlobalSave.SaveToDiskAsync();
            if (m_engine.Sent == request && PlayerSaveOwner.CurrentUid() == owner && isAllowed(force))
                await SendAsync(request, owner);
            else ScheduleFlushFailure("The update was overtaken before it was sent.");
        }
        finally
        {
            IsFlushInFlight = false;
        }
    }

    public void StartFlush()
    {
        if (MayFlush(force: false)) PlayerSaveLog.Fire(FlushAsync(force: false));
    }

    public void CountDown()
    {
        if (m_flushTimer < 0 || (m_flushTimer -= Service.DeltaTime) > 0) return;
        CancelFlush();
        StartFlush();
    }

    bool MayFlush(bool force) => !IsFlushInFlight && isAllowed(force);

    async Task SendAsync(PlayerSaveUpdate request, string owner)
    {
        UpdatePlayerSaveResponseDto? answer;
        try
        {
            answer = await BackendService.Instance.UpdatePlayerSaveAsync(new UpdatePlayerSaveDto(request))
                .WaitAsync(s_flushTimeout, Time.Provider);
        }
        catch (Exception e)
        {
            ScheduleFlushFailure(
                e is TimeoutException ? "UpdatePlayerSave timed out after 15 seconds." : "UpdatePlayerSave failed: " + e.Message);
            return;
        }

        if (answer == null && PlayerSaveService.Instance.IsLockedForForcedUpdate)
        {
            Log.Warning("[PlayerSaveService] UpdatePlayerSave refused for the forced update; the flush is dropped, not retried.");
        }
        else if (answer == null)
        {
            ScheduleFlushFailure("UpdatePlayerSave returned no response.");
        }
        else if (PlayerSaveOwner.CurrentUid() != owner)
        {
            // Unless a save has replaced the update, it is sent again should the account come back.
            ScheduleFlushFailure(
                $"Flush answer for {owner} arrived after the account changed to {PlayerSaveOwner.CurrentUid()}; dropped.");
        }
        // Otherwise a save from the server has replaced the update that this answer refers to.
        else if (m_engine.Sent == request)
        {
            TakeFlushAnswer(answer);
        }
    }

    void TakeFlushAnswer(UpdatePlayerSaveResponseDto answer)
    {
        if (answer is
            {
                Status: UpdatePlayerSaveResponseDto.RemoteSaveIsNewer or UpdatePlayerSaveResponseDto.RemoteVersionIsNewer,
            } && answer.Save == null)
        {
            Log.Exception(new InvalidDataException("[PlayerSaveService] Received a remote-newer status with a null save."));
            ScheduleFlushFailure("Remote-newer response did not include a save.");
            return;
        }

        var result = m_engine.OnFlushAnswer(answer.Status, answer.Timestamp, answer.Save);
        Log.Message($"[PlayerSaveService] Flush answer: status={answer.Status} now={PlayerSaveLog.Iso(answer.Timestamp)} "
            + $"answerSave={PlayerSaveLog.Iso(answer.Save?.Timestamp)} -> {result}");
        LastFlushSummary = $"{TimeOfDay} status={answer.Status} -> {result}";
        switch (result)
        {
            case PlayerSaveFlushResult.Acknowledged:
                store.PersistAll();
                acknowledged();
                if (m_engine.HasJournal) FlushSoon();
                break;
            case PlayerSaveFlushResult.Reset:
                resetToNewerSave();
                break;
            default:
                ScheduleFlushFailure($"UpdatePlayerSave returned unknown status {answer.Status}.");
                break;
        }
    }

    void ScheduleFlushFailure(string message)
    {
        LastFlushSummary = $"{TimeOfDay} FAILED: {message}";
        Log.Warning($"[PlayerSaveService] {message}");
        m_flushTimer = m_engine.OnFlushFailed();
    }
}
