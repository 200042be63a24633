using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.UI.Events;

namespace Core.UI;

/// <summary>How the pages follow a finger, and where they go when it lifts.</summary>
public sealed partial class AutoSlider : IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>A release is a flick only if the finger moved within this time.</summary>
    const float FlickMaxIdleSeconds = 0.1f;

    const float MinSnapDurationFraction = 0.3f;
    const int MaxPagesPerMove = 64;

    [Authored] bool m_dragEnabled = true;

    /// <summary>Canvas units a second that turn the page however short the drag was; 0 for never.</summary>
    [Authored] float m_flickSpeed = 800;

    bool m_pointerHeld;
    int m_dragPointerId;
    float m_dragStartLocalX;
    float m_dragStartContentX;
    float m_dragLastLocalX;
    double m_dragLastMoveTime;
    float m_dragVelocity;

    public void OnPointerEnter(PointerEvent e) => m_timer = 0;

    public void OnPointerExit(PointerEvent e) => m_timer = 0;

    public void OnPointerDown(PointerEvent e) => (m_timer, m_pointerHeld) = (0, true);

    public void OnPointerUp(PointerEvent e) => (m_timer, m_pointerHeld) = (0, false);

    public void OnBeginDrag(PointerEvent e)
    {
        if (!m_dragEnabled || IsLocked || IsDragging || PageCount < 2) return;
        if (!m_viewport!.TryFromScreen(e.Position, out var point)) return;

        // A drag interrupts a running slide at the content's current position.
        m_slideTween.Kill();
        (IsSliding, IsDragging, LastPositioning) = (false, true, Positioning.Manual);
        (m_dragPointerId, m_dragStartLocalX, m_dragLastLocalX) = (e.Id, point.X, point.X);
        (m_dragStartContentX, m_dragVelocity, m_dragLastMoveTime) = (m_content!.AnchoredPosition.X, 0, Time.UnscaledNow);
        SetPagesTouchable(false);
        m_timer = 0;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!IsDragging || e.Id != m_dragPointerId || !m_viewport!.TryFromScreen(e.Position, out var point)) return;
        float elapsed = (float)(Time.UnscaledNow - m_dragLastMoveTime);
        if (elapsed > 0.0001f)
        {
            m_dragVelocity += ((point.X - m_dragLastLocalX) / elapsed - m_dragVelocity) * 0.5f;
            (m_dragLastLocalX, m_dragLastMoveTime) = (point.X, Time.UnscaledNow);
        }

        m_content!.AnchoredPosition = new Vector2(m_dragStartContentX + point.X - m_dragStartLocalX, 0);
        FollowDrag();
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (!IsDragging || e.Id != m_dragPointerId) return;
        (m_timer, IsDragging) = (0, false);
        int direction = DirectionOnRelease();
        int page = direction != 0 ? BringNeighbour(direction) : CurrentPageIndex;
        float way = MathF.Abs(m_content!.AnchoredPosition.X + m_pageWidth * m_slots[page]);
        float share = m_pageWidth > 0 ? Math.Clamp(way / m_pageWidth, MinSnapDurationFraction, 1) : 1;
        StartSlide(page, m_slideDuration * share);
    }

    int DirectionOnRelease()
    {
        float velocity = Time.UnscaledNow - m_dragLastMoveTime <= FlickMaxIdleSeconds ? m_dragVelocity : 0;
        float offset = ContentOffset;
        if (m_flickSpeed > 0 && velocity <= -m_flickSpeed && offset <= 0) return 1;
        if (m_flickSpeed > 0 && velocity >= m_flickSpeed && offset >= 0) return -1;
        return MathF.Abs(offset) > m_pageWidth / 2 ? -MathF.Sign(offset) : 0;
    }

    /// <summary>Keeps a neighbour in the gap that the drag opens, and turns the page whenever a whole one has gone by.</summary>
    void FollowDrag()
    {
        int highlighted = CurrentPageIndex;
        for (int pass = 0; pass < MaxPagesPerMove && !Mathx.Approximately(ContentOffset, 0); pass++)
        {
            float distance = MathF.Abs(ContentOffset);
            int neighbour = BringNeighbour(ContentOffset > 0 ? -1 : 1);
            if (distance > m_pageWidth / 2) highlighted = neighbour;
            if (distance < m_pageWidth) break;
            SetCurrentPage(neighbour);
            if (!IsDragging) return; // a listener has locked or rebuilt the carousel
        }

        UpdateIndicators(highlighted);
    }

    void CancelDrag()
    {
        if (!IsDragging) return;
        IsDragging = false;
        SetPagesTouchable(true);
    }
}
