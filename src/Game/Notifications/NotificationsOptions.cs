/*
 * Exposes the state that the notification rules read as debug options, so that a tester can set up
 * a case and look at the plan. The setters write the stored values directly;
 * Log_Notification_State then shows what the resolver makes of them, without scheduling it.
 */
using Core.Notifications;
using Engine.Device;
using LevelCounters = Core.Gameplay.LevelCounters;

namespace Core.Options;

/// <summary>The inputs of the notification rules, and the resulting plan.</summary>
sealed class NotificationsOptions : DebugOptions
{
    const string NotificationsCategory = "Notifications";

    [Option(NotificationsCategory)]
    public void Request_Notification_Permission() => NotificationService.Instance.DebugForceRequestPermission();

    [Option(NotificationsCategory)]
    public void Test_Notification_30s() => NotificationManager.Instance.DebugScheduleTestNotification(30);

    [Option(NotificationsCategory)] public void Log_Notification_State() => NotificationManager.Instance.DebugLogResolverPlan();

    [Option(NotificationsCategory, Min = 0)]
    public int Notif_Consecutive_Fails
    {
        get => Config.Get(LevelCounters.FailsKey, 0);
        set
        {
            // The three values are set together so that they agree: a count above 0 also marks the
            // last action as a fail, on the player's present level, and 0 resets them all.
            Config.Set(LevelCounters.FailsKey, value, ConfigFlags.Synced);
            Config.Set(LevelCounters.LastActionKey, value > 0 ? 1 : 0);
            Config.Set(LevelCounters.LastLevelKey, value > 0 ? PlayerLevel.Value : 0, ConfigFlags.Synced);
        }
    }

    [Option(NotificationsCategory)]
    public int Notif_Milestone_Pending
    {
        get => MilestoneNotification.Pending;
        set
        {
            Config.Set(MilestoneNotification.PendingKey, value);
            // Clears the once-mark for this level, so that a milestone already scheduled before
            // can be tried again.
            if (value > 0) NotifContext.ClearOnce($"milestone_{value}");
        }
    }

    [Option(NotificationsCategory)]
    public int Notif_Personal_Hour { get => NotifContext.DebugPersonalHour(); set => NotifContext.DebugSeedPersonalHour(value); }

    [Option(NotificationsCategory, Min = 1)]
    public int Notif_Daily_Budget { get => NotifContext.DailyBudget; set => Config.Set("notif_daily_budget", value); }

    [Option(NotificationsCategory)]
    public bool Notif_Night_Owl_Clamp { get => NotifContext.NightOwlClamp; set => Config.Set("notif_night_owl_clamp", value); }

    /// <summary>
    /// Lists what the platform holds now, not what the resolver would choose.
    /// </summary>
    [Option(NotificationsCategory)]
    public string Notif_Scheduled => string.Join('\n', Platform.Notifications.Scheduled.OrderBy(static each => each.Time)
        .Select(static each => $"{each.Time:MM-dd HH:mm} {each.Title} {each.Text}").DefaultIfEmpty("none"));
}
