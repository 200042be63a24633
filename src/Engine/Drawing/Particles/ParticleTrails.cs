using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Ribbons behind particles, or from one particle to the next.</summary>
public sealed class ParticleTrails
{
    const uint VaryRatio = 16, VaryLifetime = 46;

    /// <summary>How many ribbons run through all particles by age, as if strung on threads. 0 for a trail behind each.</summary>
    [Authored] public int Ribbons { get; set; }

    /// <summary>Ribbons begin at the emitter.</summary>
    [Authored] public bool StartsAtEmitter { get; set; }

    /// <summary>Units that a particle must move before its trail gets a new corner.</summary>
    [Authored] public float MinVertexDistance { get; set; }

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
    [Authored] public MinMaxCurve Width { get; set; } = new(Curve.Straight(0, 1, 1, 0));

    /// <summary>Otherwise the width is in units.</summary>
    [Authored] public bool SizeAffectsWidth { get; set; } = true;

    /// <summary>From the particle to the end of its trail.</summary>
    [Authored] public MinMaxGradient Color { get; set; } = new(new Gradient(Maths.Color.White, Maths.Color.White.WithAlpha(0)));

    /// <summary>The whole trail, over the life of its particle.</summary>
    [Authored] public MinMaxGradient? ColorOverLifetime { get; set; }

    /// <summary>The particle's own colour counts, too.</summary>
    [Authored] public bool InheritsColor { get; set; } = true;

    [Authored] public TrailTextureMode TextureMode { get; set; }

    /// <summary>How often the texture is repeated, along the trail and across it.</summary>
    [Authored] public Vector2 TextureScale { get; set; } = Vector2.One;

    /// <summary>Without a material of its own, the trail is lit as if it were round, and shadows fall on it.</summary>
    [Authored] public bool IsLit { get; set; }

    /// <summary>Units towards the sun at which a lit trail looks for shadows, so that near bodies don't darken it.</summary>
    [Authored] public float ShadowBias { get; set; }

    [Authored] public Material? Material { get; set; }

    internal bool HasTrail(in Particle particle) => Ratio >= 1 || particle.Vary(VaryRatio) < Ratio;

    internal float LifetimeOf(in Particle particle) =>
        MathF.Max(Lifetime.Evaluate(0, particle.Vary(VaryLifetime)) * (SizeAffectsLifetime ? particle.Size.X : 1), 0.001f);

    /// <summary>The trail of a dead particle is still visible.</summary>
    internal bool LastsBeyond(in Particle particle) =>
        !DieWithParticles && Ribbons == 0 && particle.Age < particle.Lifetime + LifetimeOf(particle);
}
