using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>A small scene for each kind of toy, table and machine that shows what it does, and the beach it stands on.</summary>
sealed partial class Introductions : FeatureArt
{
    const float Size = 512, Span = 116;

    protected override IEnumerable<Picture> Sprites() => [new("stage", 800, 560, Stage)];

    /// <summary>Each scene is a texture of its own, since only one is shown at a time.</summary>
    protected override IEnumerable<Picture> Backdrops() =>
        new (string Name, Action<SKCanvas> Draw)[]
        {
            ("can", Cans), ("color-box", ColorBoxes), ("box", Boxes), ("wooden-box", WoodenBoxes), ("jam-jar", Jar),
            ("column", Columns), ("tnt", Tnt), ("stone", Stone), ("wood", Logs), ("ice", Ice), ("pumpkin", Pumpkin),
            ("bouncer", Bouncer), ("pinata", HitPinata), ("piggy-box", Piggy), ("magnets", Magnets), ("wormhole", Wormhole),
            ("table-moving-horizontal", SlidingTable), ("table-moving-vertical", LiftingTable), ("table-rotating", TurningTable),
            ("multi-stage", Wagons), ("propeller", Propeller), ("hammer", Hammer), ("rope", Rope),
            ("wrecking-ball", WreckingBall),
        }.Select(scene => new Picture($"pictures/{scene.Name}", Size, Size,
            (canvas, body) => canvas.At(body.MidX, body.MidY, () => scene.Draw(canvas), scale: Size / Span)));

    static void Cans(SKCanvas c)
    {
        Table(c);
        Toys(c, 38, Rounds.Can, (-17, 15), (17, 15));
        c.Part(9, -23, 38, Rounds.Can, 18);
        Shot(c, -27, -22, 20);
    }

    static void ColorBoxes(SKCanvas c)
    {
        Table(c);
        c.Part(-18, 15, 37, b => Blocks.Colour(b, Palette.Blue));
        c.Part(18, 15, 37, b => Blocks.Colour(b, Palette.Sun));
        c.Part(9, -24, 37, b => Blocks.Colour(b, Palette.Mint), 16);
        Shot(c, -28, -22, 20);
    }

    static void Boxes(SKCanvas c)
    {
        Table(c);
        Toys(c, 40, Blocks.Box, (-14, 14));
        c.Part(20, -22, 42, Blocks.Box, 26);
        Shot(c, -18, -26, 10);
    }

    static void WoodenBoxes(SKCanvas c)
    {
        Table(c);
        Toys(c, 42, Blocks.Wood, (-21, 16), (21, 16), (0, -16));
    }

    static void Jar(SKCanvas c)
    {
        Table(c);
        c.Part(4, 0, 68, Rounds.Jar);
        Bits(c, Palette.Grape, (38, -22, 5), (45, -8, 3.4f), (33, -36, 3), (-33, 6, 3.6f));
        Shot(c, -33, -22, 24);
    }

    static void Columns(SKCanvas c)
    {
        Table(c);
        Toys(c, 58, Blocks.Column, (-22, 4), (22, 4));
        c.Part(0, -28, 100, b => Solids.Block(b, Shapes.Around(0, 0, 84, 9), Seaside.Wood, 3.5f, .35f));
        c.Part(0, -42, 20, b => Blocks.Colour(b, Palette.Coral));
    }

    static void Tnt(SKCanvas c)
    {
        Burst(c, 0, -6, 50);
        Table(c);
        c.Part(0, 0, 68, Rounds.Tnt);
        c.Part(-40, -28, 22, Rounds.Can, -35);
        c.Part(40, -26, 21, b => Blocks.Colour(b, Palette.Blue), 30);
    }

    static void Stone(SKCanvas c)
    {
        Table(c);
        c.Part(8, 3, 62, Blocks.Stone);
        Burst(c, -21, -10, 17);
        Shot(c, -31, -14, 22);
    }

