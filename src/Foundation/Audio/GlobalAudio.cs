using Engine.Audio;

namespace Foundation.Audio;

/// <summary>For scenes that play plain clips: one such component lives on through all of them.</summary>
public sealed class GlobalAudio : SingletonBehaviour<GlobalAudio>
{
    public override void OnCreate() => SetupInstance(persistOnLoad: true);

    public void PlayOneShot(AudioClip clip, float volume, float pitch) => SfxPlayer.Instance.PlaySfx(clip, volume, pitch);
}
