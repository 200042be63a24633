using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>The button of a day, with how much of it is done.</summary>
public sealed class DailyTaskStageTab : Component
{
    [Authored] Image m_background = null!;
    [Authored] Sprite m_openSprite = null!, m_lockedSprite = null!, m_selectedSprite = null!, m_completedSprite = null!;
    [Authored] Text m_stageNumberText = null!;
    [Authored] Text m_dayTextStatic = null!;
    [Authored] TextGradient m_selectedGradient = null!, m_nonSelectedGradient = null!;
    [Authored] Text m_currentProgressText = null!;
    [Authored] SceneObject m_lockedView = null!;
    [Authored] SceneObject m_completedView = null!;
    [Authored] SceneObject m_claimBadge = null!;
    [Authored] Text m_claimCountText = null!;
    [Authored] float m_selectedScale = 1.1f;

    Action<int>? m_onSelected;
    int m_stageIndex;

    public void Bind(
        int stageIndex, bool isLocked, bool isSelected, int claimedInStage, int taskCount, int claimableInStage,
        Action<int> onSelected)
    {
        (m_stageIndex, m_onSelected) = (stageIndex, onSelected);
        bool isCompleted = taskCount > 0 && claimedInStage >= taskCount;
        m_background.Sprite = isSelected ? m_selectedSprite
            : isLocked ? m_lockedSprite
            : isCompleted ? m_completedSprite : m_openSprite;
        m_background.Owner.LocalScale = new Vector3(isSelected ? m_selectedScale : 1);
        m_stageNumberText.Gradient = m_dayTextStatic.Gradient = isSelected ? m_selectedGradient : m_nonSelectedGradient;
        m_stageNumberText.Value = $"{stageIndex + 1}";
        m_currentProgressText.Value = taskCount > 0 && !isLocked && !isCompleted ? $"{claimedInStage}/{taskCount}" : "";
        m_lockedView.SetActive(isLocked);
        m_completedView.SetActive(isCompleted);
        m_claimBadge.SetActive(claimableInStage > 0);
        m_claimCountText.Value = $"{claimableInStage}";
    }

    [Callable]
    public void OnClicked() => m_onSelected?.Invoke(m_stageIndex);
}
