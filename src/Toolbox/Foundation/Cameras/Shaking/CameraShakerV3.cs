using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Foundation.Cameras;

/// <summary>
/// Shakes by presets. Requests that come together make one stronger shake, many at once dampen each other, and when there are too
/// many the least important one is dropped.
/// </summary>
public sealed partial class CameraShakerV3 : NoiseCameraShaker
{
    /// <summary>Only a shake that has progressed this far can be replaced by another.</summary>
    const float ReplaceableProgress = 0.3f;

    /// <summary>How much priority a shake has lost at its end.</summary>
    const float PriorityDecay = 5;
    const float MaxMergedIntensity = 2;
    const float TimeOffsetRange = 100;

    [Authored] float m_globalIntensity = 1;
    [Authored] ShakePreset m_tinyShake = ShakePreset.Tiny;
    [Authored] ShakePreset m_smallShake = ShakePreset.Small;
    [Authored] ShakePreset m_mediumShake = ShakePreset.Medium;
    [Authored] ShakePreset m_largeShake = ShakePreset.Large;
    [Authored] ShakePreset m_epicShake = ShakePreset.Epic;
    [Authored] bool m_useShakeMerging = true;
    [Authored] float m_mergeTimeWindow = 0.05f;
    [Authored] float m_mergeIntensityBoost = 1.3f;

    /// <summary>The player's own reduction.</summary>
    [Authored] float m_accessibilityMultiplier = 1;

    /// <summary>The oldest first.</summary>
    readonly List<ActiveShake> m_activeShakes = new(8);
    readonly List<ContinuousShake> m_continuousShakes = new(4);
    int m_idCounter;

    public static CameraShakerV3? Instance { get; private set; }

    /// <summary>While it is off, requests are ignored and the view rests.</summary>
    [Authored] public bool IsEnabled { get; set; } = true;

    public override void OnEnable()
    {
        base.OnEnable();
        Instance = this;
        m_currentFrameRate = Time.TargetFrameRate >= 1 ? Time.TargetFrameRate : 60;
        UpdateMaxFrequency();
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        m_activeShakes.Clear();
        m_continuousShakes.Clear();
        base.OnDisable();
    }

    public void ShakeTiny(float intensity) => ShakeCustom(m_tinyShake, intensity);

    public void ShakeSmall(float intensity) => ShakeCustom(m_smallShake, intensity);

    public void ShakeMedium(float intensity) => ShakeCustom(m_mediumShake, intensity);

    public void ShakeLarge(float intensity) => ShakeCustom(m_largeShake, intensity);

    public void ShakeEpic(float intensity) => ShakeCustom(m_epicShake, intensity);

    public void AddShake(ShakePreset preset, float intensity) => ShakeCustom(preset, intensity);

    /// <summary>Several at once, to see how they merge and give way.</summary>
    [Callable]
    public void DebugMultipleShakes()
    {
        ShakeSmall(0.5f);
        ShakeSmall(0.5f);
        ShakeMedium(0.7f);
        ShakeSmall(0.5f);
        ShakeLarge(1);
    }

    /// <param name="preset">Requests merge if they bring the same object.</param>
    /// <param name="intensity">1 is as authored.</param>
    /// <param name="direction">Where the view is pushed, if the preset wants that.</param>
    public void ShakeCustom(ShakePreset preset, float intensity, Vector2? direction = null)
    {
        if (!IsEnabled) return;
        intensity = Weigh(intensity);
        if (m_useShakeMerging && TryMerge(preset, intensity, direction)) return;
        if (m_useStackingLimits && m_activeShakes.Count >= m_maxSimultaneousShakes && !TryMakeRoom(preset.Priority)) return;
        m_activeShakes.Add(new ActiveShake
        {
            Preset = preset,
            StartTime = Time.Now,
            Intensity = intensity,
            Direction = direction ?? Vector2.Zero,
            TimeOffset = Rng.Shared.Range(0, TimeOffsetRange),
        });
    }

    /// <summary>Shakes until the returned value is disposed. The id serves to change the intensity.</summary>
    public DisposableContinuousShake AddContinuousShake(ShakePreset preset, float intensity, out int id)
    {
        id = m_idCounter++;
        m_continuousShakes.Add(new ContinuousShake(id, preset with { }, Weigh(intensity), Rng.Shared.Range(0, TimeOffsetRange)));
        return new DisposableContinuousShake(this, id);
    }

    public void UpdateContinuousShake(int id, float intensity)
    {
        int index = m_continuousShakes.FindIndex(s => s.Id == id);
        if (index >= 0) m_continuousShakes[index] = m_continuousShakes[index] with { Intensity = Weigh(intensity) };
    }

    public void RemoveContinuousShake(int id) => m_continuousShakes.RemoveAll(s => s.Id == id);

    public void SetAccessibilityMultiplier(float multiplier) => m_accessibilityMultiplier = Math.Clamp(multiplier, 0, 1);

    public int GetActiveShakeCount() => m_activeShakes.Count + m_continuousShakes.Count;

    float Weigh(float intensity) => m_globalIntensity * intensity * m_accessibilityMultiplier;

    bool TryMerge(ShakePreset preset, float intensity, Vector2? direction)
    {
        foreach (ref var shake in CollectionsMarshal.AsSpan(m_activeShakes))
        {
            if (!ReferenceEquals(shake.Preset, preset) || Time.Now - shake.StartTime >= m_mergeTimeWindow) continue;
            shake.Intensity = Math.Min(MaxMergedIntensity, shake.Intensity + intensity * m_mergeIntensityBoost);
            if (direction is { } pushed && preset.UseDirectionalShake) shake.Direction = Normalize(shake.Direction + pushed);
            return true;
        }

        return false;
    }

    bool TryMakeRoom(int priority)
    {
        int least = -1;
        float leastScore = float.MaxValue;
        for (int i = 0; i < m_activeShakes.Count; i++)
        {
            var preset = m_activeShakes[i].Preset;
            float progress = m_activeShakes[i].Progress;
            float score = preset.Priority - PriorityDecay * progress;
            if (progress < ReplaceableProgress || preset.Priority > priority || score >= leastScore) continue;
            (least, leastScore) = (i, score);
        }

        if (least >= 0) m_activeShakes.RemoveAt(least);
        return least >= 0;
    }

    static Vector2 Normalize(Vector2 direction) => direction.Length() > 1e-5f ? Vector2.Normalize(direction) : Vector2.Zero;

    /// <summary>Ends a continuous shake. Disposing it is always safe.</summary>
    public readonly struct DisposableContinuousShake(CameraShakerV3 shaker, int id) : IDisposable
    {
        public void Dispose()
        {
            if (shaker != null) shaker.RemoveContinuousShake(id);
        }
    }

    struct ActiveShake
    {
        public ShakePreset Preset;
        public double StartTime;
        public float Intensity;
        public Vector2 Direction;
        public float TimeOffset;

        public readonly float Progress => (float)(Time.Now - StartTime) / Preset.Duration;
    }

    readonly record struct ContinuousShake(int Id, ShakePreset Preset, float Intensity, float TimeOffset);
}
