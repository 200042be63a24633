/*
 * Builds each strip as a grid of its own, two vertices wide, from the bottom to the top. A row
 * holds an inner and an outer point at the same angle and height, which keeps the strip level
 * across its width.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ProceduralGeometry;

/// <summary>Flat strips that wind up around the y axis like stairs.</summary>
public sealed class HelixBuilder : MeshPart
{
    [Authored] public float Height { get; set; } = 1;

    /// <summary>Of the inner edges.</summary>
    [Authored] public float Radius { get; set; } = 0.5f;

    [Authored] public Curve RadiusOverHeight { get; set; } = Curve.Constant(1);

    [Authored] public int StripCount { get; set; } = 3;

    [Authored] public float StripWidth { get; set; } = 0.1f;

    [Authored] public Curve StripWidthOverHeight { get; set; } = Curve.Constant(1);

    /// <summary>Turns of each strip from the bottom to the top.</summary>
    [Authored] public float Rotations { get; set; } = 3;

    /// <summary>
    /// Must be at least 1, as the height along the strip is divided by it.
    /// </summary>
    [Authored] public int Segments { get; set; } = 32;

    protected override void Build(MeshBuilder mesh)
    {
        for (int strip = 0; strip < StripCount; strip++)
        {
            // The mesh may already hold vertices, so the grid needs to know where this strip's
            // begin.
            int first = mesh.VertexCount;
            for (int i = 0; i <= Segments; i++)
            {
                float along = i / (float)Segments;
                // Strips start evenly spread around the axis. With 3 strips and 3 rotations, strip
                // 1 is at 1/3 + 1.5 turns halfway up, which is 300 degrees.
                var (sin, cos) = MathF.SinCos((strip / (float)StripCount + Rotations * along) * MathF.Tau);
                float inner = Radius * RadiusOverHeight.Evaluate(along);
                float outer = inner + StripWidth * StripWidthOverHeight.Evaluate(along);
                mesh.Add(new Vector3(inner * cos, along * Height, inner * sin), Vector3.UnitY, new Vector2(along, 0));
                mesh.Add(new Vector3(outer * cos, along * Height, outer * sin), Vector3.UnitY, new Vector2(along, 1));
            }

            mesh.Grid(first, columns: 2, rows: Segments + 1);
        }
    }
}
