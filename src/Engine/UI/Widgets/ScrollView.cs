using System.Numerics;
using Engine.Objects;
using Engine.UI.Layout;

namespace Engine.UI.Widgets;

/// <summary>
/// A viewport onto larger content, with dragging, inertia and elastic ends. Long lists derive from it. It doesn't clip: put a
/// mask on the viewport.
/// </summary>
public partial class ScrollView : Component
{
    [Authored] Rect m_content = null!;
    [Authored] Rect? m_viewport;
    Vector2 m_shownPosition;
    Vector2 m_shownRoom;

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

    [Authored] public Scrollbar? HorizontalBar { get; set; }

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

    /// <summary>0 at the left, 1 at the right.</summary>
    public float HorizontalPosition
    {
        get => NormalizedPosition.X;
        set => NormalizedPosition = NormalizedPosition with { X = value };
    }

    /// <summary>0 at the bottom, 1 at the top.</summary>
    public float VerticalPosition
    {
        get => NormalizedPosition.Y;
        set => NormalizedPosition = NormalizedPosition with { Y = value };
    }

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
        if (HorizontalBar != null) HorizontalBar.Changed.Add(FollowHorizontalBar);
        if (VerticalBar != null) VerticalBar.Changed.Add(FollowVerticalBar);
        m_shownRoom = new Vector2(-1);
    }

    public override void OnDisable()
    {
        if (HorizontalBar != null) HorizontalBar.Changed.Remove(FollowHorizontalBar);
        if (VerticalBar != null) VerticalBar.Changed.Remove(FollowVerticalBar);
        DragFilter?.Cancel();
        IsDragging = false;
        Stop();
    }

    /// <summary>Advances the motion, then raises the change events. A subclass may do its own work before or after.</summary>
    public override void OnLateUpdate()
    {
        if (m_content == null) return;
        Run(Loop.Time.UnscaledDelta);
        NotifyIfScrolled();
    }

    protected void MoveBy(Vector2 way)
    {
        if (way != default) m_content.AnchoredPosition += way;
    }

    void NotifyIfScrolled()
    {
        var range = ScrollRange.Of(this);
        if (range.Position == m_shownPosition && range.Room == m_shownRoom) return;
        (m_shownPosition, m_shownRoom) = (range.Position, range.Room);
        Show(HorizontalBar, 0, range);
        Show(VerticalBar, 1, range);
        Changed.Invoke(range.Position);
    }

    /// <summary>A bar is hidden while the whole content fits.</summary>
    static void Show(Scrollbar? bar, int axis, in ScrollRange range)
    {
        if (bar == null) return;
        bar.Owner.SetActive(range.Room[axis] >= 1);
        bar.Size = range.VisibleShare(axis);
        bar.SetWithoutNotify(PositionOn(bar, range.Position[axis]));
    }

    void FollowHorizontalBar(float value) => HorizontalPosition = PositionOn(HorizontalBar!, value);

    void FollowVerticalBar(float value) => VerticalPosition = PositionOn(VerticalBar!, value);

    /// <summary>Whichever way a bar counts, its handle stands where the content is.</summary>
    static float PositionOn(Scrollbar bar, float position) => bar.Direction.IsReversed() ? 1 - position : position;
}
