using System.Collections;
using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// Starts the third-party services, one after the other, and is where the game finds them. It runs on machines that have none,
/// too: the ads wait for its decision on tracking.
/// </summary>
public sealed class SDKManager : SingletonBehaviour<SDKManager>
{
    [Authored] BackendEnvironment m_environment = BackendEnvironment.Production;

    FirebaseWrapper? m_firebase;
    FacebookWrapper? m_facebook;

    /// <summary>Raised once with whether the player may be tracked. Late subscribers read <see cref="AttResolved"/>.</summary>
    public static event Action<bool>? PostATT;

    public static bool AttResolved { get; private set; }

    public static bool AttGranted { get; private set; }

    /// <summary>Always true here: only iOS lets the player refuse tracking.</summary>
    public static bool AppTrackingAuthorized => true;

    public FirebaseWrapper Firebase => m_firebase ??= new FirebaseWrapper();

    public FacebookWrapper Facebook => m_facebook ??= new FacebookWrapper();

    public override void OnCreate()
    {
        ApplicationEnvironment.SetEnvironment(m_environment);
        Log.Message($"SDKManager initialized with environment: {m_environment}");
        if (SetupInstance(persistOnLoad: true))
            Config.Set("sdk_manager_env", ApplicationEnvironment.GetEnvironmentAsShortString());
    }

    public override void OnStart()
    {
        if (IsInstance) StartRoutine(StartServices());
    }

    public override void OnDestroy() => App.LinkOpened -= OnDeepLinkActivated;

    IEnumerator StartServices()
    {
        DescribeBuild();
        yield return null;

        App.LinkOpened += OnDeepLinkActivated;
        if (App.LaunchLink.Length > 0) OnDeepLinkActivated(App.LaunchLink);
        if (Config.Get("is_play_test", false)) yield break;

        var firebase = Firebase;
        yield return null;
        yield return null;
        AllowTracking();
        while (!Service.IsInitialized) yield return null;
        Log.Guard("Failed to initialize Firebase", firebase.Initialize);
        Log.Guard("Failed to initialize Facebook", Facebook.Initialize);
    }

    static void DescribeBuild()
    {
        var reporter = Platform.ErrorReporter;
        reporter.SetTag("environment", ApplicationEnvironment.GetEnvironmentAsString());
        reporter.SetTag("qeb.platform", CommonAnalyticsValues.Platform.ToLowerInvariant());
        reporter.SetTag("qeb.build", CommonAnalyticsValues.BuildNumber);
        reporter.SetTag("qeb.version", App.Version);
        reporter.SetTag("qeb.culture", CommonAnalyticsValues.CultureName);
        reporter.SetTag("qeb.system_lang", CommonAnalyticsValues.SystemLanguage);
        reporter.SetTag("qeb.sandbox", ApplicationUtility.IsSandbox ? "1" : "0");
    }

    /// <summary>No prompt is shown here: the tracking prompt exists only on iOS.</summary>
    static void AllowTracking()
    {
        Config.Set("app_tracking_permission", true);
        AttResolved = AttGranted = true;
        Listeners.Notify(PostATT, true);
    }

    static void OnDeepLinkActivated(string deepLink) => Log.Message("Deep link activated: " + deepLink);
}
