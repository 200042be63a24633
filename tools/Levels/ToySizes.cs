using System.Numerics;
using Core.Gameplay;
using Engine.Maths;
using Engine.Physics;

namespace Levels;

/// <summary>Measures toys by the colliders that they have when they stand in a level.</summary>
static class ToySizes
{
    /// <summary>Where a toy touches nothing.</summary>
    const float FarUp = 100;

    static readonly Dictionary<(string Id, float Angle), Bounds> s_sizes = [];

    static EntityDatabase Database => LevelController.Instance!.EntityDatabase!;

    /// <summary>The template meant by a name that may lack its size.</summary>
    public static string? FindId(string name) =>
        Database.TryGet(name, out _) ? name
        : Database.TryGet(name + "_2", out _) ? name + "_2"
        : Database.All.Select(static entity => entity.Owner.Name)
            .FirstOrDefault(id => id.StartsWith(name + "_", StringComparison.Ordinal));

    /// <summary>Around the toy's own place.</summary>
    public static Bounds Of(string id, float angle)
    {
        if (s_sizes.TryGetValue((id, angle), out var known)) return known;
        var place = new Vector3(0, FarUp, 0);
        var toy = new EntityData { Id = id, Position = place, Rotation = Angles.FromEuler(0, 0, angle) };
        var data = new LevelData { Entities = [toy] };
        var level = LevelSerializer.Build(data, LevelController.Instance!.LevelSpawnPos, Database, out _)!;
        var bounds = Measure(level, triggers: false);
        if (bounds.IsEmpty) bounds = Measure(level, triggers: true);
        level.Owner.DestroyNow();
        return s_sizes[(id, angle)] = new Bounds(Round(bounds.Min - place), Round(bounds.Max - place));
    }

    static Bounds Measure(Level level, bool triggers)
    {
        var bounds = Bounds.Empty;
        foreach (var collider in level.Owner.GetAllBelow<Collider>())
        {
            if (collider.IsActiveAndEnabled && collider.IsTrigger == triggers) bounds = bounds.Union(collider.Bounds);
        }

        return bounds;
    }

    static Vector3 Round(Vector3 v) => new(MathF.Round(v.X, 2), MathF.Round(v.Y, 2), MathF.Round(v.Z, 2));
}
