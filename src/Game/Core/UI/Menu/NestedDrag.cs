using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>
/// Routes one drag on a list inside the pager. Each step returns true if the list handles it; otherwise it was forwarded to the
/// pager.
/// </summary>
public sealed class NestedDrag(ScrollView list) : IDragFilter
{
    bool m_isActive, m_routeToParent;
    int m_pointer;

    public bool Begin(PointerEvent e)
    {
        if (m_isActive) return false;
        (m_isActive, m_pointer, m_routeToParent) = (true, e.Id, NestedDragRouting.ShouldRouteToParent(list, e));
        return Route(PointerAction.BeginDrag, e);
    }

    public bool Move(PointerEvent e) => m_isActive && e.Id == m_pointer && Route(PointerAction.Drag, e);

    public bool End(PointerEvent e)
    {
        if (!m_isActive || e.Id != m_pointer) return false;
        m_isActive = false;
        return Route(PointerAction.EndDrag, e);
    }

    public void Cancel()
    {
        bool wasSwiping = m_isActive && m_routeToParent;
        m_isActive = false;
        if (wasSwiping && MainMenuPager.Active != null) MainMenuPager.Active.EndDrag(m_pointer);
    }

    bool Route(PointerAction action, PointerEvent e)
    {
        if (m_routeToParent) NestedDragRouting.ForwardToParent(list, action, e);
        return !m_routeToParent;
    }
}
