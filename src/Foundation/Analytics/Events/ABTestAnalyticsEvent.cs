namespace Foundation;

/// <summary>What the events about experiments have in common.</summary>
public abstract class ABTestAnalyticsEvent : AnalyticsEvent
{
    readonly ABTestInfo m_info;
    readonly bool m_isLocal;

    protected ABTestAnalyticsEvent(ABTestInfo abTestInfo, bool isLocal)
    {
        (m_info, m_isLocal) = (abTestInfo, isLocal);
        AddParameter(new("is_local", isLocal));
        AddParameter(new("ab_test_name", abTestInfo.Name));
        AddParameter(new("ab_test_variant", abTestInfo.Variant));
    }

    public override bool HighPriority => true;

    public override void GetThirdPartyParams(List<KeyValuePair<string, string>> parameters)
    {
        parameters.Add(new("ab_test_name", m_info.Name ?? TalvenAnalytics.NULL_STR));
        parameters.Add(new("ab_test_variant", m_info.Variant ?? TalvenAnalytics.NULL_STR));
        parameters.Add(new("is_local", m_isLocal.ToString()));
    }
}
