using System.Numerics;

namespace Foundation.ParticleEffects;

/// <summary>Modifiers for one play of an effect. Unset values have no effect.</summary>
/// <param name="EmissionMultiplier">Of rate and bursts.</param>
/// <param name="ScaleMultiplier">Of the sizes.</param>
/// <param name="SpeedMultiplier">Of the speeds at birth.</param>
/// <param name="LifetimeMultiplier">Of the lifetimes.</param>
/// <param name="ImpactVelocity">Added to the velocity of all particles.</param>
public readonly record struct EffectModifiers(
    float? EmissionMultiplier = null,
    float? ScaleMultiplier = null,
    float? SpeedMultiplier = null,
    float? LifetimeMultiplier = null,
    Vector2 ImpactVelocity = default)
{
    public static readonly EffectModifiers Default = new(1, 1, 1, 1);
}
