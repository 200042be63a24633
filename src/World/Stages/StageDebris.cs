using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Detaches what stays behind when a stage leaves: everything that doesn't lie on its tables.</summary>
static class StageDebris
{
    const float RestingSpeed = 0.5f;

    /// <summary>How far beside or below a table's top a piece may lie that rests on it.</summary>
    const float TableReach = 0.3f;

    /// <summary>Toys that are cleared and still fall, roll or lie in the sand.</summary>
    public static void DetachSimulatingObstacles(SceneObject stage, SceneObject keeper)
    {
        var sand = SandGround.Active;
        foreach (var obstacle in stage.GetAllBelow<Obstacle>())
        {
            bool isMoving = obstacle.Body != null && !obstacle.Body.IsKinematic;
            if (obstacle.Completed && (isMoving || (sand != null && sand.Holds(obstacle)))) obstacle.Owner.SetParent(keeper);
        }
    }

    /// <summary>Pieces of broken toys, except those that came to rest on a table.</summary>
    public static void LeaveGroundDebris(SceneObject stage, SceneObject keeper)
    {
        var tables = stage.GetAllBelow<Table>();
        var holders = new Dictionary<SceneObject, SceneObject>();
        foreach (var piece in stage.GetAllBelow<Rigidbody>())
        {
            var obstacle = piece.Owner.GetAbove<Obstacle>();
            if (obstacle == null || !obstacle.Completed || obstacle.Body == piece) continue;
            if (IsResting(piece) && LiesOnTable(piece, tables)) continue;
            var parent = piece.Owner.Parent!;
            if (!holders.TryGetValue(parent, out var holder)) holders[parent] = holder = CreateHolder(obstacle, parent, keeper);
            piece.Owner.SetParent(holder);
        }
    }

    /// <summary>
    /// Balls that lie on a stage's tables go along. One that stayed behind would hang in the air, or burst the next stage's build.
    /// </summary>
    public static void TakeBalls(SceneObject stage)
    {
        var tables = stage.GetAllBelow<Table>();
        foreach (var ball in Scenes.FindComponents<Ball>())
        {
            if (ball.Owner.TryGet<Rigidbody>(out var body) && IsResting(body) && LiesOnTable(body, tables)) ball.Owner.SetParent(stage);
        }
    }

    static bool IsResting(Rigidbody piece) =>
        !piece.IsKinematic && (piece.IsSleeping || piece.Velocity.LengthSquared() < RestingSpeed * RestingSpeed);

    static bool LiesOnTable(Rigidbody piece, List<Table> tables)
    {
        var center = piece.WorldCenterOfMass;
        foreach (var table in tables)
        {
            if (table.SurfaceRenderer == null) continue;
            var top = table.SurfaceRenderer.Bounds;
            if (center.X >= top.Min.X - TableReach && center.X <= top.Max.X + TableReach && center.Z >= top.Min.Z - TableReach
                && center.Z <= top.Max.Z + TableReach && center.Y >= top.Min.Y - TableReach) return true;
        }

        return false;
    }

    /// <summary>Stands in for the pieces' parent, so that they keep their places and sizes.</summary>
    static SceneObject CreateHolder(Obstacle obstacle, SceneObject parent, SceneObject keeper)
    {
        var holder = new SceneObject(obstacle.Owner.Name + " (ground debris)", keeper)
        {
            LocalScale = parent.LossyScale / keeper.LossyScale,
        };
        holder.SetPlace(parent.Position, parent.Rotation);
        holder.Add<DetachedDebris>().Source = obstacle;
        return holder;
    }
}
