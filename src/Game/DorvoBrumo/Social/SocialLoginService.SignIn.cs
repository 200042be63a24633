/*
 * Runs a sign-in from the tap to the server's answer. LoginInternalAsync checks the preconditions,
 * gets a credential from the provider, sends it with retries, and then completes the login,
 * accepts a link or starts the switch flow, depending on the outcome. Failures travel as
 * LoginFailedException, with a reason for analytics and a message key for the player, up to
 * RunOperationAsync, which gets the callbacks that report them. A closed provider sheet is the
 * exception: AskProviderAsync reports it itself and returns null.
 */
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Social;

/// <summary>From the provider's sheet to the server's answer: signed in, an offer to link, or an offer to switch.</summary>
public sealed partial class SocialLoginService
{
    /// <summary>Never fails: the player and the handler are told how it ended.</summary>
    /// <param name="attempt">The tap's analytics record, if the caller has created one.</param>
    public Promise LoginAsync(
        SocialCredentialType type, ILoginCallbackHandler? handler = null, SocialLoginAttempt? attempt = null) =>
        RunOperationAsync(
            type, SocialLoginAttempt.SignIn, attempt, tap => LoginInternalAsync(tap, type, handler),
            failure => handler?.OnLoginFailed(type, failure), messageKey => ShowFail(Message(type, messageKey)));

    /// <summary>
    /// Gives each known code its own reason, and a text that blames either the connection or the
    /// provider. Other codes become refused, with the number kept as detail.
    /// </summary>
    static LoginFailedException SignInRefusal(int code) => code switch
    {
        GameExceptions.IdentitySessionRequired => new("no_backend_session", ConnectionProblemKey),
        GameExceptions.ProviderCredentialInvalid => new("credential_invalid", ProviderSignInFailedKey),
        GameExceptions.ProviderVerificationUnavailable => new("verification_unavailable", ConnectionProblemKey),
        GameExceptions.ProviderNotConfigured => new("server_not_configured", ProviderSignInFailedKey),
        _ => new("refused", ProviderSignInFailedKey, $"{code}"),
    };

    /// <summary>Formats a call's result for the log.</summary>
    static string Describe<T>(CallResult<T>? result, Func<T?, string> rest) =>
        result == null ? "no answer" : $"success={result.Success} errorCode={result.ErrorCode} {rest(result.Value1)}";

    static async Task<CallResult<SocialSignInResponseDto>?> SignInWithRetryAsync(
        SocialLoginAttempt attempt, SocialCredentialDto credential)
    {
        // Has no end condition because the body returns: at the latest, call number SignInAttempts
        // gives back its result, even a null one.
        for (int call = 1; ; call++)
        {
            var watch = FlowWatch.Start();
            var result = await Backend.SocialSignInAsync(credential);
            attempt.SignInTries++;
            // Adds up over the calls, and leaves out the pauses between them.
            attempt.ServerMs = (attempt.ServerMs ?? 0) + watch.ElapsedMs;
            LogInfo($"SocialSignIn attempt {call}/{SignInAttempts}: {Describe(result, _ => $"message={result!.Message}")}");
            // Only a lost answer or an unavailable verification can turn out differently with the
            // same credential; any other refusal is returned at once.
            bool mayHelp = result is null or { Success: false, ErrorCode: GameExceptions.ProviderVerificationUnavailable };
            if (!mayHelp || call == SignInAttempts) return result;
            await BackendClock.Delay(call * RetryDelaySeconds);
        }
    }

    async Task LoginInternalAsync(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        await EnsureMaySignInAsync(type);
        // Null means that the handler, the attempt and the player have already been told.
        if (await AskProviderAsync(attempt, type, handler) is not { } credential) return;
        var result = await SignInWithRetryAsync(attempt, credential)
            ?? throw new LoginFailedException("sign_in_unanswered", ConnectionProblemKey);
        // A successful call without a value is treated as a refusal as well.
        if (result is not { Success: true, Value1: { } offer }) throw SignInRefusal(result.ErrorCode);

        LogInfo($"{credential.Provider} sign-in answered {offer.Outcome} (offer {offer.OfferId ?? "none"}, "
            + $"autoAccept {offer.AutoAccept}, claimRemovesProgress {offer.ClaimRemovesProgress}, "
            + $"target {DescribeAccount(offer.Target)}, current {DescribeAccount(offer.Current)}, "
            + $"signedIn [{JoinProviders(offer.SignedInProviders)}]).");
        // Sent before the outcome is acted on, so the answer is reported even if a later step
        // fails.
        SocialLoginAnalytics.SendAnswered(attempt, offer);
        switch (offer.Outcome)
        {
            case SocialSignInOutcome.SignedIn:
                Backend.SetSignedInProviders(offer.SignedInProviders, null);
                CompleteLogin(attempt, type, handler, showResult: true);
                break;
            case SocialSignInOutcome.LinkOffer:
                await AcceptLinkAsync(attempt, type, handler, offer);
                break;
            // These share one path; ConfirmAsync picks the question by whether the outcome is
            // NewAccountOffer.
            case SocialSignInOutcome.NewAccountOffer or SocialSignInOutcome.ConflictOffer or SocialSignInOutcome.LoadOffer:
                await AcceptSwitchOfferAsync(attempt, type, handler, offer);
                break;
            default:
                throw new LoginFailedException("unknown_outcome", ProviderSignInFailedKey);
        }
    }

