namespace DorvoBrumo.Ads;

/// <summary>An ad was closed. The reward source is set only if the reward was earned.</summary>
public sealed class AdHiddenAnalyticsEvent : AdAnalyticsEvent
{
    public AdHiddenAnalyticsEvent(AdAttempt attempt, string? placement, string? network, string closeReason, string? rewardSource)
    {
        AdType = attempt.AdType;
        AddShow(attempt.AdType, placement, network);
        AddParameter(new("reward_granted", rewardSource != null));
        AddText("close_reason", closeReason);
        AddParameter(new("is_clicked", attempt.Clicked));
        AddNullable("reward_source", rewardSource);
        AddNullable("reward_items_json", rewardSource != null ? attempt.RewardItemsJson : null);
    }

    public override string event_name => "ad_hidden";
}
