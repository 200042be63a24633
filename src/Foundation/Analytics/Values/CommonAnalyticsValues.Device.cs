using Engine.Drawing;
using Engine.Loop;
using Device = Engine.Device.Platform;

namespace Foundation;

/// <summary>The machine and the build.</summary>
public static partial class CommonAnalyticsValues
{
    public const int IsEditor = 0;

    const string DeviceIdKeychainService = "com.talven.identity";
    const string DeviceIdKeychainAccount = "qeb.device_id";
    const double AppSetReadInterval = 1;

    static readonly Lock s_deviceIdLock = new();

    static string? s_deviceId;
    static bool s_deviceIdWarned;
    static double s_nextAppSetIdRead;
    static bool s_appSetIdReadDone;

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
    public static string SystemLanguage => LanguageNames.Find(Device.Facts.Culture[..2]);

    public static string GPUName => GraphicsDevice.Current?.Name ?? TalvenAnalytics.NULL_STR;

    public static string GPUVendor => GraphicsDevice.Current?.Vendor ?? TalvenAnalytics.NULL_STR;

    public static string GPUType => GraphicsDevice.Current != null ? "OpenGLCore" : TalvenAnalytics.NULL_STR;

    public static string GPUVersion => GraphicsDevice.Current?.Version ?? TalvenAnalytics.NULL_STR;

    public static int MaxTextureSize => GraphicsDevice.Current?.MaxTextureSize ?? TalvenAnalytics.NULL_INT;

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
