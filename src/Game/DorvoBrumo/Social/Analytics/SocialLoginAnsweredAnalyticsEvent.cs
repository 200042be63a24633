/*
 * Builds the event that SocialLoginAnalytics.SendAnswered sends, from values already stored on the
 * attempt and from the account that the answer points to.
 */
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>The server has answered a sign-in credential.</summary>
public sealed class SocialLoginAnsweredAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginAnsweredAnalyticsEvent(SocialLoginAttempt attempt, PlayerAccountSummary? target)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(new("provider", attempt.Provider));
        // Never null here, unlike in the result event, where a missing outcome stays null.
        AddParameter(new("outcome", attempt.Outcome ?? "unknown"));
        AddParameter(EventParameter.NullableString("offer_id", attempt.OfferId));
        AddParameter(new("sign_in_tries", attempt.SignInTries));
        // Without a target account, its id, level and coins are all sent as null.
        AddParameter(EventParameter.NullableString("target_player_id", target?.Id));
        AddParameter(EventParameter.NullableInt("target_level", target?.Level));
        AddParameter(EventParameter.NullableInt("target_coins", target?.Coins));
    }

    public override string event_name => "social_login_answered";
}
