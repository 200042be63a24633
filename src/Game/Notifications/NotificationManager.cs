/*
 * Plans a set of system notifications when the game loses focus, and takes it back when focus
 * returns. On focus loss, ResolveAndFlush captures a NotifContext, collects candidates from the
 * authored kinds, lets the resolver choose, hands the winners to the platform and notes each in a
 * ledger. On return, OnReturn reports the tapped notification, cancels what is pending and refunds
 * its ledger entries and once-marks. The ledger ties both halves together, because the resolver
 * counts its entries against the daily budget. The debug methods either run the same choice and
 * only log it, or schedule one test notification directly.
 */
using Core.Lives;
using Engine.Device;
using Engine.Loop;

namespace Core.Notifications;

/// <summary>
/// Plans all notifications at the moment the player leaves, and cancels them when the player is back. The kinds propose, the
/// <see cref="NotificationResolver"/> chooses.
/// </summary>
public sealed class NotificationManager : Service<NotificationManager>
{
    /// <summary>
    /// NotificationName answers "test" for this id before it asks the kinds, so a kind must not use
    /// the number itself.
    /// </summary>
    const int TestNotificationId = 9999;

    /// <summary>In the order of <see cref="NotificationChannel"/>, and the system's default.</summary>
    static readonly NotificationGroup[] s_channels =
    [
        new("reminders", "Reminders", "Daily and come-back reminders"),
        new("progress", "Progress", "Lives and progress updates"),
        new("events", "Events", "Live event notifications"),
        new("default_channel", "Default", "All notifications"),
    ];

    [Authored] bool m_enabled = true;
    [Authored] List<Notification> m_notifications = [];

    /// <summary>
    /// Stays true once the UI scene has loaded. Until then neither a loss of focus nor quitting
    /// plans anything.
    /// </summary>
    bool m_mainUiLoaded;
    /// <summary>
    /// True from the end of a flush until the next return, so that OnQuit doesn't repeat what the
    /// loss of focus has done. A flush that throws leaves it false, and OnQuit then tries again.
    /// </summary>
    bool m_flushedSinceFocus;
    /// <summary>
    /// Kept in memory only; it stops several returns with the same opener from being reported more
    /// than once.
    /// </summary>
    LocalNotification? m_lastReportedOpen;

    static INotifications Facility => Platform.Notifications;

    public override void OnCreate()
    {
        base.OnCreate();
        Facility.DeclareGroups(s_channels);
        // Runs even when the manager is disabled, so that notifications left by an earlier run
        // don't fire after it was switched off.
        Facility.CancelAll();
        Log.Message("[NotificationManager] " + (m_enabled
            ? $"Boot: resolver armed with {m_notifications.Count} notification assets (candidates collected + flushed to the OS "
                + "at backgrounding)."
            : "DISABLED (m_enabled=false) — cancelled any previously scheduled notifications; nothing new will be scheduled."));
    }

    public override void OnSceneLoad(Scene scene, SceneLoadMode mode) => m_mainUiLoaded |= scene.Name == UIController.SceneName;

    /// <summary>
    /// A return is handled even before the main UI has loaded; only the planning waits for it.
    /// </summary>
    public override void OnFocus(bool hasFocus)
    {
        if (!m_enabled) return;
        if (hasFocus) OnReturn();
        else if (!m_mainUiLoaded) Log.Message("[NotificationManager] Ignoring bootstrap focus loss before MainMenu is loaded.");
        else ResolveAndFlush();
    }

    public override void OnQuit()
    {
        if (m_enabled && m_mainUiLoaded && !m_flushedSinceFocus) ResolveAndFlush();
    }

    /// <summary>
    /// The first kind in authored order that knows the id names it. An id that no kind knows, such
    /// as one from a kind since removed, gives "unknown_" and the number.
    /// </summary>
    public string NotificationName(int id) =>
        id == TestNotificationId
            ? "test"
            : m_notifications.Select(kind => kind.NameOf(id)).OfType<string>().FirstOrDefault() ?? $"unknown_{id}";

