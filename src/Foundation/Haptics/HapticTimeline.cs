using Engine.Maths;
using Engine.Objects;

namespace Foundation.Haptics;

/// <summary>Taps and vibrations over time. It is rendered at its first play; later changes have no effect.</summary>
public sealed class HapticTimeline
{
    HapticTimelineRender? m_render;

    public HapticTimeline() { }

    /// <summary>One that comes ready to play.</summary>
    public HapticTimeline(HapticTimelineRender render) => m_render = render;

    /// <summary>Stretches all times.</summary>
    [Authored] public float TimeScale { get; set; } = 1;

    /// <summary>In any order.</summary>
    [Authored] public List<HapticEvent> Events { get; set; } = [];

    /// <summary>Whether the two curves below count.</summary>
    [Authored] public bool UseCurve { get; set; }

    /// <summary>Factor of all intensities over the seconds of the timeline.</summary>
    [Authored] public Curve IntensityCurve { get; set; } = Curve.Straight(0, 1, 1, 1);

    /// <summary>Added to all sharpnesses.</summary>
    [Authored] public Curve SharpnessCurve { get; set; } = Curve.Straight(0, 0, 1, 0);

    [Authored] public HapticRenderSettings RenderSettings { get; set; } = new();

    public HapticTimelineRender Render
    {
        get
        {
            if (m_render is not { IsValid: true }) Bake();
            return m_render!;
        }
    }

    public void Bake() => m_render = new HapticTimelineRender(this);
}
