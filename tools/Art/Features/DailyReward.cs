using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Sound;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Washed Ashore: a raft of gifts in the morning surf, and cards wrapped like presents on the wet sand.</summary>
sealed class DailyReward : FeatureArt
{
    const float CardWidth = 250, CardHeight = 290, CardRadius = 34, Horizon = 330, Shoreline = 560;

    static readonly double[] s_bell = [1, 2.76, 5.4];

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("raft", 720, 440, (canvas, body) => canvas.At(body.MidX, 262, () => Raft(canvas), scale: 4.4f)),
        new("back", CardWidth, CardHeight, Back),
        new("bow", 190, 150, (canvas, body) => canvas.At(body.MidX, body.MidY, () => Bow(canvas), scale: 2.1f)),
        new("face", CardWidth, CardHeight, (canvas, body) => Face(canvas, body, Pink, SheetLow)),
        new("face-gold", CardWidth, CardHeight, (canvas, body) => Face(canvas, body, Sun, Sun.Light)) { Scale = 2 },
        new("veil", CardWidth, CardHeight, (canvas, body) => canvas.Round(body, CardRadius, Brush.Fill(Ink.WithAlpha(110)))),
        new("shadow", CardWidth, CardHeight, (canvas, body) => canvas.Round(body.Grow(6), CardRadius, Brush.Soft(Sun.Dark, 9))),
    ];

    protected override IEnumerable<Picture> Backdrops() => [Backdrop.Whole("shore", .55f, Shore), new("surf", 2304, 154, Surf)];

    protected override void WriteSounds()
    {
        WriteEffect("deal", new Synth(.18).Noise(0, 1200, 3200, .04, .8, .12, 1.4, .02).Card(.05, .7, .5).Room(), -10);
        WriteEffect("turn", Riffle(new Synth(.45), .1, 5).Noise(0, 700, 2200, .08, .7, .3, 1.2, .08).Room(), -8);
        WriteEffect("shuffle", Riffle(Riffle(new Synth(1), 0, 14), .4, 8).Card(.84, 1.1).Room(), -7);

        var find = new Synth(1.2).Tone(0, 260, 880, .12, .35, .5, .05).Noise(0, 600, 2800, .12, .6, .3, 1, .14);
        foreach (var (index, pitch) in new[] { 784, 988, 1175, 1568 }.Index()) find.Ring(.24 + index * .06, pitch, .6, .7, s_bell);
        WriteEffect("find", find.Room(), -5);

        var foam = new Synth(.8).Noise(0, 3600, 1400, .3, .9, .7, .7, .1);
        for (int i = 0; i < 10; i++) foam.Tone(i * .045, 400 + 70 * i, foam.Between(900, 1700), .02, .1, .5);
        WriteEffect("dissolve", foam.Room(), -8);
    }

    static Synth Riffle(Synth synth, double at, int cards)
    {
        for (int i = 0; i < cards; i++) synth.Card(at + i * .024, synth.Between(.45, .7), .5);
        return synth;
    }

    static void Back(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, body, CardRadius, Pink, 12, shadow: false);
        var paper = body with { Bottom = body.Bottom - 12 };
        canvas.Within(paper, CardRadius, () =>
        {
            for (int row = 0; row < 8; row++)
            {
                for (float x = 20 + row % 2 * 21; x < body.Right; x += 42)
                    canvas.DrawCircle(x, 16 + row * 36, 7, Brush.Fill(White.WithAlpha(110)));
            }

            foreach (var band in new[] { Shapes.Around(body.MidX, 137, 46, 300), Shapes.Around(body.MidX, 137, 270, 46) })
            {
                canvas.DrawRect(band.Grow(3).Lower(3), Brush.Soft(Pink.Dark.WithAlpha(110), 3));
                canvas.DrawRect(band.Grow(2), Brush.Fill(Sun.Deep));
                canvas.DrawRect(band, Brush.Fall(band, Sun.Light, Sun.Base));
                canvas.DrawRect(band.Grow(-15), Brush.Fill(White.WithAlpha(120)));
            }
        });
    }

    static void Bow(SKCanvas canvas)
    {
        canvas.DrawOval(0, 8, 36, 20, Brush.Soft(Pink.Dark.WithAlpha(110), 3));
        BothSides(canvas, () =>
        {
            Outlined(canvas, "M0 0 L26 20 L17 22 L14 31Z", Sun);
            Outlined(canvas, "M0 0 C10 -32 42 -30 39 -8 C37 10 14 8 0 0Z", Sun);
            canvas.DrawPath(Svg("M6 -3 C14 -14 27 -14 27 -8 C26 -2 14 -1 6 -3Z"), Brush.Fill(Sun.Deep));
            Stroke(canvas, "M15 -17 Q25 -24 32 -19", White.WithAlpha(200), 2.2f);
        });
        canvas.At(0, 0, () => Scallop(canvas, Mint), scale: .95f);
    }

    static void Scallop(SKCanvas canvas, Tone tone)
    {
        Outlined(canvas,
            "M-5 11 L-4 7 L-14 -2 Q-15 -9 -9 -10 Q-7 -15 -3 -13 Q0 -16 3 -13 Q7 -15 9 -10 Q15 -9 14 -2 L4 7 L5 11Z", tone);
        Stroke(canvas, "M-2 6 L-9 -7 M-.6 5 L-3 -10 M.6 5 L3 -10 M2 6 L9 -7", White.WithAlpha(170), 1.2f);
    }

    static void Face(SKCanvas canvas, SKRect body, Tone frame, SKColor rays)
    {
        Slab.Draw(canvas, body, CardRadius, frame, 12, shadow: false);
        var sheet = (body with { Bottom = body.Bottom - 12 }).Grow(-15);
        canvas.Round(sheet.Grow(3), CardRadius - 10, Brush.Fill(frame.Deep));
        canvas.Within(sheet, CardRadius - 13, () =>
        {
            canvas.DrawRect(sheet, Brush.Fill(Sheet));
            for (int i = 0; i < 12; i++)
                canvas.DrawArc(Shapes.Around(body.MidX, 116, 500, 500), i * 30, 15, true, Brush.Fill(rays));
            canvas.DrawRect(sheet, Brush.Radial(body.MidX, 116, 120, [White, White.WithAlpha(0)]));
            canvas.DrawPath(Svg("M0 196 Q31 180 62 194 T125 194 T188 194 T250 194 V290 H0Z"),
                Brush.Fall(180, 270, Blue.Light, Blue.Base));
        });
    }

    static void Raft(SKCanvas canvas)
    {
        canvas.DrawOval(0, 25, 74, 13, Brush.Soft(White.WithAlpha(230), 2));
        Stroke(canvas, "M44 14 V-44", Seaside.Wood.Light, 2.4f, Seaside.Wood.Dark);
        Outlined(canvas, "M46 -43 Q56 -44 70 -35 Q58 -29 46 -27Z", Coral);
        for (int i = 0; i < 3; i++) Board(canvas, -54 - i * 4, 8 + i * 7, 108 + i * 8, 8, Seaside.Wood, 4);
        Stroke(canvas, "M-40 8 L-45 30 M40 8 L45 30", Sheet, 2.2f, Seaside.Wood.Deep);
        foreach (var (x, y, turn) in new[] { (-22, -22, -22), (20, -22, 20), (-1, -29, -2) })
        {
            canvas.At(x, y, () =>
            {
                canvas.At(-CardWidth / 2, -CardHeight / 2, () => Back(canvas, Shapes.Box(0, 0, CardWidth, CardHeight)));
                canvas.At(0, -8, () => Bow(canvas), scale: 2.1f);
            }, turn, scale: .135f);
        }

        Gift(canvas, -36, 14, 22, Mint, -6);
        Gift(canvas, 30, 14, 20, Grape, 5);
        canvas.Part(-2, 2, 34, c => Emoji.Draw(c, "wrapped-gift"));
        canvas.Part(-21, 14, 14, Coins.Coin, -14);
        canvas.Part(16, 15, 13, Coins.Coin, 12);
        canvas.Part(-58, 10, 24, c => Emoji.Draw(c, "crab"), -12);
        foreach (var (x, y, size) in new[] { (-50, -30, 6), (-62, -14, 3), (62, -10, 5), (24, -50, 4) })
            Sparkle(canvas, x, y, size);
    }

    static void Gift(SKCanvas canvas, float x, float foot, float size, Tone tone, float turn) => canvas.At(x, foot, () =>
    {
        Board(canvas, -size / 2, -size * .8f, size, size * .8f, tone, 2);
        Board(canvas, -size * .56f, -size, size * 1.12f, size * .28f, tone, 2);
        canvas.DrawRect(-2, -size, 4, size, Brush.Fill(Sheet));
        BothSides(canvas, () => Stroke(canvas, $"M0 {-size} q7 -9 7 -3 q-1 3 -7 3", Sheet, 1.6f, tone.Dark));
    }, turn);

    static void Shore(SKCanvas canvas)
    {
        canvas.Sky(Horizon + 10, 0x5FB8F8, 0xA9DCFF, 0xFFD3E8, 0xFFF0D0);
        Seaside.Sun(canvas, -820, 250, 84);
        Seaside.Clouds(canvas, (-1380, 150, 1.7f), (-430, 250, .8f), (440, 240, .9f), (1000, 120, 1.5f), (1500, 230, 1f));
        canvas.Hills(Backdrop.Band(Horizon - 50, Horizon + 4), 120, 1.4f, Rgb(0xB5C4F0), Rgb(0x8FD8EE));
        canvas.Sea(Backdrop.Band(Horizon, Shoreline + 40), [Rgb(0x6FE0EE), Rgb(0x2CB4E6), Rgb(0x4FD2E2)]);
        canvas.Stamp("sailboat", 860, 340, 170);
        canvas.DrawRect(Backdrop.Band(Shoreline, 1920), Brush.Slope(new(0, Shoreline), new(0, 1920),
            [Rgb(0xDDB277), Rgb(0xEFC88A), Rgb(0xFFE2A2), Rgb(0xFFEDB8)], [0, .22f, .6f, 1]));

        // The lines that earlier waves have left.
        foreach (var (y, phase) in new[] { (760, 1f), (930, 3f), (1180, 5f) })
            canvas.DrawPath(Wave(-1728, 1728, y, 26, 170, phase), Brush.Line(White.WithAlpha(70), 7));
        canvas.Scatter(Backdrop.Band(700, 1920), 420, 5, (_, random) =>
            canvas.DrawOval(0, 0, 7, 3.5f, Brush.Fill(random.Next(3) == 0 ? White.WithAlpha(130) : Rgb(0xC98A42, 70))));

        foreach (var (x, y, turn, tone) in new[]
        {
            (-492, 1090, -20, Pink), (494, 1400, 24, Mint), (-800, 1560, 10, Grape), (1010, 900, -14, Pink), (720, 1790, 8, Sun),
        })
            canvas.At(x, y, () => Scallop(canvas, tone), turn, scale: 2.4f);
        foreach (var (x, y, tone) in new[] { (470, 760, Coral), (-486, 1740, Sun), (-910, 840, Grape), (930, 1420, Coral) })
            canvas.At(x, y, () => BeachProps.Starfish(canvas, tone), scale: .75f);
        foreach (var (x, y, turn, tone) in new[] { (-800, 1180, -12, Blue), (-940, 1250, 8, Pink), (780, 1160, 14, Mint) })
        {
            Seaside.Shadow(canvas, x, y, 190);
            canvas.At(x, y, () => Gift(canvas, 0, 0, 22, tone, turn), scale: 6);
        }

        canvas.Stamp("spiral-shell", -450, 740, 90);
        canvas.Stamp("crab", 1130, 1680, 170);
        canvas.At(-1130, 1800, () => BeachProps.Sandcastle(canvas));
        canvas.At(-1560, 1770, () => BeachProps.Palm(canvas, 140), scale: 1.2f);
        canvas.At(1540, 1690, () => BeachProps.Palm(canvas, -110), scale: 1.1f);
    }

    /// <summary>The edge of the water, which fades into the sea behind it.</summary>
    static void Surf(SKCanvas canvas, SKRect body) => canvas.Within(body, 0, () =>
    {
        using var edge = Wave(-20, body.Right + 20, 118, 14, 70, 0);
        using var water = Shapes.Polygon([new(-20, 0), .. edge.Points, new(body.Right + 20, 0)]);
        var shallow = Rgb(0x4FD2E2);
        canvas.DrawPath(water, Brush.Slope(new(0, 0), new(0, 132),
            [shallow.WithAlpha(0), shallow, shallow, Rgb(0xB8F4F0)], [0, .2f, .62f, 1]));
        canvas.DrawPath(Wave(0, body.Right, 72, 9, 54, 2), Brush.Line(White.WithAlpha(130), 5));
        canvas.DrawPath(edge, Brush.Line(White, 13));
        var random = new Random(4);
        foreach (var point in edge.Points.Where(_ => random.Next(2) == 0))
            canvas.DrawCircle(point.X, point.Y - random.Next(2, 14), random.Next(3, 10), Brush.Fill(White));
    });

    static SKPath Wave(float left, float right, float y, float swell, float length, float phase)
    {
        var points = new List<SKPoint>();
        for (float x = left; x <= right; x += 6)
            points.Add(new(x, y + swell * (.7f * MathF.Sin(x / length + phase) + .3f * MathF.Sin(x / length * 2.3f))));
        var path = new SKPathBuilder();
        path.AddPoly([.. points], false);
        return path.Detach();
    }
}
