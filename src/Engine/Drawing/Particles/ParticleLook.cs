using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>How particles look over their life.</summary>
public sealed class ParticleLook : ParticleCurves
{
    /// <summary>In pixels.</summary>
    const int DotSize = 64;

    const uint VaryFrame = 20, VaryRow = 27, VaryFlipX = 28, VaryFlipY = 29, VaryMesh = 31;

    internal static readonly Vector4 WholeUv = new(0, 0, 1, 1);

    static Texture? s_dot;

    [Authored] public ParticleMode Mode { get; set; }

    /// <summary>For those that face the camera, tumble or are bodies, in place of what their mode does by itself.</summary>
    [Authored] public ParticleAlignment? Alignment { get; set; }

    /// <summary>Which of them cover the others.</summary>
    [Authored] public ParticleOrder Order { get; set; }

    /// <summary>Units by which the whole system counts as farther than it is, among what is drawn from far to near.</summary>
    [Authored] public float SortingFudge { get; set; }

    /// <summary>
    /// One for each particle, or all in turn over its life if <see cref="ParticleCurves.Frames"/> says so. Without any it is a
    /// soft dot.
    /// </summary>
    [Authored] public Sprite[] Sprites { get; set; } = [];

    /// <summary>Columns and rows of pictures that each sprite, or the texture of a body, is cut into.</summary>
    [Authored] public Vector2 Tiles { get; set; } = Vector2.One;

    /// <summary>The row that is used, 1 for the uppermost; 0 for all, -1 for one of each particle's own.</summary>
    [Authored] public int TileRow { get; set; }

    /// <summary>How often <see cref="ParticleCurves.Frames"/> is gone through in a life.</summary>
    [Authored] public float FrameCycles { get; set; } = 1;

    /// <summary>Pictures a second, in place of <see cref="ParticleCurves.Frames"/>.</summary>
    [Authored] public float FrameRate { get; set; }

    /// <summary>The picture that a particle begins with, from 0 to 1 for the last.</summary>
    [Authored] public MinMaxCurve? FirstFrame { get; set; }

    /// <summary>The texture coordinates that show the picture of the moment; the others span the whole texture.</summary>
    [Authored] public UvChannels AnimatedUvs { get; set; } = UvChannels.First | UvChannels.Second;

    /// <summary>For the shader quad-lit, by the stream of this name: 0 is lit as a flat card, 1 as a ball.</summary>
    [Authored] public float Roundness { get; set; }

    /// <summary>0 covers what lies behind, 1 only adds light.</summary>
    [Authored] public float Additive { get; set; }

    /// <summary>Particles that face a camera lean to the side with it; otherwise they stay level.</summary>
    [Authored] public bool AllowRoll { get; set; } = true;

    /// <summary>Of stretched particles: their length over their width, and what their speed adds.</summary>
    [Authored] public Vector2 Stretch { get; set; } = new(1, 0.1f);

    /// <summary>Stretched particles keep their length when they fly towards the camera.</summary>
    [Authored] public bool FreeformStretching { get; set; }

    /// <summary>How much of the camera's own motion stretches particles as well, against its way.</summary>
    [Authored] public float CameraVelocityScale { get; set; }

    /// <summary>The part of the size by which the picture is moved from the particle's place.</summary>
    [Authored] public Vector2 Offset { get; set; }

    /// <summary>The same at right angles to the picture, in parts of the depth.</summary>
    [Authored] public float DepthOffset { get; set; }

    /// <summary>The share of bodies that are mirrored front to back. Mirrored bodies need a material without culling.</summary>
    [Authored] public float DepthFlipped { get; set; }

    /// <summary>The shares of particles whose picture is mirrored, left to right and top to bottom.</summary>
    [Authored] public Vector2 Flipped { get; set; }

    /// <summary>The least and the most that a particle takes up of the picture's height.</summary>
    [Authored] public Vector2? SizeInView { get; set; }

    [Authored] public Mesh? Mesh { get; set; }

    /// <summary>Further bodies: each particle has one of them or <see cref="Mesh"/>.</summary>
    [Authored] public Mesh[] MoreMeshes { get; set; } = [];

    /// <summary>How often each body comes up, <see cref="Mesh"/> first; all equally often if empty.</summary>
    [Authored] public float[] MeshWeights { get; set; } = [];

    [Authored] public ParticleSpeedLook? BySpeed { get; set; }

    /// <summary>The pictures of one sprite that a particle may show.</summary>
    internal int TileCount => Math.Max((int)Tiles.X, 1) * (TileRow == 0 ? Math.Max((int)Tiles.Y, 1) : 1);

    internal int MeshCount => 1 + MoreMeshes.Length;

    internal int FrameCount => Math.Max(Sprites.Length, 1) * TileCount;

    /// <summary>Of all flat particles.</summary>
    internal Texture Texture => Sprites.Length > 0 ? Sprites[0].Texture : Dot;

    /// <summary>A soft white dot, for effects without a sprite.</summary>
    internal static Texture Dot
    {
        get
        {
            if (s_dot == null) s_dot = new Texture("Dot", DotSize, DotSize, mipmaps: true, paint: PaintDot);
            return s_dot;
        }
    }

