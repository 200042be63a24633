/*
 * Turns the proposed notifications into a final plan by running a fixed chain of rules over one
 * working list. Resolve first removes candidates that are disabled, unreadable, past or
 * superseded, then moves the rest out of quiet hours, away from the daily one and apart from each
 * other, and finally spends each day's budget. The rules change FireAt on the candidates in place,
 * and Drop takes a loser from m_live into m_dropped with its reason. Later rules rely on the times
 * that earlier ones set, so their order matters.
 */
namespace Core.Notifications;

/// <summary>
/// Decides which of the proposed notifications are sent, and at what minute, so that the player is never pestered.
/// </summary>
public sealed class NotificationResolver
{
    /// <summary>
    /// The end hour is exclusive: 23:00 and 07:59 are quiet, 08:00 is not.
    /// </summary>
    const int QuietFromHour = 23, QuietUntilHour = 8;

    /// <summary>A usual play time before this hour counts as late evening, not early morning.</summary>
    const int NightOwlUntilHour = 3;

    const int DodgeMinutes = 30, DodgeBackMinutes = 70, SpacingMinutes = 120, SpacingPasses = 5, MorningSpreadMinutes = 15;

    static readonly DateTime s_blackoutStart = new(2026, 9, 10, 18, 0, 0), s_blackoutEnd = new(2026, 9, 12, 12, 0, 0);
    static readonly TimeSpan s_morning = new(8, 15, 0), s_lateEvening = new(22, 15, 0), s_lastCall = new(22, 45, 0);

    readonly NotifContext m_ctx;
    readonly List<NotificationCandidate> m_live;
    readonly List<Dropped> m_dropped = [];

    /// <summary>
    /// Copies the list, so drops don't touch the caller's, but the candidates are shared and the
    /// caller sees their moved times.
    /// </summary>
    NotificationResolver(IEnumerable<NotificationCandidate> candidates, NotifContext ctx) =>
        (m_live, m_ctx) = ([.. candidates], ctx);

    /// <param name="ledger">What counts against the budget already.</param>
    public static Result Resolve(
        IEnumerable<NotificationCandidate> candidates, NotifContext ctx, List<NotifContext.LedgerEntry> ledger)
    {
        // Supersedes that compare a daily's day with a milestone or event run after the
        // quiet-hours moves, which can change that day. The deadline and blackout checks follow
        // the last move, and the budget comes last so that a dropped candidate doesn't use up a
        // place.
        var plan = new NotificationResolver(candidates, ctx);
        plan.Admit();
        plan.ApplySupersedes();
        var mornings = plan.LeaveQuietHours();
        plan.ClampDailies();
        plan.ApplyDailySupersedes();
        plan.CollapseMornings(mornings);
        plan.DodgeDailies();
        plan.SpaceOut();
        plan.Drop(static c => c.FireAt > c.MaxFireAt ? "deadline_passed" : null);
        plan.Drop(static c => c.FireAt >= s_blackoutStart && c.FireAt < s_blackoutEnd ? "blackout_window" : null);
        plan.SpendBudget(ledger);
        return new Result([.. plan.m_live.OrderBy(ByTime)], plan.m_dropped);
    }

    public static bool InQuietHours(DateTime time) => time.Hour is >= QuietFromHour or < QuietUntilHour;

    /// <summary>The player's usual time on that day, in waking hours unless that rule is switched off.</summary>
    public static DateTime ClampedRawDaily(NotifContext ctx, DateTime date) => Clamp(ctx.RawDailyFire(date));

    void Admit()
    {
        foreach (var c in m_live) c.FireAt = NotifContext.Truncate(c.FireAt);
        // The first matching reason wins: a disabled kind is reported as such even if its text is
        // also bad. A time equal to now counts as past.
        Drop(c => !NotifContext.KindEnabled(c.Kind) ? "disabled_remote"
            : NotificationCopyValidator.FindInvalidReason(c.Copy) ?? (c.FireAt <= m_ctx.Now ? "past" : null));
    }

    void ApplySupersedes()
    {
        // These are looked up before Drop starts, since Drop shrinks the list while it asks for
        // reasons. The install-day candidate removes the first come-back reminder whatever its
        // day, but a daily only on its own day.
        var d0 = m_live.FindLast(static c => c.Kind == D0UnfinishedNotification.Kind);
        bool hasTeaser = m_live.Exists(static c => c.IsTeaser);
        var milestone = TopMilestone();
        Drop(c => d0 != null && (c.IsLi1 || (c.IsDaily && c.FireAt.Date == d0.FireAt.Date)) ? "superseded_d0"
            : hasTeaser && c.IsLi1 ? "superseded_teaser"
            : c.MilestoneLevel > 0 && c != milestone ? "superseded_higher_milestone"
            : null);
    }

