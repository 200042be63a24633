using System.Numerics;
using Core.Shop.Data;
using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>The week's list: the lightning bar, a tab for each day, and that day's tasks.</summary>
public sealed class DailyTaskScreen : LiveOpsPopup<DailyTaskService>
{
    readonly List<DailyTaskStageTab> m_tabs = [];

    [Authored] DailyTaskLightningBar m_lightningBar = null!;
    [Authored] DailyTaskList m_taskList = null!;
    [Authored] SceneObject m_stageTabPrefab = null!;
    [Authored] Rect m_stageTabContainer = null!;
    [Authored] Tooltip m_tooltip = null!;
    [Authored] RewardCopies m_rewardCopies = null!;

    /// <summary>Stands in for the tabs' caption once the week is over.</summary>
    [Authored] SceneObject m_endedView = null!;

    [Authored] SceneObject m_runningView = null!;

    /// <summary>Takes that view's place when the last week's end has yet to be told.</summary>
    [Authored] Text m_lastWeekText = null!;

    [Authored] float m_checkRevealDelay = 0.15f, m_reorderDelay = 0.1f, m_riseDuration = 0.4f;

    string? m_builtEventId;
    int m_selectedStageIndex, m_animations, m_lastShownLightnings;

    protected override bool TellsLastResult => true;

    public override void OnCreate() => m_taskList.ClaimStarted += row =>
        RunGuarded(() => CountAnimationAsync(ClaimFlowAsync(row)));

    /// <summary>Nobody leaves without the milestones they have reached.</summary>
    [Callable]
    public void OnCloseClicked()
    {
        Close();
        MenuFlows.Enqueue<DailyTaskRewardSequence>(isForced: true);
    }

    [Callable]
    public void ShowInfo() => Hub.DailyTaskTutoPopup.Show();

    protected override void OnOpen()
    {
        Feature.ClearPendingCompletions();
        Feature.MarkStageChangeAutoShowShown();

        // What was claimed for the player at the week's end runs up the bar.
        Build(Feature.HasUnseenResults && m_builtEventId == Feature.EventId ? m_lastShownLightnings : Feature.Lightnings);
        base.OnOpen();
    }

    protected override void Refresh()
    {
        Feature.FinishEvent();
        Feature.MarkStartIntroShown();
        if (m_builtEventId != Feature.EventId) Build(Feature.Lightnings);
        m_lastShownLightnings = Feature.Lightnings;
        m_lightningBar.Refresh();
        m_endedView.SetActive(Feature.IsEnded);
        bool tellsLastWeek = LastResult > 0 && !Feature.IsEnded;
        m_runningView.SetActive(!Feature.IsEnded && !tellsLastWeek);
        m_lastWeekText.Owner.SetActive(tellsLastWeek);
        if (tellsLastWeek) m_lastWeekText.Value = Loc.Get("daily_task.last_week", ("n", LastResult!.Value));
        foreach (var (index, tab) in m_tabs.Index())
        {
            var tasks = Feature.Stages[index].Tasks;
            tab.Bind(index, !Feature.IsStageUnlocked(index), index == m_selectedStageIndex,
                tasks.Count(static task => Feature.IsTaskClaimed(task.Id)), tasks.Count,
                Feature.CountClaimableInStage(index), Select);
        }

        m_taskList.Show(Feature.Stages.ElementAtOrDefault(m_selectedStageIndex));
        if (Feature.PendingUnlockAnimationStage != m_selectedStageIndex) return;
        Feature.MarkUnlockAnimationShown();
        RunGuarded(() => CountAnimationAsync(m_taskList.PlayUnlockAsync()));
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyScreenClosed(animationFinished: m_animations == 0);
    }

    void Build(int lightnings)
    {
        (m_builtEventId, m_selectedStageIndex) = (Feature.EventId, Feature.CurrentStageIndex);
        m_lightningBar.Build(lightnings, m_tooltip);
        foreach (var tab in m_tabs) tab.Owner.Destroy();
        m_tabs.Clear();

        int count = Feature.StageCount;
        float width = m_stageTabPrefab.Get<Rect>()!.Width, pitch = MathF.Min(width, m_stageTabContainer.Width / count);
        for (int i = 0; i < count; i++)
        {
            var tab = m_stageTabPrefab.Clone(m_stageTabContainer.Owner);
            (tab.Name, tab.LocalScale) = ($"Day{i + 1}", new Vector3(pitch / width));
            tab.Get<Rect>()!.AnchoredPosition = new Vector2((i - (count - 1) / 2f) * pitch, 0);
            m_tabs.Add(tab.Get<DailyTaskStageTab>()!);
        }
    }

    void Select(int stageIndex)
    {
        if (stageIndex == m_selectedStageIndex) return;
        m_selectedStageIndex = stageIndex;
        Refresh();
    }

    async Promise CountAnimationAsync(Promise animation)
    {
        m_animations++;
        try { await animation; }
        finally { m_animations--; }
    }

    /// <summary>Animation only; the row pays. Everything is launched before the first await, and so before the payment.</summary>
    async Promise ClaimFlowAsync(DailyTaskTaskRow row)
    {
        var (showing, takenOff, landed) = (Showing, 0f, m_riseDuration);
        foreach (var (reward, tile) in row.Card.Rewards)
        {
            if (reward.Type != GameResourceType.Lightning) m_rewardCopies.Play([reward], _ => tile.Owner.Position);
            else (takenOff, landed) = m_lightningBar.Fly(reward, tile, m_taskList.PlaceOf(row));
        }

        row.DelayCheckRevealAsync(takenOff + m_checkRevealDelay).Forget();
        await Promise.Wait(landed + m_reorderDelay);
        if (IsStillShowing(showing)) await m_taskList.AnimateReorderAsync();
    }
}
