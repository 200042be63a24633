/// <summary>A present for players who have been away.</summary>
public static class WelcomeBackFeature
{
    public static bool Enabled => Config.Get("welcome_back_enabled", true);
}
