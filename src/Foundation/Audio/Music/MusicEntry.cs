using Engine.Audio;
using Engine.Content;
using Engine.Objects;

namespace Foundation.Audio;

/// <summary>A piece of music by the name under which the game asks for it.</summary>
public sealed class MusicEntry
{
    [Authored] public string Name { get; set; } = "";

    [Authored] public AssetReference<AudioClip> AudioClipReference { get; set; } = new("");

    [Authored] public float Volume { get; set; } = 1;
}
