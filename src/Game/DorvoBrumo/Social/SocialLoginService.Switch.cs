using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>After the server has switched: this device takes the other account's login, save and connection.</summary>
public sealed partial class SocialLoginService
{
    const string TalvenIdSaveKey = "talven_id";
    const int RedialSeconds = 5;

    /// <summary>How often in a row a resumed switch was postponed, since the old account's save couldn't be uploaded.</summary>
    int m_postponedResumes;

    /// <summary>The server has made this switch, and its answer was lost. It waits for a quiet menu.</summary>
    AccountSwitchDto? m_lostSwitch;

    /// <summary>The other account's save was written by a newer build, which will finish the switch.</summary>
    public bool IsHeldForUpdate => Save.IsLockedForForcedUpdate && Save.IsSwitchResetPending;

    static string? TalvenIdOf(PlayerSave? save) =>
        save?.Data?.GetValueOrDefault(PlayerSaveEngine.MapKey(TalvenIdSaveKey)) is string id && !string.IsNullOrWhiteSpace(id)
            ? id
            : null;

    static Promise<bool> WaitForConnectToEndAsync() =>
        BackendClock.WaitUntilAsync(static () => !Backend.IsConnecting, FlushWaitSeconds);

    /// <summary>False if the switch has to wait for a newer build.</summary>
    static async Task<bool> RestoreTargetAsync(AccountSwitchDto to, string tag)
    {
        string session = CommonAnalyticsValues.SessionId;
        AnalyticsManager.Instance.AdoptTalvenIdForSwitch(TalvenIdOf(to.TargetSave));
        Backend.SetSignedInProviders(to.SignedInProviders, to.Kind);
        LogInfo(tag + ": 2/4 adopting the target's save.");
        Save.AdoptForSwitch(to.TargetSave);

        LogInfo(tag + ": 3/4 reconnecting as the target.");
        await WaitForConnectToEndAsync();
        await Backend.ReconnectAsync();

        SetGatesHeld(false);
        LogInfo($"{tag}: 4/4 restoring the target's progress (reset pending {Save.IsSwitchResetPending}, "
            + $"connected {Backend.IsConnected}).");
        if (Save.IsSwitchResetPending) await Save.ResetToRemoteWithLoadingAsync();
        if (Save.IsSwitchResetPending && Save.IsLockedForForcedUpdate) return false;
        if (Save.IsSwitchResetPending) throw new InvalidOperationException("The account's cloud save was not restored.");
        if (CommonAnalyticsValues.SessionId == session) TalvenAnalyticsDefaultEvents.OnAnalyticsSessionReset();
        return true;
    }

    /// <summary>The gates stay held for the rest of this run; the next one finds the stored login and restores its save.</summary>
    static void HoldForNextLaunch(AccountSwitchDto to, SwitchOrigin from, SocialLoginAttempt? attempt, string closeMethod)
    {
        attempt?.RestartRequired = true;
        SocialLoginAnalytics.StorePendingAccountSwitch(to, from);
        SetGatesHeld(true);
        Save.ArmSwitchReset();
        SocialLoginAnalytics.CloseView(closeMethod);
        HideSaveProgress();
    }

