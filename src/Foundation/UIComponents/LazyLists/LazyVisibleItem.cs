using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>A row that is seen, and the view that shows it.</summary>
public readonly record struct LazyVisibleItem(int Index, object View, Rect ViewTransform);
