using Core.Lives;

namespace Core.Notifications;

/// <summary>Once, on the day of the install: the next level is waiting.</summary>
public sealed class D0UnfinishedNotification : Notification
{
    public const string Kind = "d0_unfinished";

    const string OnceKey = "d0";

    static readonly TimeSpan s_cutoff = new(21, 30, 0);

    [Authored] float m_afterLivesHours = 2;
    [Authored] float m_afterExitHours = 3.5f;

    public override int Id => 20;

    public override string? NameOf(int id) => id == Id ? Kind : null;

    public override string? Collect(NotifContext ctx, List<NotificationCandidate> into)
    {
        if (NotifContext.SentOnce(OnceKey)) return "the install-day notification was already scheduled once";
        if (!ctx.IsInstallDay) return "not the install day";
        if (ctx.CurrentLevel <= 1) return $"no level has been cleared yet (current level={ctx.CurrentLevel})";
        var toLives = LifeService.Instance.Lives > 0 ? TimeSpan.Zero : LifeService.Instance.TimeToFull;
        var afterLives = toLives + Hours("notif_d0_after_lives_hours", m_afterLivesHours);
        var afterExit = Hours("notif_d0_after_exit_hours", m_afterExitHours);
        var fireAt = NotifContext.Truncate(ctx.Now + (afterLives > afterExit ? afterLives : afterExit));
        if (fireAt > ctx.Now.Date + s_cutoff) return $"computed fire time {fireAt:HH:mm} is after the 21:30 install-day cutoff";
        var copy = NotificationCopy.Of(
            "d0", "d0", NotificationCopy.AnyVariant(3), ("cleared", ctx.CurrentLevel - 1), ("next", ctx.CurrentLevel));
        into.Add(new(Id, Kind, NotificationPriority.P1, NotificationChannel.Progress, fireAt, copy) { MarkOnceKey = OnceKey });
        return null;
    }
}
