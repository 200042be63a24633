namespace Core.Gameplay.UI;

/// <summary>From where balls fly into the counter.</summary>
public enum MovesIconFlightSource
{
    AddMoves = 0,
    WinStreak = 1,
}
