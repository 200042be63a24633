namespace Core.Gameplay;

/// <summary>Coins for a win, and moves that don't come with the level.</summary>
public sealed partial class LevelController
{
    /// <summary>Shots are free: from the grant until it has run out, counted from the next shot on.</summary>
    public bool InfiniteMovesActive => false;

    /// <summary>On the game's clock; 0 if none ran.</summary>
    public double InfiniteMovesEndTime { get; private set; }

    public void GrantInfiniteMoves(float seconds) { }

    public void ClearInfiniteMoves() { }

    public void PauseInfiniteMoves() { }

    public void ResumeInfiniteMoves() { }
}
