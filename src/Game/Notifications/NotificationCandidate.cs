namespace Core.Notifications;

/// <summary>A notification that a kind proposes. Its times are local; the resolver may move it.</summary>
/// <param name="kind">Also names its remote switch, "notif_KIND_enabled".</param>
public sealed class NotificationCandidate(
    int id, string kind, NotificationPriority priority, NotificationChannel channel, DateTime fireAt, NotificationCopy copy)
{
    public int Id => id;

    public string Kind => kind;

    public NotificationPriority Priority => priority;

    public NotificationChannel Channel => channel;

    public NotificationCopy Copy => copy;

    public DateTime FireAt { get; set; } = fireAt;

    /// <summary>
    /// In quiet hours it moves to the player's usual hour instead of the morning, and may stand near the daily one.
    /// </summary>
    public bool AllowInPersonalWindow { get; init; }

    /// <summary>In quiet hours it moves back to the evening before.</summary>
    public bool QuietShiftTo2245 { get; init; }

    public DateTime MaxFireAt { get; init; } = DateTime.MaxValue;

    public bool IsDaily { get; init; }

    /// <summary>The first of the reminders to come back.</summary>
    public bool IsLi1 { get; init; }

    /// <summary>Says what the next levels open, which makes the first reminder to come back needless.</summary>
    public bool IsTeaser { get; init; }

    /// <summary>
    /// What the dry run calls it if it says that an event has begun, which makes that day's reminder needless; null otherwise.
    /// </summary>
    public string? EventStart { get; init; }

    public int MilestoneLevel { get; init; }

    /// <summary>Marked when it is scheduled, so that its kind doesn't propose it again.</summary>
    public string? MarkOnceKey { get; init; }

    public override string ToString() => $"{Kind}(id {Id}, {Priority}, {FireAt:MM-dd HH:mm}, copy {Copy.Family}/{Copy.Variant})";
}

/// <summary>The order in which notifications use a day's budget. <see cref="P1"/> is sent even beyond it.</summary>
public enum NotificationPriority
{
    P1 = 1,
    P2 = 2,
    P3 = 3,
    P4 = 4,
}

/// <summary>The group under which the system lists a notification.</summary>
public enum NotificationChannel
{
    Reminders = 0,
    Progress = 1,
    Events = 2,
}
