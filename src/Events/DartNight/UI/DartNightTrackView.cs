using Core.Economy;
using Core.UI;
using DorvoBrumo.Backend.Save;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DartNight;

/// <summary>
/// The score, and the progress towards the next reward. Darts that were won since the last look run up the bar step by step.
/// </summary>
public sealed class DartNightTrackView : Component, IPlayerSaveReloadable
{
    [Authored] Text m_scoreText = null!;
    [Authored] SizeDeltaProgressBar m_progressBar = null!;
    [Authored] UIRewardItem m_stepReward = null!;
    [Authored] SceneObject m_progressCompletedView = null!;
    [Authored] RewardHitFeedback m_stepHit = null!;
    [Authored] Feedback? m_stepFeedback;

    /// <summary>Null before the first look.</summary>
    int? m_shownScore;

    int m_animGeneration;

    public bool IsAnimating { get; private set; }

    public void OnPlayerSaveReset() => m_shownScore = null;

    public void Show(DartNightTrack track, int score)
    {
        int from = m_shownScore ?? score;
        if (IsAnimating && from == score) return;
        (m_shownScore, IsAnimating) = (score, false);
        m_animGeneration++;
        if (from < Math.Min(score, track.MaxProgress)) AnimateProgressAsync(track, from, score).Forget();
        else Paint(track, score);
    }

    void Paint(DartNightTrack track, int score)
    {
        var step = track.GetStep(score);
        bool showsReward = track.HasNextStep(score) && step.Rewards.Count > 0;
        m_progressCompletedView.SetActive(!track.HasNextStep(score));
        m_stepReward.Owner.SetActive(showsReward);
        if (showsReward) m_stepReward.SetData(step.Rewards[0], variant: IconVariant.Small);
        Fill(step, score, animated: false);
    }

    void Fill(DartNightStep step, int score, bool animated)
    {
        int inside = Math.Clamp(score - step.StartProgress, 0, step.Requirement);
        m_scoreText.Value = $"{score}";
        m_progressBar.SetMaxProgress(step.Requirement);
        m_progressBar.SetProgress((float)inside / step.Requirement, inside, animated);
    }

    async Promise AnimateProgressAsync(DartNightTrack track, int current, int target)
    {
        int generation = m_animGeneration;
        IsAnimating = true;
        Paint(track, current);
        while (current < target && track.GetStep(current) is var step && current < step.TargetProgress)
        {
            current = Math.Min(target, step.TargetProgress);
            Fill(step, current, animated: true);
            await Promise.Wait(m_progressBar.ProgressDuration);
            if (this == null || generation != m_animGeneration) return;
            if (!Owner.IsActive) break;
            if (current < step.TargetProgress) continue;
            m_stepHit.PlayHit();
            m_stepFeedback?.Play();
            Paint(track, current);
        }

        Paint(track, target);
        IsAnimating = false;
    }
}
