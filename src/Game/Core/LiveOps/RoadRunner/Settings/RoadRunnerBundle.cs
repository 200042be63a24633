namespace Core.LiveOps.RoadRunner;

/// <summary>The remote document of the streak ladder.</summary>
public static class RoadRunnerBundle
{
    public static LiveOpsDocument<RoadRunnerBundleDto> Document { get; } =
        new("road_runner_config", RoadRunnerEventController.LogTag);

    public static void ClearCache() => Document.ClearCache();
}
