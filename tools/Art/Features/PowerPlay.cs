using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Sound;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Boardwalk Buggies: toy cars on the planks by the sea, under a chequered arch.</summary>
sealed partial class PowerPlay : FeatureArt
{
    static readonly Tone[] s_paints = [Mint, Coral, Blue, Grape, Pink];
    static readonly Tone s_ownCard = new("own", 0xD9FFF3, 0x8FEFD6, 0x35C3AA, 0x128C83);
    static readonly Tone s_card = new("card", 0xFFFFFF, 0xFFF4DC, 0xE8D3A8, 0xB0642A);

    protected override string[] MenuSprites =>
    [
        "buggy", "point", "postcard", "paddock", "stall", "own-stall", "stall-end", "own-stall-end", "wheel", "fox",
        .. s_paints.Select(static paint => $"buggy-{paint.Name}"),
    ];

    protected override IEnumerable<Picture> Backdrops() =>
        [Seascape.Noon.Paint("promenade", new(-1050, 260), 1240, Sky, Promenade)];

    protected override IEnumerable<Picture> Sprites()
    {
        LoadEmoji();
        return
        [
            new("arch", 1080, 560, (canvas, _) => Arch(canvas)),
            new("postcard", 804, 420, (canvas, body) => Postcard(canvas, body, hasRacers: true)),
            new("paddock", 804, 500, (canvas, body) => Postcard(canvas, body, hasRacers: false)),
            new("pit", 804, 210, Pit),
            new("emblem", 720, 440, Emblem),
            new("lane", 900, 164, Lane),
            new("card", 250, 164, (canvas, body) => Slab.Draw(canvas, body, 30, s_card, 8, 4)),
            new("own-card", 250, 164, (canvas, body) => Slab.Draw(canvas, body, 30, s_ownCard, 8, 4)),
            new("stall", 144, 340, (canvas, body) => Slab.Draw(canvas, body, 28, s_card, 8, 4)),
            new("own-stall", 144, 340, (canvas, body) => Slab.Draw(canvas, body, 28, s_ownCard, 8, 4)),
            EndStall("stall-end", s_card), EndStall("own-stall-end", s_ownCard),
            new("wheel", 76, 76, (canvas, _) => Wheel(canvas, 38, 38)) { Scale = 2 },
            .. s_paints.Select(static paint =>
                new Picture($"buggy-{paint.Name}", 260, 150, (canvas, _) => Body(canvas, paint)) { Scale = 2 }),
            .. new[] { "fox", "penguin", "panda" }.Select(static face =>
                new Picture(face, 110, 110, (canvas, _) => canvas.Stamp(face, 55, 55, 110)) { Scale = 2 }),
            Icon.Make("point", canvas => Flag(canvas, -30, 46, 4, .52f)),
            Icon.Make("buggy", canvas => Racer(canvas, 0, 38, .39f, Coral, "fox")),
        ];
    }

    /// <summary>A stall at the row's end: its right half is rounder than its left.</summary>
    static Picture EndStall(string name, Tone tone) => new(name, 144, 340, (canvas, body) =>
    {
        foreach (var (side, radius) in new[] { (-1, 28), (1, 68) })
        {
            canvas.Save();
            canvas.ClipRect(Shapes.Around(body.MidX + side * body.Width, body.MidY, body.Width * 2, body.Height * 2));
            Slab.Draw(canvas, body, radius, tone, 8, 4);
            canvas.Restore();
        }
    });

    /// <summary>A toy engine that revs twice.</summary>
    protected override void WriteSounds()
    {
        var synth = new Synth(.9);
        foreach (var (at, fade) in new[] { (0, .35), (.2, .9) })
        {
            for (int partial = 1; partial <= 8; partial++) synth.Tone(at, 70 * partial, 165 * partial, .16, fade, 1 / Math.Sqrt(partial));
            synth.Noise(at, 700, fade, .5);
        }

        WriteEffect("rev", synth, -10);
    }

    static void LoadEmoji() => Emoji.Load("fox", "penguin", "panda", "trophy", "sailboat", "umbrella-on-ground",
        "fuel-pump", "toolbox");

    static void Sky(SKCanvas canvas)
    {
        LoadEmoji();
        Seaside.Clouds(canvas, (-1350, 480, 1.7f), (-760, 170, 1.2f), (60, 230, .9f), (820, 330, 1.6f), (1420, 150, 1.3f));
    }

