using System.Globalization;

namespace DorvoBrumo.Ads;

/// <summary>Base of the ad analytics events: how missing values are written, and what third-party analytics receives.</summary>
public abstract class AdAnalyticsEvent : AnalyticsEvent
{
    const string AdTypeKey = "ad_type";

    readonly List<KeyValuePair<string, string>> m_forwarded = [];

    public override bool HighPriority => true;

    /// <summary>Set for the events that belong to an attempt, which are stamped with its id.</summary>
    public string? AdType { get; protected init; }

    /// <summary>
    /// The ad type for third-party analytics, where an interstitial that replaces a rewarded ad counts as an interstitial.
    /// </summary>
    public string? ThirdPartyAdType { get; set; }

    public override void GetThirdPartyParams(List<KeyValuePair<string, string>> parameters)
    {
        foreach (var (key, value) in m_forwarded) parameters.Add(new(key, key == AdTypeKey ? ThirdPartyAdType ?? value : value));
    }

    protected void AddText(string key, string? text) => AddParameter(new(key, AdText.NullIfEmpty(text)));

    protected void AddNullable(string key, string? text) =>
        AddParameter(EventParameter.NullableString(key, AdText.NullIfEmpty(text)));

    protected void AddNullable(string key, long? number) => AddParameter(EventParameter.NullableInt(key, number));

    protected void AddLatency(long milliseconds) => AddNullable("load_latency_ms", milliseconds >= 1 ? milliseconds : null);

    /// <summary>Adds a parameter that third-party analytics receives too.</summary>
    protected void AddShared(string key, string? text)
    {
        AddText(key, text);
        m_forwarded.Add(new(key, AdText.NullIfEmpty(text) ?? TalvenAnalytics.NULL_STR));
    }

    protected void AddShared(string key, long number)
    {
        AddParameter(new(key, number));
        m_forwarded.Add(new(key, number.ToString(CultureInfo.InvariantCulture)));
    }

    protected void AddShared(string key, bool flag) => AddShared(key, flag ? 1 : 0);

    protected void AddShow(string adType, string? placement, string? network)
    {
        AddShared(AdTypeKey, adType);
        AddShared("placement", placement);
        AddShared("ad_network", network);
    }

    protected void AddErrorCodes(AdError? error)
    {
        AddNullable("error_code", error?.Code);
        AddNullable("mediated_error_code", error?.MediatedErrorCode);
    }
}
