using Engine.Audio;
using Engine.Content;

namespace Foundation.Audio;

/// <summary>A piece of music that is loaded. The <see cref="MusicService"/> alone releases its handle.</summary>
sealed record RuntimeClipEntry(MusicEntry Entry, AssetHandle<AudioClip> OperationHandle, AudioClip AudioClip)
{
    public string Name => Entry.Name;

    public float Volume => Entry.Volume;
}
