using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>What a particle's speed changes about its look, on top of what its age does.</summary>
public sealed class ParticleSpeedLook
{
    /// <summary>Speeds at which the curves begin and end.</summary>
    [Authored] public Vector2 Range { get; set; } = new(0, 1);

    [Authored] public MinMaxCurve? Size { get; set; }

    [Authored] public MinMaxCurve? Height { get; set; }

    [Authored] public MinMaxCurve? Depth { get; set; }

    [Authored] public MinMaxGradient? Color { get; set; }

    /// <summary>Degrees a second.</summary>
    [Authored] public MinMaxCurve? Spin { get; set; }

    [Authored] public MinMaxCurve? SpinX { get; set; }

    [Authored] public MinMaxCurve? SpinY { get; set; }

    /// <summary>The number of the picture, from 0 to 1 for the last, in place of <see cref="ParticleLook.Frames"/>.</summary>
    [Authored] public MinMaxCurve? Frames { get; set; }

    internal float At(in Particle particle) => Math.Clamp((particle.Way.Length() - Range.X) / MathF.Max(Range.Y - Range.X, 1e-6f), 0, 1);
}
