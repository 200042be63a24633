using Core.Notifications;

namespace Core.LiveOps.PowerPlay;

/// <summary>The day is about to end without a race.</summary>
public sealed class PowerPlayLastChanceNotification() : PowerPlayNotification("power_play_last_chance", "last")
{
    [Authored] float m_hoursBeforeEnd = 3;

    public override int Id => 43;

    protected override string? Propose(NotifContext ctx, List<NotificationCandidate> into)
    {
        if (WhyNotInvite("last-chance") is { } reason) return reason;
        var fireAt = NotifContext.ToLocalMinute(Race.WindowEndMs) - Hours("notif_pp_last_hours", m_hoursBeforeEnd);
        if (fireAt <= ctx.Now) return $"last-chance time {fireAt:yyyy-MM-dd HH:mm} has already passed";
        into.Add(new(Id, Kind, NotificationPriority.P2, NotificationChannel.Events, fireAt, Copy)
        {
            MarkOnceKey = OnceKey,
            MaxFireAt = JoinDeadline,
            QuietShiftTo2245 = true,
        });
        return null;
    }
}
