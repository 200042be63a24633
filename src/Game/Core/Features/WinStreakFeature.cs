/// <summary>Rewards for several wins in a row. The game does without them.</summary>
public static class WinStreakFeature
{
    public static bool Enabled => false;
}