    static void Logs(SKCanvas c)
    {
        Table(c);
        Toys(c, 36, Log, (-17, 16), (17, 16), (0, -13));
        Arrow(c, "M24 -28 Q40 -24 44 -6", 44, -6, 78);
    }

    static void Ice(SKCanvas c)
    {
        Table(c);
        c.Part(2, 3, 62, Blocks.Ice);
        using var crack = Svg("M-24 -12 L-10 -3 L-2 -9 L9 3 L20 1 M-10 -3 L-8 11 L2 19");
        c.DrawPath(crack, Brush.Line(Palette.White, 2));
        foreach (var (x, y, size) in new[] { (33f, -33f, 13f), (44f, -16f, 9f), (14f, -39f, 8f) })
            c.Part(x, y, size, Blocks.Ice, x * 3);
        Shot(c, -31, -22, 28);
    }

    static void Pumpkin(SKCanvas c)
    {
        Table(c);
        c.Part(4, 1, 70, Rounds.Pumpkin);
        Bits(c, Palette.Sun, (38, -28, 4), (46, -14, 3), (26, -38, 2.6f));
        Shot(c, -33, -27, 32);
    }

    static void Bouncer(SKCanvas c)
    {
        Table(c);
        c.Part(14, 2, 64, Rounds.Bouncer);
        Arrow(c, "M-46 18 L-15 -2 L-27 -18", -27, -18, -127);
        c.Part(-39, -35, 22, Balls.Ball);
    }

    static void HitPinata(SKCanvas c)
    {
        c.DrawLine(4, -54, 4, -20, Brush.Line(Seaside.Wood.Deep, 2.6f));
        c.Part(4, -2, 88, Pinata.Draw, 8);
        Bits(c, Palette.Pink, (44, 32, 3), (-38, -34, 2.6f));
        Bits(c, Palette.Mint, (30, 44, 2.6f), (44, -36, 3));
        Shot(c, -30, 36, -35);
    }

    static void Piggy(SKCanvas c)
    {
        Table(c);
        c.Part(0, 5, 58, PiggyBox);
        foreach (var (x, y, size) in new[] { (0f, -36f, 21f), (-30f, -33f, 16f), (31f, -31f, 17f) })
            c.Part(x, y, size, Coins.Coin, x);
    }

    static void Magnets(SKCanvas c)
    {
        Table(c);
        c.Part(-26, 9, 46, b => Rounds.Magnet(b, Palette.Blue), -90);
        c.Part(26, 9, 46, b => Rounds.Magnet(b, Palette.Coral), 90);
        Burst(c, 0, 9, 13);
        Arrow(c, "M-38 -26 H-12", -12, -26, 0);
        Arrow(c, "M38 -26 H12", 12, -26, 180);
    }

    static void Wormhole(SKCanvas c)
    {
        c.Part(4, -2, 100, Rounds.Wormhole);
        Arrow(c, "M-34 24 Q-30 2 -14 -1", -14, -1, -10);
        c.Part(-35, 37, 22, Balls.Ball);
    }

    static void SlidingTable(SKCanvas c)
    {
        LoadedTable(c, 0, 8);
        Arrow(c, "M-16 30 H-42", -42, 30, 180);
        Arrow(c, "M16 30 H42", 42, 30, 0);
    }

    static void LiftingTable(SKCanvas c)
    {
        LoadedTable(c, -10, 12);
        Arrow(c, "M40 -4 V-32", 40, -32, -90);
        Arrow(c, "M40 8 V36", 40, 36, 90);
    }

    static void TurningTable(SKCanvas c)
    {
        LoadedTable(c, 0, 6);
        Arrow(c, "M-44 14 C-48 36 30 40 43 21", 43, 21, -58);
    }

