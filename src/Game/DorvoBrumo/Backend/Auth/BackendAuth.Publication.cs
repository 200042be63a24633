using ZarederIdeve.Contracts.Auth;

namespace DorvoBrumo.Backend.Auth;

/// <summary>Announces the player's identity to the rest of the game and to analytics.</summary>
public sealed partial class BackendAuth
{
    /// <summary>Raised with the previous id (empty if there was none) and the new one.</summary>
    public event Action<string, string>? PlayerChanged;

    /// <summary>The server has opened or renewed a session, and says whether this build must be updated.</summary>
    public event Action<bool>? SessionAnswered;

    /// <summary>Returns the id that was published before; empty for none.</summary>
    public static string PublishIdentity(string playerId)
    {
        string previous = BackendService.StoredPlayerId;
        if (Firebase is { } firebase) firebase.PublishIdentity(playerId);
        else Config.Set(BackendService.FirebaseUserIdKey, playerId);
        return previous;
    }

    /// <summary>A listener that throws must not make the sign-in fail.</summary>
    void Publish(AuthSessionResponse session, bool changed)
    {
        try
        {
            string playerId = session.PlayerId!;
            string previous = PublishIdentity(playerId);
            if (changed && (previous.Length > 0 ? previous != playerId : !string.IsNullOrEmpty(session.TalvenId)))
                AdoptTalvenId(session.TalvenId);
            if (OutcomeAnalytics(playerId, session.Outcome) is { } outcome) TalvenAnalytics.SendEvent(outcome);
            if (changed || previous != playerId) PlayerChanged?.Invoke(previous, playerId);
            SessionAnswered?.Invoke(session.UpdateRequired);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    void AdoptTalvenId(string? talvenId)
    {
        try { AnalyticsManager.Instance.AdoptTalvenIdForSwitch(talvenId); }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException("Failed to adopt the account's talven id at login.", e));
        }
    }

    AnalyticsEvent? OutcomeAnalytics(string playerId, string? outcome) => outcome switch
    {
        AuthOutcomes.Created => new AccountCreatedAnalyticsEvent(playerId, "install", ""),
        AuthOutcomes.Replaced => new AccountCreatedAnalyticsEvent(playerId, "phone_account_deleted", ""),
        AuthOutcomes.DeviceKey when !RestoredWithoutLocalData => null,
        AuthOutcomes.DeviceKey or AuthOutcomes.DeviceId or AuthOutcomes.Migrated or AuthOutcomes.LegacyDevice
            or AuthOutcomes.InstallReplayed => new AccountRestoredAnalyticsEvent(playerId, outcome, RestoredWithoutLocalData),
        _ => null,
    };
}
