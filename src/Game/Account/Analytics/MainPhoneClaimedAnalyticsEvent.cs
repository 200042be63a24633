namespace DorvoBrumo.Social;

/// <summary>The device has become one of the account's own.</summary>
public sealed class MainPhoneClaimedAnalyticsEvent : AnalyticsEvent
{
    public MainPhoneClaimedAnalyticsEvent(string attemptId, bool removedProgress)
    {
        AddParameter(new("login_attempt_id", attemptId));
        AddParameter(new("removed_progress", removedProgress));
    }

    public override string event_name => "main_phone_claimed";
}
