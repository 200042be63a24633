/*
 * Builds the event for a newly linked provider, with the attempt id under the key that the social
 * login events use.
 */
namespace DorvoBrumo.Social;

/// <summary>A provider was linked to this account.</summary>
public sealed class SignInMethodLinkedAnalyticsEvent : AnalyticsEvent
{
    public SignInMethodLinkedAnalyticsEvent(string attemptId, string provider)
    {
        AddParameter(new("login_attempt_id", attemptId));
        AddParameter(new("provider", provider));
    }

    public override string event_name => "sign_in_method_linked";
}
