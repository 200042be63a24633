using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Scales particle speed with the strength of the impact.</summary>
public sealed class ImpactSpeedVfx : ImpactVfx
{
    [Authored] Vector2 m_speedMultiplierRange = new(0.4f, 1.5f);

    protected override void OnImpact(float strength, List<ParticleSystem> systems)
    {
        float factor = Factor(m_speedMultiplierRange, strength);
        if (Mathx.Approximately(factor, 1)) return;
        foreach (var system in systems)
        {
            var effect = system.OwnEffect();
            effect.Speed = effect.Speed.Scale(factor);
        }
    }
}
