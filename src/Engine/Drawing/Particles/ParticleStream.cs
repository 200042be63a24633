namespace Engine.Drawing;

/// <summary>A per-particle value for custom shaders. Positions and velocities are in simulation space.</summary>
public enum ParticleStream
{
    Custom1,
    Custom2,

    /// <summary>Four numbers from 0 to 1 that stay the same for the particle.</summary>
    Random,

    /// <summary>The second set of texture coordinates: lower left and upper right corner.</summary>
    Uv2,

    /// <summary>The corners of the picture that is shown next, to be blended in by <see cref="FrameBlend"/>.</summary>
    NextUv,

    Center,
    Velocity,
    Size,

    /// <summary>In degrees.</summary>
    Rotation,

    /// <summary>In degrees a second.</summary>
    Spin,

    /// <summary>The noise at its position, from -1 to 1 on each axis.</summary>
    Noise,

    Speed,

    /// <summary>From 0 to 1.</summary>
    Life,

    InverseLifetime,

    /// <summary>The number of the picture.</summary>
    Frame,

    /// <summary>From 0 to 1 while a picture is shown.</summary>
    FrameBlend,

    /// <summary>See <see cref="ParticleLook.Roundness"/>.</summary>
    Roundness,
}
