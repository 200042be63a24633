using Engine.Device;
using Foundation.Timing;
using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>
/// Keeps the device signed in to Firebase with an anonymous account. The game's server owns the player's identity, unless it
/// delegates that to Firebase.
/// </summary>
public sealed partial class FirebaseAuthWrapper
{
    const long NewUserMilliseconds = 5 * 60 * 1000;

    IFirebase? m_firebase;
    FirebaseUser? m_currentUser;
    bool m_isStateKnown;

    public FirebaseAuthWrapper()
    {
        AnalyticsManager.TalvenIdReloaded += OnTalvenIdReloaded;
        AnalyticsManager.AppSetIdChanged += OnAppSetIdChanged;
        RemoveStoredToken();
    }

    /// <summary>
    /// The sign-in state is known; the server's login waits for that. Without Firebase it is always signed out.
    /// </summary>
    public bool AuthStateKnown => m_isStateKnown || OutsideServices.Firebase == null;

    /// <summary>Who was signed in when the game started.</summary>
    public string? RetainedUserId { get; private set; }

    /// <summary>The account has outlived the player's files: the game was installed again.</summary>
    public bool RetainedUserWithoutLocalData { get; private set; }

    /// <summary>Firebase signed the player out, and there was no sign-in since.</summary>
    public bool SignedOut { get; private set; }

    public FirebaseUser? CurrentUser
    {
        get => m_currentUser;
        private set
        {
            m_currentUser = value;
            if (!IdentityOwnedByBackend) WriteOrDelete(UserIdKey, value?.UserId, ConfigFlags.Default);
        }
    }

    public void Initialize(IFirebase firebase)
    {
        m_firebase = firebase;
        DescribeAppSet();
        if (m_publishedId != null) firebase.Analytics.SetUserId(m_publishedId);
        firebase.Auth.StateChanged += OnAuthStateChanged;
        firebase.Auth.IdTokenChanged += OnIdTokenChanged;
        IdTokenLoopAsync().Forget();
    }

    public void SignOut()
    {
        LogMessage("Signing out.");
        IdToken = null;
        CurrentUser = null;
        m_firebase?.Auth.SignOut();
    }

    void OnAuthStateChanged()
    {
        SignedOut = false;
        if (Service.AppIsQuitting) return;
        var user = m_firebase!.Auth.CurrentUser;
        if (!m_isStateKnown) NoteRetainedUser(user);
        if (user == null) OnNoUser();
        else if (user.UserId != m_currentUser?.UserId) Accept(user);
    }

    void NoteRetainedUser(FirebaseUser? user)
    {
        m_isStateKnown = true;
        RetainedUserId = user?.UserId;
        if (user == null || Config.Exists(UserIdKey)) return;
        LogMessage("Retained Firebase user found without local app data; keeping the identity (reinstall/cache clear).");
        RetainedUserWithoutLocalData = true;
        TalvenAnalytics.SendEvent(new AppResetAnalyticsEvent());
    }

    void OnNoUser()
    {
        if (!IdentityOwnedByBackend) Platform.ErrorReporter.SetUser(null);
        if (m_currentUser == null)
        {
            TalvenAnalytics.SendEvent(new FirstLoginAttemptAnalyticsEvent());
            SignInAnonymously();
            return;
        }

        LogMessage("User signed out unexpectedly: " + m_currentUser.UserId);
        IdToken = null;
        CurrentUser = null;
        SignedOut = true;
    }

    void Accept(FirebaseUser user)
    {
        LogMessage(m_currentUser == null
            ? "User signed in: " + user.UserId
            : $"User changed from {m_currentUser.UserId} to {user.UserId}");
        IdToken = null;
        CurrentUser = user;
        if (!IdentityOwnedByBackend) AnnounceIdentity(user.UserId);
        EnqueueTokenWork();
    }

    void SignInAnonymously() => SdkWork.Enqueue(
        "FirebaseAuthWrapper.SignInAnonymously", WorkScheduling.RetryPolicy.Default, SignInAnonymouslyAsync);

    async Promise<WorkStatus> SignInAnonymouslyAsync()
    {
        var auth = m_firebase!.Auth;
        if (auth.CurrentUser != null) return WorkStatus.Success;
        LogMessage("Signing in anonymously...");
        await auth.SignInAnonymously();
        Config.Set("firebase_new_user", true, ConfigFlags.DontSave);
        if (auth.CurrentUser is { } user && IsNew(user)) TalvenAnalytics.SendEvent(new NewUserAnalyticsEvent());
        return WorkStatus.Success;
    }

    static bool IsNew(FirebaseUser user) =>
        Math.Abs(TimeUtility.UnixMilliseconds - user.CreationTimestamp) <= NewUserMilliseconds;

    void LogMessage(string message)
    {
        Log.Message($"[FirebaseAuthWrapper] {message}");
        Platform.CrashReporter.Log(message);
    }
}
