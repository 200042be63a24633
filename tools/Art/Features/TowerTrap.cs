/*
 * Builds named, sized pictures whose contents are drawn in code on a Skia canvas. Gate, Keep and
 * SmallCastle are put together from Turret and Arch, Terrace makes the top of both the keep and
 * the breaking ledge, and Shape, Rounding and Bricks give these parts a common look. Scenes are
 * painted from back to front, so later parts hide the joins and lower ends of earlier ones. Shared
 * state is limited to constants, and the grains in the sand come from a fixed seed.
 */
using Art.Atlas;
using Art.Icons;
using Art.Look;
using Art.Scenery;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;

namespace Art.Features;

/// <summary>Crumbly Castle: a sandcastle in parts that stack to any height, and ledges that break in three.</summary>
sealed class TowerTrap : FeatureArt
{
    static readonly Tone s_sand = new("sand", 0xFFE2A0, 0xF3BC68, 0xCF8A3E, 0x8A4F1C);

    /// <summary>
    /// Neighbouring pieces run through the same points along a crack, for example 170,-40 down to
    /// 176,280, so a change to one needs the same change in the other or a gap opens. The outer
    /// edges lie 40 outside the 480 by 240 picture and do not show.
    /// </summary>
    static readonly string[] s_chunks =
    [
        "M-40 -40 H170 L160 40 L182 80 L150 130 L176 280 H-40 Z",
        "M170 -40 L160 40 L182 80 L150 130 L176 280 H320 L336 136 L306 84 L326 36 L316 -40 Z",
        "M316 -40 L326 36 L306 84 L336 136 L320 280 H520 V-40 Z",
    ];

    /// <summary>
    /// This names a picture from Sprites, so a rename there has to be made here too.
    /// </summary>
    protected override string[] MenuSprites => ["postcard"];

    protected override IEnumerable<Picture> Sprites() =>
    [
        new("sky", 8, 256, (canvas, body) =>
            canvas.DrawRect(body, Brush.Fall(body, Rgb(0x6C7BF0), Rgb(0x3FAEF5), Rgb(0x8FDCFF), Rgb(0xE2F8FF)))),
        new("wall", 600, 200, Wall),
        new("gate", 1080, 760, Gate),
        new("keep", 860, 900, Keep),
        new("window", 130, 190, (canvas, body) => Arch(canvas, body)),
        new("banner", 130, 210, Banner),
        new("cloud", 380, 170, (canvas, _) => Seaside.Cloud(canvas, 190, 114, 2.5f)),
        new("palm", 560, 700, (canvas, _) => canvas.At(240, 670, () => BeachProps.Palm(canvas, 60), scale: .75f)),
        new("mark", 52, 46, (canvas, _) =>
            Shape(canvas, "M4 4 H48 L26 42 Z", Green, Brush.Fall(0, 46, Green.Light, Green.Base))),
        new("postcard", 804, 440, Postcard),
        new("emblem", 720, 440, (canvas, _) => SmallCastle(canvas, 360, 430)),
        .. Emoji.All(1, "bucket", "hibiscus", "kite", "sailboat", "umbrella-on-ground"),
        new("starfish", 84, 84, (canvas, _) => Starfish(canvas, 42, 44, 40)),
        .. s_chunks.Select((outline, i) => new Picture($"ledge-{i}", 480, 240, (canvas, _) => Chunk(canvas, outline))),
    ];

    protected override IEnumerable<Picture> Backdrops() =>
    [
        new("beach", 2304, 400, (canvas, body) =>
        {
            Seaside.Sea(canvas, body, 0);
            Seaside.Sand(canvas, body, 130);
        }),
    ];

    /// <summary>
    /// The fill covers the inner half of the line, so about 4.5 of its 9 stay visible around the
    /// shape.
    /// </summary>
    static void Shape(SKCanvas canvas, string outline, Tone tone, SKPaint fill)
    {
        using var path = Svg(outline);
        canvas.DrawPath(path, Brush.Line(tone.Dark, 9));
        canvas.DrawPath(path, fill);
    }

