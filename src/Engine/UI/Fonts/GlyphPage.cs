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

    /// <summary>What isn't among the baked glyphs, for a graphics card that has lost the page.</summary>
    static readonly List<(Area Place, byte[] Field)> s_added = [];

    /// <summary>Until they are painted.</summary>
    static byte[]? s_bakedRows;

    static int s_bakedHeight;
    static int s_x;
    static int s_y;
    static int s_rowHeight;
    static int s_clearedRows;

    /// <summary>Null until the first font is loaded.</summary>
    public static Texture? Texture { get; private set; }

    /// <summary>Starts anew with the baked rows.</summary>
    public static void Begin(byte[] rows)
    {
        if (Texture != null) Texture.DestroyNow();
        s_added.Clear();
        (s_bakedRows, s_bakedHeight) = (rows, rows.Length / Width);
        (s_x, s_y, s_rowHeight, s_clearedRows) = (0, s_bakedHeight, 0, s_bakedHeight);
        Texture = new Texture("Glyphs", Width, Height, TextureFormat.Single, paint: Paint);
        Texture.Load();
        s_bakedRows = null;
    }

    /// <summary>Packs a distance field into the next free place.</summary>
    public static Glyph Add(in Glyph glyph, byte[] field)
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
        s_added.Add((placed.PageArea, field));
        s_x += width;
        s_rowHeight = Math.Max(s_rowHeight, height);
        return placed;
    }

    static void Paint(Texture page)
    {
        if (s_bakedHeight > 0) page.Update(0, 0, Width, s_bakedHeight, s_bakedRows ?? BakedGlyphs.ReadRows());
        Clear(page, s_bakedHeight, s_clearedRows);
        foreach (var (place, field) in s_added)
            page.Update((int)place.X, (int)place.Y, (int)place.Width, (int)place.Height, field);
    }

    /// <summary>The gaps between glyphs must read as far outside in the distance field.</summary>
    static void Clear(int rows)
    {
        if (rows <= s_clearedRows) return;
        rows = Math.Min(rows + ClearedAtOnce, Height);
        Clear(Texture!, s_clearedRows, rows);
        s_clearedRows = rows;
    }

    static void Clear(Texture page, int from, int to) => page.Update(0, from, Width, to - from, new byte[Width * (to - from)]);
}
