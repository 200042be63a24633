using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using DorvoBrumo.Backend;
using DorvoBrumo.Retention;
using Engine.Device;
using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Section = System.Collections.Generic.Dictionary<string, object?>;

namespace DorvoBrumo.Support;

/// <summary>Describes device, build, settings and save for a bug report. What can't be read is replaced by its error.</summary>
static class BugReportInfo
{
    public static JsonSerializerOptions JsonOptions { get; } =
        new() { PropertyNameCaseInsensitive = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    static readonly JsonSerializerOptions s_impersonal = new(JsonOptions) { Converters = { new ImpersonalTextConverter() } };

    public static string BuildNumber => BuildParameters.Instance.BuildNumber;

    static BackendService Backend => BackendService.Instance;

    public static string GetFinalInfoJson(string userMessage)
    {
        var info = new Section();
        AddSection(info, "Metadata", WriteMetadata);
        AddSection(info, "BackendRemoteConfig", WriteBackendRemoteConfig);
        AddSection(info, "DiskSave", WriteDiskSave);
        AddSection(info, "Promises", WritePromises);
        try { return Serialize(info); }
        catch (Exception exception)
        {
            BugReportUtility.LogFailure("Failed to serialize bug report final_info.json", exception);
            return Serialize(new Section { ["Error"] = exception.ToString() });
        }

        // The player may have left an address for the answer in the message, which stays as it is.
        string Serialize(Section section)
        {
            var report = JsonSerializer.SerializeToNode(section, s_impersonal)!.AsObject();
            report.Insert(0, "UserMessage", userMessage);
            return report.ToJsonString(JsonOptions);
        }
    }

    static void AddSection(Section info, string key, Action<Section> write)
    {
        var section = new Section();
        info[key] = section;
        try { write(section); }
        catch (Exception exception)
        {
            section["Error"] = exception.ToString();
            BugReportUtility.LogFailure($"Failed to write bug report section '{key}'", exception);
        }
    }

    static void WriteMetadata(Section section)
    {
        foreach (var (key, read) in Metadata(Platform.Facts, GraphicsDevice.Current))
        {
            try { section[key] = read(); }
            catch (Exception exception)
            {
                section[key + "Error"] = exception.ToString();
                BugReportUtility.LogFailure($"Failed to write bug report metadata '{key}'", exception);
            }
        }
    }

    /// <summary>Values that a desktop doesn't provide are 0.</summary>
    static (string Key, Func<object?> Read)[] Metadata(DeviceFacts facts, GraphicsDevice? graphics) =>
    [
        ("TimestampUtc", () => BackendClock.UtcNow.ToString("O")),
        ("LocalTimestamp", () => Time.LocalNow.ToString("O")),
        ("ProductName", () => App.Name),
        ("BundleId", () => App.Identifier),
        ("DeviceId", () => CommonAnalyticsValues.DeviceId),
        ("DeviceModel", () => facts.Model),
        ("DeviceName", () => facts.SystemName),
        ("DeviceType", () => "Desktop"),
        ("OperatingSystem", () => facts.OperatingSystem),
        ("OperatingSystemFamily", () => OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "MacOS" : "Linux"),
        ("ProcessorType", () => RuntimeInformation.ProcessArchitecture.ToString()),
        ("ProcessorCount", () => facts.ProcessorCount),
        ("ProcessorFrequency", () => 0),
        ("SystemMemorySize", () => facts.MemoryMegabytes),
        ("GraphicsDeviceName", () => facts.GraphicsDevice),
        ("GraphicsDeviceVendor", () => graphics?.Vendor ?? ""),
        ("GraphicsDeviceType", () => graphics != null ? "OpenGL" : "None"),
        ("GraphicsDeviceVersion", () => graphics?.Version ?? ""),
        ("GraphicsMemorySize", () => 0),
        ("MaxTextureSize", () => graphics?.MaxTextureSize ?? 0),
        ("ScreenWidth", () => Screen.Width),
        ("ScreenHeight", () => Screen.Height),
        ("ScreenDPI", () => Screen.Dpi),
        ("ScreenOrientation", () => Screen.Width > Screen.Height ? "Landscape" : "Portrait"),
        ("BatteryLevel", () => facts.BatteryLevel),
        ("BatteryStatus", () => facts.BatteryStatus),
        ("SystemLanguage", () => facts.Language),
        ("Culture", () => CultureInfo.CurrentCulture.Name),
        ("AppVersion", () => App.Version),
        ("RuntimeVersion", () => RuntimeInformation.FrameworkDescription),
        ("BuildNumber", () => BuildNumber),
        ("BuildNumberInt", () => BuildParameters.Instance.BuildNumberInt),
        ("Platform", () => BackendService.PlatformName),
        ("Sandbox", () => ApplicationUtility.IsSandbox),
        ("InstallerName", () => ApplicationUtility.InstallerName),
        ("InstallMode", () => ApplicationUtility.IsSandbox ? "Unknown" : "Store"),
        ("SessionCount", () => RetentionAnalyticsService.Instance.SessionCount),
        ("InstallBuild", () => RetentionAnalyticsService.Instance.InstallBuild),
        ("InstallTimestampMsUtc", () => Config.Get<string>(RetentionAnalyticsService.InstallDateKey)),
        ("InstallAgeHours", () => GetInstallAgeHours()),
        ("BackendPlayerId", () => Backend.PlayerId),
        ("BackendConfigured", () => Backend.IsConfigured),
        ("BackendConnected", () => Backend.IsConnected),
    ];

    static long GetInstallAgeHours() =>
        long.TryParse(Config.Get<string>(RetentionAnalyticsService.InstallDateKey), out long installedMs)
            ? Math.Max(0, (Time.UtcNow.ToUnixTimeMilliseconds() - installedMs) / TimeSpan.MillisecondsPerHour)
            : -1;

    static void WriteBackendRemoteConfig(Section section)
    {
        var config = Backend.RemoteConfig;
        section["Available"] = true;
        section["IsReady"] = config.IsReady;
        section["Version"] = config.Version;
        section["LastFetchUtc"] = config.LastFetchUtc.ToString("O");
        section["Assignments"] = config.Assignments.Select(each => new { each.ExperimentKey, each.VariantName }).ToList();
    }

    static void WriteDiskSave(Section section)
    {
        var save = new Dictionary<string, object>();
        GlobalSave.WriteTo(save);
        foreach (var (key, value) in save) section[key] = key.EndsWith("_token", StringComparison.Ordinal) ? "<redacted>" : value;
    }

    static void WritePromises(Section section)
    {
        var summary = new StringBuilder();
        Promise.GetSummary(summary);
        section["Summary"] = summary.ToString();
    }

    sealed class ImpersonalTextConverter : JsonConverter<string>
    {
        public override string? Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => reader.GetString();

        public override void Write(Utf8JsonWriter writer, string value, JsonSerializerOptions options) =>
            writer.WriteStringValue(PersonalData.RemoveFrom(value));
    }
}
