using System.Globalization;
using Core.Economy;

namespace Core.LiveOps.DailyTask;

/// <summary>Stages open at equal shares of the week; days are those of the player's calendar.</summary>
public sealed partial class DailyTaskService
{
    int m_lastNotifiedStage = -1, m_stageChangeAutoShowStage = -1;
    (DateOnly Date, string Text) m_today = (default, "");

    public IReadOnlyList<DailyTaskStage> Stages => State.StagesSnapshot;

    public int StageCount => Stages.Count;

    public long StageDurationMs => StageCount > 0 ? Math.Max(0, EndMs - StartMs) / StageCount : 0;

    public int CurrentStageIndex => StageDurationMs > 0 && !State.Settled
        ? (int)Math.Clamp((NowMs - StartMs) / StageDurationMs, 0, StageCount - 1)
        : Math.Max(0, StageCount - 1);

    public bool NeedsStageChangeAutoShow => m_stageChangeAutoShowStage > 0 && IsRunning;

    /// <summary>The stage whose unlock animation hasn't been shown yet, or -1.</summary>
    public int PendingUnlockAnimationStage =>
        IsRunning && State.UnlockAnimShownStage < CurrentStageIndex ? CurrentStageIndex : -1;

    IEnumerable<(int Stage, DailyTaskDefinition Task)> AllTasks =>
        Stages.SelectMany(static (stage, index) => stage.Tasks.Where(static task => task.IsValid).Select(task => (index, task)));

    /// <summary>Read every frame, so the string is built only once a day.</summary>
    string Today
    {
        get
        {
            var date = LocalDateAt(NowMs);
            if (date != m_today.Date) m_today = (date, date.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture));
            return m_today.Text;
        }
    }

    bool HasCountedToday =>
        State.LastLoginMs > 0 ? LocalDateAt(State.LastLoginMs) == LocalDateAt(NowMs) : State.LastLoginDay == Today;

    public bool IsStageUnlocked(int index) => index >= 0 && index < StageCount && index <= CurrentStageIndex;

    /// <returns>-1 for an id that no task has.</returns>
    public int FindStageIndex(string taskId) =>
        State.StagesSnapshot.FindIndex(stage => stage.Tasks.Exists(task => task.Id == taskId));

    public void ArmStageChangeAutoShow(int stage) => m_stageChangeAutoShowStage = stage > 0 ? stage : -1;

    public void MarkStageChangeAutoShowShown() => m_stageChangeAutoShowStage = -1;

    public void MarkUnlockAnimationShown()
    {
        if (!HasEvent || State.UnlockAnimShownStage >= CurrentStageIndex) return;
        State.UnlockAnimShownStage = CurrentStageIndex;
        Save();
    }

    public void DebugAddLoginDay()
    {
        (State.LastLoginDay, State.LastLoginMs) = (null, 0);
        TickLoginDay();
    }

    /// <summary>Moves the week so that this stage has been open for a second.</summary>
    public void DebugJumpToStage(int stageIndex)
    {
        if (!HasActiveEvent || StageDurationMs <= 0) return;
        long start = NowMs - Math.Clamp(stageIndex, 0, StageCount - 1) * StageDurationMs - TimeSpan.MillisecondsPerSecond;
        MoveWeek(start, start + EndMs - StartMs);
        AnnounceNewCompletions(AnnouncementSource.ProgressInstant);
    }

    static DateOnly LocalDateAt(long utcMs) =>
        DateOnly.FromDateTime(DateTime.UnixEpoch.AddMilliseconds(utcMs + LocalSchedule.OffsetMs(utcMs)));

    void NotifyStageChangeIfNeeded()
    {
        int stage = CurrentStageIndex;
        if (!State.HasEvent || State.Settled || stage == m_lastNotifiedStage) return;
        if (m_lastNotifiedStage >= 0) ArmStageChangeAutoShow(stage);
        m_lastNotifiedStage = stage;
        RaiseChanged();
    }

    void TickLoginDay()
    {
        if (!HasActiveEvent || HasCountedToday) return;
        (State.LastLoginDay, State.LastLoginMs) = (Today, NowMs);
        Count([new(DailyTaskCounters.DailyLogin, 1)]);
        ArmStageChangeAutoShow(CurrentStageIndex);
    }
}
