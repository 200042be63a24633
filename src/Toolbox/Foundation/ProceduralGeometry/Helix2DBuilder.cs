using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ProceduralGeometry;

/// <summary>Strips that swing from side to side on their way up, like a helix seen from the side. They face the camera.</summary>
public sealed class Helix2DBuilder : MeshPart
{
    [Authored] public float Height { get; set; } = 1;

    /// <summary>How far the strips swing.</summary>
    [Authored] public float Radius { get; set; } = 0.5f;

    [Authored] public Curve RadiusOverHeight { get; set; } = Curve.Smooth((0, 0), (0.5f, 1), (1, 0));

    /// <summary>Swings from the bottom to the top.</summary>
    [Authored] public float OscillationFrequency { get; set; } = 3;

    /// <summary>In swings.</summary>
    [Authored] public float PhaseOffset { get; set; } = 0.25f;

    [Authored] public int StripCount { get; set; } = 3;

    [Authored] public float StripWidth { get; set; } = 0.05f;

    [Authored]
    public Curve StripWidthOverHeight { get; set; } = Curve.Smooth((0, 0), (0.2f, 0.8f), (0.5f, 1), (0.8f, 0.8f), (1, 0));

    /// <summary>From the left end of a swing, -1, to the right one, 1.</summary>
    [Authored] public Curve StripWidthOverX { get; set; } = Curve.Smooth((-1, 1), (0, 0.8f), (1, 1));

    [Authored] public int Segments { get; set; } = 128;

    /// <summary>Each strip lies so far behind the one before.</summary>
    [Authored] public float ZPerStrip { get; set; } = 0.001f;

    protected override void Build(MeshBuilder mesh)
    {
        for (int strip = 0; strip < StripCount; strip++)
        {
            int first = mesh.VertexCount;
            float phase = strip / (float)StripCount + PhaseOffset;
            for (int i = 0; i <= Segments; i++) AddRow(mesh, phase, i, strip * ZPerStrip);
            mesh.Grid(first, columns: 2, rows: Segments + 1);
        }
    }

    void AddRow(MeshBuilder mesh, float phase, int row, float z)
    {
        float along = row / (float)Segments;
        var (place, swing) = PlaceAt(phase, along);
        var side = Vector2.UnitX;
        if (row > 0)
        {
            var way = place - PlaceAt(phase, along - 1f / Segments).Place;
            side = way.Length() > 1e-5f ? Vector2.Normalize(new Vector2(way.Y, -way.X)) : Vector2.Zero;
        }

        side *= StripWidth * StripWidthOverHeight.Evaluate(along) * StripWidthOverX.Evaluate(swing) / 2;
        mesh.Add(new Vector3(place + side, z), -Vector3.UnitZ, new Vector2(along, 0));
        mesh.Add(new Vector3(place - side, z), -Vector3.UnitZ, new Vector2(along, 1));
    }

    (Vector2 Place, float Swing) PlaceAt(float phase, float along)
    {
        float swing = MathF.Sin((phase + along * OscillationFrequency) * MathF.Tau);
        return (new Vector2(Radius * swing * RadiusOverHeight.Evaluate(along), along * Height), swing);
    }
}
