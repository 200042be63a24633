/*
 * Draws a lit fairground wheel at dusk with a parrot at its hub, and makes two sounds for it. The
 * sprites are separate layers, such as wheel, bulbs, hub, stand and gondolas, drawn round shared
 * origins so that they fit when laid together; Emblem composes several of them into one picture.
 * AllRound places repeated parts by angle, and Gondolas, RimRadius and BulbRadius tie these layers
 * to each other. Sky and Pier fill the backdrop. The methods at the end draw the parrot part by
 * part.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using Art.Sound;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Pier Wheel: a big wheel of lit gondolas at the end of the pier, at dusk.</summary>
sealed class PushTheTempo : FeatureArt
{
    /// <summary>
    /// Must stay even, as the wheel's sectors alternate between two colours. The struts in Wheel
    /// are also written out for this number.
    /// </summary>
    const int Gondolas = 14;
    /// <summary>
    /// The rim is where the gondolas hang; the inner radius serves the coloured disc, its ring and
    /// the bulbs alike.
    /// </summary>
    const float RimRadius = 432, BulbRadius = 300;
    static readonly Tone s_paint = new("paint", 0xFFFFFF, 0xFFF1F7, 0xF3C2DC, 0x701B50);
    static readonly Tone s_lit = new("lit", 0xFFFFFF, 0xFFE04A, 0xFFB61E, 0xC9770F);

    static readonly Seascape s_dusk = new(
        [0x2B2380, 0x5B3BB8, 0xA857CC, 0xFF86B4, 0xFFD09A], [0xFFB0A8, 0x8A62D0, 0x3F58B8], Rgb(0xFFD9B0, 190), Rgb(0xFFD4DC));

    protected override IEnumerable<Picture> Backdrops() => [s_dusk.Paint("pier", new(760, 960), 1700, Sky, Pier)];

    /// <summary>
    /// Names the small wheel from Sprites, which is drawn by Icon.
    /// </summary>
    protected override string[] MenuSprites => ["icon"];

    /// <summary>
    /// The centred pictures are drawn round (0, 0), which lets Emblem reuse the same methods. The
    /// stand has its origin 40 below the top edge, leaving room for the legs' thick upper ends. A
    /// gondola's sprite is named after its tone, so the tones listed need different names.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        Picture.Centred("icon", 200, 200, Icon),
        Picture.Centred("wheel", 900, 900, Wheel),
        Picture.Centred("bulbs", 680, 680, canvas => Bulbs(canvas, Gondolas)),
        Picture.Centred("hub", 420, 420, Hub),
        new("stand", 900, 780, (canvas, body) => canvas.At(body.MidX, 40, () => Stand(canvas))),
        .. new[] { Pink, Blue, Mint, Grape, Coral, Green, Grey, s_lit }.Select(
            static tone => Picture.Centred($"gondola-{tone.Name}", 200, 200, canvas => Gondola(canvas, tone))),
        Picture.Centred("body", 170, 220, Body),
        Picture.Centred("wing", 100, 150, Wing),
        Picture.Centred("head", 220, 240, static canvas => Head(canvas, isGlad: false)),
        Picture.Centred("head-glad", 220, 240, static canvas => Head(canvas, isGlad: true)),
        new("emblem", 720, 440, Emblem),
    ];

    protected override void WriteSounds()
    {
        // The parrot's whistle, and the bell of a fairground.
        WriteEffect("whistle", new Synth(.8).Tone(0, 900, 1900, .07, .5, 1, .02).Tone(.24, 1100, 2300, .1, .7, 1, .03).Room(), -9);
        var bell = new Synth(1.3);
        // The notes of a G major chord, started .07 apart. The result of Ring is dropped, so this
        // counts on the call adding to the bell itself.
        foreach (var (index, pitch) in new[] { 784, 988, 1175, 1568 }.Index()) bell.Ring(index * .07, pitch, 1.1, 1, 1, 2, 2.76);
        WriteEffect("bell", bell.Tone(0, 240, 110, .04, .25, 1.2).Room(), -4);
    }

    /// <summary>Draws so many times, turned round the origin, where the gondolas hang.</summary>
    static void AllRound(SKCanvas canvas, int count, Action<int> draw)
    {
        // The start is half a gondola's step to the left of the top, about -12.9 degrees, whatever
        // the count. With 28 the step is 12.9, so every second item falls on a gondola's spoke and
        // the others halfway between.
        for (int i = 0; i < count; i++) canvas.At(0, 0, () => draw(i), i * 360f / count - 180f / Gondolas);
    }

    /// <summary>
    /// The dark line shows 4 units on both sides of the base. The highlight lies towards the
    /// outside and stays within the base: for a width of 20 it covers 1.7 to 8.3 of the outer 10.
    /// </summary>
    static void Ring(SKCanvas canvas, float radius, float width, Tone tone)
    {
        canvas.DrawCircle(0, 0, radius, Brush.Line(tone.Dark, width + 8));
        canvas.DrawCircle(0, 0, radius, Brush.Line(tone.Base, width));
        canvas.DrawCircle(0, 0, radius + width / 4, Brush.Line(tone.Light, width / 3));
    }

    static void Wheel(SKCanvas canvas)
    {
        var disc = Shapes.Around(0, 0, BulbRadius * 2, BulbRadius * 2);
        // Sectors are .3 of a degree wider than their share, so that no seam shows between
        // neighbours.
        AllRound(canvas, Gondolas, i => canvas.DrawArc(disc, -90, 360f / Gondolas + .3f, true,
            Brush.Radial(0, 0, BulbRadius, i % 2 == 0 ? [Pink.Dark, Pink.Deep, Pink.Base] : [Grape.Dark, Grape.Dark, Grape.Deep])));
        // A zigzag between the two rings: from a spoke at radius 300 to the rim at 432, half a
        // step on, and back to 300 at the next spoke. The points are worked out by hand, for
        // example 96 / 421 is the tangent of 12.9 degrees, so they must be recalculated when the
        // number of gondolas or either radius changes.
        AllRound(canvas, Gondolas, _ => canvas.DrawPath(
            Svg("M0-300L96-421L130-270"), Brush.Line(s_paint.Base.WithAlpha(210), 5)));
        // The spokes run from 190, which the hub's ring covers out to 199, to the middle of the
        // rim. The rings follow, to hide the ends.
        AllRound(canvas, Gondolas, _ => canvas.Rod("M0-190V-430", 10, s_paint));
        Ring(canvas, RimRadius, 20, s_paint);
        Ring(canvas, BulbRadius, 38, Pink);
        // Unlit sockets, two for each gondola. The lamps are a layer of their own, so that they
        // can change without the wheel.
        AllRound(canvas, Gondolas * 2, _ =>
        {
            canvas.DrawCircle(0, -BulbRadius, 13, Brush.Fill(Pink.Dark));
            canvas.DrawCircle(0, -BulbRadius, 10.5f, Brush.Fill(Sun.Deep));
        });
    }

    /// <summary>
    /// With as many bulbs as gondolas, every second socket is lit, and turning the layer by half a
    /// gondola's step lights the others. Twice the count lights them all.
    /// </summary>
    static void Bulbs(SKCanvas canvas, int count) => AllRound(canvas, count, _ =>
    {
        canvas.Glow(0, -BulbRadius, 38, Sun.Light.WithAlpha(230));
        canvas.DrawCircle(0, -BulbRadius, 11.5f, Brush.Radial(0, -BulbRadius, 12, [White, White, Sun.Light]));
    });

    static void Hub(SKCanvas canvas)
    {
        canvas.DrawCircle(0, 6, 194, Brush.Soft(Ink.WithAlpha(130), 4));
        canvas.DrawCircle(0, 0, 184, Brush.Radial(0, -20, 200, [White, Mint.Light, Mint.Base]));
        // Twelve rays of 15 degrees in steps of 30, so light and plain stripes are equally wide.
        AllRound(canvas, 12, _ => canvas.DrawArc(Shapes.Around(0, 0, 360, 360), 0, 15, true, Brush.Fill(White.WithAlpha(70))));
        // The perch. Its ends reach under the golden ring, which therefore has to be drawn after
        // it.
        canvas.Rod("M-124 140H124", 16, BeachProps.Wood);
        Ring(canvas, 186, 18, Sun);
    }

    /// <summary>The wheel at the size of a menu button, with few gondolas.</summary>
    static void Icon(SKCanvas canvas)
    {
        Tone[] colours = [Blue, Sun, Mint, Coral, Blue, Sun, Mint, Coral];
        canvas.Rod("M0-12L-52 88M0-12L52 88M-60 88H60", 13, Blue);
        canvas.At(0, -12, () =>
        {
            // The turn of 45 degrees fits eight colours, while the cabins below take their angle
            // from the length of the list; change both when adding one.
            for (int i = 0; i < colours.Length; i++) canvas.At(0, 0, () => canvas.Rod("M0 0V-66", 6, s_paint), i * 45);
            Ring(canvas, 66, 9, s_paint);
            canvas.DrawCircle(0, 0, 20, Brush.Fill(Sun.Dark));
            canvas.DrawCircle(0, 0, 15, Brush.Fill(Sun.Light));
            foreach (var (i, tone) in colours.Index())
            {
                // Sine for x and minus cosine for y start at the top and go clockwise, in step
                // with the spokes. Placing by position instead of turning keeps the cabins
                // upright.
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / colours.Length);
                canvas.Inked(Shapes.Around(sin * 68, -cos * 68, 35, 35), 15, tone);
            }
        });
    }

    /// <summary>The origin is the wheel's axle.</summary>
    static void Stand(SKCanvas canvas)
    {
        canvas.DrawOval(0, 712, 430, 18, Brush.Soft(Ink.WithAlpha(120), 4));
        // Crossbars first, as their ends are covered by the legs; the legs in turn end at 610,
        // behind the base that begins at 586.
        canvas.Rod("M-200 470H200M-200 470L250 590M200 470L-250 590", 12, s_paint);
        canvas.Rod("M0 0L-270 610M0 0L270 610", 40, Blue);
        canvas.Inked(Shapes.Box(-400, 600, 800, 112), 26, Pink with { Light = Pink.Base, Base = Pink.Deep });
        canvas.Inked(Shapes.Box(-424, 586, 848, 30), 15, Sun);
        foreach (int side in new[] { -1, 1 }) canvas.Bulb(side * 372, 662, 12, Sun.Light);
    }

    /// <summary>
    /// The origin is near the middle of the cabin, with the awning above it. Later shapes cover
    /// earlier ones, from the shadow to the knob on top.
    /// </summary>
    static void Gondola(SKCanvas canvas, Tone tone)
    {
        var cabin = Shapes.Around(0, 8, 152, 156);
        canvas.Round(cabin.Lower(6), 56, Brush.Soft(Ink.WithAlpha(110), 3));
        canvas.Inked(cabin, 56, tone);
        var window = new SKRect(-66, -56, 66, 60);
        canvas.Round(window.Grow(2), 42, Brush.Fill(tone.Deep));
        // The lit gondola takes its tint from Base, since its shades begin with plain white, which
        // would give the window hardly any colour.
        canvas.Round(window, 40, Brush.Radial(0, 0, 90, [White, Sheet, Mix(Sheet, tone == s_lit ? tone.Base : tone.Light, .7f)]));
        canvas.Inked(
            Svg("M-72-56Q-50-86 0-88Q50-86 72-56q-14 14-29 0q-14 14-29 0q-14 14-28 0q-14 14-29 0q-15 14-29 0Z"), tone,
            () =>
            {
                // Stripes from a point above the awning down past its edge, trimmed by the
                // outline. At the lower end they are centred on the second and fourth of the five
                // scallops.
                foreach (int x in new[] { -29, 29 })
                    canvas.DrawPath(Shapes.Polygon(new(0, -104), new(x - 17, -46), new(x + 17, -46)), Brush.Fill(White));
            }, rim: 7);
        canvas.DrawCircle(0, -89, 9, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(0, -89, 6.5f, Brush.Fill(Sun.Light));
    }

    /// <summary>The top of the wheel rises behind the parrot.</summary>
    static void Emblem(SKCanvas canvas, SKRect body)
    {
        // The wheel reaches to about 700 at this scale, far below the picture's height of 440.
        canvas.ClipRect(body);
        canvas.At(body.MidX, 400, () =>
        {
            Wheel(canvas);
            Bulbs(canvas, Gondolas * 2);
            for (int i = 0; i < 6; i++)
            {
                // The six places nearest the top, at half steps from it: i = 2 gives -12.9 degrees
                // and i = 3 gives 12.9. These are the angles of the spokes in AllRound, so the
                // gondolas meet their spokes and still hang upright.
                var (sin, cos) = MathF.SinCos((i - 2.5f) * MathF.Tau / Gondolas);
                canvas.At(sin * RimRadius, -cos * RimRadius, () =>
                {
                    Gondola(canvas, Bright[(i + 1) % Bright.Length]);
                    canvas.Inked(Shapes.Star(0, 6, 44, 23), Sun, rim: 6);
                }, scale: .9f);
            }
        }, scale: .68f);
        // Comes last and outside the wheel's scaling, to stand in front of its middle.
        canvas.At(body.MidX, 350, () => CheeringParrot(canvas), scale: .95f);
    }

    static void Sky(SKCanvas canvas)
    {
        // Next leaves out its upper bound, so the opacity is 90 to 229 and fits a byte.
        canvas.Scatter(Backdrop.Band(0, 640), 130, 5, (_, random) => canvas.DrawPath(
            Shapes.Star(0, 0, random.Next(6, 16), 3.5f, 4), Brush.Fill(Sheet.WithAlpha((byte)random.Next(90, 230)))));
        // Lies 10 above the point given to Paint in Backdrops; move the two together. The clouds
        // come later and may pass in front.
        Seaside.Sun(canvas, 760, 950, 90);
        foreach (var (x, y, scale) in new[] { (-1180, 620, 2.4f), (1330, 480, 2f), (-640, 840, 1.3f) })
            canvas.Hazy(Pink.Light.WithAlpha(150), () => Seaside.Cloud(canvas, x, y, scale));
    }

    static void Pier(SKCanvas canvas)
    {
        canvas.Boardwalk(1400);
        canvas.Railing(1410);
        foreach (int side in new[] { -1, 1 })
        {
            // The garlands end at the same x as the lamps, 720 and 1620, so they seem to hang from
            // them. Between -720 and 720 there is just boardwalk and railing, which leaves the
            // middle open.
            canvas.Garland(new(side * 720, 880), new(side * 1620, 880), 80, 76, tone => TownProps.Pennant(canvas, tone));
            foreach (int x in new[] { 720, 1620 }) canvas.At(side * x, 1500, () => TownProps.Lamp(canvas));
        }

        // Halfway between the two lamps of its side, and drawn last because it stands nearer, at
        // 1640 against 1500.
        canvas.At(-1170, 1640, () => TownProps.Stall(canvas, Pink, "lollipop"));
        canvas.At(1170, 1640, () => TownProps.Stall(canvas, Mint, "popcorn"));
    }

    // The parrot in the hub, in the parts that its clips move.

    static void Body(SKCanvas canvas)
    {
        // Tail feathers fan out from a point inside the body, and about half their length shows
        // below it.
        foreach (var (turn, tone) in new[] { (-20, Blue), (20, Blue), (0, Sun) })
            canvas.At(0, 10, () => canvas.Inked(Svg("M-13 0Q-24 70 0 92Q24 70 13 0Z"), tone, rim: 7), turn);
        canvas.Inked(Svg("M-42-96Q-76-40-62 6Q-48 48 0 48Q48 48 62 6Q76-40 42-96Z"), Coral, () =>
        {
            canvas.DrawOval(0, -8, 42, 52, Brush.Fall(-60, 44, Sun.Light, Sun.Base));
            canvas.DrawPath(Svg("M-24-22q8 12 16 0q8 12 16 0q8 12 16 0M-16 4q8 12 16 0q8 12 16 0"), Brush.Line(Sun.Deep, 3.5f));
        });
        // Toes 13 wide at a distance of 12, so the two of a foot touch; drawn over the body and
        // the tail.
        foreach (int x in new[] { -34, -22, 22, 34 }) canvas.Inked(Shapes.Around(x, 50, 13, 26), 6, Sun, rim: 5);
    }

    /// <summary>The left one, hanging from its shoulder at the upper right.</summary>
    static void Wing(SKCanvas canvas) => canvas.Inked(
        Svg("M22-66Q-30-62-40 10Q-44 46-34 54Q-22 52-18 40Q-16 68-2 68Q8 62 10 44Q18 58 28 50Q46-20 22-66Z"), Blue, () =>
        {
            // Yellow reaches further down than the coral painted over it, and the wing's own blue
            // stays visible at the tips.
            canvas.DrawPath(Svg("M-50-80H50V10q-14 22-28 2q-14 20-28-2q-14 16-34-8Z"), Brush.Fill(Sun.Base));
            canvas.DrawPath(
                Svg("M-50-80H50V-18q-14 22-28 2q-14 20-28-2q-14 16-34-8Z"), Brush.Fall(-66, 0, Coral.Light, Coral.Base));
        });

    static void Head(SKCanvas canvas, bool isGlad)
    {
        canvas.Inked(Svg("M0-46Q78-44 82 34Q82 102 0 104Q-82 102-82 34Q-78-44 0-46Z"), Coral);
        foreach (int side in new[] { -1, 1 })
        {
            canvas.DrawOval(side * 36, 26, 31, 35, Brush.Fill(White));
            canvas.DrawOval(side * 56, 68, 14, 9, Brush.Fill(Pink.Light));
            if (isGlad)
            {
                canvas.DrawArc(Shapes.Around(side * 36, 32, 32, 32), 195, 150, false, Brush.Line(Ink, 8));
                // Leaves out the pupil and glint, which would otherwise lie over the closed eye.
                continue;
            }

            canvas.DrawOval(side * 33, 26, 15, 19, Brush.Fill(Ink));
            canvas.DrawCircle(side * 33 - 5, 18, 6, Brush.Fill(White));
        }

        // The open mouth, lower and taller on the glad face; the beak is drawn over its upper
        // part.
        canvas.DrawOval(0, isGlad ? 82 : 72, 19, isGlad ? 24 : 18, Brush.Fill(Coral.Dark));
        canvas.Inked(Svg("M-25 52Q-22 30 0 30Q22 30 25 52Q22 76 0 92Q-22 76-25 52Z"), Sun, rim: 6);
        canvas.DrawPath(Svg("M-14 50Q-12 40-3 39"), Brush.Line(White.WithAlpha(200), 4));
        canvas.At(6, -34, () => CaptainsCap(canvas), turn: 7);
    }

    static void CaptainsCap(SKCanvas canvas)
    {
        // Altered copies, so the shared Grey and Blue keep their shades for other pictures.
        var cloth = Grey with { Light = White, Base = White, Dark = Blue.Dark };
        canvas.Inked(Svg("M-54-8Q-88-40-60-54Q0-82 60-54Q88-40 54-8Z"), cloth);
        canvas.Inked(Svg("M-56-16Q0-30 56-16L62 6Q0 26-62 6Z"), Blue with { Light = Blue.Base, Base = Blue.Deep });
        canvas.DrawPath(Svg("M-54-4Q0-16 54-4"), Brush.Line(Sun.Light, 5));
        canvas.Inked(Shapes.Star(0, -42, 17, 9), Sun, rim: 4);
    }

    /// <summary>Around its neck.</summary>
    static void CheeringParrot(SKCanvas canvas)
    {
        // The wing's shoulder is near (20, -52), so the shift by (-20, 52) makes it the pivot of
        // the turn. Mirrored then reuses the same drawing for the right wing.
        void RaisedWing() => canvas.At(-52, 14, () => canvas.At(-20, 52, () => Wing(canvas)), turn: 100);
        RaisedWing();
        canvas.Mirrored(RaisedWing);
        // The body covers both shoulders, and the head, last, covers the top of the body: its chin
        // reaches 22 while the body starts at -12.
        canvas.At(0, 84, () => Body(canvas));
        canvas.At(0, -82, () => Head(canvas, isGlad: true));
    }
}
