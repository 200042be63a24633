using System.Collections;
using Core.Boosters;
using Core.Stats;
using DorvoBrumo.Ads;
using DorvoBrumo.Retention;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Counts what the player does, for the reports of the attempt and of each of its stages.</summary>
public sealed partial class LevelController
{
    const float FirstShotMarkerDelay = 0.5f;

    readonly LevelPlayCounters m_attemptSnapshot = new();
    readonly LevelPlayCounters m_stageSnapshot = new();

    StageRecord[] m_stageRecords = [new()];

    /// <summary>The attempt is at a numbered level, so it is reported to analytics.</summary>
    bool m_attemptAnalytics;

    /// <summary>There are several stages, so each is reported.</summary>
    bool m_stageEvents;

    int m_attemptNumber = -1;
    int m_stagesCleared;

    /// <summary>A stage has started: from now on what falls decides something.</summary>
    bool m_stagePlayStarted;

    int m_movesUsed;
    int m_shotsFired;

    /// <summary>Moves that brought nothing down.</summary>
    int m_noDamageMoves;

    bool m_moveInProgress;
    bool m_currentMoveHitObstacle;

    StageRecord CurrentStageRecord => m_stageRecords[Math.Clamp(m_stageIndex, 0, m_stageRecords.Length - 1)];

    LevelAttemptRef AttemptRef => new(SessionId, m_levelNumber, (int)CurrentDifficulty, m_attemptNumber, StageCount,
        m_currentLevel != null ? m_currentLevel.ContentHash : null);

    void CaptureStageObstacleCounts(Level level, int firstStageCount)
    {
        m_stageRecords = new StageRecord[level.StageCount];
        for (int i = 0; i < m_stageRecords.Length; i++)
        {
            int count = i == 0 ? firstStageCount : Core.Gameplay.Level.CountObstacles(level.StageRoot(i));
            m_stageRecords[i] = new StageRecord { ObstacleCount = count };
        }
    }

    void ResetMovesAnalytics()
    {
        ResetContinues();
        m_noDamageMoves = m_movesUsed = m_shotsFired = m_stagesCleared = m_endSeq = 0;
        m_moveInProgress = m_currentMoveHitObstacle = m_stagePlayStarted = m_attemptAnalytics = m_stageEvents = false;
        m_attemptNumber = -1;
        m_loadLatencyMs = m_firstShotLatencyMs = -1;
        m_playTimeMs = m_previewTimeMs = 0;
        m_phase = LevelPhase.Setup;
        m_previewStatus = StagePreviewStatus.NotShown;
        if (BoosterManager.Instance != null) BoosterManager.Instance.ResetAnalyticsCounters();
    }

    void BeginAttemptAnalytics()
    {
        m_attemptAnalytics = m_levelNumber >= 0;
        m_stageEvents = m_attemptAnalytics && StageCount > 1;
        m_attemptNumber = StatsService.HasInstance ? StatsService.Instance.AttemptNumber : -1;
        m_levelStartedAt = m_lastClockTick = ForegroundNow();
    }

    /// <summary>Called when the current stage becomes playable.</summary>
    void StartCurrentStage()
    {
        EnterPhase(LevelPhase.Gameplay);
        m_stagePlayStarted = true;
        var stage = CurrentStageRecord;
        if (!m_attemptAnalytics || stage.IsStarted) return;
        stage.IsStarted = true;
        if (m_stageEvents && !string.IsNullOrEmpty(SessionId)) SendStageStart(stage);
    }

    void CloseMove()
    {
        if (m_moveInProgress && !m_currentMoveHitObstacle) m_noDamageMoves++;
        m_moveInProgress = false;
    }

    void CountShot()
    {
        m_shotsFired++;
        if (m_firstShotLatencyMs < 0) m_firstShotLatencyMs = ToMs(ForegroundNow() - m_levelStartedAt);
        if (m_shotsFired == 1 && m_levelNumber == 1 && m_attemptAnalytics) StartRoutine(MarkFirstShot());
    }

    /// <summary>Sends the retention marker for the player's first shot, after a delay.</summary>
    static IEnumerator MarkFirstShot()
    {
        yield return Wait.RealSeconds(FirstShotMarkerDelay);
        RetentionAnalyticsService.SendMarkerOnce(RetentionAnalyticsService.MarkerLevel1Attempt);
        AppLovinMaxService.TrackGameEvent(RetentionAnalyticsService.MarkerLevel1Attempt);
    }

    /// <summary>Freezes the counters of the attempt and the stage.</summary>
    void TakeStopSnapshot()
    {
        CloseMove();
        var boosters = BoosterManager.Instance;
        if (boosters != null) boosters.SettlePendingUse();
        TickAttemptClock();
        var total = m_attemptSnapshot;
        (total.MovesUsed, total.ShotsFired, total.NoDamageMoves) = (m_movesUsed, m_shotsFired, m_noDamageMoves);
        total.PlayTimeMs = ToMs(m_playTimeMs);
        for (int i = 0; i < LevelPlayCounters.BoosterCount; i++)
        {
            total.BoosterActivated[i] = boosters != null ? boosters.ActivatedCount(i) : 0;
            total.BoosterUsed[i] = boosters != null ? boosters.UsedCount(i) : 0;
            total.BoosterUsedUnlimited[i] = boosters != null ? boosters.UsedUnlimitedCount(i) : 0;
        }

        m_stageSnapshot.SetDifference(total, CurrentStageRecord.Baseline);
    }
}
