/*
 * Setting a volume enables this component and its source; OnUpdate then closes a share of the
 * remaining gap in each frame, snaps to the target and disables the component again.
 */
using Engine.Audio;
using Foundation.Timing;

namespace Foundation;

/// <summary>Fades a sound in and out, and disables it once it is silent.</summary>
public sealed class AudioSourceFader : Component
{
    const float Pace = 20;
    const float Tolerance = 0.0001f;
    const float Silence = 0.001f;

    [Authored] AudioSource m_source = null!;
    [Authored] float m_onVolume = 1;
    [Authored] float m_offVolume;

    float m_targetVolume;

    /// <summary>Enabled only while it fades.</summary>
    public override void OnCreate()
    {
        m_targetVolume = m_source.Volume;
        Enabled = false;
    }

    [Callable]
    public void Fade(bool isOn) => SetVolume(isOn ? m_onVolume : m_offVolume);

    public void SetVolume(float volume)
    {
        m_source.Enabled = true;
        Enabled = true;
        m_targetVolume = volume;
    }

    public override void OnUpdate()
    {
        float rest = m_targetVolume - m_source.Volume;
        // A step of 0.01 s closes 20% of the gap. The clamp stops steps above 0.05 s from
        // overshooting.
        m_source.Volume += rest * Math.Clamp(Pace * TimeUtility.ClampedDeltaTime, 0, 1);
        if (MathF.Abs(m_targetVolume - m_source.Volume) > Tolerance) return;
        m_source.Volume = m_targetVolume;
        // Tests the target, so fading to a faint but audible volume leaves the source enabled.
        if (m_targetVolume < Silence) m_source.Enabled = false;
        Enabled = false;
    }
}
