using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;

namespace Engine.UI.Fonts;

/// <summary>
/// One character of a font. Lengths are fractions of the font size, from the start of the baseline; y points up.
/// </summary>
/// <param name="Advance">The distance to the next character.</param>
/// <param name="Ink">What the character covers; empty for a space.</param>
/// <param name="Cell">What its distance field covers, with room for outlines and shadows around the ink.</param>
/// <param name="PageArea">Where the field lies on the <see cref="GlyphPage"/>, in texels from the lower left corner.</param>
[StructLayout(LayoutKind.Sequential)]
public readonly record struct Glyph(float Advance, Area Ink, Area Cell, Area PageArea)
{
    public bool IsVisible => Cell.Size != Vector2.Zero;
}
