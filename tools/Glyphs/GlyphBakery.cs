using Engine.Content;
using Engine.Maths;
using Engine.UI.Fonts;

namespace Glyphs;

/// <summary>Makes the distance fields of all common characters and packs them onto one page.</summary>
sealed class GlyphBakery
{
    /// <summary>English, the languages of western and central Europe, Turkish, and the signs the game's texts use.</summary>
    static readonly (int From, int To)[] s_characters =
    [
        (0x20, 0x7E), (0xA0, 0x17F), (0x218, 0x21B), (0x2013, 0x2014), (0x2018, 0x201E), (0x2022, 0x2022),
        (0x2026, 0x2026), (0x20AC, 0x20AC), (0x20BA, 0x20BA), (0x2122, 0x2122), (0x221E, 0x221E),
    ];

    readonly List<(string Path, float CapHeight, List<(int CodePoint, Glyph Glyph, byte[] Field)> Glyphs)> m_fonts = [];

    public void Add(string path)
    {
        var painter = new GlyphPainter(ContentFiles.ReadBytes(path + ".ttf"));
        var glyphs = new List<(int, Glyph, byte[])>();
        foreach (var (from, to) in s_characters)
        {
            for (int c = from; c <= to; c++)
            {
                if (!painter.Has(c)) continue;
                var (glyph, field) = painter.Paint(c);
                glyphs.Add((c, glyph, field));
            }
        }

        m_fonts.Add((path, painter.CapHeight, glyphs));
    }

    public void Write()
    {
        var rows = Pack();
        var fonts = m_fonts.ConvertAll(static f => new BakedFont(
            f.Path, f.CapHeight, [.. f.Glyphs.Select(static g => g.CodePoint)], [.. f.Glyphs.Select(static g => g.Glyph)]));
        string file = ContentFiles.FullPath(BakedGlyphs.Path);
        using (var stream = File.Create(file)) BakedGlyphs.Write(stream, fonts, rows);
        int glyphs = fonts.Sum(static f => f.Glyphs.Length);
        long kilobytes = new FileInfo(file).Length / 1024;
        Console.WriteLine($"{glyphs} glyphs of {fonts.Count} fonts fill {rows.Length / GlyphPage.Width} rows; {kilobytes} KB.");
    }

    /// <summary>Shelf packing, the tallest glyphs first, so that little space is wasted.</summary>
    byte[] Pack()
    {
        var order = new List<(int Font, int Index, int Height)>();
        for (int font = 0; font < m_fonts.Count; font++)
        {
            for (int i = 0; i < m_fonts[font].Glyphs.Count; i++)
            {
                var glyph = m_fonts[font].Glyphs[i].Glyph;
                if (glyph.IsVisible) order.Add((font, i, (int)glyph.PageArea.Height));
            }
        }

        byte[] page = new byte[GlyphPage.Width * GlyphPage.Height];
        int x = 0, y = 0, rowHeight = 0;
        foreach (var (font, i, height) in order.OrderByDescending(static o => o.Height))
        {
            var (codePoint, glyph, field) = m_fonts[font].Glyphs[i];
            int width = (int)glyph.PageArea.Width;
            if (x + width > GlyphPage.Width) (x, y, rowHeight) = (0, y + rowHeight, 0);
            if (y + height > GlyphPage.Height)
                throw new InvalidOperationException("The glyphs don't fit onto one page; bake fewer characters.");
            for (int row = 0; row < height; row++)
                field.AsSpan(row * width, width).CopyTo(page.AsSpan((y + row) * GlyphPage.Width + x));
            m_fonts[font].Glyphs[i] = (codePoint, glyph with { PageArea = new Area(x, y, width, height) }, field);
            x += width;
            rowHeight = Math.Max(rowHeight, height);
        }

        return page[..((y + rowHeight) * GlyphPage.Width)];
    }
}
