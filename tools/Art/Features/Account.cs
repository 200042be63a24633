/*
 * Paints the pictures for saving progress: four wide beach scenes, and loose figures to go with
 * them. Scene lays the sky, then hands over to a method that paints from back to front, so the
 * order of calls decides what hides what. Dawn and Evening share Beach, and Rider and Rain share
 * Puff, which each calls last to cover the lower parts of what it carries. Positions are plain
 * numbers for the sizes given in Sprites, so a new size means moving the contents too.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Saving progress: the mascot rides a cloud from one island to the next, and takes its treasures along.</summary>
sealed class Account : FeatureArt
{
    /// <summary>
    /// Where the sky ends in each scene, and where the sea begins in all but Cabins.
    /// </summary>
    const float Horizon = 280;

    protected override IEnumerable<Picture> Sprites() =>
    [
        Scene("islands", Seaside.Noon, Islands),
        Scene("dawn", Seaside.Dawn, Dawn),
        Scene("evening", Seaside.Evening, Evening),
        Scene("cabins", Seaside.Noon, Cabins),
        new("rider", 400, 320, (canvas, _) => Rider(canvas)),
        new("rain", 400, 320, (canvas, _) => Rain(canvas)),
        new("waver", 300, 240, (canvas, _) =>
        {
            canvas.Part(130, 130, 210, Balls.Face, turn: -8);
            canvas.Part(240, 80, 110, hand => Emoji.Draw(hand, "waving-hand"), turn: 20);
        }),
        new("round-trip", 340, 340, RoundTrip),
        .. Emoji.All(1, "key", "warning"),
    ];

    static Picture Scene(string name, SKColor[] sky, Action<SKCanvas, SKRect> draw) =>
        new(name, 804, 400, (canvas, body) => Seaside.Framed(canvas, body, () =>
        {
            Seaside.Sky(canvas, body, Horizon, sky);
            draw(canvas, body);
        }));

    static void Islands(SKCanvas canvas, SKRect body)
    {
        Seaside.Cloud(canvas, 120, 70, .8f);
        Seaside.Cloud(canvas, 700, 90, .65f);
        Seaside.Sea(canvas, body, Horizon);
        Island(canvas, 110, "laptop", palmAt: -62);
        Island(canvas, 694, "mobile-phone", palmAt: 62);
        var dots = Brush.Line(White, 11);
        // Dashes only .1 long with gaps of 22 make a row of marks, one every 22.1 units along the
        // way.
        dots.PathEffect = SKPathEffect.CreateDash([.1f, 22], 0);
        // Two mirrored halves that rise from the islands and stop at 250 and 554, which leaves 304
        // units open in the middle.
        using var way = Svg("M140 236Q160 160 250 160M664 236Q644 160 554 160");
        canvas.DrawPath(way, dots);
    }

    /// <summary>
    /// The sign of palmAt picks the palm's side, and the device moves a third as far the other way.
    /// With x 110 and palmAt -62, the palm stands at 48 and the device at about 131.
    /// </summary>
    static void Island(SKCanvas canvas, float x, string device, float palmAt)
    {
        // Larger than the sand drawn over it, so that a pale edge of surf remains all around.
        canvas.DrawOval(x, 362, 140, 40, Brush.Fill(White.WithAlpha(210)));
        canvas.DrawOval(x, 354, 126, 36, Brush.Fall(318, 390, Rgb(0xFFEDB8), Rgb(0xF8C26C)));
        canvas.Part(x + palmAt, 262, 160, palm => Emoji.Draw(palm, "palm-tree"));
        Seaside.Shadow(canvas, x - palmAt / 3, 358, 110);
        canvas.Part(x - palmAt / 3, 304, 116, thing => Emoji.Draw(thing, device));
    }

    /// <summary>An untouched beach.</summary>
    static void Dawn(SKCanvas canvas, SKRect body)
    {
        Seaside.Sun(canvas, 650, 250, 70);
        Seaside.Cloud(canvas, 150, 80, .9f);
        Beach(canvas, body);
        canvas.Part(96, 250, 240, palm => Emoji.Draw(palm, "palm-tree"));
        canvas.Part(600, 334, 100, sprout => Emoji.Draw(sprout, "seedling"));
        canvas.Part(716, 344, 84, chick => Emoji.Draw(chick, "hatching-chick"));
        canvas.Part(220, 360, 56, shell => Emoji.Draw(shell, "spiral-shell"), turn: 20);
        // Only a shadow is drawn here, at the same place and of the same size as in Evening.
        Seaside.Shadow(canvas, 400, 362, 200);
    }

    static void Evening(SKCanvas canvas, SKRect body)
    {
        Seaside.Sun(canvas, 160, 266, 76);
        Seaside.Cloud(canvas, 660, 80, .8f);
        Beach(canvas, body);
        canvas.Part(250, 250, 90, boat => Emoji.Draw(boat, "sailboat"));
        canvas.Part(690, 280, 200, umbrella => Emoji.Draw(umbrella, "umbrella-on-ground"));
        canvas.Part(100, 358, 70, crab => Emoji.Draw(crab, "crab"));
        Seaside.Shadow(canvas, 400, 362, 200);
    }

    /// <summary>One cabin for each account that a tester can sign in to.</summary>
    static void Cabins(SKCanvas canvas, SKRect body)
    {
        Seaside.Cloud(canvas, 270, 60, .7f);
        Seaside.Cloud(canvas, 540, 90, .55f);
        // Higher than the Horizon to which Scene has drawn the sky, so the sea must come after the
        // sky to cover its lowest part.
        Seaside.Sea(canvas, body, 190);
        Seaside.Sand(canvas, body, 250);
        foreach (var (offset, tone) in new[] { (-256, Sun), (0, Coral), (256, Grape) })
            canvas.At(body.MidX + offset, 290, () => BeachProps.Cabin(canvas, tone), scale: .8f);
    }

    /// <summary>
    /// Covers what was drawn low in the sky, so sun and clouds go before this call, and whatever
    /// stands on the sand goes after it.
    /// </summary>
    static void Beach(SKCanvas canvas, SKRect body)
    {
        Seaside.Sea(canvas, body, Horizon);
        Seaside.Sand(canvas, body, 326);
    }

    static void Rider(SKCanvas canvas)
    {
        canvas.Part(76, 160, 130, Coins.Pile, turn: -10);
        canvas.Part(334, 146, 116, cup => Emoji.Draw(cup, "trophy"), turn: 14);
        canvas.Part(200, 120, 200, Balls.Face, turn: -6);
        Puff(canvas, 246, White, Rgb(0xCFE4FF), Rgb(0x7FB2EE));
    }

    static void Rain(SKCanvas canvas)
    {
        // Drops start behind the cloud: their upper ends reach about 197, while the cloud drawn
        // last hangs down to about 209.
        foreach (var (x, y) in new[] { (100, 226), (165, 262), (235, 232), (300, 264) })
            canvas.Part(x, y, 58, drop => Emoji.Draw(drop, "droplet"));
        canvas.Part(270, 76, 140, sun => Emoji.Draw(sun, "sun"));
        Puff(canvas, 140, White, Grey.Base, Grey.Deep);
    }

    /// <summary>A thick cloud with a rim, 370 across.</summary>
    static void Puff(SKCanvas canvas, float y, SKColor top, SKColor foot, SKColor rim)
    {
        (float X, float Y, float Radius)[] puffs = [(66, 12, 46), (130, 0, 56), (204, 4, 60), (274, 0, 54), (334, 12, 46)];
        // All rims come before all fills; one pass would leave rims inside the cloud where balls
        // overlap. The outermost circles reach from 66 - 51 = 15 to 334 + 51 = 385.
        foreach (var puff in puffs) canvas.DrawCircle(puff.X, y + puff.Y, puff.Radius + 5, Brush.Fill(rim));
        foreach (var puff in puffs) canvas.DrawCircle(puff.X, y + puff.Y, puff.Radius, Brush.Fall(y - 60, y + 64, top, top, foot));
    }

    /// <summary>Two arrows that chase each other.</summary>
    static void RoundTrip(SKCanvas canvas, SKRect body)
    {
        // Points down from where the arc ends: starting at -135 and sweeping 135, it stops at 128,
        // 0 on its way down.
        using var head = Shapes.Polygon(new(98, 0), new(158, 0), new(128, 42));
        // Both arrows are finished in dark before any light, so no outline crosses a light part.
        // Lines of 36 and then 26 leave a rim of 5 on each side.
        foreach (var (colour, width) in new[] { (Green.Dark, 16f), (Green.Light, 6f) })
        {
            foreach (int turn in new[] { 0, 180 })
            {
                canvas.At(body.MidX, body.MidY, () =>
                {
                    canvas.DrawArc(Shapes.Around(0, 0, 256, 256), -135, 135, false, Brush.Line(colour, 20 + width));
                    canvas.DrawPath(head, Brush.Fill(colour).Rounded(width));
                }, turn);
            }
        }
    }
}
