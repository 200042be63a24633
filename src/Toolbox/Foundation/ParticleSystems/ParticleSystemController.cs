/*
 * Passes each command on to all systems of an array. Playing and pausing both go through
 * SetPlaying, which differs only in the emission switch, while the multiplier scales rates
 * remembered from its first use.
 */
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleSystems;

/// <summary>Starts and stops several particle systems together, and scales their emission.</summary>
public sealed class ParticleSystemController : Component
{
    [Authored] ParticleSystem[] m_systems = [];

    (float OverTime, float OverDistance)[]? m_defaultEmissions;

    /// <summary>
    /// New systems drop the remembered rates, which are matched to the array by index.
    /// </summary>
    public ParticleSystem[] Systems { get => m_systems; set => (m_systems, m_defaultEmissions) = (value, null); }

    public bool IsPlaying { get; private set; }

    /// <summary>That of the first system's particles.</summary>
    public Color Color => m_systems[0].Effect!.Color.ColorMax;

    public override void OnCreate() =>
        IsPlaying = m_systems.Length > 0 && m_systems[0].Effect != null && m_systems[0].Effect!.Emission.Enabled;

    public void Play() => SetPlaying(true);

    /// <summary>No new particles are born; the living ones finish their lives.</summary>
    public void Pause() => SetPlaying(false);

    public void Stop()
    {
        foreach (var system in m_systems) system.Stop();
    }

    public void EnableEmission() => SetEmissionEnabled(true);

    public void DisableEmission() => SetEmissionEnabled(false);

    public void SetEmissionEnabled(bool isEnabled)
    {
        foreach (var system in m_systems) system.OwnEffect().Emission.Enabled = isEnabled;
    }

    /// <param name="speed">1 sends as many particles as authored.</param>
    public void SetEmissionMultiplier(float speed)
    {
        // Read once, before any factor is overwritten, so that multipliers don't compound: with an
        // authored rate of 10, a speed of 2 gives 20 and a later 0.5 gives 5, not 10.
        m_defaultEmissions ??= Array.ConvertAll(
            m_systems, static s => (s.OwnEffect().Emission.RateFactor, s.OwnEffect().Emission.DistanceFactor));
        for (int i = 0; i < m_systems.Length; i++)
        {
            if (!m_systems[i].IsPlaying) m_systems[i].Play();
            var emission = m_systems[i].OwnEffect().Emission;
            emission.RateFactor = m_defaultEmissions[i].OverTime * speed;
            emission.DistanceFactor = m_defaultEmissions[i].OverDistance * speed;
        }
    }

    void SetPlaying(bool isPlaying)
    {
        IsPlaying = isPlaying;
        // Played even for a pause, since the particles already born need a running system; only
        // the emission goes off.
        foreach (var system in m_systems) system.Play();
        SetEmissionEnabled(isPlaying);
    }
}
