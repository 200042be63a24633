using System.Numerics;
using Core.Gameplay;
using Engine.Maths;

namespace Driver;

/// <summary>Shows what an arena does, whichever level is open.</summary>
static class Arenas
{
    /// <summary>In the order of the indexed backgrounds.</summary>
    static readonly string[] s_arenas = ["Beach", "Forest", "Meadow", "Water", "Desert"];

    /// <summary>Puts the open level into that arena.</summary>
    public static void Show(string name)
    {
        GameplayBackgroundLoaderService.DebugBackgroundIndex = Array.IndexOf(s_arenas, name) is var index and >= 0
            ? index
            : throw new ArgumentException($"There is no arena {name}, only {string.Join(", ", s_arenas)}.");
        GameplayBackgroundController.Instance!.Reapply();
    }

    /// <summary>Throws the highest toys of the stage in play off their table, to all sides.</summary>
    public static void Throw(int count)
    {
        var random = new Rng(1);
        var toys = Obstacle.Alive.Where(static toy => !toy.Completed && !toy.IsFrozenForStageSlide && toy.Body != null);
        foreach (var toy in toys.OrderByDescending(static toy => toy.Owner.Position.Y).Take(count))
        {
            float depth = random.Range(4f, 6.5f) * (random.Value < 0.7f ? -1 : 1.5f);
            toy.Body!.WakeUp();
            toy.Body.Velocity = new Vector3(random.Range(-3.5f, 3.5f), random.Range(2f, 7f), depth);
            toy.Body.AngularVelocity = 4 * random.InSphere();
        }
    }
}
