using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.Animation;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>One bucket: its rewards, its button, the padlock that bursts off it and the tick that replaces the button.</summary>
public sealed class OnePlusOneOfferPackageView : Component
{
    [Authored] List<UIRewardItem> m_rewardItems = [];
    [Authored] CanvasGroup m_rewardsGroup = null!;
    [Authored] float m_lockedRewardsAlpha = 0.75f;

    /// <summary>The number of rewards that fit at full size.</summary>
    [Authored] float m_roomForRewards = 1.4f;

    [Authored] Button m_button = null!;
    [Authored] SceneObject m_lockedButton = null!;
    [Authored] SceneObject m_tick = null!;
    [Authored] float m_tickPopDuration = 0.25f;
    [Authored] SceneObject m_lockIcon = null!;

    /// <summary>The lock's break clip also starts the sparks and the sounds.</summary>
    [Authored] Animator m_lockAnimator = null!;

    [Authored] string m_lockBreakTrigger = "Unlock", m_lockIdleState = "Freeze";

    /// <summary>Until the padlock has sprung open.</summary>
    [Authored] float m_lockBreakDuration = 0.6f;

    OnePlusOneOfferPackageState? m_state;
    TweenHandle m_tickTween;

    public override void OnDisable()
    {
        m_state = null;
        m_tickTween.Kill();
    }

    public void Bind(IReadOnlyList<ShopReward> package)
    {
        var rewards = OfferRewards.WorthShowing(Reward.Aggregate(package));
        int shown = Math.Clamp(rewards.Count, 1, m_rewardItems.Count);
        m_rewardsGroup.Owner.LocalScale = new Vector3(MathF.Min(1, m_roomForRewards / shown));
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
        bool isLocked = state == OnePlusOneOfferPackageState.Locked, isClaimed = state == OnePlusOneOfferPackageState.Claimed;
        m_button.Owner.SetActive(state == OnePlusOneOfferPackageState.Available);
        m_lockedButton.SetActive(isLocked);
        m_rewardsGroup.Alpha = isLocked ? m_lockedRewardsAlpha : 1;
        ShowTick(isClaimed, pops: previous != null);

        if (previous == OnePlusOneOfferPackageState.Locked) m_lockAnimator.SetTrigger(m_lockBreakTrigger);
        else if (previous == null || isLocked) RestLock(isLocked);
    }

    public async Promise PlayUnlockAsync()
    {
        bool wasLocked = m_state == OnePlusOneOfferPackageState.Locked;
        SetState(OnePlusOneOfferPackageState.Available);
        if (wasLocked) await Promise.Wait(m_lockBreakDuration);
    }

    void ShowTick(bool isShown, bool pops)
    {
        m_tickTween.Kill();
        m_tick.SetActive(isShown);
        m_tick.LocalScale = pops ? Vector3.Zero : Vector3.One;
        if (isShown && pops) m_tickTween = m_tick.JTScale(Vector3.One, m_tickPopDuration, JTEase.OutBack);
    }

    void RestLock(bool isShown)
    {
        m_lockIcon.SetActive(isShown);
        m_lockAnimator.ResetTrigger(m_lockBreakTrigger);
        m_lockAnimator.Play(m_lockIdleState);
    }
}

/// <summary>What the player can do with a pack.</summary>
public enum OnePlusOneOfferPackageState
{
    Locked,
    Available,
    Claimed,
}
