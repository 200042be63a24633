/// <summary>After a win, the popup of the next level tells more.</summary>
public static class WellDoneFeature
{
    public static bool Enabled => Config.Get("ab_welldone_enabled", false);
}
