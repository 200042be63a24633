/*
 * Gives the canvas the pieces that places are built from: glows, shadows, icons, clouds, hills,
 * sea and sand. Hills and Sand take their outlines from Below, fed with heights from Wave, and
 * scenes call those two directly for ground of their own. Later paint covers earlier paint, so a
 * scene calls these from far to near. Sea and Sand seed their own Random with a constant, so the
 * same band gets the same ripples and grains each time.
 */
using Art.Icons;
using Art.Look;
using SkiaSharp;
using static Art.Look.Palette;

namespace Art.Scenery;

/// <summary>What backdrops are painted from: sky, hills, sea and sand, each across a band of the picture.</summary>
static class Landscape
{
    /// <summary>
    /// The alpha falls to a third halfway and to nothing at the rim, so the disc shows no edge: 215
    /// goes to 71, then 0.
    /// </summary>
    public static void Glow(this SKCanvas canvas, float x, float y, float radius, SKColor colour) => canvas.DrawCircle(
        x, y, radius, Brush.Radial(x, y, radius, [colour, colour.WithAlpha((byte)(colour.Alpha / 3)), colour.WithAlpha(0)]));

    /// <summary>The soft shadow of something that stands on the ground.</summary>
    public static void GroundShadow(this SKCanvas canvas, float x, float y, float width) =>
        canvas.DrawOval(x, y, width / 2, width * .055f, Brush.Soft(Rgb(0x7A4A1E, 95), width * .03f));

    /// <summary>Draws an <see cref="Emoji"/> icon centred on a point.</summary>
    public static void Stamp(this SKCanvas canvas, string emoji, float x, float y, float size, float turn = 0) =>
        canvas.At(x, y, () => Emoji.Draw(canvas, emoji), turn, size / 100);

    /// <summary>Draws an <see cref="Emoji"/> icon standing on a point of the ground.</summary>
    public static void Prop(this SKCanvas canvas, string emoji, float x, float foot, float size, float turn = 0)
    {
        // The shadow goes first so that the icon covers it. At size 200 and foot 1000, the shadow
        // lies at 994 and the icon's centre at 910.
        canvas.GroundShadow(x, foot - size * .03f, size * .8f);
        canvas.Stamp(emoji, x, foot - size * .45f, size, turn);
    }

    /// <summary>A scene under a sunny sky, within rounded corners and a thin rim.</summary>
    public static void Outdoors(this SKCanvas canvas, SKRect body, float horizon, Action scene)
    {
        // Filled before the scene, which covers all but the grown edge; that edge is the rim. The
        // radius of 45 is the inner 40 plus the growth of 5.
        canvas.Round(body.Grow(5), 45, Brush.Fill(SheetLine));
        canvas.Within(body, 40, () =>
        {
            // The gradient starts at y 0 and not at the top of the body, so the horizon is a
            // canvas coordinate too.
            canvas.DrawRect(body, Brush.Fall(0, horizon, Rgb(0x3DB4F5), Rgb(0xA5E5FC), Rgb(0xFFF0C9)));
            scene();
        });
    }

    /// <summary>
    /// Joins the puffs and a flat base into one path and fills it once. Drawn one by one, the parts
    /// of a translucent cloud would show denser patches where they overlap.
    /// </summary>
    public static void Cloud(this SKCanvas canvas, float x, float y, float size, byte alpha = 255)
    {
        (float X, float Y, float Radius)[] puffs =
            [(0, 0, .34f), (-.36f, .08f, .24f), (.36f, .1f, .22f), (.14f, -.16f, .26f), (-.16f, -.14f, .24f)];
        using var outline = new SKPathBuilder();
        foreach (var puff in puffs) outline.AddCircle(x + puff.X * size, y + puff.Y * size, puff.Radius * size);
        // A pill, since its corner radius is half its height. At size 200 it is 300 by 56 and ends
        // 68 below y, where the shading ends too.
        var foot = Shapes.Around(x, y + .2f * size, 1.5f * size, .28f * size);
        outline.AddRoundRect(foot, foot.Height / 2, foot.Height / 2);
        using var cloud = outline.Detach();
        var white = White.WithAlpha(alpha);
        canvas.DrawPath(cloud, Brush.Fall(y - .4f * size, foot.Bottom, white, white, Rgb(0xC4E9FC, alpha)));
    }

