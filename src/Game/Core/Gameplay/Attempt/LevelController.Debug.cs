using Engine.Input;

namespace Core.Gameplay;

/// <summary>Debug commands that end or restart a level.</summary>
public sealed partial class LevelController
{
    public void DebugForceSuccess()
    {
        if (m_success || m_fail || m_failPending || SessionId == null) return;
        m_completedObstacles = m_totalObstacles;
        TriggerSuccess();
    }

    public void DebugForceFail()
    {
        if (m_success || m_fail) return;
        StopWaitingForEnd();
        if (BallController.Instance != null) BallController.Instance.SetEnabled(false);
        SendLevelEnd(LevelEndReason.OutOfMoves);
        OnAddMovesFailed();
    }

    public void DebugRestartLevel() => LoadLevelAsync(m_levelNumber).Forget();

    /// <summary>Without a menu there is no other way to play the level again.</summary>
    void RestartOnKey()
    {
        if (UIController.Instance == null && m_currentLevel != null && PlayerInput.WasPressed(Key.Y)) DebugRestartLevel();
    }
}
