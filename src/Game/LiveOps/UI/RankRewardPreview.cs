using Core.Economy;
using Core.UI;

namespace Core.LiveOps;

/// <summary>What a rank pays: one reward as it is, several as a present that lists them on a tap.</summary>
public sealed class RankRewardPreview : Component
{
    [Authored] UIRewardItem m_rewardSlot = null!;
    [Authored] TooltipTrigger m_chest = null!;

    /// <summary>Where something that flies out of the prize starts.</summary>
    public SceneObject Anchor => m_chest.Owner.ActiveSelf ? m_chest.Owner : m_rewardSlot.Owner;

    public void Show(IReadOnlyList<Reward> rewards, Tooltip tooltip)
    {
        m_rewardSlot.Owner.SetActive(rewards.Count == 1);
        m_chest.Owner.SetActive(rewards.Count > 1);
        m_chest.Bind(tooltip, rewards);
        if (rewards.Count == 1) m_rewardSlot.SetData(rewards[0]);
    }
}
