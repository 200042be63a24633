/// <summary>The power play event.</summary>
public static class PowerPlayFeature
{
    public static bool Enabled => Config.Get("power_play_enabled", false);
}
