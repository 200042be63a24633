/*
 * Follows Firebase's sign-in events and keeps the accepted user, the id token and the player id in
 * step with them. Initialize subscribes to the events and starts the token loop; from then on
 * OnAuthStateChanged either accepts a user or, when there is none, queues an anonymous sign-in or
 * notes that a user was lost. Tokens are fetched by queued work and stored only if their user is
 * still the current one, both here and at Firebase. IdentityOwnedByBackend decides whether the
 * Firebase user's id is stored and announced as the player's, or only the id given to
 * PublishIdentity.
 */
using System.Text.Json;
using Engine.Device;
using Foundation.Timing;
using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>
/// Keeps the device signed in to Firebase with an anonymous account. The game's server owns the player's identity, unless it
/// delegates that to Firebase.
/// </summary>
public sealed class FirebaseAuthWrapper
{
    const long NewUserMilliseconds = 5 * 60 * 1000;
    const string UserIdKey = "firebase_user_id";
    const string IdTokenKey = "firebase_id_token";
    const float TokenRetrySeconds = 4;
    const float TokenCheckSeconds = 30;

    IFirebase? m_firebase;
    /// <summary>
    /// The user this class has accepted, which can lag behind Auth.CurrentUser until
    /// OnAuthStateChanged has run.
    /// </summary>
    FirebaseUser? m_currentUser;
    bool m_isStateKnown;
    /// <summary>
    /// Remembers an id published before Initialize, which then passes it on to Firebase's
    /// analytics.
    /// </summary>
    string? m_publishedId;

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
            // A null user deletes the stored id. While the server owns the identity, the key holds
            // the server's id and must not be touched here.
            if (!IdentityOwnedByBackend) WriteOrDelete(UserIdKey, value?.UserId, ConfigFlags.Default);
        }
    }

    /// <summary>While true, what happens at Firebase doesn't change the player's id.</summary>
    public static bool IdentityOwnedByBackend { get; private set; } = true;

    /// <summary>The token that proves who is signed in. It stays in memory and is never logged.</summary>
    public string? IdToken
    {
        get => Config.Get<string>(IdTokenKey);
        set => WriteOrDelete(IdTokenKey, value, ConfigFlags.DontSave);
    }

    public void Initialize(IFirebase firebase)
    {
        // Comes first because both event handlers use m_firebase without a null check.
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
        // Cleared before Firebase signs out, so that the state change which follows finds no user
        // here, and OnNoUser starts a new anonymous sign-in instead of taking it for an unexpected
        // sign-out.
        CurrentUser = null;
        m_firebase?.Auth.SignOut();
    }

    public static void PreferFirebaseIdentity() => IdentityOwnedByBackend = false;

    /// <summary>Publishes the player id that the game's server has assigned.</summary>
    public void PublishIdentity(string? playerId)
    {
        if (string.IsNullOrEmpty(playerId)) return;
        m_publishedId = playerId;
        Config.Set(UserIdKey, playerId);
        AnnounceIdentity(playerId);
        LogMessage("Published backend player identity: " + playerId);
    }

    /// <summary>Makes Firebase the source of the player id for this run, as the server has requested.</summary>
    public void ClaimIdentityForFirebase()
    {
        // Switches the owner first, since the CurrentUser setter stores the id only when Firebase
        // owns it. If there is no user yet, Accept does the storing and announcing later.
        PreferFirebaseIdentity();
        LogMessage("Backend-owned identity is off for this game; Firebase owns the player identity this session.");
        if (m_firebase?.Auth.CurrentUser is not { } user) return;
        CurrentUser = user;
        AnnounceIdentity(user.UserId);
    }

    /// <summary>A new token, or null without a user.</summary>
    public async Promise<string?> RefreshTokenAsync()
    {
        if (m_firebase is not { } firebase || m_currentUser is not { } user) return null;
        LogMessage("Refreshing Firebase id token...");
        try
        {
            string? token = await firebase.Auth.GetIdToken(user, forceRefresh: true);
            return TryStoreIdToken(user, token) ? token : null;
        }
        catch
        {
            // A failure for a user who has been replaced must not wipe the token of the new one.
            if (IsAcceptedUser(user)) IdToken = null;
            throw;
        }
    }

    /// <summary>For the server, which takes the player over from Firebase.</summary>
    public Task<string?> GetIdTokenForMigrationAsync() =>
        m_firebase?.Auth is { CurrentUser: { } user } auth
            ? auth.GetIdToken(user, forceRefresh: false)
            : Task.FromResult<string?>(null);

    void OnAuthStateChanged()
    {
        SignedOut = false;
        if (Service.AppIsQuitting) return;
        var user = m_firebase!.Auth.CurrentUser;
        // Must run before Accept, whose CurrentUser setter may write the very key that shows
        // whether local data survived.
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
        // No user was held, for example at a first start or after SignOut, so an anonymous account
        // is wanted. A lost user takes the path below, which sets SignedOut and signs nobody in.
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
        // The old token goes before the new user is set, so the two are never paired. The new
        // token is queued last because storing it requires the user to be accepted.
        IdToken = null;
        CurrentUser = user;
        if (!IdentityOwnedByBackend) AnnounceIdentity(user.UserId);
        EnqueueTokenWork();
    }

    void SignInAnonymously() => SdkWork.Enqueue(
        "FirebaseAuthWrapper.SignInAnonymously", RetryPolicy.Default, SignInAnonymouslyAsync);

    async Promise<WorkStatus> SignInAnonymouslyAsync()
    {
        var auth = m_firebase!.Auth;
        // The work runs from a queue, so a user may have signed in meanwhile; a second sign-in is
        // then skipped.
        if (auth.CurrentUser != null) return WorkStatus.Success;
        LogMessage("Signing in anonymously...");
        await auth.SignInAnonymously();
        Config.Set("firebase_new_user", true, ConfigFlags.DontSave);
        if (auth.CurrentUser is { } user && IsNew(user)) TalvenAnalytics.SendEvent(new NewUserAnalyticsEvent());
        return WorkStatus.Success;
    }

    /// <summary>
    /// Allows a difference in either direction, as the device's clock can be behind the timestamp:
    /// an account stamped 12:00 is new while the clock shows 11:55 to 12:05, which is 300,000 ms
    /// each way.
    /// </summary>
    static bool IsNew(FirebaseUser user) =>
        Math.Abs(TimeUtility.UnixMilliseconds - user.CreationTimestamp) <= NewUserMilliseconds;

    void LogMessage(string message)
    {
        Log.Message($"[FirebaseAuthWrapper] {message}");
        // Messages also go to the crash reporter, so no token may be put in them.
        Platform.CrashReporter.Log(message);
    }

    /// <summary>
    /// Works before Initialize too: then only the analytics call is skipped, and Initialize makes
    /// up for it with the published id.
    /// </summary>
    void AnnounceIdentity(string playerId)
    {
        GlobalSave.SaveToDisk();
        m_firebase?.Analytics.SetUserId(playerId);
        var reporter = Platform.ErrorReporter;
        reporter.SetUser(playerId);
        reporter.SetTag("qeb.vendor_id", CommonAnalyticsValues.VendorId);
        reporter.SetTag("qeb.device_id", CommonAnalyticsValues.DeviceId);
        reporter.SetTag("qeb.talven_id", AnalyticsManager.CurrentTalvenIdOrNull() ?? TalvenAnalytics.NULL_STR);
        reporter.SetTag("qeb.firebase_user_id", playerId);
        DescribeAppSet();
    }

    static void DescribeAppSet()
    {
        var (id, scope) = CommonAnalyticsValues.AppSet;
        if (!string.IsNullOrEmpty(id)) Platform.ErrorReporter.SetTag("qeb.app_set_id", id);
        if (!string.IsNullOrEmpty(scope)) Platform.ErrorReporter.SetTag("qeb.app_set_scope", scope);
    }

    void OnTalvenIdReloaded(string talvenId)
    {
        if (m_firebase != null) Platform.ErrorReporter.SetTag("qeb.talven_id", talvenId);
    }

    void OnAppSetIdChanged()
    {
        if (m_firebase != null) DescribeAppSet();
    }

    static void WriteOrDelete(string key, string? value, uint flags)
    {
        // Blank values remove the key, which lets NoteRetainedUser tell by Config.Exists alone
        // whether an id is stored.
        if (string.IsNullOrWhiteSpace(value)) Config.Delete(key);
        else Config.Set(key, value, flags);
    }

    /// <summary>Early versions of the game kept the token on the disk, which is unsafe.</summary>
    static void RemoveStoredToken()
    {
        const string Done = "firebase_id_token_purged_v1";
        if (Preferences.GetInt(Done) != 0) return;
        Config.Delete(IdTokenKey);
        GlobalSave.SaveToDisk();
        // The marker is set only after the deletion has been saved; if the game stops in between,
        // the next start repeats the deletion.
        Preferences.SetInt(Done, 1);
        Preferences.Save();
    }

    async Promise IdTokenLoopAsync()
    {
        // Asks again every 30 seconds without forcing a refresh, in addition to the requests made
        // on sign-in and on token changes.
        while (!Service.AppIsQuitting)
        {
            await Promise.Wait(TokenCheckSeconds, Service.AppQuitCancellationToken);
            EnqueueTokenWork();
        }
    }

    void OnIdTokenChanged()
    {
        if (m_firebase!.Auth.CurrentUser == null) IdToken = null;
        else EnqueueTokenWork();
    }

    void EnqueueTokenWork() => SdkWork.Enqueue(
        "FirebaseAuthWrapper.GetTokenAsyncWork", RetryPolicy.Constant(TokenRetrySeconds), async () =>
        {
            // The user is read when the work runs, not when it is queued, so a retry after a
            // change of user asks for the new user's token. With nobody signed in there is nothing
            // to retry.
            if (m_currentUser is not { } user) return WorkStatus.Success;
            string? token = await m_firebase!.Auth.GetIdToken(user, forceRefresh: false);
            return TryStoreIdToken(user, token) ? WorkStatus.Success : WorkStatus.Retry;
        });

    /// <summary>A token can arrive when another user is signed in already.</summary>
    bool TryStoreIdToken(FirebaseUser user, string? token)
    {
        if (!IsAcceptedUser(user))
        {
            LogMessage($"Ignoring Firebase id token for inactive user {user.UserId}.");
            return false;
        }

        // A blank token for the right user deletes the stored one, and the result false makes the
        // queued work try again.
        IdToken = token;
        return !string.IsNullOrWhiteSpace(token);
    }

    /// <summary>
    /// Both must agree: while Firebase has moved on to user B and A is still accepted here, tokens
    /// of A and of B are both refused.
    /// </summary>
    bool IsAcceptedUser(FirebaseUser user) =>
        user.UserId == m_currentUser?.UserId && user.UserId == m_firebase?.Auth.CurrentUser?.UserId;
}

