using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Where particles are born and which way they set out. All shapes stand upright: their axis is y.</summary>
public sealed class ParticleShape
{
    [Authored] public ParticleShapeKind Kind { get; set; }

    [Authored] public float Radius { get; set; } = 0.5f;

    /// <summary>How much of the radius is used: 0 for the surface alone, 1 for all.</summary>
    [Authored] public float Depth { get; set; } = 1;

    /// <summary>Of a cone, in degrees from its axis.</summary>
    [Authored] public float Angle { get; set; } = 25;

    /// <summary>How much of the circle is used, in degrees.</summary>
    [Authored] public float Arc { get; set; } = 360;

    /// <summary>Of a box or line.</summary>
    [Authored] public Vector3 Size { get; set; } = Vector3.One;

    [Authored] public Vector3 Position { get; set; }

    [Authored] public Vector3 Rotation { get; set; }

    /// <summary>0 keeps the shape's directions, 1 makes them random.</summary>
    [Authored] public float Disorder { get; set; }

    [Authored] public Mesh? Mesh { get; set; }

    /// <summary>A place and a direction of length 1, within the shape's own space.</summary>
    public (Vector3 Position, Vector3 Direction) Pick(Rng random)
    {
        var (position, direction) = PickUnturned(random);
        if (Disorder > 0) direction = Normalize(Vector3.Lerp(direction, random.OnSphere(), Disorder));
        if (Rotation != Vector3.Zero)
        {
            var turn = Angles.FromEuler(Rotation);
            (position, direction) = (Vector3.Transform(position, turn), Vector3.Transform(direction, turn));
        }

        return (position + Position, direction);
    }

    (Vector3 Position, Vector3 Direction) PickUnturned(Rng random)
    {
        switch (Kind)
        {
            case ParticleShapeKind.Sphere:
            case ParticleShapeKind.Dome:
                var outward = random.OnSphere();
                if (Kind == ParticleShapeKind.Dome) outward.Y = MathF.Abs(outward.Y);
                return (outward * (Radius * (1 - Depth * (1 - MathF.Cbrt(random.Value)))), outward);
            case ParticleShapeKind.Cone:
                var foot = PickOnDisc(random, out float share);
                var spread = MathF.SinCos(Angle * share * Angles.ToRadians);
                return (foot * Radius, Normalize(new Vector3(0, spread.Cos, 0) + Normalize(foot) * spread.Sin));
            case ParticleShapeKind.Circle:
                var place = PickOnDisc(random, out _);
                return (place * Radius, Normalize(place));
            case ParticleShapeKind.Box:
                return (new Vector3(random.Value - 0.5f, random.Value - 0.5f, random.Value - 0.5f) * Size, Vector3.UnitY);
            case ParticleShapeKind.Line:
                return (new Vector3((random.Value - 0.5f) * Size.X, 0, 0), Vector3.UnitY);
            case ParticleShapeKind.Mesh when Mesh != null && Mesh.Indices.Length > 0:
                return PickOnMesh(random, Mesh);
            default:
                return (Vector3.Zero, Vector3.UnitY);
        }
    }

    Vector3 PickOnDisc(Rng random, out float share)
    {
        share = 1 - Depth * (1 - MathF.Sqrt(random.Value));
        var (sin, cos) = MathF.SinCos(random.Value * Arc * Angles.ToRadians);
        return new Vector3(cos, 0, sin) * share;
    }

    static (Vector3 Position, Vector3 Direction) PickOnMesh(Rng random, Mesh mesh)
    {
        int triangle = random.Below(mesh.Indices.Length / 3) * 3;
        var positions = mesh.Positions.Items;
        var (a, b, c) = (positions[mesh.Indices[triangle]], positions[mesh.Indices[triangle + 1]], positions[mesh.Indices[triangle + 2]]);
        float u = random.Value, v = random.Value;
        if (u + v > 1) (u, v) = (1 - u, 1 - v);
        return (a + (b - a) * u + (c - a) * v, Normalize(Vector3.Cross(b - a, c - a)));
    }

    static Vector3 Normalize(Vector3 v) => v.LengthSquared() > 1e-12f ? Vector3.Normalize(v) : Vector3.UnitY;
}
