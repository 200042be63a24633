using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.Gameplay;
using DorvoBrumo.Backend;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Notifies events, counters and the server of a won level, in a fixed order. A step that throws doesn't stop the others.
/// </summary>
public static partial class LevelWinLiveOps
{
    const int MilestoneStep = 50, LastMilestone = 300;

    static readonly Dictionary<LevelWinStep, Action<int, LevelDifficulty>> s_events = [];

    static LevelWinLiveOps() => FreshStart.Add(static () =>
    {
        s_events.Clear();
        RoadRunnerUnlocked = null;
    });

    /// <summary>Set by the streak ladder; without it, its switch alone decides whether wins in a row are counted.</summary>
    public static Func<bool>? RoadRunnerUnlocked { get; set; }

    /// <summary>Registers an event's callback; called when its service is created.</summary>
    /// <param name="onLevelWon">Called with the completed level and its difficulty.</param>
    public static void Join(LevelWinStep step, Action<int, LevelDifficulty> onLevelWon) => s_events[step] = onLevelWon;

    public static bool IsRoadRunnerUnlocked() => RoadRunnerUnlocked?.Invoke() ?? RoadRunnerFeature.Enabled;

    /// <summary>Records a win and reports it to the server.</summary>
    public static void ApplyWin(LevelWin win, LevelRewardConfig? config)
    {
        win.Record(config);
        if (BackendService.HasInstance) Guard(() => BackendService.Instance.OnLevelWon(win.Level));
    }

    public static void ApplyToEvents(LevelWin win)
    {
        var (completedLevel, difficulty) = (win.Level, win.Difficulty);
        Guard(static () =>
        {
            if (IsRoadRunnerUnlocked()) Variable.Get<IntVariable>("Int_ConsecutiveWinCount").Value++;
        });
        Notify(LevelWinStep.RoadRunner);
        Guard(() => UpdateCounters(completedLevel));
        foreach (var step in Enum.GetValues<LevelWinStep>().Where(static step => step > LevelWinStep.RoadRunner)) Notify(step);
        if (DailyTaskService.HasInstance) CountForDailyTasks(DailyTaskService.Instance, completedLevel, difficulty, win.IsFirstTry);

        void Notify(LevelWinStep step)
        {
            if (s_events.TryGetValue(step, out var onLevelWon)) Guard(() => onLevelWon(completedLevel, difficulty));
        }
    }

    static void UpdateCounters(int completedLevel)
    {
        Config.Set("consecutive_fails", 0, ConfigFlags.Synced);
        Config.Set("notif_last_action_fail", 0, ConfigFlags.NoSync);
        MonetizationCounters.OnLevelWon();
        if (completedLevel is >= 1 and <= LastMilestone && completedLevel % MilestoneStep == 0)
            Config.Set("notif_milestone_pending", completedLevel, ConfigFlags.NoSync);
    }

    static void CountForDailyTasks(DailyTaskService tasks, int completedLevel, LevelDifficulty difficulty, bool isFirstTry)
    {
        Guard(() => tasks.OnLevelWon(completedLevel));
        Guard(tasks.CommitInLevelCounters);
        Count("win_count", 1);
        if (DartNightService.HasInstance) Count("dart_token_collected", DartNightService.Instance.LastWinPoints);
        if (difficulty != LevelDifficulty.Normal) Count(DailyTaskCounters.WinCountOf(difficulty.ToString()), 1);
        if (!isFirstTry) return;
        Count("win_first_try", 1);
        Count(DailyTaskCounters.WinFirstTryOf(difficulty.ToString()), 1);

        void Count(string? key, int amount)
        {
            if (key != null && amount >= 1) Guard(() => tasks.AddCounter(key, amount, AnnouncementSource.None));
        }
    }

    static void Guard(Action step)
    {
        try { step(); }
        catch (Exception exception) { Log.Exception(exception); }
    }
}
