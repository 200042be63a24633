using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>One bucket: its rewards, its button, the padlock that bursts off it and the tick that replaces the button.</summary>
public sealed class OnePlusOneOfferPackageView : Component
{
    [Authored] List<UIRewardItem> m_rewardItems = [];
    [Authored] CanvasGroup m_rewardsGroup = null!;
    [Authored] float m_lockedRewardsAlpha = 0.75f;

    /// <summary>So many rewards fit at full size.</summary>
    [Authored] float m_roomForRewards = 1.4f;

    [Authored] Button m_button = null!;
    [Authored] SceneObject m_lockedButton = null!;
    [Authored] SceneObject m_tick = null!;
    [Authored] float m_tickPopDuration = 0.25f;
    [Authored] SceneObject m_lockIcon = null!;
    [Authored] float m_lockBreakDuration = 0.6f;

    /// <summary>Plays when it is switched on.</summary>
    [Authored] SceneObject m_lockBreakParticle = null!;

    OnePlusOneOfferPackageState? m_state;
    TweenHandle m_tween;

    public override void OnDisable()
    {
        m_state = null;
        m_tween.Kill();
        m_lockBreakParticle.SetActive(false);
    }

    public void Bind(IReadOnlyList<ShopReward> package)
    {
        var rewards = OfferRewards.WorthShowing(Reward.Aggregate(package));
        m_rewardsGroup.Owner.LocalScale = new Vector3(MathF.Min(1,
            m_roomForRewards / Math.Clamp(rewards.Count, 1, m_rewardItems.Count)));
        foreach (var (index, slot) in m_rewardItems.Index())
        {
            slot.Owner.SetActive(index < rewards.Count);
            if (index < rewards.Count) slot.SetData(rewards[index]);
        }
    }

    public void SetInteractable(bool value) => m_button.Interactable = value;

    /// <summary>A change of state is animated, the first state of a showing is not.</summary>
    public void SetState(OnePlusOneOfferPackageState state)
    {
        var previous = m_state;
        if (previous == state) return;
        m_state = state;
        m_tween.Kill();
        bool isLocked = state == OnePlusOneOfferPackageState.Locked, isClaimed = state == OnePlusOneOfferPackageState.Claimed;
        m_button.Owner.SetActive(state == OnePlusOneOfferPackageState.Available);
        m_lockedButton.SetActive(isLocked);
        m_rewardsGroup.Alpha = isLocked ? m_lockedRewardsAlpha : 1;
        m_tick.SetActive(isClaimed);
        m_tick.LocalScale = previous == null ? Vector3.One : Vector3.Zero;
        m_lockIcon.LocalScale = isLocked || previous == OnePlusOneOfferPackageState.Locked && !isClaimed ? Vector3.One : Vector3.Zero;
        if (previous == null) return;

        if (isClaimed) m_tween = m_tick.JTScale(Vector3.One, m_tickPopDuration, JTEase.OutBack);
        else if (!isLocked) BreakLock();
    }

    void BreakLock()
    {
        m_lockBreakParticle.SetActive(true);
        m_tween = m_lockIcon.JTScale(Vector3.Zero, m_lockBreakDuration, JTEase.InBack);
    }
}
