/*
 * Makes the medals, the league shields and two podium scenes. Sprites names and sizes each picture
 * and hands the canvas to a painter: Medal returns a whole Picture, while Shield, Podium and
 * Winners draw into a body that they are given. Podium puts emoji on its steps through Step,
 * whereas Winners leaves them empty. Both scenes paint from back to front and share Bunting, so a
 * change there shows in both.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Features;

/// <summary>Medals, league shields, and the podium: for the best players, and for animals while there is no connection.</summary>
sealed class Leaderboard : FeatureArt
{
    /// <summary>
    /// Serves the third medal as well as the bronze league, so both change together.
    /// </summary>
    static readonly Tone s_bronze = new("bronze", 0xFFC99A, 0xE08A4B, 0xAD5A2A, 0x632E12);

    /// <summary>
    /// The names become picture names with the prefix league-, so renaming an entry renames its
    /// sprite.
    /// </summary>
    public static readonly (string Name, Tone Tone)[] Leagues =
    [
        ("bronze", s_bronze), ("silver", Grey), ("gold", Sun), ("platinum", Mint),
        ("diamond", Blue), ("master", Grape), ("elite", Coral), ("prestige", Pink),
    ];

    protected override IEnumerable<Picture> Sprites() =>
    [
        Medal("rank-1", Sun), Medal("rank-2", Grey), Medal("rank-3", s_bronze),
        new("rank", 84, 84, (canvas, body) => canvas.DrawOval(body, Brush.Fill(SheetDeep))),
        .. Leagues.Select(league =>
            new Picture($"league-{league.Name}", 76, 86, (canvas, body) => Shield(canvas, body, league.Tone))),
        new("podium", 804, 660, Podium),
        new("winners", 1000, 480, (canvas, body) => Seaside.Framed(canvas, body, () => Winners(canvas, body))),
    ];

    public static Picture Medal(string name, Tone tone) => new(name, 84, 84, (canvas, body) =>
    {
        // The dark line is drawn first and the fill then covers its inner part, which leaves a rim
        // outside.
        using var rosette = Shapes.Star(body.MidX, body.MidY, 50, 41, points: 12);
        canvas.DrawPath(rosette, Brush.Line(tone.Dark, 7).Rounded(6));
        canvas.DrawPath(rosette, Brush.Fall(body, tone.Base, tone.Deep).Rounded(6));
        canvas.DrawOval(body.Grow(-7), Brush.Fall(body, tone.Light, tone.Base));
        // Angles run clockwise from the right, so 200 to 275 is a shine at the upper left, ending
        // just past the top.
        canvas.DrawArc(body.Grow(-12), 200, 75, false, Brush.Line(White.WithAlpha(200), 4));
    });

    static void Shield(SKCanvas canvas, SKRect body, Tone tone)
    {
        // Fixed points for a picture of 76 by 86; a different body would not scale them.
        using var shield = Shapes.Polygon(new(38, 0), new(76, 12), new(72, 62), new(38, 88), new(4, 62), new(0, 12));
        canvas.DrawPath(shield, Brush.Line(tone.Dark, 8).Rounded(10));
        canvas.DrawPath(shield, Brush.Fall(body, tone.Light, tone.Base, tone.Deep).Rounded(10));
        canvas.DrawCircle(body.MidX, 41, 27, Brush.Fill(PillTop));
    }

    static void Podium(SKCanvas canvas, SKRect body) => canvas.Outdoors(body, 380, () =>
    {
        canvas.Glow(body.MidX, 230, 340, Rgb(0xFFF8D0, 230));
        canvas.Cloud(190, 190, 96);
        canvas.Cloud(630, 230, 76);
        canvas.Sea(new SKRect(0, 370, body.Right, 560), Rgb(0x6FE0EE), Rgb(0x2CB4E6));
        canvas.Sand(new SKRect(0, 520, body.Right, 900));
        Bunting(canvas, body);
        canvas.GroundShadow(body.MidX, 616, 700);
        // Steps are 196 wide with centres 196 apart, so they meet edge to edge. The first place
        // comes last because its trophy, at 230, is wider than its step and has to lie over the
        // neighbours.
        Step(canvas, body.MidX - 196, 140, "2", Blue, "crab", 130);
        Step(canvas, body.MidX + 196, 104, "3", Mint, "turtle", 150);
        Step(canvas, body.MidX, 206, "1", Coral, "trophy", 230);
        canvas.At(60, 610, () => BeachProps.Starfish(canvas, Pink), turn: 14, scale: .7f);
    });

    /// <summary>The steps are bare: the game puts the players on them, and their names above the numbers.</summary>
    static void Winners(SKCanvas canvas, SKRect body)
    {
        const float Foot = 456;
        Seaside.Sky(canvas, body, 280, Seaside.Noon);
        canvas.Glow(body.MidX, 170, 300, Rgb(0xFFF8D0, 230));
        Seaside.Sea(canvas, body, 280);
        Seaside.Sand(canvas, body, 390);
        canvas.At(0, -14, () => Bunting(canvas, body));
        canvas.At(24, 440, () => BeachProps.Palm(canvas, 40), scale: .4f);
        canvas.At(976, 440, () => BeachProps.Palm(canvas, -40), scale: .38f);
        canvas.GroundShadow(body.MidX, Foot + 4, 900);
        // Each step is 260 wide, which leaves gaps of 10 between them.
        foreach (var (x, top, place, tone) in new[] { (230, 308, "2", Blue), (770, 330, "3", Mint), (500, 268, "1", Coral) })
        {
            Slab.Draw(canvas, new SKRect(x - 130, top, x + 130, Foot), 22, tone, 10, shadow: false);
            // The 54 moves the number down to leave room above it. The size follows the height:
            // 188 gives 104.4 and 126 gives 54.8, and a step of 57.5 or less would leave nothing.
            canvas.Title(place, x, (top + 54 + Foot) / 2 - 6, (Foot - top) * .8f - 46, tone.Dark);
        }
    }

    static void Step(SKCanvas canvas, float x, float height, string place, Tone tone, string winner, float size)
    {
        var step = Shapes.Box(x - 98, 610 - height, 196, height);
        Slab.Draw(canvas, step, 22, tone, 12, shadow: false);
        canvas.Title(place, x, step.MidY - 6, 50 + height * .3f, tone.Dark);
        // The centre is 0.44 of the size above the step, so the winner's lower edge dips 6% of its
        // size below the step's top.
        canvas.Part(x, step.Top - size * .44f, size, part => Emoji.Draw(part, winner));
    }

    static void Bunting(SKCanvas canvas, SKRect body)
    {
        const int Flags = 11;
        // A parabola that hangs from 16 at both ends to 71 in the middle.
        SKPoint At(float t) => new(body.Width * t, 16 + 220 * t * (1 - t));
        for (int i = 0; i < Flags; i++)
        {
            // The float operands prevent whole-number division. Each flag ends where the next
            // begins, so the cord has no gaps.
            SKPoint from = At(i / (float)Flags), to = At((i + 1f) / Flags);
            var tone = Bright[(i + 2) % Bright.Length];
            using var flag = Shapes.Polygon(from, to, new((from.X + to.X) / 2, (from.Y + to.Y) / 2 + 62));
            canvas.DrawPath(flag, Brush.Fall(flag.Bounds, tone.Light, tone.Base).Rounded(6));
            canvas.DrawLine(from, to, Brush.Line(White, 5));
        }
    }
}
