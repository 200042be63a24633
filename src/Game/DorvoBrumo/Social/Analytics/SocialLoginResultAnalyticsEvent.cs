/*
 * Builds the closing event of an attempt from the result passed in and from what the steps of the
 * flow have written on the attempt. Those writes must come before construction, since the values
 * are copied into parameters here.
 */
namespace DorvoBrumo.Social;

/// <summary>A sign-in or sign-out has ended.</summary>
public sealed class SocialLoginResultAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginResultAnalyticsEvent(
        SocialLoginAttempt attempt, string result, string? failReason, string? failDetail, string? cancelStage, string? messageKey)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("action", attempt.Action));
        AddParameter(new("result", result));
        // Null if the attempt ended before the server answered the credential.
        AddParameter(EventParameter.NullableString("outcome", attempt.Outcome));
        AddParameter(EventParameter.NullableString("fail_reason", failReason));
        AddParameter(EventParameter.NullableString("fail_detail", failDetail));
        AddParameter(EventParameter.NullableString("cancel_stage", cancelStage));
        AddParameter(EventParameter.NullableString("message_key", messageKey));
        AddParameter(EventParameter.NullableString("switch_reason", attempt.SwitchReason));
        AddParameter(EventParameter.NullableString("from_player_id", attempt.FromPlayerId));
        AddParameter(EventParameter.NullableString("to_player_id", attempt.ToPlayerId));
        // Set by ClaimPhoneIfOfferedAsync: not_offered, claim_failed or claimed.
        AddParameter(EventParameter.NullableString("main_phone", attempt.MainPhone));
        AddParameter(new("restart_required", attempt.RestartRequired));
        AddParameter(EventParameter.NullableString("login_mode", attempt.LoginMode));
        AddParameter(new("duration_ms", attempt.ElapsedMs));
        // Time spent on getting the provider's credential; it is recorded for a cancelled or
        // failed request too.
        AddParameter(EventParameter.NullableInt("sheet_ms", attempt.SheetMs));
        // Sum of the sign-in calls without the pauses between them: calls of 400 and 300 ms give
        // 700.
        AddParameter(EventParameter.NullableInt("server_ms", attempt.ServerMs));
    }

    public override string event_name => "social_login_result";
}
