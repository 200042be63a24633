namespace Core.Gameplay;

/// <summary>What a level is dressed in. The first takes its looks from the difficulty.</summary>
public enum LevelArena
{
    Default = 0,
    Forest = 1,
    Water = 2,
    Desert = 3,
}