    /// <summary>
    /// A kind can own several ids, of which Id is only the first, so ownership is asked through
    /// NameOf and not by comparing ids.
    /// </summary>
    IEnumerable<Notification> KindsOf(int id) => m_notifications.Where(kind => kind.NameOf(id) != null);

    void OnReturn()
    {
        ReportOpening();
        Facility.CancelAll();
        // Must follow CancelAll: the refund treats future entries as never shown, which holds only
        // once their notifications are gone.
        RefundCancelledOnOpen();
        NotifContext.RecordSessionStart(NotifContext.LocalNow);
        m_flushedSinceFocus = false;
    }

    void ResolveAndFlush()
    {
        var ctx = NotifContext.Capture();
        // The returned list serves three purposes: the resolver counts it against the budget, the
        // loop adds the winners to it, and WriteLedger stores it.
        var ledger = NotifContext.RefundFutureAndPrune(ctx.Now, out _);
        Facility.CancelAll();
        foreach (var c in NotificationResolver.Resolve(Collect(ctx, null), ctx, ledger).Winners)
        {
            // Title and body can't be null here, because the resolver drops a candidate with a
            // blank text in its first step.
            try { Schedule(c.Id, c.Copy.Title!, c.Copy.Body!, c.FireAt, c.Channel); }
            catch (Exception e)
            {
                Log.Exception(e, this);
                // Skips the bookkeeping below: a notification that the system didn't take must not
                // use budget, be marked as sent or be announced to its kind. The other winners
                // still get their turn.
                continue;
            }

            // The entry carries the once key so that a later return can clear the mark again if
            // the notification is cancelled before its time.
            ledger.Add(new(c.FireAt, c.Id, c.Kind, c.MarkOnceKey));
            NotifContext.MarkCopyFamily(c.Copy.Family, c.FireAt);
            if (c.MarkOnceKey != null) NotifContext.MarkOnce(c.MarkOnceKey);
            foreach (var kind in KindsOf(c.Id)) kind.OnScheduled(ctx.Now);
        }

        NotifContext.WriteLedger(ledger);
        m_flushedSinceFocus = true;
    }

    /// <param name="skipped">Receives the reason why a kind scheduled nothing.</param>
    List<NotificationCandidate> Collect(NotifContext ctx, Action<Notification, string>? skipped)
    {
        // One list is shared by all kinds, so candidates that a kind added before it threw stay in
        // it and are resolved like the others.
        var candidates = new List<NotificationCandidate>();
        foreach (var kind in m_notifications)
        {
            try
            {
                if (kind.Collect(ctx, candidates) is { } reason) skipped?.Invoke(kind, reason);
            }
            catch (Exception e)
            {
                // Caught for each kind separately, so that one broken kind doesn't cost the player
                // the notifications of the rest.
                Log.Exception(e, kind);
                skipped?.Invoke(kind, $"collector threw {e.GetType().Name}: {e.Message}");
            }
        }

        return candidates;
    }

    /// <summary>
    /// Takes the UTC offset that holds at the fire time, not the present one. If the clocks change
    /// between now and a notification at 20:00, it still fires at 20:00 local time. The channel's
    /// number is the index into s_channels, so enum and array must keep the same order.
    /// </summary>
    static void Schedule(int id, string title, string body, DateTime localTime, NotificationChannel channel) => Facility.Schedule(
        new(id, title, body, new DateTimeOffset(localTime, Time.Provider.LocalTimeZone.GetUtcOffset(localTime)),
            s_channels[(int)channel].Id));

