using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>Moves a part of a control aside while it is selected: the knob of a switch.</summary>
public sealed class SlideMotion : Component, IControlLook
{
    Vector2 m_target;

    [Authored] public Rect Part { get; set; } = null!;

    /// <summary>Where the part hangs while the control isn't selected.</summary>
    [Authored] public Vector2 Off { get; set; }

    [Authored] public Vector2 On { get; set; }

    [Authored] public float Seconds { get; set; } = 0.12f;

    public void Show(ControlState state, bool instantly)
    {
        m_target = state.IsSelected ? On : Off;
        StopAllRoutines();
        if (instantly || !IsActiveAndEnabled) Part.AnchoredPosition = m_target;
        else if (Part.AnchoredPosition != m_target) StartRoutine(Slide());
    }

    public override void OnDisable() => Part.AnchoredPosition = m_target;

    IEnumerator Slide()
    {
        var from = Part.AnchoredPosition;
        for (float time = 0; time < 1;)
        {
            time = Seconds > 0 ? MathF.Min(1, time + Time.UnscaledDelta / Seconds) : 1;
            float left = 1 - time;
            Part.AnchoredPosition = Vector2.Lerp(from, m_target, 1 - left * left * left);
            yield return null;
        }
    }
}
