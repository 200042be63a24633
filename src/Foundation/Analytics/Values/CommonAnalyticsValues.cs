using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Foundation.Timing;
using Device = Engine.Device.Platform;

namespace Foundation;

/// <summary>The fields that all analytics events share: player, session and device.</summary>
public static class CommonAnalyticsValues
{
    const int SessionIdLength = 16;
    public const int IsEditor = 0;
    const string DeviceIdKeychainService = "com.talven.identity";
    const string DeviceIdKeychainAccount = "qeb.device_id";
    const double AppSetReadInterval = 1;

    /// <summary>
    /// The settings that events may defer. A text that comes from outside must not be able to fetch any others.
    /// </summary>
    static readonly string[] s_deferredKeys = ["firebase_user_id", "app_tracking_permission"];

    static string? s_talvenId;
    static string? s_sessionId;
    static int s_nextEventId;
    static readonly Lock s_deviceIdLock = new();
    static string? s_deviceId;
    static bool s_deviceIdWarned;
    static double s_nextAppSetIdRead;
    static bool s_appSetIdReadDone;

    static CommonAnalyticsValues()
    {
        Reset();
        FreshStart.Add(Reset);
    }

    /// <summary>The player's analytics id. It is known once <see cref="AnalyticsManager"/> has been created.</summary>
    public static string TalvenId
    {
        get => s_talvenId ?? throw new InvalidOperationException("TalvenId is not set yet.");
        set
        {
            if (string.IsNullOrWhiteSpace(value)) throw new ArgumentException("TalvenId cannot be null or empty.", nameof(value));
            if (s_talvenId != null) throw new InvalidOperationException("TalvenId is already set.");
            s_talvenId = value;
        }
    }

    public static bool HasTalvenId => s_talvenId != null;

    /// <summary>Kept until the session ends, even if the player's id changes.</summary>
    public static string SessionId => s_sessionId ??= $"{TalvenId}_{LocalSessionId}";

    public static string LocalSessionId { get; private set; } = "";

    public static long SessionStartTime { get; private set; }

    /// <summary>Written by the play time counter; reset here with each session.</summary>
    public static float CurrentSessionTimeSec { get; set; }

    /// <inheritdoc cref="CurrentSessionTimeSec"/>
    public static float CurrentSessionTimeSec_ClockService { get; set; }

    public static int SessionCount { get; set; }

    public static int InstallHours { get; set; }

    public static string PrevEventId { get; private set; } = "";

    public static long PrevTimestamp { get; private set; }

    public static long LocalTimestamp => TimeUtility.LocalUnixMilliseconds;

    public static string Date => Time.UtcNow.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <summary>Generated at the first start of the game: it tells installs apart and says nothing of the machine.</summary>
    public static string VendorId => Device.Facts.Id;

    /// <summary>
    /// Outlives the install where the system has a keychain. Any thread may ask. It names a device and proves nothing.
    /// </summary>
    public static string DeviceId
    {
        get
        {
            lock (s_deviceIdLock) return (s_deviceId ??= ResolveDeviceId()) ?? VendorId;
        }
    }

    /// <summary>Both are null until the system has told them.</summary>
    public static (string? Id, string? Scope) AppSet { get; private set; }

    public static string GameId => App.Identifier;

    /// <summary>The build's number, if the version ends in it, is set off by a letter: 1.4.2b317.</summary>
    public static string AppVersion => App.Version.Replace("." + BuildNumber, "b" + BuildNumber, StringComparison.Ordinal);

    public static string BuildNumber => BuildParameters.Instance.BuildNumber;

    public static string Platform => ApplicationUtility.IsIOS ? "iOS" : Device.Facts.SystemName;

    public static string Installer => ApplicationUtility.InstallerName is { Length: > 0 } name ? name : TalvenAnalytics.NULL_STR;

    public static string InstallMode => ApplicationUtility.IsSandbox ? "Unknown" : "Store";

    public static string InstallSource { get; set; } = TalvenAnalytics.NULL_STR;

    public static string OSVersion => Device.Facts.OperatingSystem;

    public static string DeviceType => DeviceTypeUtility.GetDeviceType().ToString();

    /// <summary>Other phones report a readable model name themselves.</summary>
    public static string DeviceModel =>
        ApplicationUtility.IsIOS && DeviceModelMapping.TryGetPrettyName(Device.Facts.Model, out string? name)
            ? name
            : Device.Facts.Model;

    /// <summary>Such as "en-US".</summary>
    public static string CultureName => Device.Facts.Culture;

    /// <summary>Such as "English".</summary>
    public static string SystemLanguage => LanguageNames.Find(Device.Facts.Language);

    public static string GPUName => GraphicsDevice.Current?.Name ?? TalvenAnalytics.NULL_STR;

    public static string GPUVendor => GraphicsDevice.Current?.Vendor ?? TalvenAnalytics.NULL_STR;

    public static string GPUType => GraphicsDevice.Current != null ? "OpenGLCore" : TalvenAnalytics.NULL_STR;

    public static string GPUVersion => GraphicsDevice.Current?.Version ?? TalvenAnalytics.NULL_STR;

    public static int MaxTextureSize => GraphicsDevice.Current?.MaxTextureSize ?? TalvenAnalytics.NULL_INT;

    public static void ResetTalvenId() => s_talvenId = null;

    /// <summary>Stands in an event for a setting whose value is looked up only when the event is written.</summary>
    public static string Deferred(string key) => $"defer%{key}%enddefer";

