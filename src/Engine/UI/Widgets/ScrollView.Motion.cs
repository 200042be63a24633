using System.Numerics;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>Dragging, the mouse wheel and inertia.</summary>
public partial class ScrollView : IDragPrepare, IBeginDrag, IDrag, IEndDrag, IScrollWheel
{
    /// <summary>Slower than this, in units a second, is standing still.</summary>
    const float SlowestSpeed = 1;

    /// <summary>How stiff the content is when it is pulled beyond its end.</summary>
    const float Stiffness = 0.55f;

    /// <summary>Exponential rate at which the scroll distance requested by the wheel is covered.</summary>
    const float WheelRate = 18;

    Vector2 m_grip;
    Vector2 m_gripContent;
    Vector2 m_lastContent;
    Vector2 m_wheelWay;

    protected IDragFilter? DragFilter { get; init; }

    /// <summary>Whichever part of a list is touched, the list stops.</summary>
    public virtual void OnDragPrepare(PointerEvent e) => Stop();

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (DragFilter?.Begin(e) == false) return;
        if (m_content == null || !Viewport.TryFromScreen(e.Position, out m_grip)) return;
        m_gripContent = m_lastContent = m_content.AnchoredPosition;
        IsDragging = true;
        Stop();
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (DragFilter?.Move(e) == false) return;
        if (!IsDragging || !Viewport.TryFromScreen(e.Position, out var point)) return;
        var way = m_gripContent + Free(point - m_grip) - m_content.AnchoredPosition;
        if (Limit != ScrollLimit.None)
        {
            var over = ScrollRange.Of(this).Overshoot(way);
            way += over;
            if (Limit == ScrollLimit.Elastic) way -= Yield(over, Viewport.Size);
        }

        MoveBy(way);
    }

    public virtual void OnEndDrag(PointerEvent e)
    {
        if (DragFilter?.End(e) != false) IsDragging = false;
    }

    public virtual void OnScrollWheel(PointerEvent e)
    {
        if (m_content == null) return;
        var steps = Horizontal && !Vertical && e.Wheel.X == 0 ? new Vector2(-e.Wheel.Y, 0) : e.Wheel;
        Velocity = default;
        m_wheelWay -= Free(steps) * WheelStep;
        e.Use();
    }

    /// <summary>One frame of the movement.</summary>
    void Run(float seconds)
    {
        if (seconds <= 0) return;
        if (IsDragging)
        {
            // A smoothed speed, so that the last jitter of a finger doesn't decide where the list goes.
            var speed = (m_content.AnchoredPosition - m_lastContent) / seconds;
            if (Inertia) Velocity = Vector2.Lerp(Velocity, speed, MathF.Min(1, seconds * 10));
            m_lastContent = m_content.AnchoredPosition;
            return;
        }

        if (m_wheelWay != default) RunWheel(seconds);
        var over = Limit == ScrollLimit.None ? default : ScrollRange.Of(this).Overshoot(default);
        if (Velocity == default && over == default) return;

        Vector2 velocity = Velocity, way = default;
        for (int axis = 0; axis < 2; axis++)
        {
            if (Limit == ScrollLimit.Elastic && over[axis] != 0)
            {
                (way[axis], velocity[axis]) = Spring(over[axis], velocity[axis], seconds);
                continue;
            }

            velocity[axis] = Inertia ? velocity[axis] * MathF.Pow(Deceleration, seconds) : 0;
            if (MathF.Abs(velocity[axis]) < SlowestSpeed) velocity[axis] = 0;
            way[axis] = velocity[axis] * seconds;
        }

        if (Limit == ScrollLimit.Clamped) way += ScrollRange.Of(this).Overshoot(way);
        Velocity = velocity;
        MoveBy(way);
    }

    void RunWheel(float seconds)
    {
        var way = m_wheelWay * (1 - MathF.Exp(-WheelRate * seconds));
        if (m_wheelWay.LengthSquared() < 1) way = m_wheelWay;
        m_wheelWay -= way;
        if (Limit != ScrollLimit.None) way += ScrollRange.Of(this).Overshoot(way);
        MoveBy(way);
    }

    /// <summary>A critically damped spring, exact for a frame of any length.</summary>
    (float Way, float Velocity) Spring(float distance, float velocity, float seconds)
    {
        float stiffness = 2 / MathF.Max(Elasticity, 0.0001f);
        float decay = MathF.Exp(-stiffness * seconds);
        float pull = velocity - stiffness * distance;
        float left = (-distance + pull * seconds) * decay;
        float speed = (velocity - stiffness * pull * seconds) * decay;
        return MathF.Abs(left) < 0.1f && MathF.Abs(speed) < SlowestSpeed ? (distance, 0) : (distance + left, speed);
    }

    Vector2 Free(Vector2 way) => new(Horizontal ? way.X : 0, Vertical ? way.Y : 0);

    /// <summary>The rubber band: overscroll yields less and less, and never by the view's whole size.</summary>
    static Vector2 Yield(Vector2 over, Vector2 view) => new(Yield(over.X, view.X), Yield(over.Y, view.Y));

    static float Yield(float over, float view) =>
        view > 0 ? (1 - 1 / (MathF.Abs(over) * Stiffness / view + 1)) * view * MathF.Sign(over) : 0;
}
