using Core.Gameplay;
using Driver;
using Engine.Maths;

namespace Levels;

/// <summary>Plays one level again and again, without drawing it.</summary>
sealed class Trial(LevelStand stand, Order order, LevelData level)
{
    const int Plays = 30;

    const int PlayFrames = 180 * 60;

    /// <summary>As good as unlimited: a level that needs more is a fault.</summary>
    public const int PlentyOfBalls = 60;

    /// <summary>Fewer would leave no room for a miss.</summary>
    const int LeastBalls = 5;

    int m_toys;

    /// <summary>Plays the level with its own number of balls, which <see cref="Balance"/> chose by other plays.</summary>
    public Report Try()
    {
        const int FirstSeed = Plays + 1;
        int limit = level.MoveCount + 1;
        return Sum(level.MoveCount, PlayAll(LevelPlayer.Style.Person, limit, FirstSeed),
            PlayAll(LevelPlayer.Style.Careless, limit, FirstSeed));
    }

    /// <summary>Chooses the level's balls from how many each play needed.</summary>
    public Report Balance()
    {
        var plays = PlayAll(LevelPlayer.Style.Person, PlentyOfBalls, firstSeed: 1);
        int closest = plays.Where(play => Share(plays, play.Balls) >= order.LeastShare).OrderBy(static play => play.Balls)
            .MinBy(play => MathF.Abs(Share(plays, play.Balls) - order.Share)).Balls;
        int balls = Math.Clamp(closest + order.SpareBalls, LeastBalls, PlentyOfBalls);
        var careless = PlayAll(LevelPlayer.Style.Careless, balls + 1, firstSeed: 1);
        while (Share(careless, balls) > order.MostRandom && balls > LeastBalls && Share(plays, balls - 1) >= order.LeastShare)
            balls--;
        return Sum(balls, plays, careless);
    }

    Report Sum(int balls, List<Outcome> plays, List<Outcome> careless)
    {
        var wins = plays.FindAll(play => play.Balls <= balls);
        double left = wins.Count > 0 ? balls - wins.Average(static play => play.Balls) : 0;
        double last = 100.0 * plays.Sum(static play => play.LastBalls) / plays.Sum(static play => play.Balls);
        int cut = plays.Concat(careless).Count(static play => play.IsCutShort);
        int stuck = plays.Count(static play => play.Balls > PlentyOfBalls);
        string text = $"{order.Number,3} {level.Difficulty,-9} toys {m_toys,3} balls {balls,2} "
            + $"won {Around(plays)} random {Around(careless)} left {left,2:0} "
            + $"first {plays.Max(static play => play.FirstShot),3} last {last,2:0} {order.Name}"
            + (cut > 0 ? $" - {cut} losses came while toys still fell" : "")
            + (stuck > 0 ? $" - {stuck} plays weren't won with {PlentyOfBalls} balls: a toy gets stuck" : "");
        bool isFault = wins.Count == 0 || cut > 0 || stuck > 0;
        return new Report(order.Number, text, isFault, balls, Percent(plays, balls), Percent(careless, balls));

        string Around(List<Outcome> all) => $"{Percent(all, balls - 1),3} {Percent(all, balls),3} {Percent(all, balls + 1),3}";
    }

    static int Percent(List<Outcome> plays, int balls) => (int)MathF.Round(100 * Share(plays, balls));

    /// <summary>The fraction of the plays that so many balls are enough for.</summary>
    static float Share(List<Outcome> plays, int balls) => (float)plays.Count(play => play.Balls <= balls) / plays.Count;

    List<Outcome> PlayAll(LevelPlayer.Style style, int balls, int firstSeed) =>
        [.. Enumerable.Range(firstSeed, Plays).Select(seed => Play(style, seed, balls))];

    Outcome Play(LevelPlayer.Style style, int seed, int balls)
    {
        var controller = Open(stand, level, seed, balls);
        m_toys = controller.LevelObstaclesLeft;
        int leftByFirst = m_toys, firedBeforeLast = 0;
        bool falls = false;
        Finish(new LevelPlayer(style, seed), () =>
        {
            int fired = balls - controller.MovesRemaining, left = controller.LevelObstaclesLeft;
            if (fired <= 1) leftByFirst = left;
            if (left * 10 > m_toys) firedBeforeLast = fired;
            // The offer of more balls stops all toys, so what counts is the frame before.
            if (controller.State == AttemptState.Settling) falls = LevelPlayer.AnythingFalls;
        });
        int needed = balls - controller.MovesRemaining;
        bool isWon = controller.State == AttemptState.Won;
        return new Outcome(isWon ? needed : balls + 1, 100 * (m_toys - leftByFirst) / m_toys, needed - firedBeforeLast,
            !isWon && falls);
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
    /// <param name="IsCutShort">It was lost while toys still fell.</param>
    readonly record struct Outcome(int Balls, int FirstShot, int LastBalls, bool IsCutShort);
}
