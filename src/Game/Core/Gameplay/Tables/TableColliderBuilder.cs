using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// The vertices of a table's collider: rounded seen from above, with its upper edges cut off at 45 degrees. It is one solid
/// piece, so that toys find no seams to stumble over.
/// </summary>
public static class TableColliderBuilder
{
    const int Quadrants = 4;

    /// <param name="cornerRadius">Seen from above.</param>
    /// <param name="segments">1 cuts the corners straight, more make them rounder.</param>
    /// <param name="bevel">How far the top stops short of the sides.</param>
    public static Vector3[] Build(Vector3 center, Vector3 size, float cornerRadius, int segments, float bevel)
    {
        var half = size / 2;
        float least = MathF.Min(half.X, half.Z);
        bevel = Math.Clamp(bevel, 0, MathF.Min(half.Y, least / 2));
        float radius = Math.Clamp(cornerRadius, bevel, least);
        segments = Math.Max(segments, 1);

        var points = new List<Vector3>();
        AddRing(half, radius, 0, -half.Y);
        AddRing(half, radius, 0, half.Y - bevel);
        if (bevel > 0) AddRing(half, radius, bevel, half.Y);
        return [.. points];

        void AddRing(Vector3 half, float radius, float inset, float height)
        {
            for (int quadrant = 0; quadrant < Quadrants; quadrant++)
            {
                for (int i = 0; i <= segments; i++)
                {
                    var (sine, cosine) = MathF.SinCos(90f * i / segments * Angles.ToRadians);
                    float x = half.X - radius + (radius - inset) * cosine, z = half.Z - radius + (radius - inset) * sine;
                    points.Add(center + new Vector3((quadrant & 1) == 0 ? x : -x, height, (quadrant & 2) == 0 ? z : -z));
                }
            }
        }
    }
}
