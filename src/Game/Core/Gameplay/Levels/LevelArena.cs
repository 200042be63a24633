namespace Core.Gameplay;

/// <summary>A level's arena. The first value picks it by difficulty.</summary>
public enum LevelArena
{
    Default = 0,
    Forest = 1,
    Water = 2,
    Desert = 3,
}
