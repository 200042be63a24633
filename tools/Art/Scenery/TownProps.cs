using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;
using static Art.Look.Pen;
using static Art.Scenery.Backdrop;
using static Art.Scenery.Outlines;

namespace Art.Scenery;

/// <summary>What stands on a quay or a pier. Each stands on the origin, in pixels of the design.</summary>
static class TownProps
{
    public static readonly Tone Iron = new("iron", 0x7F8BD0, 0x4C56A3, 0x343B7C, 0x1B2050);

    /// <summary>Planks from a height down to the foot of the backdrop, wider as they come nearer.</summary>
    public static void Boardwalk(this SKCanvas canvas, float top)
    {
        var wood = BeachProps.Wood;
        var random = new Random(3);
        canvas.DrawRect(Band(top - 6, View.Bottom), Brush.Fill(wood.Deep));
        for (float y = top, depth = 34; y < View.Bottom; y += depth, depth *= 1.11f)
        {
            for (float x = View.Left - random.Next(500), length; x < View.Right; x += length)
            {
                length = depth * random.Next(9, 15);
                var plank = Shapes.Box(x, y, length - 5, depth - 5);
                var colour = Mix(Rgb(0xF8D69E), Rgb(0xE2A562), (y - top) / 1500 + random.NextSingle() * .3f);
                canvas.Round(plank, 6, Brush.Fall(plank, Mix(colour, White, .2f), colour, colour));
                float grain = y + depth * (.3f + random.NextSingle() * .4f);
                canvas.DrawLine(x + length * .2f, grain, x + length * .55f, grain, Brush.Line(wood.Deep.WithAlpha(40), depth / 18));
                foreach (float nail in new[] { plank.Left + depth * .3f, plank.Right - depth * .3f })
                    canvas.DrawOval(nail, plank.MidY, depth / 13, depth / 18, Brush.Fill(wood.Deep.WithAlpha(170)));
            }
        }
    }

    /// <summary>Posts along the edge of a boardwalk, with a rope between them.</summary>
    public static void Railing(this SKCanvas canvas, float foot)
    {
        for (int x = -1760; x < View.Right; x += 290) canvas.Rod($"M{x} {foot - 76}q145 70 290 0", 8, Plaster);
        for (int x = -1760; x < View.Right; x += 290)
        {
            canvas.Inked(Shapes.Box(x - 21, foot - 108, 42, 112), 14, BeachProps.Wood);
            canvas.Rod($"M{x - 21} {foot - 80}h42m0 13h-42", 7, Plaster);
        }
    }

    /// <summary>About 700 high.</summary>
    public static void Lamp(SKCanvas canvas)
    {
        canvas.GroundShadow(0, 0, 170);
        canvas.Glow(0, -610, 220, Sun.Light.WithAlpha(170));
        canvas.Rod("M0-20V-550", 18, Iron);
        canvas.Inked(Svg("M-44 0Q-20-30-20-110H20Q20-30 44 0Z"), Iron);
        canvas.Inked(Figure(-30, -556, -48, -650, 48, -650, 30, -556),
            Sun with { Light = White, Base = Sun.Light, Dark = Iron.Dark });
        canvas.Inked(Svg("M-64-648Q-16-668 0-710Q16-668 64-648Z"), Iron);
        canvas.Rod("M-32-552H32", 10, Iron);
    }

    /// <summary>A sagging line with something hung on it at even steps.</summary>
    public static void Garland(this SKCanvas canvas, SKPoint from, SKPoint to, float sag, float step, Action<Tone> hang)
    {
        using var line = Svg($"M{from.X} {from.Y}Q{(from.X + to.X) / 2} {(from.Y + to.Y) / 2 + sag * 2} {to.X} {to.Y}");
        canvas.DrawPath(line, Brush.Line(Iron.Dark, 4));
        using var measure = new SKPathMeasure(line);
        for (int i = 1; i * step < measure.Length - step / 2; i++)
        {
            measure.GetPositionAndTangent(i * step, out var place, out var along);
            canvas.At(place.X, place.Y, () => hang(Bright[i % Bright.Length]),
                float.RadiansToDegrees(MathF.Atan(along.Y / along.X)));
        }
    }

