/*
 * Paints the trail's map as two layers: the land, which tiles vertically every CoastLength units,
 * and the sea that shows through its translucent edges. Coast lays outlines from Shore over one
 * another, widest first, then sets plants, houses and shells on them. Sea fills the view with
 * water, then adds dashed routes, islands, boats and a compass star. Nothing is stored between
 * calls, so paint order alone decides what hides what.
 */
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;

namespace Art.Features;

/// <summary>The map under the trail: a strip of land that repeats upwards, in a sea that stands still.</summary>
sealed partial class Journey
{
    /// <summary>
    /// CoastLength is both the height of one tile and the period of the waves in Shore, so the land
    /// must be painted at exactly this height to join up.
    /// </summary>
    const int CoastWidth = 1400, CoastLength = 1440;

    static void Coast(SKCanvas canvas, SKRect body)
    {
        canvas.Translate(body.MidX, 0);
        canvas.DrawPath(Shore(610, 8), Brush.Fill(Rgb(0xB5F7EE, 90)));
        canvas.DrawPath(Shore(548, 12), Brush.Fill(White.WithAlpha(110)));
        canvas.DrawPath(Shore(520, 10), Brush.Fill(White.WithAlpha(240)));
        canvas.DrawPath(Shore(508, 0), Brush.Fill(Rgb(0xEBC784)));
        canvas.DrawPath(Shore(488, 0), Brush.Fill(Rgb(0xFFE7AC)));
        // The darker green lies 8 lower and is 6 wider, so it shows as a rim below the lawn. Shore
        // starts above the tile, so the shifted copy still covers the top edge.
        canvas.At(0, 8, () => canvas.DrawPath(Shore(366, 14), Brush.Fill(Rgb(0x63B83C))));
        canvas.DrawPath(Shore(360, 14), Brush.Fill(Rgb(0xA4E364)));
        canvas.DrawRect(-190, 0, 140, CoastLength, Brush.Slope(
            new(-190, 0), new(-50, 0), [Rgb(0xFFE7AC, 0), Rgb(0xFFE7AC), Rgb(0xFFE7AC), Rgb(0xFFE7AC, 0)], [0, .12f, .88f, 1]));
        foreach (var lawn in new[] { new SKRect(-320, 50, -210, 1430), new SKRect(-30, 50, 320, 1430) })
        {
            // The cast binds before the division: the narrow lawn asks for 110 / 7 = 15 plants and
            // the wide one for 350 / 7 = 50.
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
        SKPoint Edge(int side, int y)
        {
            // One tile is one full turn, and the multipliers 2, 5 and 9 are whole numbers, so y =
            // 0 and y = 1440 get the same x. A fractional multiplier would break the seam.
            float angle = y * MathF.Tau / CoastLength;
            float bays = 30 * MathF.Sin(angle * 2 + side) + 14 * MathF.Sin(angle * 5 - side * 2);
            return new(side * (halfWidth + bays + frill * MathF.Abs(MathF.Sin(angle * 9 + halfWidth))), y);
        }

        // Runs from -20 to 1456 in steps of 4, so the polygon's flat ends lie outside the tile.
        int[] heights = [.. Enumerable.Range(-5, CoastLength / 4 + 10).Select(step => step * 4)];
        return Shapes.Polygon([.. heights.Select(y => Edge(-1, y)), .. Enumerable.Reverse(heights).Select(y => Edge(1, y))]);
    }

    static void Sea(SKCanvas canvas)
    {
        canvas.DrawRect(View, Brush.Slope(
            new(View.Left, 0), new(View.Right, 0), [Rgb(0x1C86D8), Rgb(0x38C4E6), Rgb(0x38C4E6), Rgb(0x1C86D8)]));
        canvas.Scatter(View, 170, 5, (_, _) =>
            canvas.DrawPath(Svg("M-36 0q18 16 36 0q18 16 36 0"), Brush.Line(White.WithAlpha(90), 6)));
        // Drawn before the islands and boats, which therefore cover the routes where they cross.
        canvas.DrawPath(
            Svg("M-1500 1760C-900 1750-800 1400-1200 1300S-1500 900-1000 800"
                + "M900 1750C1500 1800 1650 1400 1300 1200S900 900 1100 700"),
            Dashed(Brush.Line(White.WithAlpha(170), 9)));
        Island(canvas, -1380, 820, () => BeachProps.Lighthouse(canvas));
        Island(canvas, 1380, 900, () => canvas.At(0, 0, () => BeachProps.Palm(canvas, 70), scale: .42f));
        Island(canvas, -1000, 1560, () => canvas.At(0, 0, () => BeachProps.Sandcastle(canvas), scale: .55f));
        canvas.At(-960, 1090, () => TownProps.Trawler(canvas, Coral), scale: .62f);
        canvas.Stamp("spouting-whale", 1000, 1270, 250);
        canvas.Stamp("sailboat", 950, 720, 170);
        canvas.Stamp("dolphin", -1500, 1380, 170);
        canvas.At(1430, 1630, () =>
        {
            canvas.DrawCircle(0, 0, 110, Brush.Line(White.WithAlpha(200), 8));
            canvas.Inked(Shapes.Star(0, 0, 110, 30, 4, -45), Outlines.Plaster);
            canvas.Inked(Shapes.Star(0, 0, 170, 40, 4), Sun);
            canvas.Puffs(Coral, (0, 0, 20));
        });
    }

    /// <summary>
    /// Changes the paint that it is given and returns the same one, so pass a fresh paint, not a
    /// shared one.
    /// </summary>
    static SKPaint Dashed(SKPaint line)
    {
        line.PathEffect = SKPathEffect.CreateDash([22, 30], 0);
        return line;
    }

    /// <summary>
    /// The landmark is drawn last, with the island's centre as its origin, so it stands on the
    /// grass.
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
