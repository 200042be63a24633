namespace Core.LiveOps.PowerPlay;

/// <summary>The remote document of the race.</summary>
public static class PowerPlayBundle
{
    public static LiveOpsDocument<PowerPlayBundleDto> Document { get; } = new("power_play_config", PowerPlayEventController.LogTag);

    public static void ClearCache() => Document.ClearCache();
}
