using Engine.Content;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// How pieces leave a broken toy, and how they go. They shrink and fade independently of each other, and are gone when
/// either is done.
/// </summary>
public sealed class ObstacleBreakSettings : DataAsset
{
    static ObstacleBreakSettings? s_current;

    [Authored] Curve? m_shrinkCurve = CreateRetireCurve();
    [Authored] Curve? m_fadeCurve = CreateRetireCurve();

    public static ObstacleBreakSettings Current => s_current != null ? s_current : s_current = Load();

    /// <summary>Seconds after the break, as are all delays.</summary>
    [Authored] public float ShrinkDelay { get; private set; } = 0.5f;

    [Authored] public float ShrinkDuration { get; private set; } = 2;

    [Authored] public float FadeDelay { get; private set; } = 0.5f;

    [Authored] public float FadeDuration { get; private set; } = 1.25f;

    /// <summary>Fading pieces cast no shadow below this opacity. 0 keeps the shadows, which would vanish with a pop.</summary>
    [Authored] public float ShadowCutoffAlpha { get; private set; }

    /// <summary>Shortens shrinking and fading while the machine is too slow for many bodies.</summary>
    [Authored] public float LowQualityDurationScale { get; private set; } = 0.375f;

    /// <summary>See <see cref="BrokenPieceBurst"/>.</summary>
    [Authored] public int BurstDelaySteps { get; private set; } = 1;

    /// <inheritdoc cref="BurstDelaySteps"/>
    [Authored] public int BurstRampSteps { get; private set; } = 1;

    /// <summary>The share of its size that a piece has left.</summary>
    public float ShrinkRemaining(float elapsed, float delay, float duration) =>
        Evaluate(m_shrinkCurve, Remaining(elapsed, delay, duration));

    /// <summary>The opacity that a piece has left.</summary>
    public float FadeRemaining(float elapsed, float delay, float duration) =>
        Evaluate(m_fadeCurve, Remaining(elapsed, delay, duration));

    public static float Remaining(float elapsed, float delay, float duration) =>
        elapsed < delay ? 1 : 1 - MathF.Min(1, (elapsed - delay) / MathF.Max(duration, 0.001f));

    /// <summary>Evaluates a curve over the elapsed time. It needn't end at 0: the piece is removed at the end anyway.</summary>
    static float Evaluate(Curve? curve, float remaining)
    {
        if (remaining is <= 0 or >= 1 || curve == null || curve.Keys.Length == 0) return Math.Clamp(remaining, 0, 1);
        return Math.Clamp(curve.Evaluate(1 - remaining), 0, 1);
    }

    static ObstacleBreakSettings Load()
    {
        var settings = Assets.Find<ObstacleBreakSettings>("ObstacleBreakSettings");
        if (settings != null) return settings;
        Log.Warning("[ObstacleBreakSettings] content/ObstacleBreakSettings is missing, so the built-in values are used.");
        return new ObstacleBreakSettings();
    }

    /// <summary>Slow at first, steep at the end.</summary>
    static Curve CreateRetireCurve() => new(
        Key(0, 1, -0.1572f), Key(0.25f, 0.9415f, -0.3328f), Key(0.5f, 0.8176f, -0.7045f),
        Key(0.75f, 0.5553f, -1.4913f), Key(1, 0, -3.1572f));

    static CurveKey Key(float time, float value, float tangent) => new(time, value, tangent, tangent);
}
