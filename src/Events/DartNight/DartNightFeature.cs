/// <summary>The dart night.</summary>
public static class DartNightFeature
{
    public static bool Enabled => Config.Get("dart_night_enabled", true);
}
