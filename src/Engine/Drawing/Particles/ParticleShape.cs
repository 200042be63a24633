using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The emitter's shape: where particles spawn and their initial direction. The axis of all shapes is y.</summary>
public sealed partial class ParticleShape
{
    [Authored] public ParticleShapeKind Kind { get; set; }

    [Authored] public float Radius { get; set; } = 0.5f;

    /// <summary>How much of the radius or box is used: 0 for the surface alone, 1 for all.</summary>
    [Authored] public float Depth { get; set; } = 1;

    /// <summary>Of a box: a <see cref="Depth"/> for each axis. Edges have none without it.</summary>
    [Authored] public Vector3? BoxDepth { get; set; }

    /// <summary>Of a cone, in degrees from its axis.</summary>
    [Authored] public float Angle { get; set; } = 25;

    /// <summary>Of a cone: how far from its foot particles are born at most.</summary>
    [Authored] public float Length { get; set; }

    /// <summary>The radius of the tube that a donut is.</summary>
    [Authored] public float Tube { get; set; } = 0.1f;

    /// <summary>How much of the circle is used, in degrees.</summary>
    [Authored] public float Arc { get; set; } = 360;

    /// <summary>Round the arc; births are random without one, as for all sweeps.</summary>
    [Authored] public ParticleSweep? ArcSweep { get; set; }

    /// <summary>Along a line, or from the inside of a round shape to its rim.</summary>
    [Authored] public ParticleSweep? RadiusSweep { get; set; }

    /// <summary>Through the corners, edges or triangles of a mesh, in their order.</summary>
    [Authored] public ParticleSweep? MeshSweep { get; set; }

    /// <summary>Of a box or line; width and height of a picture.</summary>
    [Authored] public Vector3 Size { get; set; } = Vector3.One;

    /// <summary>Stretches the whole shape.</summary>
    [Authored] public Vector3 Scale { get; set; } = Vector3.One;

    [Authored] public Vector3 Position { get; set; }

    [Authored] public Vector3 Rotation { get; set; }

    /// <summary>0 keeps the shape's directions, 1 makes them random.</summary>
    [Authored] public float Disorder { get; set; }

    /// <summary>0 keeps the shape's directions, 1 points them away from its middle.</summary>
    [Authored] public float Spherical { get; set; }

    /// <summary>Particles are rotated to point their upper side along their start direction.</summary>
    [Authored] public bool Aligns { get; set; }

    [Authored] public Mesh? Mesh { get; set; }

    [Authored] public ParticleMeshPart MeshPart { get; set; }

    /// <summary>The number of the one material whose triangles are used; -1 for all.</summary>
    [Authored] public int SubMesh { get; set; } = -1;

    /// <summary>How far off the mesh particles are born.</summary>
    [Authored] public float MeshOffset { get; set; }

    [Authored] public Sprite? Picture { get; set; }

    /// <summary>No particles come from where the picture is clearer than this.</summary>
    [Authored] public float PictureThreshold { get; set; } = 0.5f;

    /// <summary>Particles take on the colour of the mesh or picture at their place of birth.</summary>
    [Authored] public bool GivesColor { get; set; }

    [Authored] public ParticleShapeTexture? Texture { get; set; }

    /// <summary>A place and a direction within the shape's own space.</summary>
    /// <param name="random">Decides on everything that is left to chance.</param>
    public ParticleStart Pick(Rng random, in ParticleBirth birth = default)
    {
        var start = PickUnturned(random, birth);
        var (position, direction) = (start.Position * Scale, start.Direction);
        if (Spherical > 0) direction = Normalize(Vector3.Lerp(direction, Normalize(position), Spherical));
        if (Disorder > 0) direction = Normalize(Vector3.Lerp(direction, random.OnSphere(), Disorder));
        if (Rotation != Vector3.Zero)
        {
            var turn = Angles.FromEuler(Rotation);
            (position, direction) = (Vector3.Transform(position, turn), Vector3.Transform(direction, turn));
        }

        start = new ParticleStart(position + Position, direction, start.Uv) { Color = GivesColor ? start.Color : Color.White };
        return Texture != null ? Texture.Apply(start) : start;
    }

