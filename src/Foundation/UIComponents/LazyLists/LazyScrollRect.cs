using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>
/// A virtualised list of any length, with views only for the visible rows. A controller supplies the views, and the row heights
/// as far as the list has been scrolled. Positions are measured from the end with the first row.
/// </summary>
public partial class LazyScrollRect : ScrollView
{
    readonly RowHeights m_rows = new();

    /// <summary>Left, top, right, bottom.</summary>
    [Authored] Vector4 m_padding;

    /// <summary>Rows within this distance of the viewport get views already.</summary>
    [Authored] float m_extraVisibleSpace;

    /// <summary>How far ahead rows are measured; one viewport at least.</summary>
    [Authored] float m_lazyLookAhead;

    /// <summary>Off for views whose pivots all lie at the row's beginning.</summary>
    [Authored] bool m_adjustForCustomPivot = true;

    /// <summary>Leaves the views where they are from left to right.</summary>
    [Authored] bool m_useLocalHorizontalPositionAsBase;

    GuardedController? m_controller;
    double m_position;
    double m_appliedHeight;

    public int ItemCount => m_rows.Count;

    public Rect ContentTransform => Content;

    /// <summary>Between two rows.</summary>
    [Authored] public float Spacing { get; set; } = 10;

    [Authored] public ScrollOrientation Orientation { get; set; }

    /// <summary>
    /// Setting it jumps there, as far as rows are measured. The views follow late in the frame, or with <see cref="UpdateNow"/>.
    /// </summary>
    public double Position
    {
        get => m_position;
        set
        {
            m_position = Math.Clamp(value, 0, MaxPosition);
            float y = (float)(IsTopDown ? m_position : -m_position);
            Content.AnchoredPosition = Content.AnchoredPosition with { Y = y };
            Stop();
        }
    }

    bool IsTopDown => Orientation == ScrollOrientation.TopDown;

    double ViewHeight => Viewport.Height;

    /// <summary>The furthest scroll position within the measured rows.</summary>
    double MaxPosition => Math.Max(m_rows.Total - ViewHeight, 0);

    public void SetController(ILazyScrollRectController controller) => m_controller = new GuardedController(controller, this);

    /// <summary>Rebuilds the list from the controller's current rows.</summary>
    public void Refresh()
    {
        if (m_controller == null) throw new NullReferenceException("Controller is not set");
        if (Content == null) throw new NullReferenceException("The content of the scroll rectangle is not set");
        (Horizontal, Vertical) = (false, true);
        Clear();
        ApplySettings();
        m_rows.Reset(m_controller.GetItemCount());
        if (m_rows.Count == 0) return;
        UpdateNow();
    }

    /// <summary>Applies a changed spacing or orientation.</summary>
    public void Relayout()
    {
        if (m_rows.Count == 0) return;
        ApplySettings();
        m_rows.PlaceFrom(0);
        ApplyHeight();
        UpdateVisibility();
        PlaceViews();
    }

    /// <summary>Gives views to the rows that are seen now. Happens late in every frame, too.</summary>
    public void UpdateNow()
    {
        if (m_controller == null || m_rows.Count == 0) return;
        m_position = IsTopDown ? Content.AnchoredPosition.Y : -Content.AnchoredPosition.Y;
        UpdateVisibility();
        // A list that isn't full is anchored to the viewport's upper end, which may have moved.
        if (!IsTopDown && m_rows.Total < ViewHeight) PlaceViews();
    }

    public override void OnDisable()
    {
        base.OnDisable();
        Clear();
    }

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();
        UpdateNow();
    }

    /// <summary>Measures all rows, for exact positions far away.</summary>
    public void PrecalculateTotalHeights() => MeasureUpTo(double.PositiveInfinity);

    public double GetTotalHeight() => m_rows.Total;

    /// <summary>Where a row lies, plus a share of its height. -1 for a row that isn't measured yet.</summary>
    public double GetItemPosition(int index, double itemPercentage)
    {
        var row = m_rows[index];
        return index < m_rows.MeasuredCount ? row.Start + row.Height * itemPercentage : row.Start;
    }

    public double GetItemHeight(int index) => m_rows[index].Height;

    public double GetItemSpacingMultiplier(int index) => m_rows[index].SpacingMultiplier;

    /// <summary>0 if the row is seen whole, -1 if it lies further up on the screen, 1 if it lies further down.</summary>
    public int GetItemDirection(int index, double itemPercentage = 0)
    {
        int onward = IsTopDown ? 1 : -1;
        if (index >= m_rows.MeasuredCount) return onward;
        double position = GetItemPosition(index, itemPercentage);
        if (position < m_position) return -onward;
        return position + m_rows[index].Height <= m_position + ViewHeight ? 0 : onward;
    }

    void ApplySettings()
    {
        m_rows.Spacing = Spacing;
        (m_rows.LeadingPad, m_rows.TrailingPad) = IsTopDown ? (m_padding.Y, m_padding.W) : (m_padding.W, m_padding.Y);
        AnchorToStart(Content);
        Content.Pivot = Content.Pivot with { Y = IsTopDown ? 1 : 0 };
    }

    /// <summary>Anchors the rectangle to the end of the parent where the first row lies.</summary>
    void AnchorToStart(Rect rect)
    {
        float end = IsTopDown ? 1 : 0;
        (rect.AnchorMin, rect.AnchorMax) = (rect.AnchorMin with { Y = end }, rect.AnchorMax with { Y = end });
    }

    void MeasureUpTo(double position)
    {
        while (m_rows.MeasuredCount < m_rows.Count && m_rows.Total < position)
            m_rows.AddHeight(m_controller!.GetItemHeight(m_rows.MeasuredCount, Content));
        ApplyHeight();
    }

    void ApplyHeight()
    {
        if (Math.Abs(m_rows.Total - m_appliedHeight) < 0.0001) return;
        m_appliedHeight = m_rows.Total;
        Content.SizeDelta = Content.SizeDelta with { Y = (float)m_appliedHeight };
    }

    void Clear()
    {
        m_tween.Kill();
        ReturnViews();
        m_rows.Reset(0);
        m_appliedHeight = 0;
        if (Content == null) return;
        Content.SizeDelta = Content.SizeDelta with { Y = 0 };
        Content.AnchoredPosition = Content.AnchoredPosition with { Y = 0 };
    }
}
