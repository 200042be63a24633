/// <summary>An ad refills the wand and the rocket; see <see cref="BoosterAdForAllFeature"/>.</summary>
public static class BoosterAdFairyDustRocketFeature
{
    public static bool Enabled => Config.Get("ab_boosterad_fairydust_rocket_enabled", false);
}
