using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Backend.Version;
using DorvoBrumo.IAP;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Errors;
using static DorvoBrumo.Social.SignInLog;
using static DorvoBrumo.Social.SignInScreens;

namespace DorvoBrumo.Social;

/// <summary>
/// Signing in with a provider, to play one account on several devices. One operation runs at a time: a sign-in, a sign-out, a
/// resumed switch or a reset of the identity.
/// </summary>
public sealed class SocialLoginService : Service<SocialLoginService>
{
    internal const int SignInAttempts = 3;
    internal const float RetryDelaySeconds = 1.5f;

    readonly SignInScreens m_screens = new();
    readonly SwitchGates m_gates = new();
    readonly ProviderSheet m_sheet;
    readonly AccountSwitch m_switch;

    bool m_hasActiveOperation;

    /// <summary>The server has made this switch, and its answer was lost. It waits until it can be finished.</summary>
    AccountSwitchDto? m_lostSwitch;

    public SocialLoginService()
    {
        m_sheet = new ProviderSheet(m_screens);
        m_switch = new AccountSwitch(m_gates, OnSwitched);
    }

    /// <summary>Raised with the provider and whether the account is linked to it.</summary>
    public event Action<SocialCredentialType, bool>? LinkedStatusChanged;

    /// <summary>The device plays another account now, and has its progress.</summary>
    public event Action? AccountSwitched;

    /// <summary>The offered providers whose SDK is available on this machine.</summary>
    public IReadOnlyList<SocialCredentialType> AvailableProviders
    {
        get
        {
            List<SocialCredentialType> types = [];
            if (OutsideServices.Google != null) types.Add(SocialCredentialType.Google);
            if (OutsideServices.Facebook != null) types.Add(SocialCredentialType.Facebook);
            return types;
        }
    }

    public bool IsBusy => m_hasActiveOperation;

    public bool IdentityAvailable => Backend.IsConnected && Backend.Auth?.Mode == BackendAuthMode.Backend;

    public bool IsLegacySession => Backend.Auth?.Mode == BackendAuthMode.Legacy;

    /// <summary>The other account's save was written by a newer build, which will finish the switch.</summary>
    public bool IsHeldForUpdate => Save.IsLockedForForcedUpdate && Save.IsSwitchResetPending;

    static BackendService Backend => BackendService.Instance;

    static PlayerSaveService Save => PlayerSaveService.Instance;

    /// <summary>The provider's name for the server and for analytics.</summary>
    public static string ProviderKey(SocialCredentialType type) => type.ToString().ToLowerInvariant();

    public static string ProviderDisplayName(SocialCredentialType type) => type.ToString();

    public override void OnCreate()
    {
        base.OnCreate();
        Save.ResetCompleted += SocialLoginAnalytics.TrySendPendingAccountSwitch;
        Save.ResetCompleted += DeletedAccount.Settle;
        Backend.Connected += DeletedAccount.Settle;
        Backend.PlayerChanged += OnPlayerChanged;
        Backend.Session.AuthSessionChanged += LeftGuest.OnSessionChanged;
        Backend.Session.AuthSessionChanged += PublishAllLinkedStatuses;
        Backend.Session.SignedOutByServer += OnSignedOutByServer;
        Backend.SwitchResumeRequested += OnSwitchResumeRequested;
    }

    public override void OnQuit()
    {
        base.OnQuit();
        Save.ResetCompleted -= SocialLoginAnalytics.TrySendPendingAccountSwitch;
        Save.ResetCompleted -= DeletedAccount.Settle;
        Backend.Connected -= DeletedAccount.Settle;
        Backend.PlayerChanged -= OnPlayerChanged;
        Backend.Session.AuthSessionChanged -= LeftGuest.OnSessionChanged;
        Backend.Session.AuthSessionChanged -= PublishAllLinkedStatuses;
        Backend.Session.SignedOutByServer -= OnSignedOutByServer;
        Backend.SwitchResumeRequested -= OnSwitchResumeRequested;
    }

