/// <summary>Experiment: after a win, Continue leads straight to the next level up to a later level than usual.</summary>
public static class WellDoneFeature
{
    public static bool Enabled => Config.Get("ab_welldone_enabled", false);
}
