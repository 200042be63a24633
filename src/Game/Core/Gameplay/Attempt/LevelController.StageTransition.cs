/*
 * Moves play from a cleared stage to the next one. RunStageTransition disables the ball, holds
 * briefly, then prepares, shows and ends the slide, with one StageMove carrying the distances,
 * fields of view and start places between these steps. The stage index and the toy list switch
 * before the slide, while bodies stay frozen until it ends. OpenStage then decides whether the
 * player shoots, the wait for rest starts again, or the stage is already cleared.
 */
using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>The stage is cleared: the train moves on until the next one stands in its place.</summary>
public sealed partial class LevelController
{
    Routine? m_stageTransition;

    /// <summary>The stage now in play and the number of stages.</summary>
    public event Action<int, int>? StageChanged;

    public bool IsStageTransitionRunning => m_stageTransition != null;

    IEnumerator RunStageTransition()
    {
        var level = m_currentLevel!;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        // A wait for rest left from the last move could otherwise offer more moves during the
        // slide.
        StopSettling();
        yield return HoldSeconds(StageSettings.ClearHold);

        var move = PrepareStageMove(level);
        // The woken stages get one frame before their bodies are frozen. The level may change
        // meanwhile, hence the check below.
        yield return null;
        if (m_currentLevel != level) yield break;
        BeginStageMove(level, move);
        for (float t = 0; t < move.Duration;)
        {
            // While physics is paused t stands still, so the slide later goes on from the same
            // place.
            if (!m_physicsPausedByFail) ShowStageMove(move, t += Time.Delta);
            yield return null;
        }

        EndStageMove(level, move);
        yield return HoldSeconds(StageSettings.SettleDelay);
        // Cleared before OpenStage, because that may begin another transition at once.
        m_stageTransition = null;
        if (m_currentLevel == level) OpenStage();
    }

    /// <summary>
    /// Activates the stages that will be visible, computes their travel, and switches to the next stage's toys.
    /// </summary>
    StageMove PrepareStageMove(Level level)
    {
        int from = m_stageIndex;
        bool isChained = m_stageTrain!.ChainAfter(from) != null;
        float fov = m_camera != null ? m_camera.FieldOfView : 0;
        // Lasts until the slower side is done: an exit of 0.8 s against a delay of 0.3 s and an
        // entry of 0.9 s gives 1.2 s.
        var move = new StageMove
        {
            From = from,
            Outgoing = level.StageRoot(from),
            Incoming = level.StageRoot(from + 1),
            IsChained = isChained,
            FovStart = fov,
            Duration = MathF.Max(StageSettings.ExitDuration, StageSettings.EnterDelay + StageSettings.EnterDuration),
        };
        if (isChained) MeasureTow(level, move);
        else MeasureDrive(level, move);

        // Needs the enter distance, so it follows the measuring.
        move.LastWaiting = LastStageInSight(level, from + 2, move.EnterDistance);
        WakeStages(level, from + 1, move.LastWaiting);
        // Toys cleared during the slide are counted, but NotifyGroundHit starts nothing for them;
        // OpenStage checks again afterwards.
        m_stagePlayStarted = false;
        m_stageIndex++;
        m_obstacles = move.Incoming.GetAllBelow<Obstacle>();
        StageDebris.DetachSimulatingObstacles(move.Outgoing, level.Owner);
        m_log.Log($"Stage {m_stageIndex}/{level.StageCount} cleared — sliding in stage {m_stageIndex + 1} "
            + $"({m_obstacles.Count} obstacles; {(isChained ? "chained" : "unchained")}, exit {move.ExitDistance:F1}, "
            + $"enter {move.EnterDistance:F1}, fov {move.FovStart:F1} -> {move.FovTarget:F1}).");
        return move;
    }

    /// <summary>Towing: both stages travel the distance that brings the next one into place.</summary>
    void MeasureTow(Level level, StageMove move)
    {
        var way = m_stageTrain!.Origin - move.Incoming.Position;
        move.ExitDistance = move.EnterDistance = Vector3.Dot(way, m_stageTrain.Right);
        ActivateStage(level, move.Incoming);
        // The bounds are shifted to where the stage will stand, so the view is fitted to its final
        // place.
        move.FovTarget = FitFov(StageBounds(move.Incoming)?.Moved(way), move.FovStart);
    }

