using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// A profile turned round the y axis: jars, cans, cannon barrels. Texture coordinates run once round, with the middle in
/// front, and from the lowest point to the highest.
/// </summary>
[ContentName("Lathe")]
public class LathePart : MeshPart
{
    /// <summary>From the lower end along the outside: radius, height, and the radius by which the corner is rounded.</summary>
    [Authored] public Vector3[] Profile { get; set; } = [];

    [Authored] public int Segments { get; set; } = 32;

    protected override void Build(MeshBuilder mesh) => Turn(mesh, Profile, Segments);

    protected static void Turn(MeshBuilder mesh, ReadOnlySpan<Vector3> profile, int segments, int cornerSteps = 4)
    {
        segments = mesh.Pieces(segments, least: 8);
        var outline = Drawing.Profile.Round(
            mesh.IsCoarse ? Drawing.Profile.Simplify(profile) : profile, mesh.Pieces(cornerSteps, least: 1));
        float low = float.MaxValue, high = float.MinValue;
        foreach (var p in profile) (low, high) = (MathF.Min(low, p.Y), MathF.Max(high, p.Y));

        int first = mesh.VertexCount;
        foreach (var p in outline)
        {
            for (int i = 0; i <= segments; i++)
            {
                var (sin, cos) = MathF.SinCos((i / (float)segments - 0.5f) * MathF.Tau);
                var uv = new Vector2(i / (float)segments, high > low ? (p.Position.Y - low) / (high - low) : 0);
                mesh.AddRounded(Around(p.Corner), Around(p.Inset), p.Radius, Around(p.Normal), uv);
                Vector3 Around(Vector2 v) => new(v.X * sin, v.Y, -v.X * cos);
            }
        }

        mesh.Grid(first, segments + 1, outline.Count);
    }
}
