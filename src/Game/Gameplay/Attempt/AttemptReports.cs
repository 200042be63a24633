using System.Collections;
using System.Globalization;
using Core.Boosters;
using Core.Stats;
using DorvoBrumo.Ads;
using DorvoBrumo.Retention;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Counts what the player does, and reports where an attempt and its stages begin and stop.</summary>
sealed class AttemptReports
{
    const float FirstShotMarkerDelay = 0.5f;

    /// <summary>Reported where a win streak with rewards of its own would be.</summary>
    const int NoWinStreak = -1;

    readonly LevelController m_level;
    readonly LevelStages m_stages;

    /// <summary>The attempt so far. Play time and boosters are those of its last stop.</summary>
    readonly LevelPlayCounters m_played = new();

    /// <summary>The part of the present stage, at the last stop.</summary>
    readonly LevelPlayCounters m_stagePlayed = new();

    StageRecord[] m_stageRecords = [new()];

    /// <summary>There are several stages, so each is reported.</summary>
    bool m_stageEvents;

    int m_attemptNumber = -1;
    int m_stagesCleared;

    /// <summary>The number of stops in this attempt.</summary>
    int m_endSeq;

    bool m_moveInProgress;
    bool m_currentMoveHitObstacle;

    public AttemptReports(LevelController level, LevelStages stages) =>
        (m_level, m_stages, PlayOn) = (level, stages, new PlayOnReports(this));

    public AttemptClock Clock { get; } = new();

    public PlayOnReports PlayOn { get; }

    /// <summary>The attempt is at a numbered level, so it is reported to analytics.</summary>
    public bool IsReported { get; private set; }

    StageRecord CurrentStageRecord => m_stageRecords[Math.Clamp(m_stages.Index, 0, m_stageRecords.Length - 1)];

    public LevelAttemptRef AttemptRef => new(
        CurrentAttempt.Id, m_level.LevelNumber, (int)m_level.CurrentDifficulty, m_attemptNumber, m_level.StageCount,
        m_level.CurrentLevel != null ? m_level.CurrentLevel.ContentHash : null);

    static int RawWinStreakForAnalytics => StatsService.Instance.RawWinStreak;

    /// <summary>Counts anew, for a level that has just been built.</summary>
    public void ResetMovesAnalytics()
    {
        PlayOn.ResetContinues();
        Clock.Reset();
        m_stageRecords = Array.ConvertAll(m_stages.ObstacleCounts, static count => new StageRecord { ObstacleCount = count });
        m_played.Clear();
        m_stagesCleared = m_endSeq = 0;
        m_moveInProgress = m_currentMoveHitObstacle = IsReported = m_stageEvents = false;
        m_attemptNumber = -1;
        if (BoosterManager.Instance != null) BoosterManager.Instance.ResetAnalyticsCounters();
    }

    public void BeginAttemptAnalytics()
    {
        IsReported = m_level.LevelNumber >= 0;
        m_stageEvents = IsReported && m_level.StageCount > 1;
        m_attemptNumber = StatsService.Instance.AttemptNumber;
        Clock.BeginAttempt();
    }

    /// <summary>Called when the current stage becomes playable.</summary>
    public void StartCurrentStage()
    {
        Clock.EnterPhase(LevelPhase.Gameplay);
        var stage = CurrentStageRecord;
        if (!IsReported || stage.IsStarted) return;
        stage.IsStarted = true;
        if (m_stageEvents && !string.IsNullOrEmpty(CurrentAttempt.Id)) SendStageStart(stage);
    }

    /// <summary>A ball was shot.</summary>
    public void CountShot()
    {
        CloseMove();
        m_played.ShotsFired++;
        Clock.CountShot();
        (m_moveInProgress, m_currentMoveHitObstacle) = (true, false);
        if (m_played.ShotsFired == 1 && m_level.LevelNumber == 1 && IsReported) m_level.StartRoutine(MarkFirstShot());
    }

    public void CountMove() => m_played.MovesUsed++;

    public void CountHit() => m_currentMoveHitObstacle = true;