    /// <summary>Notifications that were cancelled before they were shown don't count against the budget.</summary>
    void RefundCancelledOnOpen()
    {
        NotifContext.RefundFutureAndPrune(NotifContext.LocalNow, out var removed);
        foreach (var entry in removed)
        {
            // Undoes MarkOnce from the flush; otherwise a notification that nobody saw could not
            // be proposed again.
            if (!string.IsNullOrEmpty(entry.OnceKey)) NotifContext.ClearOnce(entry.OnceKey);
            foreach (var kind in KindsOf(entry.Id)) kind.OnCancelled();
        }

        if (removed.Count > 0)
            Log.Message($"[NotificationManager] Cancelled on open: {removed.Count} pending (budget refunded).");
    }

    void ReportOpening()
    {
        // Does nothing if no notification opened the game, or if this one has been reported
        // already.
        if (Facility.OpenedBy is not { } opener || opener == m_lastReportedOpen) return;
        m_lastReportedOpen = opener;
        string name = NotificationName(opener.Id);
        TalvenAnalytics.SendEvent(new NotificationOpenAnalyticsEvent(name, opener.Id));
        Log.Message($"[NotificationManager] Session opened via notification: {name} (id {opener.Id})");
    }

    /// <summary>Logs what would be scheduled if the player left now, and why the rest wouldn't.</summary>
    public void DebugLogResolverPlan()
    {
        if (!m_enabled)
        {
            Log.Message("[NotificationManager] Resolver dry-run unavailable (disabled or no platform).");
            return;
        }

        // Mirrors ResolveAndFlush, but reads the ledger as it stands and leaves out scheduling,
        // marking and writing.
        var ctx = NotifContext.Capture();
        var rest = new List<string>();
        var candidates =
            Collect(ctx, (kind, reason) => rest.Add($"SKIP {kind.Name} ({kind.GetType().Name}, base id {kind.Id}): {reason}"));
        // The resolver moves FireAt on the candidates themselves, so the times logged below are
        // the shifted ones, not those that the kinds proposed.
        var plan = NotificationResolver.Resolve(candidates, ctx, NotifContext.ReadLedger());
        // Collect has already filled the list with the SKIP lines; inserting at 0 puts the DROP
        // lines before them, in the order in which the rules dropped them.
        rest.InsertRange(0, plan.DroppedList.Select(
            drop => $"DROP {drop.Candidate.Kind} (id {drop.Candidate.Id}, {drop.Candidate.Priority}) "
            + $"at {drop.Candidate.FireAt:MM-dd HH:mm}: {drop.Reason} — {DescribeDropReason(drop.Reason, candidates)} "
            + $"{Quote(drop.Candidate.Copy)}"));
        var winners = plan.Winners.Select(static c => $"WIN  {c.FireAt:MM-dd HH:mm} {c.Kind} (id {c.Id}, {c.Priority}, "
            + $"channel {s_channels[(int)c.Channel].Id}) [{c.Copy.Family}/{c.Copy.Variant}]\n       {Quote(c.Copy)}");
        string[] lines =
        [
            $"DRY-RUN @ {ctx.Now:yyyy-MM-dd HH:mm} — if the game closed now:",
            .. DescribeState(ctx),
            "WOULD SCHEDULE (WIN = candidate survived every resolver rule):",
            .. winners.DefaultIfEmpty("(nothing would be scheduled)"),
            "NOT SCHEDULED / OTHER CONFIGURED TYPES:",
            "     DROP = collector emitted a candidate, but the resolver discarded it",
            "     SKIP = collector did not emit a candidate because its trigger was ineligible",
            .. rest.DefaultIfEmpty("(none; every configured candidate survived)"),
        ];
        Log.Message("[NotificationManager] " + string.Join("\n  ", lines));
    }

    public void DebugScheduleTestNotification(int seconds)
    {
        // Goes straight to Schedule, so quiet hours, spacing and budget don't apply, and no ledger
        // entry is made.
        var time = Time.LocalNow.DateTime.AddSeconds(seconds);
        Schedule(TestNotificationId, NotificationCopy.GameTitle ?? "",
            $"Test notification — fires ~{seconds}s after you lock the screen. 🔔", time, NotificationChannel.Reminders);
        Log.Message($"[NotificationManager] TEST notification scheduled for {time:HH:mm:ss}. Lock the screen / background the "
            + "app now. If nothing appears, permission is probably not granted.");
    }