    /// <summary>The provider is linked to this account, whether or not this device is signed in with it.</summary>
    public bool IsLinkedTo(SocialCredentialType type) =>
        Backend.Player?.SocialAuth?.Providers?.GetValueOrDefault(ProviderKey(type)) != null;

    public bool IsSignedInWith(SocialCredentialType type) => Backend.Session.SignedInProviders.Contains(ProviderKey(type));

    /// <summary>The device is a guest of the account, and this provider is all that lets it in.</summary>
    public bool SignOutEndsSession(SocialCredentialType type) =>
        IsSignedInWith(type)
        && Backend.Session is { AuthSessionKind: not AccountSession.HomeSessionKind, SignedInProviders.Count: 1 };

    public void PublishAllLinkedStatuses()
    {
        foreach (var type in Enum.GetValues<SocialCredentialType>()) Listeners.Notify(LinkedStatusChanged, type, IsLinkedTo(type));
    }

    /// <summary>Never fails: the player and the handler are told how it ended.</summary>
    /// <param name="attempt">The tap's analytics record, if the caller has created one.</param>
    public Promise LoginAsync(
        SocialCredentialType type, ILoginCallbackHandler? handler = null, SocialLoginAttempt? attempt = null) =>
        RunOperationAsync(
            type, SocialLoginAttempt.SignIn, attempt, tap => LoginInternalAsync(tap, type, handler),
            failure => handler?.OnLoginFailed(type, failure), messageKey => ShowSignInFailed(type, messageKey, handler));

    /// <inheritdoc cref="LoginAsync"/>
    public Promise LogoutAsync(
        SocialCredentialType type, ILoginCallbackHandler? handler = null, SocialLoginAttempt? attempt = null) =>
        RunOperationAsync(
            type, SocialLoginAttempt.SignOut, attempt, tap => LogoutInternalAsync(tap, type, handler),
            failure => handler?.OnLogoutFailed(type, failure), Toast);

    /// <summary>Whether the server has retired this device's identity. The caller then wipes the local data and quits.</summary>
    public async Promise<bool> ResetIdentityAsync(bool deleteAccount)
    {
        if (IsBusy || !IdentityAvailable || Backend.SwitchInProgress || Save.IsResetPending)
        {
            Warn("Reset identity refused: offline, legacy login, or a switch/restore is in progress.");
            return false;
        }

        m_hasActiveOperation = true;
        try
        {
            var result = await Backend.Session.DevResetIdentityAsync(deleteAccount);
            if (result is not { Success: true })
            {
                bool isProduction = result?.ErrorCode == GameExceptions.IdentityToolNotAllowed;
                Warn($"Reset identity refused: the backend {(isProduction ? "is a production deployment" : "did not answer")}.");
                return false;
            }

            await Backend.Auth!.ForgetLocalIdentityAsync();
            Backend.Session.ForgetSignedInProviders();
            BackendAuth.Firebase?.SignOut();
            LogInfo($"Identity reset (deleteAccount: {deleteAccount}): binding retired, local credentials forgotten.");
            return true;
        }
        finally
        {
            m_hasActiveOperation = false;
        }
    }

    /// <summary>Brings the list of providers back if the operation has closed it.</summary>
    public void ReopenSaveProgress()
    {
        if (IsRestartPopupShown() || IsHeldForUpdate) return;
        if (IsShown(static hub => hub.SettingsUI)) UIController.Instance!.ShowSaveProgressUI(true);
        else SocialLoginAnalytics.CloseView("other");
    }

    void ShowSignInFailed(SocialCredentialType type, string messageKey, ILoginCallbackHandler? handler) =>
        m_screens.ShowFail(Message(type, messageKey), retry: () => LoginAsync(type, handler).Forget());

