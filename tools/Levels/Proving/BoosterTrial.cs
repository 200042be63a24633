using Core.Boosters;
using Core.Gameplay;
using Driver;

namespace Levels;

/// <summary>Opens a level with each booster, and without one, and lets a good player finish it.</summary>
sealed class BoosterTrial(LevelStand stand, Order order, LevelData level)
{
    const int Plays = 3;

    /// <summary>Long enough for the longest booster animation, and for its toys to fall.</summary>
    const int OpeningFrames = 8 * 60;

    static BoosterManager Manager => BoosterManager.Instance!;

    public Report Measure()
    {
        Booster?[] boosters = [null, .. Manager.Catalog];
        var seeds = Enumerable.Range(1, Plays);
        var all = boosters.Select(booster => Outcome.Mean(seeds.Select(seed => Play(booster, seed)))).ToList();
        return new Report(order.Number, $"{order.Number,3} {string.Join("  ", all)}  {order.Name}", Boosters: all);
    }

    Outcome Play(Booster? booster, int seed)
    {
        var controller = Trial.Open(stand, level, seed, Trial.PlentyOfBalls);
        var cannon = BallController.Instance!;
        int toys = controller.LevelObstaclesLeft;
        while (!cannon.CanShoot) QuietGame.RunFrames(1);

        if (booster != null) LevelPlayer.Use(booster);
        var player = new LevelPlayer(LevelPlayer.Style.Person, seed);
        for (int frame = 0; frame < OpeningFrames && !LevelPlayer.IsOver; frame++)
        {
            bool hasShotLeft = booster == null
                ? controller.MovesRemaining == Trial.PlentyOfBalls
                : Manager.Armed != null || Manager.EffectActive;
            if (player.IsTouching || hasShotLeft) player.Play();
            QuietGame.RunFrames(1);
        }

        double cleared = 100.0 * (toys - controller.LevelObstaclesLeft) / toys;
        Trial.Finish(player);
        return new Outcome(booster != null ? booster.Id : "ball", cleared, Trial.PlentyOfBalls - controller.MovesRemaining);
    }

    /// <param name="Cleared">Per cent of the level's toys that the opening took.</param>
    /// <param name="Balls">The balls that the whole level needed.</param>
    public sealed record Outcome(string Booster, double Cleared, double Balls)
    {
        public static Outcome Mean(IEnumerable<Outcome> outcomes)
        {
            var all = outcomes.ToList();
            return new Outcome(all[0].Booster, all.Average(static one => one.Cleared), all.Average(static one => one.Balls));
        }

        public override string ToString() => $"{Booster} {Cleared,3:0} % {Balls,4:0.0}";
    }
}
