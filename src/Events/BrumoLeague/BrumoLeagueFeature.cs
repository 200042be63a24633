/// <summary>The league.</summary>
public static class BrumoLeagueFeature
{
    public static bool Enabled => Config.Get("ab_brumoleague_enabled", false);
}