    static void Wagons(SKCanvas c)
    {
        c.Translate(0, 14);
        c.DrawLine(-8, 24, 8, 24, Brush.Line(s_steel.Dark, 3));
        foreach (float x in new[] { -27f, 27f })
        {
            Solids.Block(c, Shapes.Around(x, 22, 46, 10), x < 0 ? Palette.Coral : Palette.Blue, 4, .3f);
            foreach (float wheel in new[] { x - 12, x + 12 }) Hub(c, wheel, 31, 8, Seaside.Wood);
        }

        Toys(c, 22, Rounds.Can, (-36, 7), (-18, 7), (-27, -13));
        Toys(c, 21, b => Blocks.Colour(b, Palette.Sun), (17, 7), (37, 7));
        c.Part(27, -13, 21, b => Blocks.Colour(b, Palette.Mint));
        Arrow(c, "M-22 -36 H18", 18, -36, 0);
    }

    static void Propeller(SKCanvas c)
    {
        for (int i = 0; i < 4; i++)
        {
            var tone = i % 2 == 0 ? Palette.Coral : s_white;
            c.At(0, 0, () => Solids.Block(c, Shapes.Around(25, 0, 44, 16), tone, 7.5f, .25f), turn: 28 + i * 90);
        }

        Hub(c, 0, 0, 11, Palette.Sun);
        Arrow(c, "M32 -33 Q42 -23 45 -8", 45, -8, 80);
        Arrow(c, "M-32 33 Q-42 23 -45 8", -45, 8, -100);
    }

    static void Hammer(SKCanvas c)
    {
        c.At(6, -42, () =>
        {
            Solids.Block(c, Shapes.Around(0, 26, 7, 52), Seaside.Wood, 3, 0);
            Solids.Block(c, Shapes.Around(0, 58, 42, 26), Palette.Coral, 7, .25f);
            foreach (float x in new[] { -21f, 21f }) Solids.Block(c, Shapes.Around(x, 58, 8, 30), Palette.Sun, 3.5f, .4f);
        }, turn: 18);
        Hub(c, 6, -42, 8, s_steel);
        Burst(c, 21, 22, 14);
        c.Part(37, 16, 28, Rounds.Can, 28);
        Arrow(c, "M-44 30 Q-24 46 2 45", 2, 45, -4);
    }

    static void Rope(SKCanvas c)
    {
        Table(c);
        Toys(c, 28, b => Blocks.Colour(b, Palette.Mint), (-28, 19));
        Toys(c, 28, b => Blocks.Colour(b, Palette.Sun), (20, 19));
        Cord(c, "M-24 -8 Q4 2 34 -20", Seaside.Wood);
        c.Part(-26, -7, 28, b => Blocks.Colour(b, Palette.Blue), 12);
        c.Part(37, -22, 28, b => Blocks.Colour(b, Palette.Coral), 32);
        foreach (var (x, y) in new[] { (-13f, -4.6f), (25.5f, -14.5f) }) Hub(c, x, y, 3.4f, Seaside.Wood);
        Shot(c, 6, -36, 14);
    }

    static void WreckingBall(SKCanvas c)
    {
        Table(c);
        Toys(c, 26, b => Blocks.Colour(b, Palette.Blue), (26, 20));
        Burst(c, 13, -4, 17);
        c.Part(32, -8, 26, b => Blocks.Colour(b, Palette.Coral), 22);
        c.Part(40, -35, 22, Rounds.Can, 40);
        Cord(c, "M4 -46 L-10 -6", s_steel);
        Hub(c, 4, -46, 7, Palette.Sun);
        Hub(c, -4.5f, -21, 4.5f, Palette.Sun);
        c.DrawCircle(-11, -2, 20.5f, Brush.Fill(s_iron.Dark));
        c.DrawCircle(-11, -2, 19, Brush.Radial(-17, -9, 28, [s_iron.Light, s_iron.Base, s_iron.Deep]));
        c.At(-18, -11, () => c.DrawOval(0, 0, 5.5f, 3, Brush.Fill(Palette.White.WithAlpha(200))), turn: -38);
        Arrow(c, "M-49 -8 Q-44 12 -31 20", -31, 20, 32);
    }
}
