using Art.Atlas;
using Art.Look;
using SkiaSharp;

namespace Art.Toys;

/// <summary>Grass at the foot of poles, tinted with the colour of the meadow like the <see cref="Mounds"/>.</summary>
static class Tufts
{
    const float Width = 240, Height = 120, Foot = Height * .62f;
    const int Rows = 3, BladesInRow = 15;

    public static IEnumerable<Picture> All()
    {
        for (int i = 1; i <= 3; i++)
        {
            int seed = i;
            yield return new($"tuft-{i}", Width, Height, (canvas, _) => Draw(canvas, new Random(seed)));
        }
    }

    /// <summary>From the back row to the front, which is lower and lighter.</summary>
    static void Draw(SKCanvas canvas, Random random)
    {
        for (int row = 0; row < Rows; row++)
        {
            for (int i = 0; i < BladesInRow; i++)
            {
                float share = (i + random.NextSingle()) / BladesInRow, side = 2 * share - 1;
                float x = Width * (.5f + .4f * side), y = Foot + 8 * row + 10 * (1 - side * side);
                float length = (26 + 30 * random.NextSingle()) * (1 - .55f * side * side) * (1 - .14f * row);
                Blade(canvas, x, y, length, lean: 16 * side + 12 * (random.NextSingle() - .5f), shade: .72f + .09f * row + .05f * random.NextSingle());
            }
        }
    }

    static void Blade(SKCanvas canvas, float x, float y, float length, float lean, float shade)
    {
        const float HalfWidth = 7;
        using var path = Pen.Svg(FormattableString.Invariant(
            $"M{x - HalfWidth} {y}q{lean * .2f} {-length * .6f} {HalfWidth + lean} {-length}")
            + FormattableString.Invariant($"Q{x + HalfWidth + lean * .3f} {y - length * .5f} {x + HalfWidth} {y}q{-HalfWidth} {HalfWidth} {-2 * HalfWidth} 0z"));
        canvas.DrawPath(path, Brush.Fall(y - length, y, Grey(Math.Min(1, shade + .12f)), Grey(shade)));
    }

    static SKColor Grey(float shade) => new((byte)(255 * shade), (byte)(255 * shade), (byte)(250 * shade));
}
