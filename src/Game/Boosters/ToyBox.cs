using Core.Gameplay;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Boosters;

/// <summary>A toy that still stands and its box in the world: what boosters choose their targets from.</summary>
public readonly record struct ToyBox(Obstacle Obstacle, Bounds Bounds)
{
    static readonly List<Collider> s_colliders = new(16);

    /// <summary>All standing toys of the current stage.</summary>
    public static List<ToyBox> AllOf(Level level)
    {
        var toys = new List<ToyBox>(64);
        var scope = LevelController.ObstacleScope(level);
        if (scope == null) return toys;
        foreach (var obstacle in scope.GetAllBelow<Obstacle>())
        {
            if (obstacle != null && !obstacle.Completed && TryGetWorldBounds(obstacle, out var bounds))
                toys.Add(new ToyBox(obstacle, bounds));
        }

        return toys;
    }

    /// <summary>The bounds of all its solid colliders; false without any.</summary>
    public static bool TryGetWorldBounds(Obstacle obstacle, out Bounds bounds)
    {
        bounds = Bounds.Empty;
        obstacle.Owner.GetAllBelow(s_colliders);
        foreach (var collider in s_colliders)
        {
            if (collider.Enabled && !collider.IsTrigger) bounds = bounds.Union(collider.Bounds);
        }

        s_colliders.Clear();
        return !bounds.IsEmpty;
    }
}
