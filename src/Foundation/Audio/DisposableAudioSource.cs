using Engine.Audio;

namespace Foundation.Audio;

/// <summary>Returns a rented source to the <see cref="SfxPlayer"/> when it is disposed.</summary>
public readonly struct DisposableAudioSource(AudioSource source) : IDisposable
{
    public void Dispose() => SfxPlayer.Instance.ReturnSource(source);
}
