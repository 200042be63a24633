using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Layout;

namespace Core.UI;

/// <summary>Scrolling by the arrows and to a button. Depths are measured down from the content's top.</summary>
public sealed partial class MenuIconSlider : IBeginDrag
{
    [Authored] float m_arrowScrollDuration = 0.25f;

    bool m_scrollingToTarget;
    float m_scrollTarget;
    float m_scrollSpeed;

    /// <summary>0 at the top of the list.</summary>
    float ScrollY
    {
        get => m_content!.AnchoredPosition.Y;
        set => m_content!.AnchoredPosition = m_content.AnchoredPosition with { Y = value };
    }

    /// <summary>Where the list will be once it has stopped.</summary>
    float PendingY => m_scrollingToTarget ? m_scrollTarget : ScrollY;

    float Overflow => m_content!.Height - m_viewportHeight;

    public void OnBeginDrag(PointerEvent e) => m_scrollingToTarget = false;

    public void ScrollBySlots(int slots)
    {
        if (IsSliderMode && m_content != null && !IsCollectLocked && Overflow > 0) ScrollTo(PendingY + Pitch * slots);
    }

    public async Promise ScrollIntoViewAsync(Rect? icon)
    {
        if (!IsSliderMode || icon == null || ButtonRootOf(icon.Owner) == null) return;
        Layouts.RebuildNow(m_content!);
        if (Overflow <= 0) return;
        var (top, bottom) = DepthsOf(icon);
        float shownHeight = m_viewportHeight - PaddingTop - m_bottomPeek - m_backgroundPadding.Y;
        ScrollTo(top - PaddingTop < PendingY ? top - PaddingTop : MathF.Max(PendingY, bottom - PaddingTop - shownHeight));
        while (!IsDestroyed && IsActiveAndEnabled && IsSliderMode && m_scrollingToTarget) await Promise.NextFrame();
    }

    public bool IsFullyShown(SceneObject? icon)
    {
        var button = Rect.Of(ButtonRootOf(icon));
        if (!IsSliderMode || button == null) return true;
        Layouts.RebuildNow(m_content!);
        var (top, bottom) = DepthsOf(button);
        return top >= ScrollY + PaddingTop - 1 && bottom <= ScrollY + m_viewportHeight - PaddingBottom + 1;
    }

    void ScrollTo(float y)
    {
        m_scrollTarget = Math.Clamp(y, 0, Overflow);
        m_scrollSpeed = MathF.Max(MathF.Abs(m_scrollTarget - ScrollY), Pitch) / m_arrowScrollDuration;
        m_scrollingToTarget = !Mathx.Approximately(m_scrollTarget, ScrollY);
        if (m_scrollRect != null) m_scrollRect.Stop();
    }

    void StepScroll()
    {
        if (!m_scrollingToTarget) return;
        ScrollY = Mathx.MoveTowards(ScrollY, m_scrollTarget, m_scrollSpeed * Time.UnscaledDelta);
        m_scrollingToTarget = !Mathx.Approximately(ScrollY, m_scrollTarget);
    }

    (float Top, float Bottom) DepthsOf(Rect icon)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        icon.GetWorldCorners(corners);
        float contentTop = m_content!.Area.Max.Y;
        return (contentTop - m_content.Owner.ToLocal(corners[1]).Y, contentTop - m_content.Owner.ToLocal(corners[0]).Y);
    }

    /// <summary>The child of the content that holds this object; null if it isn't in this column.</summary>
    SceneObject? ButtonRootOf(SceneObject? part)
    {
        if (m_content == null) return null;
        while (part != null && part.Parent != m_content.Owner) part = part.Parent;
        return part;
    }
}
