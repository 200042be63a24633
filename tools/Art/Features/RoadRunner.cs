/*
 * Paints the pieces of a lighthouse game: wall floors, ledges, windows, a foot and a lamp for the
 * tower, plus chests, a balloon, an emblem, a postcard and a dusk backdrop. Backdrops hands Sky
 * and Shore to the seascape painter, while Sprites pairs names and sizes with the drawing methods.
 * Larger pictures reuse smaller ones: Foot calls Wall and Rock, and Postcard places Emblem,
 * Balloon and a Chest. Later calls paint over earlier ones, so their order decides what hides
 * what. Random numbers come from fixed seeds, which keeps the pictures repeatable.
 */
using Art.Atlas;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Light the Lighthouse: a striped tower on a rock at dusk, in floors that stack up to the lamp.</summary>
sealed class RoadRunner : FeatureArt
{
    static readonly Tone s_white = new("white", 0xFFFFFF, 0xFFF1E2, 0xD9BFD6, 0x6A4A86);
    static readonly Tone s_rock = new("rock", 0xB9A6DC, 0x8672B8, 0x5C4A94, 0x33276A);

    /// <summary>
    /// These names are the ones that the chest query in Sprites composes, so a chest renamed there
    /// has to be renamed here too.
    /// </summary>
    protected override string[] MenuSprites =>
        ["chest-blue", "chest-purple", "chest-red", "chest-blue-open", "chest-purple-open", "chest-red-open"];

    /// <summary>
    /// The point is the same one at which Sky draws its sun, so move the two together.
    /// </summary>
    protected override IEnumerable<Picture> Backdrops() => [Seascape.Sunset.Paint("dusk", new(-900, 930), 1640, Sky, Shore)];

    /// <summary>
    /// The chest query crosses three tones with two states into six pictures, closed before open:
    /// "chest-blue", "chest-blue-open", "chest-purple" and so on.
    /// </summary>
    protected override IEnumerable<Picture> Sprites() =>
    [
        new("wall-red", 680, 400, (canvas, body) => Wall(canvas, body, Coral)),
        new("wall-white", 680, 400, (canvas, body) => Wall(canvas, body, s_white)),
        new("ledge", 740, 56, (canvas, body) => Slab.Draw(canvas, body, 22, Grape, 10)),
        new("ledge-top", 740, 56, (canvas, body) => Slab.Draw(canvas, body, 22, Sun, 10)),
        new("window", 300, 290, (canvas, body) => Window(canvas, body, isLit: false)),
        new("window-lit", 300, 290, (canvas, body) => Window(canvas, body, isLit: true)),
        new("foot", 1080, 520, (canvas, _) => Foot(canvas)),
        new("lamp", 780, 640, (canvas, _) => Lamp(canvas)),
        new("emblem", 720, 440, Emblem),
        new("postcard", 804, 420, Postcard),
        new("balloon", 170, 250, (canvas, _) => Balloon(canvas)),
        .. from chest in new[] { (Name: "blue", Tone: Blue), (Name: "purple", Tone: Grape), (Name: "red", Tone: Coral) }
           from isOpen in new[] { false, true }
           select new Picture(
               $"chest-{chest.Name}{(isOpen ? "-open" : "")}", 210, 200, (canvas, _) => Chest(canvas, chest.Tone, isOpen)),
    ];

    static void Sky(SKCanvas canvas)
    {
        // The fixed seed gives the same stars at each run, but an extra call to the generator
        // shifts the stars that follow.
        var random = new Random(3);
        for (int i = 0; i < 110; i++)
        {
            // The powers favour small stars high in the sky: a draw of .5 gives a radius of 3.6
            // out of a possible 8, or a height of 198 out of 560.
            float radius = 3 + 5 * MathF.Pow(random.NextSingle(), 3), y = 560 * MathF.Pow(random.NextSingle(), 1.5f);
            using var star = Shapes.Star(random.Next(-1728, 1728), y, radius * 2, radius * .7f, 4);
            // Stars fade towards the horizon, from 255 at the top to 59 at 560, which stays within
            // a byte.
            canvas.DrawPath(star, Brush.Fill(Sheet.WithAlpha((byte)(255 - y * .35f))));
        }

        Seaside.Sun(canvas, -900, 930, 130);
        Seaside.Clouds(canvas, (-1400, 620, 1.6f), (-480, 420, 1f), (520, 700, 1.1f), (1200, 480, 1.7f));
    }

