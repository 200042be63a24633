using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A ribbon behind each particle.</summary>
public sealed class ParticleTrails
{
    /// <summary>Seconds that a place of the way stays visible.</summary>
    [Authored] public float Lifetime { get; set; } = 0.3f;

    /// <summary>From the particle to the end of its trail, in particle sizes.</summary>
    [Authored] public Curve Width { get; set; } = Curve.Straight(0, 1, 1, 0);

    /// <summary>From the particle to the end of its trail, multiplied with the particle's colour.</summary>
    [Authored] public Gradient Color { get; set; } = new(Maths.Color.White, Maths.Color.White.WithAlpha(0));
}