    public static void Pennant(SKCanvas canvas, Tone tone) => canvas.Inked(Figure(-24, 0, 24, 0, 0, 58), tone, rim: 5);

    public static void Bulb(this SKCanvas canvas, float x, float y, float radius, SKColor colour)
    {
        canvas.Glow(x, y, radius * 4, colour.WithAlpha(190));
        canvas.DrawCircle(x, y, radius, Brush.Radial(x, y, radius, [White, White, colour]));
    }

    public static void Barrel(SKCanvas canvas)
    {
        canvas.GroundShadow(4, 0, 200);
        canvas.Inked(Svg("M-58 0Q-92-95-58-190H58Q92-95 58 0Z"), BeachProps.Wood, () =>
        {
            canvas.DrawPath(Svg("M-22 0Q-36-95-22-190M22 0Q36-95 22-190"), Brush.Line(BeachProps.Wood.Deep, 4));
            canvas.Rod("M-90-46H90M-90-144H90", 12, Grey);
        });
    }

    public static void Crate(SKCanvas canvas)
    {
        canvas.Inked(Shapes.Box(-80, -160, 160, 160), 8, CountryProps.Bark);
        canvas.Rod("M-66-14L66-146", 22, BeachProps.Wood);
        canvas.Rod("M-68-12V-148H68V-12Z", 22, BeachProps.Wood);
    }

    /// <summary>A fishing boat, 340 long; the origin is on the waterline.</summary>
    public static void Trawler(SKCanvas canvas, Tone tone)
    {
        canvas.Rod("M70-60V-250M30-200H110", 7, BeachProps.Wood);
        canvas.Inked(Figure(74, -252, 126, -236, 74, -220), Sun, rim: 5);
        canvas.Inked(Shapes.Box(-84, -206, 34, 60), 6, Sun);
        canvas.Inked(Shapes.Box(-110, -150, 130, 100), 10, Plaster);
        canvas.Rod("M-120-152H30", 14, tone);
        foreach (int x in new[] { -74, -18 }) canvas.Puffs(Blue, (x, -110, 14));
        canvas.Inked(Svg("M-160-62Q20-50 180-92Q160-30 120 0H-136Z"), tone,
            () => canvas.DrawPath(Svg("M-160-40Q20-28 180-68"), Brush.Line(White, 11)));
        canvas.DrawLine(-156, 3, 146, 3, Brush.Line(White.WithAlpha(230), 9));
    }

    /// <summary>A booth under a striped awning, 340 wide, with an <see cref="Icons.Emoji"/> icon as its goods.</summary>
    public static void Stall(SKCanvas canvas, Tone tone, string wares)
    {
        canvas.GroundShadow(0, 2, 420);
        canvas.Inked(Shapes.Box(-140, -300, 280, 200), 4, Sun with { Light = Sun.Deep, Deep = Sun.Light });
        canvas.Rod("M-142-110V-300M142-110V-300", 12, Plaster);
        for (int i = -1; i <= 1; i++) canvas.Stamp(wares, i * 86, -168, 92, i * 6);
        canvas.Inked(Shapes.Box(-152, -120, 304, 120), 10, tone,
            () => canvas.DrawPath(Shapes.Star(0, -54, 38, 18), Brush.Fill(White)));
        canvas.Rod("M-160-120H160", 16, Plaster);
        string scallops = string.Concat(Enumerable.Repeat("q-25 52-50 0", 7));
        canvas.Inked(Svg($"M-175-290L-130-390H130L175-290{scallops}Z"), tone, () =>
        {
            for (int x = -125; x < 125; x += 100)
                canvas.DrawPath(Figure(x * .74f, -390, x, -290, x, -250, x + 50, -250, x + 50, -290, (x + 50) * .74f, -390),
                    Brush.Fill(Sheet));
        });
        for (int x = -130; x <= 130; x += 52) canvas.Bulb(x, -394, 8, Sun.Light);
    }
}
