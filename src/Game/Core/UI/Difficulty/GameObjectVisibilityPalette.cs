namespace Core.UI.Palettes;

/// <summary>The difficulties on which something is shown.</summary>
public sealed class GameObjectVisibilityPalette : Palette<bool>;
