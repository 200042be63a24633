using System.Numerics;
using Engine.Input;
using Engine.UI;
using Engine.UI.Events;
using Foundation.Timing;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>
/// A virtualised top-down list whose rows are all measured at once, so that any of them can be centred. It has views only for the
/// visible rows. Positions are measured from the top of the list.
/// </summary>
public sealed class RecyclingScrollView : Component, IPointerDown, IPointerUp, IPointerExit, IBeginDrag, IDrag, IEndDrag, IScrollWheel
{
    /// <summary>
    /// Floats lose precision far down a long list, so the content never moves further than this; then it is rebased, and the
    /// views move back by as much.
    /// </summary>
    const double PageSize = 5000;

    /// <summary>Slower than this, the list doesn't move at all.</summary>
    const double StandstillSpeed = 0.0001;

    /// <summary>The height of the screen in the list's units.</summary>
    [Authored] float m_referenceResolutionHeight = 2436;

    /// <summary>Units for each step of the wheel.</summary>
    [Authored] float m_scrollSensitivity = 100;

    IRecyclingScrollViewController? m_controller;
    int m_itemCount;
    double m_position;
    double m_normalizedPosition;
    bool m_positionDirty;
    readonly List<LazyVisibleItem> m_visibleItems = new(32);
    readonly HashSet<int> m_visibleIndices = new(32);

    /// <summary>Where each row ends.</summary>
    double[] m_ends = [];
    float[] m_heights = [];
    double m_totalHeight;
    int m_page;
    bool m_pageDirty;
    TweenHandle m_tween;
    bool m_pointerDown;

    /// <summary>Late in a frame that moved the list, with the <see cref="NormalizedPosition"/>.</summary>
    public event Action<double>? OnNormalizedPositionChanged;

    /// <summary>Holds the views and is moved.</summary>
    [Authored] public Rect ContentRect { get; set; } = null!;

    [Authored] public Rect ViewportRect { get; set; } = null!;

    [Authored] public RecyclingScrollViewLayoutSettings LayoutSettings { get; set; } = new();

    /// <summary>Rows within this distance of the viewport get views already.</summary>
    [Authored] public float ExtraVisibleArea { get; set; }

    /// <summary>Reaches from the first row's top to where the last row ends with the viewport.</summary>
    public double Position
    {
        get => m_position;
        set
        {
            m_position = Math.Clamp(value, 0, Room);
            m_normalizedPosition = Room > 0 ? m_position / Room : 0;
            m_positionDirty = true;
            UpdatePage();
        }
    }

    /// <summary>From 0 at the top to 1 at the bottom.</summary>
    public double NormalizedPosition
    {
        get => m_normalizedPosition;
        set => Position = Math.Clamp(value, 0, 1) * Room;
    }

    double ViewHeight => ViewportRect.Height;

    /// <summary>How far the list can go. One that fits into the viewport stays where it is.</summary>
    double Room => Math.Max(m_totalHeight - ViewHeight, 0);

    bool HasItems => m_controller != null && m_itemCount > 0;

    public void SetController(IRecyclingScrollViewController controller) => m_controller = controller;

    /// <summary>Rebuilds the list from the controller's current rows.</summary>
    public void Refresh()
    {
        if (m_controller == null) throw new NullReferenceException("Controller is not set");
        ClearState();
        m_itemCount = m_controller.GetItemCount();
        if (m_itemCount == 0) return;
        Measure(m_controller);
        Position = 0;
        UpdateVisibility();
    }

    public override void OnDisable() => ClearState();

    public override void OnLateUpdate()
    {
        if (!HasItems) return;
        UpdateVelocity();
        UpdateVisibility();
        if (m_pageDirty) PlaceViews();
        if (!m_positionDirty) return;
        m_positionDirty = false;
        OnNormalizedPositionChanged?.Invoke(m_normalizedPosition);
    }

    /// <summary>The row has a view, though it may lie just outside.</summary>
    public bool IsVisible(int index) => m_visibleIndices.Contains(index);

    public bool IsFullyVisible(int index) => IsVisible(index) && GetDirection(index) == 0;

    /// <summary>0 if the row is seen whole, -1 if it lies further up, 1 if it lies further down.</summary>
    public int GetDirection(int index)
    {
        if (TopOf(index) < m_position) return -1;
        return EndOf(index) <= m_position + ViewHeight ? 0 : 1;
    }

    /// <summary>The <see cref="NormalizedPosition"/> that shows a row in the middle, or as near as the list can go.</summary>
    public double GetNormalizedPositionToCenterIndex(int index)
    {
        double wanted = m_position + GetDistanceToCenterIndex(index);
        return Room > 0 ? Math.Clamp(wanted / Room, 0, 1) : 0;
    }

    /// <summary>How far the list has to go to show a row in its middle.</summary>
    public double GetDistanceToCenterIndex(int index) => -GetHeight(index) / 2 + EndOf(index) - ViewHeight / 2 - m_position;