    /// <returns>Those that were moved to a morning.</returns>
    List<NotificationCandidate> LeaveQuietHours()
    {
        var mornings = new List<NotificationCandidate>();
        foreach (var c in m_live.Where(static c => !c.IsDaily && InQuietHours(c.FireAt)))
        {
            // Goes back to 22:45 before the night: both 23:40 on the 5th and 02:00 on the 6th
            // become 22:45 on the 5th. That may already be past, hence DropPast below.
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

    void ApplyDailySupersedes()
    {
        var milestone = TopMilestone();
        var starts = m_live.FindAll(static c => c.EventStart != null);
        Drop(c => !c.IsDaily ? null
            : milestone?.FireAt.Date == c.FireAt.Date ? "superseded_milestone"
            : starts.Find(start => start.FireAt.Date == c.FireAt.Date) is { } start ? "superseded_" + start.Kind
            : null);
    }

    void CollapseMornings(List<NotificationCandidate> mornings)
    {
        // Only candidates moved here by the quiet-hours rule compete, one winner for each morning;
        // one proposed for 08:20 from the start is left alone. Intersect leaves out those dropped
        // since they were moved.
        var best =
            mornings.Intersect(m_live).GroupBy(static c => c.FireAt.Date).Select(static day => day.MinBy(ByImportance)).ToList();
        Drop(c => mornings.Contains(c) && !best.Contains(c) ? "morning_collapse" : null);
    }

    void DodgeDailies()
    {
        foreach (var c in m_live.Where(static c => !c.IsDaily && !c.AllowInPersonalWindow))
        {
            // Without a live daily on that day, the player's usual time is kept free all the same.
            var daily = m_live.Find(other => other.IsDaily && other.FireAt.Date == c.FireAt.Date)?.FireAt
                ?? ClampedRawDaily(m_ctx, c.FireAt);
            if ((c.FireAt - daily).Duration().TotalMinutes >= DodgeMinutes) continue;
            // With a daily at 20:00, 19:50 becomes 20:30. With a daily at 22:40, 23:10 would be
            // quiet, so it becomes 21:30.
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
            // Sorted anew in each pass, because a jump to the next morning can carry a candidate
            // past its followers.
            m_live.Sort(static (a, b) => ByTime(a).CompareTo(ByTime(b)));
            foreach (var (before, c) in m_live.Zip(m_live.Skip(1)))
            {
                // The earlier time may have been moved in this same pass, so pushes add up: 12:00,
                // 12:30 and 13:00 become 12:00, 14:00 and 16:00.
                var free = before.FireAt.AddMinutes(SpacingMinutes);
                if (c.FireAt >= free) continue;
                c.FireAt = InQuietHours(free) ? LaterThan(c.FireAt, MorningAfter(free, c.Id)) : free;
                hasMoved = true;
            }
        }
    }

    void SpendBudget(List<NotifContext.LedgerEntry> ledger)
    {
        var used = ledger.CountBy(static entry => entry.FireAt.Date).ToDictionary();
        // Drop asks in list order, so the more important candidates take the day's places first.
        // P1 is exempt from the limit but is still counted: with a budget of 2 and one ledger
        // entry, a P1 leaves no place for a P2.
        m_live.Sort(static (a, b) => ByImportance(a).CompareTo(ByImportance(b)));
        Drop(c =>
        {
            var day = c.FireAt.Date;
            if (c.Kind == LivesFullNotification.Kind && ledger.Exists(entry => entry.Kind == c.Kind && entry.FireAt.Date == day))
                return "ledger_kind_daily";
            if (used.GetValueOrDefault(day) >= NotifContext.DailyBudget && c.Priority != NotificationPriority.P1)
                return "budget_full";
            used[day] = used.GetValueOrDefault(day) + 1;
            return null;
        });
    }

    NotificationCandidate? TopMilestone() => m_live.Where(static c => c.MilestoneLevel > 0).MaxBy(static c => c.MilestoneLevel);

    void DropPast(string reason) => Drop(c => c.FireAt <= m_ctx.Now ? reason : null);

    /// <param name="reasonFor">Called once for each candidate, in order; null keeps it.</param>
    void Drop(Func<NotificationCandidate, string?> reasonFor)
    {
        // Loops over a copy because the list is changed inside.
        foreach (var c in m_live.ToArray())
        {
            if (reasonFor(c) is not { } reason) continue;
            m_live.Remove(c);
            m_dropped.Add(new Dropped(c, reason));
        }
    }

    /// <summary>
    /// Keeps the calendar date: 01:30 becomes 22:15 and 04:00 becomes 08:15 of the same date.
    /// </summary>
    static DateTime Clamp(DateTime time) =>
        !NotifContext.NightOwlClamp || !InQuietHours(time) ? time
        : time.Date + (time.Hour is >= NightOwlUntilHour and < QuietUntilHour ? s_morning : s_lateEvening);

    /// <summary>The day on which the night of a quiet time ends.</summary>
    static DateTime DayAfter(DateTime night) => night.Date.AddDays(night.Hour >= QuietFromHour ? 1 : 0);

    static DateTime MorningAfter(DateTime night, int id) =>
        (DayAfter(night) + s_morning).AddMinutes(NotifContext.StableJitter(DayAfter(night), id, MorningSpreadMinutes));

    static DateTime LaterThan(DateTime present, DateTime wanted) => wanted > present ? wanted : present.AddMinutes(1);

    static (DateTime, int) ByTime(NotificationCandidate c) => (c.FireAt, c.Id);

    static (NotificationPriority, DateTime, int) ByImportance(NotificationCandidate c) => (c.Priority, c.FireAt, c.Id);

    public readonly record struct Dropped(NotificationCandidate Candidate, string Reason);

    /// <param name="Winners">Sorted by time.</param>
    public sealed record Result(List<NotificationCandidate> Winners, List<Dropped> DroppedList);
}
