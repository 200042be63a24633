using Engine.Content;
using Engine.Objects;

namespace Engine.UI.Fonts;

/// <summary>A font file under content/. Glyphs that weren't baked are generated on first use.</summary>
public sealed class Font : EngineObject
{
    /// <summary>No font has it, so that it gives the missing-glyph sign.</summary>
    const int NoCharacter = 0xFFFF;

    readonly Dictionary<int, Glyph> m_glyphs = [];
    GlyphPainter? m_painter;

    Font(string path)
    {
        Name = path;
        if (BakedGlyphs.Find(path) is not { } baked)
        {
            CapHeight = Painter.CapHeight;
            return;
        }

        CapHeight = baked.CapHeight;
        for (int i = 0; i < baked.Glyphs.Length; i++) m_glyphs[baked.CodePoints[i]] = baked.Glyphs[i];
    }

    /// <summary>As a fraction of the font's size.</summary>
    public float CapHeight { get; }

    GlyphPainter Painter => m_painter ??= new GlyphPainter(ContentFiles.ReadBytes(Name + ".ttf"));

    /// <summary>Begins to read the ready-made glyphs in the background, for a start that is about to show lettering.</summary>
    public static void ReadAhead() => BakedGlyphs.ReadAhead();

    /// <summary>Null if there is no such file.</summary>
    public static Font? Load(string path) => ContentFiles.Exists(path + ".ttf") ? new Font(path) : null;

    public bool Has(int codePoint) => m_glyphs.ContainsKey(codePoint) || Painter.Has(codePoint);

    /// <summary>All characters that the font lacks share its missing-glyph sign.</summary>
    public Glyph this[int codePoint]
    {
        get
        {
            if (m_glyphs.TryGetValue(codePoint, out var glyph)) return glyph;
            if (codePoint != NoCharacter && !Painter.Has(codePoint)) return m_glyphs[codePoint] = this[NoCharacter];
            var (painted, field) = Painter.Paint(codePoint);
            return m_glyphs[codePoint] = GlyphPage.Add(painted, field);
        }
    }
}
