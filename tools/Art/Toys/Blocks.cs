/*
 * Paints toys with corners around the origin of the canvas, with y growing downwards, so the
 * caller has to place the canvas first. Each method lets Solids lay down the body and then paints
 * details over it; drawn earlier, they would be covered. The materials have fixed tones, while
 * Colour takes its tone from the caller and picks a sign for it by name through Mark.
 */
using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Toys;

/// <summary>The toys with corners: wood, cardboard, ice, stone, coloured boxes, columns.</summary>
static class Blocks
{
    static readonly Tone s_wood = new("wood", 0xF8C98A, 0xD9904A, 0xA65F2A, 0x5E3010);
    static readonly Tone s_cardboard = new("cardboard", 0xFFDDA6, 0xEBAF67, 0xBE7C3A, 0x6E3F17);
    static readonly Tone s_ice = new("ice", 0xDDFBFF, 0x8FE0FF, 0x45AEEB, 0x1E6DB5);
    static readonly Tone s_stone = new("stone", 0xDDE1F2, 0xA9B0CC, 0x737BA0, 0x3E4468);
    static readonly Tone s_plaster = new("column", 0xFFFFFF, 0xF3E6D6, 0xC7A98F, 0x7B5A4A);

    public static void Wood(SKCanvas canvas)
    {
        Solids.Block(canvas, Shapes.Around(0, 0, 98, 78), s_wood, 10, .16f);
        using var grain = Svg("M-30 -12 C-14 -17 -6 -7 36 -12 M-40 4 C-18 -1 -4 9 24 4 M-32 20 C-14 15 -6 25 38 20");
        canvas.DrawPath(grain, Brush.Line(Palette.Rgb(0xA65F2A, 150), 2.6f));
        canvas.DrawOval(20, 4, 5.5f, 4, Brush.Fill(Palette.Rgb(0x9A5626, 170)));
    }

    public static void Box(SKCanvas canvas)
    {
        Solids.Block(canvas, Shapes.Around(0, 0, 94, 92), s_cardboard, 7, .2f);
        // The tape runs from y -44, just inside the top edge at -46, to just above the middle.
        canvas.DrawRect(Shapes.Box(-9.5f, -44, 19, 43), Brush.Fill(Palette.Rgb(0xFFF1CF, 215)));
        // Two arrows pointing up; the second is the first moved 14 to the right, so change both
        // alike.
        using var arrows = Svg("M19 26 V10 M14 15 L19 9 L24 15 M33 26 V10 M28 15 L33 9 L38 15");
        canvas.DrawPath(arrows, Brush.Line(Palette.Rgb(0x9A5A22), 3.4f));
    }

    public static void Ice(SKCanvas canvas)
    {
        Solids.Block(canvas, Shapes.Around(0, 0, 94, 92), s_ice, 14, .2f);
        // Both ends are 18 wide, which makes a slanted band of even width; its low alpha lets the
        // ice show through.
        using var glint = Shapes.Polygon(new(-34, 36), new(-2, -20), new(16, -20), new(-16, 36));
        canvas.DrawPath(glint, Brush.Fill(Palette.White.WithAlpha(70)));
        canvas.DrawLine(-34, -12, -34, 8, Brush.Line(Palette.White.WithAlpha(220), 4.5f));
        // A line one unit long but 4.5 wide leaves a small dab below the long streak.
        canvas.DrawLine(-34, 17, -34, 18, Brush.Line(Palette.White.WithAlpha(220), 4.5f));
        canvas.DrawCircle(24, 22, 4.4f, Brush.Fill(Palette.White.WithAlpha(170)));
        canvas.DrawCircle(30, 11, 3, Brush.Fill(Palette.White.WithAlpha(170)));
    }

    public static void Stone(SKCanvas canvas)
    {
        Solids.Block(canvas, Shapes.Around(0, 0, 96, 92), s_stone, 21, .22f);
        var dent = Brush.Fill(Palette.Rgb(0x7F87AC, 130));
        canvas.DrawOval(-19, 15, 8, 4.5f, dent);
        canvas.DrawOval(21, -5, 6, 4, dent);
        canvas.DrawOval(10, 28, 5, 3, dent);
    }

    public static void Colour(SKCanvas canvas, Tone tone)
    {
        Solids.Block(canvas, Shapes.Around(0, 0, 94, 92), tone, 15, .18f);
        // Mark makes a new path on each call, so it is disposed of here. It knows tones by name
        // and gives any other name the star: a new colour needs its own case there, or it shares
        // that sign.
        using var mark = Mark(tone);
        // The same sign, 4 lower and in the deep colour, goes first, so that only its lower rim
        // shows under the pale one.
        canvas.At(0, 4, () => canvas.DrawPath(mark, Brush.Fill(tone.Deep.WithAlpha(150)).Rounded(4)));
        canvas.DrawPath(mark, Brush.Fill(Palette.Mix(tone.Light, Palette.White, .55f)).Rounded(4));
    }

    public static void Column(SKCanvas canvas)
    {
        Solids.Tube(canvas, Shapes.Around(0, 0, 38, 84), s_plaster);
        for (int i = -1; i <= 1; i++) canvas.DrawLine(i * 9, -34, i * 9, 34, Brush.Line(Palette.Rgb(0xB5957C, 120), 2.6f));
        // Base and top are centred on the ends of the shaft at y 42 and -42 and hide them, so the
        // column is 98 high in all. The grooves end at 34, just short of their inner edges at 35.
        Solids.Block(canvas, Shapes.Around(0, 42, 54, 14), s_plaster, 5, .3f);
        Solids.Block(canvas, Shapes.Around(0, -42, 54, 14), s_plaster, 5, .35f);
    }

    /// <summary>Each colour has its own sign, so that colour is never all that tells boxes apart.</summary>
    static SKPath Mark(Tone tone) => tone.Name switch
    {
        "sun" => Svg("M-18 8 a18 18 0 1 0 36 0 a18 18 0 1 0 -36 0 z"),
        "mint" => Shapes.Heart(0, 8, 42),
        "coral" => Shapes.Polygon(new(0, -12), new(21, 24), new(-21, 24)),
        "green" => Shapes.Polygon(new(0, -16), new(21, 8), new(0, 32), new(-21, 8)),
        "grape" => Svg("M-16 -8 h32 v32 h-32 z"),
        "pink" => Svg("M-6 -14 h12 v16 h16 v12 h-16 v16 h-12 v-16 h-16 v-12 h16 z"),
        _ => Shapes.Star(0, 8, 24, 13),
    };
}
