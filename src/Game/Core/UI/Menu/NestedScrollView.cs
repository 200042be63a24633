using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>A list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedScrollView : ScrollView
{
    NestedDrag Drag => field ??= new(this);

    public override void OnBeginDrag(PointerEvent e)
    {
        if (Drag.Begin(e)) base.OnBeginDrag(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (Drag.Move(e)) base.OnDrag(e);
    }

    public override void OnEndDrag(PointerEvent e)
    {
        if (Drag.End(e)) base.OnEndDrag(e);
    }

    public override void OnDisable()
    {
        Drag.Cancel();
        base.OnDisable();
    }
}
