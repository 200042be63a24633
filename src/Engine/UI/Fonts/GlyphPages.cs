using Engine.Drawing;
using Engine.Maths;

namespace Engine.UI.Fonts;

/// <summary>
/// The textures that hold the distance fields of all fonts together, so that any mix of lettering is drawn in one call.
/// The first page begins with what was baked into the game; other glyphs join as they are needed.
/// </summary>
static class GlyphPages
{
    public const int Size = 2048;

    static readonly List<Texture> s_pages = [];
    static int s_x;
    static int s_y;
    static int s_rowHeight;

    public static Texture Page(int page) => s_pages[page];

    /// <summary>Takes over the baked rows. To be called before anything is added.</summary>
    public static void Begin(ReadOnlySpan<byte> rows)
    {
        foreach (var page in s_pages) page.DestroyNow();
        s_pages.Clear();
        int height = rows.Length / Size;
        AddPage();
        if (height > 0) s_pages[0].Update(0, 0, Size, height, rows);
        s_y = height;
    }

    /// <summary>Gives a field the next free place.</summary>
    public static Glyph Add(in Glyph glyph, ReadOnlySpan<byte> field)
    {
        if (!glyph.IsVisible) return glyph;
        var (width, height) = ((int)glyph.PageArea.Width, (int)glyph.PageArea.Height);
        if (s_x + width > Size) (s_x, s_y, s_rowHeight) = (0, s_y + s_rowHeight, 0);
        if (s_y + height > Size || s_pages.Count == 0) AddPage();
        s_pages[^1].Update(s_x, s_y, width, height, field);
        var placed = glyph with { PageArea = new Area(s_x, s_y, width, height), Page = s_pages.Count - 1 };
        s_x += width;
        s_rowHeight = Math.Max(s_rowHeight, height);
        return placed;
    }

    static void AddPage()
    {
        s_pages.Add(new Texture($"Glyphs {s_pages.Count + 1}", Size, Size, TextureFormat.Single));
        (s_x, s_y, s_rowHeight) = (0, 0, 0);
    }
}
