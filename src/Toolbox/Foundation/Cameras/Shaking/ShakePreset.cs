using Engine.Maths;

namespace Foundation.Cameras;

/// <summary>The parameters of a shake of <see cref="CameraShakerV3"/>.</summary>
public sealed record ShakePreset
{
    /// <summary>A shake can be replaced by one of at least the same priority.</summary>
    [Authored] public int Priority { get; set; } = 5;

    /// <summary>In units at intensity 1. The two ratios derive the rotation (in degrees) and the size change from it.</summary>
    [Authored] public float PositionAmplitude { get; set; } = 0.2f;

    [Authored] public float OrthoSizeRatio { get; set; } = 0.25f;

    [Authored] public float RotationRatio { get; set; } = 0.12f;

    [Authored] public float BaseFrequency { get; set; } = 10;

    /// <summary>How much slower a shake of intensity 1 is.</summary>
    [Authored] public float FrequencyVariation { get; set; } = 0.3f;

    /// <summary>Puts two finer layers of noise over the first.</summary>
    [Authored] public bool UseMultiFrequency { get; set; } = true;

    [Authored] public float SecondaryLayerStrength { get; set; } = 0.3f;

    [Authored] public float SecondaryFreqMultiplier { get; set; } = 1.7f;

    [Authored] public float TertiaryLayerStrength { get; set; } = 0.1f;

    [Authored] public float TertiaryFreqMultiplier { get; set; } = 2.5f;

    /// <summary>Seconds.</summary>
    [Authored] public float Duration { get; set; } = 0.25f;

    /// <summary>A share of the duration.</summary>
    [Authored] public float FadeInTime { get; set; } = 0.05f;

    /// <summary>Strength over the time that has passed, from 0 to 1.</summary>
    [Authored] public Curve DecayCurve { get; set; } = Curve.EaseInOut(0, 1, 1, 0);

    /// <summary>The view is pushed the way that the request names.</summary>
    [Authored] public bool UseDirectionalShake { get; set; }

    internal static ShakePreset Tiny => new()
    {
        Priority = 2,
        Duration = 0.1f,
        FadeInTime = 0,
        PositionAmplitude = 0.03f,
        OrthoSizeRatio = 0.15f,
        RotationRatio = 0.08f,
        BaseFrequency = 18,
        FrequencyVariation = 0.2f,
        UseMultiFrequency = false,
    };

    internal static ShakePreset Small => new()
    {
        Priority = 4,
        Duration = 0.2f,
        FadeInTime = 0.02f,
        PositionAmplitude = 0.15f,
        OrthoSizeRatio = 0.2f,
        RotationRatio = 0.1f,
        BaseFrequency = 15,
        FrequencyVariation = 0.25f,
        SecondaryLayerStrength = 0.2f,
        SecondaryFreqMultiplier = 1.8f,
    };

    internal static ShakePreset Medium => new()
    {
        Priority = 6,
        Duration = 0.35f,
        FadeInTime = 0.03f,
        PositionAmplitude = 0.3f,
        BaseFrequency = 12,
        DecayCurve = Curve.Smooth((0, 1), (0.8f, 0.15f), (1, 0)),
    };

    internal static ShakePreset Large => new()
    {
        Priority = 8,
        Duration = 0.5f,
        PositionAmplitude = 0.5f,
        OrthoSizeRatio = 0.28f,
        RotationRatio = 0.14f,
        BaseFrequency = 9,
        FrequencyVariation = 0.35f,
        SecondaryLayerStrength = 0.35f,
        SecondaryFreqMultiplier = 1.6f,
        TertiaryLayerStrength = 0.15f,
        TertiaryFreqMultiplier = 2.8f,
        UseDirectionalShake = true,
        DecayCurve = Curve.Smooth((0, 1), (0.3f, 0.8f), (0.7f, 0.3f), (1, 0)),
    };

    internal static ShakePreset Epic => new()
    {
        Priority = 10,
        Duration = 1.2f,
        FadeInTime = 0.08f,
        PositionAmplitude = 1.2f,
        OrthoSizeRatio = 0.4f,
        RotationRatio = 0.2f,
        BaseFrequency = 5,
        FrequencyVariation = 0.4f,
        SecondaryLayerStrength = 0.4f,
        SecondaryFreqMultiplier = 1.5f,
        TertiaryLayerStrength = 0.2f,
        TertiaryFreqMultiplier = 3,
        UseDirectionalShake = true,
        DecayCurve = Curve.Smooth((0, 1), (0.1f, 1.1f), (0.3f, 0.7f), (0.6f, 0.4f), (1, 0)),
    };

    /// <summary>How far it is faded in and not yet out, at a share of its duration.</summary>
    internal float StrengthAt(float progress)
    {
        float strength = DecayCurve.Evaluate(progress);
        return progress < FadeInTime ? strength * progress / FadeInTime : strength;
    }
}
