using System.Numerics;
using Engine.UI;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>The pill, its fade strips and its arrows.</summary>
public sealed partial class MenuIconSlider
{
    [Authored] ClipRect? m_viewport;
    [Authored] Rect? m_pill;
    [Authored] Image? m_maskGraphic;
    [Authored] Mask? m_pillMask;
    [Authored] Rect? m_fadeTop;
    [Authored] Rect? m_fadeBottom;
    [Authored] Button? m_arrowUp;
    [Authored] Button? m_arrowDown;
    [Authored] float m_iconHeight = 220;

    /// <summary>How much of the next button shows below the last whole one.</summary>
    [Authored] float m_bottomPeek = 110;

    [Authored] float m_maxViewportHeight = 1400;

    /// <summary>The pill's margin on each side of the column, and above it.</summary>
    [Authored] Vector2 m_backgroundPadding = new(20, 13);

    [Authored] float m_fadeHeight = 170;
    [Authored] float m_arrowInset = 30;

    VerticalLayout? m_layout;
    float m_viewportHeight;

    float PaddingTop => m_layout != null ? m_layout.Padding.Y : 0;

    float PaddingBottom => m_layout != null ? m_layout.Padding.W : 0;

    float Spacing => m_layout != null ? m_layout.Spacing : 0;

    float Pitch => m_iconHeight + Spacing;

    void LayOut()
    {
        float top = m_backgroundPadding.Y;
        float width = Owner.GetOrAdd<Rect>().Width;
        m_viewportHeight = MathF.Min(top + m_bottomPeek + PaddingTop + Pitch * m_maxPlainIcons - Spacing, m_maxViewportHeight);
        if (m_viewport != null) PlaceStrip(m_viewport.Rect, pivotY: 1, top, m_viewportHeight);
        PlaceStrip(m_pill, pivotY: 1, top, m_viewportHeight);
        PlaceStrip(m_fadeTop, pivotY: 1, top, m_fadeHeight);
        PlaceStrip(m_fadeBottom, pivotY: 0, top - m_viewportHeight, m_fadeHeight);
        PlaceArrow(m_arrowUp, -m_arrowInset, width, isUp: true);
        PlaceArrow(m_arrowDown, 2 * top - m_viewportHeight + m_arrowInset, width, isUp: false);
        if (m_content == null) return;
        m_content.AnchorMin = m_content.AnchorMax = m_content.Pivot = new Vector2(0.5f, 1);
        m_content.Width = width;
    }

    void PlaceStrip(Rect? strip, float pivotY, float y, float height)
    {
        if (strip == null) return;
        (strip.AnchorMin, strip.AnchorMax, strip.Pivot) = (Vector2.UnitY, Vector2.One, new Vector2(0.5f, pivotY));
        (strip.AnchoredPosition, strip.SizeDelta) = (new Vector2(0, y), new Vector2(2 * m_backgroundPadding.X, height));
    }

    /// <summary>An arrow is small, so it takes the touches of the pill's whole end.</summary>
    void PlaceArrow(Button? arrow, float y, float columnWidth, bool isUp)
    {
        if (arrow == null || !arrow.Owner.TryGet<Image>(out var image)) return;
        var rect = image.Rect;
        rect.AnchorMin = rect.AnchorMax = new Vector2(0.5f, 1);
        (rect.Pivot, rect.AnchoredPosition) = (new Vector2(0.5f), new Vector2(0, y));
        float side = (columnWidth - rect.Width) / 2 + m_backgroundPadding.X;
        float outer = m_arrowInset + m_backgroundPadding.Y - rect.Height / 2;
        image.TouchPadding = new Vector4(side, isUp ? outer : rect.Height, side, isUp ? rect.Height : outer);
    }

    void UpdateEnds()
    {
        bool scrolls = IsSliderMode && m_content != null && Overflow > 1;
        bool hasMoreAbove = scrolls && ScrollY > 1, hasMoreBelow = scrolls && ScrollY < Overflow - 1;
        SetActive(m_arrowUp, hasMoreAbove);
        SetActive(m_fadeTop, hasMoreAbove);
        SetActive(m_arrowDown, hasMoreBelow);
        SetActive(m_fadeBottom, hasMoreBelow);
    }
}
