namespace DorvoBrumo.Ads;

/// <summary>A reward was earned; the count is that of the install.</summary>
public sealed class RewardedWatchedAnalyticsEvent : AdAnalyticsEvent
{
    public RewardedWatchedAnalyticsEvent(string? placement, int count, string? rewardSource, string? rewardItemsJson)
    {
        AdType = AdText.Rewarded;
        AddShared("placement", placement);
        AddShared("count", count);
        AddNullable("reward_source", rewardSource);
        AddNullable("reward_items_json", rewardItemsJson);
    }

    public override string event_name => "rewarded_ad_watched";
}
