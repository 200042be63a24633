using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Arched leaves round the y axis: a palm's crown, a fern, a tuft. Their material must show both sides.</summary>
[ContentName("Leaves")]
public sealed class LeavesPart : MeshPart
{
    [Authored] public int Count { get; set; } = 7;

    /// <summary>The point that a leaf bends towards, and its tip: away from the axis, and up.</summary>
    [Authored] public Vector2 Bend { get; set; } = new(0.4f, 1);

    [Authored] public Vector2 Tip { get; set; } = new(1, 0.5f);

    [Authored] public float Width { get; set; } = 0.3f;

    /// <summary>How far the edges hang below the rib, as a share of half the width.</summary>
    [Authored] public float Fold { get; set; } = 0.5f;

    /// <summary>Every second step is narrower by this share.</summary>
    [Authored] public float Notches { get; set; }

    [Authored] public int Steps { get; set; } = 4;

    /// <summary>From the stalk to the tip.</summary>
    [Authored] public Gradient? Colors { get; set; }

    [Authored] public int Seed { get; set; }

    protected override void Build(MeshBuilder mesh)
    {
        var random = new Rng((ulong)Seed + 1);
        for (int i = 0; i < Count; i++)
        {
            var (sin, cos) = MathF.SinCos((i + random.Range(-0.25f, 0.25f)) * MathF.Tau / Count);
            AddLeaf(mesh, new Vector3(cos, 0, sin), random.Range(0.8f, 1.1f));
        }
    }

    void AddLeaf(MeshBuilder mesh, Vector3 outward, float size)
    {
        int first = mesh.VertexCount;
        var side = Vector3.Cross(outward, Vector3.UnitY);
        for (int step = 0; step <= Steps; step++)
        {
            float t = (float)step / Steps;
            Vector2 rib = size * (2 * t * (1 - t) * Bend + t * t * Tip), way = Vector2.Normalize((1 - 2 * t) * Bend + t * Tip);
            var up = way.X * Vector3.UnitY - way.Y * outward;
            float half = size * Width / 2 * MathF.Sin(MathF.PI * MathF.Pow(0.03f + 0.97f * t, 0.75f)) * (1 - Notches * (step % 2));
            mesh.Color = Colors != null ? Colors.Evaluate(t) * Color : Color;
            for (int edge = -1; edge <= 1; edge++)
            {
                var point = rib.X * outward + rib.Y * Vector3.UnitY + half * (edge * side - Math.Abs(edge) * Fold * up);
                mesh.Add(point, up + edge * Fold * side + Vector3.UnitY);
            }
        }

        mesh.Grid(first, 3, Steps + 1);
    }
}
