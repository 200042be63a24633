using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Widgets;

/// <summary>
/// Animates a part of a control down on a press and back on release. Even a short tap plays the whole motion. The motion changes
/// only this part, so other code can move or scale the control itself.
/// </summary>
public sealed class PressMotion : Component, IControlLook
{
    SceneObject? m_moving;
    Vector3 m_restScale;
    Vector2 m_shift;
    bool m_isPressed;

    /// <summary>What moves; the whole object if nothing is named.</summary>
    [Authored] public Rect? Face { get; set; }

    [Authored] public float PressedScale { get; set; } = 0.95f;

    /// <summary>How many units the part goes down.</summary>
    [Authored] public float Depth { get; set; }

    [Authored] public float PressSeconds { get; set; } = 0.06f;

    [Authored] public float ReleaseSeconds { get; set; } = 0.18f;

    public void Show(ControlState state, bool instantly)
    {
        m_isPressed = state.IsPressed;
        if (m_isPressed && m_moving == null && IsActiveAndEnabled) StartRoutine(AnimatePress());
    }

    public override void OnDisable() => Rest();

    IEnumerator AnimatePress()
    {
        m_moving = Face != null ? Face.Owner : Owner;
        m_restScale = m_moving.LocalScale;
        float depth = 0;
        do
        {
            float from = depth;
            for (float time = 0; time < 1;)
            {
                time = Advance(time, PressSeconds);
                Apply(depth = from + (1 - from) * time);
                yield return null;
            }

            while (m_isPressed) yield return null;
            for (float time = 0; time < 1 && !m_isPressed;)
            {
                time = Advance(time, ReleaseSeconds);
                Apply(depth = 1 - BackOut(time));
                yield return null;
            }
        }
        while (m_isPressed);
        Rest();
    }

    void Apply(float depth)
    {
        if (m_moving == null) return;
        m_moving.LocalScale = m_restScale * (1 + (PressedScale - 1) * depth);
        var rect = Rect.Of(m_moving);
        if (rect != null) rect.Shift(ref m_shift, new Vector2(0, -Depth * depth));
    }

    void Rest()
    {
        Apply(0);
        m_moving = null;
    }

    static float Advance(float time, float seconds) => seconds > 0 ? MathF.Min(1, time + Time.UnscaledDelta / seconds) : 1;

    /// <summary>From 0 to 1, a little beyond on the way.</summary>
    static float BackOut(float time)
    {
        const float Overshoot = 1.70158f;
        float left = time - 1;
        return 1 + left * left * ((Overshoot + 1) * left + Overshoot);
    }
}
