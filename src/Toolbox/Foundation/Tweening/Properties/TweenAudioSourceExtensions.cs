/*
 * Tweens an audio source's volume from its value at the call. The number travels in X of a
 * Vector4, and the callback writes it back.
 */
using System.Numerics;
using Engine.Audio;
using static Foundation.Tweening.PropertyTween;

namespace Foundation.Tweening;

public static class TweenAudioSourceExtensions
{
    public static TweenHandle JTVolume(this AudioSource target, float volume, float duration, JTEase ease) =>
        Start(target, new Vector4(target.Volume, 0, 0, 0), new Vector4(volume, 0, 0, 0), duration, ease,
            static (in c, in _, _, current) => c.Target<AudioSource>().Volume = current.X);
}
