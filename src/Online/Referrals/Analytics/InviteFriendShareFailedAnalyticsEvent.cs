namespace DorvoBrumo.Referrals.Analytics;

/// <summary>The player's link couldn't be made or shared.</summary>
public sealed class InviteFriendShareFailedAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendShareFailedAnalyticsEvent(string? channel, Exception failure)
    {
        const int MaxErrorLength = 200;
        string error = $"{failure.GetType().Name}: {failure.Message}";
        Add("channel", channel);
        Add("error", error[..Math.Min(error.Length, MaxErrorLength)]);
    }

    public override string event_name => "invite_friend_share_failed";
}
