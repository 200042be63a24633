/*
 * Moves the device to the account the server has switched to, in four logged steps: store the
 * login, adopt the save, reconnect, restore the progress. RunAsync does the first itself and
 * leaves the others to RestoreTargetAsync. The stored login is the turning point: a failure before
 * it leaves the player on the current account, while one after it is left to the next launch, for
 * which HoldForNextLaunch prepares. Only a finished restore sends the switch event and calls the
 * callback.
 */
using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;
using static DorvoBrumo.Social.SignInLog;
using static DorvoBrumo.Social.SignInScreens;

namespace DorvoBrumo.Social;

/// <summary>After the server has switched: this device takes the other account's login, save and connection.</summary>
/// <param name="switched">Called when the device plays the other account.</param>
sealed class AccountSwitch(SwitchGates gates, Action switched)
{
    static BackendService Backend => BackendService.Instance;

    static PlayerSaveService Save => PlayerSaveService.Instance;

    /// <param name="attempt">Null for a switch that is resumed.</param>
    public async Task RunAsync(AccountSwitchDto to, SwitchOrigin from, SocialLoginAttempt? attempt)
    {
        string tag = $"Switch {to.SwitchId} ({to.Reason}, {from.PlayerId} -> {to.PlayerId})";
        bool isStored = false, isRestored;
        try
        {
            string save = to.TargetSave is { } target ? $"v{target.Version} {target.Data?.Count ?? 0} keys" : "none";
            LogInfo($"{tag}: 1/4 storing the new login (kind {to.Kind}, signedIn [{JoinProviders(to.SignedInProviders)}], "
                + $"target save {save}).");
            if (from.IsGuest) LeftGuest.Remember(from.PlayerId);
            await Backend.Auth!.AdoptSwitchAsync(to);
            gates.OnLoginStored();
            isStored = true;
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
            // The new login is stored but its save may not be in place, so play is held until a
            // restart.
            HoldForNextLaunch(to, from, attempt, "restart");
            if (RestartPopup.Instance != null) RestartPopup.Instance.Show();
            throw new LoginFailedException("switch_restore_failed", null, cause.GetType().Name, cause);
        }

        // Ends without an exception and without calling the callback; a caller with an attempt can
        // tell by its RestartRequired.
        if (!isRestored)
        {
            Warn(tag + ": held for the forced update — the target's save was written by a newer build; "
                + "the next launch, on the updated build, finishes the restore.");
            HoldForNextLaunch(to, from, attempt, "other");
            return;
        }

        // The target's analytics id has been adopted by now, and the event reads it as the current
        // one.
        SocialLoginAnalytics.SendAccountSwitch(attempt, to, from);
        LogInfo($"Switched from {from.PlayerId} to {to.PlayerId} ({to.Reason}).");
        switched();
    }

    /// <summary>
    /// Null for no save, no data, no such key or a blank value.
    /// </summary>
    static string? TalvenIdOf(PlayerSave? save) =>
        save?.Data?.GetValueOrDefault(PlayerSaveService.TalvenIdKey) is string id && !string.IsNullOrWhiteSpace(id) ? id : null;

    /// <summary>False if the switch has to wait for a newer build.</summary>
    static async Task<bool> RestoreTargetAsync(AccountSwitchDto to, string tag)
    {
        // Compared at the end: if the restore has already brought a new session id, no further
        // reset is reported.
        string session = CommonAnalyticsValues.SessionId;
        Backend.Session.SetSignedInProviders(to.SignedInProviders, to.Kind);
        LogInfo(tag + ": 2/4 adopting the target's save.");
        Save.AdoptForSwitch(to.TargetSave);

        // The id is part of the save: set earlier, it would belong to the account that is left.
        AnalyticsManager.Instance.AdoptTalvenIdForSwitch(TalvenIdOf(to.TargetSave));

        LogInfo(tag + ": 3/4 reconnecting as the target.");
        await SwitchGates.WaitForConnectToEndAsync();
        await Backend.Link.ReconnectAsync();

        // Let go only after the reconnect. If a later step fails, HoldForNextLaunch holds the
        // gates again.
        SwitchGates.SetHeld(false);
        LogInfo($"{tag}: 4/4 restoring the target's progress (reset pending {Save.IsSwitchResetPending}, "
            + $"connected {Backend.IsConnected}).");
        // The same flag asks for the restore and tells whether it worked. Still set afterwards, it
        // means a wait for a newer build if the save is locked for the forced update, and a
        // failure if not.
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
        SwitchGates.SetHeld(true);
        Save.ArmSwitchReset();
        // Comes before the list is hidden, since CloseView reports just the first close and
        // OnSaveProgressHidden would give "other" as the method.
        SocialLoginAnalytics.CloseView(closeMethod);
        HideSaveProgress();
    }
}
