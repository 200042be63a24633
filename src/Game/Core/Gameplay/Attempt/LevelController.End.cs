using System.Collections;

namespace Core.Gameplay;

/// <summary>How an attempt ends, or goes on after all.</summary>
public sealed partial class LevelController
{
    void TriggerSuccess() { }

    void BeginStageTransition() { }

    void CancelStageTransition() { }

    /// <summary>The moves are spent: waits for the world to come to rest, then offers more.</summary>
    IEnumerator WaitForSettleThenFail() { yield break; }

    public void StopLevel() { }
}
