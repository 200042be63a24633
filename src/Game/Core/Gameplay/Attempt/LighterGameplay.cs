namespace Core.Gameplay;

/// <summary>An experiment: everything falls a little slower and slides a little further.</summary>
public static class LighterGameplay
{
    public static bool Enabled => Config.Get("lighter_gameplay_01", false);

    /// <summary>In the lighter game blasts throw things higher.</summary>
    public static float UpwardsFactor => Enabled ? 1.8f : 1;
}
