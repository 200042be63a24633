#pragma warning disable CS0067, CS0414 // Not all of the attempt is built yet.
namespace Core.Gameplay;

/// <summary>Measures the attempt.</summary>
public sealed partial class LevelController
{
    /// <summary>A stage has started, so toys that fall decide something.</summary>
    bool m_stagePlayStarted;

    /// <summary>The stage in play can be played from now on.</summary>
    void StartCurrentStage() => m_stagePlayStarted = true;

    void OnStagePreviewStarted() { }

    void OnStagePreviewFinished() { }

    void CaptureStageObstacleCounts(Level level, int firstStageCount) { }
}
