namespace Core.Gameplay;

/// <summary>The screen that offers to continue.</summary>
public enum PlayOnSurface
{
    AddMoves = 0,
    EventWarning = 1,
}
