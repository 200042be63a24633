/*
 * Builds the first event of an attempt, which SocialLoginAnalytics.BeginTap sends before it
 * decides whether the tap becomes the active one.
 */
namespace DorvoBrumo.Social;

/// <summary>A provider's button has been tapped, whether or not that starts anything.</summary>
public sealed class SocialLoginStartedAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginStartedAnalyticsEvent(SocialLoginAttempt attempt, bool isLinked, int signedInCount, bool ownAccount)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        // Null for a tap made while no view was open.
        AddParameter(EventParameter.NullableString("view_id", attempt.ViewId));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("action", attempt.Action));
        AddParameter(new("request_status", attempt.RequestStatus));
        // This and the two values below describe the moment of the tap, before the attempt can
        // change them.
        AddParameter(new("is_linked", isLinked));
        AddParameter(new("signed_in_count", signedInCount));
        AddParameter(new("own_account", ownAccount));
    }

    public override string event_name => "social_login_started";
}