    /// <summary>The setting's value; one that has none yet is deferred.</summary>
    public static string GetConfigOrPlaceholder(string key)
    {
        try
        {
            if (Config.TryGet(key, out string? value) && value != null) return value;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                "Analytics value: Failed to get config value for key: " + key, exception));
        }
        return Deferred(key);
    }

    public static void ResetSession()
    {
        string oldId = SessionId;
        BeginSession();
        LocalSessionId += (SessionStartTime % 10_000).ToString("D4", CultureInfo.InvariantCulture);
        Log.Message($"Resetting session id, \nold session id: {oldId}\nnew session id: {SessionId}");
    }

    /// <summary>
    /// True when the app set changed. Cheap enough for every frame: the system is asked once a second until it is sure.
    /// </summary>
    public static bool UpdateAppSetId()
    {
        if (s_appSetIdReadDone || Time.SinceStart < s_nextAppSetIdRead) return false;
        s_nextAppSetIdRead = Time.SinceStart + AppSetReadInterval;
        try
        {
            var answer = NativePlugins.Analytics.GetAppSetId();
            s_appSetIdReadDone = answer.IsFinal;
            if (string.IsNullOrEmpty(answer.Id)) return false;
            var appSet = (answer.Id, string.IsNullOrEmpty(answer.Scope) ? null : answer.Scope);
            if (AppSet == appSet) return false;
            AppSet = appSet;
            return true;
        }
        catch (Exception exception)
        {
            s_appSetIdReadDone = true;
            Log.Warning("Analytics: native App Set ID unavailable: " + exception.Message);
            return false;
        }
    }

    /// <summary>The present value of a deferred setting; any other text as it is.</summary>
    internal static string Resolve(string text)
    {
        if (!text.StartsWith("defer%", StringComparison.Ordinal)) return text;
        string? key = Array.Find(s_deferredKeys, key => text == Deferred(key));
        return key == null ? text : Config.Get(key, "not_set");
    }

    /// <summary>The ids of the session's next event: within this install, and everywhere.</summary>
    internal static (string Local, string Global) TakeEventIds()
    {
        int number = s_nextEventId++;
        PrevEventId = $"{SessionId}_{number:D5}";
        return ($"{LocalSessionId}_{number:D5}", PrevEventId);
    }

    internal static long TakeTimestamp() => PrevTimestamp = TimeUtility.UnixMilliseconds;

    static void Reset()
    {
        s_talvenId = null;
        BeginFirstSession();
        ForgetDevice();
    }

    static void BeginFirstSession()
    {
        (SessionCount, InstallHours) = (0, 0);
        BeginSession();
    }

    static void BeginSession()
    {
        s_sessionId = null;
        s_nextEventId = 0;
        // Event files are named after it: two starts within a second must not get the same id.
        LocalSessionId = Random.Shared.GetString(RandomString.AlphaNumeric, SessionIdLength);
        SessionStartTime = TimeUtility.UnixMilliseconds;
        PrevEventId = TalvenAnalytics.NULL_STR;
        PrevTimestamp = TalvenAnalytics.NULL_INT;
        CurrentSessionTimeSec = CurrentSessionTimeSec_ClockService = 0;
    }

    /// <summary>Null when the keychain doesn't answer now; it is asked again next time.</summary>
    static string? ResolveDeviceId()
    {
        if (!TalvenKeychain.IsSupported) return VendorId;
        try
        {
            if (TryReadDeviceId(out string? id, out int status)) return id;
            if (status is not (TalvenKeychain.Success or TalvenKeychain.ItemNotFound)) return Unavailable("read", status);

            status = TalvenKeychain.SetWithStatus(
                DeviceIdKeychainService, DeviceIdKeychainAccount, Guid.NewGuid().ToString().ToUpperInvariant(),
                KeychainAccessibility.AfterFirstUnlockThisDeviceOnly, synchronizable: false);
            if (status != TalvenKeychain.Success) return Unavailable("write", status);
            return TryReadDeviceId(out id, out status) ? id : Unavailable("read-back", status);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("Analytics: device_id Keychain access threw", exception));
            return null;
        }
    }

    static bool TryReadDeviceId(out string? id, out int status)
    {
        id = TalvenKeychain.Get(DeviceIdKeychainService, DeviceIdKeychainAccount, out status);
        return status == TalvenKeychain.Success && !string.IsNullOrWhiteSpace(id);
    }

    static string? Unavailable(string step, int status)
    {
        if (!s_deviceIdWarned)
        {
            Log.Warning($"Analytics: device_id unavailable: Keychain {step} failed (status {status}). "
                + "Using the system device id until the Keychain answers.");
        }

        s_deviceIdWarned = true;
        return null;
    }

    static void ForgetDevice()
    {
        (s_deviceId, s_deviceIdWarned, AppSet) = (null, false, default);
        (s_nextAppSetIdRead, s_appSetIdReadDone) = (0, false);
        InstallSource = TalvenAnalytics.NULL_STR;
    }
}

/// <summary>Maps the model identifiers of phones and tablets to their marketing names.</summary>
public static class DeviceModelMapping
{
    public static bool TryGetPrettyName(string modelName, [NotNullWhen(true)] out string? prettyName)
    {
        prettyName = null;
        var names = Assets.Find<StringDictionaryAsset>("devices/AppleModels");
        return names != null && names.TryGetValue(modelName, out prettyName);
    }
}
