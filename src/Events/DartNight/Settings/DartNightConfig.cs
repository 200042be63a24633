using System.Text.Json;

namespace Core.LiveOps.DartNight;

/// <summary>Access to the settings of the darts.</summary>
public static class DartNightConfig
{
    const string LegacyMultipliersKey = "dart_night_multipliers";

    static readonly LiveOpsSettingsCache<DartNightBundleDto, DartNightSettings> s_settings =
        new(DartNightBundle.Document, DartNightSettings.Resolve);

    /// <summary>Set by the service.</summary>
    public static DartNightRewardConfig? RewardConfig { get; set; }

    public static DebugWindow DebugWindow { get; } = new(DartNightService.Key);

    public static DartNightSettings Settings => s_settings.Get(AssetDocument);

    /// <summary>The settings without the remote document; they complete a night that an older version has saved.</summary>
    public static DartNightSettings LegacySettings => DartNightSettings.Resolve(null, AssetDocument);

    public static long DurationMs => DebugWindow.DurationMs ?? Settings.DurationMinutes * TimeSpan.MillisecondsPerMinute;

    static DartNightBundleDto? AssetDocument => RewardConfig != null ? RewardConfig.Document : null;

    public static List<int> CaptureLegacyMultiplierSnapshot()
    {
        string? json = Config.Get(LegacyMultipliersKey, "");
        try
        {
            if (!string.IsNullOrEmpty(json) && LenientJson.Read<List<int>>(json) is { Count: > 0 } ladder) return ladder;
        }
        catch (JsonException exception)
        {
            Log.Warning($"{DartNightService.LogTag} Failed to parse {LegacyMultipliersKey}: {exception.Message}");
        }

        return [.. DartNightSettings.DefaultMultipliers];
    }
}

/// <summary>The remote document of the darts.</summary>
public static class DartNightBundle
{
    public static LiveOpsDocument<DartNightBundleDto> Document { get; } = new("dart_night_config", DartNightService.LogTag);

    public static DartNightBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
