/*
 * Sends the journal to the server, one update at a time. A countdown, a pause, the end of a level
 * or a connect leads to FlushAsync, which asks MayFlush, has the engine build a request and hands
 * it to SendAsync. An answer for the same account and update goes to TakeFlushAnswer, which
 * persists the acknowledged save or asks for a reset. Most failures set m_flushTimer again for a
 * retry. IsFlushInFlight keeps uploads from overlapping and holds back a reset.
 */
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>Uploads the journal once changes pause (debounced), and retries until it is answered.</summary>
public sealed partial class PlayerSaveService
{
    const string DebounceKey = "cloud_save_sync_debounce_sec";
    const float DefaultDebounceSeconds = 2;
    /// <summary>
    /// A negative timer means that no upload is scheduled, whereas 0 is due at the next countdown.
    /// </summary>
    const float NoFlush = -1;

    static readonly TimeSpan s_flushTimeout = TimeSpan.FromSeconds(15);

    /// <summary>Seconds until the next upload.</summary>
    float m_flushTimer = NoFlush;

    public bool IsFlushInFlight { get; private set; }

    public string LastFlushSummary { get; private set; } = "none yet";

    /// <summary>
    /// A negative setting has to become 0, since a negative timer would mean no upload: -1 gives 0,
    /// and the next CountDownToFlush is due. MaxNumber turns NaN into 0 as well.
    /// </summary>
    static float FlushDebounceSeconds => Backend.RemoteConfig is { } config
        ? float.MaxNumber(0, config.GetFloat(DebounceKey, DefaultDebounceSeconds))
        : DefaultDebounceSeconds;

    static string TimeOfDay => $"{Time.LocalNow:HH:mm:ss}";

    public void OnApplicationPaused() => StartFlush();

    /// <summary>Uploads the pending changes at the end of a level.</summary>
    public void OnLevelEnded() => StartFlush();

    /// <param name="force">Also before the server's save has been compared, and during a reset.</param>
    public async Task FlushAsync(bool force)
    {
        // MayFlush has made sure of a uid, which the call below relies on. No await lies between
        // this check and the flag, so a second call on the same thread returns here.
        if (!MayFlush(force) || m_engine.BuildFlushRequest(force) is not { } request) return;
        IsFlushInFlight = true;
        try
        {
            await SendAsync(request, CurrentUid()!);
        }
        finally
        {
            // Has to run after an exception too: MayFlush would refuse later uploads, and a reset
            // asked for by this answer would wait out its 90 seconds.
            IsFlushInFlight = false;
        }
    }

    void StartFlush()
    {
        if (MayFlush(force: false)) Fire(FlushAsync(force: false));
    }

    void CountDownToFlush()
    {
        if (m_flushTimer < 0 || (m_flushTimer -= DeltaTime) > 0) return;
        // Switched off before the attempt, so if MayFlush refuses, the upload waits for another
        // trigger instead of being tried every frame.
        m_flushTimer = NoFlush;
        StartFlush();
    }

    /// <summary>
    /// Forcing lifts only the IsResetting check; a pending switch reset blocks forced uploads too.
    /// An empty owner passes, as no account has claimed the progress yet.
    /// </summary>
    bool MayFlush(bool force) =>
        Backend.IsConnected
        && !EnableReadOnlyMode && !IsLockedForForcedUpdate && !IsSwitchResetPending && !IsFlushInFlight && (force || !IsResetting)
        && CurrentUid() is { } uid && (OwnerUid.Length == 0 || OwnerUid == uid);

    async Task SendAsync(PlayerSaveUpdate request, string owner)
    {
        UpdatePlayerSaveResponseDto? answer;
        try
        {
            // Both are persisted before the network call, the sent update first, so that a program
            // killed on the way can still find the changes.
            PersistSent();
            PersistJournal();
            // WaitAsync stops waiting but doesn't cancel the call, so the server may still store
            // an update that counts as failed here.
            answer = await Backend!.UpdatePlayerSaveAsync(new UpdatePlayerSaveDto(request))
                .WaitAsync(s_flushTimeout, Time.Provider);
        }
        catch (Exception e)
        {
            ScheduleFlushFailure(
                e is TimeoutException ? "UpdatePlayerSave timed out after 15 seconds." : "UpdatePlayerSave failed: " + e.Message);
            return;
        }

        if (answer == null && IsLockedForForcedUpdate)
        {
            Log.Warning("[PlayerSaveService] UpdatePlayerSave refused for the forced update; the flush is dropped, not retried.");
        }
        else if (answer == null)
        {
            ScheduleFlushFailure("UpdatePlayerSave returned no response.");
        }
        else if (CurrentUid() != owner)
        {
            // Unless a save has replaced the update, it is sent again should the account come back.
            ScheduleFlushFailure($"Flush answer for {owner} arrived after the account changed to {CurrentUid()}; dropped.");
        }
        // Otherwise a save from the server has replaced the update that this answer refers to.
        else if (m_engine.Sent == request)
        {
            TakeFlushAnswer(answer);
        }
    }

    void TakeFlushAnswer(UpdatePlayerSaveResponseDto answer)
    {
        // Caught before the engine sees it, so that a save without values can't take the place of
        // the device's progress.
        if (answer is
            {
                Status: UpdatePlayerSaveResponseDto.RemoteSaveIsNewer or UpdatePlayerSaveResponseDto.RemoteVersionIsNewer,
            } && !PlayerSaveEngine.HasValues(answer.Save))
        {
            Log.Exception(new InvalidDataException("[PlayerSaveService] Received a remote-newer status with a null save."));
            ScheduleFlushFailure("Remote-newer response did not include a save.");
            return;
        }

        var result = m_engine.OnFlushAnswer(answer.Status, answer.Timestamp, answer.Save);
        Log.Message($"[PlayerSaveService] Flush answer: status={answer.Status} now={Iso(answer.Timestamp)} "
            + $"answerSave={Iso(answer.Save?.Timestamp)} -> {result}");
        LastFlushSummary = $"{TimeOfDay} status={answer.Status} -> {result}";
        switch (result)
        {
            case PlayerSaveFlushResult.Acknowledged:
                // It may hold again what the server has forgotten, which no later start would notice.
                if (answer.Status == UpdatePlayerSaveResponseDto.RemoteSaveIsOlder) PersistJournal();
                PersistSave();
                PersistSent();
                ClearSeedPending();
                // Changes still in the journal, such as those made during the upload, go out after
                // another debounce.
                if (m_engine.HasJournal) m_flushTimer = FlushDebounceSeconds;
                break;
            case PlayerSaveFlushResult.Reset:
                ResetToNewerSave(RemoteNewerReason);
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
        // The engine chooses the delay, which replaces any countdown already running.
        m_flushTimer = m_engine.OnFlushFailed();
    }
}
