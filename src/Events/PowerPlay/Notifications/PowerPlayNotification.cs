using Core.Notifications;

namespace Core.LiveOps.PowerPlay;

/// <summary>Notifies once about a window or a session of the race.</summary>
/// <param name="stem">The stem of its string keys and of its sent-once key.</param>
public abstract class PowerPlayNotification(string kind, string stem) : Notification
{
    protected static PowerPlayEventController Race => PowerPlayEventController.Instance;

    /// <summary>The last minute at which a session may start.</summary>
    protected static DateTime JoinDeadline => NotifContext.ToLocalMinute(Race.WindowJoinableEndMs);

    protected virtual string OnceKey => $"pp_{stem}_{Race.WindowId}";
    protected string Kind => kind;
    protected NotificationCopy Copy => NotificationCopy.Of("pp." + stem, "pp_" + stem, "a");

    public override string? NameOf(int id) => id == Id ? kind : null;

    public sealed override string? Collect(NotifContext ctx, List<NotificationCandidate> into) =>
        !Race.IsUnlocked ? $"Varir Izov is locked (unlocks at level {Race.UnlockLevel})"
        : Propose(ctx, into);

    /// <summary>Why no invitation is due; null while the player can join a window that hasn't been announced.</summary>
    protected string? WhyNotInvite(string title) =>
        !Race.HasWindow ? "no Varir Izov window has opened yet"
        : !Race.IsWindowLive ? $"Varir Izov window {Race.WindowId} is no longer live"
        : Race.HasJoinedWindow ? "player already joined Varir Izov window " + Race.WindowId
        : NotifContext.SentOnce(OnceKey) ? $"{title} notification already scheduled once for window {Race.WindowId}"
        : null;

    /// <inheritdoc cref="Collect"/>
    protected abstract string? Propose(NotifContext ctx, List<NotificationCandidate> into);
}
