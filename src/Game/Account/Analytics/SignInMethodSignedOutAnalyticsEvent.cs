/*
 * Builds the event for a provider's sign-out; the attempt id has the key that the social login
 * events use, and a flag tells whether the session ended too.
 */
namespace DorvoBrumo.Social;

/// <summary>The device is no longer signed in with a provider.</summary>
public sealed class SignInMethodSignedOutAnalyticsEvent : AnalyticsEvent
{
    public SignInMethodSignedOutAnalyticsEvent(string attemptId, string provider, string playerId, bool endedSession)
    {
        AddParameter(new("login_attempt_id", attemptId));
        AddParameter(new("provider", provider));
        AddParameter(new("player_id", playerId));
        AddParameter(new("ended_session", endedSession));
    }

    public override string event_name => "sign_in_method_signed_out";
}
