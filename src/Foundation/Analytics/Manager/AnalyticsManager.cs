using Engine.Device;
using Engine.Loop;
using Engine.Objects;

namespace Foundation;

/// <summary>
/// Receives every analytics event, adds the common fields, and delivers it to the collector and to third-party analytics
/// services. Send events through <see cref="TalvenAnalytics"/>.
/// </summary>
public sealed class AnalyticsManager : Service<AnalyticsManager>
{
    const string TalvenIdKey = "talven_id";

    static readonly TimeSpan s_sessionTimeout = TimeSpan.FromMinutes(30);

    /// <summary>Where batches are posted. Only https, or this machine.</summary>
    [Authored] string m_remoteUrlV2 = "";

    /// <summary>Identifies the game to the collector. It ships with the game, so it isn't a secret.</summary>
    [Authored] string m_sharedSecret = "";

    /// <summary>The seed of the events' hash tags; the collector has the same.</summary>
    [Authored] long m_hashSeed;

    bool m_adminModeEnabled;

    /// <summary>The id that the last change of account brought, for a restored save without one.</summary>
    string? m_talvenIdAdoptedAtLogin;

    readonly List<KeyValuePair<string, string>> m_thirdPartyParamsBuffer = new(32);

    /// <summary>Raised with the new id after an account switch or a restored save.</summary>
    public static event Action<string>? TalvenIdReloaded;

    public static event Action? AppSetIdChanged;

    /// <summary>Events can be sent on at once. Also asked before the services exist.</summary>
    public static bool IsFullyReady => HasInstance && Instance.IsReady;

    public override int ExecutionOrder => -6;

    public bool IsReady { get; private set; }

    public bool HasFocus { get; private set; }

    /// <summary>
    /// The player's analytics id. It is part of the cloud save, and a plugin keeps a copy in case the save is lost.
    /// </summary>
    public string TalvenId => Config.Get(TalvenIdKey, "");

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

    public static string? CurrentTalvenIdOrNull() => CommonAnalyticsValues.HasTalvenId ? CommonAnalyticsValues.TalvenId : null;

    /// <summary>After a restored save has taken the place of the local one.</summary>
    public void ReloadTalvenId()
    {
        string? oldId = CurrentTalvenIdOrNull();
        string? adoptedId = m_talvenIdAdoptedAtLogin;
        m_talvenIdAdoptedAtLogin = null;
        if (string.IsNullOrWhiteSpace(TalvenId))
        {
            string id = adoptedId ?? NewTalvenId();
            Log.Message("[AnalyticsManager] " + (adoptedId == null
                ? "Reloaded Talven ID found no value in the restored save. Generated a fresh Talven ID: " + id
                : "Reloaded Talven ID found no value in the restored save. Keeping the Talven ID adopted at the login: " + id));
            Config.Set(TalvenIdKey, id, ConfigFlags.Synced);
        }

        ChangeTalvenId(oldId, "Reloaded Talven ID: ");
    }

    /// <summary>Called when the player switches accounts. A blank id stands for an account that never had one.</summary>
    public void AdoptTalvenIdForSwitch(string? talvenId)
    {
        string? oldId = CurrentTalvenIdOrNull();
        bool isNew = string.IsNullOrWhiteSpace(talvenId);
        string id = isNew ? NewTalvenId() : talvenId!.Trim();
        Config.Set(TalvenIdKey, id, ConfigFlags.Synced);
        m_talvenIdAdoptedAtLogin = id;
        ChangeTalvenId(oldId, isNew
            ? "The switch target has no Talven ID. Generated a fresh Talven ID: "
            : "Adopted the switch target's Talven ID: ");
    }

    /// <summary>
    /// Adds the common fields and sends the event. It must not be used afterwards, unless
    /// <see cref="AnalyticsEvent.DisposeOnSend"/> is off.
    /// </summary>
    public void EnqueueEvent(AnalyticsEvent? evt)
    {
        if (evt == null)
        {
            Log.Exception(new ArgumentNullException(nameof(evt), "AnalyticsManager: EnqueueEvent called with null event"));
            return;
        }

        try
        {
            if (evt.LogSent) Log.Message("[AnalyticsManager] " + evt.event_name);
            if (m_adminModeEnabled) evt.AddParameter(new("admin_mode_enabled", true));
            evt.UpdateTimestamps();
            Dispatcher?.Dispatch(evt);
            SendToThirdParties(evt);
        }
        finally
        {
            evt.Dispose();
        }
    }

