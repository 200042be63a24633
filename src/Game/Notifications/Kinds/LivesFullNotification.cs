using Core.Lives;

namespace Core.Notifications;

/// <summary>All lives are back, for a player who left without any.</summary>
public sealed class LivesFullNotification : Notification
{
    public const string Kind = "lives_refilled";

    const string RemoteBodyKey = "lives_full_notification";
    const int FailsToRescue = 3;

    public override int Id => 1;

    public override string? NameOf(int id) => id == Id ? Kind : null;

    public override string? Collect(NotifContext ctx, List<NotificationCandidate> into)
    {
        var lives = LifeService.Instance;
        if (lives.HasUnlimited) return "unlimited lives are active";
        if (lives.Lives > 0) return $"lives={lives.Lives}/{lives.MaxLives}; requires complete depletion (0 lives)";
        if (lives.TimeToFull <= TimeSpan.Zero) return "lives are depleted but TimeToFull is not in the future";
        var fireAt = NotifContext.Truncate(ctx.Now + lives.TimeToFull).AddMinutes(1);
        into.Add(new(
            Id, Kind, NotificationPriority.P1, NotificationChannel.Progress, fireAt, BuildCopy(ctx, PickMode(ctx, fireAt))));
        return null;
    }

    static string PickMode(NotifContext ctx, DateTime fireAt)
    {
        string mode = ctx.ConsecutiveFails >= FailsToRescue ? "rescue" : ctx.LastActionWasFail ? "retry" : "default";
        return NotifContext.CopyFamilyUsedWithin24h("lives_" + mode, fireAt) ? "default" : mode;
    }

    static NotificationCopy BuildCopy(NotifContext ctx, string mode)
    {
        string variant = NotificationCopy.AnyVariant(2), family = "lives_" + mode;
        if ((mode, variant) is not ("default", "a"))
            return NotificationCopy.Of(
                "lives." + mode, family, variant, ("level", ctx.LastFailedLevel > 0 ? ctx.LastFailedLevel : ctx.CurrentLevel));
        string? body = Config.Get(RemoteBodyKey, "") is { Length: > 0 } remote
            ? remote
            : NotificationCopy.Text("lives_full", "body");
        return new(NotificationCopy.GameTitle, body, family, variant);
    }
}
