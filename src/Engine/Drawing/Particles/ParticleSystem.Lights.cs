/*
 * Adds a point light to the given collection for each living particle that the effect's light
 * ratio selects, using the size and color the particle has at this moment.
 */
using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The lights that particles emit.</summary>
public sealed partial class ParticleSystem
{
    internal void Shine(ref PointLights lamps)
    {
        if (m_effect == null || m_effect.Lights is not { } lights) return;
        var place = PlaceOfSpace(out float scale);
        for (int i = 0; i < m_count; i++)
        {
            ref readonly var particle = ref m_particles[i];
            // With a ratio of 0.25, only particles whose varied value lies below 0.25 shine.
            if (particle.IsGone || (lights.Ratio < 1 && particle.Vary(VaryLight) >= lights.Ratio)) continue;
            var (size, color) = SizeAndColor(particle, m_effect);
            float random = particle.Vary(VaryLight + 30), range = lights.Range.Evaluate(particle.Life, random);
            float intensity = lights.Intensity.Evaluate(particle.Life, random);
            // Uses the size after all curves, in world units: range 2, size 0.5 and scale 3 give
            // 3.
            if (lights.SizeAffectsRange) range *= size.X * scale;
            if (lights.AlphaAffectsIntensity) intensity *= color.A;
            lamps.Add(
                Vector3.Transform(particle.Position, place), range, lights.UsesParticleColor ? color : Color.White, intensity);
        }
    }
}
