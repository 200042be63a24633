using Engine.UI.Events;

namespace Core.UI;

/// <summary>Forwards mostly horizontal drags to the pager.</summary>
public class MainMenuSwipeSurface : Component, IBeginDrag, IDrag, IEndDrag
{
    bool m_swiping;
    int m_pointerId;

    public override void OnDisable() => EndSwipe();

    public void OnBeginDrag(PointerEvent e)
    {
        var pager = MainMenuPager.Active;
        if (pager == null || (m_swiping && pager.IsDragging)) return;
        m_pointerId = e.Id;
        m_swiping = NestedDragRouting.IsMostlyHorizontal(e) && pager.BeginDrag(e.Id);
    }

    public void OnDrag(PointerEvent e)
    {
        if (m_swiping && e.Id == m_pointerId && MainMenuPager.Active != null) MainMenuPager.Active.Drag(e.Id, e.Delta.X);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (e.Id == m_pointerId) EndSwipe();
    }

    void EndSwipe()
    {
        if (!m_swiping) return;
        m_swiping = false;
        if (MainMenuPager.Active != null) MainMenuPager.Active.EndDrag(m_pointerId);
    }
}
