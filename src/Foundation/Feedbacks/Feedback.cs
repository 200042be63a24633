using Engine.Logging;
using Engine.Maths;
using Engine.Objects;
using Foundation.Audio;
using Foundation.Cameras;
using Foundation.Haptics;

namespace Foundation.Feedbacks;

/// <summary>A sound, a vibration and a camera shake that play together.</summary>
public sealed class Feedback
{
    public const Type All = Type.Sfx | Type.Haptic | Type.CameraShake;

    [Flags]
    public enum Type
    {
        None = 0,
        Sfx = 1,
        Haptic = 2,
        CameraShake = 4,
    }

    /// <summary>For the camera, which shakes by itself; carries the mode and the strength.</summary>
    public static event Action<ShakeMode, float>? CameraShakeRequested;

    /// <summary>Likewise for its view to swell.</summary>
    public static event Action<PunchSizeMode>? CameraPunchRequested;

    [Authored] public SfxAsset? Sfx { get; set; }

    [Authored] public HapticTimelineAsset? Haptic { get; set; }

    /// <summary>Alternatives to <see cref="Haptic"/>, each picked as often as it is.</summary>
    [Authored] public List<HapticTimelineAsset> AlternativeHaptics { get; set; } = [];

    [Authored] public ShakeMode ShakeMode { get; set; }

    [Authored] public PunchSizeMode PunchSizeMode { get; set; }

    /// <param name="strength">Scales the volume. At 0 nothing happens.</param>
    /// <param name="types">The parts to play.</param>
    public void Play(float strength = 1, Type types = All)
    {
        if (!(strength > 0)) return;
        try
        {
            if ((types & Type.Sfx) != 0 && Sfx != null) SfxPlayer.Instance.PlaySfx(Sfx, strength);
            if ((types & Type.Haptic) != 0) PlayHaptic(1);
            if ((types & Type.CameraShake) == 0) return;
            Listeners.Notify(CameraShakeRequested, ShakeMode, strength);
            Listeners.Notify(CameraPunchRequested, PunchSizeMode);
        }
        catch (Exception exception)
        {
            Log.Exception(new CallbackException("Feedback.Play", exception));
        }
    }

    /// <summary>Only the vibration, with an intensity from 0 to 1.</summary>
    public void PlayHaptic(float intensity)
    {
        if (Haptic != null) HapticPlayer.PlayTimeline(PickHaptic(Haptic), intensity);
    }

    HapticTimelineAsset PickHaptic(HapticTimelineAsset main)
    {
        int pick = AlternativeHaptics.Count > 0 ? Rng.Shared.Below(AlternativeHaptics.Count + 1) : 0;
        return pick == 0 ? main : AlternativeHaptics[pick - 1];
    }
}
