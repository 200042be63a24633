namespace Core.Gameplay;

/// <summary>From nothing to a level that can be played.</summary>
public sealed partial class LevelController
{
    /// <summary>The next gameplay scene to open loads the player's level at once.</summary>
    public static void QueueMenuEntryLoad() { }

    /// <param name="onReadyToReveal">Called when the level stands behind the loading screen.</param>
    public Promise LoadLevelAsync(int level, Action? onReadyToReveal = null) => Promise.Resolved();
}
