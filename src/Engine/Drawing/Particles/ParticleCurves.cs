using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A particle's appearance as curves over a value from 0 to 1: its normalised age or speed.</summary>
public abstract class ParticleCurves
{
    const uint VarySize = 21, VaryHeight = 25, VaryDepth = 26, VaryColor = 22, VarySpin = 10, VarySpinX = 40, VarySpinY = 41;

    /// <summary>Applied to the size at birth.</summary>
    [Authored] public MinMaxCurve? Size { get; set; }

    /// <summary>Applied to the height alone, for what is stretched or squeezed.</summary>
    [Authored] public MinMaxCurve? Height { get; set; }

    /// <summary>Applied to the depth of bodies alone.</summary>
    [Authored] public MinMaxCurve? Depth { get; set; }

    /// <summary>Multiplied with the colour at birth.</summary>
    [Authored] public MinMaxGradient? Color { get; set; }

    /// <summary>Degrees a second.</summary>
    [Authored] public MinMaxCurve? Spin { get; set; }

    /// <summary>About the other two axes: see <see cref="ParticleEffect.RotationX"/>.</summary>
    [Authored] public MinMaxCurve? SpinX { get; set; }

    [Authored] public MinMaxCurve? SpinY { get; set; }

    /// <summary>The number of the picture, from 0 to 1 for the last.</summary>
    [Authored] public MinMaxCurve? Frames { get; set; }

    internal bool HasSpin => Spin != null || Tilts;

    internal bool Tilts => SpinX != null || SpinY != null;

    internal void Apply(in Particle particle, float time, ref Vector3 size, ref Color color)
    {
        if (Size != null) size *= Size.Evaluate(time, particle.Vary(VarySize));
        if (Height != null) size.Y *= Height.Evaluate(time, particle.Vary(VaryHeight));
        if (Depth != null) size.Z *= Depth.Evaluate(time, particle.Vary(VaryDepth));
        if (Color != null) color *= Color.Evaluate(time, particle.Vary(VaryColor));
    }

    internal Vector3 SpinAt(in Particle particle, float time) => new(
        SpinX == null ? 0 : SpinX.Evaluate(time, particle.Vary(VarySpinX)),
        SpinY == null ? 0 : SpinY.Evaluate(time, particle.Vary(VarySpinY)),
        Spin == null ? 0 : Spin.Evaluate(time, particle.Vary(VarySpin)));
}
