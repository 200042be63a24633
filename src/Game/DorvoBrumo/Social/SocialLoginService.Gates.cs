using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>
/// Preparation for an account switch: uploads everything of the current account, and holds the gates that suspend reconnects and
/// save resets.
/// </summary>
public sealed partial class SocialLoginService
{
    /// <summary>One for an upload that is still unanswered, and one for what has changed since.</summary>
    const int FlushRounds = 2;

    /// <summary>The gates are held, and no other account's login is stored yet.</summary>
    bool m_mustReleaseGates;

    static LoginFailedException NotSaved(string detail) => new("save_not_saved", SaveFailedKey, detail);

    static void SetGatesHeld(bool isHeld)
    {
        Backend.SwitchInProgress = isHeld;
        Save.CanReset = !isHeld;
    }

    static Promise<bool> WaitForFlushIdleAsync() =>
        BackendClock.WaitUntilAsync(static () => !Save.IsFlushInFlight, FlushWaitSeconds);

    /// <summary>Fails unless the server holds all of the save afterwards.</summary>
    static async Task SendSaveAsync()
    {
        for (int round = 0; round < FlushRounds && Save.HasPendingUpdates; round++)
        {
            if (!await WaitForFlushIdleAsync()) throw NotSaved("flush_timeout");
            var flush = Save.FlushAsync(force: true);
            if (!await flush.EndsWithin(TimeSpan.FromSeconds(FlushWaitSeconds))) throw NotSaved("flush_timeout");
            await flush;
        }

        if (Save.HasPendingUpdates) throw NotSaved("pending_updates");
    }

    async Task PrepareForSwitchAsync()
    {
        HoldSwitchGates();
        await SendSaveAsync();
        if (IAPService.Instance.HasPendingUploads)
        {
            if (!await BackendClock.WaitUntilAsync(static () => !IAPService.Instance.HasPendingUploads, FlushWaitSeconds))
                throw NotSaved("iap_pending");
            await SendSaveAsync();
        }

        Backend.Auth!.MarkSwitchAnswerPending();
    }

    void HoldSwitchGates()
    {
        m_mustReleaseGates = true;
        SetGatesHeld(true);
    }

    /// <param name="clearPending">It is known that the server has made no switch; otherwise the next connect asks.</param>
    void ReleaseSwitchGates(bool clearPending)
    {
        m_mustReleaseGates = false;
        if (clearPending) Backend.Auth!.ClearSwitchAnswerPending();
        SetGatesHeld(false);
        IAPService.Instance.ReconcileWithBackend();
        // A connection that closed while the gates were held hasn't been reconnected.
        if (!Backend.IsPlayerReady) Backend.Fire(Backend.DelayedReconnectAsync(RedialSeconds));
    }

    /// <summary>Null, with the gates released, if the server has made no switch or can't be asked.</summary>
    async Task<AccountSwitchDto?> RecoverLostSwitchAnswerAsync()
    {
        for (int attempt = 1; attempt <= SignInAttempts; attempt++)
        {
            await BackendClock.Delay(attempt * RetryDelaySeconds);
            var result = await Backend.ResumeAccountSwitchAsync();
            LogInfo($"Lost switch answer, ResumeAccountSwitch attempt {attempt}/{SignInAttempts}: "
                + Describe(result, answer => $"switch={answer?.Switch?.SwitchId ?? "none"}"));
            if (result is not { Success: true }) continue;
            if (result.Value1?.Switch == null) ReleaseSwitchGates(clearPending: true);
            return result.Value1?.Switch;
        }

        ReleaseSwitchGates(clearPending: false);
        return null;
    }
}
