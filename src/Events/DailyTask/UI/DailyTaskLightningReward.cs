using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// A milestone on the lightning bar. It shows its rewards on a tap, and turns into a tick when the bar gets there.
/// </summary>
public sealed class DailyTaskLightningReward : Component
{
    [Authored] Image m_icon = null!;
    [Authored] SceneObject m_tick = null!;
    [Authored] Text m_targetLightningCount = null!;
    [Authored] SceneObject m_targetLightningCountBody = null!;
    [Authored] TooltipTrigger m_tooltipTrigger = null!;
    [Authored] RewardHitFeedback m_collectBurst = null!;
    [Authored] Feedback? m_collectFeedback;
    [Authored] float m_collectDuration = 0.25f;
    [Authored] JTEase m_collectEase = JTEase.OutBack;

    public int Target { get; private set; }

    public bool IsCollected { get; private set; }

    public void SetData(LightningThresholdReward milestone, bool alreadyCollected, Tooltip tooltip)
    {
        if (milestone.Icon != null) m_icon.Sprite = milestone.Icon;
        m_targetLightningCount.Value = $"{Target = milestone.Threshold}";
        m_tooltipTrigger.Bind(tooltip, Reward.Aggregate(milestone.Rewards));
        SetCollected(alreadyCollected);
    }

    public void CollectAnim()
    {
        if (IsCollected) return;
        SetCollected(true);
        m_icon.Owner.SetActive(true);
        _ = m_icon.Owner.JTScale(Vector3.Zero, m_collectDuration, m_collectEase)
            .OnCompleted(m_icon.Owner, static icon => icon.SetActive(false));
        m_tick.LocalScale = Vector3.Zero;
        _ = m_tick.JTScale(Vector3.One, m_collectDuration, m_collectEase);
        m_collectBurst.PlayHit();
        m_collectFeedback?.Play();
    }

    void SetCollected(bool isCollected)
    {
        (IsCollected, m_tooltipTrigger.Enabled) = (isCollected, !isCollected);
        m_icon.Owner.SetActive(!isCollected);
        m_targetLightningCountBody.SetActive(!isCollected);
        m_tick.SetActive(isCollected);
    }
}
