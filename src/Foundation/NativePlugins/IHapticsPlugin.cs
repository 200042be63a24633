using Foundation.Haptics;

namespace Foundation;

/// <summary>
/// A phone's haptic engine: it plays taps of any strength, and preloaded pattern documents. All calls return at once.
/// </summary>
public interface IHapticsPlugin
{
    bool HasVibrator { get; }

    /// <summary>Older phones have a vibrator without an engine.</summary>
    bool HasHapticsSupport { get; }

    /// <summary>Keeps the documents of a render under their names.</summary>
    void Register(HapticTimelineRender render);

    /// <param name="ahapName">Of a registered document.</param>
    /// <param name="intensity">1 is as written.</param>
    void Play(string ahapName, float intensity);

    /// <param name="intensity">From 0 to 1.</param>
    /// <param name="sharpness">From 0, dull, to 1, crisp.</param>
    void Tap(float intensity, float sharpness);

    void Click();

    void Stop();
}
