using Engine.UI;

namespace Core.UI.Palettes;

/// <summary>A style of lettering for each difficulty.</summary>
public sealed class MaterialPalette : Palette<TextStyle>;
