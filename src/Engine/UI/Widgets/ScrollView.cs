using System.Numerics;
using Engine.Objects;
using Engine.UI.Events;
using Engine.UI.Layout;

namespace Engine.UI.Widgets;

/// <summary>
/// A viewport onto larger content, with dragging, inertia and elastic ends. Long lists derive from it. It doesn't clip: put a
/// mask on the viewport.
/// </summary>
public class ScrollView : Component, IDragPrepare, IBeginDrag, IDrag, IEndDrag, IScrollWheel
{
    /// <summary>Slower than this, in units a second, is standing still.</summary>
    const float SlowestSpeed = 1;

    /// <summary>A touch that stops a faster list is meant for the list, not for what has just come under the finger.</summary>
    const float StopSpeed = 400;

    /// <summary>How stiff the content is when it is pulled beyond its end.</summary>
    const float Stiffness = 0.55f;

    /// <summary>Exponential rate at which the scroll distance requested by the wheel is covered.</summary>
    const float WheelRate = 18;

    [Authored] Rect m_content = null!;
    [Authored] Rect? m_viewport;

    Vector2 m_shownPosition;
    Vector2 m_shownRoom;
    Vector2 m_laidOutRoom;
    Vector2 m_grip;
    Vector2 m_gripContent;
    Vector2 m_lastContent;
    Vector2 m_wheelWay;

    /// <summary>The rectangle that is moved; a direct child of the viewport.</summary>
    public Rect Content { get => m_content; set => m_content = value; }

    /// <summary>The part of the screen that shows the content: the view's own rectangle unless another is named.</summary>
    public Rect Viewport
    {
        get => m_viewport != null ? m_viewport : Rect.Of(Owner)!;
        set => m_viewport = value;
    }

    [Authored] public bool Horizontal { get; set; }

    [Authored] public bool Vertical { get; set; } = true;

    [Authored] public ScrollLimit Limit { get; set; }

    /// <summary>Runs on after the finger is lifted.</summary>
    [Authored] public bool Inertia { get; set; } = true;

    /// <summary>How much of the speed is left after a second.</summary>
    [Authored] public float Deceleration { get; set; } = 0.135f;

    /// <summary>Roughly the seconds that it takes to spring back.</summary>
    [Authored] public float Elasticity { get; set; } = 0.1f;

    /// <summary>How many units one step of the wheel moves.</summary>
    [Authored] public float WheelStep { get; set; } = 120;

    [Authored] public Scrollbar? VerticalBar { get; set; }

    /// <summary>Raised late in a frame that changed the <see cref="NormalizedPosition"/> or the size of the content.</summary>
    [Authored] public AuthoredEvent<Vector2> Changed { get; } = new();

    /// <summary>In units a second.</summary>
    public Vector2 Velocity { get; set; }

    public bool IsDragging { get; private set; }

    /// <summary>What the view shows, from (0, 0) at the lower left end to (1, 1) at the upper right one.</summary>
    public Vector2 NormalizedPosition
    {
        get => ScrollRange.Of(this).Position;
        set
        {
            // The content may have been filled only just now.
            Layouts.Update();
            Stop();
            MoveBy(ScrollRange.Of(this).WayTo(value));
        }
    }

    /// <summary>0 at the bottom, 1 at the top.</summary>
    public float VerticalPosition
    {
        get => NormalizedPosition.Y;
        set => NormalizedPosition = NormalizedPosition with { Y = value };
    }

    protected IDragFilter? DragFilter { get; init; }

    /// <summary>Stops inertia and wheel scrolling.</summary>
    [Callable]
    public void Stop() => (Velocity, m_wheelWay) = (default, default);

    /// <summary>Goes the shortest way that shows a part of the content whole, or else its upper left corner.</summary>
    public void ScrollTo(Rect part)
    {
        Layouts.Update();
        Stop();
        var toView = part.Owner.LocalToWorld * Viewport.Owner.WorldToLocal;
        var a = Vector3.Transform(new Vector3(part.Area.Min, 0), toView);
        var b = Vector3.Transform(new Vector3(part.Area.Max, 0), toView);
        var view = Viewport.Area;
        var way = Vector2.Zero;
        var (isTooWide, isTooHigh) = (b.X - a.X > view.Width, b.Y - a.Y > view.Height);
        if (Horizontal) way.X = a.X < view.X || isTooWide ? view.X - a.X : MathF.Min(0, view.Max.X - b.X);
        if (Vertical) way.Y = b.Y > view.Max.Y || isTooHigh ? view.Max.Y - b.Y : MathF.Max(0, view.Y - a.Y);
        MoveBy(way);
        if (Limit != ScrollLimit.None) MoveBy(ScrollRange.Of(this).Overshoot(default));
    }

    public override void OnEnable()
    {
        if (VerticalBar != null) VerticalBar.Changed.Add(FollowBar);
        m_shownRoom = new Vector2(-1);
        Canvases.WillDraw += StayWithinNewEnds;
    }

    /// <summary>Advances the motion, then raises the change events. A subclass may do its own work before or after.</summary>
    public override void OnLateUpdate()
    {
        if (m_content == null) return;
        Run(Loop.Time.UnscaledDelta);
        NotifyIfScrolled();
    }

    public override void OnDisable()
    {
        Canvases.WillDraw -= StayWithinNewEnds;
        if (VerticalBar != null) VerticalBar.Changed.Remove(FollowBar);
        DragFilter?.Cancel();
        IsDragging = false;
        Stop();
    }

    /// <summary>Whichever part of a list is touched, the list stops.</summary>
    public virtual void OnDragPrepare(PointerEvent e)
    {
        if (Velocity.Length() > StopSpeed) e.ClickTarget = null;
        Stop();
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (DragFilter?.Begin(e) == false) return;
        if (m_content == null || !Viewport.TryFromScreen(e.DragStart, out m_grip)) return;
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
    }

    protected void MoveBy(Vector2 way)
    {
        if (way != default) m_content.AnchoredPosition += way;
    }

    /// <summary>Only what was pulled springs back. After a change of size, as of the window, nothing is out of place.</summary>
    void StayWithinNewEnds()
    {
        if (m_content == null) return;
        var range = ScrollRange.Of(this);
        if (range.Room == m_laidOutRoom) return;
        m_laidOutRoom = range.Room;
        if (!IsDragging && Limit != ScrollLimit.None) MoveBy(range.Overshoot(default));
    }

    void NotifyIfScrolled()
    {
        var range = ScrollRange.Of(this);
        if (range.Position == m_shownPosition && range.Room == m_shownRoom) return;
        (m_shownPosition, m_shownRoom) = (range.Position, range.Room);
        if (VerticalBar != null) Show(VerticalBar, range);
        Changed.Invoke(range.Position);
    }

    /// <summary>A bar is hidden while the whole content fits.</summary>
    static void Show(Scrollbar bar, in ScrollRange range)
    {
        bar.Owner.SetActive(range.Room.Y >= 1);
        bar.Size = range.VisibleHeight;
        bar.SetWithoutNotify(PositionOn(bar, range.Position.Y));
    }

    void FollowBar(float value) => VerticalPosition = PositionOn(VerticalBar!, value);

    /// <summary>Whichever way a bar counts, its handle stands where the content is.</summary>
    static float PositionOn(Scrollbar bar, float position) => bar.Direction.IsReversed() ? 1 - position : position;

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

/// <summary>What happens at the end of a scroll view.</summary>
public enum ScrollLimit
{
    /// <summary>The content gives a little and springs back.</summary>
    Elastic,

    /// <summary>The content stops dead.</summary>
    Clamped,

    /// <summary>There is no end.</summary>
    None,
}
