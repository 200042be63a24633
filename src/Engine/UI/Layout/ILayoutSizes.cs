namespace Engine.UI.Layout;

/// <summary>
/// Implemented by components that supply layout sizes for their object, such as texts and pictures. One whose sizes change calls
/// <see cref="Layouts.SetDirty"/>. The width is always settled before the height is asked for.
/// </summary>
public interface ILayoutSizes
{
    LayoutSizes GetSizes(Axis axis);
}
