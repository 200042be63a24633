/*
 * Sends the analytics events for an attempt: its start, the start of each stage, and the stops of
 * both. A stop takes a snapshot and raises its counters before the events are built, so the events
 * of one stop agree. A cleared stage with another after it ends through SendStageCleared;
 * otherwise SendLevelEnd closes the open stage and then reports the attempt. Running out of moves
 * is a stop after which play may go on, so one attempt can send several ends, numbered by
 * m_endSeq.
 */
using Core.Boosters;
using Core.LiveOps.DorvoChoiceOffer;
using Core.Stats;

namespace Core.Gameplay;

/// <summary>Reports where an attempt and its stages begin and stop.</summary>
public sealed partial class LevelController
{
    /// <summary>The number of stops in this attempt.</summary>
    int m_endSeq;

    /// <summary>The win streak, or -1 while there is no such feature.</summary>
    int CurrentWinStreakForAnalytics =>
        !WinStreakFeature.Enabled ? -1 : m_winStreakVariable != null ? m_winStreakVariable.Value : 0;

    static int RawWinStreakForAnalytics => StatsService.HasInstance ? StatsService.Instance.RawWinStreak : 0;

    void SendLevelStart()
    {
        var boosters = BoosterManager.Instance;
        var unlimited = boosters != null ? boosters.UnlimitedPreLevelBoosters(Level) : null;
        // The attempt number is null unless m_attemptAnalytics is on.
        TalvenAnalytics.SendEvent(new LevelStartAnalyticsEvent(
            AttemptRef, m_attemptAnalytics ? m_attemptNumber : null, m_currentLevel!.MoveCount,
            m_origin, CurrentWinStreakForAnalytics, RawWinStreakForAnalytics, CurrentStage, m_totalObstacles,
            LevelStartAnalyticsEvent.UnlimitedBoosterItemsJson(unlimited)));
        TrackLevelEvent("level_start", m_levelNumber);
    }

    void SendStageStart(StageRecord stage)
    {
        bool isFirst = m_stageIndex == 0;
        // Only the first stage carries the preview's status and time; later stages send null for
        // both.
        TalvenAnalytics.SendEvent(new LevelStageStartAnalyticsEvent(
            AttemptRef, CurrentStage, stage.ObstacleCount, LevelObstaclesLeft, MovesRemaining,
            isFirst ? m_previewStatus : null, isFirst ? ToMs(m_previewTimeMs) : null));
    }

    void SendStageCleared()
    {
        var stage = CurrentStageRecord;
        // Another stage must follow: with three records, indexes 0 and 1 qualify, while index 2 is
        // left to EndOpenStage. This also keeps m_stageIndex + 1 inside the array below.
        bool isOpen = stage.IsStarted && !stage.IsCleared && m_stageIndex + 1 < m_stageRecords.Length;
        if (!m_attemptAnalytics || string.IsNullOrEmpty(SessionId) || !isOpen) return;
        TakeStopSnapshot();
        MarkCleared(stage);
        stage.EndSeq++;
        m_phase = LevelPhase.Transition;
        m_stageRecords[m_stageIndex + 1].Baseline.CopyFrom(m_attemptSnapshot);
        // The attempt goes on, so there is no attempt stop number to send.
        if (m_stageEvents) SendStageEnd(stage, LevelEndReason.Success, null, 0);
    }

