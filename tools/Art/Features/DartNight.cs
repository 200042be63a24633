/*
 * Draws a night-time darts booth with its backdrop, postcard, emblem, icons and row art, and
 * writes two sound effects. Small painters are combined into larger ones: Garland hangs Lantern or
 * Bulb, Lantern wraps Paper, and Booth assembles Board, Dart and Awning, then is reused whole
 * inside Postcard. Board, Dart and Lantern draw around their own origin and leave place and scale
 * to canvas.At. The stacking depends on the order of the calls, and the star field on a fixed
 * random seed.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using Art.Sound;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Lantern Darts: a booth of dartboards on the beach at night, under strings of paper lanterns.</summary>
sealed class DartNight : FeatureArt
{
    /// <summary>
    /// Garland cycles through these by lantern index, so with five papers a sixth lantern is coral
    /// again.
    /// </summary>
    static readonly Tone[] s_papers = [Coral, Sun, Mint, Pink, Blue];
    static readonly Tone s_lit = new("lit", 0xFFF6B8, 0xFFDD5E, 0xF5B02A, 0xC9770F);

    protected override IEnumerable<Picture> Backdrops() =>
        [Seascape.Night.Paint("night", new(-980, 620), 1240, NightSky, Fairground)];

    /// <summary>
    /// This name has to match the dart icon made in Sprites.
    /// </summary>
    protected override string[] MenuSprites => ["dart"];

    protected override void WriteSounds()
    {
        WriteEffect("throw", new Synth(.3).Noise(0, 900, 2200, .08, .6, .24, 2, .05).Room(), -10);
        // The tone begins at .01, just behind the wood and card sounds that start at 0.
        WriteEffect("hit", new Synth(.35).Wood(0, .9).Card(0, .8, .7).Tone(.01, 330, 300, .1, .22, .5).Room(), -6);
    }

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("booth", 1080, 560, (canvas, _) => Booth(canvas)),
        new("postcard", 804, 420, Postcard),
        new("emblem", 720, 440, Emblem),
        new("ladder", 900, 92, Ladder),
        new("own-row", 872, 112, (canvas, body) => Slab.Draw(canvas, body, 34, s_lit, 8, 4)),
        new("marker", 176, 136, (canvas, body) => Paper(canvas, body.MidX, body.MidY, 170, 116, Sun)),
        new("lantern-coral", 110, 170, (canvas, body) => Lantern(canvas, body.MidX, 0, 1, Coral)),
        new("lantern-mint", 110, 170, (canvas, body) => Lantern(canvas, body.MidX, 0, 1, Mint)),
        Icon.Make("dart", canvas => Dart(canvas, -38, 38, -45, .86f, Pink)),
        Icon.Make("board", canvas => Board(canvas, 0, 0, 46)),
    ];

    static void NightSky(SKCanvas canvas)
    {
        Stars(canvas, new SKRect(-1728, 0, 1728, 900), 220);
        // The moon sits at the same point that Backdrops passes to Seascape.Night.Paint, so move
        // the two together.
        canvas.Stamp("crescent-moon", -980, 620, 190);
        canvas.Glow(1000, 760, 420, Pink.Light.WithAlpha(190));
        // Each side is the mirror image of the other. The lantern strings hang outwards from 440
        // to 1760, while the bulb strings, which ask for 0 lanterns, meet at the centre, where
        // side * 0 is 0 for both.
        foreach (int side in new[] { -1, 1 })
        {
            Garland(canvas, new(side * 440, 150), new(side * 1760, 40), 170, 6, 1.05f);
            Garland(canvas, new(side * 0, -10), new(side * 560, -20), 44, 0, 1);
        }
    }

    static void Fairground(SKCanvas canvas)
    {
        canvas.At(1000, 1090, () => BigWheel.OnPier(canvas));
        canvas.At(-1540, 1740, () => BeachProps.Palm(canvas, 150), scale: 1.1f);
        canvas.Prop("circus-tent", -960, 1560, 480);
        canvas.At(860, 1620, () => BeachProps.Cabin(canvas, Pink), scale: 1.15f);
        canvas.At(1600, 1820, () => BeachProps.Palm(canvas, -80), scale: .95f);
    }

    static void Stars(SKCanvas canvas, SKRect sky, int count)
    {
        // The fixed seed gives the same sky on every run. Each star takes its size, x, y and
        // opacity from the sequence in that order, so adding or moving a draw rearranges the stars
        // that follow.
        var random = new Random(7);
        for (int i = 0; i < count; i++)
        {
            // Cubing favours small stars: a draw of .5 gives 3.75 and .9 gives about 7.4, within a
            // range from 3 to just under 9.
            float radius = 3 + 6 * MathF.Pow(random.NextSingle(), 3);
            using var star = Shapes.Star(sky.Left + random.NextSingle() * sky.Width, random.NextSingle() * sky.Height, radius * 2,
                radius * .7f, 4);
            canvas.DrawPath(star, Brush.Fill(Sheet.WithAlpha((byte)random.Next(110, 255))));
        }
    }

    static void Postcard(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 420, [Rgb(0x141A4E), Rgb(0x33459F), Rgb(0x9483D8)]);
        Stars(canvas, body, 50);
        // At .72 the 1080 wide booth becomes 777.6, which leaves about 13 free on either side of
        // the 804 wide card. The two lanterns are placed in the booth's own coordinates.
        canvas.At(13, 16, () =>
        {
            Booth(canvas);
            Lantern(canvas, 100, 218, 1, Coral);
            Lantern(canvas, 980, 218, 1, Mint);
        }, scale: .72f);
        // The counter is wider than the card and runs below its bottom edge, so its ends stay out
        // of sight; it also covers the booth's foot.
        Slab.Draw(canvas, Shapes.Box(-20, 376, 844, 60), 8, Seaside.Wood, 14, 4);
    });

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        Garland(canvas, new(0, 60), new(720, 60), 70, 0, 1);
        // The heights are set by hand to follow the string above: at x 50 its curve is at about
        // 78. A change to the garland's ends or sag needs new values here.
        foreach (var (x, y, tone) in new[] { (50, 78, Coral), (160, 110, Sun), (560, 110, Mint), (670, 78, Pink) })
            Lantern(canvas, x, y, .85f, tone);
        Board(canvas, body.MidX, 230, 158);
        Dart(canvas, body.MidX + 2, 228, -42, 1.6f, Blue);
    }

    static void Ladder(SKCanvas canvas, SKRect body)
    {
        Slab.Draw(canvas, body, 46, Grape, 8, 4);
        for (int i = 1; i < 5; i++)
        {
            // Four arrows, at x 180, 356, 532 and 708, divide the bar into five places.
            using var arrow = Svg($"M{4 + i * 176} 28 l12 15 l-12 15");
            canvas.DrawPath(arrow, Brush.Line(White.WithAlpha(170), 7));
        }
    }

    static void Booth(SKCanvas canvas)
    {
        var wall = new SKRect(190, 170, 890, 560);
        canvas.Glow(540, 330, 330, Sun.Light.WithAlpha(90));
        canvas.DrawRect(wall, Brush.Radial(540, 350, 420, [Rgb(0xC06BE8), Grape.Deep, Grape.Dark]));
        // The first line is at 240 and the last at 840, because the loop stops before the wall's
        // right edge at 890.
        for (float x = wall.Left + 50; x < wall.Right; x += 50) canvas.DrawLine(x, 170, x, 560,
            Brush.Line(Grape.Dark.WithAlpha(70), 4));
        Board(canvas, 312, 356, 76);
        Board(canvas, 768, 356, 76);
        Board(canvas, 540, 352, 116);
        Dart(canvas, 332, 340, -140, .72f, Mint);
        Dart(canvas, 750, 372, -38, .72f, Sun);
        Dart(canvas, 541, 351, -40, 1.15f, Blue);
        // The posts straddle the wall's side edges at 190 and 890, and Awning must follow them to
        // cover their tops.
        foreach (float x in new[] { 166f, 880f }) Seaside.Post(canvas, Shapes.Box(x, 170, 34, 390));
        Awning(canvas);
        canvas.Part(104, 474, 150, c => Emoji.Draw(c, "teddy-bear"), turn: -8);
        canvas.Part(980, 490, 116, c => Emoji.Draw(c, "wrapped-gift"), turn: 8);
    }

    static void Awning(SKCanvas canvas)
    {
        const int Stripes = 11;
        // Both spans are centred on x 540: the eaves run from 78 to 1002 in stripes of 84, the
        // ridge from 250 to 830 in narrower ones, which gives the roof its slant.
        const float Left = 78, Width = 924f / Stripes, Ridge = 64, Eaves = 168, RidgeLeft = 250, RidgeWidth = 580f / Stripes;
        canvas.DrawRect(Shapes.Box(190, 190, 700, 50), Brush.Soft(Ink.WithAlpha(130), 14));
        // A first pass outlines every stripe and a second fills them all. The fills cover the
        // inner half of each outline and the lines between neighbours, so only the outer contour
        // stays dark; doing both in one pass would leave dark seams.
        foreach (bool isOutline in new[] { true, false })
        {
            for (int i = 0; i < Stripes; i++)
            {
                float x = Left + i * Width, top = RidgeLeft + i * RidgeWidth;
                using var roof =
                    Shapes.Polygon(new(top, Ridge), new(top + RidgeWidth, Ridge), new(x + Width, Eaves), new(x, Eaves));
                // Invariant formatting keeps a decimal comma out of the path. The arc's radius of
                // 42 is half of the 84 wide stripe, so it must change with Width; the flap ends 54
                // below the eaves, where its gradient ends too.
                using var flap = Svg(FormattableString.Invariant($"M{x} {Eaves} h{Width} v14 a42 40 0 0 1 {-Width} 0 Z"));
                var (light, dark) = i % 2 == 0 ? (Coral.Light, Coral.Base) : (White, SheetDeep);
                canvas.DrawPath(roof, isOutline ? Brush.Line(Coral.Dark, 10) : Brush.Fall(Ridge, Eaves, dark, light));
                canvas.DrawPath(flap, isOutline
                    ? Brush.Line(Coral.Dark, 10) : Brush.Fall(Eaves, Eaves + 54, dark, Mix(dark, Coral.Deep, .25f)));
            }
        }

        Slab.Draw(canvas, Shapes.Around(540, Ridge, 620, 26), 13, Sun, 6, 4);
        // One more bulb than stripes, so that both outer corners get one as well as each seam.
        for (int i = 0; i <= Stripes; i++) Bulb(canvas, Left + i * Width, Eaves);
        canvas.Part(540, 46, 84, c => c.DrawPath(Shapes.Star(0, 0, 46, 24), Brush.Fall(-46, 46, Sun.Light, Sun.Base).Rounded(8)));
    }

    static void Bulb(SKCanvas canvas, float x, float y)
    {
        canvas.Glow(x, y, 34, Sun.Light.WithAlpha(200));
        canvas.DrawCircle(x, y, 11, Brush.Fill(Sun.Deep));
        canvas.DrawCircle(x, y, 9, Brush.Radial(x - 2, y - 3, 12, [White, Sun.Light]));
    }

    /// <summary>A sagging string with so many lanterns, or with bulbs if there are none.</summary>
    static void Garland(SKCanvas canvas, SKPoint from, SKPoint to, float sag, int lanterns, float scale)
    {
        // A parabola added to the straight line between the ends: it is 0 at t 0 and 1, and
        // exactly sag at the middle, where 4 * .5 * .5 is 1.
        SKPoint At(float t) => new(float.Lerp(from.X, to.X, t), float.Lerp(from.Y, to.Y, t) + 4 * sag * t * (1 - t));
        for (int i = 0; i < 40; i++) canvas.DrawLine(At(i / 40f), At((i + 1) / 40f), Brush.Line(Rgb(0xB9A8E8), 5));
        int count = lanterns > 0 ? lanterns : 8;
        for (int i = 0; i < count; i++)
        {
            // Leaves .9 of a step at each end and a full step between neighbours. Six lanterns
            // hang from t .13 to .87, clear of the fastenings.
            var at = At((i + .9f) / (count + .8f));
            if (lanterns == 0) Bulb(canvas, at.X, at.Y + 8);
            else
            {
                canvas.Glow(at.X, at.Y + 90 * scale, 190 * scale, Sun.Light.WithAlpha(110));
                Lantern(canvas, at.X, at.Y, scale, s_papers[i % s_papers.Length]);
            }
        }
    }

    /// <summary>Hangs from the point; 110 by 170 at scale 1.</summary>
    static void Lantern(SKCanvas canvas, float x, float y, float scale, Tone tone) => canvas.At(x, y, () =>
    {
        // The cord goes first because the paper drawn last hides its middle, leaving it visible
        // above and below.
        canvas.DrawLine(0, 2, 0, 150, Brush.Line(Sun.Deep, 4));
        canvas.Round(Shapes.Around(0, 156, 13, 26), 5, Brush.Fall(143, 169, Sun.Light, Sun.Deep));
        Paper(canvas, 0, 82, 104, 96, tone);
    }, scale: scale);

    static void Paper(SKCanvas canvas, float x, float y, float width, float height, Tone tone)
    {
        // The caps are centred on the top and bottom of the oval, which is painted afterwards and
        // covers their inner halves.
        foreach (int end in new[] { -1, 1 })
        {
            var cap = Shapes.Around(x, y + end * height / 2, width * .42f, 14);
            canvas.Round(cap.Grow(3), 7, Brush.Fill(Sun.Dark));
            canvas.Round(cap, 5, Brush.Fall(cap, Sun.Light, Sun.Deep));
        }

        var body = Shapes.Around(x, y, width, height);
        canvas.DrawOval(body.Grow(3), Brush.Fill(tone.Dark));
        canvas.DrawOval(body,
            Brush.Radial(x, y, width * .56f, [Rgb(0xFFFBD8), tone.Light, tone.Base, tone.Deep], [0, .35f, .75f, 1]));
        foreach (float share in new[] { .3f, .68f })
            canvas.DrawOval(x, y, width / 2 * share, height / 2 - 1, Brush.Line(tone.Deep.WithAlpha(110), 2.5f));
    }

    /// <summary>
    /// Painted at a radius of 100 and scaled to the one asked for, so the numbers inside read as
    /// percentages of the radius.
    /// </summary>
    static void Board(SKCanvas canvas, float x, float y, float radius) => canvas.At(x, y, () =>
    {
        canvas.DrawCircle(0, 4, 100, Brush.Soft(Ink.WithAlpha(110), 3));
        canvas.DrawCircle(0, 0, 100, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(0, 0, 96, Brush.Fall(-96, 96, Sun.Light, Sun.Base, Sun.Deep));
        canvas.DrawCircle(0, 0, 85, Brush.Fill(Sun.Dark));
        // Rings go from the outside in, each as full wedges to the centre, and the next one covers
        // all but a band. The first shows only between 82 and 71, so the order must stay
        // descending.
        foreach (var (ring, even, odd) in new[] { (82, Coral.Base, Mint.Base), (71, Ink, Sheet), (49, Coral.Base, Mint.Base),
            (39, Ink, Sheet) })
        {
            for (int i = 0; i < 12; i++)
                canvas.DrawArc(Shapes.Around(0, 0, ring * 2, ring * 2), i * 30 + 15, 30.4f, true,
                    Brush.Fill(i % 2 == 0 ? even : odd));
        }

        canvas.DrawCircle(0, 0, 19, Brush.Fill(Mint.Base));
        canvas.DrawCircle(0, 0, 11, Brush.Fill(Coral.Base));
        canvas.DrawArc(Shapes.Around(0, 0, 181, 181), 200, 50, false, Brush.Line(White.WithAlpha(200), 4));
    }, scale: radius / 100);

    /// <summary>A dart with its tip at the point, 120 long at scale 1.</summary>
    static void Dart(SKCanvas canvas, float x, float y, float turn, float scale, Tone tone) => canvas.At(x, y, () =>
    {
        using var tip = Svg("M0 0 L26 -3.5 V3.5 Z");
        using var barrel = Svg("M22 0 C22 -12 50 -11 70 -4 V4 C50 11 22 12 22 0 Z");
        using var flights = Svg("M66 0 L88 -24 L120 -26 L108 0 L120 26 L88 24 Z");
        // All outlines come before any fill, so the ink stays around the whole dart and does not
        // cut across the places where its parts join.
        foreach (var part in new[] { tip, flights, barrel }) canvas.DrawPath(part, Brush.Line(Ink, 6));
        canvas.DrawPath(tip, Brush.Fill(White));
        canvas.DrawPath(flights,
            Brush.Slope(new(0, -26), new(0, 26), [tone.Light, tone.Base, tone.Deep, tone.Base], [0, .5f, .5f, 1]));
        canvas.DrawLine(66, 0, 108, 0, Brush.Line(White, 4));
        canvas.DrawPath(barrel, Brush.Fall(-10, 10, White, Sun.Light, Sun.Base, Sun.Deep));
        foreach (int ring in new[] { 36, 44, 52 }) canvas.DrawLine(ring, -7, ring, 7, Brush.Line(Sun.Deep, 2));
    }, turn, scale);
}
