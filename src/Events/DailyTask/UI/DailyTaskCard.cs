using System.Numerics;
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

    [Authored] Rect m_rewardsRoot = null!;

    /// <summary>Of words and rewards when a button stands at the right end.</summary>
    [Authored] Vector2 m_textPositionBesideButton, m_textSizeBesideButton, m_rewardsPositionBesideButton;

    (Vector2 Position, Vector2 Size, Vector2 Rewards) m_plainPlaces;

    public SizeDeltaProgressBar ProgressBar => m_progressBar;

    /// <summary>The rewards that are shown, each with its tile.</summary>
    public List<(Reward Reward, UIRewardItem Tile)> Rewards { get; private set; } = [];

    public override void OnCreate() => m_plainPlaces =
        (m_descriptionText.Rect.AnchoredPosition, m_descriptionText.Rect.SizeDelta, m_rewardsRoot.AnchoredPosition);

    /// <summary>A button takes the place of the rewards, which move to that of the bar.</summary>
    public void MakeRoomForButton(bool hasButton)
    {
        m_progressBar.Owner.SetActive(!hasButton);
        (m_descriptionText.Rect.AnchoredPosition, m_descriptionText.Rect.SizeDelta, m_rewardsRoot.AnchoredPosition) = hasButton
            ? (m_textPositionBesideButton, m_textSizeBesideButton, m_rewardsPositionBesideButton) : m_plainPlaces;
    }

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
