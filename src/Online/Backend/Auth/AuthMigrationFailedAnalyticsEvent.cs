namespace DorvoBrumo.Backend.Auth;

/// <summary>The account of an earlier Firebase user couldn't be taken over.</summary>
public sealed class AuthMigrationFailedAnalyticsEvent : AnalyticsEvent
{
    public AuthMigrationFailedAnalyticsEvent(string? firebaseUid, string? error)
    {
        AddParameter(new("firebase_uid", firebaseUid ?? ""));
        AddParameter(new("error", error ?? ""));
    }

    public override string event_name => "auth_migration_failed";
}