    /// <summary>
    /// Runs before the provider's sheet opens, so the player isn't asked to sign in there when the
    /// attempt can't go on.
    /// </summary>
    async Task EnsureMaySignInAsync(SocialCredentialType type)
    {
        if (!IdentityAvailable)
            throw new LoginFailedException(IsLegacySession ? "legacy_session" : "backend_offline", ConnectionProblemKey);
        // Waits for an upload under way to end, and gives up after FlushWaitSeconds.
        if (!await WaitForFlushIdleAsync()) throw new LoginFailedException("save_flush_timeout", ConnectionProblemKey);
        // Checked after the wait, which may have taken seconds, so it sees the current state.
        if (IsSignedInWith(type)) throw new LoginFailedException("already_signed_in", ProviderSignInFailedKey);
        if (type != SocialCredentialType.Google || GoogleCredentialProvider.IsConfigured) return;
        Warn("Google sign-in is not configured: no type-3 OAuth client exists.");
        throw new LoginFailedException("google_client_missing", ProviderSignInFailedKey);
    }

    /// <summary>Null if the player has closed the provider's sheet, which ends the sign-in.</summary>
    async Task<SocialCredentialDto?> AskProviderAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        var watch = FlowWatch.Start();
        SocialCredentialDto credential;
        try
        {
            // The inner finally sets the time on success, cancel and failure alike, before a catch
            // body below ends the attempt and reports it.
            try { credential = await GetCredentialProvider(type).GetCredentialAsync(); }
            finally { attempt.SheetMs = watch.ElapsedMs; }
        }
        catch (Exception exception) when (Unwrap(exception) is OperationCanceledException closed)
        {
            LogInfo($"{type} sign-in: the player closed the provider sheet ({closed.Message}).");
            handler?.OnLoginFailed(type, closed);
            attempt.Cancel("provider_sheet");
            ShowCancelled(type);
            return null;
        }
        catch (Exception exception)
        {
            var failure = Unwrap(exception);
            Warn($"{type} sign-in: the provider gave no credential ({failure.GetType().Name}: {failure.Message}).");
            Log.Exception(failure);
            // An InvalidOperationException is reported as an unavailable SDK. Anything else keeps
            // its type name as detail, for example TimeoutException.
            throw failure is InvalidOperationException
                ? new LoginFailedException("provider_sdk_unavailable", ProviderSignInFailedKey)
                : new LoginFailedException("provider_error", ProviderSignInFailedKey, failure.GetType().Name);
        }

        // Facebook's mode is told by the token it returned: an id token means limited, none means
        // classic.
        if (type == SocialCredentialType.Facebook) attempt.LoginMode = Has(credential.IdToken) ? "limited" : "classic";
        // Logs only whether each field is filled, which keeps the tokens themselves out of the
        // log.
        LogInfo($"{type} credential received: id_token={Has(credential.IdToken)} access_token={Has(credential.AccessToken)} "
            + $"authorization_code={Has(credential.AuthorizationCode)} raw_nonce={Has(credential.RawNonce)} "
            + $"provider_user_id={Has(credential.ProviderUserId)}.");
        return credential;

        static bool Has(string? value) => !string.IsNullOrEmpty(value);
    }

    /// <summary>
    /// The shared end of a successful sign-in, link or switch. The handler hears of it even when
    /// showResult is false, as it is for a switch held for an update.
    /// </summary>
    void CompleteLogin(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, bool showResult)
    {
        handler?.OnLoginSuccess(type);
        attempt.Succeed();
        if (showResult) ShowSuccess(type);
    }
}
