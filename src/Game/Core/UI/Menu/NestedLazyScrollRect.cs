using Engine.UI.Events;
using Foundation.UIComponents;

namespace Core.UI;

/// <summary>A long list on a page of the menu: sideways drags go on to the pager.</summary>
public sealed class NestedLazyScrollRect : LazyScrollRect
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
