namespace DorvoBrumo.Ads;

/// <summary>The first reward that was earned on this install.</summary>
public sealed class FirstRewardedAnalyticsEvent : AdAnalyticsEvent
{
    public FirstRewardedAnalyticsEvent(string? placement) => AddShared("placement", placement);

    public override string event_name => "first_rewarded_ad";
}
