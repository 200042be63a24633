using Core.LiveOps;

namespace Core.Gameplay;

/// <summary>
/// Hears what becomes of the player's levels. The service of an event only has to implement it; anybody else joins with
/// <see cref="LevelListeners.Add"/>.
/// </summary>
public interface ILevelListener
{
    /// <summary>After a loss the menu shows how this event ended, instead of the offer to try again.</summary>
    bool EndsWithLostLevel => false;

    /// <summary>The level begins to load.</summary>
    void OnLevelStarted(int level) { }

    /// <summary>A ball was shot that wasn't free.</summary>
    void OnMoveUsed() { }

    /// <param name="isUnlimited">It cost none of the player's boosters.</param>
    void OnBoosterUsed(bool isUnlimited) { }

    void OnObstaclesCleared(ObstacleType type, int count) { }

    /// <summary>Whatever is changed here is saved together with the win.</summary>
    void OnLevelWon(LevelWin win) { }

    /// <summary>
    /// The level was lost or given up, if only by closing the game: then this comes at the next start. Whatever is changed here is
    /// saved together with the loss.
    /// </summary>
    void OnLevelLost(FailCause cause) { }
}
