namespace Core.Notifications;

/// <summary>Praise on the day after every fiftieth level, up to the three hundredth.</summary>
public sealed class MilestoneNotification : Notification
{
    public const string PendingKey = "notif_milestone_pending";

    /// <summary>Each with the percentage of players who get that far, and the number of text variants.</summary>
    static readonly (int Level, int Percent, int Variants)[] s_milestones =
        [(50, 50, 1), (100, 26, 2), (150, 14, 2), (200, 5, 1), (250, 4, 1), (300, 3, 1)];

    /// <summary>The level that waits to be praised; 0 for none.</summary>
    public static int Pending => Config.Get(PendingKey, 0);

    public override int Id => 50;

    /// <summary>Deleted, since a 0 in the cloud save would hide the next milestone, which is noted on this device only.</summary>
    public static void ClearPending() => Config.Delete(PendingKey);

    public override string? NameOf(int id) =>
        id >= Id && id < Id + s_milestones.Length ? $"milestone_{s_milestones[id - Id].Level}" : null;

    public override void OnScheduled(DateTime now) => ClearPending();

    public override string? Collect(NotifContext ctx, List<NotificationCandidate> into)
    {
        int level = Pending, index = Array.FindIndex(s_milestones, milestone => milestone.Level == level);
        if (index < 0)
            return level == 0 ? "no milestone is pending" : $"pending milestone {level} is not one of 50/100/150/200/250/300";
        string kind = NameOf(Id + index)!;
        if (NotifContext.SentOnce(kind))
        {
            ClearPending();
            return $"milestone was already scheduled once (level {level})";
        }

        var (_, percent, variants) = s_milestones[index];
        var copy = NotificationCopy.Of($"milestone.l{level}", "milestone", NotificationCopy.AnyVariant(variants),
            ("pct", Config.Get($"notif_milestone_pct_{level}", percent)));
        into.Add(new(
            Id + index, kind, NotificationPriority.P2, NotificationChannel.Progress, ctx.RawDailyFire(ctx.Now.AddDays(1)), copy)
        {
            MarkOnceKey = kind,
            AllowInPersonalWindow = true,
            MilestoneLevel = level,
        });
        return null;
    }
}
