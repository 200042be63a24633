using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Toys;

/// <summary>
/// Small heaps at the foot of poles. They are tinted with the ground's colour, so their white edges blend into it.
/// </summary>
static class Mounds
{
    const float Width = 240, Height = 120;

    public static IEnumerable<Picture> All()
    {
        for (int i = 1; i <= 3; i++)
        {
            int seed = i;
            yield return new($"mound-{i}", Width, Height, (canvas, _) => Draw(canvas, new Random(seed)));
        }
    }

    /// <summary>The floor runs through the middle of the picture.</summary>
    static void Draw(SKCanvas canvas, Random random)
    {
        canvas.SaveLayer(new SKPaint { ImageFilter = SKImageFilter.CreateBlur(3, 3) });
        for (int i = 0; i < 9; i++)
        {
            float share = (i + .5f) / 9, x = Width * (.14f + .72f * share);
            float radius = 15 + 25 * MathF.Sin(share * MathF.PI) + 7 * random.NextSingle();
            canvas.DrawOval(x, Height * .56f, radius * 1.25f, radius,
                Brush.Fall(Height * .56f - radius, Height * .56f + radius * .2f, Palette.Rgb(0xFFFBF2), Palette.Rgb(0xE9E4DC)));
        }

        canvas.Restore();
        for (int i = 0; i < 26; i++)
        {
            float x = Width * (.2f + .6f * random.NextSingle()), y = Height * (.34f + .2f * random.NextSingle());
            canvas.DrawCircle(x, y, 1.6f + random.NextSingle(), Brush.Fill(Palette.Rgb(0xD8CDBD, 150)));
        }
    }
}
