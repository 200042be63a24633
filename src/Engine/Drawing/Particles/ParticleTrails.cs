using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Ribbons behind particles, or from one particle to the next.</summary>
public sealed class ParticleTrails
{
    /// <summary>How many ribbons run through all particles by age, as if strung on threads. 0 for a trail behind each.</summary>
    [Authored] public int Ribbons { get; set; }

    /// <summary>Ribbons begin at the emitter.</summary>
    [Authored] public bool StartsAtEmitter { get; set; }

    /// <summary>The share of particles that have a trail.</summary>
    [Authored] public float Ratio { get; set; } = 1;

    /// <summary>Seconds that a point of the trail stays visible.</summary>
    [Authored] public MinMaxCurve Lifetime { get; set; } = 0.3f;

    /// <summary>Large particles have longer trails: the lifetime holds for those of one unit.</summary>
    [Authored] public bool SizeAffectsLifetime { get; set; }

    /// <summary>Trails stay where they were left, even if the particles move along with an object.</summary>
    [Authored] public bool InWorld { get; set; }

    /// <summary>Otherwise trails fade away by themselves after the end of their particles.</summary>
    [Authored] public bool DieWithParticles { get; set; } = true;

    /// <summary>From the particle to the end of its trail, in particle sizes.</summary>
    [Authored] public Curve Width { get; set; } = Curve.Straight(0, 1, 1, 0);

    /// <summary>Otherwise the width is in units.</summary>
    [Authored] public bool SizeAffectsWidth { get; set; } = true;

    /// <summary>From the particle to the end of its trail.</summary>
    [Authored] public Gradient Color { get; set; } = new(Maths.Color.White, Maths.Color.White.WithAlpha(0));

    /// <summary>The whole trail, over the life of its particle.</summary>
    [Authored] public MinMaxGradient? ColorOverLifetime { get; set; }

    /// <summary>The particle's own colour counts, too.</summary>
    [Authored] public bool InheritsColor { get; set; } = true;

    /// <summary>Units after which the texture repeats; 0 draws it out over the whole length.</summary>
    [Authored] public float TextureLength { get; set; }

    [Authored] public Material? Material { get; set; }
}
