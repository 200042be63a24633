/*
 * Lists the trail's pictures, each a name and a size with the method that paints it. Backdrops
 * holds the places, the coast, the sea and the sky; Sprites holds the postcard, stamps, bar pieces
 * and ornaments. The table s_places feeds both the place pictures and the cards in Garland, so its
 * order and length matter to each. Coast builds its bands from Shore, and Sea builds its islets
 * with Island. The painters keep no state of their own between pictures.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;
using static Art.Scenery.Outlines;

namespace Art.Features;

/// <summary>The Postcard Trail: the places that it leads to, their postcards, and the coast that it runs along.</summary>
sealed class Journey : FeatureArt
{
    /// <summary>
    /// The first place must stay first, because Backdrops skips it for the full pictures but still
    /// makes its thumbnail. Garland is spaced for exactly six: a seventh would get t = 6.65 / 6.3,
    /// past the end of the line. The names become part of the picture paths.
    /// </summary>
    static readonly (string Name, Action<SKCanvas> Paint)[] s_places =
    [
        ("beach", Beach.Paint), ("meadow", Meadow.Paint), ("harbour", Harbour.Paint),
        ("pine-wood", PineWood.Paint), ("dunes", Dunes.Paint), ("night-fair", NightFair.Paint),
    ];

    /// <summary>
    /// These size the coast picture, and CoastLength is also the wave period in Shore; keeping one
    /// constant for both makes the tiles join.
    /// </summary>
    const int CoastWidth = 1400, CoastLength = 1440;

    /// <summary>The beach's own picture belongs to the menu.</summary>
    protected override IEnumerable<Picture> Backdrops() =>
    [
        .. s_places.Skip(1).Select(place => Backdrop.Whole($"places/{place.Name}", .75f, place.Paint)),
        .. s_places.Select(place => Backdrop.Whole($"places/{place.Name}-thumb", .225f, place.Paint)),
        new("coast", CoastWidth, CoastLength, Coast),
        Backdrop.Whole("sea", .5f, Sea),
        new("sky", 8, 256, (canvas, body) => canvas.DrawRect(body, Brush.Fall(body, Seaside.Noon))),
    ];

    /// <summary>
    /// The three bar pieces differ in how Bar is cropped: a top of -40 hides the round end, while 0
    /// shows it. The claimed stamp uses a copy of Mint made by the with expression, so the shared
    /// tone keeps its own base colour.
    /// </summary>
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
            // Six bulbs at 60 degree steps, each 145 from the middle, which stays inside the
            // picture's half width of 160.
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
            // Stripes rise 580 over a run of 580, so they slant at 45 degrees. At a height of 540
            // the first one leaves the top at x = -28 and the last one starts at the bottom at x =
            // 836, so both corners are covered. Comparing the remainder with 0 also suits negative
            // i, where an odd number gives -1.
            for (int i = -8; i < 12; i++)
                canvas.DrawLine(i * 76, body.Bottom + 20, i * 76 + 580, -20, Brush.Line(i % 2 == 0 ? Coral.Base : Blue.Base, 28));
        });
        // Covers the middle of the stripes and leaves a border 13 wide.
        canvas.Round(body.Grow(-13), 12, Brush.Fall(body, White, SheetLow));
    }

    /// <summary>A postage stamp with teeth of about this radius.</summary>
    static void Stamp(SKCanvas canvas, SKRect body, Tone tone, float tooth)
    {
        using var paper = new SKPathBuilder();
        using var holes = new SKPathBuilder();
        paper.AddRect(body);
        // Rounded down, so the pitch stretches to fit whole teeth: a width of 420 with tooth 14
        // gives 15 columns 28 apart, and 130 with tooth 10 gives 6 columns about 21.7 apart. The
        // tooth must be at most half the shorter side, or a count of zero would be divided by
        // below.
        int columns = (int)(body.Width / tooth / 2), rows = (int)(body.Height / tooth / 2);
        // One loop serves both edges: i / 2 is whole-number division and picks the position, and i
        // % 2 picks top or bottom. With 15 columns, i runs to 31 and gives 16 holes on each edge,
        // corners included. The positions assume a body that starts at 0, 0.
        for (int i = 0; i <= columns * 2 + 1; i++) holes.AddCircle(i / 2 * body.Width / columns, i % 2 * body.Height, tooth * .6f);
        for (int i = 0; i <= rows * 2 + 1; i++) holes.AddCircle(i % 2 * body.Width, i / 2 * body.Height / rows, tooth * .6f);
        using var stamp = paper.Detach().Op(holes.Detach(), SKPathOp.Difference);
        canvas.At(0, 8, () => canvas.DrawPath(stamp, Brush.Soft(Ink.WithAlpha(110), 6)));
        canvas.DrawPath(stamp, Brush.Fall(body, White, Sheet));
        // The inset of 1.25 teeth clears the holes, which reach only 0.6 of a tooth inwards.
        var face = body.Grow(-tooth * 1.25f);
        canvas.Round(face, 8, Brush.Radial(face.MidX, face.MidY, face.Width * .55f, [tone.Light, tone.Base]));
        canvas.Within(face, 8, () => canvas.DrawPath(
            Shapes.Star(face.MidX, face.MidY, face.Width, face.Width * .1f, 14), Brush.Fill(White.WithAlpha(44))));
    }

    static void Postmark(SKCanvas canvas, SKRect body)
    {
        var ink = Brush.Line(Ink.WithAlpha(110), 5);
        canvas.DrawCircle(body.Right - 55, body.MidY, 52, ink);
        // Each t mirrors the previous curve, so the wave alternates. It ends at x = 80, just
        // before the ring, whose left side is at 135 - 52 = 83.
        for (int y = 30; y <= 80; y += 25) canvas.DrawPath(Svg($"M2 {y}q13-12 26 0t26 0t26 0"), ink);
    }

    /// <summary>A piece of an upright bar; its round end is cut off if it lies above the body.</summary>
    static void Bar(SKCanvas canvas, SKRect body, Tone tone, float top)
    {
        // The lower end always lies 60 below the body and is clipped away. With top -40 and a
        // width of 44, the upper curve ends at -40 + 22 = -18, so only straight sides remain and
        // the piece can be stacked.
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
        // Back to front: shadow, pale blue, white. The lowest circle reaches 64 + 22 + 64 = 150,
        // exactly the picture's height.
        foreach (var (drop, colour) in new[] { (22, Ink.WithAlpha(45)), (10, Rgb(0xC4E9FC)), (0, White) })
        {
            using var bank = new SKPathBuilder();
            // The circles at 0 and 540 need equal radii, because each is cut in half at the
            // picture's edge and the halves meet when it repeats.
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
            // Centres the six cards: t runs from about 0.10 to 0.90, with the same margin at both
            // ends.
            float t = (i + .65f) / 6.3f;
            // Follows the rod exactly: its curve from height 10 through control height 150 works
            // out to 10 + 280t(1 - t), and x is simply t times the width. Change the rod and this
            // must change too. The turn leans with the slope, plus or minus 3 by turns: 5.7
            // degrees for the first card, -5.7 for the last.
            canvas.At(t * body.Width, 10 + 280 * t * (1 - t), () =>
            {
                var card = Shapes.Box(-82, 8, 164, 132);
                canvas.Round(card.Lower(6), 10, Brush.Soft(Ink.WithAlpha(100), 5));
                canvas.Round(card, 10, Brush.Fill(White));
                canvas.Within(card.Grow(-9), 5, () => canvas.At(0, -10, () => place.Paint(canvas), scale: .12f));
                // Drawn last, so that the peg grips the card. It uses entries 1 to 6 of Bright,
                // which must be that long.
                canvas.Inked(Shapes.Around(0, 4, 14, 40), 4, Bright[i + 1], rim: 5);
            }, turn: (.5f - t) * 22 + (i % 2 * 6 - 3));
        }
    }

    static void Signpost(SKCanvas canvas, SKRect body)
    {
        canvas.GroundShadow(body.MidX, body.Bottom, 460);
        // The posts come before the board, which hides them where they cross. The lines at 97 and
        // 163 divide its 200 units into three planks.
        foreach (int x in new[] { 130, 440 }) canvas.Inked(Shapes.Box(x, 0, 32, body.Height), 10, CountryProps.Bark);
        canvas.Inked(Shapes.Box(0, 30, body.Width, 200), 26, BeachProps.Wood, () => canvas.DrawPath(
            Svg("M0 97H600M0 163H600"), Brush.Line(BeachProps.Wood.Deep.WithAlpha(110), 4)), rim: 10);
        canvas.Stamp("parrot", 520, -22, 130);
    }

    // The map under the trail: a strip of land that repeats upwards, in a sea that stands still.

    static void Coast(SKCanvas canvas, SKRect body)
    {
        // From here x = 0 is the middle of the land. The widest shore reaches at most 610 + 30 +
        // 14 + 8 = 662, inside the half width of 700.
        canvas.Translate(body.MidX, 0);
        canvas.DrawPath(Shore(610, 8), Brush.Fill(Rgb(0xB5F7EE, 90)));
        canvas.DrawPath(Shore(548, 12), Brush.Fill(White.WithAlpha(110)));
        canvas.DrawPath(Shore(520, 10), Brush.Fill(White.WithAlpha(240)));
        canvas.DrawPath(Shore(508, 0), Brush.Fill(Rgb(0xEBC784)));
        canvas.DrawPath(Shore(488, 0), Brush.Fill(Rgb(0xFFE7AC)));
        canvas.At(0, 8, () => canvas.DrawPath(Shore(366, 14), Brush.Fill(Rgb(0x63B83C))));
        canvas.DrawPath(Shore(360, 14), Brush.Fill(Rgb(0xA4E364)));
        // A sandy path that fades over 12% of its width, about 17 units, on each side. The clear
        // ends keep the sand's own colour, and the lawns below leave this strip free.
        canvas.DrawRect(-190, 0, 140, CoastLength, Brush.Slope(
            new(-190, 0), new(-50, 0), [Rgb(0xFFE7AC, 0), Rgb(0xFFE7AC), Rgb(0xFFE7AC), Rgb(0xFFE7AC, 0)], [0, .12f, .88f, 1]));
        foreach (var lawn in new[] { new SKRect(-320, 50, -210, 1430), new SKRect(-30, 50, 320, 1430) })
        {
            canvas.Scatter(lawn, (int)lawn.Width / 7, 1, (_, random) => canvas.At(0, 0, () =>
            {
                if (random.Next(3) == 0) CountryProps.Flower(canvas, White);
                else CountryProps.Tuft(canvas, Green.Base);
            }, scale: .6f));
        }

        canvas.At(-400, 300, () => BeachProps.Palm(canvas, -70), scale: .32f);
        canvas.At(-320, 560, () => CountryProps.House(canvas, Outlines.Plaster, Coral, 1), scale: .62f);
        canvas.At(-450, 680, () => BeachProps.Starfish(canvas, Coral), 20, .6f);
        canvas.At(-340, 900, () => CountryProps.Pine(canvas), scale: .28f);
        canvas.At(-270, 950, () => CountryProps.Pine(canvas), scale: .21f);
        canvas.Prop("crab", -460, 1100, 70);
        canvas.At(-300, 1340, () => CountryProps.Tree(canvas, Green, Coral), scale: .3f);
        canvas.Prop("umbrella-on-ground", 470, 200, 110);
        canvas.At(470, 620, () => BeachProps.Cabin(canvas, Blue), scale: .36f);
        canvas.Prop("spiral-shell", 440, 860, 54);
        canvas.At(440, 1260, () => BeachProps.Palm(canvas, 60), scale: .3f);
    }

    /// <summary>The land within a distance of its middle. Its waves fit its length, so that it repeats without a seam.</summary>
    static SKPath Shore(float halfWidth, float frill)
    {
        // Since side also shifts the waves' phase, the two shores are not mirror images. The frill
        // is never negative and only widens the land.
        SKPoint Edge(int side, int y)
        {
            float angle = y * MathF.Tau / CoastLength;
            float bays = 30 * MathF.Sin(angle * 2 + side) + 14 * MathF.Sin(angle * 5 - side * 2);
            return new(side * (halfWidth + bays + frill * MathF.Abs(MathF.Sin(angle * 9 + halfWidth))), y);
        }

        // 370 heights from -20 to 1456 overshoot the tile at both ends. The right side is walked
        // in reverse, so the outline goes round without crossing itself.
        int[] heights = [.. Enumerable.Range(-5, CoastLength / 4 + 10).Select(step => step * 4)];
        return Shapes.Polygon([.. heights.Select(y => Edge(-1, y)), .. Enumerable.Reverse(heights).Select(y => Edge(1, y))]);
    }

    static void Sea(SKCanvas canvas)
    {
        canvas.DrawRect(View, Brush.Slope(
            new(View.Left, 0), new(View.Right, 0), [Rgb(0x1C86D8), Rgb(0x38C4E6), Rgb(0x38C4E6), Rgb(0x1C86D8)]));
        canvas.Scatter(View, 170, 5, (_, _) =>
            canvas.DrawPath(Svg("M-36 0q18 16 36 0q18 16 36 0"), Brush.Line(White.WithAlpha(90), 6)));
        canvas.DrawPath(
            Svg("M-1500 1760C-900 1750-800 1400-1200 1300S-1500 900-1000 800"
                + "M900 1750C1500 1800 1650 1400 1300 1200S900 900 1100 700"),
            Dashed(Brush.Line(White.WithAlpha(170), 9)));
        // The clouds lie over whatever stands higher, most of all in a wide window.
        Island(canvas, -1380, 960, () => BeachProps.Lighthouse(canvas));
        Island(canvas, 1380, 1040, () => canvas.At(0, 0, () => BeachProps.Palm(canvas, 70), scale: .42f));
        Island(canvas, -1000, 1560, () => canvas.At(0, 0, () => BeachProps.Sandcastle(canvas), scale: .55f));
        canvas.At(-960, 1090, () => TownProps.Trawler(canvas, Coral), scale: .62f);
        canvas.Stamp("spouting-whale", 1000, 1270, 250);
        canvas.Stamp("sailboat", 950, 780, 170);
        canvas.Stamp("dolphin", -1500, 1380, 170);
        // The diagonal star ends on the ring at 110, and the upright one, drawn over it, reaches
        // 170.
        canvas.At(1430, 1500, () =>
        {
            canvas.DrawCircle(0, 0, 110, Brush.Line(White.WithAlpha(200), 8));
            canvas.Inked(Shapes.Star(0, 0, 110, 30, 4, -45), Outlines.Plaster);
            canvas.Inked(Shapes.Star(0, 0, 170, 40, 4), Sun);
            canvas.Puffs(Coral, (0, 0, 20));
        });
    }

    /// <summary>
    /// Alters the given paint itself; the caller has to hand over one that nothing else uses.
    /// </summary>
    static SKPaint Dashed(SKPaint line)
    {
        line.PathEffect = SKPathEffect.CreateDash([22, 30], 0);
        return line;
    }

    /// <summary>
    /// The ovals shrink and their centres rise, so the beach is broader in front: 36 units of sand
    /// lie below the grass but only 16 above it.
    /// </summary>
    static void Island(SKCanvas canvas, float x, float y, Action landmark) => canvas.At(x, y, () =>
    {
        canvas.DrawOval(0, 14, 250, 104, Brush.Fill(Rgb(0xB5F7EE, 90)));
        canvas.DrawOval(0, 10, 200, 76, Brush.Fill(White));
        canvas.DrawOval(0, 4, 186, 68, Brush.Fall(-60, 70, Rgb(0xFFF0C4), Rgb(0xEBC784)));
        canvas.DrawOval(0, -6, 126, 42, Brush.Fall(-48, 36, Green.Light, Green.Base));
        landmark();
    });
}
