namespace DorvoBrumo.Backend.Auth;

/// <summary>This install has got an existing account back.</summary>
public sealed class AccountRestoredAnalyticsEvent : AnalyticsEvent
{
    public AccountRestoredAnalyticsEvent(string? playerId, string? method, bool withoutLocalData)
    {
        AddParameter(new("player_id", playerId ?? ""));
        AddParameter(new("method", method ?? ""));
        AddParameter(new("without_local_data", withoutLocalData));
    }

    public override string event_name => "account_restored";
}