    /// <param name="attempt">Null for a switch that is resumed.</param>
    async Task RunSwitchTailAsync(AccountSwitchDto to, SwitchOrigin from, SocialLoginAttempt? attempt)
    {
        string tag = $"Switch {to.SwitchId} ({to.Reason}, {from.PlayerId} -> {to.PlayerId})";
        bool isStored = false, isRestored;
        try
        {
            string save = to.TargetSave is { } target ? $"v{target.Version} {target.Data?.Count ?? 0} keys" : "none";
            LogInfo($"{tag}: 1/4 storing the new login (kind {to.Kind}, signedIn [{JoinProviders(to.SignedInProviders)}], "
                + $"target save {save}).");
            await Backend.Auth!.AdoptSwitchAsync(to);
            (isStored, m_mustReleaseGates) = (true, false);
            attempt?.NoteSwitch(to.Reason, from.PlayerId, to.PlayerId);
            isRestored = await RestoreTargetAsync(to, tag);
        }
        catch (Exception exception)
        {
            var cause = Unwrap(exception);
            Warn($"{tag}: failed after the login was "
                + (isStored ? "stored — holding for a restart." : "NOT stored — staying on the current account."));
            Log.Exception(new InvalidOperationException("Account switch failed.", cause));
            if (!isStored) throw new LoginFailedException("switch_not_stored", ConnectionProblemKey, cause.GetType().Name, cause);
            HoldForNextLaunch(to, from, attempt, "restart");
            if (RestartPopup.Instance != null) RestartPopup.Instance.Show();
            throw new LoginFailedException("switch_restore_failed", null, cause.GetType().Name, cause);
        }

        if (!isRestored)
        {
            Warn(tag + ": held for the forced update — the target's save was written by a newer build; "
                + "the next launch, on the updated build, finishes the restore.");
            HoldForNextLaunch(to, from, attempt, "other");
            return;
        }

        SocialLoginAnalytics.SendAccountSwitch(attempt, to, from);
        LogInfo($"Switched from {from.PlayerId} to {to.PlayerId} ({to.Reason}).");
        AccountSwitched?.Invoke();
        PublishAllLinkedStatuses();
    }

    void OnSwitchResumeRequested(AccountSwitchDto accountSwitch)
    {
        bool isWaiting = m_lostSwitch != null;
        m_lostSwitch = accountSwitch;
        if (!isWaiting) ResumeSwitchAsync().Forget();
    }

    async Promise ResumeSwitchAsync()
    {
        // What is won during a switch would be lost, so it begins when nothing goes on, and covers the screen.
        await Promise.WaitUntil(() => !m_hasActiveOperation && Backend.IsPlayerReady && UIController.IsMenuQuiet);
        var accountSwitch = m_lostSwitch!;
        m_lostSwitch = null;
        // The player may have made another switch since.
        if (IsRestartPopupShown() || IsHeldForUpdate || !Backend.Auth!.IsSwitchAnswerPending) return;
        bool isPostponed = false;
        m_hasActiveOperation = true;
        try
        {
            ShowProgress(true);
            await WaitForConnectToEndAsync();
            bool isSent = await SendAllBeforeResumeAsync();
            isPostponed = !isSent && m_postponedResumes < SignInAttempts;
            m_postponedResumes = isPostponed ? m_postponedResumes + 1 : 0;
            if (isSent || (!isPostponed && await ConfirmLossAsync(accountSwitch)))
                await RunSwitchTailAsync(accountSwitch, SwitchOrigin.Now(), attempt: null);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("Resuming the account switch failed.", Unwrap(exception)));
        }
        finally
        {
            EndOperation();
            ShowProgress(false);
        }

        if (!isPostponed) return;
        await Promise.Wait(RedialSeconds);
        OnSwitchResumeRequested(accountSwitch);
    }

    /// <summary>The player may have played and bought since the answer was lost.</summary>
    async Task<bool> SendAllBeforeResumeAsync()
    {
        try
        {
            await PrepareForSwitchAsync();
            return true;
        }
        catch (Exception exception) when (Unwrap(exception) is LoginFailedException refusal)
        {
            Warn($"The save of the account that the resumed switch leaves was not sent: {refusal.Message}.");
            return false;
        }
    }

    /// <summary>
    /// The server may never again take anything from this session. Only the player gives up what it lacks; who doesn't stays with
    /// the old account, and can sign in again.
    /// </summary>
    async Task<bool> ConfirmLossAsync(AccountSwitchDto to)
    {
        ShowProgress(false);
        bool isAccepted = ConfirmSwitchPopup.Instance != null
            && await ConfirmSwitchPopup.Instance.ShowAsync(to.Target, removesProgress: true, provider: null);
        if (isAccepted) ShowProgress(true);
        else ReleaseSwitchGates(clearPending: true);
        return isAccepted;
    }
}
