/// <summary>Extra balls for wins in a row. The game doesn't have them.</summary>
public static class WinStreakFeature
{
    public static bool Enabled => false;
}
