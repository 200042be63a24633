namespace Foundation;

/// <summary>The player no longer takes part in an experiment.</summary>
public sealed class ABTestExitAnalyticsEvent : ABTestAnalyticsEvent
{
    readonly string m_exitSource;

    public ABTestExitAnalyticsEvent() : this(ABTestInfo.Default, "fetch", isLocal: false)
    {
    }

    /// <param name="exitSource">What ended it.</param>
    public ABTestExitAnalyticsEvent(ABTestInfo abTestInfo, string? exitSource, bool isLocal) : base(abTestInfo, isLocal)
    {
        m_exitSource = exitSource ?? TalvenAnalytics.NULL_STR;
        AddParameter(new("exit_source", m_exitSource));
    }

    public override string event_name => "ab_test_exit";

    public override void GetThirdPartyParams(List<KeyValuePair<string, string>> parameters)
    {
        base.GetThirdPartyParams(parameters);
        parameters.Add(new("exit_source", m_exitSource));
    }
}
