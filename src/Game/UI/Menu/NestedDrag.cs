using Engine.UI.Events;
using Engine.UI.Widgets;
using Foundation.UIComponents;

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

/// <summary>Decides whether a drag on a list is meant for the list or for the pager around it.</summary>
public static class NestedDragRouting
{
    public static bool IsMostlyHorizontal(PointerEvent e)
    {
        var way = e.Position - e.PressPosition;
        return MathF.Abs(way.X) > MathF.Abs(way.Y);
    }

    public static bool ShouldRouteToParent(ScrollView list, PointerEvent e) =>
        IsMostlyHorizontal(e) && (!list.Horizontal || list.Content == null || list.Content.Width <= list.Viewport.Width + 0.5f);

    public static void ForwardToParent(Component list, PointerAction action, PointerEvent e) =>
        e.SendUp(action, list.Owner.Parent);
}

/// <summary>A list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedScrollView : ScrollView
{
    public NestedScrollView() => DragFilter = new NestedDrag(this);
}

/// <summary>A long list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedLazyScrollRect : LazyScrollRect
{
    public NestedLazyScrollRect() => DragFilter = new NestedDrag(this);
}