    /// <summary>What a sign-in and a sign-out share: the attempt, the busy flag, the progress cover, and the tidying up.</summary>
    /// <param name="onFailed">Tells the caller.</param>
    /// <param name="showFailure">Tells the player, by the key of a text.</param>
    async Promise RunOperationAsync(
        SocialCredentialType type, string action, SocialLoginAttempt? given, Func<SocialLoginAttempt, Task> operation,
        Action<Exception> onFailed, Action<string> showFailure)
    {
        var attempt = given
            ?? SocialLoginAnalytics.BeginTap(type, action, IsBusy ? SocialLoginAttempt.Busy : SocialLoginAttempt.Requested);
        if (IsBusy)
        {
            onFailed(new InvalidOperationException("A social login operation is already running."));
            if (attempt.IsRequested) attempt.Fail("unexpected", "busy", null);
        }
        else
        {
            bool reopens = action == SocialLoginAttempt.SignIn && IsSaveProgressShown();
            m_hasActiveOperation = true;
            try
            {
                m_screens.ShowProgress(true);
                LogState($"{type} {action.Replace('_', '-')} started (attempt {attempt.Id})");
                await operation(attempt);
            }
            catch (Exception exception)
            {
                ReportFailure(attempt, Unwrap(exception), onFailed, showFailure);
            }
            finally
            {
                EndOperation();
                m_screens.ShowProgress(false);
                if (reopens) ReopenSaveProgress();
            }
        }

        if (given == null) SocialLoginAnalytics.EndTap(attempt);
    }

    static void ReportFailure(SocialLoginAttempt attempt, Exception failure, Action<Exception> onFailed, Action<string> show)
    {
        var known = failure as LoginFailedException;
        string? messageKey = IsRestartPopupShown() ? null : known?.MessageKey ?? ConnectionProblemKey;
        // A refusal or a lost connection is no fault of the game.
        if (known != null) Warn($"{attempt.Provider} {attempt.Action} failed: {known.Message} (shown: {messageKey ?? "nothing"}).");
        else Log.Exception(failure);
        onFailed(failure);
        attempt.Fail(known?.Reason ?? "unexpected", known != null ? known.Detail : failure.GetType().Name, messageKey);
        if (messageKey != null) show(messageKey);
    }

    /// <summary>However it ended, no gate stays held unless another account's login has been stored.</summary>
    void EndOperation()
    {
        m_gates.ReleaseUnlessStored();
        m_hasActiveOperation = false;
        PublishAllLinkedStatuses();
    }

    void OnSwitched()
    {
        Listeners.Notify(AccountSwitched);
        PublishAllLinkedStatuses();
    }

    void OnPlayerChanged(Player? player) => PublishAllLinkedStatuses();

    void OnSignedOutByServer() => TellSignedOutAsync().Forget();

    /// <summary>Otherwise the game that was played here would seem lost.</summary>
    async Promise TellSignedOutAsync()
    {
        await Promise.WaitUntil(() => !IsBusy && !Save.IsResetPending && UIController.IsMenuQuiet);
        m_screens.ShowSignedOut();
    }

    static void LogState(string what)
    {
        LogInfo($"{what}: player={Backend.PlayerId} connected={Backend.IsConnected} login={Backend.Auth?.Mode} "
            + $"session={Backend.Session.AuthSessionKind ?? "-"} signedIn [{JoinProviders(Backend.Session.SignedInProviders)}] "
            + $"switchInProgress={Backend.SwitchInProgress}.");
    }

