using System.Numerics;
using System.Text.Json.Nodes;
using Core.Gameplay;

namespace Levels;

/// <summary>Finds gaps between tables in which a toy can wedge: it still counts there, but hardly any ball frees it.</summary>
static class TableGap
{
    /// <summary>How much a gap may differ from a toy's size while that still sticks in it.</summary>
    const float Play = 0.15f;

    /// <summary>Tables whose tops are further apart in height don't hold a toy between them.</summary>
    const float LeastRise = 1;

    const float DepthStep = 0.1f;

    /// <summary>The width of the first gap that a toy can wedge in; null if there is none.</summary>
    public static float? FindWedge(List<EntityData> tables, IEnumerable<Toy> toys)
    {
        // A long one slips in upright, or lies across both tables.
        float[] sizes = [.. toys.Select(static toy => MathF.Min(toy.Size.X, MathF.Min(toy.Size.Y, toy.Size.Z))).Distinct()];
        var gaps = from left in tables
                   from right in tables
                   where left.Position.X < right.Position.X && MeetInHeight(left, right)
                   from gap in Widths(left, right)
                   where sizes.Any(size => MathF.Abs(gap - size) <= Play)
                   select (float?)gap;
        return gaps.FirstOrDefault();
    }

    static bool MeetInHeight(EntityData a, EntityData b)
    {
        var (lowA, highA) = Travel(a, "moveY");
        var (lowB, highB) = Travel(b, "moveY");
        float rise = b.Position.Y - a.Position.Y;
        return rise + lowB - highA < LeastRise && rise + highB - lowA > -LeastRise;
    }

    /// <summary>Along the tables' common depth, as a round one makes the gap wider towards its ends.</summary>
    static IEnumerable<float> Widths(EntityData left, EntityData right)
    {
        float reach = MathF.Max(Size(left).Y, Size(right).Y) / 2 + MathF.Abs(left.Position.Z - right.Position.Z);
        for (float z = left.Position.Z - reach; z <= left.Position.Z + reach; z += DepthStep)
        {
            if (HalfWidthAt(left, z) is { } a && HalfWidthAt(right, z) is { } b)
                yield return right.Position.X - left.Position.X - a - b;
        }
    }

    static float? HalfWidthAt(EntityData table, float z)
    {
        var half = Size(table) / 2;
        float share = MathF.Abs(z - table.Position.Z) / half.Y;
        if (share > 1) return null;
        return table.Id == "Table_Round" ? half.X * MathF.Sqrt(1 - share * share) : half.X;
    }

    static Vector2 Size(EntityData table) => new(table.Custom!.ReadFloat("w", 0), table.Custom!.ReadFloat("d", 0));

    static (float Low, float High) Travel(EntityData table, string axis) =>
        table.Custom![axis] is JsonObject way ? (way.ReadFloat("min", 0), way.ReadFloat("max", 0)) : (0, 0);
}
