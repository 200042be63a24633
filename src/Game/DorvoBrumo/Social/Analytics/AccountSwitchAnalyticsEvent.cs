namespace DorvoBrumo.Social;

/// <summary>The device has moved to another account.</summary>
public sealed class AccountSwitchAnalyticsEvent : AnalyticsEvent
{
    public AccountSwitchAnalyticsEvent(
        SocialLoginAttempt? attempt, string? switchId, string? reason, SwitchOrigin from, string? toPlayerId, string? toTalvenId,
        int? toLevel)
    {
        AddParameter(EventParameter.NullableString("login_attempt_id", attempt?.Id));
        AddParameter(new("switch_id", switchId ?? ""));
        AddParameter(new("reason", reason ?? ""));
        AddParameter(EventParameter.NullableString("provider", attempt?.Provider));
        AddParameter(new("from_player_id", from.PlayerId));
        AddParameter(new("to_player_id", toPlayerId ?? ""));
        AddParameter(EventParameter.NullableString("from_talven_id", from.TalvenId));
        AddParameter(EventParameter.NullableString("to_talven_id", toTalvenId));
        AddParameter(new("from_level", from.Level));
        AddParameter(EventParameter.NullableInt("to_level", toLevel));
    }

    public override string event_name => "account_switch";
}
