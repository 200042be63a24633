/*
 * Keeps the last duration and amplitude set, and passes both to TalvenAndroidVibration when
 * VibrateTransient is called.
 */
using System.Globalization;
using Engine.UI;

namespace Foundation.Haptics;

/// <summary>Lets developers try vibration durations and strengths. Sliders and a button call it.</summary>
public sealed class TalvenVibrationTester : Component
{
    [Authored] Text m_millisecondsText = null!;
    [Authored] Text m_amplitudeText = null!;

    /// <summary>
    /// Used until a setter is called; only the setters write the texts.
    /// </summary>
    int m_milliseconds = 100;
    int m_amplitude = 128;

    [Callable]
    public void SetMilliseconds(float ms)
    {
        // Clamps first, then drops the fraction: 620 gives 500, and 99.9 gives 99.
        m_milliseconds = (int)Math.Clamp(ms, 0, 500);
        m_millisecondsText.Value = m_milliseconds.ToString(CultureInfo.InvariantCulture);
    }

    [Callable]
    public void SetAmplitude(float amp)
    {
        m_amplitude = (int)Math.Clamp(amp, 0, 255);
        m_amplitudeText.Value = m_amplitude.ToString(CultureInfo.InvariantCulture);
    }

    [Callable]
    public void VibrateTransient() => TalvenAndroidVibration.Vibrate(m_milliseconds, m_amplitude);
}
