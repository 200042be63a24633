using Core.Notifications;

namespace Core.LiveOps.PowerPlay;

/// <summary>Today's race is open; sent at the player's usual hour.</summary>
public sealed class PowerPlayStartNotification() : PowerPlayNotification("power_play_start", "start")
{
    public override int Id => 42;

    protected override string? Propose(NotifContext ctx, List<NotificationCandidate> into)
    {
        if (WhyNotInvite("start") is { } reason) return reason;
        var fireAt = NotificationResolver.ClampedRawDaily(ctx, ctx.Now.Date);
        if (fireAt <= ctx.Now) return $"today's personal hour {fireAt:yyyy-MM-dd HH:mm} has already passed";
        into.Add(new(Id, Kind, NotificationPriority.P2, NotificationChannel.Events, fireAt, Copy)
        {
            MarkOnceKey = OnceKey,
            MaxFireAt = JoinDeadline,
            AllowInPersonalWindow = true,
            EventStart = "Varir Izov Start",
        });
        return null;
    }
}
