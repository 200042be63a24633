using Core.Gameplay;
using Foundation;

namespace Levels;

/// <summary>A work item: one level for a worker.</summary>
/// <param name="Share">The fraction of the good player's plays that should be won.</param>
/// <param name="LeastShare">Where one ball makes a great difference, the choice never falls below this.</param>
/// <param name="MostRandom">The fraction of the plays that may be won by tapping any toy.</param>
/// <param name="SpareBalls">Extra balls beyond what that fraction needs.</param>
sealed record Order(int Number, string Name, string Document, float Share, float LeastShare, float MostRandom, int SpareBalls)
{
    /// <summary>Nobody should lose these.</summary>
    public const int FirstLevels = 10;

    /// <summary>The rhythm of the game: it gets harder all the way, with a generous level after each hard one.</summary>
    public static Order For(LevelSketch level, List<LevelSketch> all)
    {
        int number = level.Number;
        var difficulty = level.Data.Difficulty;
        bool followsHard = number > 1 && all[number - 2].Data.Difficulty != LevelDifficulty.Normal;
        var (share, spare) = (difficulty, number) switch
        {
            (LevelDifficulty.SuperHard, <= 50) => (0.55f, 0),
            (LevelDifficulty.SuperHard, _) => (0.37f, 0),
            (LevelDifficulty.Hard, _) => (0.58f, 0),
            (_, <= FirstLevels) => (0.8f, 2),
            (_, <= 50) when followsHard => (0.9f, 3),
            _ when followsHard => (0.9f, 0),
            (_, <= 2 * FirstLevels) => (0.9f, 1),
            (_, <= 50) => (0.86f, 0),
            (_, <= 80) => (0.78f, 0),
            _ => (0.7f, 0),
        };
        float leastShare = difficulty == LevelDifficulty.Normal ? 0.7f : 0.25f;
        float mostRandom = number > 80 ? 0.45f : 1;
        return new Order(number, level.Name, LevelSerializer.Serialize(level.Data), share, leastShare, mostRandom, spare);
    }
}
