using System.Collections;
using Core.Events;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>From the first shot until the attempt is decided.</summary>
public sealed partial class LevelController
{
    Routine? m_settleRoutine;

    /// <summary>Called once for each launched ball.</summary>
    /// <param name="freeShot">Takes no move.</param>
    public void NotifyMoveUsed(bool freeShot)
    {
        if (IsDecided) return;
        m_reports.CountShot();
        if (!InfiniteMovesActive)
        {
            if (!freeShot) SpendMove();
        }
        else if (m_infiniteMoves.IsPending || !IsStageTransitionRunning) m_infiniteMoves.OnShot();
    }

    /// <summary>Called once for each toy, when it is cleared.</summary>
    public void NotifyGroundHit(Obstacle? obstacle)
    {
        if (IsDecided) return;
        m_stages.CompletedObstacles++;
        m_reports.CountHit();
        var type = obstacle != null ? obstacle.Type : ObstacleType.None;
        LevelListeners.Tell(listener => listener.OnObstaclesCleared(type, 1));
        // What falls before a stage is in play, or while more moves are offered, decides nothing yet.
        if (State is AttemptState.Playing or AttemptState.Settling) EndStageIfDone();
    }

    /// <summary>The next stage has arrived: the player may shoot again, unless everything has been decided on the way.</summary>
    internal void OpenStage()
    {
        if (State != AttemptState.Loading)
        {
            ResumeInfiniteMoves();
            return;
        }

        StartCurrentStage();
        if (EndStageIfDone()) return;
        if (MovesRemaining <= 0 && !InfiniteMovesActive) BeginSettling();
        else LetShoot();
    }

    static void LetShoot()
    {
        if (BallController.Instance == null) return;
        BallController.Instance.SetEnabled(true);
        BallController.Instance.ResetBall();
    }

    void StartCurrentStage()
    {
        State = AttemptState.Playing;
        m_reports.StartCurrentStage();
    }

    void SpendMove()
    {
        MovesRemaining--;
        m_reports.CountMove();
        LevelListeners.Tell(static listener => listener.OnMoveUsed());
        if (MovesRemaining > 0) return;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        BeginSettling();
    }

    /// <summary>Moves on to the next stage or wins the level, if nothing is left to shoot at.</summary>
    bool EndStageIfDone()
    {
        if (!m_stages.IsDone) return false;
        if (!IsStageTransitionRunning) StageCleared?.Invoke(CurrentStage);
        if (HasNextStage) BeginStageTransition();
        else TriggerSuccess();
        return true;
    }

    void BeginStageTransition()
    {
        if (IsStageTransitionRunning) return;
        StopSettling();
        State = AttemptState.Loading;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        m_reports.SendStageCleared();
        PauseInfiniteMoves();
        m_transition.Begin();
    }

    void CancelStageTransition()
    {
        m_transition.Cancel();
        Gameplay.Level.ReleaseMotion();
        ResumeInfiniteMoves();
        m_preview.Forget();
        m_bodies.Forget();
    }

    /// <summary>The moves are spent. What still falls may win, so more are offered only once the world has come to rest.</summary>
    void BeginSettling()
    {
        StopSettling();
        State = AttemptState.Settling;
        m_settleRoutine = StartRoutine(WaitForSettleThenFail());
    }

    void StopSettling()
    {
        if (m_settleRoutine != null) m_settleRoutine.Stop();
        m_settleRoutine = null;
    }

    IEnumerator WaitForSettleThenFail()
    {
        float elapsed = 0, settledFor = 0;
        lastLevelState = LastPlayedLevelState.Lose;
        m_settling.Begin();
        while (elapsed < MaxSettleTime)
        {
            if (State != AttemptState.Settling) yield break;
            elapsed += Time.Delta;
            bool isSettled = elapsed >= MinSettleDelay && m_settling.AreObstaclesSettled(m_stages.Obstacles);
            settledFor = isSettled ? settledFor + Time.Delta : 0;
            if (settledFor >= SettleHoldTime) break;
            yield return null;
        }

        if (State == AttemptState.Settling) OfferMoreMoves();
    }

    void OfferMoreMoves()
    {
        State = AttemptState.OutOfMoves;
        m_reports.SendLevelEnd(LevelEndReason.OutOfMoves);
        StopWorld();
        if (UIController.Instance != null) UIController.Instance.ShowAddMoves(true);
        else
            Log.Warning(
                "[LevelController] Out of moves with no UIController (direct playtest): level stopped — Y restarts the level.");
    }

    /// <summary>The player continues. The moves have already been granted.</summary>
    void IEventHandler<MovesPurchasedEvent>.OnEventReceived(ref MovesPurchasedEvent evt)
    {
        m_reports.PlayOn.SendPlayOnContinue(evt);
        m_reports.PlayOn.CountContinue(evt, LevelObstaclesLeft);
        if (IsDecided) return;
        if (m_reports.PlayOn.IsStopOpen) m_reports.Clock.EnterPhase(LevelPhase.Gameplay);
        m_reports.PlayOn.IsStopOpen = false;
        m_physics.ResumePhysicsAfterFail();
        if (State == AttemptState.OutOfMoves) State = AttemptState.Playing;
        if (IsStageTransitionRunning || EndStageIfDone()) return;
        PhysicsHold.WakeObstaclePhysics(m_stages.Obstacles);
        LetShoot();
    }

    void StopWorld()
    {
        PhysicsHold.HaltObstaclePhysics(m_stages.Obstacles);
        m_physics.PausePhysicsForFail();
    }
}