    /// <summary>Driving: one stage leaves the screen, the other comes in from just outside.</summary>
    void MeasureDrive(Level level, StageMove move)
    {
        var train = m_stageTrain!;
        var away = StageTrain.ParkedSpacing * train.Right;
        // The stage is set well away from the origin while it is activated and measured; adding
        // the same offset to its bounds gives them as they will be at the origin.
        train.MoveFrom(move.From + 1, train.Origin - away);
        ActivateStage(level, move.Incoming);
        var incoming = StageBounds(move.Incoming)?.Moved(away);
        move.FovTarget = FitFov(incoming, move.FovStart);
        // The view changes during the slide, so both distances are taken at its widest, or a stage
        // could show at the edge.
        float widest = MathF.Max(move.FovStart, move.FovTarget);
        move.ExitDistance = OffscreenShift(StageBounds(move.Outgoing), 1, widest);
        move.EnterDistance = OffscreenShift(incoming, -1, widest);
        train.MoveFrom(move.From + 1, train.Origin - move.EnterDistance * train.Right);
    }

    void BeginStageMove(Level level, StageMove move)
    {
        StageDebris.LeaveGroundDebris(move.Outgoing, level.Owner);
        Core.Gameplay.Level.MotionHeld = true;
        // A parked stage is already frozen, and its list holds the bodies' former state. Freezing
        // it again would record them as kinematic, and ThawBodies would leave them so.
        if (m_parkedBodies.Remove(move.Incoming, out var parked)) m_frozenBodies.AddRange(parked);
        else FreezeBodies(move.Incoming, m_frozenBodies);
        ParkStages(level, move.From + 2, move.LastWaiting);
        CarryBodies(move.Outgoing);
        move.Places = m_stageTrain!.RememberPlaces();
        move.Travel = new float[level.StageCount];
    }

    void ShowStageMove(StageMove move, float t)
    {
        m_stageTrain!.Travel(move.From, t, move.Duration, move.ExitDistance, move.EnterDistance, move.Travel);
        m_stageTrain.PlaceMoved(move.Places, move.Travel);
        // The view follows the incoming stage: 6 of 12 units is a share of 0.5, so 60 to 50 gives
        // 55. Without a distance to travel it takes the target at once.
        float share = move.EnterDistance > 0 ? move.Travel[move.From + 1] / move.EnterDistance : 1;
        ApplyFov(move.FovStart + (move.FovTarget - move.FovStart) * share);
    }

    void EndStageMove(Level level, StageMove move)
    {
        // The last frame needn't land on the exact end, so the full distances are set: with From
        // at 1, stages 0 and 1 get the exit distance and later ones the enter distance.
        for (int i = 0; i < move.Travel.Length; i++) move.Travel[i] = i <= move.From ? move.ExitDistance : move.EnterDistance;
        m_stageTrain!.PlaceMoved(move.Places, move.Travel);
        move.Incoming.Position = m_stageTrain.Origin;
        ApplyFov(move.FovTarget);
        // Physics has to know the final places before the bodies are released there.
        Physics.SyncPlaces();
        Core.Gameplay.Level.MotionHeld = false;
        ThawBodies();
        m_stageTrain.Forget(move.From);
        ConfigureBottomDeadZone(level);
        StageChanged?.Invoke(m_stageIndex + 1, level.StageCount);
    }

    /// <summary>The player may shoot again, unless everything has been decided on the way.</summary>
    void OpenStage()
    {
        // Returns without enabling the ball.
        if (m_success || m_fail || m_failPending)
        {
            ResumeInfiniteMoves();
            return;
        }

        StartCurrentStage();
        // The stage may have lost its last toys while it slid in, when no hit could trigger this.
        if (CurrentStageCleared)
        {
            if (HasNextStage) BeginStageTransition();
            else if (m_completedObstacles >= m_totalObstacles) TriggerSuccess();
        }
        else if (MovesRemaining <= 0 && !InfiniteMovesActive)
        {
            // The transition stopped the earlier wait, so a player who arrives without moves needs
            // a new one.
            m_settleRoutine = StartRoutine(WaitForSettleThenFail());
        }
        else if (BallController.Instance != null)
        {
            BallController.Instance.SetEnabled(true);
            BallController.Instance.ResetBall();
        }
    }

    /// <summary>Resets all stage motion, when the level is removed or restarted.</summary>
    void ForgetStageMotion()
    {
        // The frozen bodies are only forgotten here, not thawed.
        m_stagePreviewLevel = null;
        m_stagePreviewPrepared = false;
        m_frozenBodies.Clear();
        m_parkedBodies.Clear();
    }
}