    void CloseMove()
    {
        if (m_moveInProgress && !m_currentMoveHitObstacle) m_played.NoDamageMoves++;
        m_moveInProgress = false;
    }

    /// <summary>Sends the retention marker for the player's first shot, after a delay.</summary>
    static IEnumerator MarkFirstShot()
    {
        yield return Wait.RealSeconds(FirstShotMarkerDelay);
        RetentionAnalyticsService.SendMarkerOnce(RetentionAnalyticsService.MarkerLevel1Attempt);
        AppLovinMaxService.TrackGameEvent(RetentionAnalyticsService.MarkerLevel1Attempt);
    }

    /// <summary>Completes the counters of the attempt and the stage.</summary>
    void TakeStopSnapshot()
    {
        CloseMove();
        var boosters = BoosterManager.Instance;
        if (boosters != null) boosters.SettlePendingUse();
        Clock.TickAttemptClock();
        m_played.PlayTimeMs = Clock.PlayTimeMs;
        for (int i = 0; i < LevelPlayCounters.BoosterCount; i++)
        {
            m_played.BoosterActivated[i] = boosters != null ? boosters.ActivatedCount(i) : 0;
            m_played.BoosterUsed[i] = boosters != null ? boosters.UsedCount(i) : 0;
            m_played.BoosterUsedUnlimited[i] = boosters != null ? boosters.UsedUnlimitedCount(i) : 0;
        }

        m_stagePlayed.SetDifference(m_played, CurrentStageRecord.Baseline);
    }

    public void SendLevelStart()
    {
        var boosters = BoosterManager.Instance;
        var unlimited = boosters != null ? boosters.UnlimitedPreLevelBoosters(m_level.Level) : null;
        TalvenAnalytics.SendEvent(new LevelStartAnalyticsEvent(
            AttemptRef, IsReported ? m_attemptNumber : null, m_level.CurrentLevel!.MoveCount,
            m_level.Origin, NoWinStreak, RawWinStreakForAnalytics, m_level.CurrentStage, m_stages.TotalObstacles,
            LevelStartAnalyticsEvent.UnlimitedBoosterItemsJson(unlimited)));
        TrackLevelEvent("level_start", m_level.LevelNumber);
    }

    public void TrackLevelEvent(string name, int level) => AppLovinMaxService.TrackGameEvent(
        name, "value", level.ToString(CultureInfo.InvariantCulture), "current_stage",
        m_level.CurrentStage.ToString(CultureInfo.InvariantCulture));

    void SendStageStart(StageRecord stage)
    {
        bool isFirst = m_stages.Index == 0;
        TalvenAnalytics.SendEvent(new LevelStageStartAnalyticsEvent(
            AttemptRef, m_level.CurrentStage, stage.ObstacleCount, m_stages.ObstaclesLeft, m_level.MovesRemaining,
            isFirst ? Clock.PreviewStatus : null, isFirst ? Clock.PreviewTimeMs : null));
    }

    public void SendStageCleared()
    {
        var stage = CurrentStageRecord;
        bool isOpen = stage.IsStarted && !stage.IsCleared && m_stages.Index + 1 < m_stageRecords.Length;
        if (!IsReported || string.IsNullOrEmpty(CurrentAttempt.Id) || !isOpen) return;
        TakeStopSnapshot();
        MarkCleared(stage);
        stage.EndSeq++;
        Clock.EnterPhase(LevelPhase.Transition);
        m_stageRecords[m_stages.Index + 1].Baseline.CopyFrom(m_played);
        if (m_stageEvents) SendStageEnd(stage, LevelEndReason.Success, null, 0);
    }

    public void SendLevelEnd(LevelEndReason reason)
    {
        bool isOutOfMoves = reason == LevelEndReason.OutOfMoves;
        if (m_level.LevelNumber < 0 || m_level.CurrentLevel == null || string.IsNullOrEmpty(CurrentAttempt.Id)) return;
        if (isOutOfMoves && PlayOn.IsStopOpen) return;
        var phase = Clock.Phase;
        TakeStopSnapshot();
        m_endSeq++;
        int stageObstaclesLeft = reason == LevelEndReason.Success ? 0 : m_stages.CurrentObstaclesLeft;
        EndOpenStage(reason, stageObstaclesLeft);
        TalvenAnalytics.SendEvent(new LevelEndAnalyticsEvent(DescribeEnd(reason, phase, stageObstaclesLeft)));
        PlayOn.IsStopOpen = isOutOfMoves;
        if (!isOutOfMoves) return;
        Clock.EnterPhase(LevelPhase.Recovery);
        PlayOn.OpenContinueOffer(new PlayOnStopRef(m_endSeq, m_level.CurrentStage, stageObstaclesLeft));
    }

