namespace Core.Gameplay;

/// <summary>What the player is doing in a level.</summary>
public enum LevelPhase
{
    Setup = 0,
    Preview = 1,
    Transition = 2,
    Gameplay = 3,
    Recovery = 4,
}
