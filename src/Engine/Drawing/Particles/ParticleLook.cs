using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>How particles look over their life.</summary>
public sealed class ParticleLook : ParticleCurves
{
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

    /// <param name="chance">From 0 to 1.</param>
    /// <returns>0 for <see cref="Mesh"/>, 1 for the first of <see cref="MoreMeshes"/>.</returns>
    internal int PickMesh(float chance)
    {
        if (MoreMeshes.Length == 0) return 0;
        float sum = 0;
        for (int i = 0; i < MeshCount; i++) sum += WeightOf(i);
        float rest = chance * sum;
        int mesh = 0;
        while (mesh < MoreMeshes.Length && (rest -= WeightOf(mesh)) > 0) mesh++;
        return mesh;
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
