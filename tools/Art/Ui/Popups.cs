using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>The large surfaces: popup frames, the cards and wells on their sheet, offers.</summary>
static class Popups
{
    const float FrameWidth = 22;

    public static IEnumerable<Picture> All()
    {
        foreach (var tone in Palette.Bright)
        {
            yield return Large($"popup-{tone.Name}", 920, 1200, 78, (canvas, body) => Frame(canvas, body, tone));
            yield return Large($"offer-{tone.Name}", 356, 560, 58, (canvas, body) => Offer(canvas, body, tone));
            yield return Large($"card-{tone.Name}", 800, 260, 44, (canvas, body) => TintedCard(canvas, body, tone));
        }
        yield return Large("card", 800, 260, 44, (canvas, body) =>
            Card(canvas, body, Palette.White, Palette.Rgb(0xFFF4DC), Palette.SheetLine));
        yield return Large("well", 400, 200, 40, (canvas, body) => Well(canvas, body, 32, Palette.SheetDeep));
        yield return Large("bubble", 400, 200, 52, Bubble);
    }

    static Picture Large(string name, float width, float height, float corner, Action<SKCanvas, SKRect> draw) =>
        new(name, width, height, draw) { Slice = Slice.Even(corner) with { Rows = 24 } };

    /// <summary>A coloured frame around a cream sheet.</summary>
    static void Frame(SKCanvas canvas, SKRect body, Tone tone)
    {
        const float radius = 64;
        canvas.Round(body.Lower(20), radius, Brush.Soft(Palette.Rgb(0x10143A, 130), 18));
        canvas.Round(body.Grow(6), radius + 6, Brush.Fill(tone.Dark));
        canvas.Round(body, radius, Brush.Fall(body, tone.Light, tone.Base, tone.Deep));
        var shine = Brush.Fall(body.Top, body.Top + 420, Palette.White.WithAlpha(150), Palette.White.WithAlpha(0));
        canvas.Round(body.Grow(-6), radius - 6, shine.AsLine(4));

        var sheet = body.Grow(-FrameWidth);
        canvas.Round(sheet.Grow(3), radius - FrameWidth + 3, Brush.Fill(tone.Deep));
        Sheet(canvas, sheet, radius - FrameWidth);
    }

    static void Sheet(SKCanvas canvas, SKRect sheet, float radius)
    {
        canvas.Round(sheet, radius, Brush.Fall(sheet, Palette.Sheet, Palette.SheetLow));
        canvas.Within(sheet, radius, () =>
            canvas.Round(sheet.Grow(5), radius + 5, Brush.Soft(Palette.Rgb(0xB98A45, 110), 9).AsLine(12)));
    }

    static void Card(SKCanvas canvas, SKRect body, SKColor top, SKColor foot, SKColor line)
    {
        const float radius = 38;
        canvas.Round(body.Lower(7), radius, Brush.Soft(Palette.Rgb(0x8A5A1E, 60), 7));
        canvas.Round(body, radius, Brush.Fall(body, top, foot));
        canvas.Round(body.Grow(-2), radius - 2, Brush.Line(line, 4));
    }

    static void TintedCard(SKCanvas canvas, SKRect body, Tone tone) => Card(canvas, body,
        Palette.Mix(tone.Light, Palette.White, .76f), Palette.Mix(tone.Light, Palette.White, .42f),
        Palette.Mix(tone.Light, tone.Base, .42f));

    /// <summary>A card in its own tone, for goods on sale.</summary>
    static void Offer(SKCanvas canvas, SKRect body, Tone tone)
    {
        const float radius = 52;
        canvas.Round(body.Lower(14), radius, Brush.Soft(Palette.Ink.WithAlpha(110), 14));
        canvas.Round(body.Grow(6), radius + 6, Brush.Fill(tone.Dark));
        canvas.Round(body, radius, Brush.Fall(body, tone.Light, tone.Base, tone.Deep));
        var shine = Brush.Fall(body.Top, body.Top + 140, Palette.White.WithAlpha(150), Palette.White.WithAlpha(0));
        canvas.Round(body.Grow(-8), radius - 8, shine.AsLine(4));
    }

    /// <summary>A place sunk into the sheet.</summary>
    public static void Well(SKCanvas canvas, SKRect body, float radius, SKColor colour)
    {
        canvas.Round(body, radius, Brush.Fill(colour));
        var edge = body.Grow(4);
        edge.Bottom += 10;
        var shade = Brush.Soft(Palette.Mix(colour, Palette.Ink, .45f).WithAlpha(150), 6).AsLine(8);
        canvas.Within(body, radius, () => canvas.Round(edge, radius + 4, shade));
    }

    /// <summary>A speech bubble or hint; its tail is a picture of its own.</summary>
    static void Bubble(SKCanvas canvas, SKRect body)
    {
        canvas.Round(body.Lower(8), 44, Brush.Soft(Palette.Ink.WithAlpha(90), 8));
        canvas.Round(body.Grow(5), 49, Brush.Fill(Palette.Ink));
        canvas.Round(body, 44, Brush.Fall(body, Palette.White, Palette.Rgb(0xEAF3FF)));
    }
}
