using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Players;

namespace DorvoBrumo.Social;

/// <summary>
/// Signing in with a provider, to play one account on several devices. One operation runs at a time: a sign-in, a sign-out, a
/// resumed switch or a reset of the identity.
/// </summary>
public sealed partial class SocialLoginService : Service<SocialLoginService>
{
    const int SignInAttempts = 3;
    const float RetryDelaySeconds = 1.5f;
    const float FlushWaitSeconds = 15;

    readonly AppleCredentialProvider m_apple = new();
    readonly GoogleCredentialProvider m_google = new();
    readonly FacebookCredentialProvider m_facebook = new();

    bool m_hasActiveOperation;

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

    static BackendService Backend => BackendService.Instance;

    static PlayerSaveService Save => PlayerSaveService.Instance;

    /// <summary>The provider's name for the server and for analytics.</summary>
    public static string ProviderKey(SocialCredentialType type) => type.ToString().ToLowerInvariant();

    public static string ProviderDisplayName(SocialCredentialType type) => type.ToString();

    public override void OnCreate()
    {
        base.OnCreate();
        Save.ResetCompleted += SocialLoginAnalytics.TrySendPendingAccountSwitch;
        Backend.PlayerChanged += OnPlayerChanged;
        Backend.AuthSessionChanged += PublishAllLinkedStatuses;
        Backend.SwitchResumeRequested += OnSwitchResumeRequested;
    }

    public override void OnQuit()
    {
        base.OnQuit();
        Save.ResetCompleted -= SocialLoginAnalytics.TrySendPendingAccountSwitch;
        Backend.PlayerChanged -= OnPlayerChanged;
        Backend.AuthSessionChanged -= PublishAllLinkedStatuses;
        Backend.SwitchResumeRequested -= OnSwitchResumeRequested;
    }

    /// <summary>The provider is linked to this account, whether or not this device is signed in with it.</summary>
    public bool IsLinkedTo(SocialCredentialType type) =>
        Backend.Player?.SocialAuth?.Providers?.GetValueOrDefault(ProviderKey(type)) != null;

    public bool IsSignedInWith(SocialCredentialType type) => Backend.SignedInProviders.Contains(ProviderKey(type));

    /// <summary>The device is a guest of the account, and this provider is all that lets it in.</summary>
    public bool SignOutEndsSession(SocialCredentialType type) =>
        IsSignedInWith(type) && Backend.AuthSessionKind != BackendService.HomeSessionKind && Backend.SignedInProviders.Count == 1;

    public void PublishAllLinkedStatuses()
    {
        foreach (var type in Enum.GetValues<SocialCredentialType>()) LinkedStatusChanged?.Invoke(type, IsLinkedTo(type));
    }

    static Exception Unwrap(Exception exception)
    {
        while (exception is AggregateException { InnerExceptions: [var only] }) exception = only;
        return exception;
    }

    static string JoinProviders(IEnumerable<string>? providers) => string.Join(',', providers ?? []);

    static string DescribeAccount(PlayerAccountSummary? account) =>
        account == null ? "none" : $"{account.Id} '{account.Username}' L{account.Level}";

    static void LogInfo(string line) => Log.Message("[SocialLogin] " + line);

    static void Warn(string line) => Log.Warning("[SocialLogin] " + line);

    static void LogState(string what)
    {
        LogInfo($"{what}: player={Backend.PlayerId} connected={Backend.IsConnected} login={Backend.Auth?.Mode} "
            + $"session={Backend.AuthSessionKind ?? "-"} signedIn [{JoinProviders(Backend.SignedInProviders)}] "
            + $"switchInProgress={Backend.SwitchInProgress}.");
    }

    ICredentialProvider GetCredentialProvider(SocialCredentialType type) => type switch
    {
        SocialCredentialType.Apple => m_apple,
        SocialCredentialType.Google => m_google,
        SocialCredentialType.Facebook => m_facebook,
        _ => throw new ArgumentOutOfRangeException(nameof(type)),
    };

    void OnPlayerChanged(Player? player) => PublishAllLinkedStatuses();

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
                ShowProgress(true);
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
                ShowProgress(false);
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
        if (m_mustReleaseGates) ReleaseSwitchGates(clearPending: false);
        m_hasActiveOperation = false;
        PublishAllLinkedStatuses();
    }
}
