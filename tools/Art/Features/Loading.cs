/*
 * Paints three wide backdrops, for noon, sunset and night, and four sprites. A backdrop hands
 * Seascape a painter for its sky and a second one for what stands in front; the sprites draw
 * straight onto a canvas of the size given. Layers go from back to front, so the order of the
 * calls decides what hides what. The methods share no state.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The mascot's day off: surfing at noon, a castle at sunset, fireworks at night.</summary>
sealed class Loading : FeatureArt
{
    /// <summary>
    /// The point given to Paint is also where the sky method draws its sun or moon, such as (330,
    /// 620) in NoonSky, so move both together. Noon adds nothing in front; the other two share
    /// Huts.
    /// </summary>
    protected override IEnumerable<Picture> Backdrops() =>
    [
        Seascape.Noon.Paint("noon", new(330, 620), 1560, NoonSky, static _ => { }),
        Seascape.Sunset.Paint("sunset", new(-260, 900), 1200, SunsetSky, Huts),
        Seascape.Night.Paint("night", new(-330, 640), 1200, NightSky, Huts),
    ];

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("surfer", 800, 520, Surfer),
        new("castle", 900, 560, Castle),
        new("cannon", 900, 440, NightCannon),
        new("firework", 300, 300, Firework),
    ];

    static void NoonSky(SKCanvas canvas)
    {
        canvas.DrawCircle(330, 620, 70, Brush.Soft(Rgb(0xFFFDE8), 8));
        foreach (var (x, y, size) in new[] { (-1400, 520, 340), (-820, 240, 240), (-380, 760, 200), (780, 800, 190) })
            canvas.Cloud(x, y, size, 240);
        canvas.Cloud(1300, 380, 320, 240);
        canvas.Stamp("desert-island", -1050, 900, 330);
        canvas.Stamp("sailboat", 1120, 930, 240);
    }

    static void SunsetSky(SKCanvas canvas)
    {
        canvas.DrawCircle(-260, 900, 170, Brush.Fall(730, 1010, White, Sun.Light, Sun.Base));
        foreach (var (x, y, size) in new[] { (-1300, 420, 320), (-700, 700, 200), (380, 640, 220), (1150, 330, 300) })
            canvas.Cloud(x, y, size, 110);
    }

    static void NightSky(SKCanvas canvas)
    {
        // A fixed seed repeats the same stars on every run. The values come from one sequence, so
        // an extra or reordered draw changes the stars after it.
        var random = new Random(2);
        for (int i = 0; i < 170; i++)
        {
            // Cubing favours small stars: a draw of .5 gives a radius of 3.9, and only draws near
            // 1 come close to 10.
            float radius = 3 + 7 * MathF.Pow(random.NextSingle(), 3);
            using var star = Shapes.Star(random.Next(-1728, 1728), random.Next(900), radius * 2, radius * .7f, 4);
            canvas.DrawPath(star, Brush.Fill(Sheet.WithAlpha((byte)random.Next(110, 255))));
        }

        canvas.Stamp("crescent-moon", -330, 640, 190);
    }

    static void Huts(SKCanvas canvas)
    {
        canvas.At(-1500, 1640, () => BeachProps.Palm(canvas, 170), scale: 1.4f);
        canvas.At(-1020, 1440, () => BeachProps.Cabin(canvas, Mint), scale: 1.1f);
        canvas.At(980, 1420, () => BeachProps.Cabin(canvas, Pink));
        canvas.At(1520, 1680, () => BeachProps.Palm(canvas, -150), scale: 1.45f);
        canvas.Prop("crab", 860, 1720, 130);
    }

    static void Surfer(SKCanvas canvas, SKRect body)
    {
        using var wave = Svg(
            "M-40 500 C60 470 20 230 170 130 C250 80 350 110 352 180 C300 150 240 190 250 270 C280 420 560 440 840 500 Z");
        // The fill comes after the line and covers its inner half, which leaves a white rim 7
        // wide.
        canvas.DrawPath(wave, Brush.Line(White.WithAlpha(230), 14));
        canvas.DrawPath(wave, Brush.Fall(100, 500, Blue.Light, Blue.Base, Blue.Deep, Blue.Base));
        using var streaks = Svg("M200 190 C130 260 150 380 90 450 M206 290 C210 370 250 420 310 450");
        canvas.DrawPath(streaks, Brush.Line(White.WithAlpha(130), 9));
        foreach (var (x, y, radius) in new[]
        {
            (96, 214, 24), (126, 168, 32), (172, 130, 38), (228, 110, 40),
            (284, 116, 36), (328, 146, 30), (350, 186, 20), (384, 96, 12),
        })
        {
            canvas.DrawCircle(x, y, radius, Brush.Fall(y - radius, y + radius, White, White, Rgb(0xCDEFFB)));
        }

        // Board and ball are drawn around one origin, so the turn of 7 tilts them as one.
        canvas.At(520, 400, () =>
        {
            var board = Shapes.Around(0, 0, 520, 84);
            canvas.DrawOval(board.Grow(7).Lower(8), Brush.Fill(Sun.Dark));
            canvas.DrawOval(board.Lower(10), Brush.Fill(Sun.Deep));
            canvas.DrawOval(board, Brush.Fall(board, Sun.Light, Sun.Base));
            canvas.DrawOval(Shapes.Around(0, 0, 500, 24), Brush.Fill(Coral.Base));
            canvas.Part(0, -140, 320, Balls.Face);
        }, turn: 7);
        for (int i = 0; i < 22; i++)
        {
            // Remainders vary the foam without randomness: the radii run 18, 28, 38, 23, 33 and
            // the heights 496, 481, 486, 491, so the pattern repeats after 20 circles. With 41
            // between centres, neighbours still overlap and hide the wave's lower edge.
            float radius = 18 + i * 7 % 5 * 5, x = -40 + i * 41, y = 496 - i * 3 % 4 * 5;
            canvas.DrawCircle(x, y, radius, Brush.Fall(y - radius, y + radius, White, White, Rgb(0xB8ECF6)));
        }
    }

    static void Castle(SKCanvas canvas, SKRect body)
    {
        canvas.At(610, 510, () => BeachProps.Sandcastle(canvas), scale: 1.35f);
        canvas.GroundShadow(220, 540, 320);
        canvas.Part(220, 396, 310, Balls.Face, turn: -8);
        canvas.Part(178, 236, 190, hat => Emoji.Draw(hat, "womans-hat"), turn: -16);
        canvas.Prop("crab", 830, 560, 120);
        canvas.Prop("spiral-shell", 440, 560, 70, 20);
    }

    static void NightCannon(SKCanvas canvas, SKRect body)
    {
        canvas.GroundShadow(230, 400, 440);
        canvas.At(240, 230, () => Cannon.FromTheSide(canvas), scale: 4.2f);
        canvas.GroundShadow(690, 424, 290);
        canvas.Part(690, 290, 280, Balls.Face, turn: 8);
        canvas.Part(470, 390, 110, Balls.Pile);
    }

    /// <summary>White, for any tint.</summary>
    public static void Firework(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, body.MidY, 150, White.WithAlpha(110));
        for (int i = 0; i < 24; i++)
        {
            // Long and short rays alternate. A long one ends at 134 + 7 = 141, inside the 150 from
            // the middle to the edge.
            float reach = i % 2 == 0 ? 134 : 92;
            canvas.At(body.MidX, body.MidY, () =>
            {
                // The ray is drawn along the x axis and then turned into place in steps of 15
                // degrees. Its line stops 16 short of the dot's middle.
                var streak = Brush.Slope(new(24, 0), new(reach, 0), [White.WithAlpha(0), White]);
                canvas.DrawLine(24, 0, reach - 16, 0, streak.AsLine(7));
                canvas.DrawCircle(reach, 0, 7, Brush.Fill(White));
            }, turn: i * 15);
        }
    }
}
