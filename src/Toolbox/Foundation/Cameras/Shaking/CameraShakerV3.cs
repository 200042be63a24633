/*
 * Keeps two lists, timed shakes and continuous ones that last until removed, and sums them in each
 * update into one offset, turn and size factor for the base class to show. ShakeCustom is the way
 * in for timed shakes: it weighs the intensity, then tries to merge, then to make room, and only
 * then adds an entry. OnUpdate samples four shared noises for the shakes that count, each shake at
 * its own time offset, adds up the weighted results, limits the sum and at last removes timed
 * shakes that have run out. OnDisable empties both lists.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Engine.Maths;

namespace Foundation.Cameras;

/// <summary>
/// Shakes by presets. Requests that come together make one stronger shake, many at once dampen each other, and when there are too
/// many the least important one is dropped.
/// </summary>
public sealed class CameraShakerV3 : NoiseCameraShaker
{
    /// <summary>Only a shake that has progressed this far can be replaced by another.</summary>
    const float ReplaceableProgress = 0.3f;

    /// <summary>How much priority a shake has lost at its end.</summary>
    const float PriorityDecay = 5;
    const float MaxMergedIntensity = 2;
    const float TimeOffsetRange = 100;
    const float GoldenRatio = 1.618f;

    /// <summary>How much of a shake goes straight into its direction.</summary>
    const float DirectionalShare = 0.5f;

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

    [Authored] bool m_autoAdjustToFrameRate = true;
    [Authored] float m_nyquistSafetyFactor = 0.4f;
    [Authored] float m_mobileOptimizationFactor = 1;

    /// <summary>Otherwise the view would move along a line.</summary>
    [Authored] bool m_useAsymmetricFrequencies = true;
    [Authored] float m_xFrequencyMultiplier = 1;
    [Authored] float m_yFrequencyMultiplier = 1.1f;
    [Authored] float m_orthoSizeFrequencyMultiplier = 0.6f;
    [Authored] float m_rotationFrequencyMultiplier = 1.5f;
    [Authored] bool m_useStackingLimits = true;
    [Authored] int m_maxSimultaneousShakes = 5;

    /// <summary>Weight of each shake over their number, from 0 for one to 1 for the most.</summary>
    [Authored] Curve m_stackingDampening = Curve.Straight(0, 1, 1, 0.5f);
    [Authored] float m_maxStackedAmplitude = 1.5f;
    [Authored] float m_maxStackedScale = 1.3f;
    [Authored] float m_maxStackedRotation = 15;

    /// <summary>The oldest first.</summary>
    readonly List<ActiveShake> m_activeShakes = new(8);
    readonly List<ContinuousShake> m_continuousShakes = new(4);
    /// <summary>
    /// Not reset when disabled, so a handle from before doesn't end a later shake.
    /// </summary>
    int m_idCounter;
    readonly Perlin m_noiseX, m_noiseY, m_noiseR, m_noiseS;
    float m_baseCameraSize = 10;
    float m_maxFrequency;
    float m_currentFrameRate = 60;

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
        // With the default settings and nothing running, the three small requests become one
        // entry, its intensity going from 0.5 to 1.15 and 1.8, so three shakes run.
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
        // Weighed once, here, so a later change of the multipliers leaves running shakes as they
        // are.
        intensity = Weigh(intensity);
        // Merging comes first because it needs no free place: it works even when the list is full.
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
        // The preset is copied, so later changes to the caller's object don't reach this shake.
        // Timed shakes keep the object itself, as merging compares references.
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
        // The span gives references into the list, so the changes reach the stored structs; the
        // list must not grow or shrink meanwhile.
        foreach (ref var shake in CollectionsMarshal.AsSpan(m_activeShakes))
        {
            if (!ReferenceEquals(shake.Preset, preset) || Time.Now - shake.StartTime >= m_mergeTimeWindow) continue;
            // The start time stays, so merging doesn't extend the window. Intensities of 0.5 and
            // 0.5 give 0.5 + 0.5 * 1.3 = 1.15.
            shake.Intensity = Math.Min(MaxMergedIntensity, shake.Intensity + intensity * m_mergeIntensityBoost);
            if (direction is { } pushed && preset.UseDirectionalShake) shake.Direction = Normalize(shake.Direction + pushed);
            return true;
        }

        return false;
    }

    /// <summary>
    /// Removes the timed shake with the lowest score among those that have run for at least 30% and
    /// aren't more important than the newcomer. Of equal scores the oldest goes. Returning false
    /// makes ShakeCustom drop the request.
    /// </summary>
    bool TryMakeRoom(int priority)
    {
        int least = -1;
        float leastScore = float.MaxValue;
        for (int i = 0; i < m_activeShakes.Count; i++)
        {
            var preset = m_activeShakes[i].Preset;
            float progress = m_activeShakes[i].Progress;
            // A priority of 4 at progress 0.8 scores 0 and goes before a priority of 2 at 0.35,
            // which scores 0.25.
            float score = preset.Priority - PriorityDecay * progress;
            if (progress < ReplaceableProgress || preset.Priority > priority || score >= leastScore) continue;
            (least, leastScore) = (i, score);
        }

        if (least >= 0) m_activeShakes.RemoveAt(least);
        return least >= 0;
    }

    /// <summary>
    /// Vector2.Normalize would give NaN for a zero vector, which is the direction of a shake that
    /// got none, or whose pushes cancelled out.
    /// </summary>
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

        /// <summary>
        /// Subtracted as doubles, since floats would lose fractions of a second once the clock is
        /// high. Goes above 1 when the time is over.
        /// </summary>
        public readonly float Progress => (float)(Time.Now - StartTime) / Preset.Duration;
    }

    readonly record struct ContinuousShake(int Id, ShakePreset Preset, float Intensity, float TimeOffset);

    // Sums the shakes of a frame. The noise's frequency is limited to what the frame rate can show.

    public CameraShakerV3()
    {
        // Separate seeds keep the two axes, the rotation and the size from moving in step.
        int seed = Rng.Shared.Range(-1_000_000, 1_000_000);
        m_noiseX = new Perlin(seed, 3);
        m_noiseY = new Perlin(seed + 1337, 3);
        m_noiseR = new Perlin(seed + 42069, 2, 0.6f);
        m_noiseS = new Perlin(seed + 9001, 2, 0.4f);
    }

    public override void OnUpdate()
    {
        if (m_autoAdjustToFrameRate) FollowFrameRate();
        if (!IsEnabled || GetActiveShakeCount() == 0)
        {
            Rest();
            return;
        }

        var sum = new Jolt(Vector2.Zero, 0, 1);
        float weight = m_useStackingLimits ? GetCurrentStackingMultiplier() : 1;
        int left = m_useStackingLimits ? m_maxSimultaneousShakes : int.MaxValue;
        // Timed and continuous shakes share the places that are left. With a limit of 5 and four
        // timed shakes, just the first continuous one is summed, though the weight counts them
        // all.
        for (int i = 0; i < m_activeShakes.Count && left > 0; i++, left--) sum = sum.Add(JoltOf(m_activeShakes[i]), weight);
        for (int i = 0; i < m_continuousShakes.Count && left > 0; i++, left--)
            sum = sum.Add(JoltOf(m_continuousShakes[i]), weight);
        if (m_useStackingLimits) sum = Limit(sum);
        // The offset scales with base size over present size: at a base of 10 and a size of 20 it
        // is halved. Turn and size factor are passed on unscaled.
        Show(sum.Offset * (m_baseCameraSize / Camera.OrthographicSize), sum.Turn, sum.Size);
        for (int i = m_activeShakes.Count - 1; i >= 0; i--)
        {
            if (m_activeShakes[i].Progress > 1) m_activeShakes.RemoveAt(i);
        }
    }

    /// <summary>The size of the view for which the offsets are made.</summary>
    public void SetBaseCameraSize(float size) => m_baseCameraSize = size;

    /// <summary>What each of the present shakes still counts.</summary>
    public float GetCurrentStackingMultiplier()
    {
        int count = GetActiveShakeCount();
        if (!m_useStackingLimits || count < 2) return 1;
        // Three shakes of at most five give (3 - 1) / 4 = 0.5, which the default curve maps to
        // 0.75. A limit of 1 divides by zero, and the infinity is clamped to 1.
        return m_stackingDampening.Evaluate(Math.Clamp((count - 1f) / (m_maxSimultaneousShakes - 1), 0, 1));
    }

    void FollowFrameRate()
    {
        float delta = Time.UnscaledDelta;
        // A paused or badly delayed frame says nothing about the usual rate.
        if (delta is <= 0 or >= 0.5f) return;
        // Goes 10% of the way: from 60, one frame of 1/30 s gives 57.
        m_currentFrameRate += (Math.Clamp(1 / delta, 15, 120) - m_currentFrameRate) * 0.1f;
        UpdateMaxFrequency();
    }

    /// <summary>
    /// 60 frames a second and a factor of 0.4 allow a frequency of 24; the limit never falls below
    /// 5.
    /// </summary>
    void UpdateMaxFrequency() => m_maxFrequency = Math.Max(5, m_currentFrameRate * m_nyquistSafetyFactor);

    Jolt JoltOf(in ActiveShake shake)
    {
        float progress = shake.Progress;
        // An expired shake is removed only after the summing, so here it must change nothing.
        if (progress is < 0 or > 1) return new Jolt(Vector2.Zero, 0, 1);
        var preset = shake.Preset;
        float amplitude = preset.StrengthAt(progress) * preset.PositionAmplitude * shake.Intensity;
        // With a positive variation stronger shakes swing slower: 0.2 at intensity 1.5 leaves 70%
        // of the frequency.
        float frequency = preset.BaseFrequency * (1 - preset.FrequencyVariation * shake.Intensity);
        var jolt = JoltOf(preset, shake.TimeOffset, frequency, amplitude);
        // The push follows the amplitude without noise, so it fades with the shake.
        return preset.UseDirectionalShake
            ? jolt with { Offset = jolt.Offset + Normalize(shake.Direction) * (amplitude * DirectionalShare) }
            : jolt;
    }

    /// <summary>
    /// Has no decay, frequency variation or direction: it holds its amplitude until it is updated
    /// or removed.
    /// </summary>
    Jolt JoltOf(in ContinuousShake shake) =>
        JoltOf(shake.Preset, shake.TimeOffset, shake.Preset.BaseFrequency, shake.Preset.PositionAmplitude * shake.Intensity);

    Jolt JoltOf(ShakePreset preset, float timeOffset, float frequency, float amplitude)
    {
        float time = timeOffset + (float)Time.Now;
        // The cap comes before the multipliers for axes, layers, rotation and size.
        frequency = Math.Min(frequency, m_maxFrequency);
        return new Jolt(
            CalculateLayeredNoise(time, frequency, preset) * amplitude,
            amplitude * EvaluateNoise(m_noiseR, time, frequency * m_rotationFrequencyMultiplier) * preset.RotationRatio,
            1 + amplitude * EvaluateNoise(m_noiseS, time, frequency * m_orthoSizeFrequencyMultiplier) * preset.OrthoSizeRatio);
    }

    Vector2 CalculateLayeredNoise(float time, float frequency, ShakePreset preset)
    {
        var frequencies = m_useAsymmetricFrequencies
            ? frequency * new Vector2(m_xFrequencyMultiplier, m_yFrequencyMultiplier)
            : new Vector2(frequency);
        var noise = Sample(frequencies);
        if (!preset.UseMultiFrequency) return noise;
        if (preset.SecondaryLayerStrength > 0)
            noise += preset.SecondaryLayerStrength * Sample(frequencies * preset.SecondaryFreqMultiplier);
        if (preset.TertiaryLayerStrength > 0)
            noise += preset.TertiaryLayerStrength * Sample(frequencies * preset.TertiaryFreqMultiplier);
        // Dividing by the sum of the weights keeps the layers in the range of one: strengths of
        // 0.5 and 0.25 divide by 1.75.
        return noise / (1 + preset.SecondaryLayerStrength + preset.TertiaryLayerStrength);

        Vector2 Sample(Vector2 f) => new(EvaluateNoise(m_noiseX, time, f.X), EvaluateNoise(m_noiseY, time, f.Y));
    }

    float EvaluateNoise(Perlin noise, float time, float frequency)
    {
        float place = time * frequency * m_mobileOptimizationFactor;
        return noise.Evaluate(place, place * GoldenRatio, -1, 1);
    }

    Jolt Limit(Jolt jolt)
    {
        // Shortens the offset but keeps its direction: at a limit of 1.5, (1.8, 2.4) has length 3
        // and becomes (0.9, 1.2). The size is held between 1 / 1.3 = 0.77 and 1.3 by default.
        float length = jolt.Offset.Length();
        return new Jolt(
            length > m_maxStackedAmplitude ? jolt.Offset * (m_maxStackedAmplitude / length) : jolt.Offset,
            Math.Clamp(jolt.Turn, -m_maxStackedRotation, m_maxStackedRotation),
            Math.Clamp(jolt.Size, 1 / m_maxStackedScale, m_maxStackedScale));
    }

    /// <summary>A shake's change to the view's position, rotation and size.</summary>
    readonly record struct Jolt(Vector2 Offset, float Turn, float Size)
    {
        /// <summary>
        /// Offsets and turns add up, sizes multiply. At weight 0.5 a size of 1.2 counts as 1.1, and
        /// two of them give 1.21.
        /// </summary>
        public Jolt Add(Jolt other, float weight) =>
            new(
                Offset + weight * other.Offset, Turn + weight * other.Turn,
                Size * (1 + Math.Clamp(weight, 0, 1) * (other.Size - 1)));
    }
}
