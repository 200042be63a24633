using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>The emitter's shape: where particles spawn and their initial direction. The axis of all shapes is y.</summary>
public sealed class ParticleShape
{
    /// <summary>By sprite, since systems that share the effect may have different sources.</summary>
    readonly Dictionary<Sprite, SpriteEmissionPoints> m_places = [];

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

    /// <summary>Reads the picture now, not at the first birth.</summary>
    internal void Prepare(Renderer? source)
    {
        if (Kind == ParticleShapeKind.Picture && PictureOf(source) is var picture && picture != null) PlacesOf(picture);
        Texture?.Prepare();
    }

    /// <summary>The shape lies in the space of this renderer, not in that of the emitter.</summary>
    internal bool TakesFrom([NotNullWhen(true)] Renderer? source) =>
        source != null && (Kind, source) is (ParticleShapeKind.Mesh, MeshRenderer) or (ParticleShapeKind.Picture, SpriteRenderer);

    Mesh? MeshOf(Renderer? source) => source is MeshRenderer body && body != null ? body.Mesh : Mesh;

    Sprite? PictureOf(Renderer? source) => source is SpriteRenderer shown && shown != null ? shown.Sprite : Picture;

    SpriteEmissionPoints PlacesOf(Sprite picture)
    {
        if (m_places.TryGetValue(picture, out var places) && places.Threshold == PictureThreshold) return places;
        return m_places[picture] = new SpriteEmissionPoints(picture, PictureThreshold);
    }

    ParticleStart InPicture(Rng random, Sprite picture, SpriteRenderer? shown)
    {
        var start = PlacesOf(picture).Pick(random, Size);
        if (shown == null) return start;
        var place = new Vector3((start.Uv - picture.Pivot) * shown.Size, 0);
        return start with { Position = place * new Vector3(shown.Flip, 1), Color = start.Color * shown.Color };
    }

    ParticleStart OnMesh(Rng random, Mesh mesh, in ParticleBirth birth)
    {
        var part = SubMesh >= 0 ? mesh.GetSubMesh(Math.Min(SubMesh, mesh.SubMeshCount - 1)) : new SubMesh(0, mesh.Indices.Length);
        if (part.IndexCount < 3) return new ParticleStart(Vector3.Zero, Vector3.UnitY, default);
        var (triangle, corner, u, v) = PickInTriangle(random, part.IndexCount / 3, birth);
        var indices = mesh.Indices.Slice(part.FirstIndex + triangle * 3, 3);
        int ia = indices[corner], ib = indices[(corner + 1) % 3], ic = indices[(corner + 2) % 3];

        var positions = mesh.Positions.Items;
        var (a, b, c) = (positions[ia], positions[ib], positions[ic]);
        var normal = Normalize(Vector3.Cross(b - a, c - a));
        var colors = mesh.Colors.Items;
        var uvs = (Texture is { UvChannel: > 0 } ? mesh.Uv2 : mesh.Uv).Items;
        var uv = uvs.Length == positions.Length ? uvs[ia] * (1 - u - v) + uvs[ib] * u + uvs[ic] * v : default;
        return new ParticleStart(a + (b - a) * u + (c - a) * v + normal * MeshOffset, normal, uv)
        {
            Color = colors.Length > ia ? Color.FromRgba32(colors[ia]) : Color.White,
        };
    }

    /// <returns>A corner of a triangle, and how far the place lies from it towards the next two.</returns>
    (int Triangle, int Corner, float U, float V) PickInTriangle(Rng random, int triangles, in ParticleBirth birth)
    {
        float along = (Along(MeshSweep, random, birth) + ParticleSweep.RoundingTolerance) * triangles;
        int triangle = Math.Min((int)along, triangles - 1);
        if (MeshPart != ParticleMeshPart.Surface && MeshSweep is { Mode: not ParticleSweepMode.Random })
        {
            float round = (along - triangle) * 3;
            int passed = Math.Min((int)round, 2);
            return (triangle, passed, MeshPart == ParticleMeshPart.Edges ? round - passed : 0, 0);
        }

        float u = random.Value;
        if (MeshPart != ParticleMeshPart.Surface) return (triangle, random.Below(3), MeshPart == ParticleMeshPart.Edges ? u : 0, 0);
        float v = random.Value;
        return u + v > 1 ? (triangle, 0, 1 - u, 1 - v) : (triangle, 0, u, v);
    }
}

/// <summary>One of the four channels of a colour.</summary>
public enum ColorChannel
{
    Red,
    Green,
    Blue,
    Alpha,
}

