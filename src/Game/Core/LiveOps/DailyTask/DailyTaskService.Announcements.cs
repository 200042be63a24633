using Core.Economy;
using Core.Events;

namespace Core.LiveOps.DailyTask;

/// <summary>Which finished tasks get a banner, and when. Each is announced once at most.</summary>
public sealed partial class DailyTaskService : IEventHandler<LevelPlayPopupActionButtonClickedEvent>
{
    /// <summary>For each counter, where a banner's bar starts.</summary>
    readonly Dictionary<string, int> m_progressBeforeBump = [];

    readonly List<DailyTaskCompletion> m_pendingCompletions = [];

    DailyTaskCompletionNotifier? m_notifier;
    bool m_announcing;

    /// <summary>Announced, and waiting for a moment at which their kind may be shown.</summary>
    public IReadOnlyList<DailyTaskCompletion> PendingCompletions => m_pendingCompletions;

    List<string> AnnouncedTasks => State.AnnouncedTasks ??= [];

    public static AnnouncementSource AllowedSourcesOf(DailyTaskCounterKind kind) => kind switch
    {
        DailyTaskCounterKind.UseBooster or DailyTaskCounterKind.MakePurchase => AnnouncementSource.ProgressInstant,
        DailyTaskCounterKind.CollectCoin or DailyTaskCounterKind.SpendCoin => AnnouncementSource.All,
        DailyTaskCounterKind.WatchRewardedAd or DailyTaskCounterKind.DailyLogin => AnnouncementSource.None,
        _ => AnnouncementSource.BackToMainFromLevel,
    };

    public static bool IsSourceAllowed(DailyTaskCounterKind kind, AnnouncementSource source) =>
        (AllowedSourcesOf(kind) & source) != 0;

    public void ClearPendingCompletions() => m_pendingCompletions.Clear();

    /// <summary>Banners that wait their turn don't follow the player into a level.</summary>
    public void OnEventReceived(ref LevelPlayPopupActionButtonClickedEvent evt)
    {
        if (m_notifier != null) m_notifier.ClearQueued();
    }

    public void AnnounceNewCompletions(AnnouncementSource source)
    {
        if (m_announcing) return;
        if (source == AnnouncementSource.None)
            Log.Warning("[DailyTaskService] AnnounceNewCompletions(AnnouncementSource.None) — name the source that fired.");
        if (!IsRunning) ClearPendingCompletions();
        if (!IsAcceptingProgress) return;

        var done = MarkAnnounced(AllTasks);
        if (done.Count > 0) Save();
        foreach (var (stage, task) in done) ReportReached(stage, task);
        if (UIController.Instance != null && UIController.Instance.DailyTaskUI.IsShown) return;

        m_pendingCompletions.AddRange(
            from entry in done
            where IsStageUnlocked(entry.Stage)
            group entry by entry.Task.Counter into onCounter
            let highest = onCounter.MaxBy(static entry => entry.Task.Target)
            let progress = GetCounter(onCounter.Key)
            select new DailyTaskCompletion(highest.Task, highest.Stage, progress,
                m_progressBeforeBump.GetValueOrDefault(onCounter.Key, progress)));
        m_announcing = true;
        try { ShowPendingCompletions(source); }
        catch (Exception exception) { Log.Exception(exception); }
        finally { m_announcing = false; }
    }

    void ShowPendingCompletions(AnnouncementSource source)
    {
        var due = m_pendingCompletions.FindAll(IsDue);
        if (due.Count == 0 || UIController.Instance == null || !LiveOpsAssetService.IsReady(FeatureKey)) return;
        m_notifier = UIController.Instance.DailyTaskNotificationUI.Get<DailyTaskCompletionNotifier>();
        if (m_notifier == null) return;
        m_pendingCompletions.RemoveAll(IsDue);
        UIController.Instance.DailyTaskNotificationUI.Show();
        m_notifier.Enqueue(due);

        bool IsDue(DailyTaskCompletion completion) => IsSourceAllowed(completion.Kind, source);
    }

    /// <summary>If one bump finishes several tasks, the banner of the highest starts at the target below it.</summary>
    void RecordProgressBeforeBump(string counter, int before, int after)
    {
        int[] crossed =
        [
            .. from entry in AllTasks
               where entry.Task.Counter == counter && before < entry.Task.Target && entry.Task.Target <= after
               where IsStageUnlocked(entry.Stage) && !IsTaskClaimed(entry.Task.Id)
               orderby entry.Task.Target
               select entry.Task.Target,
        ];
        if (crossed.Length > 0) m_progressBeforeBump[counter] = crossed.Length > 1 ? crossed[^2] : before;
    }

    List<(int Stage, DailyTaskDefinition Task)> MarkClaimableTasksAnnounced() =>
        MarkAnnounced(AllTasks.Where(entry => IsStageUnlocked(entry.Stage)));

    /// <returns>Those of the tasks that are done and weren't announced before.</returns>
    List<(int Stage, DailyTaskDefinition Task)> MarkAnnounced(IEnumerable<(int Stage, DailyTaskDefinition Task)> tasks)
    {
        var announced = AnnouncedTasks;
        var done = tasks.Where(entry => IsOwed(entry.Task) && !announced.Contains(entry.Task.Id)).ToList();
        foreach (var (_, task) in done)
        {
            announced.Add(task.Id);
            GrantIdOf(State.TaskGrantIds, task.Id);
        }

        return done;
    }

    /// <summary>Drops the transient state after the saved state was replaced.</summary>
    void ClearTransientState()
    {
        (m_lastNotifiedStage, m_stageChangeAutoShowStage) = (-1, -1);
        ClearPendingCompletions();
        m_progressBeforeBump.Clear();
    }
}
