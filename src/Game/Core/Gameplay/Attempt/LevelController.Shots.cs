using System.Numerics;
using Core.LiveOps.DailyTask;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>What a shot costs and what it brings down.</summary>
public sealed partial class LevelController
{
    /// <summary>How much of an impact's strength is lost at <see cref="FeedbackMaxDist"/>.</summary>
    const float FarLoss = 0.8f;

    const float StrengthExponent = 0.75f;

    /// <summary>Called once for each launched ball.</summary>
    /// <param name="freeShot">Takes no move.</param>
    public void NotifyMoveUsed(bool freeShot)
    {
        if (m_success || m_fail) return;
        CloseMove();
        CountShot();
        m_moveInProgress = true;
        m_currentMoveHitObstacle = false;
        if (InfiniteMovesActive) RunInfiniteMoves();
        else if (!freeShot) SpendMove();
    }

    /// <summary>Called once for each toy, when it is cleared.</summary>
    public void NotifyGroundHit(Obstacle? obstacle)
    {
        if (m_success || m_fail) return;
        m_completedObstacles++;
        m_currentMoveHitObstacle = true;
        CountForDailyTasks(obstacle);
        if (!m_stagePlayStarted || m_failPending) return;
        if (HasNextStage)
        {
            if (CurrentStageCleared) BeginStageTransition();
        }
        else if (m_completedObstacles >= m_totalObstacles) TriggerSuccess();
    }

    /// <summary>The feedback strength of an impact, from 0 to 1, by its speed and its distance from the camera.</summary>
    public static float ImpactStrength(float speed, Vector3 source)
    {
        var controller = Instance;
        return controller != null ? controller.StrengthOf(speed, source) : 0;
    }

    float StrengthOf(float speed, Vector3 source)
    {
        if (!(speed >= FeedbackMinSpeed)) return 0;
        float strength = FeedbackMinStrength + (1 - FeedbackMinStrength) * Share(speed, FeedbackMinSpeed, FeedbackMaxSpeed);
        if (m_camera != null)
            strength *= 1 - FarLoss * Share(Vector3.Distance(m_camera.Owner.Position, source), FeedbackMinDist, FeedbackMaxDist);
        return MathF.Pow(strength, StrengthExponent);
    }

    static float Share(float value, float from, float to) => from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);

    void SpendMove()
    {
        MovesRemaining--;
        m_movesUsed++;
        if (DailyTaskService.HasInstance) DailyTaskService.Instance.AddInLevelCounter("move_used", 1);
        if (MovesRemaining > 0) return;
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        m_settleRoutine = StartRoutine(WaitForSettleThenFail());
    }

    static void CountForDailyTasks(Obstacle? obstacle)
    {
        if (!DailyTaskService.HasInstance) return;
        DailyTaskService.Instance.AddInLevelCounter("obstacle_demolished", 1);
        if (obstacle == null || obstacle.Type == ObstacleType.None) return;
        string? counter = DailyTaskCounters.ObstacleDemolishedOf(obstacle.Type.ToString());
        if (counter != null) DailyTaskService.Instance.AddInLevelCounter(counter, 1);
    }

    /// <summary>Every physics step: helps toys that are stuck in a table, and takes away those that left the board.</summary>
    void WatchObstacles()
    {
        if (m_currentLevel == null || m_success || m_fail) return;
        double rescueTime = TableRescueEnabled ? Time.PhysicsNow : double.MinValue;
        for (int i = 0; i < m_obstacles.Count && !m_success && !m_fail; i++)
        {
            var obstacle = m_obstacles[i];
            if (obstacle == null || obstacle.Completed) continue;
            if (rescueTime >= obstacle.TableCheckAt) obstacle.CheckStuckInTable();
            float height = obstacle.Owner.Position.Y;
            if (!(height < KillY)) continue;
            m_log.Log($"Culled '{obstacle.Owner.Name}' below KillY (y={height:F1} < {KillY:F1}): "
                + "it left the board without a floor or water contact.");
            obstacle.FallOff();
        }
    }
}
