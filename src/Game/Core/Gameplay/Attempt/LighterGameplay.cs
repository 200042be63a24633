namespace Core.Gameplay;

/// <summary>An experiment: everything falls a little slower and slides a little further.</summary>
public static class LighterGameplay
{
    public static bool Enabled => Config.Get("lighter_gameplay_01", false);
}
