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

    /// <summary>One table may stand behind another.</summary>
    const int MostTables = 3;

    /// <summary>Raises the target until a ball of that radius passes over all tables that lie lower.</summary>
    public static Vector3 Clear(Vector3 start, Vector3 target, float radius)
    {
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
            target.Y = MathF.Min(target.Y + missing / share, aimHeight + radius * MostRaise);
        }

        return target;
    }
}