    ParticleStart PickUnturned(Rng random, in ParticleBirth birth)
    {
        switch (Kind)
        {
            case ParticleShapeKind.Sphere:
            case ParticleShapeKind.Dome:
                return InSphere(random, birth);
            case ParticleShapeKind.Cone:
                var foot = OnArc(random, birth);
                float reach = Reach(random, birth);
                var spread = MathF.SinCos(Angle * reach * Angles.ToRadians);
                var way = new Vector3(0, spread.Cos, 0) + foot * spread.Sin;
                return new ParticleStart(
                    foot * (Radius * reach) + way * (Length > 0 ? Length * random.Value : 0), way, FromAbove(foot * reach / 2));
            case ParticleShapeKind.Circle:
                var side = OnArc(random, birth);
                var inDisc = side * Reach(random, birth);
                return new ParticleStart(inDisc * Radius, side, FromAbove(inDisc / 2));
            case ParticleShapeKind.Donut:
                var ring = OnArc(random, birth);
                var (sin, cos) = MathF.SinCos(random.Value * MathF.Tau);
                var around = ring * cos + Vector3.UnitY * sin;
                var inTube = ring * Radius + around * (Tube * Reach(random, birth));
                return new ParticleStart(inTube, around, FromAbove(inTube / MathF.Max(2 * (Radius + Tube), 1e-6f)));
            case ParticleShapeKind.Box:
            case ParticleShapeKind.BoxEdges:
                var inBox = InBox(random);
                return new ParticleStart(inBox * Size, Vector3.UnitY, FromAbove(inBox));
            case ParticleShapeKind.Line:
                var onLine = new Vector3(Along(RadiusSweep, random, birth) - 0.5f, 0, 0);
                return new ParticleStart(onLine * Size.X, Vector3.UnitY, FromAbove(onLine));
            case ParticleShapeKind.Mesh when MeshOf(birth.Source) is var mesh && mesh != null && mesh.Indices.Length > 0:
                return OnMesh(random, mesh, birth);
            case ParticleShapeKind.Picture when PictureOf(birth.Source) is var picture && picture != null:
                return InPicture(random, picture, birth.Source as SpriteRenderer);
            default:
                return new ParticleStart(Vector3.Zero, Vector3.UnitY, FromAbove(Vector3.Zero));
        }
    }

    ParticleStart InSphere(Rng random, in ParticleBirth birth)
    {
        var outward = random.OnSphere();
        if (Kind == ParticleShapeKind.Dome) outward.Y = MathF.Abs(outward.Y);
        if (ArcSweep != null || Arc < 360)
            outward = OnArc(random, birth) * (outward with { Y = 0 }).Length() + Vector3.UnitY * outward.Y;
        float reach = 1 - Depth * (1 - (RadiusSweep != null ? RadiusSweep.At(random, birth) : MathF.Cbrt(random.Value)));
        return new ParticleStart(outward * (Radius * reach), outward, FromAbove(outward * reach / 2));
    }

    /// <summary>The share of a disc's radius. Random ones cover its area evenly.</summary>
    float Reach(Rng random, in ParticleBirth birth) =>
        1 - Depth * (1 - (RadiusSweep != null ? RadiusSweep.At(random, birth) : MathF.Sqrt(random.Value)));

    Vector3 OnArc(Rng random, in ParticleBirth birth)
    {
        var (sin, cos) = MathF.SinCos(Along(ArcSweep, random, birth) * Arc * Angles.ToRadians);
        return new Vector3(cos, 0, sin);
    }

    /// <summary>Within a box of size 1, as deep below its surface or edges as allowed.</summary>
    Vector3 InBox(Rng random)
    {
        var place = new Vector3(random.Value - 0.5f, random.Value - 0.5f, random.Value - 0.5f);
        bool isOnEdges = Kind == ParticleShapeKind.BoxEdges;
        var depth = BoxDepth ?? new Vector3(isOnEdges ? 0 : Depth);
        if (depth is { X: >= 1, Y: >= 1, Z: >= 1 }) return place;
        for (int axis = random.Below(3), left = isOnEdges ? 2 : 1; left > 0; left--, axis = (axis + 1) % 3)
            place[axis] = MathF.CopySign(0.5f - depth[axis] * MathF.Abs(place[axis]), place[axis]);
        return place;
    }

    static float Along(ParticleSweep? sweep, Rng random, in ParticleBirth birth) =>
        sweep != null ? sweep.At(random, birth) : random.Value;

    /// <summary>The texture of a plain shape lies flat on it.</summary>
    static Vector2 FromAbove(Vector3 inUnitBox) => new(inUnitBox.X + 0.5f, inUnitBox.Z + 0.5f);

    static Vector3 Normalize(Vector3 v) => v.LengthSquared() > 1e-12f ? Vector3.Normalize(v) : Vector3.UnitY;
}
