namespace Engine.UI.Layout;

/// <summary>Arranges children from left to right.</summary>
public sealed class HorizontalLayout() : LineLayout(Axis.Horizontal);
