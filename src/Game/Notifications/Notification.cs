namespace Core.Notifications;

/// <summary>
/// A kind of notification. Every file in a feature's folder "notifications" is one, and is asked when the player leaves.
/// </summary>
public abstract class Notification : DataAsset
{
    const float MostHours = 366 * 24;

    /// <summary>The first of the ids that the kind gives its candidates.</summary>
    public abstract int Id { get; }

    /// <summary>Adds this kind's candidates, or returns the reason why there are none.</summary>
    public abstract string? Collect(NotifContext ctx, List<NotificationCandidate> into);

    /// <summary>The analytics name of the notification with that id; null if it isn't of this kind.</summary>
    public abstract string? NameOf(int id);

    /// <summary>One of its candidates will be shown, unless the player returns before.</summary>
    public virtual void OnScheduled(DateTime now) { }

    /// <summary>The player has returned before it was shown.</summary>
    public virtual void OnCancelled() { }

    /// <summary>A duration in whole minutes, a year at most, from a remote setting or else the authored hours.</summary>
    protected static TimeSpan Hours(string remoteKey, float authored) =>
        TimeSpan.FromMinutes(MathF.Round(Math.Clamp(Config.Get(remoteKey, authored), -MostHours, MostHours) * 60));
}
