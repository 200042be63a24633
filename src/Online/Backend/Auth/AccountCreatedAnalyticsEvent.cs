namespace DorvoBrumo.Backend.Auth;

/// <summary>The server has made a new account for this install.</summary>
public sealed class AccountCreatedAnalyticsEvent : AnalyticsEvent
{
    public AccountCreatedAnalyticsEvent(string? playerId, string? reason, string? provider)
    {
        AddParameter(new("player_id", playerId ?? ""));
        AddParameter(new("created_by", "talven"));
        AddParameter(new("reason", reason ?? ""));
        AddParameter(new("provider", provider ?? ""));
    }

    public override string event_name => "account_created";
}
