using Core.Economy;

namespace Core.LiveOps.DailyTask;

/// <summary>The banners of finished tasks: which tasks get one, when, and where its bar starts.</summary>
sealed class DailyTaskBanners
{
    /// <summary>For each counter, where a banner's bar starts.</summary>
    readonly Dictionary<string, int> m_barStarts = [];

    readonly List<DailyTaskCompletion> m_pending = [];

    DailyTaskCompletionNotifier? m_notifier;

    /// <summary>Announced, and waiting for a moment at which their kind may be shown.</summary>
    public IReadOnlyList<DailyTaskCompletion> Pending => m_pending;

    public bool IsShowing { get; private set; }

    public static AnnouncementSource AllowedSourcesOf(DailyTaskCounterKind kind) => kind switch
    {
        DailyTaskCounterKind.UseBooster or DailyTaskCounterKind.MakePurchase => AnnouncementSource.ProgressInstant,
        DailyTaskCounterKind.CollectCoin or DailyTaskCounterKind.SpendCoin => AnnouncementSource.All,
        DailyTaskCounterKind.WatchRewardedAd or DailyTaskCounterKind.DailyLogin => AnnouncementSource.None,
        _ => AnnouncementSource.BackToMainFromLevel,
    };

    public static bool IsSourceAllowed(DailyTaskCounterKind kind, AnnouncementSource source) =>
        (AllowedSourcesOf(kind) & source) != 0;

    /// <summary>Notes the bar's start before a counter rises.</summary>
    /// <param name="crossed">
    /// The targets that it reaches, in rising order. If there are several, the banner of the highest starts at the one below.
    /// </param>
    public void NoteRise(string counter, int before, int[] crossed)
    {
        if (crossed.Length > 0) m_barStarts[counter] = crossed.Length > 1 ? crossed[^2] : before;
    }

    /// <summary>Of several tasks on one counter, only the one with the highest target gets a banner.</summary>
    public void Add(IEnumerable<(int Stage, DailyTaskDefinition Task)> done, Func<string, int> progressOf) =>
        m_pending.AddRange(
            from entry in done
            group entry by entry.Task.Counter into onCounter
            let highest = onCounter.MaxBy(static entry => entry.Task.Target)
            let progress = progressOf(onCounter.Key)
            select new DailyTaskCompletion(highest.Task, highest.Stage, progress,
                m_barStarts.GetValueOrDefault(onCounter.Key, progress)));

    /// <summary>Shows those that wait for this source.</summary>
    public void ShowPending(AnnouncementSource source)
    {
        IsShowing = true;
        try { Show(m_pending.FindAll(IsDue)); }
        catch (Exception exception) { Log.Exception(exception); }
        finally { IsShowing = false; }

        void Show(List<DailyTaskCompletion> due)
        {
            if (due.Count == 0 || UIController.Instance == null || !LiveOpsAssetService.IsReady(DailyTaskService.Key))
                return;
            m_notifier = UIController.Instance.DailyTaskNotificationUI.Get<DailyTaskCompletionNotifier>();
            if (m_notifier == null) return;
            m_pending.RemoveAll(IsDue);
            UIController.Instance.DailyTaskNotificationUI.Show();
            m_notifier.Enqueue(due);
        }

        bool IsDue(DailyTaskCompletion completion) => IsSourceAllowed(completion.Kind, source);
    }

    /// <summary>Also drops the banners that are queued behind the one on the screen.</summary>
    public void ClearPending()
    {
        m_pending.Clear();
        ClearQueued();
    }

    /// <summary>Drops the banners that are queued behind the one on the screen.</summary>
    public void ClearQueued()
    {
        if (m_notifier != null) m_notifier.ClearQueued();
    }

    public void Reset()
    {
        m_pending.Clear();
        m_barStarts.Clear();
    }
}
