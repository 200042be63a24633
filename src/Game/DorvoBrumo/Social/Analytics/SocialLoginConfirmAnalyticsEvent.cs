/*
 * Builds the event for one answered question, which SocialLoginAnalytics.SendConfirm sends and
 * login_attempt_id ties to its tap.
 */
namespace DorvoBrumo.Social;

/// <summary>The player has answered a question about the account.</summary>
public sealed class SocialLoginConfirmAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginConfirmAnalyticsEvent(
        SocialLoginAttempt attempt, string confirmType, bool accepted, long decisionMs, string? offerId, bool? endsSession)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("confirm_type", confirmType));
        AddParameter(new("decision", accepted ? "accept" : "decline"));
        // Milliseconds. In the switch flow, the time includes a missing popup's immediate decline.
        AddParameter(new("decision_ms", decisionMs));
        AddParameter(EventParameter.NullableString("offer_id", offerId));
        // Null when the caller of SendConfirm leaves the argument out, as the switch flow does.
        AddParameter(EventParameter.NullableBool("ends_session", endsSession));
    }

    public override string event_name => "social_login_confirm";
}
