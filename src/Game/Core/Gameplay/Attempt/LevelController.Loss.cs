/*
 * Handles the two answers to an out-of-moves stop. If moves were bought, the stop is closed,
 * physics resumes and the level moves on to the next stage, a win or another shot, whichever fits
 * what has fallen. If not, the loss is final: the world halts, lives, statistics and events are
 * told, and the fail screen or the menu follows. The success and fail flags keep a decided attempt
 * from being lost again.
 */
using Core.Events;
using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.Lives;
using Core.Stats;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;

namespace Core.Gameplay;

/// <summary>Out of moves: the player goes on with more, or the level is lost.</summary>
public sealed partial class LevelController
{
    /// <summary>The player continues. The moves have already been granted.</summary>
    void IEventHandler<MovesPurchasedEvent>.OnEventReceived(ref MovesPurchasedEvent evt)
    {
        // Comes before the stop is closed below, because the report is sent only while
        // m_outOfMovesStopOpen is true.
        SendPlayOnContinue(evt);
        if (m_outOfMovesStopOpen) EnterPhase(LevelPhase.Gameplay);
        m_outOfMovesStopOpen = m_failPending = false;
        ResumePhysicsAfterFail();
        CountContinue(evt);
        if (m_success) return;
        if (!m_fail && HasNextStage && CurrentStageCleared)
        {
            BeginStageTransition();
            return;
        }

        // The check for more than zero keeps a level without obstacles from winning at once, since
        // 0 >= 0 holds.
        if (!m_fail && m_totalObstacles > 0 && m_completedObstacles >= m_totalObstacles)
        {
            TriggerSuccess();
            return;
        }

        if (IsStageTransitionRunning) return;
        WakeObstaclePhysics();
        if (BallController.Instance == null) return;
        BallController.Instance.SetEnabled(true);
        BallController.Instance.ResetBall();
    }

    void IEventHandler<AddMovesFailedEvent>.OnEventReceived(ref AddMovesFailedEvent evt) => OnAddMovesFailed();

    void OnAddMovesFailed()
    {
        if (m_success || m_fail) return;
        // Set before the services are called, so a second failure event returns at the top and the
        // loss is counted once.
        m_fail = true;
        HaltObstaclePhysics();
        PausePhysicsForFail();
        if (LifeService.HasInstance) LifeService.Instance.OnLevelFailed();
        if (StatsService.HasInstance) StatsService.Instance.OnLevelFailed();
        EndWinsInARow();
        CountFails();
        MonetizationCounters.OnLevelFailed(Level);
        if (DartNightService.HasInstance) DartNightService.Instance.OnLevelFailed();
        bool endsEvent = ReportLossToTraps();
        if (DailyTaskService.HasInstance) DailyTaskService.Instance.DiscardInLevelCounters();
        RemoteLevels.ApplyPending();
        var showEnd = ShowLoss(endsEvent);
        if (AppLovinMaxService.HasInstance) AppLovinMaxService.Instance.OnLevelFailed(Level, CurrentDifficulty, showEnd);
        else showEnd();
        // Cleared last, so the calls above still run with the attempt's id in place.
        SessionId = null;
    }

    /// <summary>
    /// Counts losses in a row on the same level. Failing level 7 twice gives 1, then 2; failing
    /// level 8 next starts again at 1.
    /// </summary>
    void CountFails()
    {
        const string LastLevelKey = "last_failed_level", CountKey = "consecutive_fails";
        bool isSameLevel = Config.Get(LastLevelKey, 0) == Level;
        int count = isSameLevel ? Config.Get(CountKey, 0) + 1 : 1;
        Config.Set(LastLevelKey, Level, ConfigFlags.Synced);
        Config.Set(CountKey, count, ConfigFlags.Synced);
        Config.Set("notif_last_action_fail", 1);
    }

    /// <summary>
    /// Reports the loss to the elimination events. True if it knocks the player out of one, which the menu then shows.
    /// </summary>
    static bool ReportLossToTraps()
    {
        bool endsEvent = false;
        if (TroubleTrapEventController.HasInstance)
        {
            // Read before the loss is reported, since the report may change whether the player is
            // still in.
            endsEvent |= TroubleTrapEventController.Instance.IsJoined;
            TroubleTrapEventController.Instance.OnLevelFailed(FailCause.Fail);
        }

        if (TowerTrapEventController.HasInstance)
        {
            endsEvent |= TowerTrapEventController.Instance.IsRunAtStake;
            TowerTrapEventController.Instance.OnLevelFailed(FailCause.Fail);
        }

        return endsEvent;
    }

    /// <summary>Shows the loss, and returns the action to run after the interstitial ad.</summary>
    Action ShowLoss(bool endsEvent)
    {
        if (UIController.Instance == null)
        {
            m_log.Log("Level failed with no UIController (direct playtest): no fail UI to show — Y restarts the level.");
            return static () => { };
        }

        // The return to the menu waits for the ad, whereas the fail popup below is shown at once
        // and leaves nothing to do afterwards.
        if (endsEvent) return static () => { if (UIController.Instance != null) UIController.Instance.ReturnToMainMenu(); };
        UIController.Instance.ShowFailPopup(true);
        return static () => { };
    }
}
