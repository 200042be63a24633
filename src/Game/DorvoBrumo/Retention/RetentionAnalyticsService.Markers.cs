using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.Retention;

/// <summary>Marker events, sent once per player across all devices.</summary>
public sealed partial class RetentionAnalyticsService
{
    public const string MarkerSpecialOffer = "purchased_specialoffer";
    public const string MarkerLevelEndOffer = "purchased_levelendoffer";
    public const string MarkerNoAdsOffer = "purchased_noadsoffer";
    public const string MarkerProgressOffer3d = "purchased_3d_progressoffer";
    public const string MarkerDorvoChoice7d = "purchased_7d_dorvochoice";
    public const string MarkerLevel1Attempt = "level1_attempt";

    const string SentMarkersKey = "sent_marker_events";
    const char MarkerSeparator = ';';

    static HashSet<string>? s_sentMarkers;

    /// <summary>The levels whose completion is marked.</summary>
    [Authored] List<int> m_levelMarkerThresholds = [];

    /// <summary>True if it was sent now.</summary>
    public static bool SendMarkerOnce(string eventName)
    {
        s_sentMarkers ??= [.. StoredMarkers.Split(MarkerSeparator, StringSplitOptions.RemoveEmptyEntries)];
        if (!s_sentMarkers.Add(eventName)) return false;
        Log.Message("[RA] Sending marker event: " + eventName);
        TalvenAnalytics.SendEvent(new AnalyticsMarkerEvent(eventName));
        string stored = StoredMarkers;
        Config.Set(SentMarkersKey, stored.Length > 0 ? stored + MarkerSeparator + eventName : eventName, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        return true;
    }

    static string StoredMarkers => Config.Get(SentMarkersKey, "") ?? "";

    void OnLevelChanged(int previous, int level)
    {
        // A level that comes with the cloud save was completed, and marked, on another device.
        if (PlayerSaveService.IsMirroring) return;
        if (m_levelMarkerThresholds.Contains(level - 1)) SendMarkerOnce($"level{level - 1}_completed");
    }
}
