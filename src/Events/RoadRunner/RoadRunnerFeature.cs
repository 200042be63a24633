/// <summary>The road runner event.</summary>
public static class RoadRunnerFeature
{
    public static bool Enabled => Config.Get("road_runner_enabled", false);
}
