using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Crab Crossing: a green lagoon with mossy stepping stones, crabs on their traps, and a treasure island.</summary>
sealed partial class TroubleTrap : FeatureArt
{
    static readonly SKColor s_deep = Rgb(0x1596D8), s_lagoon = Rgb(0x25C3D6), s_shallow = Rgb(0x7BEBD8);

    protected override string[] MenuSprites => ["icon"];

    protected override IEnumerable<Picture> Sprites()
    {
        Emoji.Load("palm-tree", "spiral-shell", "hibiscus", "tropical-fish", "parrot", "turtle");
        return
        [
            new("stone-a", 360, 220, (canvas, _) => canvas.At(180, 80, () => Stone(canvas, seed: 1))),
            new("stone-b", 360, 220, (canvas, _) => canvas.At(180, 80, () => Stone(canvas, seed: 4))),
            new("jetty", 480, 320, (canvas, _) => canvas.At(240, 150, () => Jetty(canvas))),
            new("island", 860, 480, (canvas, _) => canvas.At(430, 300, () => Island(canvas))),
            new("chest", 240, 220, (canvas, _) => canvas.At(120, 212, () => Chest(canvas))),
            new("trap", 240, 170, (canvas, _) => canvas.At(120, 130, () => Trap(canvas))),
            new("crab", 170, 120, (canvas, _) => canvas.At(85, 76, () => CrabBody(canvas))),
            new("claw", 70, 100, (canvas, _) => canvas.At(35, 94, () => Claw(canvas))),
            new("shoal", 340, 170, Shoal),
            new("wave", 110, 30, (canvas, _) => Wave(canvas, 8, 10, 1)),
            new("ripple", 400, 170, (canvas, body) => canvas.DrawOval(body.Grow(-6), Brush.Line(White, 7))),
            new("mark", 52, 46, Mark),
            new("postcard", 804, 440, Postcard),
            new("emblem", 720, 440, Emblem),
            Icon.Make("fish", canvas => Emoji.Draw(canvas, "tropical-fish")),
            new("icon", 220, 190, (canvas, _) => canvas.At(110, 128, () => Crab(canvas), scale: 1.1f)),
        ];
    }

    protected override IEnumerable<Picture> Backdrops() => [new("lagoon", 2304, 1200, Lagoon)];

    /// <summary>Shown at twice its size; the middle 540 by 960 is what a tall window sees.</summary>
    static void Lagoon(SKCanvas canvas, SKRect body)
    {
        const float Horizon = 350;
        Seaside.Sky(canvas, body, Horizon, Seaside.Noon);
        Seaside.Sun(canvas, 1680, 220, 40);
        Seaside.Clouds(canvas, (180, 240, 1f), (520, 200, 1.2f), (800, 290, .7f), (1520, 280, .8f), (1900, 210, 1.1f));
        foreach (var (x, width, height) in new[] { (420, 240, 44), (640, 130, 26), (1800, 200, 36), (2050, 260, 52) })
            canvas.DrawOval(x, Horizon, width, height, Brush.Fall(Horizon - height, Horizon, Rgb(0x8FE0B0), Rgb(0x6CC8C0)));
        Water(canvas, body, Horizon);

        var random = new Random(2);
        for (int i = 0; i < 46; i++)
        {
            float x = body.Width * random.NextSingle(), y = float.Lerp(560, body.Bottom, random.NextSingle());
            canvas.At(x, y, () => Weed(canvas), scale: .4f + .5f * random.NextSingle());
        }

        foreach (var (x, y, scale) in new[] { (580, 560, .38f), (1760, 900, .44f), (70, 900, .44f), (2170, 520, .3f) })
            canvas.At(x, y, () => Island(canvas), scale: scale);
        canvas.At(580, 562, () => Crab(canvas), scale: .32f);
        canvas.Stamp("turtle", 1760, 892, 76);
        foreach (var (x, y) in new[] { (660, 900), (1630, 560) }) canvas.At(x, y, () => Stone(canvas, x), scale: .36f);
    }

