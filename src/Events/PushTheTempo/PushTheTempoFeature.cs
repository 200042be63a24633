/// <summary>The spin board event.</summary>
public static class PushTheTempoFeature
{
    public static bool Enabled => Config.Get("push_the_tempo_enabled", true);
}