    /// <summary>
    /// Light peaks a fifth of the way across and the shade deepens to the right edge, which makes a
    /// flat shape look round. Only Left and Right are read, so the roof can pass a rectangle
    /// without height.
    /// </summary>
    static SKPaint Rounding(SKRect r, Tone tone) =>
        Brush.Slope(new(r.Left, 0), new(r.Right, 0), [tone.Base, tone.Light, tone.Base, tone.Deep], [0, .2f, .65f, 1]);

    /// <summary>Bricks scratched into sand; they repeat every second row.</summary>
    static void Bricks(SKCanvas canvas, SKRect r, float height)
    {
        var joint = Brush.Line(s_sand.Deep.WithAlpha(120), height / 16);
        // Rows start half a brick off the top, and row -1 fills the gap above. In Wall, 200 high
        // with bricks of 100, they start at -50, 50 and 150: what is cut off row 1 at the bottom
        // is what row -1 shows at the top, so stacked walls join.
        for (int row = -1; row * height < r.Height; row++)
        {
            float y = r.Top + (row + .5f) * height;
            canvas.DrawLine(r.Left, y + height / 16, r.Right, y + height / 16, Brush.Line(White.WithAlpha(70), height / 20));
            canvas.DrawLine(r.Left, y, r.Right, y, joint);
            // Upright joints are 1.6 heights apart and shift by .8 in alternate rows. For row -1
            // the remainder is -1, not 0, so it lines up with row 1.
            for (float x = r.Left + (row % 2 == 0 ? .8f : 1.6f) * height; x < r.Right; x += 1.6f * height)
                canvas.DrawLine(x, y, x, y + height, joint);
        }
        var random = new Random(5);
        for (int i = 0; i < r.Width * r.Height / 900; i++)
            canvas.DrawCircle(r.Left + r.Width * random.NextSingle(), r.Top + r.Height * random.NextSingle(), 2,
                Brush.Fill(s_sand.Dark.WithAlpha(45)));
    }

    static void Wall(SKCanvas canvas, SKRect body)
    {
        canvas.ClipRect(body);
        canvas.DrawRect(body, Brush.Fill(s_sand.Dark));
        // Only the sides lose 5, which leaves the dark edge there; a line at the top or bottom
        // would show between stacked walls.
        canvas.ClipRect(SKRect.Inflate(body, -5, 0));
        canvas.DrawRect(body, Rounding(body, s_sand with { Light = Mix(s_sand.Light, s_sand.Base, .5f) }));
        Bricks(canvas, body, 100);
    }

    /// <summary>A round tower with battlements, or with a roof and a flag.</summary>
    static void Turret(SKCanvas canvas, SKRect r, Tone? roof = null)
    {
        canvas.Round(r.Grow(5), 18, Brush.Fill(s_sand.Dark));
        canvas.Within(r, 14, () =>
        {
            canvas.DrawRect(r, Rounding(r, s_sand));
            Bricks(canvas, r, 56);
            canvas.DrawRect(Shapes.Box(r.Left, r.Top, r.Width, 44), Brush.Soft(s_sand.Dark.WithAlpha(80), 8));
        });
        var crown = new SKRect(r.Left - 14, r.Top - 20, r.Right + 14, r.Top + 24);
        if (roof is { } tone)
        {
            // The roof outline peaks at -180 for a width of 200, so its scaled peak also lies .9
            // widths up, where the flagpole starts: 135 for a tower 150 wide.
            float tip = r.Top - r.Width * .9f;
            canvas.DrawLine(r.MidX, tip, r.MidX, tip - 64, Brush.Line(s_sand.Dark, 7));
            canvas.At(r.MidX, tip - 66, () =>
                Shape(canvas, "M4 0 Q34 2 66 20 Q34 36 4 38 Z", Coral, Brush.Fall(0, 38, Coral.Light, Coral.Base)));
            canvas.At(r.MidX, r.Top, () => Shape(canvas, "M-112 0 Q-40 -70 0 -180 Q40 -70 112 0 Z", tone,
                Rounding(new(-90, 0, 90, 0), tone)), scale: r.Width / 200);
        }
        else
        {
            // Gaps are half a battlement wide, so count battlements and count - 1 gaps take count
            // * 1.5 - .5 widths. A tower 780 wide has a crown of 808 and 8 battlements of about
            // 70.3, the last flush with the crown's end.
            int count = Math.Max(3, (int)(r.Width / 90));
            float width = crown.Width / (count * 1.5f - .5f);
            for (int i = 0; i < count; i++) Slab.Draw(
                canvas, Shapes.Box(crown.Left + i * width * 1.5f, crown.Top - 42, width, 60), 10, s_sand, 4, shadow: false);
        }
        Slab.Draw(canvas, crown, 14, s_sand, 10, shadow: false);
    }

