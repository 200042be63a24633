using System.Numerics;
using Core.Economy;
using Core.UI;
using Engine.Animation;
using Foundation.Feedbacks;

namespace Core.LiveOps.StepOffer;

/// <summary>After a claim: the diver jumps, the rewards rise, the top rung goes and the others move up.</summary>
public sealed partial class StepOfferScreen
{
    readonly List<TweenHandle> m_runningTweens = [];

    [Authored] Animator m_animator = null!;
    [Authored] string m_climbAnimationState = "Stepoffer_Climb";
    [Authored] float m_climbActionEndNormalizedTime = 0.6f;
    [Authored] float m_postClaimDelaySeconds = 0.6f, m_finalClaimDelaySeconds = 1;
    [Authored] float m_collapseDuration = 0.15f, m_shiftDuration = 0.25f, m_appearDuration = 0.2f;
    [Authored] JTEase m_collapseEase = JTEase.InBack, m_shiftEase = JTEase.OutQuad, m_appearEase = JTEase.OutBack;
    [Authored] RewardCopies m_rewardCopies = null!;
    [Authored] Feedback? m_claimFeedback;

    async Promise PerformClaimSequenceAsync(int claimedStepIndex)
    {
        using var block = UIInputBlocker.Instance.Block();
        var (showing, head) = (Showing, m_entryPool[0]);
        TriggerClimbAnimation();
        head.PlayClaimVisuals();
        m_claimFeedback?.Play();
        m_rewardCopies.Play(Reward.ToRewards(Feature.GetStepRewards(claimedStepIndex)), head.RewardAnchor);
        await Promise.Wait(m_postClaimDelaySeconds);
        if (IsStillShowing(showing)) await PlayCollapseAndShiftAsync();
        if (IsStillShowing(showing)) await RefillAsync(claimedStepIndex + 1);

        // A video that ran past the offer's end was its last; free steps stay to be taken.
        bool isOver = Feature.AreAllStepsClaimed()
            || (Feature.IsEnded && Feature.GetStepKind(claimedStepIndex) == StepOfferRewardKind.Ad);
        if (!isOver) return;
        await Promise.Wait(m_finalClaimDelaySeconds);
        Feature.TryFinalizeOffer();
        if (IsStillShowing(showing)) OnCloseClicked();
    }

    void TriggerClimbAnimation()
    {
        int hash = Animator.HashOf(m_climbAnimationState);
        if (m_animator.GetState() is var state && state.NameHash == hash && state.NormalizedTime < m_climbActionEndNormalizedTime)
            Log.Error("[StepOfferScreen] climb animation's action part is still playing.");
        m_animator.Play(hash);
    }

    Promise PlayCollapseAndShiftAsync()
    {
        List<Promise> parts = [Track(m_entryPool[0].Owner.JTScale(Vector3.Zero, m_collapseDuration, m_collapseEase))];
        for (int slot = 1; slot < m_entryPool.Count && m_entryPool[slot].Owner.ActiveSelf; slot++)
        {
            m_entryPool[slot].Owner.SetParent(m_slotAnchors[slot - 1], keepWorldPlace: true);
            parts.Add(Track(m_entryPool[slot].Rect.JTAnchoredPos(Vector2.Zero, m_shiftDuration, m_shiftEase)));
        }

        return Promise.WhenAll(parts);
    }

    /// <summary>The entry that has gone from the top comes back at the foot, if there is a step for it.</summary>
    Promise RefillAsync(int firstStep)
    {
        var entry = m_entryPool[0];
        entry.Owner.SetActive(false);
        m_entryPool.RemoveAt(0);
        m_entryPool.Add(entry);
        m_runningTweens.Clear();
        BindEntries(firstStep);
        if (!entry.Owner.ActiveSelf) return Promise.Resolved();
        entry.Owner.LocalScale = Vector3.Zero;
        return Track(entry.Owner.JTScale(Vector3.One, m_appearDuration, m_appearEase));
    }

    Promise Track(TweenHandle tween)
    {
        m_runningTweens.Add(tween);
        return tween.ToPromise();
    }

    void KillRunningTweens()
    {
        foreach (var tween in m_runningTweens.ToArray()) tween.Kill();
        m_runningTweens.Clear();
    }
}
