using Engine.Device;
using Engine.Loop;

namespace Foundation;

/// <summary>The player's identity, for the rest of the game and for error reports.</summary>
public sealed partial class FirebaseAuthWrapper
{
    const string UserIdKey = "firebase_user_id";

    string? m_publishedId;

    static FirebaseAuthWrapper() => FreshStart.Add(static () => IdentityOwnedByBackend = true);

    /// <summary>While true, what happens at Firebase doesn't change the player's id.</summary>
    public static bool IdentityOwnedByBackend { get; private set; } = true;

    public static void PreferFirebaseIdentity() => IdentityOwnedByBackend = false;

    /// <summary>Publishes the player id that the game's server has assigned.</summary>
    public void PublishIdentity(string? playerId)
    {
        if (string.IsNullOrEmpty(playerId)) return;
        m_publishedId = playerId;
        Config.Set(UserIdKey, playerId);
        AnnounceIdentity(playerId);
        LogMessage("Published backend player identity: " + playerId);
    }

    /// <summary>Makes Firebase the source of the player id for this run, as the server has requested.</summary>
    public void ClaimIdentityForFirebase()
    {
        PreferFirebaseIdentity();
        LogMessage("Backend-owned identity is off for this game; Firebase owns the player identity this session.");
        if (m_firebase?.Auth.CurrentUser is not { } user) return;
        CurrentUser = user;
        AnnounceIdentity(user.UserId);
    }

    void AnnounceIdentity(string playerId)
    {
        GlobalSave.SaveToDisk();
        m_firebase?.Analytics.SetUserId(playerId);
        var reporter = Platform.ErrorReporter;
        reporter.SetUser(playerId);
        reporter.SetTag("qeb.vendor_id", CommonAnalyticsValues.VendorId);
        reporter.SetTag("qeb.device_id", CommonAnalyticsValues.DeviceId);
        reporter.SetTag("qeb.talven_id", AnalyticsManager.CurrentTalvenIdOrNull() ?? TalvenAnalytics.NULL_STR);
        reporter.SetTag("qeb.firebase_user_id", playerId);
        DescribeAppSet();
    }

    static void DescribeAppSet()
    {
        var (id, scope) = CommonAnalyticsValues.AppSet;
        if (!string.IsNullOrEmpty(id)) Platform.ErrorReporter.SetTag("qeb.app_set_id", id);
        if (!string.IsNullOrEmpty(scope)) Platform.ErrorReporter.SetTag("qeb.app_set_scope", scope);
    }

    void OnTalvenIdReloaded(string talvenId)
    {
        if (m_firebase != null) Platform.ErrorReporter.SetTag("qeb.talven_id", talvenId);
    }

    void OnAppSetIdChanged()
    {
        if (m_firebase != null) DescribeAppSet();
    }

    static void WriteOrDelete(string key, string? value, uint flags)
    {
        if (string.IsNullOrWhiteSpace(value)) Config.Delete(key);
        else Config.Set(key, value, flags);
    }
}
