using Core.UI;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Measures the attempt's play time, without time spent in the background or under a screen.</summary>
public sealed partial class LevelController
{
    LevelPhase m_phase;
    StagePreviewStatus m_previewStatus;
    double m_playTimeMs;
    double m_previewTimeMs;

    /// <summary>Total time in the background since the program started.</summary>
    double m_backgroundSeconds;

    /// <summary>Below 0 while the program isn't paused.</summary>
    double m_pausedAt = -1;

    double m_lastClockTick = -1;
    double m_loadStartedAt = -1;
    long m_loadLatencyMs = -1;
    double m_levelStartedAt;
    long m_firstShotLatencyMs = -1;

    /// <summary>In milliseconds.</summary>
    double ForegroundNow()
    {
        double now = Time.SinceStart, paused = m_pausedAt >= 0 ? now - m_pausedAt : 0;
        return (now - m_backgroundSeconds - paused) * 1000;
    }

    static long ToMs(double ms) => ms <= 0 ? 0 : (long)Math.Round(ms);

    void CountBackgroundTime(bool isPaused)
    {
        if (isPaused && m_pausedAt < 0) m_pausedAt = Time.SinceStart;
        else if (!isPaused && m_pausedAt >= 0)
        {
            m_backgroundSeconds += Time.SinceStart - m_pausedAt;
            m_pausedAt = -1;
        }
    }

    void TickAttemptClock()
    {
        double now = ForegroundNow(), passed = m_lastClockTick >= 0 ? now - m_lastClockTick : 0;
        m_lastClockTick = now;
        if (passed <= 0 || m_pausedAt >= 0 || string.IsNullOrEmpty(SessionId)) return;
        if (m_previewStatus == StagePreviewStatus.Running) m_previewTimeMs += passed;
        else if (m_phase == LevelPhase.Gameplay && !IsPlayCovered()) m_playTimeMs += passed;
    }

    static bool IsPlayCovered()
    {
        if (TutorialController.Instance != null && TutorialController.Instance.isTutorialActive) return true;
        var ui = UIController.Instance;
        if (ui == null) return false;
        return ui.IsAnyBlockingUIShown || ui.FullScreenProgress.IsShown;
    }

    void EnterPhase(LevelPhase phase)
    {
        TickAttemptClock();
        m_phase = phase;
    }

    void OnStagePreviewStarted()
    {
        EnterPhase(LevelPhase.Preview);
        m_previewStatus = StagePreviewStatus.Running;
    }

    void OnStagePreviewFinished()
    {
        TickAttemptClock();
        if (m_previewStatus == StagePreviewStatus.Running) m_previewStatus = StagePreviewStatus.Completed;
        if (m_phase == LevelPhase.Preview) m_phase = LevelPhase.Setup;
    }

    void MarkLevelReadyToShow()
    {
        if (m_loadStartedAt >= 0) m_loadLatencyMs = ToMs(ForegroundNow() - m_loadStartedAt);
    }
}
