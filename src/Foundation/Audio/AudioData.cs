using Engine.Audio;
using Engine.Maths;
using Engine.Objects;

namespace Foundation.Audio;

/// <summary>A clip with its own volume and pitch, so that takes from different sources can be matched.</summary>
public sealed class AudioData : IEquatable<AudioData>
{
    [Authored] AudioClip? m_clip;
    [Authored] float m_volume = 1;
    [Authored] float m_pitch = 1;

    public AudioData() { }

    public AudioData(AudioClip? clip, float volume = 1, float pitch = 1) => (m_clip, m_volume, m_pitch) = (clip, volume, pitch);

    public AudioClip? Clip => m_clip;

    public float Volume => m_volume;

    public float Pitch => m_pitch;

    /// <summary>The same clip at the same volume, whatever its pitch.</summary>
    public bool Equals(AudioData? other) =>
        other is not null && m_clip == other.m_clip && Mathx.Approximately(m_volume, other.m_volume);

    public override bool Equals(object? other) => Equals(other as AudioData);

    /// <summary>Hashes the clip only: volumes are compared with a tolerance.</summary>
    public override int GetHashCode() => m_clip != null ? m_clip.InstanceId : 0;
}