    async Task LoginInternalAsync(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        await EnsureMaySignInAsync(type);
        if (await m_sheet.AskAsync(attempt, type, handler) is not { } credential) return;
        var result = await SignInWithRetryAsync(attempt, credential)
            ?? throw new LoginFailedException("sign_in_unanswered", ConnectionProblemKey);
        if (result is not { Success: true, Value1: { } offer }) throw SignInRefusal(result.ErrorCode);

        LogInfo($"{credential.Provider} sign-in answered {offer.Outcome} (offer {offer.OfferId ?? "none"}, "
            + $"autoAccept {offer.AutoAccept}, claimRemovesProgress {offer.ClaimRemovesProgress}, "
            + $"target {DescribeAccount(offer.Target)}, current {DescribeAccount(offer.Current)}, "
            + $"signedIn [{JoinProviders(offer.SignedInProviders)}]).");
        SocialLoginAnalytics.SendAnswered(attempt, offer);
        switch (offer.Outcome)
        {
            case SocialSignInOutcome.SignedIn:
                Backend.Session.SetSignedInProviders(offer.SignedInProviders, null);
                CompleteLogin(attempt, type, handler, showResult: true);
                break;
            case SocialSignInOutcome.LinkOffer:
                await AcceptLinkAsync(attempt, type, handler, offer);
                break;
            case SocialSignInOutcome.NewAccountOffer or SocialSignInOutcome.ConflictOffer or SocialSignInOutcome.LoadOffer:
                await AcceptSwitchOfferAsync(attempt, type, handler, offer);
                break;
            default:
                throw new LoginFailedException("unknown_outcome", ProviderSignInFailedKey);
        }
    }

    async Task EnsureMaySignInAsync(SocialCredentialType type)
    {
        if (!IdentityAvailable)
            throw new LoginFailedException(IsLegacySession ? "legacy_session" : "backend_offline", ConnectionProblemKey);
        if (!await SwitchGates.WaitForFlushIdleAsync()) throw new LoginFailedException("save_flush_timeout", ConnectionProblemKey);
        if (IsSignedInWith(type)) throw new LoginFailedException("already_signed_in", ProviderSignInFailedKey);
        if (type != SocialCredentialType.Google || GoogleCredentialProvider.IsConfigured) return;
        Warn("Google sign-in is not configured: no type-3 OAuth client exists.");
        throw new LoginFailedException("google_client_missing", ProviderSignInFailedKey);
    }

    static async Task<CallResult<SocialSignInResponseDto>?> SignInWithRetryAsync(
        SocialLoginAttempt attempt, SocialCredentialDto credential)
    {
        for (int call = 1; ; call++)
        {
            var watch = FlowWatch.Start();
            var result = await Backend.Session.SocialSignInAsync(credential);
            attempt.SignInTries++;
            attempt.ServerMs = (attempt.ServerMs ?? 0) + watch.ElapsedMs;
            LogInfo($"SocialSignIn attempt {call}/{SignInAttempts}: {Describe(result, _ => $"message={result!.Message}")}");
            bool mayHelp = result is null or { Success: false, ErrorCode: GameExceptions.ProviderVerificationUnavailable };
            if (!mayHelp || call == SignInAttempts) return result;
            await BackendClock.Delay(call * RetryDelaySeconds);
        }
    }

    static LoginFailedException SignInRefusal(int code) => code switch
    {
        GameExceptions.IdentitySessionRequired => new("no_backend_session", ConnectionProblemKey),
        GameExceptions.ProviderCredentialInvalid => new("credential_invalid", ProviderSignInFailedKey),
        GameExceptions.ProviderVerificationUnavailable => new("verification_unavailable", ConnectionProblemKey),
        GameExceptions.ProviderNotConfigured => new("server_not_configured", ProviderSignInFailedKey),
        _ => new("refused", ProviderSignInFailedKey, $"{code}"),
    };

    void CompleteLogin(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, bool showResult)
    {
        handler?.OnLoginSuccess(type);
        attempt.Succeed();
        if (showResult) m_screens.ShowSuccess(type);
    }