    /// <summary>The part of a band below a curve, which is given as its height at each x.</summary>
    public static SKPath Below(SKRect band, Func<float, float> heightAt)
    {
        using var outline = new SKPathBuilder();
        outline.MoveTo(band.Left, band.Bottom);
        // Joins samples 8 apart with straight lines. Running to Right + 8 puts the last sample on
        // or past the right edge: a band from 0 to 20 is sampled at 0, 8, 16 and 24.
        for (float x = band.Left; x < band.Right + 8; x += 8) outline.LineTo(x, heightAt(x));
        outline.LineTo(band.Right + 8, band.Bottom);
        outline.Close();
        return outline.Detach();
    }

    /// <summary>A smooth wave between about -1 and 1.</summary>
    public static float Wave(float x, float length, float phase) =>
        (MathF.Sin(x / length + phase) + MathF.Sin(x / length * 2.3f + phase * 1.7f) * .35f) / 1.2f;

    public static void Hills(this SKCanvas canvas, SKRect band, float length, float phase, SKColor top, SKColor foot)
    {
        // Smaller y is higher: a wave of -1 puts a crest at the band's top, and 1 puts a valley
        // 20% below its foot. What is painted next must therefore overlap the foot.
        using var hills = Below(band, x => band.Top + band.Height * .6f * (1 + Wave(x, length, phase)));
        canvas.DrawPath(hills, Brush.Fall(band, top, foot));
    }

    public static void Sea(this SKCanvas canvas, SKRect band, params SKColor[] farToNear)
    {
        canvas.DrawRect(band, Brush.Fall(band, farToNear));
        canvas.DrawRect(band, Brush.Fall(band.Top, band.Top + 26, White.WithAlpha(150), White.WithAlpha(0)));
        var random = new Random(5);
        int count = (int)(band.Width / 24);
        for (int i = 0; i < count; i++)
        {
            // Squaring near crowds the ripples towards the horizon: at .5 a ripple lies a quarter
            // of the way down, reaches 51 to each side and is 4 thick. The cast keeps the division
            // from rounding down to 0.
            float near = i / (float)count, length = 16 + 70 * near;
            float x = band.Left + random.NextSingle() * band.Width, y = band.Top + 8 + (band.Height - 16) * near * near;
            using var ripple = new SKPathBuilder();
            ripple.MoveTo(x - length, y);
            ripple.QuadTo(x - length / 2, y - 7 * near, x, y);
            ripple.QuadTo(x + length / 2, y + 7 * near, x + length, y);
            canvas.DrawPath(ripple.Detach(), Brush.Line(White.WithAlpha((byte)random.Next(60, 130)), 2 + 4 * near));
        }
    }

    /// <summary>A beach from the band's top down, with foam and wet sand along its shore.</summary>
    public static void Sand(this SKCanvas canvas, SKRect band)
    {
        // A positive frill lifts the edge into scallops, a negative one presses it down. Adding
        // lower to the sine's angle keeps the scallops of the layers from lining up.
        SKPath Shore(float lower, float frill) =>
            Below(band, x => band.Top + lower + 18 * Wave(x, 260, 1) - frill * MathF.Abs(MathF.Sin(x / 47 + lower)));

        // Each layer fills everything below its edge and leaves a strip of the one before, so the
        // order from water through foam to dry sand must stay. The first three start above the
        // band's top and need the sea behind them.
        canvas.DrawPath(Shore(-62, 10), Brush.Fill(Rgb(0xB5F7EE, 110)));
        canvas.DrawPath(Shore(-28, 12), Brush.Fill(White.WithAlpha(120)));
        canvas.DrawPath(Shore(-10, 9), Brush.Fill(White.WithAlpha(240)));
        canvas.DrawPath(Shore(4, -7), Brush.Fill(Rgb(0xEBC784)));
        canvas.DrawPath(Shore(30, 0), Brush.Fall(band, Rgb(0xFFF0C4), Rgb(0xFBD98F), Rgb(0xEDB866)));

        var random = new Random(9);
        for (int i = 0; i < band.Width / 10; i++)
        {
            float near = random.NextSingle();
            float x = band.Left + random.NextSingle() * band.Width, y = band.Top + 70 + band.Height * near;
            var colour = i % 2 == 0 ? White.WithAlpha(100) : Rgb(0xC08A46, 70);
            canvas.DrawOval(x, y, 3 + 8 * near, 1.5f + 3 * near, Brush.Fill(colour));
            // One grain in 14 also gets a long, faint ridge, with the grain's own point as the
            // control that bends it upwards.
            if (i % 14 != 0) continue;
            using var dune = new SKPathBuilder();
            dune.MoveTo(x - 190, y + 30);
            dune.QuadTo(x, y, x + 210, y + 38);
            canvas.DrawPath(dune.Detach(), Brush.Line(Rgb(0xD9A45C, 55), 7 + 8 * near));
        }
    }
}