    /// <returns>0 for <see cref="Mesh"/>, 1 for the first of <see cref="MoreMeshes"/>.</returns>
    internal int MeshOf(in Particle particle)
    {
        if (MoreMeshes.Length == 0) return 0;
        float sum = 0;
        for (int i = 0; i < MeshCount; i++) sum += WeightOf(i);
        float rest = particle.Vary(VaryMesh) * sum;
        int mesh = 0;
        while (mesh < MoreMeshes.Length && (rest -= WeightOf(mesh)) > 0) mesh++;
        return mesh;
    }

    internal bool IsFlippedX(in Particle particle) => particle.IsAmong(Flipped.X, VaryFlipX);

    internal bool IsFlippedY(in Particle particle) => particle.IsAmong(Flipped.Y, VaryFlipY);

    /// <summary>The particle's sprite: its width and height at size 1, and its part of the texture.</summary>
    internal (Vector2 Proportion, Vector4 Uv) Picture(in Particle particle, int framesAhead = 0)
    {
        bool isBody = Mode == ParticleMode.Mesh;
        if (Sprites.Length == 0 && !isBody) return (Vector2.One, WholeUv);
        int columns = Math.Max((int)Tiles.X, 1), rows = Math.Max((int)Tiles.Y, 1);
        int firstRow = Math.Clamp(TileRow < 0 ? (int)(particle.Vary(VaryRow) * rows) : TileRow - 1, 0, rows - 1);
        int tiles = TileCount, frame = ((int)FrameOf(particle) + framesAhead) % FrameCount;
        var sprite = Sprites.Length > 0 ? Sprites[frame / tiles] : null;
        var (size, uv) = sprite != null ? (sprite.Area.Size / Tiles, sprite.TextureCoordinates) : (Vector2.One, WholeUv);
        if (columns * rows > 1) uv = Tile(uv, frame % tiles % columns, firstRow + frame % tiles / columns);
        if (!isBody && IsFlippedX(particle)) (uv.X, uv.Z) = (uv.Z, uv.X);
        if (!isBody && IsFlippedY(particle)) (uv.Y, uv.W) = (uv.W, uv.Y);
        return (size / MathF.Max(size.X, size.Y), uv);
    }

    internal Vector4 UvOf(in Particle particle, UvChannels channel) =>
        (AnimatedUvs & channel) != 0 ? Picture(particle).Uv : WholeUv;

    /// <summary>The number of the picture that is shown now, and how much of its time is over. It may exceed the count.</summary>
    internal float FrameOf(in Particle particle)
    {
        int count = FrameCount;
        float random = particle.Vary(VaryFrame);
        int first = FirstFrame != null ? (int)FrameAt(FirstFrame.Evaluate(0, random), count) : 0;
        if (FrameRate > 0) return first + particle.Age * FrameRate;
        if (BySpeed is { Frames: not null } bySpeed)
            return first + FrameAt(bySpeed.Frames.Evaluate(bySpeed.At(particle), random), count);
        if (Frames == null) return FirstFrame != null ? first : (int)FrameAt(random, count);
        float time = FrameCycles == 1 ? particle.Life : particle.Life * FrameCycles % 1;
        return first + FrameAt(Frames.Evaluate(time, random), count);
    }

    static void PaintDot(Texture dot)
    {
        byte[] pixels = new byte[DotSize * DotSize * 4];
        for (int i = 0; i < DotSize * DotSize; i++)
        {
            var place = new Vector2(i % DotSize + 0.5f, i / DotSize + 0.5f) / (DotSize / 2f) - Vector2.One;
            float light = Mathx.SmoothStep((1 - place.Length()) * 1.6f);
            pixels.AsSpan(i * 4, 4).Fill((byte)(light * 255));
        }

        dot.Update(0, 0, DotSize, DotSize, pixels);
    }

    static float FrameAt(float share, int count) => Math.Clamp(share * count, 0, count - 0.001f);

    /// <summary>The first tile is at the upper left.</summary>
    Vector4 Tile(Vector4 sheet, int column, int row)
    {
        var size = new Vector2(sheet.Z - sheet.X, sheet.W - sheet.Y) / Tiles;
        var corner = new Vector2(sheet.X + column * size.X, sheet.W - (row + 1) * size.Y);
        return new Vector4(corner, corner.X + size.X, corner.Y + size.Y);
    }

    float WeightOf(int mesh) => MeshWeights.Length == 0 ? 1 : mesh < MeshWeights.Length ? MathF.Max(0, MeshWeights[mesh]) : 0;
}

/// <summary>The base orientation to which a particle's own rotation is applied.</summary>
public enum ParticleAlignment
{
    /// <summary>The camera's axes.</summary>
    View,

    World,
    Emitter,

    /// <summary>Towards the camera's position, which differs from <see cref="View"/> at the sides of a wide picture.</summary>
    Eye,

    /// <summary>The particle's z axis points along its velocity.</summary>
    Velocity,
}

/// <summary>The order in which the particles of a system are drawn; later ones cover those before.</summary>
public enum ParticleOrder
{
    OldestFirst,
    YoungestFirst,
    FarthestFirst,
    NearestFirst,
}
