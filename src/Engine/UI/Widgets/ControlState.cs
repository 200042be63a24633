namespace Engine.UI.Widgets;

/// <summary>A control's visual state; several flags can be true at once.</summary>
public readonly record struct ControlState(bool IsDisabled, bool IsPressed, bool IsSelected, bool IsHovered);
