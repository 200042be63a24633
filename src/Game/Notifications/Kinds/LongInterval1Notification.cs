namespace Core.Notifications;

/// <summary>The first reminder mentions the player's level, unless the notification of the lives has just done so.</summary>
public sealed class LongInterval1Notification : LongIntervalNotification
{
    protected override NotificationCopy BuildCopy(NotifContext ctx, DateTime fireAt)
    {
        if (NotifContext.CopyFamilyUsedWithin24h("lives_retry", fireAt)
            || NotifContext.CopyFamilyUsedWithin24h("lives_rescue", fireAt))
            return base.BuildCopy(ctx, fireAt);
        return ctx switch
        {
            { LastActionWasFail: true, LastFailedLevel: >= 1 } =>
                NotificationCopy.Of("li1.fail", "li1_fail", "a", ("level", ctx.LastFailedLevel)),
            { LastActionWasFail: false, CurrentLevel: >= 2 } =>
                NotificationCopy.Of("li1.prog", "li1_prog", NotificationCopy.AnyVariant(2), ("next", ctx.CurrentLevel)),
            _ => base.BuildCopy(ctx, fireAt),
        };
    }
}