    static void Arch(SKCanvas canvas, SKRect r)
    {
        Opening(r.Grow(4), Brush.Fill(s_sand.Dark));
        Opening(r, Brush.Fall(r, Sheet, s_sand.Light));
        Opening(r.Grow(-r.Width * .11f), Brush.Fall(r, Grape.Dark, Grape.Deep, Grape.Base));

        void Opening(SKRect part, SKPaint paint)
        {
            canvas.Round(part, part.Width / 2, paint);
            // The first shape rounds the foot as well as the arch; this one starts below the curve
            // and squares the foot to a radius of 8.
            canvas.Round(part with { Top = part.Top + part.Width / 2 }, 8, paint);
        }
    }

    static void Starfish(SKCanvas canvas, float x, float y, float size)
    {
        using var star = Shapes.Star(x, y, size * .8f, size * .34f, turn: -75);
        canvas.DrawPath(star, Brush.Fill(Coral.Dark).Rounded(size * .36f));
        canvas.DrawPath(star, Brush.Fall(y - size, y + size, Coral.Light, Coral.Base).Rounded(size * .2f));
    }

    static void Banner(SKCanvas canvas, SKRect body)
    {
        Shape(canvas, "M14 10 H116 V204 L65 166 L14 204 Z", Grape, Brush.Fall(body, Grape.Light, Grape.Base, Grape.Deep));
        canvas.DrawPath(Shapes.Star(65, 88, 32, 15), Brush.Fill(Sun.Light).Rounded(6));
        Slab.Draw(canvas, Shapes.Box(0, 2, 130, 16), 8, Seaside.Wood, 4, 3, shadow: false);
    }

    static void Gate(SKCanvas canvas, SKRect body)
    {
        canvas.DrawOval(540, 660, 600, 110, Brush.Line(White, 18));
        canvas.DrawOval(540, 660, 600, 110, Brush.Fall(560, 770, Blue.Base, Rgb(0x55D6E8)));
        canvas.DrawOval(540, 650, 520, 62, Brush.Line(White.WithAlpha(130), 7));
        Turret(canvas, new(150, 220, 930, 640));
        Arch(canvas, new(410, 268, 670, 520));
        foreach (float x in new[] { 40, 860 })
        {
            Turret(canvas, Shapes.Box(x, 300, 180, 360), Grape);
            Arch(canvas, Shapes.Box(x + 52, 380, 76, 116));
        }
        Starfish(canvas, 280, 590, 36);
        canvas.Stamp("crab", 820, 670, 110, -8);
    }

    static void Keep(SKCanvas canvas, SKRect body)
    {
        Turret(canvas, new(80, 400, 230, 720), Pink);
        Turret(canvas, new(630, 400, 780, 720), Mint);
        Turret(canvas, new(290, 300, 570, 700), Grape);
        Arch(canvas, new(120, 470, 190, 576));
        Arch(canvas, new(670, 470, 740, 576));
        Arch(canvas, new(330, 370, 530, 660));
        Shape(canvas, "M30 790 L130 896 H730 L830 790 Z", s_sand, Brush.Fall(800, 900, s_sand.Deep, s_sand.Base));
        Terrace(canvas, new(10, 640, 850, 826));
    }