    static void Shore(SKCanvas canvas)
    {
        canvas.Stamp("sailboat", 900, 1130, 220);
        Rock(canvas, -880, 1560, 260, 130);
        Rock(canvas, -740, 1580, 150, 80);
        canvas.At(-1500, 1880, () => BeachProps.Palm(canvas, 140), scale: 1.1f);
        canvas.At(1080, 1720, () => BeachProps.Cabin(canvas, Grape), scale: .9f);
        canvas.At(1580, 1890, () => BeachProps.Palm(canvas, -90));
    }

    /// <summary>Lit from the left, as a round tower is.</summary>
    static SKPaint Rounded(SKRect area, Tone tone) => Brush.Slope(new(area.Left, 0), new(area.Right, 0),
        [tone.Base, tone.Light, tone.Base, tone.Base, tone.Deep], [0, .16f, .42f, .7f, 1]);

    /// <summary>
    /// The same brickwork serves the stacked floors and the wall in Foot, so positions are taken
    /// from the body and not from the picture.
    /// </summary>
    static void Wall(SKCanvas canvas, SKRect body, Tone tone) => canvas.Within(body, 0, () =>
    {
        canvas.DrawRect(body, Rounded(body, tone));
        // The seed is the length of the tone's name, 5 for "white", so a tone keeps its bricks
        // between draws, and a new name of another length moves them.
        var random = new Random(tone.Name.Length);
        // Rows are 30 high with gaps of 16. A brick starts more than 90 before the right edge and
        // is 72 wide, so it ends at least 18 short of that edge.
        for (float y = body.Top + 24; y < body.Bottom; y += 46)
        {
            for (float x = body.Left + random.Next(20, 120); x < body.Right - 90; x += random.Next(150, 300))
                canvas.Round(Shapes.Box(x, y, 72, 30), 9, Brush.Fill(tone.Deep.WithAlpha(60)));
        }

        // The shade comes after the bricks, so that it darkens them too, as if a ledge above cast
        // it.
        canvas.DrawRect(
            body with { Bottom = body.Top + 50 }, Brush.Fall(body.Top, body.Top + 50, Ink.WithAlpha(90), Ink.WithAlpha(0)));
        foreach (float x in new[] { body.Left, body.Right })
            canvas.DrawLine(x, body.Top, x, body.Bottom, Brush.Line(Grape.Dark, 12));
    });

    /// <summary>
    /// The two upper corners each take half the width as their radius and so meet in the middle: an
    /// area 300 wide gets corners of 150 by 120. Skia shrinks the radii if they don't fit, so the
    /// area should be at least .4 of its width plus 12 high.
    /// </summary>
    static SKRoundRect Arch(SKRect area)
    {
        var arch = new SKRoundRect();
        SKPoint top = new(area.Width / 2, area.Width * .4f), foot = new(12, 12);
        arch.SetRectRadii(area, [top, top, foot, foot]);
        return arch;
    }

    /// <summary>
    /// Arches are laid on each other from the largest to the smallest, and what stays visible of
    /// each forms a dark rim, a wooden frame, a dark line and the pane. Arch works out its curve
    /// afresh for each size.
    /// </summary>
    static void Window(SKCanvas canvas, SKRect body, bool isLit)
    {
        canvas.DrawRoundRect(Arch(body), Brush.Fill(Sun.Dark));
        canvas.DrawRoundRect(Arch(body.Grow(-5)), Brush.Fall(body, Seaside.Wood.Light, Seaside.Wood.Base));
        canvas.DrawRoundRect(Arch(body.Grow(-20)), Brush.Fill(Sun.Dark));
        canvas.DrawRoundRect(Arch(body.Grow(-24)), Brush.Radial(body.MidX, body.MidY + 20, 170,
            isLit ? [White, Sun.Light, Sun.Base] : [Rgb(0x6C78D0), Rgb(0x33459F), Rgb(0x1F2C80)]));
    }

    /// <summary>
    /// Here x is the middle and foot the flat bottom edge; the corners are shares of width and
    /// height, so a rock keeps its silhouette at each size. The dark shape has to come first, since
    /// the lit one is laid over its middle.
    /// </summary>
    static void Rock(SKCanvas canvas, float x, float foot, float width, float height)
    {
        using var rock = Shapes.Polygon(new(x - width * .5f, foot), new(x - width * .4f, foot - height * .62f),
            new(x - width * .14f, foot - height), new(x + width * .24f, foot - height * .9f),
            new(x + width * .46f, foot - height * .42f),
            new(x + width * .5f, foot));
        canvas.DrawPath(rock, Brush.Fill(s_rock.Dark).Rounded(34));
        canvas.DrawPath(rock,
            Brush.Slope(new(x - width * .3f, foot - height), new(x + width * .3f, foot), [s_rock.Light, s_rock.Base, s_rock.Deep])
                .Rounded(24));
    }