    /// <summary>Deep blue at the horizon and green in front, with a net of light on the ground.</summary>
    static void Water(SKCanvas canvas, SKRect body, float horizon)
    {
        var sea = body with { Top = horizon };
        canvas.DrawRect(sea,
            Brush.Slope(new(0, horizon), new(0, body.Bottom), [s_deep, s_lagoon, Mix(s_lagoon, s_shallow, .7f)], [0, .4f, 1]));
        var random = new Random(9);
        for (float y = horizon + 14; y < body.Bottom + 30; y += 8 + (y - horizon) * .045f)
        {
            float size = 16 + (y - horizon) * .075f;
            for (float x = -size * random.NextSingle(); x < body.Right + size; x += size * (2 + 2 * random.NextSingle()))
            {
                using var cell = Blob(size * (.7f + .5f * random.NextSingle()), size * .26f, random.Next(), .2f);
                canvas.At(x, y, () => canvas.DrawPath(cell, Brush.Fill(White.WithAlpha((byte)random.Next(8, 30)))));
            }
        }

        canvas.DrawLine(body.Left, horizon, body.Right, horizon, Brush.Line(White.WithAlpha(150), 2));
    }

    /// <summary>Points at the player; its white rim sets it off from the crowd.</summary>
    static void Mark(SKCanvas canvas, SKRect body)
    {
        const string Outline = "M4 4 H48 L26 42 Z";
        using var arrow = Svg(Outline);
        canvas.DrawPath(arrow, Brush.Line(White, 20));
        Outlined(canvas, Outline, Green);
    }

    static void Weed(SKCanvas canvas)
    {
        using var blades = Svg("M0 0 Q-14 -20 0 -36 T0 -70 M-14 0 Q-34 -14 -26 -28 T-34 -50 M14 0 Q30 -12 24 -26 T34 -54");
        canvas.DrawPath(blades, Brush.Line(Mint.Deep.WithAlpha(46), 9));
    }

    static void Wave(SKCanvas canvas, float x, float y, float scale) => canvas.At(x, y, () =>
    {
        using var crest = Svg("M0 12 Q18 14 30 0 Q46 16 62 0 Q76 14 94 12");
        canvas.DrawPath(crest, Brush.Line(White.WithAlpha(190), 6));
    }, scale: scale);

    /// <summary>A stone under water: what is left of one that has sunk.</summary>
    static void Shoal(SKCanvas canvas, SKRect body)
    {
        var haze = Brush.Fill(White.WithAlpha(84));
        haze.ColorFilter = SKColorFilter.CreateBlendMode(Mint.Deep.WithAlpha(150), SKBlendMode.SrcATop);
        haze.ImageFilter = SKImageFilter.CreateBlur(2.5f, 2.5f);
        canvas.SaveLayer(haze);
        canvas.At(body.MidX, body.MidY - 14, () => Rock(canvas, seed: 3), scale: .82f);
        canvas.Restore();
    }

    static void Postcard(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 130, Seaside.Noon);
        Seaside.Cloud(canvas, 110, 66, .8f);
        Seaside.Cloud(canvas, 350, 80, .55f);
        Water(canvas, body, 130);
        canvas.At(600, 176, () => Island(canvas), scale: .52f);
        canvas.At(600, 176, () => Chest(canvas), scale: .6f);
        foreach (var (x, y, scale) in new[] { (400, 236, .36f), (270, 282, .46f), (116, 348, .6f) })
            canvas.At(x, y, () => Stone(canvas, x), scale: scale);
        using var leap = Svg("M120 320 Q150 130 262 262 M280 258 Q330 130 398 222");
        var dots = Brush.Line(White, 8);
        dots.PathEffect = SKPathEffect.CreateDash([1, 17], 0);
        canvas.DrawPath(leap, dots);
        canvas.Stamp("parrot", 186, 186, 110, 10);
        Wave(canvas, 330, 350, .7f);
        Wave(canvas, 30, 200, .5f);
        canvas.At(664, 404, () => Trap(canvas), scale: .95f);
        canvas.At(664, 286, () => Crab(canvas), -6, .86f);
    });

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        canvas.At(360, 296, () => Island(canvas), scale: .82f);
        canvas.At(360, 320, () => Chest(canvas), scale: 1.25f);
        canvas.At(170, 300, () => Crab(canvas), -8, .8f);
        canvas.At(550, 304, () => Crab(canvas), 8, .7f);
    }
}