    /// <summary>Where a row's middle stands in the viewport: 0 at the top, 1 at the bottom; -1 and 1 for all beyond.</summary>
    public double GetNormalizedDistanceToCenterIndex(int index) =>
        Math.Clamp((GetDistanceToCenterIndex(index) + ViewHeight / 2) / ViewHeight, -1, 1);

    void ClearState()
    {
        m_tween.Kill();
        Velocity = 0;
        ReturnViews();
        m_itemCount = 0;
        m_totalHeight = 0;
        if (ContentRect == null) return;
        ContentRect.AnchorMin = ContentRect.AnchorMin with { Y = 1 };
        ContentRect.AnchorMax = ContentRect.AnchorMax with { Y = 1 };
        ContentRect.Pivot = ContentRect.Pivot with { Y = 1 };
        ContentRect.SizeDelta = ContentRect.SizeDelta with { Y = 0 };
        Position = 0;
        (m_positionDirty, m_pageDirty, m_pointerDown) = (false, false, false);
    }

    // The rows' positions, and the views of the visible ones.

    /// <summary>The rows that have views, both included; -1 if there are none.</summary>
    public int VisibleIndexRangeStart { get; private set; } = -1;

    /// <inheritdoc cref="VisibleIndexRangeStart"/>
    public int VisibleIndexRangeEnd { get; private set; } = -1;

    public float GetHeight(int index)
    {
        if ((uint)index >= (uint)m_itemCount)
            throw new IndexOutOfRangeException($"Index {index} is out of range. Length: {m_itemCount}");
        return m_heights[index];
    }

    void Measure(IRecyclingScrollViewController controller)
    {
        m_heights = new float[m_itemCount];
        if (controller.GetIsFixedHeight()) Array.Fill(m_heights, controller.GetFixedHeight());
        else controller.GetDynamicHeights(m_heights);

        m_ends = new double[m_itemCount];
        double end = -LayoutSettings.Spacing;
        for (int i = 0; i < m_itemCount; i++) m_ends[i] = end += LayoutSettings.Spacing + m_heights[i];
        m_totalHeight = end;
    }

    double EndOf(int index) => m_ends[index];

    double TopOf(int index) => m_ends[index] - m_heights[index];

    void UpdateVisibility()
    {
        int first = Math.Min(FirstThatEndsFrom(m_position - ExtraVisibleArea), m_itemCount - 1);
        int last = Math.Min(FirstThatEndsFrom(m_position + ViewHeight + ExtraVisibleArea) + 1, m_itemCount - 1);
        if ((first, last) == (VisibleIndexRangeStart, VisibleIndexRangeEnd)) return;
        (VisibleIndexRangeStart, VisibleIndexRangeEnd) = (first, last);
        for (int i = m_visibleItems.Count - 1; i >= 0; i--)
        {
            var item = m_visibleItems[i];
            if (item.Index >= first && item.Index <= last) continue;
            m_visibleItems.RemoveAt(i);
            m_visibleIndices.Remove(item.Index);
            m_controller!.OnItemInvisible(item.Index, item.View);
        }

        for (int index = first; index <= last; index++)
        {
            if (!m_visibleIndices.Add(index)) continue;
            m_controller!.OnItemVisible(index, out object? view, out var rect);
            if (view == null || rect == null) continue;
            var item = new LazyVisibleItem(index, view, rect);
            m_visibleItems.Add(item);
            Place(item);
        }
    }

    int FirstThatEndsFrom(double position)
    {
        int index = Array.BinarySearch(m_ends, position);
        return index < 0 ? ~index : index;
    }

    void UpdatePage()
    {
        int page = (int)(m_position / PageSize);
        m_pageDirty |= page != m_page;
        m_page = page;
        ContentRect.AnchoredPosition = ContentRect.AnchoredPosition with { Y = (float)(m_position - page * PageSize) };
    }

    void PlaceViews()
    {
        m_pageDirty = false;
        foreach (var item in m_visibleItems) Place(item);
    }

    /// <summary>Aligns the view's pivot with the lower end of its row.</summary>
    void Place(in LazyVisibleItem item)
    {
        var o = item.ViewTransform.Owner;
        if (o.Parent != ContentRect.Owner) o.SetParent(ContentRect.Owner, keepWorldPlace: false);
        o.LocalPosition = new Vector3(0, (float)(m_page * PageSize - EndOf(item.Index)), 0);
    }

    void ReturnViews()
    {
        foreach (var item in m_visibleItems) m_controller!.OnItemInvisible(item.Index, item.View);
        m_visibleItems.Clear();
        m_visibleIndices.Clear();
        (VisibleIndexRangeStart, VisibleIndexRangeEnd) = (-1, -1);
    }

    // Dragging, the mouse wheel, inertia and animated scrolling to a row.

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
