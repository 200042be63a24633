namespace Engine.UI.Layout;

/// <summary>Arranges children from top to bottom.</summary>
public sealed class VerticalLayout() : LineLayout(Axis.Vertical);
