using System.Numerics;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A turned profile made uneven, and painted by its height: rocks, hills, islands, the crowns of trees.</summary>
[ContentName("Lump")]
public sealed class LumpPart : MeshPart
{
    /// <summary>From the lower end along the outside: radius and height.</summary>
    [Authored] public Vector2[] Profile { get; set; } = [];

    [Authored] public int Segments { get; set; } = 14;

    /// <summary>How far the surface strays from the profile, as a share of the radius.</summary>
    [Authored] public float Roughness { get; set; } = 0.2f;

    /// <summary>How quickly it changes: round the axis, and from the foot to the top.</summary>
    [Authored] public Vector2 Bumps { get; set; } = new(1.5f, 1.5f);

    /// <summary>Every second segment is drawn in by this share, which makes ribs and jagged rims.</summary>
    [Authored] public float Ribs { get; set; }

    /// <summary>0 is smooth. Above it each face has one colour, and at 1 it is shaded flat.</summary>
    [Authored] public float Facets { get; set; }

    /// <summary>From the first point of the profile to the last.</summary>
    [Authored] public Gradient? Colors { get; set; }

    /// <summary>How far the colours wander up and down from one segment to the next, as a share of the profile.</summary>
    [Authored] public float Mottle { get; set; }

    [Authored] public int Seed { get; set; }

    protected override void Build(MeshBuilder mesh)
    {
        int first = mesh.VertexCount, rows = Profile.Length;
        if (Facets <= 0)
        {
            for (int row = 0; row < rows; row++)
            {
                for (int i = 0; i <= Segments; i++) Add(mesh, row, i, NormalAt(row, i), ColorAt(row / (rows - 1f), i));
            }

            mesh.Grid(first, Segments + 1, rows);
            return;
        }

        for (int row = 0; row < rows - 1; row++)
        {
            for (int i = 0; i < Segments; i++) AddFace(mesh, row, i);
        }
    }

    void AddFace(MeshBuilder mesh, int row, int segment)
    {
        int first = mesh.VertexCount;
        var flat = Unit(Vector3.Cross(
            PointAt(row + 1, segment) - PointAt(row, segment + 1), PointAt(row + 1, segment + 1) - PointAt(row, segment)));
        var color = ColorAt(row / MathF.Max(Profile.Length - 2, 1), segment);
        for (int corner = 0; corner < 4; corner++)
        {
            int r = row + corner / 2, i = segment + corner % 2;
            Add(mesh, r, i, Vector3.Lerp(NormalAt(r, i), flat, Facets), color);
        }

        mesh.Grid(first, 2, 2);
    }

    void Add(MeshBuilder mesh, int row, int segment, Vector3 normal, Color color)
    {
        mesh.Color = color;

        // The builder stretches normals like points; this makes them fit a lump that is scaled unevenly.
        mesh.Add(PointAt(row, segment), normal / (Scale * Scale));
    }

    Color ColorAt(float share, int segment) =>
        Colors != null ? Colors.Evaluate(share + Mottle * MathF.Sin(segment % Segments * 2.4f + Seed)) * Color : Color;

    Vector3 PointAt(int row, int segment)
    {
        row = Math.Clamp(row, 0, Profile.Length - 1);
        segment = (segment + Segments) % Segments;
        var (sin, cos) = MathF.SinCos(segment * MathF.Tau / Segments);
        var at = new Vector3(cos * Bumps.X, Bumps.Y * row / (Profile.Length - 1), sin * Bumps.X) + new Vector3(1.7f * Seed);
        float bump = MathF.Sin(2.1f * at.X + 1.7f * MathF.Sin(2.3f * at.Y + at.Z)) * MathF.Cos(1.9f * at.Z + 1.3f * at.Y);
        float radius = Profile[row].X * (1 + Roughness * bump) * (1 - Ribs * (segment % 2));
        return new Vector3(cos * radius, Profile[row].Y, sin * radius);
    }

    Vector3 NormalAt(int row, int segment)
    {
        if (Profile[row].X == 0) return row == 0 ? -Vector3.UnitY : Vector3.UnitY;
        return Unit(Vector3.Cross(
            PointAt(row + 1, segment) - PointAt(row - 1, segment), PointAt(row, segment + 1) - PointAt(row, segment - 1)));
    }

    static Vector3 Unit(Vector3 vector) => vector.LengthSquared() > 1e-12f ? Vector3.Normalize(vector) : Vector3.UnitY;
}
