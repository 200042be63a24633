using Engine.UI.Events;
using Foundation.UIComponents;

namespace Core.UI;

/// <summary>A long list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedLazyScrollRect : LazyScrollRect
{
    bool m_gestureActive;
    int m_gesturePointer;
    bool m_routeToParent;

    public override void OnBeginDrag(PointerEvent e)
    {
        if (m_gestureActive) return;
        (m_gestureActive, m_gesturePointer, m_routeToParent) = (true, e.Id, NestedDragRouting.ShouldRouteToParent(this, e));
        if (m_routeToParent) NestedDragRouting.ForwardToParent(this, PointerAction.BeginDrag, e);
        else base.OnBeginDrag(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (!m_gestureActive || e.Id != m_gesturePointer) return;
        if (m_routeToParent) NestedDragRouting.ForwardToParent(this, PointerAction.Drag, e);
        else base.OnDrag(e);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        if (!m_gestureActive || e.Id != m_gesturePointer) return;
        m_gestureActive = false;
        if (m_routeToParent) NestedDragRouting.ForwardToParent(this, PointerAction.EndDrag, e);
        else base.OnEndDrag(e);
    }

    public override void OnDisable()
    {
        bool wasSwiping = m_gestureActive && m_routeToParent;
        m_gestureActive = false;
        if (wasSwiping && MainMenuPager.Active != null) MainMenuPager.Active.EndDrag(m_gesturePointer);
        base.OnDisable();
    }
}
