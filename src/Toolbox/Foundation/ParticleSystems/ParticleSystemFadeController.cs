/*
 * Starts one colour tween per reference, all with the same duration and ease, towards the colour
 * that the given selector picks.
 */
using Engine.Maths;
using Foundation.Tweening;

namespace Foundation.ParticleSystems;

/// <summary>Fades particle systems in and out together, with the particles that already fly.</summary>
public sealed class ParticleSystemFadeController : Component
{
    [Authored] List<ParticleSystemFadeReference> m_fadeReferences = [];
    [Authored] float m_fadeDuration = 0.5f;
    [Authored] EaseSelector m_particleFadeEase = EaseSelector.Default;

    public Promise FadeIn() => Fade(static r => r.EnabledParticleColor);

    public Promise FadeOut() => Fade(static r => r.DisabledParticleColor);

    Promise Fade(Func<ParticleSystemFadeReference, Color> color)
    {
        foreach (var reference in m_fadeReferences)
            reference.ParticleSystem.JTColor(color(reference), m_fadeDuration, m_particleFadeEase);
        // Waits for the time, not for the tweens, so an empty list takes just as long.
        return Promise.Wait(m_fadeDuration);
    }
}
