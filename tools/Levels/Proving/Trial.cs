using Core;
using Core.Gameplay;
using Driver;
using Engine.Maths;

namespace Levels;

/// <summary>Plays one level again and again, without drawing it.</summary>
sealed class Trial(LevelStand stand, Order order, LevelData level)
{
    const int Plays = 30;

    /// <summary>Enough for averages over many levels, and a careless play takes long.</summary>
    const int CarelessPlays = 10;

    const int PlayFrames = 180 * 60;

    /// <summary>As good as unlimited: a level that needs more is a fault.</summary>
    public const int PlentyOfBalls = 60;

    /// <summary>Fewer would leave no room for a miss.</summary>
    const int LeastBalls = 5;

    int m_toys;

    /// <summary>Plays the level with its own number of balls.</summary>
    public Report Try() => Sum(level.MoveCount, PlayAll(LevelPlayer.Style.Person, level.MoveCount));

    /// <summary>Chooses the level's balls from how many each play needed.</summary>
    public Report Balance()
    {
        var plays = PlayAll(LevelPlayer.Style.Person, PlentyOfBalls);
        int closest = plays.Where(play => CountWins(plays, play.Balls) >= order.LeastShare * Plays)
            .MinBy(play => MathF.Abs(CountWins(plays, play.Balls) - order.Share * Plays)).Balls;
        var report = Sum(Math.Clamp(closest + order.SpareBalls, LeastBalls, PlentyOfBalls), plays);
        return report with { Text = $"{report.Text} ({string.Join(' ', plays.Select(static play => play.Balls))})" };
    }

    Report Sum(int balls, List<Outcome> plays)
    {
        var wins = plays.FindAll(play => play.Balls <= balls);
        int won = 100 * wins.Count / Plays;
        int random = 100 * CountWins(PlayAll(LevelPlayer.Style.Careless, balls, CarelessPlays), balls) / CarelessPlays;
        double left = wins.Count > 0 ? balls - wins.Average(static play => play.Balls) : 0;
        double last = 100.0 * plays.Sum(static play => play.LastBalls) / plays.Sum(static play => play.Balls);
        string text = $"{order.Number,3} {level.Difficulty,-9} toys {m_toys,3} balls {balls,2} won {won,3} random {random,3} "
            + $"left {left,2:0} first {plays.Max(static play => play.FirstShot),3} last {last,2:0} {order.Name}";
        return new Report(order.Number, text, won == 0, balls, won, random);
    }

    static int CountWins(List<Outcome> plays, int balls) => plays.Count(play => play.Balls <= balls);

    /// <summary>In ascending order of the balls that they needed.</summary>
    List<Outcome> PlayAll(LevelPlayer.Style style, int balls, int plays = Plays) =>
        [.. Enumerable.Range(1, plays).Select(seed => Play(style, seed, balls)).OrderBy(static play => play.Balls)];

    Outcome Play(LevelPlayer.Style style, int seed, int balls)
    {
        var controller = Open(stand, level, seed, balls);
        m_toys = controller.LevelObstaclesLeft;
        int leftByFirst = m_toys, firedBeforeLast = 0;
        Finish(new LevelPlayer(style, seed), () =>
        {
            int fired = balls - controller.MovesRemaining, left = controller.LevelObstaclesLeft;
            if (fired <= 1) leftByFirst = left;
            if (left * 10 > m_toys) firedBeforeLast = fired;
        });
        int needed = balls - controller.MovesRemaining;
        return new Outcome(
            controller.State == AttemptState.Won ? needed : balls + 1, 100 * (m_toys - leftByFirst) / m_toys, needed - firedBeforeLast);
    }

    public static LevelController Open(LevelStand stand, LevelData level, int seed, int balls)
    {
        Rng.Shared = new Rng((ulong)seed);
        stand.Open(level);
        var controller = LevelController.Instance!;
        controller.MovesRemaining = balls;
        RemovePieces(controller.CurrentLevel!);
        PutToysToSleep();
        return controller;
    }

    /// <summary>Plays until the level is decided.</summary>
    public static void Finish(LevelPlayer player, Action? eachFrame = null)
    {
        for (int frame = 0; frame < PlayFrames && !LevelPlayer.IsOver; frame++)
        {
            player.Play();
            QuietGame.RunFrames(1);
            eachFrame?.Invoke();
        }
    }

    /// <summary>
    /// As after a player's first look at the level, and it saves half of the time. Toys on moving tables never sleep.
    /// </summary>
    static void PutToysToSleep()
    {
        if (Platform.Alive.Any(static table => table.Animated)) return;
        foreach (var toy in Obstacle.Alive)
        {
            if (toy.Body != null) toy.Body.Sleep();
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

    /// <param name="Balls">Those that the play needed; one more than it had if it was lost.</param>
    /// <param name="FirstShot">The percentage of the toys that the first ball cleared.</param>
    /// <param name="LastBalls">Those fired at the last tenth of the toys.</param>
    readonly record struct Outcome(int Balls, int FirstShot, int LastBalls);
}
