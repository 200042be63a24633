namespace Engine.UI.Widgets;

/// <summary>What a control's looks have to show; any of it may be true at once.</summary>
public readonly record struct ControlState(bool IsDisabled, bool IsPressed, bool IsSelected, bool IsHovered);
