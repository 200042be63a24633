using Engine.Drawing;

namespace Core.UI.Palettes;

/// <summary>A sprite for each difficulty.</summary>
public sealed class SpritePalette : Palette<Sprite>;
