/*
 * Draws an ice cream cart at sunset in separate sprites: scoops, wafer, holder, pole, roof, cart
 * and vendor, plus an emblem and a menu icon, and writes a bell sound. Scoop and Wafer draw around
 * an origin at the wafer's rim or the scoop's middle, and Cone joins them for Cones, Vendor and
 * the icon. Patterns such as the wafer lattice are drawn larger than their shape and trimmed by
 * Inked. The order of calls decides what lies in front.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Sound;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Look.Shapes;
using static Art.Scenery.Outlines;

namespace Art.Features;

/// <summary>A cart on the beach at sunset, with cones whose scoops carry the rewards.</summary>
sealed class IceCreamCart : FeatureArt
{
    static readonly Tone s_vanilla = new("vanilla", 0xFFFFFF, 0xFFF3CE, 0xF0CE8A, 0x9A6428);
    static readonly Tone s_berry = new("berry", 0xFFE6F1, 0xFFADD0, 0xF06FA5, 0x8E2860);
    static readonly Tone s_mint = new("mint", 0xE6FFF6, 0x9BF0D6, 0x4CCDB0, 0x14706C);
    static readonly Tone s_chocolate = new("chocolate", 0xD9A37A, 0xA9693F, 0x7C4526, 0x47230F);
    static readonly Tone s_wafer = new("wafer", 0xFFE3A3, 0xF3B65C, 0xCF8330, 0x7A4212);

    /// <summary>
    /// Must match the name given to Icon.Make in Sprites.
    /// </summary>
    protected override string[] MenuSprites => ["icon"];

    protected override IEnumerable<Picture> Backdrops() => [Seascape.Sunset.Paint("sunset", new(-310, 680), 1330, Sky, Beach)];

    protected override IEnumerable<Picture> Sprites() =>
    [
        .. new[] { s_vanilla, s_berry, s_mint, s_chocolate }.Select(flavour => new Picture($"scoop-{flavour.Name}", 284, 290,
            (canvas, body) => canvas.At(body.MidX, 180, () => Scoop(canvas, flavour, hasCherry: true)))),
        new("wafer", 230, 230, (canvas, body) => canvas.At(body.MidX, 0, () => Wafer(canvas, "L-56 222H56L"))),
        new("holder", 170, 60, (canvas, body) => canvas.Inked(Svg("M4 4Q85 22 166 4L150 54Q85 66 20 54Z"), Grey, rim: 7)),
        new("pole", 24, 1100, Pole),
        new("roof", 1060, 300, Roof),
        new("cart", 1040, 620, Cart),
        new("vendor", 280, 300, Vendor),
        new("cones", 720, 440, Cones),
        Icon.Make("icon", canvas => canvas.At(0, 2, () => Cone(canvas, s_mint), turn: 10, scale: .21f)),
    ];

    /// <summary>The cart's hand bell, rung twice.</summary>
    protected override void WriteSounds()
    {
        // Tone adds to this one synth and its result is not kept, so the strokes all gather in
        // bell before it is written.
        var bell = new Synth(1);
        foreach (var (at, pitch) in new[] { (0, 1568), (.11, 2093), (.3, 1568), (.41, 2093) })
            bell.Tone(at, pitch, pitch, 1, .55, 1).Tone(at, pitch * 2.76, pitch * 2.76, 1, .2, .25);
        WriteEffect("bell", bell, -9);
    }

    static void Sky(SKCanvas canvas)
    {
        foreach (var (x, y, scale) in new[] { (-1250, 380, 2.2f), (-760, 640, 1.4f), (900, 330, 1.9f), (1380, 690, 1.5f) })
            canvas.Tinted(Rgb(0xFFD9E4), () => Seaside.Cloud(canvas, x, y, scale));
    }

    static void Beach(SKCanvas canvas)
    {
        canvas.At(-1500, 1780, () => BeachProps.Palm(canvas, 150), scale: 1.2f);
        canvas.At(-930, 1640, () => BeachProps.Sandcastle(canvas), scale: 1.2f);
        canvas.At(900, 1620, () => BeachProps.Cabin(canvas, Mint), scale: 1.1f);
        canvas.At(1160, 1680, () => BeachProps.Surfboard(canvas, Sun), turn: 8);
        canvas.At(-720, 1820, () => BeachProps.Starfish(canvas, Coral));
        canvas.At(1560, 1830, () => BeachProps.Palm(canvas, -110), scale: 1.1f);
    }

    /// <summary>About 280 wide and 210 high, around the origin.</summary>
    static void Scoop(SKCanvas canvas, Tone flavour, bool hasCherry)
    {
        using var ball = Svg("M-122 44C-140-150 140-150 122 44C152 62 138 102 100 92C88 114 56 112 44 98C28 116-14 116-28 98"
            + "C-44 114-80 114-94 94C-136 106-154 62-122 44Z");
        canvas.Inked(ball, flavour, () =>
        {
            canvas.DrawPath(Svg("M-122 48Q-100 68-78 60M122 48Q100 68 78 60"), Brush.Line(flavour.Deep, 6));
            canvas.DrawPath(Svg("M-100 0Q-96-44-62-68"), Brush.Line(White.WithAlpha(200), 11));
            (int X, int Y)[] sprinkles = [(-92, 30), (78, -46), (100, -6), (90, 32), (-36, -80), (40, -78), (-104, 76), (108, 74)];
            // Colours repeat in the order of Bright. The 67 degree step varies the angles without
            // any randomness: sprinkle 2 is turned by 134.
            foreach (var (i, (x, y)) in sprinkles.Index())
                canvas.At(x, y, () => canvas.DrawLine(-6, 0, 6, 0, Brush.Line(Bright[i % Bright.Length].Base, 7)), turn: i * 67);
        });
        // The cherry is optional, and without it the scoop is complete at this point.
        if (!hasCherry) return;
        // The stem goes before the cherry, which then covers its lower end.
        canvas.DrawPath(Svg("M2-130Q6-156 26-164"), Brush.Line(Green.Dark, 6));
        canvas.Puffs(Coral, (0, -114, 24));
        canvas.DrawCircle(-8, -122, 6, Brush.Fill(White.WithAlpha(220)));
    }

    /// <param name="foot">The path from its left side to its right.</param>
    static void Wafer(SKCanvas canvas, string foot) => canvas.Inked(Svg($"M-110 6{foot}110 6Z"), s_wafer, () =>
    {
        // The lines lean by as much as they fall, so they have to start far outside the rim's 110
        // on either side to fill the lower corners too.
        for (int x = -400; x < 400; x += 48)
        {
            canvas.DrawLine(x, 0, x + 280, 280, Brush.Line(s_wafer.Deep, 5));
            canvas.DrawLine(x, 0, x - 280, 280, Brush.Line(s_wafer.Deep, 5));
        }
    });

    /// <summary>The origin is at the wafer's rim.</summary>
    static void Cone(SKCanvas canvas, Tone flavour)
    {
        Wafer(canvas, "L-14 240Q0 262 14 240L");
        // The scoop follows the wafer and is raised by only 76, so its drips hang over the rim.
        canvas.At(0, -76, () => Scoop(canvas, flavour, hasCherry: true));
    }

    static void Cones(SKCanvas canvas, SKRect body)
    {
        canvas.Glow(body.MidX, 230, 210, Pink.Light.WithAlpha(150));
        canvas.At(200, 270, () => Cone(canvas, s_mint), turn: -22, scale: .68f);
        canvas.At(520, 270, () => Cone(canvas, s_chocolate), turn: 22, scale: .68f);
        // The upright cone is larger and comes last, in front of the two that lean outwards.
        canvas.At(360, 226, () => Cone(canvas, s_berry), scale: .84f);
        foreach (var (x, y, size) in new[] { (70, 90, 24), (660, 80, 28), (230, 50, 14) }) Sparkle(canvas, x, y, size);
    }

    static void Pole(SKCanvas canvas, SKRect body) => canvas.Inked(body, 8, Plaster, () =>
    {
        // Each stripe runs from -6 to 30 on a pole 24 wide, so its ends fall outside and only the
        // slanted band is seen.
        for (int y = 0; y < body.Height; y += 70) canvas.DrawLine(-6, y + 30, 30, y, Brush.Line(Coral.Base, 22));
    }, rim: 7);

    /// <summary>A wafer with strawberry cream that runs over its edge.</summary>
    static void Roof(SKCanvas canvas, SKRect body)
    {
        canvas.Inked(Box(20, 190, 1020, 84), 26, s_wafer, () =>
        {
            for (int x = -60; x < 1100; x += 44)
                canvas.DrawPath(Svg($"M{x} 190l84 84M{x + 84} 190l-84 84"), Brush.Line(s_wafer.Deep, 4));
        });
        int[] depths = [70, 36, 84, 44, 60, 40, 88, 38, 72];
        // Each drip goes 76 to the left and each gap 40 more, so nine of them cover 1044, exactly
        // from 1050 back to 6. The first depth is therefore the rightmost drip, and adding one
        // means refitting the widths.
        string drips = string.Concat(depths.Select(depth => $"c-6 {depth}-70 {depth}-76 0q-20-22-40 0"));
        canvas.Inked(Svg($"M6 200C10 90 300 50 530 50S1050 90 1050 200{drips}Z"), s_berry, () =>
        {
            canvas.DrawPath(Svg("M56 168Q100 112 250 90"), Brush.Line(White.WithAlpha(210), 14));
            // The seed keeps the sprinkles the same on each run. Half a turn is enough for the
            // angle, because a plain stroke looks the same when turned by 180.
            canvas.Scatter(Box(40, 70, 980, 130), 70, seed: 5, (_, random) => canvas.At(0, 0,
                () => canvas.DrawLine(-8, 0, 8, 0, Brush.Line(Bright[random.Next(Bright.Length)].Base, 8)),
                turn: random.Next(180)));
        });
        canvas.Puffs(s_vanilla, (470, 66, 36), (590, 66, 36), (530, 60, 46));
        // The cherry comes after the cream puffs to sit on top of them.
        canvas.Puffs(Coral, (530, 14, 26));
        canvas.DrawCircle(521, 6, 6, Brush.Fill(White.WithAlpha(220)));
    }

    static void Cart(SKCanvas canvas, SKRect body)
    {
        canvas.DrawOval(body.MidX, 596, 480, 20, Brush.Soft(Ink.WithAlpha(80), 9));
        // The wheels are centred on the cart's lower edge at 490 and drawn before the body, which
        // hides their upper halves.
        foreach (int x in new[] { 220, 820 }) canvas.At(x, 490, () => Wheel(canvas));
        canvas.Inked(Box(36, 30, 968, 460), 56, Coral, () =>
        {
            // Eight stripes from 78 to 962 leave the same 42 at both sides of the body.
            for (int x = 78; x < 1000; x += 120) canvas.DrawRect(x, 30, 44, 460, Brush.Fill(White.WithAlpha(44)));
            canvas.DrawRect(36, 30, 968, 34, Brush.Soft(Coral.Dark.WithAlpha(120), 7));
            canvas.DrawRect(36, 462, 968, 30, Brush.Fill(Coral.Deep));
        }, rim: 10);
        // The counter covers the body's top edge down to 54, and the soft shadow, which reaches
        // 64, shows just below it.
        canvas.Inked(Box(8, 6, 1024, 48), 22, Plaster);
    }

    static void Wheel(SKCanvas canvas)
    {
        // Six rods through the centre, 30 degrees apart, make twelve spokes. Their ends at 92
        // disappear under the rim, whose dark stroke spans 84 to 116.
        for (int turn = 15; turn < 180; turn += 30) canvas.At(0, 0, () => canvas.Rod("M-92 0H92", 6, Plaster), turn);
        canvas.DrawCircle(0, 0, 100, Brush.Line(Mint.Dark, 32));
        // Narrower than the dark ring beneath, 23 against 32, so 4.5 of outline remains inside and
        // outside.
        canvas.DrawCircle(0, 0, 100, Brush.Line(Mint.Base, 23));
        canvas.DrawCircle(0, 0, 94, Brush.Line(Mint.Light, 7));
        canvas.Puffs(Sun, (0, 0, 24));
    }

    /// <summary>The mascot in a paper hat, with a cone of its own.</summary>
    static void Vendor(SKCanvas canvas, SKRect body)
    {
        canvas.Part(124, 180, 220, Balls.Face, turn: -6);
        // The hat follows the face so that its brim lies over the forehead, and it is tilted more
        // than the head, -12 against -6.
        canvas.At(110, 104, () => canvas.Inked(Svg("M-78 0L-62-66Q0-44 66-72L80 0Q0-18-78 0Z"), Plaster,
            () => canvas.DrawPath(Svg("M-80-16Q0-34 80-16"), Brush.Line(Mint.Base, 12))), turn: -12);
        canvas.At(236, 210, () => Cone(canvas, s_vanilla), turn: 14, scale: .3f);
    }
}
