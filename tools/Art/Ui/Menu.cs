using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Ui;

/// <summary>Parts of the menu and of the level's own bar: discs, boosters, tabs, stage dots.</summary>
static class Menu
{
    static readonly SKColor s_barRim = Palette.Rgb(0x143B7E);

    public static IEnumerable<Picture> All()
    {
        foreach (var tone in Palette.All)
        {
            yield return new Picture($"disc-{tone.Name}", 140, 140, (canvas, body) => Disc(canvas, body, tone));
            yield return new Picture($"booster-{tone.Name}", 184, 184, (canvas, body) => Booster(canvas, body, tone))
            { Slice = Slice.Even(60) with { Rows = 24 } };
        }
        yield return new Picture("selected", 184, 184, Selected) { Slice = Slice.Even(60) };
        yield return new Picture("tick", 56, 56, Tick);

        yield return new Picture("tab", 200, 66, (canvas, body) => Slab.Draw(canvas, body, 24, Palette.Blue, 6, 3, shadow: false))
        { Slice = new Slice(28, 30, 28, 28) };
        yield return new Picture("tab-idle", 200, 66, (canvas, body) => Popups.Well(canvas, body, 24, Palette.SheetDeep))
        { Slice = new Slice(28, 28, 28, 28) };
        yield return new Picture("bar", 400, 196, Bar) { Slice = new Slice(8, 8, 8, 16) { Rows = 32 } };
        yield return new Picture("bar-page", 372, 226, BarPage) { Slice = new Slice(56, 8, 56, 80) { Rows = 32 } };

        yield return new Picture("header", 380, 118, Header) { Slice = Slice.Even(48) };
        yield return new Picture("moves", 214, 106, Moves) { Slice = Slice.Even(46) };
        yield return StageDot("stage-done", Palette.Green.Light, Palette.Green.Base);
        yield return StageDot("stage-now", Palette.Sun.Light, Palette.Sun.Base);
        yield return StageDot("stage-next", Palette.Rgb(0x4A66B4), Palette.Rgb(0x3A54A0));
    }

    /// <summary>The plate of an event or offer, under its icon.</summary>
    static void Disc(SKCanvas canvas, SKRect body, Tone tone)
    {
        float x = body.MidX, y = body.MidY, radius = body.Width / 2;
        canvas.DrawCircle(x, y + 10, radius + 2, Brush.Soft(Palette.Ink.WithAlpha(100), 9));
        canvas.DrawCircle(x, y, radius + 5, Brush.Fill(tone.Dark));
        canvas.DrawCircle(x, y, radius, Brush.Fall(body, Palette.White, Palette.Rgb(0xE9F3FF)));
        canvas.DrawCircle(x, y, radius - 9, Brush.Radial(x, y - 26, radius * 1.24f, [tone.Light, tone.Base]));
        canvas.DrawArc(body.Grow(-16), 200, 75, false, Brush.Line(Palette.White.WithAlpha(140), 5));
    }

    static void Booster(SKCanvas canvas, SKRect body, Tone tone)
    {
        Slab.Draw(canvas, body, body.Width * .28f, tone, body.Width * .07f);
        var plate = body.Grow(-body.Width * .1f);
        plate.Bottom -= body.Width * .05f;
        canvas.Round(plate, body.Width * .2f, Brush.Fall(plate, Palette.White.WithAlpha(105), Palette.White.WithAlpha(45)));
    }

    /// <summary>The ring and glow around a chosen booster; drawn over its rim.</summary>
    static void Selected(SKCanvas canvas, SKRect body)
    {
        float radius = body.Width * .3f;
        canvas.Round(body.Grow(8), radius + 4, Brush.Soft(Palette.Rgb(0xFFD93B, 235), 15).AsLine(26));
        canvas.Save();
        canvas.ClipRoundRect(new SKRoundRect(body.Grow(1), radius - 4), SKClipOperation.Difference, antialias: true);
        canvas.Round(body.Grow(4), radius, Brush.Line(Palette.Rgb(0xFFF3A0), 11));
        canvas.Restore();
    }

    static void Tick(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, body, body.Width / 2, Palette.Green, 4, 3);
        canvas.At(body.MidX, body.MidY - 1, () => Glyphs.Tick(canvas, Palette.Green), scale: .58f);
    }

    /// <summary>The menu's bottom bar; its sides and foot lie beyond the screen.</summary>
    static void Bar(SKCanvas canvas, SKRect body)
    {
        canvas.DrawRect(body.Lower(-4), Brush.Soft(Palette.Ink.WithAlpha(110), 14));
        canvas.DrawRect(body, Brush.Fill(s_barRim));
        var face = new SKRect(body.Left, body.Top + 6, body.Right, body.Bottom);
        canvas.DrawRect(face, Brush.Fall(face, Palette.Rgb(0x3F8BE6), Palette.Rgb(0x2260BC)));
        canvas.DrawRect(Shapes.Box(face.Left, face.Top, face.Width, 5), Brush.Fill(Palette.White.WithAlpha(90)));
    }

    static void BarPage(SKCanvas canvas, SKRect body)
    {
        var page = new SKRect(body.Left, body.Top, body.Right, body.Bottom + 60);
        canvas.Save();
        canvas.ClipRect(new SKRect(body.Left - 60, body.Top - 60, body.Right + 60, body.Bottom));
        canvas.Round(page, 44, Brush.Soft(Palette.Ink.WithAlpha(90), 12));
        canvas.Round(page.Grow(6), 50, Brush.Fill(s_barRim));
        canvas.Round(page, 44, Brush.Fall(body, Palette.Rgb(0x9DE6FF), Palette.Rgb(0x45B1F6), Palette.Rgb(0x2A8CE4)));
        var shine = Brush.Fall(body.Top, body.Top + 76, Palette.White.WithAlpha(210), Palette.White.WithAlpha(0));
        canvas.Round(page.Grow(-8), 37, shine.AsLine(5));
        canvas.Restore();
    }

    static void Header(SKCanvas canvas, SKRect body) => Plate(canvas, body, Palette.White, Palette.PillFoot, Palette.PillTop);

    static void Moves(SKCanvas canvas, SKRect body) => Plate(canvas, body, Palette.Sun.Dark, Palette.Sun.Light, Palette.Sun.Base);

    public static void Plate(SKCanvas canvas, SKRect body, SKColor rim, SKColor top, SKColor foot)
    {
        canvas.Round(body.Lower(9), 44, Brush.Soft(Palette.Ink.WithAlpha(90), 9));
        canvas.Round(body.Grow(5), 49, Brush.Fill(rim));
        canvas.Round(body, 44, Brush.Fall(body, top, foot));
    }

    static Picture StageDot(string name, SKColor top, SKColor foot) => new(name, 36, 36, (canvas, body) =>
    {
        canvas.DrawCircle(18, 18, 18, Brush.Fill(Palette.PillOutline));
        canvas.DrawCircle(18, 18, 14, Brush.Fall(body, top, foot));
    });
}
