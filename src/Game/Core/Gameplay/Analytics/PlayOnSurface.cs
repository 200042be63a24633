namespace Core.Gameplay;

/// <summary>What offers the player to go on.</summary>
public enum PlayOnSurface
{
    AddMoves = 0,
    EventWarning = 1,
}
