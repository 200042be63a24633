using Engine.UI;

namespace Foundation.UIComponents;

/// <summary>A visible row and its view.</summary>
public readonly record struct LazyVisibleItem(int Index, object View, Rect ViewTransform);
