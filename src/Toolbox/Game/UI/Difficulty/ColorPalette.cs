using Engine.Maths;

namespace Core.UI.Palettes;

/// <summary>A tint for each difficulty; white stands for none.</summary>
public sealed class ColorPalette : Palette<Color>;
