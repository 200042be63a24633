using Engine.Objects;

namespace Foundation.Audio;

/// <summary>One take of a sound, and how often it is chosen compared with the others.</summary>
public sealed class WeightedAudioData
{
    [Authored] public AudioData Data { get; set; } = new();

    [Authored] public float Weight { get; set; } = 1;
}
