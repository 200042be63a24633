using Core.Economy;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>What a row and the banner both show of a task: picture, words, bar and rewards.</summary>
public sealed class DailyTaskCard : Component
{
    [Authored] Text m_descriptionText = null!;
    [Authored] Image m_taskIcon = null!;
    [Authored] DailyTaskTaskIconConfig m_taskIconConfig = null!;
    [Authored] SizeDeltaProgressBar m_progressBar = null!;

    /// <summary>Further rewards are paid, but not shown.</summary>
    [Authored] List<UIRewardItem> m_rewardItems = [];

    public SizeDeltaProgressBar ProgressBar => m_progressBar;

    /// <summary>Those that are shown, each with its tile.</summary>
    public List<(Reward Reward, UIRewardItem Tile)> Rewards { get; private set; } = [];

    public void Show(DailyTaskDefinition task, int progress)
    {
        m_descriptionText.Value = DailyTaskCopy.Describe(task);
        var icon = m_taskIconConfig.GetIcon(task.Category);
        if (icon != null) m_taskIcon.Sprite = icon;

        int target = Math.Max(1, task.Target), shown = Math.Clamp(progress, 0, target);
        m_progressBar.SetMaxProgress(target);
        m_progressBar.SetProgress((float)shown / target, shown, animated: false);

        Rewards = [.. Reward.ToRewards(task.Rewards).Zip(m_rewardItems)];
        foreach (var (index, tile) in m_rewardItems.Index()) tile.Owner.SetActive(index < Rewards.Count);
        foreach (var (reward, tile) in Rewards) tile.SetData(reward);
    }
}
