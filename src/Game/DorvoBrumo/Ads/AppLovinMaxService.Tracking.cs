/*
 * Carries events in two directions. TrackGameEvent hands game events to the ad SDK by way of
 * TrackOrQueue, which holds them in a short list until the SDK is initialized;
 * FlushPendingTrackedEvents then replays the list. The other way, Send stamps ad events and passes
 * them to analytics, and OnCpmTrace turns traced repair steps into such events.
 */
using Foundation.WorkScheduling;

namespace DorvoBrumo.Ads;

/// <summary>Sends game events to the ad SDK, and ad events to the game's analytics.</summary>
public sealed partial class AppLovinMaxService
{
    const string EventTrackingKnob = "al_event_tracking_enabled";
    const int MaxPendingTrackedEvents = 32;
    const int MaxHealEvents = 40;

    /// <summary>The engine steps that repair its own state.</summary>
    static readonly string[] s_healSteps =
    [
        "STUCK_REISSUE", "FOCUS_REISSUE", "READY_INVALIDATED", "STALE_READY", "ADOPT_READY", "FINISH_RETARGET",
        "DISPLAYED_ORPHAN", "DISPLAYED_MISMATCH", "FLOOR_THREW",
    ];

    readonly List<(string Name, Dictionary<string, string>? Parameters)> m_pendingTrackedEvents = [];

    int m_healEventsThisSession;

    /// <summary>Sends a game event to the ad network. Pairs without a key or value are left out. Never throws.</summary>
    public static void TrackGameEvent(
        string name, string? key = null, string? value = null, string? key2 = null, string? value2 = null)
    {
        Dictionary<string, string>? parameters = null;
        if (key != null && value != null) (parameters = [])[key] = value;
        // Works without a first pair too. If both keys are equal, the second value overwrites the
        // first; with no complete pair, the event goes out with null parameters.
        if (key2 != null && value2 != null) (parameters ??= [])[key2] = value2;
        Instance.TrackOrQueue(name, parameters);
    }

    void TrackOrQueue(string name, Dictionary<string, string>? parameters)
    {
        try
        {
            // Read again when the list is flushed, so events queued before the knob was turned off
            // are dropped then. Once 32 events wait, later ones are lost and the earliest are
            // kept.
            if (!Config.Get(EventTrackingKnob, true)) return;
            if (AdsSdkInitialized) Sdk!.TrackEvent(name, parameters);
            else if (m_pendingTrackedEvents.Count < MaxPendingTrackedEvents) m_pendingTrackedEvents.Add((name, parameters));
        }
        catch (Exception exception)
        {
            Log.Warning($"[AppLovinMaxService] TrackEvent '{name}' failed: {exception.Message}");
        }
    }

    void FlushPendingTrackedEvents()
    {
        // TrackOrQueue may add to the same list if the SDK still isn't initialized, which would
        // break a loop over the list itself.
        var pending = m_pendingTrackedEvents.ToArray();
        m_pendingTrackedEvents.Clear();
        foreach (var (name, parameters) in pending) TrackOrQueue(name, parameters);
    }

    /// <param name="attempt">If left out, the last attempt of the event's format.</param>
    void Send(AdAnalyticsEvent evt, AttemptIds? attempt = null)
    {
        StampMediation(evt);
        if (evt.AdType is { Length: > 0 } type)
        {
            attempt ??= type.Equals(AdText.Rewarded, StringComparison.OrdinalIgnoreCase) ? m_rewardShowIds
                : type.StartsWith("inter", StringComparison.OrdinalIgnoreCase) ? m_interShowIds : null;
            evt.AddParameter(new("ad_attempt_id", AdText.NullIfEmpty(attempt?.Id)));
            evt.AddParameter(EventParameter.NullableString("game_guid", attempt?.GameGuid));
        }

        TalvenAnalytics.SendEvent(evt);
    }

    void OnAdEcpmMeasured(double ecpm, string network, string unit) => ScheduleOnMainThread(0, () =>
    {
        var job = new ReportAdEcpmJob { Ecpm = ecpm, Network = network, AdUnitId = unit };
        // A null result leaves the preference unset.
        if (PersistentJobService.Instance.AddJob(job, ReportAdEcpmJob.Key) != null) SavePreference(AdEcpmMeasuredKey, 1);
    });

    void OnCpmTrace(string step, string detail)
    {
        // The names must match the step literals that MaxCpmEngine traces; a step renamed on one
        // side only is silently no longer reported.
        if (!s_healSteps.Contains(step) || m_healEventsThisSession == MaxHealEvents) return;
        m_healEventsThisSession++;
        Send(new CpmHealAnalyticsEvent(step, detail, m_lastReachable));
    }
}
