using Core.Notifications;

namespace Core.LiveOps.DartNight;

/// <summary>A night is about to end.</summary>
public sealed class DartNightLastChanceNotification() : DartNightNotification("dart_night_last_chance", "last", "last-chance")
{
    [Authored] float m_hoursBeforeEnd = 3;

    public override int Id => 41;

    protected override string? Propose(NotifContext ctx, List<NotificationCandidate> into)
    {
        var fireAt = End - Hours("notif_dn_last_hours", m_hoursBeforeEnd);
        if (fireAt <= ctx.Now) return $"last-chance time {fireAt:yyyy-MM-dd HH:mm} has already passed";
        into.Add(new(Id, Kind, NotificationPriority.P2, NotificationChannel.Events, fireAt, Copy)
        {
            MarkOnceKey = OnceKey,
            MaxFireAt = End,
            QuietShiftTo2245 = true,
        });
        return null;
    }
}
