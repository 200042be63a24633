using Core.Notifications;

namespace Core.LiveOps.DartNight;

/// <summary>Notifies once about a night that the player hasn't joined.</summary>
/// <param name="stem">The stem of its string keys and of its sent-once key.</param>
/// <param name="title">Its name in the logged skip reasons.</param>
public abstract class DartNightNotification(string kind, string stem, string title) : Notification
{
    protected static DartNightService Night => DartNightService.Instance;

    protected string OnceKey => $"dn_{stem}_{Night.EventId}";

    protected static DateTime End => NotifContext.ToLocalMinute(Night.EndMs);

    protected string Kind => kind;

    protected NotificationCopy Copy => NotificationCopy.Of("dn." + stem, "dn_" + stem, NotificationCopy.AnyVariant(3));

    public override string? NameOf(int id) => id == Id ? kind : null;

    public sealed override string? Collect(NotifContext ctx, List<NotificationCandidate> into) =>
        !Night.IsFeatureEnabled ? "Dart Night is switched off (dart_night_enabled)"
        : !Night.HasActiveEvent ? "no active Dart Night event"
        : Night.Joined ? "player already joined Dart Night event " + Night.EventId
        : NotifContext.SentOnce(OnceKey) ? $"{title} notification already scheduled once for event {Night.EventId}"
        : Propose(ctx, into);

    /// <inheritdoc cref="Collect"/>
    protected abstract string? Propose(NotifContext ctx, List<NotificationCandidate> into);
}
