#pragma warning disable CS0067 // The stages don't change yet.
using System.Collections;
using Engine.Loop;
using Engine.Objects;

namespace Core.Gameplay;

/// <summary>The train of stages: set up at the load, moved on when a stage is cleared.</summary>
public sealed partial class LevelController
{
    /// <summary>The stage in play, counted from 0.</summary>
    int m_stageIndex;

    Routine? m_stageTransition;

    /// <summary>The level whose preview is prepared or runs.</summary>
    Level? m_stagePreviewLevel;

    bool m_stagePreviewPrepared;

    /// <summary>The stage now in play and the number of stages.</summary>
    public event Action<int, int>? StageChanged;

    /// <summary>The stage shown by the preview and the number of stages.</summary>
    public event Action<int, int>? StagePreviewed;

    public bool IsStageTransitionRunning => m_stageTransition != null;

    public bool IsStagePreviewRunning => m_stagePreviewPrepared && m_stagePreviewLevel != null && m_stagePreviewLevel == m_currentLevel;

    /// <summary>Starts at the first stage and counts the level's toys.</summary>
    void BeginStages(Level level)
    {
        m_stagePreviewLevel = null;
        m_stagePreviewPrepared = false;
        m_stageIndex = 0;
        m_obstacles = level.StageRoot(0).GetAllBelow<Obstacle>();
        CaptureStageObstacleCounts(level, m_obstacles.Count);
        m_totalObstacles = m_obstacles.Count + level.CountFixedObstacles();
        for (int i = 1; i < level.StageCount; i++) m_totalObstacles += Core.Gameplay.Level.CountObstacles(level.StageRoot(i));
    }

    /// <summary>Lines the stages up and chains them.</summary>
    void SetUpStageTrain(Level? level) { }

    Promise ParkNextStageAsync(Level level) => Promise.Resolved();

    bool ShouldPreviewStages(Level? level) => false;

    void PrepareStagePreview(Level level) { }

    Promise RunStagePreviewAsync(Level level) => Promise.Resolved();

    IEnumerator RunStageTransition()
    {
        m_stageTransition = null;
        yield break;
    }

    /// <summary>Called when a transition is cancelled: lets go of what it holds and forgets the preview.</summary>
    void ForgetStageMotion()
    {
        m_stagePreviewLevel = null;
        m_stagePreviewPrepared = false;
    }

    /// <summary>A toy of the stage in play touched another stage: it left the table.</summary>
    public bool IsOnOtherStage(SceneObject obstacle, SceneObject other) => false;
}
