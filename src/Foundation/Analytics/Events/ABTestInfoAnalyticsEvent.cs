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
