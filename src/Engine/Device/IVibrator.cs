namespace Engine.Device;

/// <summary>The vibration motor of a phone. Calls return at once and may come from any thread.</summary>
public interface IVibrator
{
    bool IsPresent { get; }

    /// <summary>The motor supports variable strength, not just on and off.</summary>
    bool HasAmplitudeControl { get; }

    /// <param name="milliseconds">When it stops by itself.</param>
    /// <param name="amplitude">From 0 to 255.</param>
    void Vibrate(int milliseconds, int amplitude);

    void Cancel();
}
