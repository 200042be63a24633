/*
 * Paints two backdrops and the sprites that go with them. Beach.Paint does the first backdrop and
 * Lagoon the second, where Kelp adds the plants; small sprites are lambdas in the list, larger
 * ones have their own method. Most sprite painters take positions from the body rectangle, while
 * the lagoon uses fixed coordinates around x = 0. Painting goes from back to front, so the order
 * of calls matters throughout.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Scenery.Backdrop;

namespace Art.Features;

/// <summary>The menu's beach, the toys that stand on it, and the lagoon behind its other pages.</summary>
sealed class Menu : FeatureArt
{
    protected override IEnumerable<Picture> Backdrops() => [Whole("beach", .75f, Beach.Paint), Whole("lagoon", .5f, Lagoon)];

    /// <summary>
    /// Stamp is given the middle of the space and Prop the middle of its bottom edge. The column
    /// end is a 270 high shape in a 120 high picture, so its lower corners fall outside and only
    /// the rounded top shows.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("table", 500, 440, Table),
        new("cannon", 410, 380, (canvas, body) =>
        {
            canvas.GroundShadow(body.MidX - 10, body.Bottom - 36, 420);
            canvas.At(body.MidX, body.MidY - 10, () => Cannon.FromTheSide(canvas), scale: 4.1f);
        }),
        new("parasol", 260, 260, (canvas, body) => canvas.Stamp("umbrella-on-ground", body.MidX, body.MidY, body.Width)),
        new("crab", 110, 110, (canvas, body) => canvas.Prop("crab", body.MidX, body.Bottom, body.Width)),
        Icon.Make("pumpkin", Rounds.Pumpkin),
        Icon.Make("balls", Balls.Pile),
        new("cloud", 360, 190, (canvas, body) => canvas.Cloud(body.MidX, 106, 240)),
        new("boat", 140, 120, Boat),
        new("gull", 64, 24, Gull),
        new("arrow", 130, 160, Arrow),
        new("column-end", 200, 120, (canvas, body) => canvas.Round(
            new SKRect(0, 0, body.Right, 270), 100, Brush.Fall(body, PillFoot, PillFoot.WithAlpha(220), PillFoot.WithAlpha(0)))),
    ];

    static void Lagoon(SKCanvas canvas)
    {
        canvas.DrawRect(View, Brush.Fall(View, Rgb(0x49CBF2), Rgb(0x2398E2), Rgb(0x1C6CC4)));
        for (int i = -6; i <= 6; i++)
        {
            // Adding 6 keeps the remainder from going negative, so the widths cycle through 50, 80
            // and 110. At i = 1 the beam is 80 wide at x = 270 and spreads to 240 at x = 351.
            float x = i * 270, width = 50 + (i + 6) % 3 * 30;
            using var beam = Shapes.Polygon(new(x, 0), new(x + width, 0), new(x * 1.3f + width * 3, 1500), new(x * 1.3f, 1500));
            // The fade is over at 1400, before the beam's cut end at 1500 could show.
            canvas.DrawPath(beam, Brush.Fall(0, 1400, White.WithAlpha(50), White.WithAlpha(0)));
        }

        canvas.Hills(Band(1330, 1720), 210, 1, Rgb(0x2B8AD6), Rgb(0x1D6FC4));
        using var floor = Landscape.Below(View, x => 1620 + 34 * Landscape.Wave(x, 240, 3));
        canvas.DrawPath(floor, Brush.Fall(1580, 1920, Rgb(0xBFE3D0), Rgb(0x6FB4C8)));
        // A bubble takes three draws and the kelp heights go on in the same sequence, so a change
        // in the number of bubbles also changes the kelp.
        var random = new Random(4);
        for (int i = 0; i < 90; i++)
        {
            float x = View.Left + random.NextSingle() * View.Width, y = random.Next(1560), radius = random.Next(6, 22);
            canvas.DrawCircle(x, y, radius, Brush.Fill(White.WithAlpha(26)));
            canvas.DrawCircle(x, y, radius, Brush.Line(White.WithAlpha(70), 3));
        }

        foreach (int x in new[] { -1620, -1530, -1050, -720, 700, 1130, 1210, 1640 }) Kelp(canvas, x, random.Next(320, 620));

        // In a wide window the shop's offers cover the middle, up to 1400 on both sides; its coins reach to 930.
        canvas.Prop("coral", -1400, 1700, 330);
        canvas.Prop("octopus", -1100, 1690, 190);
        canvas.Prop("coral", 1430, 1690, 280);
        canvas.Prop("spiral-shell", 1050, 1690, 130);
        foreach (var (name, x, y, size) in new[]
        {
            ("tropical-fish", -1190, 1160, 170), ("tropical-fish", -1020, 1270, 110), ("jellyfish", -1550, 560, 220),
            ("dolphin", 1555, 480, 260), ("blowfish", 1300, 1190, 160), ("fish", 1560, 900, 130),
        })
        {
            canvas.Stamp(name, x, y, size);
        }
    }

    static void Kelp(SKCanvas canvas, float x, float height)
    {
        using var stem = new SKPathBuilder();
        stem.MoveTo(x, 1680);
        // The first point repeats the foot, as the sine of 0 is 0. The stem then sways 22 to both
        // sides, with a full wave about every 314 upwards.
        for (float y = 0; y < height; y += 10) stem.LineTo(x + 22 * MathF.Sin(y / 50), 1680 - y);
        canvas.DrawPath(stem.Detach(), Brush.Fall(1680 - height, 1680, Mint.Light, Mint.Base, Mint.Deep).AsLine(36));
    }

    static void Table(SKCanvas canvas, SKRect body)
    {
        var wood = BeachProps.Wood;
        // The table top is the reference line for the rest: 440 - 140 = 300.
        float x = body.MidX, top = body.Bottom - 140;
        canvas.GroundShadow(x, body.Bottom - 4, 520);
        foreach (int side in new[] { -1, 1 })
        {
            var leg = Shapes.Box(x + side * 176 - 20, top + 14, 40, 122);
            canvas.Round(leg.Grow(4), 15, Brush.Fill(wood.Dark));
            canvas.Round(leg, 12, Solids.Shade(leg.Left, leg.Right, wood));
            canvas.Round(leg, 12, Brush.Fall(leg.Top, leg.Top + 70, wood.Dark.WithAlpha(170), wood.Dark.WithAlpha(0)));
        }

        using var board = Shapes.Polygon(new(x - 206, top - 52), new(x + 206, top - 52), new(x + 240, top), new(x - 240, top));
        canvas.DrawPath(board, Brush.Line(wood.Dark, 10));
        canvas.DrawPath(board, Brush.Fall(top - 52, top, Mix(wood.Light, wood.Base, .4f), wood.Light));
        Slab.Draw(canvas, Shapes.Box(x - 244, top, 488, 36), 15, wood, 8, shadow: false);

        canvas.Part(x - 170, top - 76, 124, Rounds.Jar);
        canvas.Part(x + 168, top - 76, 124, Rounds.Can);
        canvas.Part(x - 57, top - 70, 124, toy => Blocks.Colour(toy, Mint));
        canvas.Part(x + 57, top - 70, 124, toy => Blocks.Colour(toy, Sun));
        // The plank spans y 136 to 176. It comes after the lower toys and before the upper ones,
        // which therefore seem to stand on it.
        var plank = Shapes.Around(x, top - 144, 270, 40);
        Solids.Block(canvas, plank, wood, 12);
        canvas.DrawLine(plank.Left + 26, plank.MidY, plank.Right - 70, plank.MidY, Brush.Line(wood.Deep.WithAlpha(140), 3));
        canvas.DrawLine(plank.Left + 80, plank.MidY + 9, plank.Right - 24, plank.MidY + 9, Brush.Line(wood.Deep.WithAlpha(140), 3));
        canvas.Part(x - 56, top - 214, 120, Blocks.Ice);
        canvas.Part(x + 56, top - 214, 120, toy => Blocks.Colour(toy, Pink));
    }

    static void Boat(SKCanvas canvas, SKRect body) => canvas.Stamp("sailboat", body.MidX, body.Bottom - 38, 140);

    static void Gull(SKCanvas canvas, SKRect body)
    {
        using var wings = new SKPathBuilder();
        wings.MoveTo(0, 12);
        // The control points 20 and 44 mirror each other around 32, half of the 64 width, and must
        // change with it. The curve peaks near y = 6, so the 6 wide line stays in the picture.
        wings.QuadTo(20, -4, body.MidX, body.Bottom);
        wings.QuadTo(44, -4, body.Right, 12);
        canvas.DrawPath(wings.Detach(), Brush.Line(White, 6));
    }

    static void Arrow(SKCanvas canvas, SKRect body)
    {
        using var arrow = Shapes.Polygon(
            new(65, 0), new(130, 80), new(94, 80), new(94, 160), new(36, 160), new(36, 80), new(0, 80));
        // Widest first: the 24 line leaves 6.5 of white around the 11 one, which leaves 5.5 of
        // dark around the fill.
        canvas.DrawPath(arrow, Brush.Line(White, 24).Rounded(14));
        canvas.DrawPath(arrow, Brush.Line(Sun.Dark, 11).Rounded(14));
        canvas.DrawPath(arrow, Brush.Fall(body, Sun.Light, Sun.Base, Sun.Deep).Rounded(14));
    }
}
