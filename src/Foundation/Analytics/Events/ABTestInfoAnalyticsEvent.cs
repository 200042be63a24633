namespace Foundation;

/// <summary>The player takes part in an experiment from now on.</summary>
/// <param name="isLocal">The variant was chosen at random on this install, not the server.</param>
public sealed class ABTestInfoAnalyticsEvent(ABTestInfo abTestInfo, bool isLocal) : ABTestAnalyticsEvent(abTestInfo, isLocal)
{
    public ABTestInfoAnalyticsEvent() : this(ABTestInfo.Default, isLocal: false)
    {
    }

    public override string event_name => "ab_test_info";
}

/// <summary>An experiment and the variant that the player has in it.</summary>
public readonly record struct ABTestInfo(string? Name, string? Variant)
{
    public static ABTestInfo Default => new("game_mode", "link_match");

    public override string ToString() => $"{{{Name}: {Variant}}}";
}
