using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Scales particle size with the strength of the impact.</summary>
public sealed class ImpactSizeVfx : ImpactVfx
{
    [Authored] Vector2 m_sizeMultiplierRange = new(0.5f, 1);

    /// <summary>The systems whose particles follow the impact.</summary>
    [Authored] readonly List<ParticleSystem?> m_sizedSystems = [];

    protected override void OnImpact(float strength, List<ParticleSystem> systems)
    {
        float factor = Factor(m_sizeMultiplierRange, strength);
        if (Mathx.Approximately(factor, 1)) return;
        foreach (var system in m_sizedSystems)
        {
            if (system == null) continue;
            var effect = system.OwnEffect();
            effect.Size = effect.Size.Scale(factor);
        }
    }
}
