using Core;
using Core.Boosters;
using Core.Gameplay;
using Engine.Dynamics;

namespace Driver;

/// <summary>Holds what the game says of the open level against the toys that are there, and against what a player may expect.</summary>
static class LevelWatch
{
    /// <summary>In cells from the middle: nothing that leaves a table gets so far.</summary>
    const float EndOfTheWorld = 400;

    /// <summary>The toys of all stages that are yet to be cleared.</summary>
    public static List<Obstacle> Toys => LevelController.Instance!.CurrentLevel!.Owner.GetAllBelow<Obstacle>(includeInactive: true)
        .FindAll(static toy => !toy.Completed);

    /// <summary>What may be so for a moment, and for how many seconds at most.</summary>
    public static IEnumerable<(string Fault, bool IsSo, double Seconds)> Look()
    {
        var (level, cannon, boosters) = (LevelController.Instance, BallController.Instance, BoosterManager.Instance);
        if (level == null || level.CurrentLevel == null || cannon == null || boosters == null) return [];
        if (level.State is AttemptState.None or AttemptState.Won or AttemptState.Lost) return [];
        var toys = Toys;
        bool hasMenu = UIController.Instance != null, isCovered = hasMenu && Person.IsCovered;
        bool isPlaying = level.State == AttemptState.Playing, hasBalls = level.MovesRemaining > 0 || level.InfiniteMovesActive;
        bool isBusy = isCovered || boosters.SequenceRunning || BarrageBomb.AnyLeft;
        return
        [
            ($"{toys.Count} toys are there, but {level.LevelObstaclesLeft} are counted", toys.Count != level.LevelObstaclesLeft, 0.5),
            ("no toy is left, but the level isn't won", toys.Count == 0, 3),
            ("a toy has left the world", toys.Exists(IsOutsideTheWorld), 0.5),
            ("the level doesn't begin", level.State == AttemptState.Loading && !isCovered, 12),
            ("the last ball doesn't come to rest", level.State == AttemptState.Settling, 14),
            ("no more balls are offered", level.State == AttemptState.OutOfMoves && hasMenu && !isCovered, 2),
            ("the level goes on without balls", isPlaying && !hasBalls, 0.5),
            ("the world stands still", isPlaying && Physics.IsSteppedByScript, 0.5),
            ("the wand doesn't end", boosters.SequenceRunning, 30),
            // Whoever uses a booster as soon as the last one is over keeps the cannon changing for a while.
            ("the cannon doesn't shoot", isPlaying && !isBusy && !cannon.CanShoot, 12),
        ];
    }

    /// <summary>Also true for a position that isn't a number.</summary>
    static bool IsOutsideTheWorld(Obstacle toy) => !(toy.Owner.Position.Length() < EndOfTheWorld);
}
