using System.Numerics;
using Core.Economy;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;

namespace Core.LiveOps.StepOffer;

/// <summary>One rung of the ladder: a step's rewards, and what it takes to get them. It knows nothing of the service.</summary>
public sealed class StepOfferStepEntryView : Component
{
    /// <summary>More tiles than this are scaled down to the same width.</summary>
    const float TilesAtFullSize = 2.5f;

    [Authored] SceneObject m_buttonParent = null!;
    [Authored] Button m_button = null!, m_adButton = null!, m_lockedButton = null!;
    [Authored] Text m_priceText = null!, m_lockedText = null!, m_numberText = null!;
    [Authored] SceneObject m_lockedAdIcon = null!, m_tick = null!, m_activeHighlight = null!;

    /// <summary>The looks that locked rungs take in turn.</summary>
    [Authored] List<SceneObject> m_lockedVariants = [];

    [Authored] SceneObject m_rewardsRoot = null!;
    [Authored] List<UIRewardItem> m_rewardItems = [];

    /// <summary>Stands for the rewards of a step that has more than there are tiles.</summary>
    [Authored] TooltipTrigger m_chestRoot = null!;

    [Authored] ParticleSystem m_claimParticle = null!, m_stateChangeParticle = null!;
    [Authored] Feedback? m_stateChangeFeedback;
    [Authored] SceneObject m_bounceContainer = null!;
    [Authored] float m_buttonShrinkDuration = 0.1f, m_tickAppearDelay = 0.1f, m_tickScaleDuration = 0.2f;
    [Authored] float m_bouncePeakScale = 1.2f, m_bounceDuration = 0.3f;
    [Authored] JTEase m_buttonShrinkEase = JTEase.InBack, m_tickScaleEase = JTEase.OutBack, m_bounceEase = JTEase.OutBack;

    Action<int>? m_onClick;
    StepOfferEntryState? m_previousState;
    TweenHandle m_buttonShrinkTween, m_tickScaleTween, m_bounceTween;

    public int Index { get; private set; } = -1;

    public Rect Rect => Get<Rect>()!;

    public override void OnCreate()
    {
        foreach (var button in new[] { m_button, m_adButton, m_lockedButton }) button.Clicked.Add(() => m_onClick?.Invoke(Index));
    }

    public override void OnDisable()
    {
        m_previousState = null;
        KillTweens();
    }

    public void Bind(int index, StepOfferStepSnapshot step, StepOfferEntryState state, string? priceText, Action<int> onClick,
        Tooltip tooltip)
    {
        bool opens = state == StepOfferEntryState.Active && m_previousState is not (null or StepOfferEntryState.Active);
        if (opens) PastLook.Keep(Owner);
        (Index, m_onClick) = (index, onClick);
        KillTweens();
        m_buttonParent.LocalScale = m_tick.LocalScale = m_bounceContainer.LocalScale = Vector3.One;
        m_numberText.Value = $"{index + 1}";
        BindRewards(Reward.ToRewards(step.Rewards), tooltip);

        // A player who taps quickly through free steps mustn't buy the next one by accident.
        m_button.WaitsForRest = step.Kind == StepOfferRewardKind.IAP;
        ApplyState(state, isAd: step.Kind == StepOfferRewardKind.Ad);
        m_priceText.Value = m_lockedText.Value =
            priceText ?? Loc.Get(step.Kind == StepOfferRewardKind.Ad ? "step_offer.watch" : "common.free");
        if (opens) PlayStateChangeBounce();
        m_previousState = state;
    }

    /// <summary>Where the copy of a reward starts.</summary>
    public Vector3 RewardAnchor(int rewardIndex) =>
        (m_chestRoot.Owner.ActiveSelf ? m_chestRoot.Owner : m_rewardItems[rewardIndex].Owner).Position;

    /// <summary>The rewards themselves leave, as copies that rise from here.</summary>
    public void PlayClaimVisuals()
    {
        KillTweens();
        m_rewardsRoot.SetActive(false);
        m_bounceContainer.LocalScale = Vector3.One;
        m_buttonShrinkTween = m_buttonParent.JTScale(Vector3.Zero, m_buttonShrinkDuration, m_buttonShrinkEase);
        m_tick.LocalScale = Vector3.Zero;
        m_tick.SetActive(true);
        m_tickScaleTween = m_tick.JTScale(Vector3.One, m_tickScaleDuration, m_tickScaleEase).SetDelay(m_tickAppearDelay);
        m_claimParticle.Play();
    }

    void BindRewards(List<Reward> rewards, Tooltip tooltip)
    {
        bool usesChest = rewards.Count > m_rewardItems.Count;
        m_chestRoot.Owner.SetActive(usesChest);
        m_chestRoot.Bind(usesChest ? tooltip : null, usesChest ? rewards : null);
        m_rewardsRoot.SetActive(true);
        m_rewardsRoot.LocalScale = new Vector3(MathF.Min(1, TilesAtFullSize / Math.Max(1, rewards.Count)));
        foreach (var (index, tile) in m_rewardItems.Index())
        {
            tile.Owner.SetActive(!usesChest && index < rewards.Count);
            if (tile.Owner.ActiveSelf) tile.SetData(rewards[index]);
        }
    }

    void ApplyState(StepOfferEntryState state, bool isAd)
    {
        bool isActive = state == StepOfferEntryState.Active, isLocked = state == StepOfferEntryState.Locked;
        m_button.Owner.SetActive(isActive && !isAd);
        m_adButton.Owner.SetActive(isActive && isAd);
        m_lockedButton.Owner.SetActive(isLocked);
        m_lockedAdIcon.SetActive(isAd);
        m_tick.SetActive(state == StepOfferEntryState.Claimed);
        m_activeHighlight.SetActive(!isLocked);
        int count = m_lockedVariants.Count;
        for (int i = 0; i < count; i++) m_lockedVariants[i].SetActive(isLocked && i == (Index - 1 + count) % count);
    }

    void PlayStateChangeBounce()
    {
        m_stateChangeParticle.Play();
        m_stateChangeFeedback?.Play();
        m_bounceContainer.LocalScale = new Vector3(m_bouncePeakScale);
        m_bounceTween = m_bounceContainer.JTScale(Vector3.One, m_bounceDuration, m_bounceEase);
    }

    void KillTweens()
    {
        m_buttonShrinkTween.Kill();
        m_tickScaleTween.Kill();
        m_bounceTween.Kill();
    }
}
