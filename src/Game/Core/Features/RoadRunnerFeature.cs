/// <summary>The race to win levels in a row.</summary>
public static class RoadRunnerFeature
{
    public static bool Enabled => Config.Get("road_runner_enabled", false);
}
