using Engine.Device;
using Engine.Loop;

namespace Core.Notifications;

/// <summary>
/// Plans all notifications at the moment the player leaves, and cancels them when the player is back. The kinds propose, the
/// <see cref="NotificationResolver"/> chooses.
/// </summary>
public sealed partial class NotificationManager : Service<NotificationManager>
{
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

    bool m_mainUiLoaded;
    bool m_flushedSinceFocus;
    LocalNotification? m_lastReportedOpen;

    static INotifications Facility => Platform.Notifications;

    public override void OnCreate()
    {
        base.OnCreate();
        Facility.DeclareGroups(s_channels);
        Facility.CancelAll();
        Log.Message("[NotificationManager] " + (m_enabled
            ? $"Boot: resolver armed with {m_notifications.Count} notification assets (candidates collected + flushed to the OS "
                + "at backgrounding)."
            : "DISABLED (m_enabled=false) — cancelled any previously scheduled notifications; nothing new will be scheduled."));
    }

    public override void OnSceneLoad(Scene scene, SceneLoadMode mode) => m_mainUiLoaded |= scene.Name == UIController.SceneName;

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

    public string NotificationName(int id) =>
        id == TestNotificationId
            ? "test"
            : m_notifications.Select(kind => kind.NameOf(id)).OfType<string>().FirstOrDefault() ?? $"unknown_{id}";

    void OnReturn()
    {
        ReportOpening();
        Facility.CancelAll();
        RefundCancelledOnOpen();
        NotifContext.RecordSessionStart(NotifContext.LocalNow);
        m_flushedSinceFocus = false;
    }

    void ResolveAndFlush()
    {
        var ctx = NotifContext.Capture();
        var ledger = NotifContext.RefundFutureAndPrune(ctx.Now, out _);
        Facility.CancelAll();
        foreach (var c in NotificationResolver.Resolve(Collect(ctx, null), ctx, ledger).Winners)
        {
            try { Schedule(c.Id, c.Copy.Title!, c.Copy.Body!, c.FireAt, c.Channel); }
            catch (Exception e)
            {
                Log.Exception(e, this);
                continue;
            }

            ledger.Add(new(c.FireAt, c.Id, c.Kind, c.MarkOnceKey));
            NotifContext.MarkCopyFamily(c.Copy.Family, c.FireAt);
            if (c.MarkOnceKey != null) NotifContext.MarkOnce(c.MarkOnceKey);
            if (c.Kind == WinStreakTeaserNotification.Kind) WinStreakTeaserNotification.CountSent(ctx.Now);
            if (c.MilestoneLevel > 0) MilestoneNotification.ClearPending();
        }

        NotifContext.WriteLedger(ledger);
        m_flushedSinceFocus = true;
    }

    /// <param name="skipped">Receives the reason why a kind scheduled nothing.</param>
    List<NotificationCandidate> Collect(NotifContext ctx, Action<Notification, string>? skipped)
    {
        var candidates = new List<NotificationCandidate>();
        foreach (var kind in m_notifications)
        {
            try
            {
                if (kind.Collect(ctx, candidates) is { } reason) skipped?.Invoke(kind, reason);
            }
            catch (Exception e)
            {
                Log.Exception(e, kind);
                skipped?.Invoke(kind, $"collector threw {e.GetType().Name}: {e.Message}");
            }
        }

        return candidates;
    }

    static void Schedule(int id, string title, string body, DateTime localTime, NotificationChannel channel) => Facility.Schedule(
        new(id, title, body, new DateTimeOffset(localTime, Time.Provider.LocalTimeZone.GetUtcOffset(localTime)),
            s_channels[(int)channel].Id));

    /// <summary>Notifications that were cancelled before they were shown don't count against the budget.</summary>
    void RefundCancelledOnOpen()
    {
        NotifContext.RefundFutureAndPrune(NotifContext.LocalNow, out var removed);
        foreach (var entry in removed)
        {
            if (!string.IsNullOrEmpty(entry.OnceKey)) NotifContext.ClearOnce(entry.OnceKey);
            if (entry.Kind == WinStreakTeaserNotification.Kind) WinStreakTeaserNotification.Refund();
        }

        if (removed.Count > 0)
            Log.Message($"[NotificationManager] Cancelled on open: {removed.Count} pending (budget refunded).");
    }

    void ReportOpening()
    {
        if (Facility.OpenedBy is not { } opener || opener == m_lastReportedOpen) return;
        m_lastReportedOpen = opener;
        string name = NotificationName(opener.Id);
        TalvenAnalytics.SendEvent(new NotificationOpenAnalyticsEvent(name, opener.Id));
        Log.Message($"[NotificationManager] Session opened via notification: {name} (id {opener.Id})");
    }
}
