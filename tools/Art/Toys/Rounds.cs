using Art.Look;
using SkiaSharp;
using static Art.Look.Pen;

namespace Art.Toys;

/// <summary>The toys without corners: tin, glass, barrels, magnets, pumpkin, wormhole.</summary>
static class Rounds
{
    static readonly Tone s_steel = new("steel", 0xFFFFFF, 0xC9D3E6, 0x8D99BA, 0x4D5780);
    static readonly Tone s_paper = new("paper", 0xFFFFFF, 0xFFF8E7, 0xDCC7A0, 0x8A6A3C);
    static readonly Tone s_lid = new("lid", 0xFFFFFF, 0xF7EBD2, 0xD9B987, 0x8B6436);
    static readonly Tone s_rope = new("rope", 0xFFE9A8, 0xE8B04A, 0x9E6A1C, 0x6A4410);
    static readonly Tone s_yellow = new("yellow", 0xFFF6B8, 0xFFD02E, 0xD98A10, 0x8A4306);

    public static void Can(SKCanvas canvas)
    {
        var can = Shapes.Around(0, 0, 76, 96);
        Solids.Tube(canvas, can, s_steel);
        canvas.DrawOval(0, -38, 29, 7, Brush.Line(s_steel.Deep, 2.6f));
        Solids.Band(canvas, can, -26, 58, Palette.Coral);
        Solids.Band(canvas, can, -8, 26, s_paper);
        using var star = Shapes.Star(0, 15, 11, 5.5f);
        canvas.DrawPath(star, Brush.Fill(Palette.Coral.Base).Rounded(3));
    }

    public static void Jar(SKCanvas canvas)
    {
        var glass = Shapes.Box(-38, -29, 76, 77);
        using var outside = Solids.Side(glass, 10, 4);
        using var jam = Solids.Side(Shapes.Box(-34, -16, 68, 60), 9, 4);
        canvas.DrawPath(outside, Brush.Line(Palette.Grape.Dark.WithAlpha(190), 4));
        canvas.DrawPath(outside, Brush.Fill(Palette.Rgb(0xEAF9FF)));
        canvas.DrawPath(jam, Solids.Shade(-38, 38, Palette.Grape));
        canvas.DrawOval(0, -7, 33, 7, Brush.Fill(Palette.Mix(Palette.Grape.Light, Palette.White, .3f)));
        canvas.Round(Shapes.Around(0, 18, 42, 28), 7, Brush.Fill(Palette.Sheet));
        using var heart = Shapes.Heart(0, 18, 19);
        canvas.DrawPath(heart, Brush.Fill(Palette.Grape.Base));
        canvas.DrawLine(-29, -6, -29, 28, Brush.Line(Palette.White.WithAlpha(210), 5));
        Solids.Tube(canvas, Shapes.Box(-35, -48, 70, 29), s_lid);
        for (int i = -2; i <= 2; i++)
            canvas.Round(Shapes.Around(i * 12.5f, -27, 5, 12), 2.5f, Brush.Fill(Palette.Grape.Base.WithAlpha(200)));
    }

    public static void Tnt(SKCanvas canvas)
    {
        var barrel = Shapes.Box(-34, -28, 68, 76);
        Solids.Tube(canvas, barrel, Palette.Coral, 4);
        Solids.Band(canvas, barrel.Grow(1), -12, 6, s_rope);
        Solids.Band(canvas, barrel.Grow(1), 28, 6, s_rope);
        canvas.Title("TNT", 0, 16, 25, Palette.Coral.Dark);
        using var fuse = Svg("M0 -19 C0 -38 14 -26 20 -40");
        canvas.DrawPath(fuse, Brush.Line(Palette.Rgb(0x5A4630), 5));
        canvas.DrawCircle(21, -41, 13, Brush.Radial(21, -41, 13, [Palette.Rgb(0xFFD34A), Palette.Rgb(0xFFD34A, 0)]));
        using var spark = Shapes.Star(21, -41, 9, 4, 6);
        canvas.DrawPath(spark, Brush.Fill(Palette.White));
    }

    public static void Bouncer(SKCanvas canvas)
    {
        var tube = Shapes.Around(0, 0, 74, 96);
        Solids.Tube(canvas, tube, Palette.Pink);
        for (int i = 0; i < 3; i++) Solids.Band(canvas, tube.Grow(3), -23 + i * 22, 11, s_yellow);
    }

    public static void Magnet(SKCanvas canvas, Tone tone)
    {
        using var bow = Svg("M-32 46 V-2 A32 32 0 0 1 32 -2 V46");
        canvas.DrawPath(bow, Butt(Brush.Line(tone.Dark, 34)));
        canvas.DrawPath(bow, Butt(Brush.Fall(-48, 48, tone.Light, tone.Base, tone.Deep).AsLine(28)));
        canvas.DrawArc(new(-39, -41, 39, 37), 190, 75, false, Brush.Line(Palette.White.WithAlpha(170), 4.5f));
        foreach (int side in new[] { -1, 1 })
        {
            var pole = Shapes.Around(side * 32, 35, 30, 26);
            canvas.Round(pole.Grow(2), 6, Brush.Fill(tone.Dark));
            canvas.Round(pole, 4, Brush.Fall(pole, s_steel.Light, s_steel.Base, s_steel.Deep));
        }
    }

    public static void Pumpkin(SKCanvas canvas)
    {
        using var stalk = Svg("M0 -28 Q1 -38 12 -42");
        canvas.DrawPath(stalk, Brush.Line(Palette.Rgb(0x4E8A2A), 10));
        foreach (float x in new[] { -29f, 29f, -16f, 16f, 0f })
        {
            canvas.DrawOval(x, 8, 22.5f, 38, Brush.Line(Palette.Rgb(0xA24406, 170), 4));
            SKColor[] peel = [Palette.Rgb(0xFFC36B), Palette.Rgb(0xFB8A1E), Palette.Rgb(0xD55A08)];
            canvas.DrawOval(x, 8, 22.5f, 38, Brush.Radial(x - 7, -9, 60, peel));
        }
        foreach (int side in new[] { -1, 1 }) canvas.DrawOval(side * 16, 3, 5.2f, 7.5f, Brush.Fill(Palette.Rgb(0x5B2306)));
        canvas.DrawArc(new(-13, 6, 13, 24), 20, 140, false, Brush.Line(Palette.Rgb(0x5B2306), 5));
    }

    public static void Wormhole(SKCanvas canvas)
    {
        SKColor[] rings = [Palette.Rgb(0xC79BFF), Palette.Rgb(0x8A4BE8), Palette.Rgb(0x5527B0), Palette.Rgb(0x24105E)];
        for (int i = 0; i < rings.Length; i++) canvas.DrawCircle(0, 0, 48 - i * 10.5f, Brush.Fill(rings[i]));
        for (int i = 0; i < 3; i++)
            canvas.DrawArc(
                new SKRect(-36, -36, 36, 36).Grow(-i * 7), i * 120, 70, false, Brush.Line(Palette.White.WithAlpha(200), 4));
    }

    static SKPaint Butt(SKPaint line)
    {
        line.StrokeCap = SKStrokeCap.Butt;
        return line;
    }
}
