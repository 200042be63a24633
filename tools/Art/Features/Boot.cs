using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Toys;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>The game's logo, a sprite for each letter, and the shot that the first picture shows below it.</summary>
sealed class Boot : FeatureArt
{
    protected override IEnumerable<Picture> Backdrops() => [Seascape.Noon.Paint("beach", new(0, 520), 1270, Clouds, Shore)];

    protected override IEnumerable<Picture> Sprites() =>
    [
        Letter("t", "T", Sun), Letter("p1", "P", Green), Letter("p2", "P", Grape), Letter("l", "L", Pink), Letter("e", "E", Mint),
        new("o", 220, 220, (canvas, body) =>
        {
            canvas.DrawCircle(body.MidX, body.MidY + 16, 122, Brush.Fill(Blue.Dark));
            canvas.DrawCircle(body.MidX, body.MidY, 122, Brush.Fill(Blue.Dark));
            canvas.DrawCircle(body.MidX, body.MidY, 114, Brush.Fill(White));
            canvas.At(body.MidX, body.MidY, () => Balls.Face(canvas), scale: 2.12f);
        }),
        new("sign", 700, 200, Sign),
        new("palm", 560, 860, (canvas, body) => canvas.At(170, body.Bottom, () => BeachProps.Palm(canvas, 130))),
        new("cannon", 430, 400, (canvas, body) =>
        {
            canvas.GroundShadow(body.MidX - 10, body.Bottom - 38, 440);
            canvas.At(body.MidX, body.MidY - 10, () => Cannon.FromTheSide(canvas), scale: 4.3f);
        }),
        new("shot", 430, 330, Shot),
        new("table", 460, 400, Table),

        // Others show them, too. But the game's first picture would wait for their atlases, the largest ones.
        new("rays", 400, 400, (canvas, body) => Ui.Basics.Rays(canvas, body, 14)),
        Icon.Make("can", Rounds.Can),
        Icon.Make("box", box => Blocks.Colour(box, Pink)),
    ];

    static void Clouds(SKCanvas canvas)
    {
        foreach (var (x, y, size) in new[] { (-1350, 300, 330), (-760, 640, 220), (-400, 130, 200), (430, 880, 150) })
            canvas.Cloud(x, y, size, 235);
        canvas.Cloud(860, 260, 280, 235);
        canvas.Cloud(1450, 700, 260, 220);
    }

    static void Shore(SKCanvas canvas)
    {
        canvas.At(-1280, 1480, () => BeachProps.Cabin(canvas, Coral), scale: 1.1f);
        canvas.At(-980, 1450, () => BeachProps.Cabin(canvas, Blue));
        canvas.At(1080, 1720, () => BeachProps.Sandcastle(canvas));
        canvas.At(1450, 1560, () => BeachProps.Surfboard(canvas, Grape), turn: 8);
        canvas.Prop("turtle", -1050, 1790, 190);
    }

    /// <summary>A thick toy letter with a white rim and a dark edge that stands on its own depth.</summary>
    static Picture Letter(string name, string letter, Tone tone) => new(name, 180, 220, (canvas, body) =>
    {
        using var glyph = Lettering.Display(letter, body.MidX, body.MidY, 300);
        for (float depth = 18; depth >= 0; depth -= 3) canvas.At(0, depth, () => canvas.DrawPath(glyph, Brush.Line(Blue.Dark, 66)));
        canvas.DrawPath(glyph, Brush.Line(White, 50));
        canvas.DrawPath(glyph, Brush.Line(tone.Dark, 26));
        canvas.DrawPath(glyph, Brush.Fall(body, tone.Base, tone.Deep).Rounded(16));
        canvas.At(0, -6, () => canvas.DrawPath(glyph, Brush.Fall(body, tone.Light, tone.Base).Rounded(7)));
        canvas.At(-2, -7, () => canvas.DrawPath(glyph, Brush.Fall(0, body.MidY - 10, White.WithAlpha(200), White.WithAlpha(0))));
    });

    static void Sign(SKCanvas canvas, SKRect body)
    {
        var wood = BeachProps.Wood;
        canvas.Round(body.Grow(20).Lower(14), 64, Brush.Fill(Blue.Dark));
        canvas.Round(body.Grow(20), 64, Brush.Fill(Blue.Dark));
        canvas.Round(body.Grow(13), 58, Brush.Fill(White));
        Slab.Draw(canvas, body, 46, wood, 16, shadow: false);
        foreach (var (from, to, y) in new[] { (30, 260, 58), (420, 670, 50), (60, 330, 140), (470, 650, 132) })
            canvas.DrawLine(from, y, to, y, Brush.Line(wood.Deep.WithAlpha(90), 5));
        canvas.Title("BEACH", body.MidX, body.MidY - 14, 176, wood.Dark);
        canvas.At(body.Right - 10, body.Bottom - 16, () => BeachProps.Starfish(canvas, Coral), turn: 14, scale: 1.25f);
        canvas.Part(12, 22, 130, flower => Emoji.Draw(flower, "hibiscus"), turn: -14);
    }

    /// <summary>A ball on its way to the upper right, with the smoke that it came from.</summary>
    static void Shot(SKCanvas canvas, SKRect body)
    {
        using var trail = Svg("M20 300 Q130 70 350 14 L380 136 Q170 150 20 300 Z");
        canvas.DrawPath(trail, Brush.Slope(new(20, 300), new(340, 70), [White.WithAlpha(40), White, Sun.Light]));
        foreach (var (x, y, radius) in new[] { (8, 250, 38), (84, 318, 34), (60, 262, 46), (108, 250, 24), (40, 196, 20) })
            canvas.DrawCircle(x, y, radius, Brush.Fall(y - radius, y + radius, White, White, Rgb(0xD3E6F8)));
        canvas.Part(360, 76, 136, Balls.Ball, turn: -24);
    }

    static void Table(SKCanvas canvas, SKRect body)
    {
        float x = body.MidX, top = body.Bottom - 160;
        canvas.At(x, top, () => Seaside.Table(canvas, 0, 0, 220, 76), scale: 2);
        canvas.Part(x - 140, top - 62, 130, Rounds.Jar, turn: -6);
        canvas.Part(x - 12, top - 58, 130, toy => Blocks.Colour(toy, Mint));
        canvas.Part(x + 118, top - 58, 130, toy => Blocks.Colour(toy, Sun));
        canvas.Part(x + 64, top - 186, 128, Blocks.Ice, turn: 14);
    }
}
