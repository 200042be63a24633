using Engine.Objects;
using Engine.UI;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>
/// A virtualised top-down list whose rows are all measured at once, so that any of them can be centred. It has views only for the
/// visible rows. Positions are measured from the top of the list.
/// </summary>
public sealed partial class RecyclingScrollView : Component
{
    IRecyclingScrollViewController? m_controller;
    int m_itemCount;
    double m_position;
    double m_normalizedPosition;
    bool m_positionDirty;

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
}
