using System.Numerics;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>How a particle's speed changes its appearance, in addition to its age.</summary>
public sealed class ParticleSpeedLook : ParticleCurves
{
    /// <summary>Speeds at which the curves begin and end.</summary>
    [Authored] public Vector2 Range { get; set; } = new(0, 1);

    internal float At(in Particle particle) =>
        Math.Clamp((particle.Way.Length() - Range.X) / MathF.Max(Range.Y - Range.X, 1e-6f), 0, 1);
}
