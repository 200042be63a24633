using System.Collections;
using System.Globalization;
using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.Lives;
using Core.Stats;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Winning, quitting and abandoning a level. Losing is in a file of its own.</summary>
public sealed partial class LevelController
{
    const string SceneName = "Gameplay";

    Routine? m_successUiRoutine;

    /// <summary>The level is won and its scene is still loaded.</summary>
    public bool IsCelebrating => m_success && Scenes.IsLoaded(SceneName);

    /// <summary>The player is quitting. The confirmation popup updates the lives and the statistics.</summary>
    public void NotifyLevelQuit()
    {
        if (m_success || m_fail || m_currentLevel == null || SessionId == null) return;
        EndWinsInARow();
        if (TroubleTrapEventController.HasInstance) TroubleTrapEventController.Instance.OnLevelFailed(FailCause.Quit);
        if (TowerTrapEventController.HasInstance) TowerTrapEventController.Instance.OnLevelFailed(FailCause.Quit);
        SendLevelEnd(LevelEndReason.Quit);
        SessionId = null;
    }

    /// <summary>The level that was left stands still behind the screens.</summary>
    public void FreezeAfterQuit()
    {
        StopSettling();
        m_fail = m_failPending = true;
        lastLevelState = LastPlayedLevelState.Lose;
        NotifyEventsOfExit();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        HaltObstaclePhysics();
        PausePhysicsForFail();
    }

    /// <summary>Takes the level away.</summary>
    public void StopLevel()
    {
        m_loadNumber++;
        NotifyEventsOfExit();
        StopWaitingForEnd();
        CancelStageTransition();
        SessionId = null;
        m_failPending = m_success = m_fail = false;
        ResumePhysicsAfterFail();
        ClearEffects();
        if (BallController.Instance != null) BallController.Instance.ClearBalls();
        if (m_currentLevel != null) m_currentLevel.Owner.Destroy();
        m_currentLevel = null;
    }

    /// <summary>Discards the attempt without a result, because the player's progress is being replaced.</summary>
    public void AbandonForReset()
    {
        m_loadNumber++;
        SessionId = null;
        m_fail = m_failPending = true;
        StopWaitingForEnd();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
    }

    void TriggerSuccess()
    {
        m_success = true;
        lastLevelState = LastPlayedLevelState.Win;
        using (GlobalSave.BeginStep())
        {
            LifeService.Instance.OnLevelWon();
            StatsService.Instance.OnLevelWon();
            SendLevelEnd(LevelEndReason.Success);
            TrackLevelEvent("level_complete", Level);
            RecordWin();
            SessionId = null;
        }

        PlayerSaveService.Instance.OnLevelEnded();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        m_successUiRoutine = StartRoutine(ShowSuccessUiDelayed());
    }

    void RecordWin()
    {
        m_lastWin = new LevelWin
        {
            Level = Level,
            Difficulty = CurrentDifficulty,
            IsFirstTry = StatsService.Instance.AttemptNumber == 1 && m_addMovesCount == 0,
            AttemptId = SessionId!,
        };
        LevelWinLiveOps.ApplyWin(m_lastWin, m_rewardConfig);
        RewardGrantedThisWin = LastReward;
    }

    IEnumerator ShowSuccessUiDelayed()
    {
        yield return Wait.Seconds(SuccessUiDelay);
        if (UIController.Instance != null) UIController.Instance.ShowSuccessLogo();
        else m_log.Log("Level won with no UIController (direct playtest): no success screen to show.");
        m_successUiRoutine = null;
    }

    void BeginStageTransition()
    {
        if (IsStageTransitionRunning || !HasNextStage) return;
        SendStageCleared();
        PauseInfiniteMoves();
        m_stageTransition = StartRoutine(RunStageTransition());
    }

    void CancelStageTransition()
    {
        if (m_stageTransition != null) m_stageTransition.Stop();
        m_stageTransition = null;
        Core.Gameplay.Level.ReleaseMotion();
        ResumeInfiniteMoves();
        ForgetStageMotion();
    }

    void StopWaitingForEnd()
    {
        StopSettling();
        if (m_successUiRoutine != null) m_successUiRoutine.Stop();
        m_successUiRoutine = null;
    }

    static void NotifyEventsOfExit()
    {
        if (DartNightService.HasInstance) DartNightService.Instance.NotifyLevelExited();
        if (DailyTaskService.HasInstance) DailyTaskService.Instance.DiscardInLevelCounters();
    }

    void EndWinsInARow()
    {
        if (!RoadRunnerFeature.Enabled || m_consecutiveWinVariable == null) return;
        if (m_consecutiveWinVariable.Value != 0) m_consecutiveWinVariable.Value = 0;
    }

    void TrackLevelEvent(string name, int level) => AppLovinMaxService.TrackGameEvent(
        name, "value", level.ToString(CultureInfo.InvariantCulture), "current_stage",
        CurrentStage.ToString(CultureInfo.InvariantCulture));
}
