using Engine.Drawing;
using Engine.Logging;
using Engine.Maths;

namespace Engine.UI.Fonts;

/// <summary>
/// The texture that holds the distance fields of all fonts together, so that any mix of text is drawn in one call. It starts with
/// the baked glyphs; others are added on demand.
/// </summary>
static class GlyphPage
{
    public const int Width = 2048, Height = 2560;

    const int ClearedAtOnce = 128;

    static int s_x;
    static int s_y;
    static int s_rowHeight;
    static int s_clearedRows;

    /// <summary>Null until the first font is loaded.</summary>
    public static Texture? Texture { get; private set; }

    /// <summary>Starts anew with the baked rows.</summary>
    public static void Begin(ReadOnlySpan<byte> rows)
    {
        if (Texture != null) Texture.DestroyNow();
        Texture = new Texture("Glyphs", Width, Height, TextureFormat.Single);
        int height = rows.Length / Width;
        if (height > 0) Texture.Update(0, 0, Width, height, rows);
        (s_x, s_y, s_rowHeight, s_clearedRows) = (0, height, 0, height);
    }

    /// <summary>Packs a distance field into the next free place.</summary>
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

        Clear(Math.Min(s_y + height + DistanceField.Reach, Height));
        Texture!.Update(s_x, s_y, width, height, field);
        var placed = glyph with { PageArea = new Area(s_x, s_y, width, height) };
        s_x += width;
        s_rowHeight = Math.Max(s_rowHeight, height);
        return placed;
    }

    /// <summary>The gaps between glyphs must read as far outside in the distance field.</summary>
    static void Clear(int rows)
    {
        if (rows <= s_clearedRows) return;
        rows = Math.Min(rows + ClearedAtOnce, Height);
        Texture!.Update(0, s_clearedRows, Width, rows - s_clearedRows, new byte[Width * (rows - s_clearedRows)]);
        s_clearedRows = rows;
    }
}
