using Engine.Audio;
using Engine.Content;

namespace Foundation.Audio;

/// <summary>A piece of music that is loaded. The <see cref="MusicService"/> alone releases its handle.</summary>
sealed record RuntimeClipEntry(string Name, AssetHandle<AudioClip> OperationHandle, AudioClip AudioClip, float Volume);
