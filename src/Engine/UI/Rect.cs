using System.Numerics;
using Engine.Logging;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>
/// Gives an object a rectangle that is anchored to its parent's. Two anchors, as fractions of the parent's rectangle, span a
/// frame; <see cref="SizeDelta"/> says how much larger than that frame the rectangle is, <see cref="AnchoredPosition"/> how far
/// its pivot lies from the frame's own. Changes apply immediately, to the object and its descendants.
/// </summary>
public sealed class Rect : Component, ILayoutPlace
{
    Vector2 m_anchorMin = new(0.5f);
    Vector2 m_anchorMax = new(0.5f);
    Vector2 m_pivot = new(0.5f);
    Vector2 m_anchoredPosition, m_shift;
    Vector2 m_sizeDelta = new(100);
    Area m_area;

    /// <summary>The lower left anchor as a share of the parent's rectangle.</summary>
    [Authored] public Vector2 AnchorMin { get => m_anchorMin; set { if (Set(ref m_anchorMin, value)) Place(); } }

    /// <summary>The upper right anchor as a share of the parent's rectangle.</summary>
    [Authored] public Vector2 AnchorMax { get => m_anchorMax; set { if (Set(ref m_anchorMax, value)) Place(); } }

    /// <summary>The point that is the object's origin, about which it turns and grows, as a share of the rectangle.</summary>
    [Authored] public Vector2 Pivot { get => m_pivot; set { if (Set(ref m_pivot, value)) Place(); } }

    /// <summary>From the anchors' point to the pivot.</summary>
    [Authored] public Vector2 AnchoredPosition { get => m_anchoredPosition; set { if (Set(ref m_anchoredPosition, value)) Place(); } }

    /// <summary>The size, less that of the frame between the anchors.</summary>
    [Authored] public Vector2 SizeDelta { get => m_sizeDelta; set { if (Set(ref m_sizeDelta, value)) Place(); } }

    /// <summary>The rectangle in the object's own space, where the pivot is the origin.</summary>
    public Area Area => m_area;

    /// <summary>The actual size; setting it leaves the anchors alone.</summary>
    [Authored(Shorthand = true)]
    public Vector2 Size
    {
        get => m_area.Size;
        set => SizeDelta = value - FrameSize;
    }

    public float Width
    {
        get => m_area.Width;
        set => SizeDelta = m_sizeDelta with { X = value - FrameSize.X };
    }

    public float Height
    {
        get => m_area.Height;
        set => SizeDelta = m_sizeDelta with { Y = value - FrameSize.Y };
    }

