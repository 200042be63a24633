using Engine.Drawing;
using Engine.Logging;
using Engine.Maths;

namespace Engine.UI.Fonts;

/// <summary>
/// The texture that holds the distance fields of all fonts together, so that any mix of lettering is drawn in one call.
/// It begins with what was baked into the game; other glyphs join as they are needed.
/// </summary>
static class GlyphPage
{
    public const int Width = 2048, Height = 4096;

    static int s_x;
    static int s_y;
    static int s_rowHeight;

    /// <summary>None until the first font is loaded.</summary>
    public static Texture? Texture { get; private set; }

    /// <summary>Starts anew with the baked rows.</summary>
    public static void Begin(ReadOnlySpan<byte> rows)
    {
        if (Texture != null) Texture.DestroyNow();
        Texture = new Texture("Glyphs", Width, Height, TextureFormat.Single);
        (s_x, s_y, s_rowHeight) = (0, rows.Length / Width, 0);
        if (GraphicsDevice.Current == null) return;

        // What lies between the glyphs must read as far away from all of them.
        byte[] page = new byte[Width * Height];
        rows.CopyTo(page);
        Texture.Update(0, 0, Width, Height, page);
    }

    /// <summary>Gives a field the next free place.</summary>
    public static Glyph Add(in Glyph glyph, ReadOnlySpan<byte> field)
    {
        if (!glyph.IsVisible) return glyph;
        var (width, height) = ((int)glyph.PageArea.Width, (int)glyph.PageArea.Height);
        if (s_x + width > Width) (s_x, s_y, s_rowHeight) = (0, s_y + s_rowHeight, 0);
        if (s_y + height > Height)
        {
            EngineLog.Warning("There is no room for more kinds of letters; a new one stays invisible.");
            return new Glyph(glyph.Advance, default, default, default);
        }

        Texture!.Update(s_x, s_y, width, height, field);
        var placed = glyph with { PageArea = new Area(s_x, s_y, width, height) };
        s_x += width;
        s_rowHeight = Math.Max(s_rowHeight, height);
        return placed;
    }
}
