/*
 * Finishes a sign-in that adds a provider to the current account, and claims this device for an
 * account after a switch. AcceptLinkAsync accepts the server's offer, turns each refusal into a
 * LoginFailedException, and hands success to CompleteLink, which updates the backend's state
 * before the handler and the player hear of it. ClaimPhoneIfOfferedAsync is independent of that
 * path: it records its result on the attempt and lets the sign-in go on when the claim is refused.
 */
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Social;

/// <summary>Links a provider to the current account, and this device to an account that it has loaded.</summary>
public sealed partial class SocialLoginService
{
    /// <summary>Retries, since a lost answer usually means a lost connection, which needs a moment to come back.</summary>
    static async Task<bool> RefreshSessionWithRetryAsync()
    {
        // The pause grows with each call, and none follows the last: with three attempts, the
        // waits are one and two times RetryDelaySeconds.
        for (int call = 1; !await Backend.RefreshAuthSessionAsync(); call++)
        {
            if (call == SignInAttempts) return false;
            await BackendClock.Delay(call * RetryDelaySeconds);
        }

        return true;
    }

    static void AttachOwnedRemoveAdsEntitlement() => IAPService.Instance.AttachOwnedRemoveAdsEntitlement();

    /// <param name="wasWarned">The player has agreed to lose the progress that the device had of its own.</param>
    static async Task ClaimPhoneIfOfferedAsync(SocialLoginAttempt attempt, bool wasWarned)
    {
        // Stays the reported value for each early return below, including the one for a missing
        // warning.
        attempt.MainPhone = "not_offered";
        if (!await Backend.RefreshAuthSessionAsync() || !Backend.CanClaimPhone) return;
        // Read before the claim, so that the event and the log tell what the decision was based
        // on.
        bool removesProgress = Backend.ClaimRemovesProgress;
        if (removesProgress && !wasWarned)
        {
            LogInfo("Main phone not claimed, playing as a guest: it would remove progress that the player was not warned of.");
            return;
        }

        var result = await Backend.ClaimPhoneAsync();
        // A null result fails the pattern too, so no answer counts as a failed claim.
        if (result is not { Success: true, Value1.Claimed: true })
        {
            attempt.MainPhone = "claim_failed";
            Warn("Main phone not claimed, playing as a guest: "
                + (result == null ? "no answer" : result.Value1?.Reason ?? $"code {result.ErrorCode}"));
            return;
        }

        Backend.NoteClaimedPhone();
        TalvenAnalytics.SendEvent(new MainPhoneClaimedAnalyticsEvent(attempt.Id, removesProgress));
        attempt.MainPhone = "claimed";
        LogInfo($"This phone is a main phone of {Backend.PlayerId} now (own progress removed: {removesProgress}).");
    }

    async Task AcceptLinkAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, SocialSignInResponseDto offer)
    {
        var result = await Backend.AcceptOfferAsync(offer.OfferId);
        LogInfo($"AcceptOffer {offer.OfferId} (link): {Describe(result, answer => $"outcome={answer?.Outcome}")}");
        switch (result)
        {
            case null:
                // The link may have been made although its answer was lost, so the refreshed
                // session decides: if it holds the provider, the link completes as usual.
                if (await RefreshSessionWithRetryAsync() && IsSignedInWith(type)) break;
                throw new LoginFailedException("accept_unanswered", ConnectionProblemKey);
            case { Success: true, Value1: { Outcome: AcceptOfferOutcome.Linked } linked }:
                Backend.SetSignedInProviders(linked.SignedInProviders, null);
                break;
            case { Success: true, Value1.Outcome: AcceptOfferOutcome.Conflict }:
                throw new LoginFailedException("offer_conflict", SignInFailedKey);
            // Must stay below the Linked and Conflict cases, since it matches any other successful
            // answer that has a value.
            case { Success: true, Value1: { } other }:
                throw new LoginFailedException("accept_unexpected", SignInFailedKey, $"{other.Outcome}");
            case { ErrorCode: GameExceptions.IdentityOfferNotFound }:
                throw new LoginFailedException("offer_expired", SignInFailedKey);
            default:
                throw new LoginFailedException("accept_refused", SignInFailedKey, $"{result.ErrorCode}");
        }

        CompleteLink(attempt, type, handler);
    }

    /// <summary>
    /// Notes and publishes the link first, so that a handler that reads the linked state in
    /// OnLoginSuccess finds it updated.
    /// </summary>
    void CompleteLink(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        Backend.NoteProviderLinked(attempt.Provider);
        TalvenAnalytics.SendEvent(new SignInMethodLinkedAnalyticsEvent(attempt.Id, attempt.Provider));
        AttachOwnedRemoveAdsEntitlement();
        PublishAllLinkedStatuses();
        CompleteLogin(attempt, type, handler, showResult: true);
    }
}