    static void Foot(SKCanvas canvas)
    {
        // These two stand behind the wall, which covers their inner parts: the left one spans 30
        // to 350 and the wall starts at 180.
        Rock(canvas, 190, 500, 320, 290);
        Rock(canvas, 900, 500, 300, 250);
        Wall(canvas, new SKRect(180, 0, 900, 420), s_white);
        var door = Shapes.Box(440, 100, 200, 300);
        canvas.DrawRoundRect(Arch(door.Grow(18)), Brush.Fill(Grape.Dark));
        canvas.DrawRoundRect(Arch(door.Grow(12)), Brush.Fall(door, Grape.Light, Grape.Base));
        canvas.DrawRoundRect(Arch(door), Brush.Fall(door, Seaside.Wood.Base, Seaside.Wood.Deep));
        foreach (int x in new[] { 490, 540, 590 }) canvas.DrawLine(x, 124, x, 400, Brush.Line(Seaside.Wood.Dark.WithAlpha(110), 4));
        canvas.DrawCircle(540, 196, 40, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(540, 196, 33, Brush.Radial(540, 196, 36, [White, Sun.Light, Sun.Base]));
        canvas.DrawCircle(608, 292, 11, Brush.Fill(Sun.Light));
        // A dark ring 40 wide lies under bands 31 wide, which leaves a rim of 4.5 on both sides.
        canvas.DrawCircle(300, 210, 52, Brush.Line(Coral.Dark, 40));
        // Eight bands of 45 degrees alternate white and coral; the extra half degree overlaps the
        // next band, so no dark seam shows between them.
        for (int i = 0; i < 8; i++)
            canvas.DrawArc(
                Shapes.Around(300, 210, 104, 104), i * 45, 45.5f, false, Brush.Line(i % 2 == 0 ? White : Coral.Base, 31));
        foreach (var (x, width, height) in new[] { (130, 210, 130), (320, 260, 170), (770, 270, 190), (960, 190, 110) })
            Rock(canvas, x, 520, width, height);
        // Steps go from the top down, 42 apart but 46 high, so each lower one covers the bottom 4
        // units of the step above. Their widths are 270, 320 and 370.
        for (int i = 0; i < 3; i++) Slab.Draw(canvas, Shapes.Around(540, 416 + i * 42, 270 + i * 50, 46), 14, s_rock, 12);
    }

    /// <summary>
    /// The piece is built around x = 390, half of its width; the window bars pair up around it, as
    /// 204 with 576 and 276 with 504.
    /// </summary>
    static void Lamp(SKCanvas canvas)
    {
        var glass = new SKRect(190, 250, 590, 560);
        canvas.Round(glass.Grow(6), 20, Brush.Fill(Grape.Dark));
        canvas.Round(glass, 16, Brush.Radial(390, 400, 260, [Rgb(0x8F9BEA), Rgb(0x4A58B8), Rgb(0x27409C)]));
        canvas.DrawCircle(390, 392, 92, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(390, 392, 86, Brush.Fall(306, 478, Sun.Light, Sun.Deep));
        foreach (int radius in new[] { 70, 48, 26 })
            canvas.DrawCircle(390, 392, radius, Brush.Fall(392 - radius, 392 + radius, Grey.Light, Grey.Deep));
        foreach (int x in new[] { 204, 276, 504, 576 }) canvas.DrawLine(x, 254, x, 560, Brush.Line(Grape.Light, 12));

        using var roof = Svg("M160 250 Q190 110 390 84 Q590 110 620 250 Z");
        canvas.DrawLine(390, 90, 390, 40, Brush.Line(Sun.Dark, 16));
        // The fill that follows covers the inner half of this line, so 6 of its 12 units remain as
        // an outline.
        canvas.DrawPath(roof, Brush.Line(Coral.Dark, 12));
        canvas.DrawPath(roof, Rounded(roof.Bounds, Coral));
        canvas.DrawCircle(390, 36, 30, Brush.Fill(Sun.Dark));
        canvas.DrawCircle(390, 36, 25, Brush.Radial(382, 28, 36, [White, Sun.Light, Sun.Deep]));
        // This slab hides the joint between roof and glass at 250, so it must follow both.
        Slab.Draw(canvas, Shapes.Around(390, 254, 500, 40), 18, Sun, 8);
        // The whole railing is drawn dark and then again in white; finishing one post at a time
        // would leave dark lines across the white where post and rail meet.
        foreach (var (colour, width) in new[] { (Grape.Dark, 20), (White, 11) })
        {
            // Eleven posts stand 68 apart, from 50 to 730. They reach down to 590, and the slab
            // drawn last from 578 covers their ends.
            for (int x = 50; x <= 730; x += 68) canvas.DrawLine(x, 500, x, 590, Brush.Line(colour, width));
            canvas.DrawLine(44, 500, 736, 500, Brush.Line(colour, width));
        }

        Slab.Draw(canvas, new SKRect(16, 578, 764, 640), 24, Grape, 10);
    }

    static void Emblem(SKCanvas canvas, SKRect body)
    {
        foreach (int side in new[] { -1, 1 })
        {
            // A beam widens from the lamp to the side of the picture and fades to nothing there.
            // It is drawn before the lighthouse, which then stands in front of its narrow end.
            using var beam = Shapes.Polygon(new(360, 118), new(360 + side * 360, 20), new(360 + side * 360, 220));
            canvas.DrawPath(beam, Brush.Slope(new(360, 0), new(360 + side * 360, 0), [Sun.Light, Sun.Light.WithAlpha(0)]));
        }

        canvas.At(body.MidX, 400, () => BeachProps.Lighthouse(canvas), scale: 1.2f);
        foreach (var (x, width, height) in new[] { (270, 130, 70), (450, 140, 80), (360, 150, 46) })
            Rock(canvas, x, 415, width, height);
    }

    static void Postcard(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 290, Seaside.Evening);
        Seaside.Sun(canvas, 130, 270, 56);
        Seaside.Cloud(canvas, 150, 70, .6f);
        Seaside.Cloud(canvas, 690, 220, .5f);
        Seaside.Sea(canvas, body, 290);
        canvas.Stamp("sailboat", 700, 310, 110);
        canvas.At(620, 30, () => Balloon(canvas), turn: 6, scale: .55f);
        // Emblem has fixed beam positions around 360, so it needs its own 720 by 440 box here. At
        // this scale its middle lands on 60 + 360 * .95 = 402, the middle of the card.
        canvas.At(60, 0, () => Emblem(canvas, Shapes.Box(0, 0, 720, 440)), scale: .95f);
        foreach (var (x, width, height) in new[] { (220, 170, 60), (580, 150, 50), (400, 280, 36) }) Rock(canvas, x, 430, width, height);
        canvas.At(160, 274, () => Chest(canvas, Blue, isOpen: false), scale: .56f);
    });

