namespace Engine.Drawing;

/// <summary>
/// Lowers the quality, a step at a time, while drawing stays too slow. It never raises it again: a picture that changes back and
/// forth is worse than a plain one.
/// </summary>
sealed class QualityGovernor(DrawQuality first)
{
    /// <summary>A little more than the wait for a display of 30 pictures a second, which is no fault of the drawing.</summary>
    const double SlowDrawing = 1 / 28.0;

    /// <summary>Seconds by which slow pictures have to outweigh the others.</summary>
    const double Patience = 3;

    /// <summary>A hitch, such as a shader that is compiled, counts no more.</summary>
    const double LongestSample = 0.25;

    double m_slowSeconds;

    public DrawQuality Quality { get; private set; } = first;

    /// <summary>Software gets no chance to try what it can't do.</summary>
    public static DrawQuality FirstQualityOf(string renderer) =>
        ((string[])["llvmpipe", "softpipe", "SwiftShader", "Basic Render", "Software"])
        .Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase)) ? DrawQuality.Lean : DrawQuality.Full;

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
