namespace Core.Notifications;

/// <summary>One a day at the player's usual hour, for the days ahead.</summary>
public sealed class DailyReminderNotification : Notification
{
    const string Kind = "daily_reminder";
    const int MostDays = 14, EveningHour = 18;

    [Authored] int m_daysAhead = MostDays;

    public override int Id => 100;

    public override string? NameOf(int id) => id >= Id ? Kind : null;

    public override string? Collect(NotifContext ctx, List<NotificationCandidate> into)
    {
        int days = Math.Clamp(m_daysAhead, 1, MostDays), before = into.Count;
        var earliest = ctx.Now.AddMinutes(1);
        for (int i = 0; i < days; i++)
        {
            var date = ctx.Now.Date.AddDays(i);
            var fireAt = ctx.RawDailyFire(date) is var raw && raw > earliest
                ? raw
                : NotificationResolver.ClampedRawDaily(ctx, date);
            if (fireAt <= earliest) continue;
            var copy = BuildCopy(fireAt);
            into.Add(new(Id + i, Kind, NotificationPriority.P3, NotificationChannel.Reminders, fireAt, copy) { IsDaily = true });
        }

        return into.Count > before ? null : $"all {days} daily slot(s) in the scheduling horizon have already passed";
    }

    NotificationCopy BuildCopy(DateTime fireAt)
    {
        if (fireAt.Hour < EveningHour) return NotificationCopy.Of("daily.neutral", "daily", "a");
        int number = NotifContext.StableJitter(fireAt, Id + 1, 2) + 1;
        return new(NotificationCopy.GameTitle, NotificationCopy.Text("daily", $"body{number}"), "daily", $"evening{number}");
    }
}
