/*
 * Rebuilds the description of an unfinished show from its saved attempt, since the live attempt is
 * gone after a restart.
 */
namespace DorvoBrumo.Ads;

/// <summary>The program ended during a show; sent at the next start.</summary>
public sealed class AdInterruptedAnalyticsEvent : AdAnalyticsEvent
{
    public AdInterruptedAnalyticsEvent(SavedAdAttempt saved)
    {
        // Written by hand because AdType, which marks events for stamping with an attempt's id,
        // isn't set here.
        AddText("ad_attempt_id", saved.Id);
        AddText("ad_type", saved.AdType);
        AddText("placement", saved.Placement);
        AddNullable("game_guid", saved.GameGuid);
        AddNullable("ad_unit", saved.AdUnit);
        AddParameter(new("requested_time", saved.RequestedMs));
        AddNullable("requested_app_version", saved.AppVersion);
        // Ends the constructor when no other format was served, so parameters meant for every
        // event belong above this line.
        if (string.IsNullOrEmpty(saved.ServedFormat)) return;
        AddText("served_format", saved.ServedFormat);
        AddText("substitute_reason", saved.SubstituteReason);
    }

    public override string event_name => "ad_interrupted";

    public override bool SendToThirdParty => false;
}
