using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>The public state of the attempt.</summary>
public sealed partial class LevelController
{
    /// <summary>The player's level.</summary>
    public int Level
    {
        get => m_currentLevelVariable != null ? m_currentLevelVariable.Value : 0;
        set { if (m_currentLevelVariable != null) m_currentLevelVariable.Value = value; }
    }

    public int Gold
    {
        get => m_goldVariable != null ? m_goldVariable.Value : 0;
        set { if (m_goldVariable != null) m_goldVariable.Value = value; }
    }

    public int MovesRemaining
    {
        get => m_remainingMovesVariable != null ? m_remainingMovesVariable.Value : 0;
        set { if (m_remainingMovesVariable != null) m_remainingMovesVariable.Value = value; }
    }

    /// <summary>As <see cref="MovesRemaining"/>, never set below 0.</summary>
    public int RemainingMoves
    {
        get => MovesRemaining;
        set => MovesRemaining = Math.Max(value, 0);
    }

    public AttemptState State =>
        m_success ? AttemptState.Won
        : m_fail ? AttemptState.Lost
        : m_failPending ? AttemptState.OutOfMoves
        : SessionId == null ? AttemptState.None
        : m_settleRoutine != null ? AttemptState.Settling
        : m_stagePlayStarted ? AttemptState.Playing
        : AttemptState.Loading;

    public Level? CurrentLevel => m_currentLevel;

    public LevelDifficulty CurrentDifficulty => m_currentLevel != null ? m_currentLevel.Difficulty : LevelDifficulty.Normal;

    public int StageCount => m_currentLevel != null ? m_currentLevel.StageCount : 1;

    /// <summary>Counted from 1.</summary>
    public int CurrentStage => m_stageIndex + 1;

    public bool HasNextStage => m_currentLevel != null && m_stageIndex + 1 < m_currentLevel.StageCount;

    public bool CurrentStageCleared => CurrentStageObstaclesLeft == 0;

    public int CurrentStageObstaclesLeft
    {
        get
        {
            int left = 0;
            foreach (var obstacle in m_obstacles)
            {
                if (obstacle != null && !obstacle.Completed) left++;
            }

            return left;
        }
    }

    public int LevelObstaclesLeft => Math.Max(m_totalObstacles - m_completedObstacles, 0);

    public SceneObject? CurrentStageRoot => m_currentLevel != null ? m_currentLevel.StageRoot(m_stageIndex) : null;

    public Camera? GameplayCamera => m_camera;

    /// <summary>The root below which the toys in play are found.</summary>
    public static SceneObject? ObstacleScope(Level? level)
    {
        if (level == null) return null;
        return Instance != null && Instance.m_currentLevel == level ? Instance.CurrentStageRoot : level.Owner;
    }
}
