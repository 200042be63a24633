using System.Numerics;
using Core.Economy;
using Core.Shop;
using Core.UI;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>One column: its rewards, its price, and the tick that replaces the price once it is bought.</summary>
public sealed class ChoiceOfferPackageView : Component
{
    /// <summary>Each holds one reward tile, and is hidden without a reward. Rewards beyond the last are not shown.</summary>
    [Authored] List<SceneObject> m_rewardSlots = [];

    /// <summary>Is scaled so that few rewards stand larger than many.</summary>
    [Authored] SceneObject? m_rewardsRoot;

    /// <summary>The scale for one reward, for two, and so on.</summary>
    [Authored] List<float> m_rewardsScales = [];

    [Authored] StorePrice m_price = null!;
    [Authored] SceneObject m_tick = null!;
    [Authored] float m_tickPopDuration = 0.25f;
    [Authored] JTEase m_tickPopEase = JTEase.OutBack;
    [Authored] CanvasGroup m_group = null!;
    [Authored] float m_unavailableAlpha = 0.5f;

    TweenHandle m_tickTween;

    public enum State
    {
        Available,
        Purchased,

        /// <summary>Another column was bought.</summary>
        Unavailable,
    }

    public Button Button => m_price.Get<Button>()!;

    public override void OnDisable() => m_tickTween.Kill();

    public void Bind(ChoiceOfferPackageDto package)
    {
        var rewards = package.ToShopRewards();
        m_price.Show(package.ProductId);
        if (m_rewardsRoot != null && m_rewardsScales.Count > 0)
            m_rewardsRoot.LocalScale = new Vector3(m_rewardsScales[Math.Clamp(rewards.Count, 1, m_rewardsScales.Count) - 1]);
        foreach (var (index, slot) in m_rewardSlots.Index())
        {
            slot.SetActive(index < rewards.Count);
            if (index >= rewards.Count) continue;
            slot.GetBelow<UIRewardItem>(includeInactive: true)!
                .SetData(Reward.From(rewards[index]), countPlacement: CountLabelPlacement.Center);
        }
    }

    public void SetState(State state, bool animate)
    {
        bool isPurchased = state == State.Purchased, pops = isPurchased && animate && !m_tick.ActiveSelf;
        m_price.Owner.SetActive(!isPurchased);
        m_group.Alpha = state == State.Unavailable ? m_unavailableAlpha : 1;
        m_tickTween.Kill();
        m_tick.SetActive(isPurchased);
        m_tick.LocalScale = pops ? Vector3.Zero : Vector3.One;
        if (pops) m_tickTween = m_tick.JTScale(Vector3.One, m_tickPopDuration, m_tickPopEase);
    }
}
