namespace Engine.Drawing;

/// <summary>
/// Lowers the quality, a step at a time, while drawing stays too slow. It never raises it again: quality that flips back and
/// forth looks worse than low quality.
/// </summary>
sealed class QualityGovernor(DrawQuality first)
{
    /// <summary>Slightly more than a frame of a 30 Hz display, whose wait doesn't count as slow drawing.</summary>
    const double SlowDrawing = 1 / 28.0;

    /// <summary>Seconds by which slow frames have to outweigh fast ones before the quality drops.</summary>
    const double Patience = 3;

    /// <summary>Frame times are clamped to this, so that a hitch such as a shader compilation has little weight.</summary>
    const double LongestSample = 0.25;

    double m_slowSeconds;

    public DrawQuality Quality { get; private set; } = first;

    /// <summary>The initial quality for a device; software renderers start low.</summary>
    public static DrawQuality FirstQualityOf(GraphicsDevice device) => device.IsSoftware ? DrawQuality.Lean : DrawQuality.Full;

    public void Judge(double drawingSeconds)
    {
        m_slowSeconds = drawingSeconds > SlowDrawing
            ? m_slowSeconds + Math.Min(drawingSeconds, LongestSample)
            : Math.Max(m_slowSeconds - SlowDrawing, 0);
        if (m_slowSeconds < Patience) return;
        m_slowSeconds = 0;
        Quality = Quality.Cheaper;
    }
}
