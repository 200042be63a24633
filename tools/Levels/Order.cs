using Core;
using Core.Gameplay;

namespace Levels;

/// <summary>A work item: one level for a worker.</summary>
/// <param name="Share">The fraction of the good player's plays that should be won.</param>
/// <param name="SpareBalls">Extra balls beyond what that fraction needs.</param>
sealed record Order(int Number, string Name, string Document, float Share, int SpareBalls)
{
    /// <summary>Nobody should lose these.</summary>
    public const int FirstLevels = 10;

    /// <summary>The rhythm of the game: easy first levels, and a generous one after each hard one.</summary>
    public static Order For(LevelSketch level, List<LevelSketch> all)
    {
        var (share, spare) = level.Data.Difficulty switch
        {
            LevelDifficulty.SuperHard => (0.37f, 0),
            LevelDifficulty.Hard => (0.58f, 0),
            _ when level.Number <= FirstLevels => (1, 5),
            _ when all[level.Number - 2].Data.Difficulty != LevelDifficulty.Normal => (0.9f, 3),
            _ when level.Number <= 2 * FirstLevels => (0.9f, 1),
            _ => (0.86f, 0),
        };
        return new Order(level.Number, level.Name, LevelSerializer.Serialize(level.Data), share, spare);
    }
}