    /// <summary>From the lower left anchor to the rectangle's lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => m_anchoredPosition - m_sizeDelta * m_pivot;
        set => SetOffsets(value, OffsetMax);
    }

    /// <summary>From the upper right anchor to the rectangle's upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => m_anchoredPosition + m_sizeDelta * (Vector2.One - m_pivot);
        set => SetOffsets(OffsetMin, value);
    }

    /// <summary>The parent rectangle; null at the top of an interface.</summary>
    public Rect? Parent => Of(Owner.Parent);

    public Vector3 WorldCenter => Owner.ToWorld(new Vector3(m_area.Center, 0));

    Area ParentArea
    {
        get
        {
            var parent = Parent;
            return parent != null ? parent.m_area : default;
        }
    }

    Vector2 FrameSize => (m_anchorMax - m_anchorMin) * ParentArea.Size;

    /// <summary>Where the pivot lies, in the parent's space, while the anchored position is zero.</summary>
    Vector2 Origin => ParentArea.At(Vector2.Lerp(m_anchorMin, m_anchorMax, m_pivot));

    // Shorthands for common rectangles in content files. Each sets several values, so write it before any of those.

    /// <summary>Fills the parent.</summary>
    [Authored(Shorthand = true)]
    bool Stretch
    {
        set
        {
            if (!value) return;
            (m_anchorMin, m_anchorMax) = (Vector2.Zero, Vector2.One);
            (m_anchoredPosition, m_sizeDelta) = (Vector2.Zero, Vector2.Zero);
            Place();
        }
    }

    /// <summary>Fills the parent but for margins: left, top, right, bottom.</summary>
    [Authored(Shorthand = true)]
    Vector4 Margins
    {
        set
        {
            (m_anchorMin, m_anchorMax) = (Vector2.Zero, Vector2.One);
            SetOffsets(new Vector2(value.X, value.W), new Vector2(-value.Z, -value.Y));
        }
    }

    /// <summary>
    /// A point of the parent to which the same point of the rectangle is anchored: "0.5 1" is the middle of the top.
    /// </summary>
    [Authored(Shorthand = true)]
    Vector2 At
    {
        set
        {
            m_anchorMin = m_anchorMax = m_pivot = value;
            Place();
        }
    }

    /// <summary>A point of the parent to which the pivot is anchored.</summary>
    [Authored(Shorthand = true)]
    Vector2 Anchor
    {
        set
        {
            m_anchorMin = m_anchorMax = value;
            Place();
        }
    }

    [Authored(Shorthand = true)]
    Vector2 Position { set => AnchoredPosition = value; }

    /// <summary>The rectangle of an object, found without a search.</summary>
    public static Rect? Of(SceneObject? o) => ReferenceEquals(o, null) ? null : o.LayoutPlace as Rect;

    public override void OnEnable() => Layouts.MakeRoom(this);

    public override void OnDisable() => Layouts.ChildrenChanged();

    public void SetOffsets(Vector2 min, Vector2 max)
    {
        Set(ref m_sizeDelta, max - min);
        m_anchoredPosition = min + m_sizeDelta * m_pivot;
        Place();
    }

    /// <summary>Anchors the rectangle to one edge of the parent, with a size and a distance from that edge.</summary>
    public void SetInset(Edge edge, float distance, float size)
    {
        bool isHorizontal = edge is Edge.Left or Edge.Right;
        bool isFar = edge is Edge.Right or Edge.Top;
        float anchor = isFar ? 1 : 0;
        float pivot = isHorizontal ? m_pivot.X : m_pivot.Y;
        float position = isFar ? -distance - size * (1 - pivot) : distance + size * pivot;
        if (isHorizontal)
        {
            (m_anchorMin.X, m_anchorMax.X, m_sizeDelta.X, m_anchoredPosition.X) = (anchor, anchor, size, position);
        }
        else
        {
            (m_anchorMin.Y, m_anchorMax.Y, m_sizeDelta.Y, m_anchoredPosition.Y) = (anchor, anchor, size, position);
        }

        Place();
    }

    /// <summary>
    /// Moves the rectangle away from its place for a while, which is how motions are made: the place may change meanwhile, by the
    /// window or a layout, and several motions may go on at once.
    /// </summary>
    /// <param name="own">How far this motion has moved it so far; kept by the caller.</param>
    /// <param name="to">How far it shall be from its place now; zero at the end.</param>
    public void Shift(ref Vector2 own, Vector2 to)
    {
        if (own == to) return;
        m_shift += to - own;
        own = to;

        // What is left of rounding.
        if (m_shift.LengthSquared() < 1e-6f) m_shift = Vector2.Zero;
        Place();
    }

    void ILayoutPlace.OnAttached()
    {
        ReadPosition();
        Place();
    }

    void ILayoutPlace.OnPositionWritten() => ReadPosition();

    void ILayoutPlace.OnParentReplaced(bool worldPlaceKept)
    {
        if (worldPlaceKept) ReadPosition();
        Place();
    }

    /// <summary>Fills four places in the order lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var (min, max) = (m_area.Min, m_area.Max);
        corners[0] = Owner.ToWorld(new Vector3(min, 0));
        corners[1] = Owner.ToWorld(new Vector3(min.X, max.Y, 0));
        corners[2] = Owner.ToWorld(new Vector3(max, 0));
        corners[3] = Owner.ToWorld(new Vector3(max.X, min.Y, 0));
    }

    /// <summary>
    /// Converts a screen point to the object's local space, through the canvas's camera. False if the rectangle is seen edge-on.
    /// </summary>
    public bool TryFromScreen(Vector2 screenPoint, out Vector2 point)
    {
        var canvas = Canvas.Of(Owner);
        return TryFromRay(canvas != null ? canvas.RayAt(screenPoint) : Canvas.OverlayRayAt(screenPoint), out point);
    }

    /// <summary>Where a point of the object's own space appears in the window.</summary>
    public Vector2 ToScreen(Vector2 point)
    {
        var world = Owner.ToWorld(new Vector3(point, 0));
        var canvas = Canvas.Of(Owner);
        var camera = canvas != null ? canvas.EventCamera : null;
        if (camera != null) world = camera.WorldToScreen(world);
        return new Vector2(world.X, world.Y);
    }

    /// <summary>Where a ray meets the object's plane.</summary>
    internal bool TryFromRay(in Ray ray, out Vector2 point)
    {
        var toLocal = Owner.WorldToLocal;
        var (start, direction) = (Vector3.Transform(ray.Origin, toLocal), Vector3.TransformNormal(ray.Direction, toLocal));
        if (MathF.Abs(direction.Z) < 1e-6f * direction.Length() || direction == default)
        {
            point = default;
            return false;
        }

        var hit = start - direction * (start.Z / direction.Z);
        point = new Vector2(hit.X, hit.Y);
        return true;
    }

    void ReadPosition()
    {
        var position = Owner.LocalPosition;
        m_anchoredPosition = new Vector2(position.X, position.Y) - Origin - m_shift;
    }

    /// <summary>Applies all values to the object and, if the rectangle has changed, to its children.</summary>
    void Place()
    {
        var size = FrameSize + m_sizeDelta;
        var area = new Area(-size * m_pivot, size);
        Owner.MoveLocally(new Vector3(Origin + m_anchoredPosition + m_shift, Owner.LocalPosition.Z));
        if (area == m_area) return;
        m_area = area;
        foreach (var child in Owner.Children)
        {
            var rect = Of(child);
            if (rect != null) rect.Place();
        }

        Notify();
    }

    void Notify()
    {
        foreach (var component in Owner.Components)
        {
            if (component is not IRectChanged listener || !component.IsRunning) continue;
            try { listener.OnRectChanged(); }
            catch (Exception e) { EngineLog.CallbackFailed(component, nameof(IRectChanged.OnRectChanged), e); }
        }

        Layouts.MakeRoom(this);
    }
}