/// <summary>The inputs from which a shape places one particle.</summary>
/// <param name="Time">Seconds that the emitter has been running.</param>
/// <param name="Share">The particle's number among those born at once, from 0 to below 1.</param>
/// <param name="Duration">Seconds of one round of the effect.</param>
/// <param name="Source">See <see cref="ParticleSystem.ShapeSource"/>.</param>
public readonly record struct ParticleBirth(float Time = 0, float Share = 0, float Duration = 1, Renderer? Source = null);

/// <summary>Which part of a mesh emits the particles.</summary>
public enum ParticleMeshPart
{
    Surface,
    Edges,
    Corners,
}

/// <summary>
/// A texture mapped onto a shape, which colours the particles and drops those spawned in its transparent parts.
/// </summary>
public sealed class ParticleShapeTexture
{
    SpritePixels? m_pixels;

    [Authored] public Sprite? Sprite { get; set; }

    /// <summary>Of a mesh: 0 lays the picture out by <see cref="Mesh.Uv"/>, 1 by <see cref="Mesh.Uv2"/>.</summary>
    [Authored] public int UvChannel { get; set; }

    /// <summary>Blends the four nearest pixels.</summary>
    [Authored] public bool IsBilinear { get; set; }

    [Authored] public ColorChannel ClipChannel { get; set; } = ColorChannel.Alpha;

    /// <summary>No particle is born where the <see cref="ClipChannel"/> is below this.</summary>
    [Authored] public float ClipThreshold { get; set; }

    [Authored] public bool GivesColor { get; set; } = true;

    [Authored] public bool GivesAlpha { get; set; } = true;

    /// <summary>Reads the picture, unless that was done before.</summary>
    internal SpritePixels? Prepare() =>
        Sprite == null ? null : m_pixels != null && m_pixels.Sprite == Sprite ? m_pixels : m_pixels = new SpritePixels(Sprite);

    internal ParticleStart Apply(in ParticleStart start)
    {
        if (Prepare() is not { IsEmpty: false } pixels) return start;
        var texel = pixels.At(start.Uv, IsBilinear);
        var tint = (GivesColor ? texel : Color.White).WithAlpha(GivesAlpha ? texel.A : 1);
        return start with { Color = start.Color * tint, IsClipped = texel.ToVector4()[(int)ClipChannel] < ClipThreshold };
    }
}

/// <summary>A particle's spawn position and direction.</summary>
/// <param name="Direction">Of length 1.</param>
/// <param name="Uv">The place within the shape's texture, from 0 to 1.</param>
public readonly record struct ParticleStart(Vector3 Position, Vector3 Direction, Vector2 Uv)
{
    /// <summary>The colour of the mesh, picture or texture at this place.</summary>
    public Color Color { get; init; } = Color.White;

    /// <summary>The shape's texture allows no birth here.</summary>
    public bool IsClipped { get; init; }
}

/// <summary>The visible points of a sprite and their colours, for emitting particles from it.</summary>
sealed class SpriteEmissionPoints
{
    /// <summary>The picture is looked at in as many columns and rows at most.</summary>
    const int MostSteps = 96;

    readonly List<(Vector2 Place, Color Color)> m_places = [];
    readonly Vector2 m_step;

    public SpriteEmissionPoints(Sprite picture, float threshold)
    {
        Threshold = threshold;
        var (area, pixels) = (picture.Area, new SpritePixels(picture));
        if (pixels.IsEmpty) return;
        int columns = (int)Math.Clamp(area.Width, 1, MostSteps), rows = (int)Math.Clamp(area.Height, 1, MostSteps);
        m_step = new Vector2(1f / columns, 1f / rows);
        for (int i = 0; i < columns * rows; i++)
        {
            var place = (new Vector2(i % columns, i / columns) + new Vector2(0.5f)) * m_step;
            var color = pixels.At(place);
            if (color.A > threshold) m_places.Add((place - new Vector2(0.5f), color));
        }
    }

    public float Threshold { get; }

    /// <summary>Any of the places; a picture without any is taken for a full rectangle.</summary>
    public ParticleStart Pick(Rng random, Vector3 size)
    {
        var (place, color) = m_places.Count > 0 ? m_places[random.Below(m_places.Count)] : (default, Color.White);
        var within = new Vector2(random.Value - 0.5f, random.Value - 0.5f) * (m_places.Count > 0 ? m_step : Vector2.One);
        place += within;
        return new ParticleStart(new Vector3(place, 0) * size, Vector3.UnitY, place + new Vector2(0.5f)) { Color = color };
    }
}
