using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Leads shots over the edges of tables, which would throw a ball back before it reaches the toy behind.</summary>
static class TableEdges
{
    /// <summary>So much air is left between a ball and an edge.</summary>
    const float Gap = 0.05f;

    /// <summary>The most that a ball is raised, in its radii: higher up it would miss what it was sent to.</summary>
    const float MostRaise = 0.9f;

    /// <summary>The slowest shot, as a share of the usual speed: a slower one would hang in the air.</summary>
    const float LeastSpeed = 0.35f;

    /// <summary>One table may stand behind another.</summary>
    const int MostTables = 3;

    /// <summary>Raises the target until a ball of that radius passes over all tables that lie lower.</summary>
    /// <param name="rise">How far above the straight line the arc's middle has to be, as the target can't be raised enough.</param>
    public static Vector3 Clear(Vector3 start, Vector3 target, float radius, out float rise)
    {
        rise = 0;
        float aimHeight = target.Y;
        int tables = Layers.Mask("LevelPlatform");
        for (int table = 0; table < MostTables; table++)
        {
            var way = target - start;
            float length = way.Length();
            if (length <= radius || !Physics.SphereCast(start, radius, way / length, out var edge, length, tables)) break;
            float top = edge.Collider.Bounds.Max.Y;
            float share = Vector3.Dot(edge.Point - start, way) / (length * length);
            float missing = top + radius + Gap - (start.Y + share * way.Y);
            if (aimHeight < top || missing <= 0 || share <= 0) break;
            float raise = MathF.Min(missing / share, aimHeight + radius * MostRaise - target.Y);
            target.Y += raise;
            missing -= raise * share;

            // Over an edge right before the target no arc would help but a very steep one, and the ball is there already.
            if (missing > 0 && (1 - share) * length > radius) rise = MathF.Max(rise, missing / (4 * share * (1 - share)));
        }

        return target;
    }

    /// <summary>The horizontal speed at which an arc rises that high above the straight line: the slower, the higher.</summary>
    public static float SpeedOfArc(Vector3 way, float rise, float usualSpeed)
    {
        if (rise <= 0) return usualSpeed;
        float seconds = MathF.Sqrt(8 * rise / MathF.Abs(Physics.Gravity.Y));
        return Math.Clamp(new Vector2(way.X, way.Z).Length() / seconds, usualSpeed * LeastSpeed, usualSpeed);
    }
}
