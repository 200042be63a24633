using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>A list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedScrollView : ScrollView
{
    public NestedScrollView() => DragFilter = new NestedDrag(this);
}
