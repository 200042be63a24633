using Core;
using Core.Gameplay;
using Driver;
using Engine.Maths;

namespace Levels;

/// <summary>Plays one level again and again, without drawing it.</summary>
sealed class Trial(LevelStand stand, Order order, LevelData level)
{
    const int Plays = 10;
    const int PlayFrames = 180 * 60;

    /// <summary>As good as unlimited: a level that needs more is a fault.</summary>
    public const int PlentyOfBalls = 60;

    /// <summary>Fewer would leave a normal level no room for a miss.</summary>
    const int LeastBalls = 8;

    int m_toys;

    /// <summary>Plays the level with its own number of balls.</summary>
    public Report Try() => Sum(level.MoveCount, PlayAll(LevelPlayer.Style.Person, level.MoveCount), triesRandom: true);

    /// <summary>Chooses the level's balls from how many each play needed.</summary>
    public Report Balance()
    {
        int[] needed = PlayAll(LevelPlayer.Style.Person, PlentyOfBalls);
        int closest = needed.MinBy(balls => MathF.Abs(needed.Count(count => count <= balls) - order.Share * Plays));
        bool isNormal = level.Difficulty == LevelDifficulty.Normal;
        var report = Sum(Math.Clamp(closest + order.SpareBalls, isNormal ? LeastBalls : 1, PlentyOfBalls), needed, !isNormal);
        return report with { Text = $"{report.Text} ({string.Join(' ', needed)})" };
    }

    Report Sum(int balls, int[] needed, bool triesRandom)
    {
        int[] wins = Array.FindAll(needed, count => count <= balls);
        int won = 100 * wins.Length / Plays;
        int[]? careless = triesRandom ? PlayAll(LevelPlayer.Style.Careless, balls) : null;
        string random = careless != null ? $"{100 * careless.Count(count => count <= balls) / Plays}" : "-";
        double left = wins.Length > 0 ? balls - wins.Average() : 0;
        string text = $"{order.Number,3} {level.Difficulty,-9} toys {m_toys,3} balls {balls,2} won {won,3} random {random,3} "
            + $"left {left,2:0} {order.Name}";
        return new Report(order.Number, text, won == 0, balls, won);
    }

    /// <summary>The balls that each play needed, in ascending order; a lost play counts as one more than it had.</summary>
    int[] PlayAll(LevelPlayer.Style style, int balls) =>
        [.. Enumerable.Range(1, Plays).Select(seed => Play(style, seed, balls)).Order()];

    int Play(LevelPlayer.Style style, int seed, int balls)
    {
        var controller = Open(stand, level, seed, balls);
        m_toys = controller.LevelObstaclesLeft;
        Finish(new LevelPlayer(style, seed));
        return controller.State == AttemptState.Won ? balls - controller.MovesRemaining : balls + 1;
    }

    public static LevelController Open(LevelStand stand, LevelData level, int seed, int balls)
    {
        Rng.Shared = new Rng((ulong)seed);
        stand.Open(level);
        var controller = LevelController.Instance!;
        controller.MovesRemaining = balls;
        RemovePieces(controller.CurrentLevel!);
        return controller;
    }

    /// <summary>Plays until the level is decided.</summary>
    public static void Finish(LevelPlayer player)
    {
        for (int frame = 0; frame < PlayFrames && !LevelPlayer.IsOver; frame++)
        {
            player.Play();
            QuietGame.RunFrames(1);
        }
    }

    /// <summary>Pieces of broken toys touch neither toys nor balls, so they would only cost time.</summary>
    static void RemovePieces(Level built)
    {
        foreach (var toy in built.Owner.GetAllBelow<ObstacleCommon>(includeInactive: true))
        {
            if (toy.BrokenPiecesRoot != null) toy.BrokenPiecesRoot.Destroy();
        }
    }
}
