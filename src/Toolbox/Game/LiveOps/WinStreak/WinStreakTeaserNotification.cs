/*
 * Offers a teaser candidate while the player's level is from 25 to 34, within a lifetime cap and a
 * cooldown. Collect returns null when it has added a candidate and otherwise the reason for
 * refusing. It reads the count and last day that OnScheduled stores in Config. While
 * WinStreakFeature.Enabled is false, it stops at the first check.
 */
namespace Core.Notifications;

/// <summary>A few times before the win streak opens: how many levels are left until then.</summary>
public sealed class WinStreakTeaserNotification : Notification
{
    public const string Kind = "winstreak_teaser";

    const string CountKey = "notif_teaser_count", LastKey = "notif_teaser_last", DayFormat = "yyyyMMdd";
    const int FirstLevel = 25, UnlockLevel = 35, MostSent = 3, CooldownDays = 3;

    [Authored] float m_delayHours = 6;

    public override int Id => 30;

    static int Sent
    {
        get => Config.Get(CountKey, 0);
        // Clamped so that a cancellation at a count of 0 can't make it negative and raise the cap.
        set => Config.Set(CountKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    public override void OnScheduled(DateTime now)
    {
        Sent++;
        Config.Set(LastKey, NotifContext.Format(now, DayFormat), ConfigFlags.Synced);
    }

    /// <summary>
    /// Scheduling already counted this one as sent, so cancelling gives that place under the cap
    /// back.
    /// </summary>
    public override void OnCancelled() => Sent--;

    public override string? NameOf(int id) => id == Id ? Kind : null;

    public override string? Collect(NotifContext ctx, List<NotificationCandidate> into)
    {
        if (!WinStreakFeature.Enabled) return "win-streak feature is disabled (WinStreakFeature.Enabled=false)";
        if (ctx.CurrentLevel < FirstLevel) return $"current level {ctx.CurrentLevel} is below the teaser band (25-34)";
        if (ctx.CurrentLevel >= UnlockLevel) return $"current level {ctx.CurrentLevel} has reached/passed the level-35 unlock";
        if (Sent >= MostSent) return $"lifetime cap reached ({Sent}/{MostSent} sent)";
        // Whole days are compared: after a send on the 10th, the 10th to the 12th are refused and
        // the 13th passes. A stored day in the future gives a negative number and doesn't block.
        if (NotifContext.Parse(Config.Get(LastKey, ""), DayFormat) is { } last
            && (ctx.Now.Date - last).Days is >= 0 and < CooldownDays and var days)
            return $"3-day cooldown active (last sent {last:yyyy-MM-dd}; {CooldownDays - days} day(s) remaining)";
        // The remaining levels run from 10 at level 25 down to 1 at level 34.
        var copy = NotificationCopy.Of(
            "teaser", "teaser", NotificationCopy.AnyVariant(3), ("remaining", UnlockLevel - ctx.CurrentLevel));
        var due = ctx.Now + Hours("notif_teaser_hours", m_delayHours);
        into.Add(new(Id, Kind, NotificationPriority.P2, NotificationChannel.Progress, due, copy) { IsTeaser = true });
        return null;
    }
}
