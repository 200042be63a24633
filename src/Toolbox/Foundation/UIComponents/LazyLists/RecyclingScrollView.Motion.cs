using System.Numerics;
using Engine.Input;
using Engine.Objects;
using Engine.UI.Events;
using Foundation.Timing;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>Dragging, the mouse wheel, inertia and animated scrolling to a row.</summary>
public sealed partial class RecyclingScrollView
    : IPointerDown, IPointerUp, IPointerExit, IBeginDrag, IDrag, IEndDrag, IScrollWheel
{
    /// <summary>Slower than this, the list doesn't move at all.</summary>
    const double StandstillSpeed = 0.0001;

    /// <summary>The height of the screen in the list's units.</summary>
    [Authored] float m_referenceResolutionHeight = 2436;

    /// <summary>Units for each step of the wheel.</summary>
    [Authored] float m_scrollSensitivity = 100;

    TweenHandle m_tween;
    bool m_pointerDown;

    /// <summary>For controllers that want to bounce at the ends; the list itself stops there.</summary>
    [Authored] public float EdgeTweenOvershootSpeed { get; set; } = 2500;

    /// <summary>How much of the speed is left after a second.</summary>
    [Authored] public float Deceleration { get; set; } = 0.135f;

    /// <summary>A list that is slower stops.</summary>
    [Authored] public float StopSpeed { get; set; } = 0.01f;

    /// <summary>In units a second; above 0 on the way down the list.</summary>
    public double Velocity { get; set; }

    /// <summary>Fails for a row that doesn't exist.</summary>
    public async Promise AnimateToCenterIndex(int index, float duration, JTEase ease)
    {
        m_tween.Kill();
        var (from, to) = ((float)m_normalizedPosition, (float)GetNormalizedPositionToCenterIndex(index));
        m_tween = TweenUtility.AnimateValue(new Vector4(from), new Vector4(to), duration, ease, new ContextParams(this),
            static (in c, in _, _, current) => ((RecyclingScrollView)c.Context1!).NormalizedPosition = current.X);
        await m_tween;
    }

    public Promise AnimateToStart(float duration, JTEase ease) => AnimateToCenterIndex(0, duration, ease);

    public Promise AnimateToEnd(float duration, JTEase ease) => AnimateToCenterIndex(m_itemCount - 1, duration, ease);

    // Consumes the press, so that it doesn't bubble up.

    void IPointerDown.OnPointerDown(PointerEvent e) { }

    void IPointerUp.OnPointerUp(PointerEvent e) { }

    void IPointerExit.OnPointerExit(PointerEvent e) { }

    void IBeginDrag.OnBeginDrag(PointerEvent e) { }

    void IEndDrag.OnEndDrag(PointerEvent e) { }

    void IDrag.OnDrag(PointerEvent e)
    {
        if (!HasItems) return;
        e.Use();
        double way = m_referenceResolutionHeight * (e.Delta.Y / Screen.Height);
        double speed = Math.Abs(way) < 1 ? 0 : way / TimeUtility.ClampedDeltaTime;
        Velocity += (speed - Velocity) * 0.5;
        Position += way;
    }

    void IScrollWheel.OnScrollWheel(PointerEvent e)
    {
        if (!HasItems) return;
        e.Use();
        Velocity = 0;
        Position -= e.Wheel.Y * m_scrollSensitivity;
    }

    /// <summary>A touch anywhere stops the list, and a finger that rests takes the speed out of it.</summary>
    void UpdateVelocity()
    {
        bool wasDown = m_pointerDown;
        m_pointerDown = IsPointerDown();
        if (m_pointerDown)
        {
            Velocity = wasDown ? Velocity * 0.5 : 0;
            return;
        }

        if (Math.Abs(Velocity) < StandstillSpeed) return;
        float seconds = TimeUtility.ClampedDeltaTime;
        Position += Velocity * seconds;
        Velocity *= MathF.Pow(Deceleration, seconds);
        if (Math.Abs(Velocity) < StopSpeed) Velocity = 0;
    }

    static bool IsPointerDown()
    {
        foreach (ref readonly var touch in PlayerInput.Touches)
        {
            if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Cancelled)) return true;
        }

        return false;
    }
}
