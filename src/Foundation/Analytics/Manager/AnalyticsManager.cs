using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// Receives every analytics event, adds the common fields, and delivers it to the collector and to third-party analytics
/// services. Send events through <see cref="TalvenAnalytics"/>.
/// </summary>
public sealed partial class AnalyticsManager : Service<AnalyticsManager>
{
    /// <summary>Where batches are posted. Only https, or this machine.</summary>
    [Authored] string m_remoteUrlV2 = "";

    /// <summary>Identifies the game to the collector. It ships with the game, so it isn't a secret.</summary>
    [Authored] string m_sharedSecret = "";

    /// <summary>The seed of the events' hash tags; the collector has the same.</summary>
    [Authored] long m_hashSeed;

    bool m_adminModeEnabled;

    static AnalyticsManager() => FreshStart.Add(static () => (TalvenIdReloaded, AppSetIdChanged) = (null, null));

    /// <summary>Raised with the new id after an account switch or a restored save.</summary>
    public static event Action<string>? TalvenIdReloaded;

    public static event Action? AppSetIdChanged;

    /// <summary>Events can be sent on at once. Also asked before the services exist.</summary>
    public static bool IsFullyReady => HasInstance && Instance.IsReady;

    public override int ExecutionOrder => -6;

    public bool IsReady { get; private set; }

    public bool HasFocus { get; private set; }

    /// <summary>Null without a collector.</summary>
    internal EventDispatcher? Dispatcher { get; private set; }

    public override void OnCreate()
    {
        base.OnCreate();
        Config.AddListener<bool>("AdminModeEnabled", (_, isEnabled) => m_adminModeEnabled = isEnabled);
        InitTalvenId();
        UpdateAppSetId();
        ConfigureThirdParties();
        Dispatcher = CreateDispatcher();
        IsReady = true;
        TalvenAnalytics.SendHeldEvents();
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        // The cloud save wasn't there yet when the id was found.
        Config.Set(TalvenIdKey, CommonAnalyticsValues.TalvenId, ConfigFlags.Synced);
        SendStartEvents();
        Dispatcher?.OnAfterSendStartEvents();
    }

    public override void OnLateUpdate()
    {
        UpdateAppSetId();
        Dispatcher?.OnUpdate();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        HasFocus = hasFocus;
        Dispatcher?.OnFocus(hasFocus);
    }

    public void Flush() => Dispatcher?.Flush();

    internal void SetCollector(string address, string sharedSecret) => (m_remoteUrlV2, m_sharedSecret) = (address, sharedSecret);

    static void UpdateAppSetId()
    {
        if (CommonAnalyticsValues.UpdateAppSetId()) AppSetIdChanged?.Invoke();
    }

    EventDispatcher? CreateDispatcher()
    {
        var collector = new CollectorSettings(m_remoteUrlV2, m_sharedSecret);
        if (collector.Address.Length == 0) return null;
        if (!collector.IsSafe)
        {
            Log.Error(
                $"[AnalyticsManager] Events go nowhere: {collector.Address} is neither an https address nor this machine.", this);
            return null;
        }

        var serializer = new EventSerializer((ulong)m_hashSeed);
        string rootFolder = Path.Combine(ApplicationUtility.PersistentDataPath, "Analytics");
        if (ApplicationUtility.IsIOS) return new IOSEventDispatcher(serializer, collector, rootFolder);
        return NativePlugins.Uploader is { } uploader
            ? new AndroidEventDispatcher(serializer, uploader, rootFolder)
            : new HttpEventDispatcherV2(serializer, collector, rootFolder);
    }

    void SendStartEvents()
    {
        const string FirstOpen = "talven_first_open";
        bool isFirstSession = !Preferences.Has(FirstOpen);
        if (isFirstSession) Preferences.SetText(FirstOpen, "1");
        Preferences.SetInt("AnalyticsCleanLaunch", 1);
        TalvenAnalyticsDefaultEvents.Initialize(isFirstSession);
        Routines.Start(PingUtility.PingLoopCoroutine(this));
        Flush();
    }
}
