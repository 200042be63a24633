using Engine.UI;

namespace Core.UI.Palettes;

/// <summary>A text style for each difficulty.</summary>
public sealed class MaterialPalette : Palette<TextStyle>;
