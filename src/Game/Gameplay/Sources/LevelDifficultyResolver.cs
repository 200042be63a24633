namespace Core.Gameplay;

/// <summary>What the menu shows of a level before it is played.</summary>
public static class LevelDifficultyResolver
{
    public static LevelDifficulty Resolve(int level) => Load(level)?.Difficulty ?? LevelDifficulty.Normal;

    /// <summary>The difficulty whose arena the level uses.</summary>
    public static LevelDifficulty ResolveArena(int level) =>
        Load(level) is { } data ? data.Arena.ArenaDifficulty(data.Difficulty) : LevelDifficulty.Normal;

    public static int ResolveBackgroundIndex(int level) => Load(level)?.BackgroundIndex ?? -1;

    static LevelData? Load(int level) =>
        LevelProgression.Resolve(level, out var resolution)
            ? LevelLoaderService.LoadData(resolution.Collection, resolution.Index)
            : null;
}
