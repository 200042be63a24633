using Core.UI;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Measures the attempt's play time, without time spent in the background or under a screen.</summary>
sealed class AttemptClock
{
    double m_playTimeMs, m_previewTimeMs;

    /// <summary>Total time behind other windows since the program started.</summary>
    double m_backgroundSeconds;

    /// <summary>Below 0 while the window has the focus.</summary>
    double m_pausedAt = App.HasFocus ? -1 : Time.SinceStart;

    double m_lastClockTick = -1;
    double m_loadStartedAt = -1;
    double m_levelStartedAt;

    public LevelPhase Phase { get; private set; }

    public StagePreviewStatus PreviewStatus { get; private set; }

    public long PlayTimeMs => ToMs(m_playTimeMs);

    public long PreviewTimeMs => ToMs(m_previewTimeMs);

    /// <summary>From the start of the load until the level could be shown; below 0 until then.</summary>
    public long LoadLatencyMs { get; private set; } = -1;

    /// <summary>From the attempt's start; below 0 until the first shot.</summary>
    public long FirstShotLatencyMs { get; private set; } = -1;

    /// <summary>In milliseconds.</summary>
    public double ForegroundNow()
    {
        double now = Time.SinceStart, paused = m_pausedAt >= 0 ? now - m_pausedAt : 0;
        return (now - m_backgroundSeconds - paused) * 1000;
    }

    public static long ToMs(double ms) => ms <= 0 ? 0 : (long)Math.Round(ms);

    public void BeginLoad() => m_loadStartedAt = ForegroundNow();

    public void Reset()
    {
        LoadLatencyMs = FirstShotLatencyMs = -1;
        m_playTimeMs = m_previewTimeMs = 0;
        (Phase, PreviewStatus) = (LevelPhase.Setup, StagePreviewStatus.NotShown);
    }

    public void BeginAttempt() => m_levelStartedAt = m_lastClockTick = ForegroundNow();

    public void CountShot()
    {
        if (FirstShotLatencyMs < 0) FirstShotLatencyMs = ToMs(ForegroundNow() - m_levelStartedAt);
    }

    public void OnFocus(bool hasFocus)
    {
        if (!hasFocus && m_pausedAt < 0) m_pausedAt = Time.SinceStart;
        else if (hasFocus && m_pausedAt >= 0)
        {
            m_backgroundSeconds += Time.SinceStart - m_pausedAt;
            m_pausedAt = -1;
        }
    }

    public void TickAttemptClock()
    {
        double now = ForegroundNow(), passed = m_lastClockTick >= 0 ? now - m_lastClockTick : 0;
        m_lastClockTick = now;
        if (passed <= 0 || m_pausedAt >= 0 || string.IsNullOrEmpty(CurrentAttempt.Id)) return;
        if (PreviewStatus == StagePreviewStatus.Running) m_previewTimeMs += passed;
        else if (Phase == LevelPhase.Gameplay && !IsPlayCovered()) m_playTimeMs += passed;
    }

    static bool IsPlayCovered()
    {
        if (TutorialController.Instance != null && TutorialController.Instance.isTutorialActive) return true;
        var ui = UIController.Instance;
        if (ui == null) return false;
        return ui.IsAnyBlockingUIShown || ui.FullScreenProgress.IsShown;
    }

    public void EnterPhase(LevelPhase phase)
    {
        TickAttemptClock();
        Phase = phase;
    }

    public void OnStagePreviewStarted()
    {
        EnterPhase(LevelPhase.Preview);
        PreviewStatus = StagePreviewStatus.Running;
    }

    public void OnStagePreviewFinished()
    {
        TickAttemptClock();
        if (PreviewStatus == StagePreviewStatus.Running) PreviewStatus = StagePreviewStatus.Completed;
        if (Phase == LevelPhase.Preview) Phase = LevelPhase.Setup;
    }

    public void MarkLevelReadyToShow()
    {
        if (m_loadStartedAt >= 0) LoadLatencyMs = ToMs(ForegroundNow() - m_loadStartedAt);
    }
}