    void EndOpenStage(LevelEndReason reason, int obstaclesLeft)
    {
        var stage = CurrentStageRecord;
        if (!IsReported || !stage.IsStarted || stage.IsCleared) return;
        stage.EndSeq++;
        if (reason == LevelEndReason.Success) MarkCleared(stage);
        if (m_stageEvents) SendStageEnd(stage, reason, m_endSeq, obstaclesLeft);
    }

    void MarkCleared(StageRecord stage)
    {
        stage.IsCleared = true;
        m_stagesCleared++;
    }

    void SendStageEnd(StageRecord stage, LevelEndReason reason, int? endSeq, int obstaclesLeft) =>
        TalvenAnalytics.SendEvent(new LevelStageEndAnalyticsEvent(
            AttemptRef, m_level.CurrentStage, stage.EndSeq, endSeq, reason, stage.ObstacleCount, obstaclesLeft,
            m_stages.ObstaclesLeft, m_level.MovesRemaining, m_stagePlayed, m_stagesCleared));

    LevelEndReport DescribeEnd(LevelEndReason reason, LevelPhase phase, int stageObstaclesLeft) => new()
    {
        Attempt = AttemptRef,
        Origin = m_level.Origin,
        Played = m_played,
        Reason = reason,
        MovesGiven = m_level.CurrentLevel!.MoveCount,
        MovesRemaining = m_level.MovesRemaining,
        ObstacleLeftCount = m_stages.ObstaclesLeft,
        AddMovesCount = PlayOn.AddMovesCount,
        MovesAdded = PlayOn.MovesAdded,
        PreAddMovesObstacleCounts = PlayOn.PreAddMovesObstacleCounts,
        WinStreak = NoWinStreak,
        WinStreakRaw = RawWinStreakForAnalytics + (reason == LevelEndReason.Success ? 1 : 0),
        CurrentStage = m_level.CurrentStage,
        EndSeq = m_endSeq,
        PlayOnCoinCount = PlayOn.AddMovesUsedThisAttempt,
        PlayOnRewardedCount = PlayOn.RewardedCount,
        PlayOnIapCount = PlayOn.IapCount,
        Fields = IsReported ? DescribeAttempt(phase, stageObstaclesLeft) : null,
    };

    LevelEndAttemptFields DescribeAttempt(LevelPhase phase, int stageObstaclesLeft) => new()
    {
        AttemptNumber = m_attemptNumber,
        StagesCleared = m_stagesCleared,
        ObstacleCount = m_stages.TotalObstacles,
        StageObstacleLeftCount = stageObstaclesLeft,
        MovesUsed = m_played.MovesUsed,
        ShotsFired = m_played.ShotsFired,
        PlayTimeMs = m_played.PlayTimeMs,
        Phase = phase,
        PreviewStatus = Clock.PreviewStatus,
        PreviewTimeMs = Clock.PreviewTimeMs,
        LoadLatencyMs = Clock.LoadLatencyMs,
        FirstShotLatencyMs = Clock.FirstShotLatencyMs,
    };
}

/// <summary>The analytics data of one stage.</summary>
sealed class StageRecord
{
    /// <summary>The number of toys at the stage's start.</summary>
    public int ObstacleCount { get; set; }

    /// <summary>The attempt's start was reported.</summary>
    public bool IsStarted { get; set; }

    public bool IsCleared { get; set; }

    /// <summary>How often the level stopped in it.</summary>
    public int EndSeq { get; set; }

    /// <summary>The attempt's counters when the stage began.</summary>
    public LevelPlayCounters Baseline { get; } = new();
}
