using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ProceduralGeometry;

/// <summary>A ring that faces the camera. Its texture runs once around it, and from the inside to the outside.</summary>
public sealed class RadialUvCircleBuilder : MeshPart
{
    [Authored] public float InnerRadius { get; set; } = 0.1f;

    [Authored] public float OuterRadius { get; set; } = 0.5f;

    [Authored] public int Segments { get; set; } = 64;

    [Authored] public int RadialSegments { get; set; } = 5;

    /// <summary>How much of the way out lies within each part of the texture.</summary>
    [Authored] public Curve RadialUVDistribution { get; set; } = Curve.Straight(0, 0, 1, 1);

    protected override void Build(MeshBuilder mesh)
    {
        int first = mesh.VertexCount;
        for (int i = 0; i <= Segments; i++)
        {
            float around = i / (float)Segments;
            var (sin, cos) = MathF.SinCos(around * MathF.Tau);
            for (int ring = 0; ring <= RadialSegments; ring++)
            {
                float outward = ring / (float)RadialSegments;
                float radius = float.Lerp(InnerRadius, OuterRadius, Math.Clamp(RadialUVDistribution.Evaluate(outward), 0, 1));
                mesh.Add(new Vector3(cos * radius, sin * radius, 0), -Vector3.UnitZ, new Vector2(around, outward));
            }
        }

        mesh.Grid(first, RadialSegments + 1, Segments + 1);
    }
}
