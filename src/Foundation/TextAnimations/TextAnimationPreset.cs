using Engine.Maths;
using Engine.Objects;

namespace Foundation.TextAnimations;

/// <summary>
/// How the letters of a text appear, one after the other, and how the text is bent. Curves over a letter run along its own time,
/// curves over the text from its first letter to its last, both from 0 to 1.
/// </summary>
public sealed class TextAnimationPreset : DataAsset
{
    static readonly Curve s_zero = Curve.Constant(0);
    static readonly Gradient s_white = new();

    /// <summary>Seconds that each letter takes.</summary>
    [Authored] public float CharDuration { get; set; } = 0.5f;

    /// <summary>Seconds between one letter and the next.</summary>
    [Authored] public float DelayPerChar { get; set; } = 0.05f;

    /// <summary>How high the letter stands.</summary>
    [Authored] public Curve PositionYCurve { get; set; } = s_zero;

    /// <summary>Degrees.</summary>
    [Authored] public Curve RotationCurve { get; set; } = s_zero;

    [Authored] public Curve ScaleCurve { get; set; } = Curve.Straight(0, 0, 1, 1);

    /// <summary>Multiplies the letter's colour.</summary>
    [Authored] public Gradient ColorGradient { get; set; } = s_white;

    [Authored] public Gradient ColorOverText { get; set; } = s_white;

    /// <summary>Kept for presets that name it; nothing is added to colours.</summary>
    [Authored] public Gradient AdditiveColorGradient { get; set; } = s_white;

    /// <inheritdoc cref="AdditiveColorGradient"/>
    [Authored] public Gradient AdditiveColorOverText { get; set; } = s_white;

    /// <summary>The arc on which the text stands.</summary>
    [Authored] public Curve PositionYOverText { get; set; } = s_zero;

    [Authored] public Curve RotationOverText { get; set; } = s_zero;

    [Authored] public Curve ScaleOverText { get; set; } = Curve.Constant(1);

    /// <summary>Letters lean with the arc.</summary>
    [Authored] public bool RotateAlongArc { get; set; }

    /// <summary>Letters keep their distances along the arc; otherwise steep parts look thin.</summary>
    [Authored] public bool SpaceAlongArc { get; set; }

    /// <summary>The width the curves over the text are made for: a shorter text takes their middle. 0 for any width.</summary>
    [Authored] public float ArcReferenceWidth { get; set; }
}
