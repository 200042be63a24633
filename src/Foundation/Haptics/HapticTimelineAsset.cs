using Engine.Objects;
using Foundation.Timing;

namespace Foundation.Haptics;

/// <summary>A named <see cref="HapticTimeline"/> with a cooldown that all its users share.</summary>
public sealed class HapticTimelineAsset : DataAsset
{
    const float ShortestCooldown = 0.05f;

    [Authored] float m_cooldownSeconds = 0.1f;

    float m_lastPlayedTime = -1;
    bool m_isInitialized;

    [Authored] public HapticTimeline Timeline { get; set; } = new();

    public float CooldownSeconds => Math.Max(m_cooldownSeconds, ShortestCooldown);

    public bool CanPlay => TimeUtility.Time - m_lastPlayedTime > CooldownSeconds;

    /// <summary>Taps that go evenly from one feel to another; the last one lies just beyond the duration.</summary>
    public static HapticTimelineAsset Linear(
        float sharpnessStart, float sharpnessEnd, float intensityStart, float intensityEnd,
        float duration, float interval, string name)
    {
        var asset = Create<HapticTimelineAsset>(name);
        int last = (int)(duration / interval) + 1;
        for (int i = 0; i <= last; i++)
        {
            float share = (float)i / last;
            asset.Timeline.Events.Add(new HapticEvent
            {
                Time = i * interval,
                Intensity = float.Lerp(intensityStart, intensityEnd, share),
                Sharpness = float.Lerp(sharpnessStart, sharpnessEnd, share),
            });
        }

        return asset;
    }

    public void MarkPlayed() => m_lastPlayedTime = TimeUtility.Time;

    /// <summary>Names the documents of the render, for a device that must be given them once.</summary>
    /// <returns>True the first time.</returns>
    public bool TryInitialize()
    {
        if (m_isInitialized) return false;
        m_isInitialized = true;
        var render = Timeline.Render;
        render.AhapNames = [.. render.Ahaps.Select((_, i) => $"{Name}_{i:00}")];
        return true;
    }
}
