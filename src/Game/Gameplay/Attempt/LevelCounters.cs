using Core.Notifications;
using DorvoBrumo.Backend;

namespace Core.Gameplay;

/// <summary>Counts won and lost levels for reminders, for offers after a loss and for the server's conditions.</summary>
static class LevelCounters
{
    public const string FailsKey = "consecutive_fails", LastLevelKey = "last_failed_level";
    public const string LastActionKey = "notif_last_action_fail";

    const int MilestoneStep = 50, LastMilestone = 300;

    public static void OnLevelWon(int level)
    {
        Config.Set(FailsKey, 0, ConfigFlags.Synced);
        Config.Set(LastActionKey, 0);
        MonetizationCounters.OnLevelWon();
        if (level is >= 1 and <= LastMilestone && level % MilestoneStep == 0) Config.Set(MilestoneNotification.PendingKey, level);
    }

    public static void OnLevelFailed(int level)
    {
        bool isSameLevel = Config.Get(LastLevelKey, 0) == level;
        Config.Set(FailsKey, isSameLevel ? Config.Get(FailsKey, 0) + 1 : 1, ConfigFlags.Synced);
        Config.Set(LastLevelKey, level, ConfigFlags.Synced);
        Config.Set(LastActionKey, 1);
        MonetizationCounters.OnLevelFailed(level);
    }
}