/// <summary>The game was installed again by a player who is known.</summary>
public sealed class AppResetAnalyticsEvent : AnalyticsEvent
{
    public override string event_name => "app_reset";

    public override int AndroidDispatchChannel => 66;
}

/// <param name="CreationTimestamp">UTC, in Unix milliseconds.</param>
public sealed record FirebaseUser(string UserId, long CreationTimestamp);

/// <summary>The device has no account yet.</summary>
public sealed class FirstLoginAttemptAnalyticsEvent : AnalyticsEvent
{
    public override string event_name => "first_login";

    public override int AndroidDispatchChannel => 65;
}

/// <summary>An account was made for a new player.</summary>
public sealed class NewUserAnalyticsEvent : AnalyticsEvent
{
    public override string event_name => "new_user";

    public override int AndroidDispatchChannel => 66;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        base.WriteParametersTo(writer);
        // The collector determines the player's location itself.
        writer.WriteKeyValue("region", null);
        writer.WriteKeyValue("region_name", null);
        writer.WriteKeyValue("timezone", null);
        writer.WriteKeyValue("gpu_name", CommonAnalyticsValues.GPUName);
        writer.WriteKeyValue("gpu_vendor", CommonAnalyticsValues.GPUVendor);
        writer.WriteKeyValue("gpu_type", CommonAnalyticsValues.GPUType);
        writer.WriteKeyValue("gpu_version", CommonAnalyticsValues.GPUVersion);
        writer.WriteKeyValue("max_texture_size", CommonAnalyticsValues.MaxTextureSize);
    }
}
