using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>One frame of the film: a step's first reward, and its node on the bar with the videos that it needs.</summary>
public sealed class WatchAndWinOfferStepView : Component
{
    const string VideoKey = "watch_and_win_offer.video", VideosKey = "watch_and_win_offer.videos";

    [Authored] SceneObject m_rewardVisual = null!, m_checkIcon = null!;
    [Authored] Image m_rewardIcon = null!, m_nodeImage = null!;
    [Authored] Text m_rewardAmountText = null!, m_countText = null!, m_videoText = null!;

    /// <summary>The heap of coins grows from step to step.</summary>
    [Authored] Sprite m_coinSprite = null!;

    [Authored] Sprite m_reachedNodeSprite = null!, m_lockedNodeSprite = null!;
    [Authored] TextStyle m_countClaimedMaterial = null!, m_countUnclaimedMaterial = null!;
    [Authored] Color m_reachedColor = new(0.13f, 0.55f, 0.2f, 1), m_lockedColor = new(0.1f, 0.35f, 0.72f, 1);
    [Authored] float m_checkPopDelay = 0.1f, m_checkPopDuration = 0.4f;
    [Authored] JTEase m_checkPopEase = JTEase.OutBounce;
    [Authored] Feedback? m_claimFeedback;

    TweenHandle m_checkPopTween;

    public Vector3 RewardAnchor => m_rewardVisual.Position;

    public Vector3 ProgressAnchor => m_nodeImage.Owner.Position;

    public override void OnDisable() => m_checkPopTween.Kill();

    public void Bind(int adsRequired, IReadOnlyList<ShopReward> rewards, bool reached, bool claimed)
    {
        m_countText.Value = $"{adsRequired}";
        m_videoText.Value = Loc.Get(adsRequired == 1 ? VideoKey : VideosKey);
        ApplyStateLook(reached, claimed);
        if (rewards is [var first, ..])
        {
            m_rewardIcon.Sprite = first.Type == GameResourceType.Coin ? m_coinSprite : EconomyService.Instance.GetIcon(first.Type);
            m_rewardAmountText.Value = UIRewardItem.FormatCount(first.Type, first.Amount);
        }

        m_rewardVisual.SetActive(rewards.Count > 0 && !claimed);
        m_checkIcon.SetActive(claimed);
        if (!claimed) m_checkPopTween.Kill();
        if (!m_checkPopTween.IsValid) m_checkIcon.LocalScale = Vector3.One;
    }

    public void PlayClaimVisuals()
    {
        ApplyStateLook(reached: true, claimed: true);
        m_claimFeedback?.Play();
        m_rewardVisual.SetActive(false);
        m_checkPopTween.Kill();
        m_checkIcon.LocalScale = Vector3.Zero;
        m_checkIcon.SetActive(true);
        m_checkPopTween = m_checkIcon.JTScale(Vector3.One, m_checkPopDuration, m_checkPopEase).SetDelay(m_checkPopDelay);
    }

    void ApplyStateLook(bool reached, bool claimed)
    {
        m_countText.Style = claimed ? m_countClaimedMaterial : m_countUnclaimedMaterial;
        m_nodeImage.Sprite = reached ? m_reachedNodeSprite : m_lockedNodeSprite;
        m_videoText.Color = reached ? m_reachedColor : m_lockedColor;
    }
}
