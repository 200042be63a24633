using Engine.Audio;

namespace Foundation.Audio;

/// <summary>Plays plain clips for scenes; a single instance survives scene changes.</summary>
public sealed class GlobalAudio : SingletonBehaviour<GlobalAudio>
{
    public override void OnCreate() => SetupInstance(persistOnLoad: true);

    public void PlayOneShot(AudioClip clip, float volume, float pitch) => SfxPlayer.Instance.PlaySfx(clip, volume, pitch);
}
