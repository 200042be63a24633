/*
 * Multiplies the velocity curves of the systems it is handed by one factor, which Factor derives
 * from the authored range and the impact's strength.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Scales the particles' velocity over lifetime with the strength of the impact.</summary>
public sealed class ImpactVelocityVfx : ImpactVfx
{
    [Authored] Vector2 m_velocityMultiplierRange = new(0.4f, 1.5f);

    protected override void OnImpact(float strength, List<ParticleSystem> systems)
    {
        float factor = Factor(m_velocityMultiplierRange, strength);
        if (Mathx.Approximately(factor, 1)) return;
        foreach (var system in systems)
        {
            // An axis that has no curve stays null instead of gaining one.
            var motion = system.OwnEffect().Motion;
            (motion.X, motion.Y, motion.Z) = (motion.X?.Scale(factor), motion.Y?.Scale(factor), motion.Z?.Scale(factor));
        }
    }
}
