namespace Core.UI;

/// <summary>
/// Marks a screen that stands in the main scene itself, such as a page of the menu, as covering the menu while it is on.
/// Those of a <see cref="ScreenSlot"/> need no mark.
/// </summary>
public sealed class BlockingScreen : Component;