    static string Quote(NotificationCopy copy) => $"title=\"{copy.Title}\" body=\"{copy.Body}\"";

    static string[] DescribeState(NotifContext ctx)
    {
        var lives = LifeService.Instance;
        return
        [
            $"state: level={ctx.CurrentLevel}, lives={lives.Lives}/{lives.MaxLives}{(lives.HasUnlimited ? " (unlimited)" : "")}, "
                + $"personalHour={(ctx.PersonalHour < 0 ? "none (20:00-20:59 default)" : ctx.PersonalHour)}, "
                + $"budget={NotifContext.DailyBudget}/day",
            $"fails: consecutive={ctx.ConsecutiveFails}, lastFailedLevel={ctx.LastFailedLevel}, "
            + $"lastActionWasFail={ctx.LastActionWasFail}, "
                + $"milestonePending={MilestoneNotification.Pending}, installDay={ctx.IsInstallDay}",
        ];
    }

    /// <summary>
    /// Title and body faults share one explanation, so the prefix that tells them apart is cut off
    /// first: "invalid_copy_body_blank" becomes "blank". A reason without its own case is matched
    /// with "superseded_" plus the kind of a candidate that announces an event; failing that, it is
    /// shown raw, as in "resolver rule blackout_window". A new drop reason in the resolver
    /// therefore still logs, but needs a case here to be explained.
    /// </summary>
    static string DescribeDropReason(string reason, List<NotificationCandidate> candidates) =>
        reason.Replace("invalid_copy_title_", "").Replace("invalid_copy_body_", "") switch
        {
            "blank" => "localized copy was empty or generation failed",
            "localization_failed" => "localization returned an error instead of displayable copy",
            "unresolved_key" => "a localization key leaked through without being resolved",
            "unresolved_token" => "a Smart Format variable was left unresolved",
            "malformed_text" => "copy contained invalid Unicode or replacement characters",
            "past" => "natural fire time was not in the future",
            "past_after_quiet_shift" => "quiet-hours adjustment landed at or before now",
            "past_after_clamp" => "night-owl adjustment landed at or before now",
            "past_after_dodge" => "personal-window conflict adjustment landed at or before now",
            "budget_full" => "the calendar day's notification budget was already full",
            "superseded_higher_milestone" => "a higher pending milestone replaces it",
            "superseded_d0" => "install-day Unfinished Business replaces that day's daily/LI1",
            "superseded_teaser" => "Win Streak Teaser replaces the LI1 reminder",
            "superseded_milestone" => "the milestone notification replaces that day's daily",
            "morning_collapse" => "another quiet-hours candidate won that morning slot",
            "ledger_kind_daily" => "Lives Refilled was already counted for that calendar day",
            "deadline_passed" => "a resolver shift pushed it past the moment it was for",
            _ => candidates.Find(candidate => reason == "superseded_" + candidate.Kind) is { EventStart: { } start }
                ? start + " replaces that day's daily"
                : "resolver rule " + reason,
        };
}

/// <summary>The player came into the game by tapping a notification.</summary>
public sealed class NotificationOpenAnalyticsEvent : AnalyticsEvent
{
    readonly string m_notificationId;

    public NotificationOpenAnalyticsEvent(string notificationId, int rawId)
    {
        // Kept as a field because GetThirdPartyParams is called later and passes on the name
        // alone, without the raw id.
        m_notificationId = notificationId;
        AddParameter(new("notification_id", notificationId));
        AddParameter(new("notification_raw_id", rawId));
    }

    public override string event_name => "notification_open";

    public override bool HighPriority => true;

    public override void GetThirdPartyParams(List<KeyValuePair<string, string>> parameters) =>
        parameters.Add(new("notification_id", m_notificationId));
}
