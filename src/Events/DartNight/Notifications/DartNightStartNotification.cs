using Core.Notifications;

namespace Core.LiveOps.DartNight;

/// <summary>A night has begun.</summary>
public sealed class DartNightStartNotification() : DartNightNotification("dart_night_start", "start", "start")
{
    public override int Id => 40;

    protected override string? Propose(NotifContext ctx, List<NotificationCandidate> into)
    {
        var start = NotifContext.ToLocalMinute(Night.StartMs);
        into.Add(new(
            Id, Kind, NotificationPriority.P2, NotificationChannel.Events, start > ctx.Now ? start : ctx.Now.AddMinutes(1), Copy)
        {
            MarkOnceKey = OnceKey,
            MaxFireAt = End,
            AllowInPersonalWindow = true,
            EventStart = "Dart Night Start",
        });
        return null;
    }
}
