namespace Core.LiveOps.DartNight;

/// <summary>The remote document of the darts.</summary>
public static class DartNightBundle
{
    public static LiveOpsDocument<DartNightBundleDto> Document { get; } = new("dart_night_config", DartNightService.LogTag);

    public static DartNightBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
