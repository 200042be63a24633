using Core.UI;
using Engine.UI;
using Foundation.Feedbacks;
using Foundation.Tweening;

namespace Core.LiveOps.RoadRunner;

/// <summary>The ring around the menu button, with the chest that it leads to. After a win it climbs, step by step.</summary>
public sealed class RoadRunnerEventProgressAnimator : Component
{
    [Authored] Image m_ring = null!, m_rewardIcon = null!;
    [Authored] RoadRunnerChests m_chests = null!;
    [Authored] RewardHitFeedback m_stepCompletedHit = null!;
    [Authored] Feedback? m_stepCompletedFeedback;

    /// <summary>Of a whole ring: the first of a climb, and each further one.</summary>
    [Authored] float m_startStepDurationMax = 1.5f, m_stepDurationMin = 0.5f;
    [Authored] float m_stepCompletedHoldDuration = 0.45f;

    TweenHandle m_fill;
    int m_playToken;

    public bool IsPlaying { get; private set; }

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    public override void OnUpdate()
    {
        if (!IsPlaying && RoadRunnerEventController.HasInstance) Snap(Run.Unseen.CollectFrom ?? Run.Progress);
    }

    public override void OnDisable()
    {
        (IsPlaying, m_playToken) = (false, m_playToken + 1);
        m_fill.Kill();
    }

    public async Promise ClimbAsync(RoadRunnerProgress from)
    {
        var (token, ladder, target, duration) = (++m_playToken, Run.Ladder, Run.Progress, m_startStepDurationMax);
        IsPlaying = true;
        for (var at = from; at.Step <= target.Step && ladder.HasStep(at.Step); at = new(at.Step + 1, 0))
        {
            Snap(at);
            float fill = ladder.FillOf(at.Step, target);
            m_fill = m_ring.JTFillAmount(fill, duration * MathF.Abs(fill - m_ring.FillAmount), JTEase.OutQuad);
            await m_fill;
            if (token != m_playToken) return;
            if (fill < 1) break;

            m_stepCompletedHit.PlayHit();
            m_stepCompletedFeedback?.Play();
            await Promise.Wait(m_stepCompletedHoldDuration);
            if (token != m_playToken) return;
            duration = m_stepDurationMin;
        }

        IsPlaying = false;
    }

    void Snap(RoadRunnerProgress at)
    {
        var ladder = Run.Ladder;
        if (ladder.StepCount == 0) return;
        int step = Math.Clamp(at.Step, 0, ladder.StepCount - 1);
        m_ring.FillAmount = ladder.FillOf(step, at);
        m_rewardIcon.Sprite = m_chests.Of(ladder.Steps[step].Chest, isOpen: at.Step > step);
    }
}
