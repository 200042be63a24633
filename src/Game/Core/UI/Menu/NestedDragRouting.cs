using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Core.UI;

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