    internal void SetCollector(string address, string sharedSecret) => (m_remoteUrlV2, m_sharedSecret) = (address, sharedSecret);

    static void UpdateAppSetId()
    {
        if (CommonAnalyticsValues.UpdateAppSetId()) Listeners.Notify(AppSetIdChanged);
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

    static string NewTalvenId() => "TA" + Guid.NewGuid();

    void ChangeTalvenId(string? oldId, string reason)
    {
        InitTalvenId();
        string id = CommonAnalyticsValues.TalvenId;
        Log.Message($"[AnalyticsManager] {reason}\"{oldId}\" -> \"{id}\"");
        Listeners.Notify(TalvenIdReloaded, id);
        if (id != oldId) TalvenAnalyticsDefaultEvents.OnAnalyticsSessionReset();
    }

    void InitTalvenId()
    {
        string id = TalvenId;
        if (string.IsNullOrWhiteSpace(id)) id = ReadNativeTalvenId() ?? NewTalvenId();
        CommonAnalyticsValues.ResetTalvenId();
        CommonAnalyticsValues.TalvenId = id;
        Log.Message("[AnalyticsManager] Talven ID: " + id);
        Config.Set(TalvenIdKey, id, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        Log.Guard("AnalyticsManager: Failed to keep the Talven ID", () => NativePlugins.Analytics.SetTalvenId(id));
        Preferences.SetInt("ta_id_v1", 1);
    }

    /// <summary>A failing plugin only loses the backup of the id; events are still sent.</summary>
    static string? ReadNativeTalvenId()
    {
        try
        {
            return NativePlugins.Analytics.GetTalvenId() is { } id && LooksLikeAnId(id) ? id : null;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("AnalyticsManager: Failed to read the kept Talven ID", exception));
            return null;
        }
    }

    /// <summary>Loose enough for the ids of other accounts and older versions, but not for a damaged file.</summary>
    static bool LooksLikeAnId(string id) =>
        id.Length is > 2 and <= 64 && id.StartsWith("TA", StringComparison.Ordinal)
        && id.All(static c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_');

    static void ConfigureThirdParties()
    {
        if (OutsideServices.Firebase is not { } firebase) return;
        try
        {
            firebase.Analytics.SetCollectionEnabled(true);
            firebase.Analytics.SetSessionTimeout(s_sessionTimeout);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "AnalyticsManager: Failed to initialize Firebase Analytics values", exception));
        }
    }

    void SendToThirdParties(AnalyticsEvent evt)
    {
        if (!evt.SendToThirdParty || evt.ThirdPartyEventName is not { } name)
        {
            Platform.CrashReporter.Log(evt.event_name);
            return;
        }

        if (OutsideServices.Firebase is not { } firebase) return;
        try
        {
            m_thirdPartyParamsBuffer.Clear();
            evt.GetThirdPartyParams(m_thirdPartyParamsBuffer);
            AddThirdPartyIds(evt);
            firebase.Analytics.LogEvent(name, m_thirdPartyParamsBuffer);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "AnalyticsManager: Failed to send event to Firebase: " + evt.event_name, exception));
        }
    }

    void AddThirdPartyIds(AnalyticsEvent evt)
    {
        var (appSetId, appSetScope) = CommonAnalyticsValues.AppSet;
        Add("talven_session_id", evt.session_id);
        Add("talven_event_id", evt.event_id);
        Add("talven_id", evt.device_id);
        Add("vendor_id", CommonAnalyticsValues.VendorId);
        Add("game_id", CommonAnalyticsValues.GameId);
        Add("device_id", CommonAnalyticsValues.DeviceId);
        if (!string.IsNullOrEmpty(appSetId)) Add("app_set_id", appSetId);
        if (!string.IsNullOrEmpty(appSetScope)) Add("app_set_scope", appSetScope);

        void Add(string key, string value) => m_thirdPartyParamsBuffer.Add(new(key, value));
    }
}
