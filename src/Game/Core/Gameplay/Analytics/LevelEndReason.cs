namespace Core.Gameplay;

/// <summary>Why a level stopped.</summary>
public enum LevelEndReason
{
    Success = 0,
    OutOfMoves = 1,
    Quit = 2,
}
