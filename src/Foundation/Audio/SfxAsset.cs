using System.Diagnostics.CodeAnalysis;
using Engine.Audio;
using Engine.Maths;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation.Audio;

/// <summary>
/// A sound effect: several takes, random variation for each play, and a cooldown, so that a burst of hits doesn't pile up. The
/// cooldown is shared by all users of the asset.
/// </summary>
public sealed class SfxAsset : DataAsset
{
    /// <summary>Lets takes without any weight be picked, too.</summary>
    const float LeastWeight = 0.0001f;

    /// <summary>A longer chain of aliases is treated as a cycle.</summary>
    const int MaxCopies = 16;

    /// <summary>Makes this asset an alias of that one.</summary>
    [Authored] SfxAsset? m_sourceAsset;

    [Authored] List<WeightedAudioData> m_audioDataList = [];
    [Authored] float m_volume = 1;

    /// <summary>0.05 is up to 5% softer or louder.</summary>
    [Authored] float m_volumeVariance = 0.05f;

    [Authored] float m_pitch = 1;
    [Authored] float m_pitchVariance = 0.01f;
    [Authored] float m_cooldownSeconds = 0.075f;

    /// <summary>A jingle: the music is ducked while it plays.</summary>
    [Authored] bool m_ducksMusic;

    float m_lastPlayedTime = -1;

    public bool IsCopy => m_sourceAsset != null;

    /// <summary>The asset that is played in the end: this one, unless it is a copy.</summary>
    public SfxAsset SourceAsset
    {
        get
        {
            var asset = this;
            for (int copies = 0; copies < MaxCopies && asset.m_sourceAsset != null; copies++) asset = asset.m_sourceAsset;
            return asset;
        }
    }

    /// <summary>All clips of this very asset. Content for takes that are all alike: <c>clips="sound/a, sound/b"</c>.</summary>
    [Authored(Shorthand = true)]
    public List<AudioClip> Clips
    {
        get => [.. m_audioDataList.Select(static take => take.Data.Clip!).Where(static clip => clip != null)];
        set => m_audioDataList = [.. value.Select(static clip => new WeightedAudioData { Data = new AudioData(clip) })];
    }

    public bool DucksMusic => SourceAsset.m_ducksMusic;

    /// <summary>False for a short while after each play.</summary>
    public bool CanPlay
    {
        get
        {
            var source = SourceAsset;
            return source.m_cooldownSeconds < TimeUtility.Time - source.m_lastPlayedTime;
        }
    }

    public override void OnLoaded() => m_lastPlayedTime = -1;

    public void MarkPlayed() => SourceAsset.m_lastPlayedTime = TimeUtility.Time;

    /// <summary>Picks a take by the weights, and varies it.</summary>
    /// <returns>False if there are no takes.</returns>
    public bool GetClip(out AudioClip? clip, out float volume, out float pitch) =>
        SourceAsset.PickClip(out clip, out volume, out pitch);

    public void DebugPlay() => SfxPlayer.Instance.PlaySfx(SourceAsset, 1);

    bool PickClip(out AudioClip? clip, out float volume, out float pitch)
    {
        (clip, volume, pitch) = (null, 0, 0);
        if (!TryPickTake(out var take)) return false;
        clip = take.Clip;
        volume = Rng.Shared.Range(1 - m_volumeVariance, 1 + m_volumeVariance) * (take.Volume * m_volume);
        pitch = Rng.Shared.Range(1 - m_pitchVariance, 1 + m_pitchVariance) * (take.Pitch * m_pitch);
        return true;
    }

    bool TryPickTake([NotNullWhen(true)] out AudioData? picked)
    {
        float total = 0;
        foreach (var take in m_audioDataList) total += take.Weight;
        float chance = Rng.Shared.Range(0, total);
        float passed = 0;
        foreach (var take in m_audioDataList)
        {
            passed += take.Weight + LeastWeight;
            if (chance > passed) continue;
            picked = take.Data;
            return true;
        }

        picked = null;
        return false;
    }
}

/// <summary>One take of a sound, and how often it is chosen compared with the others.</summary>
public sealed class WeightedAudioData
{
    [Authored] public AudioData Data { get; set; } = new();

    [Authored] public float Weight { get; set; } = 1;
}
