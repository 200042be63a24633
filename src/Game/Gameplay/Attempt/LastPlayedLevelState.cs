namespace Core.Gameplay;

/// <summary>How the last attempt ended.</summary>
public enum LastPlayedLevelState
{
    Win = 0,
    Lose = 1,
    Unknown = 2,
}
