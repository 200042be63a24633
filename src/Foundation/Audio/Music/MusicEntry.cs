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

    /// <summary>Goes on where it was last left, so that its start isn't all that is ever heard.</summary>
    [Authored] public bool Resumes { get; set; }

    /// <summary>Where a piece that resumes goes on, in samples.</summary>
    internal int ResumePosition { get; set; }
}
