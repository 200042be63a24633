using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Engine.Maths;
using Foundation.Timing;

namespace Foundation.Cameras;

/// <summary>Adds up any number of shakes, each with a strength and a duration. Strong ones can be slower or faster.</summary>
public sealed class CameraShakerV4 : NoiseCameraShaker
{
    /// <summary>Where in the noise a shake may begin.</summary>
    const float StartRange = 1000;

    /// <summary>A place of the noise from which a shake begins with a jolt.</summary>
    const float StrongStart = 0.8f;

    /// <summary>All noises are read along this line.</summary>
    const float NoiseLine = 7;

    /// <summary>In units and degrees, at full noise.</summary>
    [Authored] float m_maxPositionDistance = 1;
    [Authored] float m_maxRotationAngles = 1;

    /// <summary>Factors of the view's size at full noise.</summary>
    [Authored] float m_minOrthoSizeScale = 0.9f;
    [Authored] float m_maxOrthoSizeScale = 1.05f;

    [Authored] float m_amplitudeMultiplier = 1;
    [Authored] float m_androidAmplitudeMultiplier = 0.75f;
    [Authored] float m_iOSAmplitudeMultiplier = 1;

    /// <summary>Strength over the time that has passed of a shake, from 0 to 1. If missing, each shake goes by its own.</summary>
    [Authored] Curve? m_strengthDecayCurve;

    /// <summary>Speed of the noise over the present strength of a shake.</summary>
    [Authored] Curve m_frequencyOverStrength = Curve.Constant(1);

    /// <summary>How close the noise may come to the fastest motion that so many frames a second can show.</summary>
    [Authored] float m_nyquistSafetyFactor = 0.4f;
    [Authored] float m_perlinWavelength = 2;
    [Authored] int m_optimalPositionSamples = 8;

    [Authored] int m_positionOctaves = 3;
    [Authored] float m_positionPersistence = 0.5f;
    [Authored] float m_positionLacunarity = 2;
    [Authored] int m_rotationOctaves = 1;
    [Authored] float m_rotationPersistence = 0.5f;
    [Authored] float m_rotationLacunarity = 2;
    [Authored] int m_orthoSizeOctaves = 2;
    [Authored] float m_orthoSizePersistence = 0.5f;
    [Authored] float m_orthoSizeLacunarity = 2;

    Perlin m_positionNoiseX = null!;
    Perlin m_positionNoiseY = null!;
    Perlin m_rotationNoise = null!;
    Perlin m_orthoSizeNoise = null!;
    readonly List<ActiveShake> m_activeShakes = [];
    float m_currentFps = 60;

    protected override SceneObject Turned => ShakeTransform;

    public override void OnCreate()
    {
        m_positionNoiseX = MakeNoise(m_positionOctaves, m_positionPersistence, m_positionLacunarity);
        m_positionNoiseY = MakeNoise(m_positionOctaves, m_positionPersistence, m_positionLacunarity);
        m_rotationNoise = MakeNoise(m_rotationOctaves, m_rotationPersistence, m_rotationLacunarity);
        m_orthoSizeNoise = MakeNoise(m_orthoSizeOctaves, m_orthoSizePersistence, m_orthoSizeLacunarity);
    }

    public override void OnDisable()
    {
        m_activeShakes.Clear();
        base.OnDisable();
    }

    public override void OnLateUpdate()
    {
        if (Time.UnscaledDelta > 0) m_currentFps += (1 / Time.UnscaledDelta - m_currentFps) * 0.1f;
        if (m_activeShakes.Count == 0)
        {
            Rest();
            return;
        }

        var sum = Vector4.Zero;
        for (int i = m_activeShakes.Count - 1; i >= 0; i--) sum += Advance(i);
        sum *= m_amplitudeMultiplier * (ApplicationUtility.IsIOS ? m_iOSAmplitudeMultiplier : m_androidAmplitudeMultiplier);
        float size = MathF.Pow(sum.W < 0 ? m_minOrthoSizeScale : m_maxOrthoSizeScale, MathF.Abs(sum.W));
        Show(new Vector2(sum.X, sum.Y) * m_maxPositionDistance, sum.Z * m_maxRotationAngles, size);
    }

    public void ShakeSimple(float strength, float duration) => Shake(new CameraShakeArgs(strength, duration));

    public void Shake(CameraShakeArgs args)
    {
        if (args is { Duration: > 0, Strength: > 0 }) m_activeShakes.Add(new ActiveShake(args, FindOptimalStartPosition()));
        else Log.Warning("[CameraShakerV4] Invalid shake args: duration and strength must be positive", this);
    }

    /// <summary>What a shake adds in this frame: x, y, turn and size.</summary>
    Vector4 Advance(int index)
    {
        ref var shake = ref CollectionsMarshal.AsSpan(m_activeShakes)[index];
        var decay = m_strengthDecayCurve ?? shake.Args.DecayCurve;
        float strength = shake.Args.Strength * decay.Evaluate(1 - shake.RemainingTime / shake.Args.Duration);
        float place = shake.NoisePosition;
        var noise = new Vector4(
            EvaluateNoise(m_positionNoiseX, place), EvaluateNoise(m_positionNoiseY, place),
            EvaluateNoise(m_rotationNoise, place), EvaluateNoise(m_orthoSizeNoise, place));

        float maxFrequency = m_nyquistSafetyFactor * m_currentFps * 0.5f;
        shake.NoisePosition +=
            TimeUtility.ClampedDeltaTime * m_frequencyOverStrength.Evaluate(strength) * maxFrequency * m_perlinWavelength;
        shake.RemainingTime -= TimeUtility.ClampedDeltaTime;
        if (shake.RemainingTime <= 0) m_activeShakes.RemoveAt(index);
        return strength * noise;
    }

    /// <summary>Looks for a place where the noise is strong already.</summary>
    float FindOptimalStartPosition()
    {
        float best = 0, farthest = 0;
        for (int i = 0; i < m_optimalPositionSamples; i++)
        {
            float place = Rng.Shared.Range(-StartRange, StartRange);
            float distance = new Vector2(EvaluateNoise(m_positionNoiseX, place), EvaluateNoise(m_positionNoiseY, place)).Length();
            if (distance >= StrongStart) return place;
            if (distance > farthest) (best, farthest) = (place, distance);
        }

        return best;
    }

    static float EvaluateNoise(Perlin perlin, float t) => perlin.Evaluate(t, NoiseLine, -1, 1);

    static Perlin MakeNoise(int octaves, float persistence, float lacunarity) =>
        new(Rng.Shared.Range(int.MinValue, int.MaxValue), octaves, persistence, lacunarity);

    struct ActiveShake(CameraShakeArgs args, float noisePosition)
    {
        public readonly CameraShakeArgs Args = args;
        public float RemainingTime = args.Duration;
        public float NoisePosition = noisePosition;
    }
}
