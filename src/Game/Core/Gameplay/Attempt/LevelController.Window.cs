using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Fits the view anew when the window changes its shape.</summary>
public sealed partial class LevelController
{
    SceneObject? m_framedStage;

    /// <summary>The stage's bounds at its start: flying toys mustn't widen the view.</summary>
    Bounds? m_framedBounds;

    float m_framedAspect;

    void FollowWindow()
    {
        if (m_camera == null || m_currentLevel == null || State == AttemptState.None) return;
        if (m_framedAspect == 0) m_framedAspect = m_camera.Aspect;

        // A preview or transition controls the field of view itself.
        if (IsStagePreviewRunning || IsStageTransitionRunning) return;
        var stage = m_currentLevel.StageRoot(m_stageIndex);
        if (stage != m_framedStage) (m_framedStage, m_framedBounds) = (stage, StageBounds(stage));
        if (m_camera.Aspect == m_framedAspect) return;
        m_framedAspect = m_camera.Aspect;
        ApplyFov(FitFov(m_framedBounds, m_camera.FieldOfView));
    }
}
