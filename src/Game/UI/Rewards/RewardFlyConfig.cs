using System.Numerics;

namespace Core.UI;

/// <summary>How a reward tile flies to its target: each axis has its own ease and its own bow.</summary>
public sealed class RewardFlyConfig : DataAsset
{
    /// <summary>Sideways displacement at half the horizontal progress.</summary>
    [Authored] public float MaxX { get; set; }

    /// <summary>Upward displacement at half the vertical progress.</summary>
    [Authored] public float MaxY { get; set; } = 300;

    /// <summary>Negates <see cref="MaxX"/> for flights to the right.</summary>
    [Authored] public bool MirrorBySide { get; set; } = true;

    [Authored] public float Duration { get; set; } = 0.6f;
    [Authored] public EaseSelector MoveEaseX { get; set; } = JTEase.InOutQuad;
    [Authored] public EaseSelector MoveEaseY { get; set; } = JTEase.InOutQuad;

    [Authored] public bool FadeLabel { get; set; }
    [Authored] public float LabelFadeDelay { get; set; } = 0.15f;
    [Authored] public float LabelFadeDuration { get; set; } = 0.2f;
    [Authored] public JTEase LabelFadeEase { get; set; } = JTEase.OutQuad;

    /// <summary>The tile's scale on arrival, relative to its scale at take-off.</summary>
    [Authored] public float ScaleDownFactor { get; set; } = 0.4f;

    /// <summary>Replaces this config for flights that go at most <see cref="MiddleBandPx"/> sideways.</summary>
    [Authored] public RewardFlyConfig? MiddleConfig { get; set; }

    [Authored] public float MiddleBandPx { get; set; } = 100;

    public JTEase ResolvedMoveEaseX => MoveEaseX.ToEase();

    public JTEase ResolvedMoveEaseY => MoveEaseY.ToEase();

    public RewardFlyConfig ForFlight(Vector3 start, Vector3 end) =>
        MiddleConfig != null && MathF.Abs(start.X - end.X) <= MiddleBandPx ? MiddleConfig : this;
}