    void SendLevelEnd(LevelEndReason reason)
    {
        bool isOutOfMoves = reason == LevelEndReason.OutOfMoves;
        if (m_levelNumber < 0 || m_currentLevel == null || string.IsNullOrEmpty(SessionId)) return;
        // While an out-of-moves stop is open, a second one sends nothing. Any other reason still
        // passes and gets the next number.
        if (isOutOfMoves && m_outOfMovesStopOpen) return;
        // Read before the calls below, so that the report names the phase in which the stop came.
        var phase = m_phase;
        TakeStopSnapshot();
        // Raised before both events are built, so the stage's end and the attempt's end carry the
        // same number.
        m_endSeq++;
        int stageObstaclesLeft = reason == LevelEndReason.Success ? 0 : CurrentStageObstaclesLeft;
        // Has to come before DescribeEnd: on success it raises m_stagesCleared, which the
        // attempt's report then reads.
        EndOpenStage(reason, stageObstaclesLeft);
        if (DorvoChoiceOfferService.HasInstance) DorvoChoiceOfferService.Instance.OnLevelEnded();
        TalvenAnalytics.SendEvent(new LevelEndAnalyticsEvent(DescribeEnd(reason, phase, stageObstaclesLeft)));
        // While this is true, RecordAppliedMovesGrant keeps an applied grant as the one the player
        // continued with.
        m_outOfMovesStopOpen = isOutOfMoves;
        if (isOutOfMoves) OpenContinueOffer(stageObstaclesLeft);
    }

    void EndOpenStage(LevelEndReason reason, int obstaclesLeft)
    {
        var stage = CurrentStageRecord;
        if (!m_attemptAnalytics || !stage.IsStarted || stage.IsCleared) return;
        // A stage that ran out of moves stays open, so it can stop again: out of moves and then
        // cleared raises this twice.
        stage.EndSeq++;
        if (reason == LevelEndReason.Success) MarkCleared(stage);
        if (m_stageEvents) SendStageEnd(stage, reason, m_endSeq, obstaclesLeft);
    }

    /// <summary>
    /// Both callers check IsCleared first, so a stage is counted once.
    /// </summary>
    void MarkCleared(StageRecord stage)
    {
        stage.IsCleared = true;
        m_stagesCleared++;
    }

    /// <summary>
    /// The stage number comes from the controller and not from the argument, so call this while
    /// that stage is still the current one.
    /// </summary>
    void SendStageEnd(StageRecord stage, LevelEndReason reason, int? endSeq, int obstaclesLeft) =>
        TalvenAnalytics.SendEvent(new LevelStageEndAnalyticsEvent(
            AttemptRef, CurrentStage, stage.EndSeq, endSeq, reason, stage.ObstacleCount, obstaclesLeft, LevelObstaclesLeft,
            MovesRemaining, m_stageSnapshot, m_stagesCleared));

    LevelEndReport DescribeEnd(LevelEndReason reason, LevelPhase phase, int stageObstaclesLeft) => new()
    {
        Attempt = AttemptRef,
        Origin = m_origin,
        Played = m_attemptSnapshot,
        Reason = reason,
        MovesGiven = m_currentLevel!.MoveCount,
        MovesRemaining = MovesRemaining,
        ObstacleLeftCount = LevelObstaclesLeft,
        AddMovesCount = m_addMovesCount,
        MovesAdded = m_movesAdded,
        PreAddMovesObstacleCounts = m_preAddMovesObstacleCounts,
        WinStreak = CurrentWinStreakForAnalytics,
        WinStreakRaw = RawWinStreakForAnalytics,
        CurrentStage = CurrentStage,
        EndSeq = m_endSeq,
        PlayOnCoinCount = AddMovesUsedThisAttempt,
        PlayOnRewardedCount = m_playOnRewardedCount,
        PlayOnIapCount = m_playOnIapCount,
        Fields = m_attemptAnalytics ? DescribeAttempt(phase, stageObstaclesLeft) : null,
    };

    LevelEndAttemptFields DescribeAttempt(LevelPhase phase, int stageObstaclesLeft) => new()
    {
        AttemptNumber = m_attemptNumber,
        StagesCleared = m_stagesCleared,
        ObstacleCount = m_totalObstacles,
        StageObstacleLeftCount = stageObstaclesLeft,
        MovesUsed = m_attemptSnapshot.MovesUsed,
        ShotsFired = m_attemptSnapshot.ShotsFired,
        PlayTimeMs = m_attemptSnapshot.PlayTimeMs,
        Phase = phase,
        PreviewStatus = m_previewStatus,
        PreviewTimeMs = ToMs(m_previewTimeMs),
        LoadLatencyMs = m_loadLatencyMs,
        FirstShotLatencyMs = m_firstShotLatencyMs,
    };
}
