using Foundation.UIComponents;

namespace Core.UI;

/// <summary>A long list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedLazyScrollRect : LazyScrollRect
{
    public NestedLazyScrollRect() => DragFilter = new NestedDrag(this);
}
