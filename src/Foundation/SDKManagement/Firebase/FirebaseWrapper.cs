/*
 * Brings up the Firebase products and keeps the player data in the crash reporter current.
 * Initialize queues a dependency check that is retried until it succeeds; Start then describes the
 * player, applies the consent and initialises sign-in, the installation id and messaging. The
 * constructor subscribes to id changes, but they reach the crash reporter only once Start has set
 * m_isRunning. Earlier changes need no handling, because DescribePlayer reads the current values.
 */
using Engine.Device;
using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>
/// Starts Firebase once its dependencies are available. Its products can be called at any time; without Firebase they return
/// empty results.
/// </summary>
public sealed class FirebaseWrapper
{
    const float RetrySeconds = 5;

    bool m_isRunning;

    public FirebaseWrapper()
    {
        AnalyticsManager.TalvenIdReloaded += OnTalvenIdReloaded;
        AnalyticsManager.AppSetIdChanged += OnAppSetIdChanged;
    }

    public FirebaseAuthWrapper Auth { get; } = new();

    public FirebaseMessagingWrapper Messaging { get; } = new();

    public FirebaseAnalyticsWrapper Analytics { get; } = new();

    public FirebaseInstallationsWrapper Installations { get; } = new();

    public void Initialize()
    {
        if (OutsideServices.Firebase is not { } firebase) return;
        SdkWork.Enqueue("Firebase.CheckAndFixDeps", RetryPolicy.Constant(RetrySeconds), async () =>
        {
            // Start is not reached on a retry, so no product is initialised before its
            // dependencies are there. An exception also leads to a retry, whereas a cancelled
            // check fails and ends the work.
            if (!await firebase.CheckAndFixDependencies()) return WorkStatus.Retry;
            Start(firebase);
            return WorkStatus.Success;
        });
    }

    void Start(IFirebase firebase)
    {
        m_isRunning = true;
        DescribePlayer();
        Analytics.ApplyConsent();
        Auth.Initialize(firebase);
        Installations.Initialize(firebase);
        Messaging.Initialize();
    }

    static void DescribePlayer()
    {
        var reporter = Platform.CrashReporter;
        reporter.SetUser(CommonAnalyticsValues.TalvenId);
        reporter.SetKey("vendor_id", CommonAnalyticsValues.VendorId);
        reporter.SetKey("device_id", CommonAnalyticsValues.DeviceId);
        reporter.SetKey("culture", CommonAnalyticsValues.CultureName);
        reporter.SetKey("system_lang", CommonAnalyticsValues.SystemLanguage);
        reporter.SetKey("installer", CommonAnalyticsValues.Installer);
        reporter.SetKey("session_count", Config.Get("RA_SessionCount", "1"));
        reporter.SetKey("sandbox", ApplicationUtility.IsSandbox ? "1" : "0");
        SetAppSetIdKeys();
    }

    static void SetAppSetIdKeys()
    {
        // Either part may be empty. It is then skipped, so a value set earlier stays in place, and
        // OnAppSetIdChanged calls this again when the id changes.
        var (id, scope) = CommonAnalyticsValues.AppSet;
        if (!string.IsNullOrEmpty(id)) Platform.CrashReporter.SetKey("app_set_id", id);
        if (!string.IsNullOrEmpty(scope)) Platform.CrashReporter.SetKey("app_set_scope", scope);
    }

    void OnTalvenIdReloaded(string talvenId)
    {
        if (m_isRunning) Platform.CrashReporter.SetUser(talvenId);
    }

    void OnAppSetIdChanged()
    {
        if (m_isRunning) SetAppSetIdKeys();
    }
}

/// <summary>Fetches the install's id at Firebase once and keeps it.</summary>
public sealed class FirebaseInstallationsWrapper
{
    const string IdKey = "firebase_installation_id";

    public string InstallationId => Config.Get(IdKey, "");

    public void Initialize(IFirebase firebase)
    {
        // A stored id ends the call here, so no work is queued once a fetch has succeeded.
        if (!string.IsNullOrWhiteSpace(InstallationId)) return;
        SdkWork.Enqueue("Firebase.FetchInstallationId", RetryPolicy.Default, async () =>
        {
            string id = await firebase.GetInstallationId();
            // A blank answer is never stored, since InstallationId would still count as missing;
            // the step is tried again instead.
            if (string.IsNullOrWhiteSpace(id)) return WorkStatus.Retry;
            Config.Set(IdKey, id);
            return WorkStatus.Success;
        });
    }
}
