using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Where particles are born and which way they set out. All shapes stand upright: their axis is y.</summary>
public sealed partial class ParticleShape
{
    [Authored] public ParticleShapeKind Kind { get; set; }

    [Authored] public float Radius { get; set; } = 0.5f;

    /// <summary>How much of the radius or box is used: 0 for the surface alone, 1 for all.</summary>
    [Authored] public float Depth { get; set; } = 1;

    /// <summary>Of a cone, in degrees from its axis.</summary>
    [Authored] public float Angle { get; set; } = 25;

    /// <summary>Of a cone: how far from its foot particles are born at most.</summary>
    [Authored] public float Length { get; set; }

    /// <summary>The radius of the tube that a donut is.</summary>
    [Authored] public float Tube { get; set; } = 0.1f;

    /// <summary>How much of the circle is used, in degrees.</summary>
    [Authored] public float Arc { get; set; } = 360;

    [Authored] public ParticleSweep Sweep { get; set; }

    /// <summary>Rounds a second.</summary>
    [Authored] public float SweepSpeed { get; set; } = 1;

    /// <summary>Births only at whole multiples of this share of the way; 0 for anywhere.</summary>
    [Authored] public float SweepStep { get; set; }

    /// <summary>Of a box or line; width and height of a picture.</summary>
    [Authored] public Vector3 Size { get; set; } = Vector3.One;

    /// <summary>Stretches the whole shape.</summary>
    [Authored] public Vector3 Scale { get; set; } = Vector3.One;

    [Authored] public Vector3 Position { get; set; }

    [Authored] public Vector3 Rotation { get; set; }

    /// <summary>0 keeps the shape's directions, 1 makes them random.</summary>
    [Authored] public float Disorder { get; set; }

    /// <summary>Particles are rotated to point their upper side along their start direction.</summary>
    [Authored] public bool Aligns { get; set; }

    [Authored] public Mesh? Mesh { get; set; }

    [Authored] public ParticleMeshPart MeshPart { get; set; }

    /// <summary>How far off the mesh particles are born.</summary>
    [Authored] public float MeshOffset { get; set; }

    [Authored] public Sprite? Picture { get; set; }

    /// <summary>No particles come from where the picture is clearer than this.</summary>
    [Authored] public float PictureThreshold { get; set; } = 0.5f;

    /// <summary>Particles take on the colour of the mesh or picture at their place of birth.</summary>
    [Authored] public bool GivesColor { get; set; }

    /// <summary>A place and a direction within the shape's own space.</summary>
    /// <param name="random">Decides on everything that is left to chance.</param>
    /// <param name="time">Seconds that the emitter has been at work.</param>
    /// <param name="share">The particle's number among those born at once, from 0 to below 1.</param>
    public ParticleStart Pick(Rng random, float time = 0, float share = 0)
    {
        var start = PickUnturned(random, time, share);
        var (position, direction) = (start.Position * Scale, start.Direction);
        if (Disorder > 0) direction = Normalize(Vector3.Lerp(direction, random.OnSphere(), Disorder));
        if (Rotation != Vector3.Zero)
        {
            var turn = Angles.FromEuler(Rotation);
            (position, direction) = (Vector3.Transform(position, turn), Vector3.Transform(direction, turn));
        }

        return new ParticleStart(position + Position, direction, GivesColor ? start.Color : Color.White);
    }

    ParticleStart PickUnturned(Rng random, float time, float share)
    {
        switch (Kind)
        {
            case ParticleShapeKind.Sphere:
            case ParticleShapeKind.Dome:
                var outward = random.OnSphere();
                if (Kind == ParticleShapeKind.Dome) outward.Y = MathF.Abs(outward.Y);
                return new ParticleStart(outward * (Radius * (1 - Depth * (1 - MathF.Cbrt(random.Value)))), outward);
            case ParticleShapeKind.Cone:
                var foot = OnArc(random, time, share);
                float reach = 1 - Depth * (1 - MathF.Sqrt(random.Value));
                var spread = MathF.SinCos(Angle * reach * Angles.ToRadians);
                var way = new Vector3(0, spread.Cos, 0) + foot * spread.Sin;
                return new ParticleStart(foot * (Radius * reach) + way * (Length > 0 ? Length * random.Value : 0), way);
            case ParticleShapeKind.Circle:
                var side = OnArc(random, time, share);
                return new ParticleStart(side * (Radius * (1 - Depth * (1 - MathF.Sqrt(random.Value)))), side);
            case ParticleShapeKind.Donut:
                var ring = OnArc(random, time, share);
                var (sin, cos) = MathF.SinCos(random.Value * MathF.Tau);
                var around = ring * cos + Vector3.UnitY * sin;
                return new ParticleStart(ring * Radius + around * (Tube * (1 - Depth * (1 - MathF.Sqrt(random.Value)))), around);
            case ParticleShapeKind.Box:
                return new ParticleStart(InBox(random) * Size, Vector3.UnitY);
            case ParticleShapeKind.Line:
                return new ParticleStart(new Vector3((Along(random, time, share) - 0.5f) * Size.X, 0, 0), Vector3.UnitY);
            case ParticleShapeKind.Mesh when Mesh != null && Mesh.Indices.Length > 0:
                return OnMesh(random, Mesh, Along(random, time, share));
            case ParticleShapeKind.Picture when Picture != null:
                return PlacesOf(Picture).Pick(random, Size);
            default:
                return new ParticleStart(Vector3.Zero, Vector3.UnitY);
        }
    }

    /// <summary>From 0 to 1 along whatever the shape is made of.</summary>
    float Along(Rng random, float time, float share)
    {
        float rounds = time * SweepSpeed;
        float along = Sweep switch
        {
            ParticleSweep.Round => rounds - MathF.Floor(rounds),
            ParticleSweep.BackAndForth => MathF.Abs(rounds - 2 * MathF.Round(rounds / 2)),
            ParticleSweep.Even => share,
            _ => random.Value,
        };
        return SweepStep > 0 ? MathF.Floor(along / SweepStep) * SweepStep : along;
    }

    Vector3 OnArc(Rng random, float time, float share)
    {
        var (sin, cos) = MathF.SinCos(Along(random, time, share) * Arc * Angles.ToRadians);
        return new Vector3(cos, 0, sin);
    }

    /// <summary>Within a box of size 1, as deep below its surface as allowed.</summary>
    Vector3 InBox(Rng random)
    {
        var place = new Vector3(random.Value - 0.5f, random.Value - 0.5f, random.Value - 0.5f);
        if (Depth >= 1) return place;
        int axis = random.Below(3);
        place[axis] = MathF.CopySign(0.5f - Depth * MathF.Abs(place[axis]), place[axis]);
        return place;
    }

    static Vector3 Normalize(Vector3 v) => v.LengthSquared() > 1e-12f ? Vector3.Normalize(v) : Vector3.UnitY;
}
