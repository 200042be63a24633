using Core.Analytics;
using Core.Texts;
using Core.UI;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower in the menu: its stage, its time, and a ring that fills with the run's wins.</summary>
public sealed class TowerTrapEventButton : LiveOpsMenuButton<TowerTrapEventController>
{
    [Authored] CircularProgressBar m_ring = null!;
    [Authored] Text m_stageText = null!;
    [Authored] float m_winFillDuration = 0.45f, m_fillStartDelay = 0.15f;
    [Authored] Feedback? m_completedFeedback;

    (int Stage, int Wins) m_shown = (-1, -1);

    protected override long ShownRemainingMs => Feature.RetryCooldownRemainingMs is > 0 and var retry ? retry : Feature.RemainingMs;

    protected override string? Caption => Feature.HasPendingWin ? Loc.Get("common.claim")
        : Feature.CanJoin || (Feature.IsJoined && Feature.IsNextDayOpen) ? Loc.Get("tower_trap.start") : null;

    public override Promise PlayLevelWinCollectAsync()
    {
        if (Feature.PendingCollectProgress is not { } from) return Promise.Resolved();
        Refresh();
        Feature.PendingCollectProgress = null;
        if (!Feature.IsJoined || Feature.EndsInFall) return Promise.Resolved();
        m_shown.Wins = Feature.Progress;
        m_ring.SetProgress((float)m_shown.Wins / Feature.RequiredWins, m_shown.Wins, true, m_fillStartDelay, (m_shown.Wins - from) * m_winFillDuration);
        Get<IconAnimator>()!.PlayIconScaleAnimationYoyoAsync(1, 1.12f, 0.175f, JTEase.OutSine).Forget();
        if (Feature.HasPendingWin) m_completedFeedback?.Play();
        return Promise.Resolved();
    }

    protected override void OnRefreshed()
    {
        m_ring.Owner.SetActive(Feature.IsJoined);
        var now = (Stage: Math.Min(Feature.StageIndex + 1, Feature.Config.StageCount), Wins: Feature.PendingCollectProgress ?? Feature.Progress);
        if (now == m_shown) return;
        m_shown = now;
        m_stageText.Value = $"{now.Stage}/{Feature.Config.StageCount}";
        m_ring.SetProgress((float)now.Wins / Feature.RequiredWins, now.Wins, animated: false);
    }

    protected override void OnTapped()
    {
        if (!Feature.IsJoined) Hub.TowerTrapStartPopupUI.Show();
        else if (Feature.Outcome == null) Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Manual, OpenCause.Manual);
        else
        {
            LiveOpsSessionPhase.MarkPlayerResolve(TowerTrapEventController.QueueKey);
            MenuFlows.Enqueue<TowerTrapResolveSequence>();
        }
    }
}