    /// <summary>A pale top to stand on, with bunting along its edge.</summary>
    static void Terrace(SKCanvas canvas, SKRect r)
    {
        Slab.Draw(canvas, r, 44, s_sand with { Light = White, Base = Rgb(0xFFE9B8) }, 44, shadow: false);
        Tone[] tones = [Grape, Pink, Mint];
        // Counting by 58 while spacing by 52 leaves room at the ends: a width of 840 gives 14
        // pennants from -338 to 338 about the middle, and a width below 58 gives none.
        int count = (int)(r.Width / 58);
        for (int i = 0; i < count; i++)
        {
            var tone = tones[i % 3];
            canvas.At(r.MidX + (i - (count - 1) / 2f) * 52, r.Bottom - 34, () =>
                Shape(canvas, "M-36 0 H36 L0 76 Z", tone, Brush.Fall(0, 60, tone.Light, tone.Base)), scale: .56f);
        }
    }

    static void Chunk(SKCanvas canvas, string outline)
    {
        using var piece = Svg(outline);
        // Each call draws the whole ledge and lets one piece through, so the three pictures laid
        // on the same spot match across the cracks.
        canvas.ClipPath(piece);
        Shape(canvas, "M36 130 Q60 186 130 184 Q170 226 240 214 Q320 244 370 200 Q440 196 450 130 Z", s_sand,
            Brush.Fall(140, 230, s_sand.Deep, s_sand.Base));
        Terrace(canvas, new(6, 14, 474, 152));
        var crack = Brush.Line(s_sand.Deep.WithAlpha(150), 5);
        // SrcATop colours only what is already painted, so the crack stops at the ledge's edge and
        // leaves the empty background clear.
        crack.BlendMode = SKBlendMode.SrcATop;
        canvas.DrawPath(piece, crack);
    }

    /// <summary>
    /// From foot to flag the castle measures about 764, which .54 turns into some 413; with its
    /// foot at 430 it fits the emblem's 440. A caller's scale multiplies with this one, as the .9
    /// in Postcard does.
    /// </summary>
    static void SmallCastle(SKCanvas canvas, float x, float foot) => canvas.At(x, foot, () =>
    {
        Turret(canvas, new(-110, -500, 110, -100), Grape);
        Arch(canvas, new(-44, -446, 44, -320));
        Turret(canvas, new(-300, -220, 300, 0));
        Turret(canvas, new(-440, -300, -270, 0), Pink);
        Turret(canvas, new(270, -300, 440, 0), Mint);
        foreach (int side in new[] { -1, 1 }) Arch(canvas, Shapes.Around(side * 355, -180, 70, 106));
        Arch(canvas, new(-90, -176, 90, 0));
        canvas.Part(0, -50, 200, Coins.Heap);
        Starfish(canvas, -186, -80, 40);
    }, scale: .54f);

    static void Postcard(SKCanvas canvas, SKRect body) => Seaside.Framed(canvas, body, () =>
    {
        Seaside.Sky(canvas, body, 250, Seaside.Evening);
        Seaside.Sun(canvas, 690, 220, 46);
        Seaside.Cloud(canvas, 150, 80, .9f);
        Seaside.Cloud(canvas, 620, 70, .7f);
        Seaside.Sea(canvas, body, 250);
        Seaside.Sand(canvas, body, 324);
        canvas.At(56, 390, () => BeachProps.Palm(canvas, 80), scale: .34f);
        canvas.At(402, 400, () => SmallCastle(canvas, 0, 0), scale: .9f);
        canvas.Stamp("kite", 730, 100, 90);
        canvas.Stamp("crab", 700, 382, 76);
    });
}
