using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>The space that the camera has to show of a stage.</summary>
static class StageReach
{
    /// <summary>
    /// The bounds of all toys and machines, and of each moving table with its toys at both ends of its travel. Empty if there is
    /// none of them.
    /// </summary>
    public static Bounds Of(SceneObject stage)
    {
        var toys = ToysOf(stage);
        var reach = toys.Aggregate(Bounds.Empty, static (all, toy) => all.Union(toy));
        foreach (var table in stage.GetAllBelow<Table>(includeInactive: true))
        {
            if (!table.Animated || table.SurfaceRenderer == null) continue;
            var top = table.SurfaceRenderer.Bounds;
            var loaded = toys.Where(toy => toy.Center.X >= top.Min.X && toy.Center.X <= top.Max.X)
                .Aggregate(top, static (all, toy) => all.Union(toy));
            reach = reach.Union(loaded.Moved(table.Travel.Min)).Union(loaded.Moved(table.Travel.Max));
        }

        return stage.GetAllBelow<Entity>(includeInactive: true).Aggregate(reach, static (all, entity) => all.Union(entity.Reach));
    }

    /// <summary>The toys that hang or stand lower than all tables, where they are now. Empty in most levels.</summary>
    public static Bounds BelowTables(SceneObject stage, List<Table> tables)
    {
        float lowest = tables.Min(static table => table.FramePosition.Y);
        return ToysOf(stage).Where(toy => toy.Center.Y < lowest).Aggregate(Bounds.Empty, static (all, toy) => all.Union(toy));
    }

    static List<Bounds> ToysOf(SceneObject stage) =>
    [
        .. stage.GetAllBelow<Obstacle>(includeInactive: true).Where(static toy => !toy.Completed)
            .Select(static toy => Bounds.Around(Vector3.Zero, toy.Size).Transform(toy.Owner.LocalToWorld)),
    ];
}
