using SkiaSharp;

namespace Art.Look;

/// <summary>Text centred on its capital height, so that it sits in the middle whatever the font's metrics.</summary>
static class Lettering
{
    static readonly Lazy<SKTypeface> s_display = new(() =>
        SKTypeface.FromFile(Path.Combine(Folders.Content, "fonts", "Baloo2-ExtraBold.ttf")));

    /// <summary>White letters with an outline in the tone's dark step, repeated a little lower.</summary>
    public static void Title(this SKCanvas canvas, string text, float x, float y, float size, SKColor outline)
    {
        using var letters = Display(text, x, y, size);
        var line = Brush.Line(outline, size * .15f);
        canvas.At(0, size * .07f, () => canvas.DrawPath(letters, line));
        canvas.DrawPath(letters, line);
        canvas.DrawPath(letters, Brush.Fill(Palette.White));
    }

    /// <summary>The outline of words in the display font.</summary>
    public static SKPath Display(string text, float x, float y, float size)
    {
        using var font = new SKFont(s_display.Value, size) { Subpixel = true, Hinting = SKFontHinting.None };
        return font.GetTextPath(text, new SKPoint(x - font.MeasureText(text) / 2, y + font.Metrics.CapHeight / 2));
    }
}
