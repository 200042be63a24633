using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>How particles look over their life.</summary>
public sealed class ParticleLook : ParticleCurves
{
    [Authored] public ParticleMode Mode { get; set; }

    /// <summary>Which of them cover the others.</summary>
    [Authored] public ParticleOrder Order { get; set; }

    /// <summary>Units by which the whole system counts as farther than it is, among what is drawn from far to near.</summary>
    [Authored] public float SortingFudge { get; set; }

    /// <summary>
    /// One for each particle, or all in turn over its life if <see cref="ParticleCurves.Frames"/> says so. Without any it is a
    /// soft dot.
    /// </summary>
    [Authored] public Sprite[] Sprites { get; set; } = [];

    /// <summary>Columns and rows of pictures that each sprite is cut into.</summary>
    [Authored] public Vector2 Tiles { get; set; } = Vector2.One;

    /// <summary>The row that is used, 1 for the uppermost; 0 for all, -1 for one of each particle's own.</summary>
    [Authored] public int TileRow { get; set; }

    /// <summary>How often <see cref="ParticleCurves.Frames"/> is gone through in a life.</summary>
    [Authored] public float FrameCycles { get; set; } = 1;

    /// <summary>Pictures a second, in place of <see cref="ParticleCurves.Frames"/>.</summary>
    [Authored] public float FrameRate { get; set; }

    /// <summary>The picture that a particle begins with, from 0 to 1 for the last.</summary>
    [Authored] public MinMaxCurve? FirstFrame { get; set; }

    /// <summary>0 covers what lies behind, 1 only adds light.</summary>
    [Authored] public float Additive { get; set; }

    /// <summary>Those that face a camera lean to the side with it; otherwise they stay level.</summary>
    [Authored] public bool AllowRoll { get; set; } = true;

    /// <summary>Of stretched particles: their length over their width, and what their speed adds.</summary>
    [Authored] public Vector2 Stretch { get; set; } = new(1, 0.1f);

    /// <summary>Stretched particles keep their length when they fly towards the camera.</summary>
    [Authored] public bool FreeformStretching { get; set; }

    /// <summary>How much of the camera's own motion stretches particles as well, against its way.</summary>
    [Authored] public float CameraVelocityScale { get; set; }

    /// <summary>The part of the size by which the picture is moved from the particle's place.</summary>
    [Authored] public Vector2 Offset { get; set; }

    /// <summary>The shares of particles whose picture is mirrored, left to right and top to bottom.</summary>
    [Authored] public Vector2 Flipped { get; set; }

    /// <summary>The least and the most that a particle takes up of the picture's height.</summary>
    [Authored] public Vector2? SizeInView { get; set; }

    [Authored] public Mesh? Mesh { get; set; }

    [Authored] public ParticleSpeedLook? BySpeed { get; set; }
}
