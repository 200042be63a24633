/*
 * Carries a switch offer from the question to the finished login. AcceptSwitchOfferAsync asks
 * through ConfirmAsync, then TakeOfferAsync uploads the save, holds the switch gates and accepts
 * the offer. Only then does RunSwitchTailAsync carry out the switch that the server has made. An
 * offer that isn't taken up is declined in the background, and an account that needs a newer build
 * ends in RefuseSwitchForUpdateAsync instead.
 */
using Core.UI;
using DorvoBrumo.Backend.Version;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Social;

/// <summary>The server's offer to move this device to another account: asking the player, and accepting it.</summary>
public sealed partial class SocialLoginService
{
    /// <summary>
    /// Isn't awaited, so the player doesn't wait for it. Without an offer id it does nothing.
    /// </summary>
    static void DeclineQuietly(string? offerId)
    {
        if (!string.IsNullOrEmpty(offerId)) Backend.Fire(Backend.DeclineOfferAsync(offerId));
    }

    /// <summary>
    /// The order of the arms matters: a conflict also arrives with a successful call, so it must be
    /// matched before the general success arm. There the detail is the outcome's name, or no_switch
    /// without a value.
    /// </summary>
    static LoginFailedException SwitchRefusal(CallResult<AcceptOfferResponseDto> result) => result switch
    {
        { ErrorCode: GameExceptions.IdentityOfferNotFound } => new("offer_expired", SignInFailedKey),
        { Value1.Outcome: AcceptOfferOutcome.Conflict } => new("offer_conflict", SignInFailedKey),
        { Success: true } => new("accept_refused", SignInFailedKey, result.Value1?.Outcome.ToString() ?? "no_switch"),
        _ => new("accept_refused", SignInFailedKey, $"{result.ErrorCode}"),
    };

    static async Task<bool> ConfirmAsync(SocialLoginAttempt attempt, SocialCredentialType type, SocialSignInResponseDto offer)
    {
        bool isNewGame = offer.Outcome == SocialSignInOutcome.NewAccountOffer;
        string provider = ProviderDisplayName(type);
        var watch = FlowWatch.Start();
        // Stays false if the popup is missing, and that decline is reported as well.
        bool accepted = false;
        if (isNewGame && DeleteAccountPopup.Instance != null)
        {
            HideSaveProgress();
            accepted = await DeleteAccountPopup.Instance.ConfirmNewGameAsync(provider);
        }
        else if (!isNewGame && ConfirmSwitchPopup.Instance != null)
        {
            accepted = await ConfirmSwitchPopup.Instance.ShowAsync(offer.Target, offer.ClaimRemovesProgress, provider);
        }

        SocialLoginAnalytics.SendConfirm(attempt, isNewGame ? "new_game" : "switch", accepted, watch.ElapsedMs, offer.OfferId);
        return accepted;
    }

    async Task AcceptSwitchOfferAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, SocialSignInResponseDto offer)
    {
        ShowProgress(false);
        bool isNewGame = offer.Outcome == SocialSignInOutcome.NewAccountOffer;
        // The flag is ignored for a new game, which goes straight to the question.
        if (offer.UpdateRequired && !isNewGame)
        {
            await RefuseSwitchForUpdateAsync(attempt, type, handler, offer.OfferId, detail: null);
            return;
        }

        if (!await ConfirmAsync(attempt, type, offer))
        {
            LogInfo($"{type} {offer.Outcome} {offer.OfferId} declined by the player.");
            DeclineQuietly(offer.OfferId);
            // The handler gets its own exception type for a decline, and no result popup is shown.
            handler?.OnLoginFailed(type, new UserDeclinedToSwitchAccountException());
            attempt.Cancel(isNewGame ? "new_game_confirm" : "switch_confirm");
            return;
        }

        ShowProgress(true);
        // Captured before the offer is taken, because by the time RunSwitchTailAsync uses it the
        // server has already switched the account.
        var origin = SwitchOrigin.Now();
        if (await TakeOfferAsync(offer) is not { } accountSwitch)
        {
            ShowProgress(false);
            // No offer id is passed, since the server has already answered the accept and there is
            // nothing left to decline.
            await RefuseSwitchForUpdateAsync(attempt, type, handler, offerId: null, "accept_refused");
            return;
        }

        await RunSwitchTailAsync(accountSwitch, origin, attempt);
        // Read once, so that the entitlement and the result popup follow the same answer even
        // though the claim below awaits.
        bool isHeld = IsHeldForUpdate;
        if (!isHeld) AttachOwnedRemoveAdsEntitlement();
        // Only the switch question is given ClaimRemovesProgress, so a new-game offer never counts
        // as a warning.
        if (accountSwitch.Reason == "load") await ClaimPhoneIfOfferedAsync(attempt, !isNewGame && offer.ClaimRemovesProgress);
        CompleteLogin(attempt, type, handler, showResult: !isHeld);
    }

    /// <summary>The switch that the server has made, with the gates held. Null if the other account needs a newer build.</summary>
    async Task<AccountSwitchDto?> TakeOfferAsync(SocialSignInResponseDto offer)
    {
        // Nothing has been accepted yet if the preparation fails, so the offer is declined before
        // the failure goes on to the caller.
        try { await PrepareForSwitchAsync(); }
        catch (Exception)
        {
            DeclineQuietly(offer.OfferId);
            throw;
        }

        var result = await Backend.AcceptOfferAsync(offer.OfferId);
        LogInfo($"AcceptOffer {offer.OfferId} ({offer.Outcome}): " + Describe(result, answer =>
            $"outcome={answer?.Outcome} switch={answer?.Switch?.SwitchId ?? "none"} to {answer?.Switch?.PlayerId ?? "-"}"));
        // The server may have switched although its answer was lost. The recovery asks again, and
        // has released the gates if it returns null.
        if (result == null)
            return await RecoverLostSwitchAnswerAsync()
                ?? throw new LoginFailedException("accept_unanswered", ConnectionProblemKey);
        // Returns with the gates still held, for the rest of the switch.
        if (result is { Success: true, Value1: { Outcome: AcceptOfferOutcome.Switch, Switch: { } made } }) return made;

        // The server has answered without a usable switch, so the pending mark is cleared with the
        // gates before either exit.
        ReleaseSwitchGates(clearPending: true);
        return result.ErrorCode == GameExceptions.ClientUpdateRequired ? null : throw SwitchRefusal(result);
    }

    async Task RefuseSwitchForUpdateAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, string? offerId, string? detail)
    {
        const string Reason = "target_update_required";
        Warn($"{type} sign-in: the other account needs a newer build than {App.Version} — "
            + $"the switch is refused ({detail ?? "offer"}).");
        // Three states: null if there was no popup to ask with, otherwise the player's choice.
        bool? wantsUpdate = null;
        if (AccountUpdatePopup.Instance != null)
        {
            HideSaveProgress();
            wantsUpdate = await AccountUpdatePopup.Instance.ConfirmAsync();
        }
        else
        {
            Toast(UpdateRequiredBodyKey);
        }

        DeclineQuietly(offerId);
        // A player who declines the update reads that the sign-in failed. With null or true the
        // key is the update text, which the toast has already shown in the null case.
        string messageKey = wantsUpdate == false ? ProviderSignInFailedKey : UpdateRequiredBodyKey;
        handler?.OnLoginFailed(type, new LoginFailedException(Reason, messageKey, detail));
        attempt.Fail(Reason, detail, messageKey);
        if (wantsUpdate == false) ShowFail(Message(type, messageKey));
        else if (wantsUpdate == true) ForcedUpdateService.Instance.OpenStore();
    }
}