    static void Promenade(SKCanvas canvas)
    {
        canvas.At(960, 1080, () => BigWheel.OnPier(canvas));
        canvas.Stamp("sailboat", -900, 1060, 170);
        canvas.At(-1520, 1440, () => BeachProps.Palm(canvas, 120));
        canvas.At(-1080, 1420, () => BeachProps.Cabin(canvas, Mint), scale: .8f);
        canvas.Prop("umbrella-on-ground", 860, 1420, 300);
        canvas.At(1560, 1440, () => BeachProps.Palm(canvas, -90), scale: .9f);
        Railing(canvas, -1740, 1740, 1500, 1.5f);
        Planks(canvas, new SKRect(-1740, 1500, 1740, 1930), 120);
        Racer(canvas, -1230, 1800, 1.7f, Blue, "penguin");
        Racer(canvas, 1130, 1780, 1.6f, Pink, "panda");
    }

    static void Arch(SKCanvas canvas)
    {
        canvas.DrawRect(new SKRect(50, 330, 1030, 420), Brush.Fall(330, 420, Rgb(0x6FE0EE), Rgb(0x2CB4E6)));
        Railing(canvas, 50, 1030, 400, 1);
        Planks(canvas, new SKRect(40, 400, 1040, 560), 62);
        foreach (int side in new[] { -1, 1 })
        {
            Pole(canvas, 540 + side * 496, 176, 560);
            Bunting(canvas, new(540 + side * 496, 196), new(540 + side * 290, 128), 26, 4);
            Pole(canvas, 540 + side * 290, 56, 420);
        }

        var banner = Shapes.Around(540, 116, 540, 90);
        canvas.Round(banner.Grow(6), 20, Brush.Fill(Ink));
        canvas.Within(banner, 14, () => Chequer(canvas, banner, 30));
        var lights = Shapes.Around(540, 116, 250, 104);
        Slab.Draw(canvas, lights, 44, Mint, 8);
        foreach (var (index, tone) in new[] { Coral, Sun, Green }.Index())
        {
            float x = 464 + index * 76;
            canvas.DrawCircle(x, 112, 33, Brush.Fill(Mint.Dark));
            canvas.DrawCircle(
                x, 112, 28, Brush.Radial(x - 8, 102, 40, [White, tone.Light, tone.Base, tone.Deep], [0, .25f, .6f, 1]));
        }
    }

    static void Postcard(SKCanvas canvas, SKRect body, bool hasRacers) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 200, Seaside.Noon);
        Seaside.Cloud(canvas, 150, 130, .6f);
        Seaside.Cloud(canvas, 600, 140, .5f);
        Seaside.Sea(canvas, body, 190);
        Railing(canvas, -10, 814, 264, .9f);
        Planks(canvas, new SKRect(-20, 264, 824, body.Bottom + 4), 56);
        Bunting(canvas, new(-10, 6), new(402, 14), 36, 7);
        Bunting(canvas, new(402, 14), new(814, 6), 36, 7);
        if (!hasRacers) return;
        Chequer(canvas, new SKRect(700, 264, 752, body.Bottom), 26);
        Flag(canvas, 690, 270, 2, .95f);
        Racer(canvas, 110, 326, .8f, Blue, "penguin");
        Racer(canvas, 290, 362, .92f, Coral, "panda");
        Racer(canvas, 540, 384, 1.16f, Mint, "fox");
    });

    /// <summary>Leaves its middle free for the parked buggy.</summary>
    static void Pit(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        canvas.DrawRect(body, Brush.Fall(body, Mint.Light, White));
        Chequer(canvas, body with { Top = 108, Bottom = 140 }, 16);
        Planks(canvas, new SKRect(-20, 140, 824, body.Bottom + 4), 56);
        canvas.Prop("fuel-pump", 190, 188, 160);
        canvas.Prop("toolbox", 72, 194, 84);
        canvas.Stamp("penguin", 606, 128, 124);
        foreach (var (x, y) in new[] { (664, 160), (740, 160), (702, 96) }) Wheel(canvas, x, y);
    });

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        canvas.At(body.MidX, 0, () =>
        {
            Flag(canvas, 60, 330, 24, 1.6f);
            canvas.Mirrored(() => Flag(canvas, 60, 330, 24, 1.6f));
        });
        Racer(canvas, body.MidX, 380, 1.7f, Mint, "fox");
    }

    static void Lane(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, body, 30, Seaside.Wood, 8, 4);
        var deck = body with { Bottom = body.Bottom - 8 };
        canvas.Within(deck, 30, () =>
        {
            Planks(canvas, deck, 48);
            canvas.DrawRect(deck with { Left = 762 }, Brush.Fall(deck, White, SheetLow));
            Chequer(canvas, deck with { Left = 723, Right = 762 }, 19.5f);
        });
    }
}
