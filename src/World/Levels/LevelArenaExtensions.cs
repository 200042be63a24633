namespace Core.Gameplay;

public static class LevelArenaExtensions
{
    /// <summary>The difficulty that picks the looks of tables and background.</summary>
    public static LevelDifficulty ArenaDifficulty(this LevelArena arena, LevelDifficulty difficulty) => arena switch
    {
        LevelArena.Forest => LevelDifficulty.Normal,
        LevelArena.Water => LevelDifficulty.Hard,
        LevelArena.Desert => LevelDifficulty.SuperHard,
        _ => difficulty,
    };
}

/// <summary>A level's arena. The first value picks it by difficulty.</summary>
public enum LevelArena
{
    Default = 0,
    Forest = 1,
    Water = 2,
    Desert = 3,
}
