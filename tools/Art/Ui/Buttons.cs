using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>Buttons in all tones. Grey is the disabled one of every tone.</summary>
static class Buttons
{
    public static IEnumerable<Picture> All()
    {
        foreach (var tone in Palette.All)
        {
            foreach (bool pressed in new[] { false, true })
            {
                string ending = tone.Name + (pressed ? "-pressed" : "");
                yield return Wide($"button-{ending}", 156, tone, pressed);
                yield return Wide($"button-small-{ending}", 80, tone, pressed);
            }
        }
        foreach (var tone in new[] { Palette.Blue, Palette.Green, Palette.Grey })
            yield return Round($"round-{tone.Name}", 104, tone, false, null);
        yield return Round("round-blue-pressed", 104, Palette.Blue, true, null);
        yield return Round("close", 100, Palette.Coral, false, Glyphs.Cross);
        yield return Round("close-pressed", 100, Palette.Coral, true, Glyphs.Cross);
        yield return Square("plus", 76, Palette.Green, false, Glyphs.Plus);
        yield return Square("plus-pressed", 76, Palette.Green, true, Glyphs.Plus);
    }

    static Picture Wide(string name, float height, Tone tone, bool pressed)
    {
        float lip = MathF.Max(8, height * .085f);
        float radius = MathF.Min(height * .34f, 46);
        float corner = MathF.Ceiling(radius) + 2;
        return new Picture(name, height * 2, height, (canvas, body) => Slab.Draw(canvas, body, radius, tone, lip, 5, pressed))
        {
            Slice = new Slice(corner, MathF.Ceiling(corner + lip), corner, MathF.Ceiling(corner + lip * .7f)) { Rows = 8 },
        };
    }

    static Picture Round(string name, float size, Tone tone, bool pressed, Action<SKCanvas, Tone>? glyph) =>
        Fixed(name, size, size / 2, size * .08f, 5, tone, pressed, glyph);

    static Picture Square(string name, float size, Tone tone, bool pressed, Action<SKCanvas, Tone> glyph) =>
        Fixed(name, size, size * .36f, size * .1f, 4, tone, pressed, glyph);

    static Picture Fixed(string name, float size, float radius, float lip, float rim, Tone tone, bool pressed,
        Action<SKCanvas, Tone>? glyph) => new(name, size, size, (canvas, body) =>
    {
        Slab.Draw(canvas, body, radius, tone, lip, rim, pressed);
        float sunk = pressed ? lip * .6f : 0;
        if (glyph != null) canvas.At(size / 2, (size - lip) / 2 + sunk, () => glyph(canvas, tone), scale: size / 100);
    });
}
