namespace Core.Notifications;

/// <summary>The rules that move a notification: out of the night, and away from the others.</summary>
public sealed partial class NotificationResolver
{
    const int QuietFromHour = 23, QuietUntilHour = 8;

    /// <summary>A usual play time before this hour counts as late evening, not early morning.</summary>
    const int NightOwlUntilHour = 3;

    const int DodgeMinutes = 30, DodgeBackMinutes = 70, SpacingMinutes = 120, SpacingPasses = 5, MorningSpreadMinutes = 15;

    static readonly TimeSpan s_morning = new(8, 15, 0), s_lateEvening = new(22, 15, 0), s_lastCall = new(22, 45, 0);

    public static bool InQuietHours(DateTime time) => time.Hour is >= QuietFromHour or < QuietUntilHour;

    /// <summary>The player's usual time on that day, in waking hours unless that rule is switched off.</summary>
    public static DateTime ClampedRawDaily(NotifContext ctx, DateTime date) => Clamp(ctx.RawDailyFire(date));

    static DateTime Clamp(DateTime time) =>
        !NotifContext.NightOwlClamp || !InQuietHours(time) ? time
        : time.Date + (time.Hour is >= NightOwlUntilHour and < QuietUntilHour ? s_morning : s_lateEvening);

    /// <summary>The day on which the night of a quiet time ends.</summary>
    static DateTime DayAfter(DateTime night) => night.Date.AddDays(night.Hour >= QuietFromHour ? 1 : 0);

    static DateTime MorningAfter(DateTime night, int id) =>
        (DayAfter(night) + s_morning).AddMinutes(NotifContext.StableJitter(DayAfter(night), id, MorningSpreadMinutes));

    static DateTime LaterThan(DateTime present, DateTime wanted) => wanted > present ? wanted : present.AddMinutes(1);

    /// <returns>Those that were moved to a morning.</returns>
    List<NotificationCandidate> LeaveQuietHours()
    {
        var mornings = new List<NotificationCandidate>();
        foreach (var c in m_live.Where(static c => !c.IsDaily && InQuietHours(c.FireAt)))
        {
            if (c.QuietShiftTo2245) c.FireAt = DayAfter(c.FireAt).AddDays(-1) + s_lastCall;
            else if (c.AllowInPersonalWindow) c.FireAt = ClampedRawDaily(m_ctx, DayAfter(c.FireAt));
            else
            {
                c.FireAt = MorningAfter(c.FireAt, c.Id);
                mornings.Add(c);
            }
        }

        DropPast("past_after_quiet_shift");
        return mornings;
    }

    void ClampDailies()
    {
        foreach (var c in m_live.Where(static c => c.IsDaily)) c.FireAt = Clamp(c.FireAt);
        DropPast("past_after_clamp");
    }

    void CollapseMornings(List<NotificationCandidate> mornings)
    {
        var best =
            mornings.Intersect(m_live).GroupBy(static c => c.FireAt.Date).Select(static day => day.MinBy(ByImportance)).ToList();
        Drop(c => mornings.Contains(c) && !best.Contains(c) ? "morning_collapse" : null);
    }

    void DodgeDailies()
    {
        foreach (var c in m_live.Where(static c => !c.IsDaily && !c.AllowInPersonalWindow))
        {
            var daily = m_live.Find(other => other.IsDaily && other.FireAt.Date == c.FireAt.Date)?.FireAt
                ?? ClampedRawDaily(m_ctx, c.FireAt);
            if ((c.FireAt - daily).Duration().TotalMinutes >= DodgeMinutes) continue;
            var later = daily.AddMinutes(DodgeMinutes);
            c.FireAt = InQuietHours(later) ? daily.AddMinutes(-DodgeBackMinutes) : later;
        }

        DropPast("past_after_dodge");
    }

    void SpaceOut()
    {
        bool hasMoved = true;
        for (int pass = 0; pass < SpacingPasses && hasMoved; pass++)
        {
            hasMoved = false;
            m_live.Sort(static (a, b) => ByTime(a).CompareTo(ByTime(b)));
            foreach (var (before, c) in m_live.Zip(m_live.Skip(1)))
            {
                var free = before.FireAt.AddMinutes(SpacingMinutes);
                if (c.FireAt >= free) continue;
                c.FireAt = InQuietHours(free) ? LaterThan(c.FireAt, MorningAfter(free, c.Id)) : free;
                hasMoved = true;
            }
        }
    }
}
