using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using ZarederIdeve.Contracts.Communication.HubDtos;
using static DorvoBrumo.Social.SignInLog;

namespace DorvoBrumo.Social;

/// <summary>
/// Preparation for an account switch: uploads everything of the current account, and holds the gates that suspend reconnects and
/// save resets.
/// </summary>
sealed class SwitchGates
{
    public const int RedialSeconds = 5;

    const float FlushWaitSeconds = 15;

    /// <summary>One for an upload that is still unanswered, and one for what has changed since.</summary>
    const int FlushRounds = 2;

    /// <summary>The gates are held, and no other account's login is stored yet.</summary>
    bool m_mustReleaseGates;

    static BackendService Backend => BackendService.Instance;

    static PlayerSaveService Save => PlayerSaveService.Instance;

    public static LoginFailedException NotSaved(string detail) => new("save_not_saved", SignInScreens.SaveFailedKey, detail);

    public static void SetHeld(bool isHeld)
    {
        Backend.SwitchInProgress = isHeld;
        Save.CanReset = !isHeld;
    }

    public static Promise<bool> WaitForFlushIdleAsync() =>
        BackendClock.WaitUntilAsync(static () => !Save.IsFlushInFlight, FlushWaitSeconds);

    public static Promise<bool> WaitForConnectToEndAsync() =>
        BackendClock.WaitUntilAsync(static () => !Backend.Link.IsConnecting, FlushWaitSeconds);

    /// <summary>Fails unless the server holds all of the save afterwards.</summary>
    public static async Task SendSaveAsync()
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

    public async Task PrepareForSwitchAsync()
    {
        Hold();
        await SendSaveAsync();
        if (IAPService.Instance.HasPendingUploads)
        {
            if (!await BackendClock.WaitUntilAsync(static () => !IAPService.Instance.HasPendingUploads, FlushWaitSeconds))
                throw NotSaved("iap_pending");
            await SendSaveAsync();
        }

        Backend.Auth!.MarkSwitchAnswerPending();
    }

    /// <summary>
    /// For a switch whose answer was lost, since the player may have played and bought since then. False if not all could be sent.
    /// </summary>
    public async Task<bool> TryPrepareForResumeAsync()
    {
        try
        {
            await PrepareForSwitchAsync();
            return true;
        }
        catch (LoginFailedException refusal)
        {
            Warn($"The save of the account that the resumed switch leaves was not sent: {refusal.Message}.");
            return false;
        }
    }

    public void Hold()
    {
        m_mustReleaseGates = true;
        SetHeld(true);
    }

    /// <summary>The other account's login has been stored: from now on the gates stay held until its save is there.</summary>
    public void OnLoginStored() => m_mustReleaseGates = false;

    /// <summary>For the end of an operation, however it ended.</summary>
    public void ReleaseUnlessStored()
    {
        if (m_mustReleaseGates) Release(clearPending: false);
    }

    /// <param name="clearPending">It is known that the server has made no switch; otherwise the next connect asks.</param>
    public void Release(bool clearPending)
    {
        m_mustReleaseGates = false;
        if (clearPending) Backend.Auth!.ClearSwitchAnswerPending();
        SetHeld(false);
        IAPService.Instance.ReconcileWithBackend();
        // A connection that closed while the gates were held hasn't been reconnected.
        if (!Backend.IsPlayerReady) Backend.Fire(Backend.Link.DelayedReconnectAsync(RedialSeconds));
    }

    /// <summary>Null, with the gates released, if the server has made no switch or can't be asked.</summary>
    public async Task<AccountSwitchDto?> RecoverLostSwitchAnswerAsync()
    {
        for (int attempt = 1; attempt <= SocialLoginService.SignInAttempts; attempt++)
        {
            await BackendClock.Delay(attempt * SocialLoginService.RetryDelaySeconds);
            var result = await Backend.Session.ResumeAccountSwitchAsync();
            LogInfo($"Lost switch answer, ResumeAccountSwitch attempt {attempt}/{SocialLoginService.SignInAttempts}: "
                + Describe(result, answer => $"switch={answer?.Switch?.SwitchId ?? "none"}"));
            if (result is not { Success: true }) continue;
            if (result.Value1?.Switch == null) Release(clearPending: true);
            return result.Value1?.Switch;
        }

        Release(clearPending: false);
        return null;
    }
}
