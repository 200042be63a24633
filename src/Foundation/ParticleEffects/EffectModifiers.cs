using System.Numerics;

namespace Foundation.ParticleEffects;

/// <summary>Changes one shot of an effect. What is missing changes nothing.</summary>
/// <param name="EmissionMultiplier">Of rate and bursts.</param>
/// <param name="ScaleMultiplier">Of the sizes.</param>
/// <param name="SpeedMultiplier">Of the speeds at birth.</param>
/// <param name="LifetimeMultiplier">Of the lifetimes.</param>
/// <param name="ImpactVelocity">What all particles are given on top.</param>
public readonly record struct EffectModifiers(
    float? EmissionMultiplier = null,
    float? ScaleMultiplier = null,
    float? SpeedMultiplier = null,
    float? LifetimeMultiplier = null,
    Vector2 ImpactVelocity = default)
{
    public static readonly EffectModifiers Default = new(1, 1, 1, 1);
}