    async Task AcceptLinkAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, SocialSignInResponseDto offer)
    {
        var result = await Backend.Session.AcceptOfferAsync(offer.OfferId);
        LogInfo($"AcceptOffer {offer.OfferId} (link): {Describe(result, answer => $"outcome={answer?.Outcome}")}");
        switch (result)
        {
            case null:
                if (await RefreshSessionWithRetryAsync() && IsSignedInWith(type)) break;
                throw new LoginFailedException("accept_unanswered", ConnectionProblemKey);
            case { Success: true, Value1: { Outcome: AcceptOfferOutcome.Linked } linked }:
                Backend.Session.SetSignedInProviders(linked.SignedInProviders, null);
                break;
            case { Success: true, Value1.Outcome: AcceptOfferOutcome.Conflict }:
                throw new LoginFailedException("offer_conflict", SignInFailedKey);
            case { Success: true, Value1: { } other }:
                throw new LoginFailedException("accept_unexpected", SignInFailedKey, $"{other.Outcome}");
            case { ErrorCode: GameExceptions.IdentityOfferNotFound }:
                throw new LoginFailedException("offer_expired", SignInFailedKey);
            default:
                throw new LoginFailedException("accept_refused", SignInFailedKey, $"{result.ErrorCode}");
        }

        CompleteLink(attempt, type, handler);
    }

    /// <summary>Retries, since a lost answer usually means a lost connection, which needs a moment to come back.</summary>
    static async Task<bool> RefreshSessionWithRetryAsync()
    {
        for (int call = 1; !await Backend.Session.RefreshAuthSessionAsync(); call++)
        {
            if (call == SignInAttempts) return false;
            await BackendClock.Delay(call * RetryDelaySeconds);
        }

        return true;
    }

    void CompleteLink(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        Backend.NoteProviderLinked(attempt.Provider);
        TalvenAnalytics.SendEvent(new SignInMethodLinkedAnalyticsEvent(attempt.Id, attempt.Provider));
        IAPService.Instance.AttachOwnedRemoveAdsEntitlement();
        PublishAllLinkedStatuses();
        CompleteLogin(attempt, type, handler, showResult: true);
    }

    async Task AcceptSwitchOfferAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, SocialSignInResponseDto offer)
    {
        m_screens.ShowProgress(false);
        bool isNewGame = offer.Outcome == SocialSignInOutcome.NewAccountOffer;
        if (offer.UpdateRequired && !isNewGame)
        {
            await RefuseSwitchForUpdateAsync(attempt, type, handler, offer.OfferId, detail: null);
            return;
        }

        if (!await ConfirmOfferAsync(attempt, type, offer))
        {
            LogInfo($"{type} {offer.Outcome} {offer.OfferId} declined by the player.");
            DeclineQuietly(offer.OfferId);
            handler?.OnLoginFailed(type, new UserDeclinedToSwitchAccountException());
            attempt.Cancel(isNewGame ? "new_game_confirm" : "switch_confirm");
            return;
        }

        m_screens.ShowProgress(true);
        var origin = SwitchOrigin.Now();
        if (await TakeOfferAsync(offer) is not { } accountSwitch)
        {
            m_screens.ShowProgress(false);
            await RefuseSwitchForUpdateAsync(attempt, type, handler, offerId: null, "accept_refused");
            return;
        }

        await m_switch.RunAsync(accountSwitch, origin, attempt);
        bool isHeld = IsHeldForUpdate;
        if (!isHeld) IAPService.Instance.AttachOwnedRemoveAdsEntitlement();
        if (accountSwitch.Reason == "load") await ClaimPhoneIfOfferedAsync(attempt, !isNewGame && offer.ClaimRemovesProgress);
        CompleteLogin(attempt, type, handler, showResult: !isHeld);
    }

    /// <summary>The switch that the server has made, with the gates held. Null if the other account needs a newer build.</summary>
    async Task<AccountSwitchDto?> TakeOfferAsync(SocialSignInResponseDto offer)
    {
        try { await m_gates.PrepareForSwitchAsync(); }
        catch (Exception)
        {
            DeclineQuietly(offer.OfferId);
            throw;
        }

        var result = await Backend.Session.AcceptOfferAsync(offer.OfferId);
        LogInfo($"AcceptOffer {offer.OfferId} ({offer.Outcome}): " + Describe(result, answer =>
            $"outcome={answer?.Outcome} switch={answer?.Switch?.SwitchId ?? "none"} to {answer?.Switch?.PlayerId ?? "-"}"));
        if (result == null)
            return await m_gates.RecoverLostSwitchAnswerAsync()
                ?? throw new LoginFailedException("accept_unanswered", ConnectionProblemKey);
        if (result is { Success: true, Value1: { Outcome: AcceptOfferOutcome.Switch, Switch: { } made } }) return made;

        m_gates.Release(clearPending: true);
        return result.ErrorCode == GameExceptions.ClientUpdateRequired ? null : throw SwitchRefusal(result);
    }

    static LoginFailedException SwitchRefusal(CallResult<AcceptOfferResponseDto> result) => result switch
    {
        { ErrorCode: GameExceptions.IdentityOfferNotFound } => new("offer_expired", SignInFailedKey),
        { Value1.Outcome: AcceptOfferOutcome.Conflict } => new("offer_conflict", SignInFailedKey),
        { Success: true } => new("accept_refused", SignInFailedKey, result.Value1?.Outcome.ToString() ?? "no_switch"),
        _ => new("accept_refused", SignInFailedKey, $"{result.ErrorCode}"),
    };

    static void DeclineQuietly(string? offerId)
    {
        if (!string.IsNullOrEmpty(offerId)) Backend.Fire(Backend.Session.DeclineOfferAsync(offerId));
    }

    async Task RefuseSwitchForUpdateAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler, string? offerId, string? detail)
    {
        const string Reason = "target_update_required";
        Warn($"{type} sign-in: the other account needs a newer build than {App.Version} — "
            + $"the switch is refused ({detail ?? "offer"}).");
        bool? wantsUpdate = null;
        if (AccountUpdatePopup.Instance != null)
        {
            wantsUpdate = await AccountUpdatePopup.Instance.ConfirmAsync();
        }
        else
        {
            Toast(UpdateRequiredBodyKey);
        }

        DeclineQuietly(offerId);
        string messageKey = wantsUpdate == false ? ProviderSignInFailedKey : UpdateRequiredBodyKey;
        handler?.OnLoginFailed(type, new LoginFailedException(Reason, messageKey, detail));
        attempt.Fail(Reason, detail, messageKey);
        if (wantsUpdate == false) ShowSignInFailed(type, messageKey, handler);
        else if (wantsUpdate == true) ForcedUpdateService.Instance.OpenStore();
    }

    /// <param name="wasWarned">The player has agreed to lose the progress that the device had of its own.</param>
    static async Task ClaimPhoneIfOfferedAsync(SocialLoginAttempt attempt, bool wasWarned)
    {
        attempt.MainPhone = "not_offered";
        if (!await Backend.Session.RefreshAuthSessionAsync() || !Backend.Session.CanClaimPhone) return;
        bool removesProgress = Backend.Session.ClaimRemovesProgress;
        if (removesProgress && !wasWarned)
        {
            LogInfo("Main phone not claimed, playing as a guest: it would remove progress that the player was not warned of.");
            return;
        }

        var result = await Backend.Session.ClaimPhoneAsync();
        if (result is not { Success: true, Value1.Claimed: true })
        {
            attempt.MainPhone = "claim_failed";
            Warn("Main phone not claimed, playing as a guest: "
                + (result == null ? "no answer" : result.Value1?.Reason ?? $"code {result.ErrorCode}"));
            return;
        }

        Backend.Session.NoteClaimedPhone();
        TalvenAnalytics.SendEvent(new MainPhoneClaimedAnalyticsEvent(attempt.Id, removesProgress));
        attempt.MainPhone = "claimed";
        LogInfo($"This phone is a main phone of {Backend.PlayerId} now (own progress removed: {removesProgress}).");
    }

    /// <summary>Takes a guest of an account back to the device's own.</summary>
    async Task LogoutInternalAsync(SocialLoginAttempt attempt, SocialCredentialType type, ILoginCallbackHandler? handler)
    {
        if (!IdentityAvailable || !IsSignedInWith(type)) throw new LoginFailedException("not_available", ConnectionProblemKey);
        var origin = SwitchOrigin.Now();
        bool mayEndSession = SignOutEndsSession(type);
        if (mayEndSession)
        {
            await m_gates.PrepareForSwitchAsync();
        }
        else
        {
            if (!await SwitchGates.WaitForFlushIdleAsync()) throw SwitchGates.NotSaved("flush_in_flight");
            // The server may end the session all the same, and what wasn't sent would be replaced.
            await SwitchGates.SendSaveAsync();
        }

        var accountSwitch = await SignOutOnServerAsync(attempt.Provider, mayEndSession);
        if (accountSwitch != null) await m_switch.RunAsync(accountSwitch, origin, attempt);
        TalvenAnalytics.SendEvent(
            new SignInMethodSignedOutAnalyticsEvent(attempt.Id, attempt.Provider, origin.PlayerId, accountSwitch != null));
        handler?.OnLogoutSuccess(type);
        attempt.Succeed();
        if (!IsHeldForUpdate) m_screens.ShowSignedOut();
    }

    /// <summary>The switch that the sign-out has caused, with the gates held; null if the player stays with the account.</summary>
    async Task<AccountSwitchDto?> SignOutOnServerAsync(string provider, bool mayEndSession)
    {
        var result = await Backend.Session.SignOutProviderAsync(provider);
        LogInfo($"SignOutProvider {provider} (mayEndSession {mayEndSession}): " + Describe(result, answer =>
            $"endsSession={answer?.EndsSession} switch={answer?.Switch?.SwitchId ?? "none"} "
            + $"signedIn [{JoinProviders(answer?.SignedInProviders)}]"));
        if (result == null)
        {
            return (mayEndSession ? await m_gates.RecoverLostSwitchAnswerAsync() : null)
                ?? throw new LoginFailedException("sign_out_unanswered", ConnectionProblemKey);
        }

        if (result is { Success: true, Value1.Switch: { } made })
        {
            m_gates.Hold();
            return made;
        }

        if (mayEndSession) m_gates.Release(clearPending: true);
        if (result is not { Success: true, Value1: { } stays })
            throw new LoginFailedException("sign_out_refused", ConnectionProblemKey, $"{result.ErrorCode}");
        Backend.Session.SetSignedInProviders(stays.SignedInProviders, null);
        return null;
    }

    void OnSwitchResumeRequested(AccountSwitchDto accountSwitch)
    {
        bool isWaiting = m_lostSwitch != null;
        m_lostSwitch = accountSwitch;
        if (!isWaiting) ResumeSwitchAsync().Forget();
    }

    async Promise ResumeSwitchAsync()
    {
        for (int tries = 1; ; tries++)
        {
            // What is won during a switch would be lost, so it begins when nothing goes on, and covers the screen.
            await Promise.WaitUntil(() => !m_hasActiveOperation && Backend.IsPlayerReady && UIController.IsMenuQuiet);
            // The player may have made another switch since.
            if (IsRestartPopupShown() || IsHeldForUpdate || !Backend.Auth!.IsSwitchAnswerPending) break;
            if (await TryResumeSwitchAsync()) break;
            if (tries > SignInAttempts)
            {
                // The device stays with the old account, and its player can sign in again.
                m_gates.Release(clearPending: true);
                break;
            }

            await Promise.Wait(SwitchGates.RedialSeconds);
        }

        m_lostSwitch = null;
    }

    /// <returns>False to try again later: the old account's save couldn't be uploaded.</returns>
    async Promise<bool> TryResumeSwitchAsync()
    {
        m_hasActiveOperation = true;
        try
        {
            m_screens.ShowProgress(true);
            await SwitchGates.WaitForConnectToEndAsync();
            if (!await m_gates.TryPrepareForResumeAsync()) return false;
            // Read only now: each connect may bring a newer one, and the older one's login may no longer be valid.
            await m_switch.RunAsync(m_lostSwitch!, SwitchOrigin.Now(), attempt: null);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("Resuming the account switch failed.", Unwrap(exception)));
        }
        finally
        {
            EndOperation();
            m_screens.ShowProgress(false);
        }

        return true;
    }
}