    /// <summary>Without its passenger, who sits in the basket at 85, 186.</summary>
    static void Balloon(SKCanvas canvas)
    {
        // The ropes go first, so that the skin hides their upper ends and the basket their lower
        // ones, at 204, just below its top at 201.
        foreach (int side in new[] { -1, 1 })
            canvas.DrawLine(85 + side * 52, 116, 85 + side * 40, 204, Brush.Line(Seaside.Wood.Dark, 5));
        var skin = Shapes.Around(85, 74, 158, 140);
        canvas.DrawOval(skin.Grow(5), Brush.Fill(Grape.Dark));
        // Ovals of equal height but shrinking width, 79, 54 and 22 from the middle, read as the
        // curved stripes of a balloon.
        foreach (var (share, tone) in new[] { (1f, Sun), (.68f, Mint), (.28f, Sun) })
            canvas.DrawOval(85, 74, 79 * share, 70, Brush.Fall(skin, tone.Light, tone.Base, tone.Deep));
        Slab.Draw(canvas, Shapes.Around(85, 224, 96, 46), 14, Seaside.Wood, 8, 4);
    }

    static void Chest(SKCanvas canvas, Tone tone, bool isOpen)
    {
        // A closed lid reaches down over the box, 122 against its top at 108; an open one stands
        // above it and ends at 104.
        var (box, lid) = (new SKRect(18, 108, 192, 190), isOpen ? new SKRect(22, 12, 188, 104) : new SKRect(12, 44, 198, 122));
        Slab.Draw(canvas, box, 16, tone, 10);
        Slab.Draw(canvas, lid, 30, tone, 8, shadow: !isOpen);
        if (isOpen) canvas.Round(lid.Grow(-13), 20, Brush.Fall(lid, tone.Dark, tone.Deep));
        // On an open chest the straps start at the box, since from the lid's top they would run
        // across the dark inside.
        foreach (int x in new[] { 50, 160 })
            Slab.Draw(canvas, new SKRect(x - 11, isOpen ? box.Top : lid.Top, x + 11, box.Bottom), 7, Sun, 6, 3, shadow: false);
        Slab.Draw(canvas, Shapes.Around(105, 116, 190, 18), 8, Sun, 4, 3, shadow: false);
        Slab.Draw(canvas, Shapes.Around(105, 128, 44, 50), 14, Sun, 5, 4, shadow: false);
        canvas.DrawCircle(105, 122, 7, Brush.Fill(Sun.Dark));
        canvas.DrawLine(105, 122, 105, 137, Brush.Line(Sun.Dark, 6));
    }
}
