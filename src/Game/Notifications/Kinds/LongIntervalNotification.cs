using Core.Texts;
using Engine.Maths;

namespace Core.Notifications;

/// <summary>One step in the series of reminders for ever longer absences.</summary>
public class LongIntervalNotification : Notification
{
    [Authored] float m_inactivityHours = 6;

    /// <summary>String keys; one is picked at random.</summary>
    [Authored] List<string> m_bodies = [];

    /// <summary>From 1 to 4.</summary>
    [Authored] public int LadderIndex { get; private set; } = 1;

    public override int Id => 9 + LadderIndex;

    string Kind => $"long_interval_{LadderIndex}";

    public override string? NameOf(int id) => id == Id ? Kind : null;

    public override string? Collect(NotifContext ctx, List<NotificationCandidate> into)
    {
        var fireAt = ctx.Now.AddMinutes(Math.Max(Hours($"notif_li{LadderIndex}_hours", m_inactivityHours).TotalMinutes, 1));
        var copy = BuildCopy(ctx, fireAt);
        into.Add(
            new(Id, Kind, NotificationPriority.P4, NotificationChannel.Reminders, fireAt, copy) { IsLi1 = LadderIndex == 1 });
        return null;
    }

    protected virtual NotificationCopy BuildCopy(NotifContext ctx, DateTime fireAt)
    {
        string family = $"li{LadderIndex}";
        if (m_bodies.Count == 0)
            return new(NotificationCopy.GameTitle, NotificationCopy.Text("long_interval", "fallback"), family, "fallback");
        int drawn = Rng.Shared.Range(0, m_bodies.Count);
        return new(NotificationCopy.GameTitle, Loc.GetRequired(m_bodies[drawn]), family, $"body{drawn + 1}");
    }
}
