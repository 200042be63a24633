using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;
using Foundation.Tweening;

namespace Foundation.UIComponents;

/// <summary>
/// A virtualised list of any length, with views only for the visible rows. A controller supplies the views, and the row heights
/// as far as the list has been scrolled. Positions are measured from the end with the first row.
/// </summary>
public class LazyScrollRect : ScrollView
{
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

    readonly RowHeights m_rows = new();
    GuardedController? m_controller;
    double m_position;
    double m_appliedHeight;
    readonly List<LazyVisibleItem> m_visibleItems = new(32);

    /// <summary>The rows that have views, both included; none if the last one comes before the first.</summary>
    (int First, int Last) m_visibleRange = (0, -1);
    TweenHandle m_tween;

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

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();
        UpdateNow();
    }

    public override void OnDisable()
    {
        base.OnDisable();
        Clear();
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

    public bool IsItemVisible(int index)
    {
        foreach (var item in m_visibleItems)
        {
            if (item.Index == index) return true;
        }

        return false;
    }

    /// <summary>Takes back the views of rows that have left, and asks for those of rows that have come.</summary>
    public void UpdateVisibility()
    {
        if (m_controller == null || m_rows.Count == 0) return;
        MeasureUpTo(m_position + ViewHeight + m_extraVisibleSpace + Math.Max(ViewHeight, m_lazyLookAhead));
        var range = FindVisibleRange();
        if (range == m_visibleRange) return;
        m_visibleRange = range;
        for (int i = m_visibleItems.Count - 1; i >= 0; i--)
        {
            var item = m_visibleItems[i];
            if (item.Index >= range.First && item.Index <= range.Last) continue;
            m_visibleItems.RemoveAt(i);
            m_controller.OnItemInvisible(item.Index, item.View);
        }

        for (int index = range.First; index <= range.Last; index++)
        {
            if (IsItemVisible(index) || m_controller.OnItemVisible(index) is not { } item) continue;
            m_visibleItems.Add(item);
            Place(item);
        }
    }

    /// <summary>A place in a row as a height within the content, seen from the content's pivot.</summary>
    public double GetItemVisualPosition(int index, double itemPercentage)
    {
        double position = GetItemPosition(index, itemPercentage);
        return IsTopDown ? -position : position + Math.Max(ViewHeight - m_rows.Total, 0);
    }

    /// <summary>The target must lie within the measured rows; see <see cref="PrecalculateTotalHeights"/>.</summary>
    public async Promise AnimateToPosition(double targetPosition, float duration, JTEase ease)
    {
        m_tween.Kill();
        var (from, to) = ((float)m_position, (float)Math.Clamp(targetPosition, 0, MaxPosition));
        m_tween = TweenUtility.AnimateValue(new Vector4(from), new Vector4(to), duration, ease, new ContextParams(this),
            static (in c, in _, _, current) => ((LazyScrollRect)c.Context1!).Position = current.X);
        await m_tween;
    }

    public Promise AnimateToStart(float duration, JTEase ease) => AnimateToPosition(0, duration, ease);

    public Promise AnimateToEnd(float duration, JTEase ease)
    {
        PrecalculateTotalHeights();
        return AnimateToPosition(MaxPosition, duration, ease);
    }

    public void AnimateToEndInstant()
    {
        PrecalculateTotalHeights();
        Position = MaxPosition;
        UpdateVisibility();
    }

    public override void OnDragPrepare(PointerEvent e)
    {
        m_tween.Kill();
        base.OnDragPrepare(e);
    }

    /// <param name="startHeight">Asked of the controller unless given.</param>
    /// <param name="spacingMultiplier">Of the spacing behind the row.</param>
    public void InsertItem(int index, double? startHeight = null, double? spacingMultiplier = null)
    {
        // A row that nobody has come near is measured in its turn.
        if (index < 0 || index >= m_rows.MeasuredCount)
        {
            m_rows.Insert(index, null, 1);
            return;
        }

        var (anchor, fraction) = m_rows.RowAt(m_position);
        m_rows.Insert(index, startHeight ?? m_controller!.GetItemHeight(index, Content), spacingMultiplier ?? 1);
        RenumberViews(index, 1);
        ShowAgain(anchor >= index ? anchor + 1 : anchor, fraction);
    }

    public void RemoveItemAt(int index)
    {
        if (index == 0 && m_rows.Count == 1)
        {
            Clear();
            return;
        }

        if (index >= m_rows.MeasuredCount)
        {
            m_rows.RemoveAt(index);
            return;
        }

        var (anchor, fraction) = FindAnchorBeside(index);
        m_rows.RemoveAt(index);
        for (int i = m_visibleItems.Count - 1; i >= 0; i--)
        {
            var item = m_visibleItems[i];
            if (item.Index != index) continue;
            m_visibleItems.RemoveAt(i);
            m_controller!.OnItemInvisible(item.Index, item.View);
        }

        RenumberViews(index, -1);
        ShowAgain(anchor > index ? anchor - 1 : anchor, fraction);
    }

    /// <summary>A row that isn't measured yet stays so.</summary>
    public void SetItemHeight(int index, double height, double? spacingMultiplier = null)
    {
        _ = m_rows[index];
        if (index >= m_rows.MeasuredCount) return;
        var (anchor, fraction) = FindAnchorBeside(index);
        m_rows.SetHeight(index, height, spacingMultiplier);
        ShowAgain(anchor, fraction);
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

    /// <summary>The rows that cross the ends of the viewport belong to it, and one more beyond.</summary>
    (int First, int Last) FindVisibleRange()
    {
        int last = m_rows.MeasuredCount - 1;
        if (last < 0) return (0, -1);
        int first = Math.Clamp(m_rows.FirstFrom(m_position - m_extraVisibleSpace) - 1, 0, last);
        return (first, Math.Clamp(m_rows.FirstFrom(m_position + ViewHeight + m_extraVisibleSpace), first, last));
    }

    void PlaceViews()
    {
        foreach (var item in m_visibleItems) Place(item);
    }

    void Place(in LazyVisibleItem item)
    {
        var rect = item.ViewTransform;
        if (rect.Owner.Parent != Content.Owner) rect.Owner.SetParent(Content.Owner, keepWorldPlace: false);
        AnchorToStart(rect); // or it would move whenever the content grows
        float x = m_useLocalHorizontalPositionAsBase ? rect.Owner.LocalPosition.X : (m_padding.X - m_padding.Z) / 2;
        double y = GetItemVisualPosition(item.Index, 0);
        if (m_adjustForCustomPivot)
        {
            x += rect.Width * (rect.Pivot.X - 0.5f);
            y += m_rows[item.Index].Height * (rect.Pivot.Y - (IsTopDown ? 1 : 0));
        }

        rect.Owner.LocalPosition = new Vector3(x, (float)y, 0);
    }

    void ReturnViews()
    {
        foreach (var item in m_visibleItems) m_controller?.OnItemInvisible(item.Index, item.View);
        m_visibleItems.Clear();
        m_visibleRange = (0, -1);
    }

    /// <summary>The row at the beginning of the viewport, or the next one if that is just the one that changes.</summary>
    (int Index, double Fraction) FindAnchorBeside(int changing)
    {
        var anchor = m_rows.RowAt(m_position);
        if (anchor.Index != changing || changing + 1 >= m_rows.MeasuredCount) return anchor;
        return (changing + 1, m_rows.FractionAt(changing + 1, m_position));
    }

    void RenumberViews(int from, int step)
    {
        for (int i = 0; i < m_visibleItems.Count; i++)
        {
            var item = m_visibleItems[i];
            if (item.Index < from) continue;
            m_visibleItems[i] = item with { Index = item.Index + step };
            m_controller!.OnVisibleItemIndexChanged(item.View, item.Index, item.Index + step);
        }
    }

    /// <summary>After a change of rows: the one at the beginning of the viewport keeps its place.</summary>
    void ShowAgain(int anchor, double fraction)
    {
        ApplyHeight();
        if (m_rows.Total > ViewHeight) Position = GetItemPosition(Math.Clamp(anchor, 0, m_rows.MeasuredCount - 1), fraction);
        m_visibleRange = (0, -1);
        UpdateVisibility();
        PlaceViews();
    }
}

/// <summary>A visible row and its view.</summary>
public readonly record struct LazyVisibleItem(int Index, object View, Rect ViewTransform);

public enum ScrollOrientation
{
    BottomUp = 0,
    TopDown = 1,
}
