using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Outlines;

namespace Art.Features;

/// <summary>The Postcard Trail: the places that it leads to, their postcards, and the coast that it runs along.</summary>
sealed partial class Journey : FeatureArt
{
    static readonly (string Name, Action<SKCanvas> Paint)[] s_places =
    [
        ("beach", Beach.Paint), ("meadow", Meadow.Paint), ("harbour", Harbour.Paint),
        ("pine-wood", PineWood.Paint), ("dunes", Dunes.Paint), ("night-fair", NightFair.Paint),
    ];

    /// <summary>The beach's own picture belongs to the menu.</summary>
    protected override IEnumerable<Picture> Backdrops() =>
    [
        .. s_places.Skip(1).Select(place => Backdrop.Whole($"places/{place.Name}", .75f, place.Paint)),
        .. s_places.Select(place => Backdrop.Whole($"places/{place.Name}-thumb", .225f, place.Paint)),
        new("coast", CoastWidth, CoastLength, Coast),
        Backdrop.Whole("sea", .5f, Sea),
        new("sky", 8, 256, (canvas, body) => canvas.DrawRect(body, Brush.Fall(body, Seaside.Noon))),
    ];

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("postcard", 820, 540, Postcard),
        new("postage", 130, 150, (canvas, body) =>
        {
            Stamp(canvas, body, Sun, 10);
            canvas.Stamp("world-map", body.MidX, body.MidY, 84);
        }),
        new("stamp", 420, 196, (canvas, body) => Stamp(canvas, body, Blue, 14)),
        new("stamp-claimed", 420, 196,
            (canvas, body) => Stamp(canvas, body, Mint with { Base = Mix(Mint.Light, Mint.Base, .6f) }, 14)),
        new("postmark", 190, 110, Postmark),
        new("track", 60, 16, (canvas, body) => Bar(canvas, body,
            BeachProps.Wood with { Base = Rgb(0xC98B52), Light = Rgb(0xB0743C) }, -40)),
        new("fill", 44, 16, (canvas, body) => Bar(canvas, body, Sun, -40)),
        new("fill-end", 44, 40, (canvas, body) => Bar(canvas, body, Sun, 0)) { Slice = new Slice(20, 2, 20, 24) },
        new("pin", 190, 96, (canvas, _) => canvas.Inked(
            Svg("M40 4H116Q140 4 152 22L188 48L152 74Q140 92 116 92H40Q2 92 2 48T40 4Z"), Coral with { Dark = White }, rim: 12)),
        new("clouds", 540, 150, Clouds),
        new("garland", 1080, 270, Garland),
        new("signpost", 600, 330, Signpost),
        new("balloon", 210, 300, (canvas, body) => canvas.At(body.MidX, body.Bottom - 4, () => CountryProps.Balloon(canvas))),
        new("butterfly", 72, 72, (canvas, body) => canvas.Stamp("butterfly", body.MidX, body.MidY, body.Width)),
        new("wheel-lights", 320, 320, (canvas, body) =>
        {
            for (int i = 0; i < 6; i++) canvas.At(body.MidX, body.MidY, () => canvas.Bulb(0, 145, 5, White), i * 60);
        }),
    ];

    /// <summary>A card with an airmail border.</summary>
    static void Postcard(SKCanvas canvas, SKRect body)
    {
        canvas.Round(body.Lower(12), 24, Brush.Soft(Ink.WithAlpha(100), 11));
        canvas.Round(body, 22, Brush.Fall(body, White, SheetLow));
        canvas.Within(body, 22, () =>
        {
            for (int i = -8; i < 12; i++)
                canvas.DrawLine(i * 76, body.Bottom + 20, i * 76 + 580, -20, Brush.Line(i % 2 == 0 ? Coral.Base : Blue.Base, 28));
        });
        canvas.Round(body.Grow(-13), 12, Brush.Fall(body, White, SheetLow));
    }

    /// <summary>A postage stamp with teeth of about this radius.</summary>
    static void Stamp(SKCanvas canvas, SKRect body, Tone tone, float tooth)
    {
        using var paper = new SKPathBuilder();
        using var holes = new SKPathBuilder();
        paper.AddRect(body);
        int columns = (int)(body.Width / tooth / 2), rows = (int)(body.Height / tooth / 2);
        for (int i = 0; i <= columns * 2 + 1; i++) holes.AddCircle(i / 2 * body.Width / columns, i % 2 * body.Height, tooth * .6f);
        for (int i = 0; i <= rows * 2 + 1; i++) holes.AddCircle(i % 2 * body.Width, i / 2 * body.Height / rows, tooth * .6f);
        using var stamp = paper.Detach().Op(holes.Detach(), SKPathOp.Difference);
        canvas.At(0, 8, () => canvas.DrawPath(stamp, Brush.Soft(Ink.WithAlpha(110), 6)));
        canvas.DrawPath(stamp, Brush.Fall(body, White, Sheet));
        var face = body.Grow(-tooth * 1.25f);
        canvas.Round(face, 8, Brush.Radial(face.MidX, face.MidY, face.Width * .55f, [tone.Light, tone.Base]));
        canvas.Within(face, 8, () => canvas.DrawPath(
            Shapes.Star(face.MidX, face.MidY, face.Width, face.Width * .1f, 14), Brush.Fill(White.WithAlpha(44))));
    }

    static void Postmark(SKCanvas canvas, SKRect body)
    {
        var ink = Brush.Line(Ink.WithAlpha(110), 5);
        canvas.DrawCircle(body.Right - 55, body.MidY, 52, ink);
        for (int y = 30; y <= 80; y += 25) canvas.DrawPath(Svg($"M2 {y}q13-12 26 0t26 0t26 0"), ink);
    }

    /// <summary>A piece of an upright bar; its round end is cut off if it lies above the body.</summary>
    static void Bar(SKCanvas canvas, SKRect body, Tone tone, float top)
    {
        var bar = new SKRect(0, top, body.Right, body.Bottom + 60);
        canvas.ClipRect(body);
        canvas.Round(bar, body.MidX, Brush.Fill(tone.Dark));
        canvas.Round(bar.Grow(-4), body.MidX,
            Brush.Slope(new(0, 0), new(body.Right, 0), [tone.Base, tone.Light, tone.Base, tone.Deep]));
    }

    /// <summary>The lower edge of a bank of clouds; it repeats sideways.</summary>
    static void Clouds(SKCanvas canvas, SKRect body)
    {
        canvas.ClipRect(body);
        foreach (var (drop, colour) in new[] { (22, Ink.WithAlpha(45)), (10, Rgb(0xC4E9FC)), (0, White) })
        {
            using var bank = new SKPathBuilder();
            foreach (var (x, radius) in new[] { (0, 62), (96, 50), (190, 64), (290, 46), (370, 58), (456, 48), (540, 62) })
                bank.AddCircle(x, 64 + drop, radius);
            canvas.DrawPath(bank.Detach(), Brush.Fill(colour));
        }
    }

    /// <summary>All six places, pegged to a line.</summary>
    static void Garland(SKCanvas canvas, SKRect body)
    {
        canvas.Rod($"M0 10Q{body.MidX} 150 {body.Right} 10", 5, Plaster);
        foreach (var (i, place) in s_places.Index())
        {
            float t = (i + .65f) / 6.3f;
            canvas.At(t * body.Width, 10 + 280 * t * (1 - t), () =>
            {
                var card = Shapes.Box(-82, 8, 164, 132);
                canvas.Round(card.Lower(6), 10, Brush.Soft(Ink.WithAlpha(100), 5));
                canvas.Round(card, 10, Brush.Fill(White));
                canvas.Within(card.Grow(-9), 5, () => canvas.At(0, -10, () => place.Paint(canvas), scale: .12f));
                canvas.Inked(Shapes.Around(0, 4, 14, 40), 4, Bright[i + 1], rim: 5);
            }, turn: (.5f - t) * 22 + (i % 2 * 6 - 3));
        }
    }

    static void Signpost(SKCanvas canvas, SKRect body)
    {
        canvas.GroundShadow(body.MidX, body.Bottom, 460);
        foreach (int x in new[] { 130, 440 }) canvas.Inked(Shapes.Box(x, 0, 32, body.Height), 10, CountryProps.Bark);
        canvas.Inked(Shapes.Box(0, 30, body.Width, 200), 26, BeachProps.Wood, () => canvas.DrawPath(
            Svg("M0 97H600M0 163H600"), Brush.Line(BeachProps.Wood.Deep.WithAlpha(110), 4)), rim: 10);
        canvas.Stamp("parrot", 520, -22, 130);
    }
}
