/*
 * Draws three clouds of smoke and three of dust from the same recipe, which differ in seed,
 * softness and size. Balls lays out the circles, and Cloud paints them into one blurred layer.
 * Seeds are fixed, so each run places the balls alike, as long as the order of the random calls
 * stays.
 */
using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Effects;

/// <summary>Smoke and dust as bundles of balls: firm clouds for a shot, soft ones for what lands.</summary>
static class Puffs
{
    public static IEnumerable<Picture> All()
    {
        for (int i = 1; i <= 3; i++)
        {
            // A copy for the callbacks, which run later: they would all see the last value of the
            // loop variable.
            int seed = i;
            yield return Particles.Make($"smoke-{i}", 160, canvas => Cloud(canvas, seed, softness: 1.4f));
            yield return Particles.Make($"dust-{i}", 128, canvas => Cloud(canvas, seed + 10, softness: 6));
        }
    }

    static void Cloud(SKCanvas canvas, int seed, float softness)
    {
        // A softer cloud is laid out smaller to leave room for its blur: 43.2 for smoke, 34 for
        // dust.
        var balls = Balls(new Random(seed), reach: 46 - softness * 2);
        canvas.SaveLayer(new SKPaint { ImageFilter = SKImageFilter.CreateBlur(softness, softness) });
        // All dark balls come before any light, so that no dark one covers a lit neighbour.
        foreach (var (x, y, radius) in balls) canvas.DrawCircle(x, y, radius, Brush.Fill(Palette.Rgb(0xC9D2E6)));
        foreach (var (x, y, radius) in balls)
        {
            var light = Brush.Radial(
                x - radius * .3f, y - radius * .4f, radius * 1.3f, [Palette.White, Palette.White, Palette.Rgb(0xDFE6F3, 0)]);
            canvas.DrawCircle(x - radius * .08f, y - radius * .12f, radius * .9f, light);
        }
        canvas.Restore();
    }

    /// <summary>One ball in the middle and a ring of others within reach.</summary>
    static List<(float X, float Y, float Radius)> Balls(Random random, float reach)
    {
        float Between(float low, float high) => low + (high - low) * random.NextSingle();
        var balls = new List<(float, float, float)> { (0, 0, reach * .62f) };
        float turn = Between(0, 360);
        for (int i = 0; i < 7; i++)
        {
            float angle = float.DegreesToRadians(turn + i * 360 / 7f + Between(-12, 12));
            // A ball touches the reach from within, whatever its radius: with a reach of 34 and a
            // share of .4, it is 13.6 large and 20.4 away.
            float radius = reach * Between(.3f, .46f), distance = reach - radius;
            balls.Add((MathF.Cos(angle) * distance, MathF.Sin(angle) * distance, radius));
        }
        return balls;
    }
}
