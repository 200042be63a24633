using System.Numerics;
using Engine.Maths;
using Foundation.Timing;

namespace Foundation.Cameras;

/// <summary>
/// A shaker driven by one value, the stress: requests raise it, it decays over time, and continuous sources hold it up. Low
/// stress is a barely visible tremor, high stress a quake.
/// </summary>
public sealed class CameraShakerV2 : NoiseCameraShaker
{
    /// <summary>Too little to be seen.</summary>
    const float LeastStress = 0.00001f;

    /// <summary>The noises are read along a slanted line, on which they don't repeat.</summary>
    const float NoiseSlope = 1.618034f;
    const float NoiseOffset = 1.737129f;

    [Authored] float m_exponent = 2.2f;
    [Authored] float m_frequency = 9.782838f;

    /// <summary>Factor of the frequency over the stress.</summary>
    [Authored] Curve m_frequencyByStress = Curve.Constant(1);
    [Authored] float m_maxStress = 2;
    [Authored] float m_allMultiplier = 1;
    [Authored] float m_amplitudeMultiplier = 0.6f;

    /// <summary>Degrees.</summary>
    [Authored] float m_rotationMultiplier = 2;
    [Authored] float m_scaleBase = 2.71f;
    [Authored] float m_scaleMultiplier = 0.75f;

    /// <summary>How much stress goes in a second, and how fast the view follows more of it.</summary>
    [Authored] float m_decreaseRate = 1;
    [Authored] float m_increaseRate = 20;

    readonly Perlin m_noiseX = MakeNoise(), m_noiseY = MakeNoise(), m_noiseR = MakeNoise(), m_noiseS = MakeNoise();
    readonly List<(int Id, float Stress)> m_continuousStresses = new(4);
    float m_baseCameraSize = 10;
    float m_time;
    float m_stress;
    float m_actualStress;
    int m_idCounter;

    public static CameraShakerV2? Instance { get; private set; }

    /// <summary>While it is off, requests are ignored and the view rests.</summary>
    [Authored] public bool IsEnabled { get; set; } = true;

    public override void OnEnable()
    {
        base.OnEnable();
        Instance = this;
        m_stress = 0;
    }

    public override void OnDisable()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        m_continuousStresses.Clear();
        base.OnDisable();
    }

    public override void OnUpdate()
    {
        if (!IsEnabled)
        {
            Rest();
            return;
        }

        float target = m_stress;
        foreach (var (_, stress) in m_continuousStresses) target += stress;
        target = Math.Min(m_maxStress, target);
        float delta = TimeUtility.ClampedDeltaTime;
        m_actualStress = m_actualStress > target ? target : Mathx.MoveTowards(m_actualStress, target, delta * m_increaseRate);
        if (m_actualStress < LeastStress)
        {
            Rest();
            return;
        }

        Shake(delta);
        m_stress = Math.Max(0, m_stress - delta * m_decreaseRate);
    }

    /// <summary>Adds stress, up to the given maximum.</summary>
    public void Shake(float stress, float maxStress)
    {
        if (IsEnabled) m_stress = Math.Min(m_maxStress, Math.Max(m_stress, Math.Min(maxStress, m_stress + stress)));
    }

    /// <summary>Adds stress until the returned value is disposed. The id serves to change it.</summary>
    public DisposableContinuousShake AddContinuousShake(float stress, out int id)
    {
        id = -1;
        if (!IsEnabled) return default;
        id = m_idCounter++;
        m_continuousStresses.Add((id, stress));
        return new DisposableContinuousShake(this, id);
    }

    public void UpdateContinuousShake(int id, float stress)
    {
        if (IsEnabled) m_continuousStresses[Find(id, "update")] = (id, stress);
    }

    public void RemoveContinuousShake(int id)
    {
        if (IsEnabled) m_continuousStresses.RemoveAt(Find(id, "remove"));
    }

    public void ClearContinuousShakes() => m_continuousStresses.Clear();

    public int FindContinuousShakeIndex(int id) => m_continuousStresses.FindIndex(s => s.Id == id);

    /// <summary>The size of the view for which the offsets are made.</summary>
    public void SetBaseCameraSize(float size) => m_baseCameraSize = size;

    void Shake(float delta)
    {
        float power = MathF.Pow(m_actualStress, m_exponent) * m_allMultiplier;
        m_time += delta * m_frequency * m_frequencyByStress.Evaluate(m_actualStress);
        float scale = m_baseCameraSize / Camera.OrthographicSize;
        Show(
            new Vector2(Sample(m_noiseX), Sample(m_noiseY)) * (scale * power * m_amplitudeMultiplier),
            Sample(m_noiseR) * power * m_rotationMultiplier,
            MathF.Pow(m_scaleBase, Sample(m_noiseS) * power * m_scaleMultiplier));
    }

    float Sample(Perlin noise) => noise.Evaluate(m_time, NoiseOffset + m_time * NoiseSlope, -1, 1);

    int Find(int id, string purpose)
    {
        int index = FindContinuousShakeIndex(id);
        return index >= 0 ? index : throw new ArgumentException($"Continuous shake with id {id} not found. Cannot {purpose}.");
    }

    static Perlin MakeNoise() => new(Rng.Shared.Range(int.MinValue, int.MaxValue), 2);

    /// <summary>One source of stress. Disposing it is always safe.</summary>
    public readonly struct DisposableContinuousShake(CameraShakerV2? shaker, int id) : IDisposable
    {
        public void Dispose()
        {
            if (shaker != null && shaker.IsActiveAndEnabled && shaker.FindContinuousShakeIndex(id) >= 0)
                shaker.RemoveContinuousShake(id);
        }
    }
}
