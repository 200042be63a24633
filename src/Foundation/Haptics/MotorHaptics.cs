using Engine.Device;

namespace Foundation.Haptics;

/// <summary>Stands in for a haptic engine: a plain motor, such as a gamepad's, plays the waveforms of its documents.</summary>
public sealed class MotorHaptics : IHapticsPlugin
{
    readonly Dictionary<string, HapticAndroidWaveform> m_waveforms = [];

    public bool HasVibrator => Platform.Vibrator.IsPresent;

    public bool HasHapticsSupport => Platform.Vibrator.HasAmplitudeControl;

    public void Register(HapticTimelineRender render)
    {
        foreach (var (name, waveform) in render.AhapNames.Zip(render.Waveforms)) m_waveforms[name] = waveform;
    }

    public void Play(string ahapName, float intensity)
    {
        if (m_waveforms.TryGetValue(ahapName, out var waveform))
            HapticPlayer.PlayWaveform(waveform.Timings, waveform.Amplitudes, intensity);
        else Log.Warning($"No haptic document is called \"{ahapName}\".");
    }

    public void Tap(float intensity, float sharpness) =>
        Platform.Vibrator.Vibrate(
            HapticTimelineUtility.AndroidTransientMs, HapticTimelineUtility.IOSIntensityToAndroidAmplitude(intensity, new()));

    public void Click() => Tap(0.5f, 1);

    public void Stop() => Platform.Vibrator.Cancel();
}
