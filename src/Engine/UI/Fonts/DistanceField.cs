namespace Engine.UI.Fonts;

/// <summary>
/// Turns shapes into distance fields: how far each place is from the nearest edge. From one small field a glyph is drawn
/// sharp at any size, with any outline and shadow.
/// </summary>
static class DistanceField
{
    /// <summary>Texels for the font size.</summary>
    public const int EmSize = 48;

    /// <summary>How many texels to both sides of an edge a field can tell. The shader knows it, too.</summary>
    public const int Reach = 9;

    /// <summary>The shape is drawn this much larger, so that its curves stay smooth when magnified.</summary>
    public const int Oversampling = 8;

    const float Far = 1e12f;

    /// <summary>Makes the field of an oversampled picture: 0 is far outside, 255 far inside, the edge in between.</summary>
    public static byte[] Make(ReadOnlySpan<byte> opacity, int width, int height)
    {
        int largeWidth = width * Oversampling, largeHeight = height * Oversampling;
        float[] toInside = new float[largeWidth * largeHeight], toOutside = new float[toInside.Length];
        for (int i = 0; i < toInside.Length; i++)
        {
            bool isInside = opacity[i] > 127;
            (toInside[i], toOutside[i]) = isInside ? (0f, Far) : (Far, 0f);
        }

        MeasureSquares(toInside, largeWidth, largeHeight);
        MeasureSquares(toOutside, largeWidth, largeHeight);
        byte[] field = new byte[width * height];
        for (int y = 0; y < height; y++)
        {
            for (int x = 0; x < width; x++) field[y * width + x] = ReadMiddle(toInside, toOutside, x, y, largeWidth);
        }

        return field;
    }

    /// <summary>A texel's centre lies between four pixels of the large picture.</summary>
    static byte ReadMiddle(float[] toInside, float[] toOutside, int x, int y, int largeWidth)
    {
        float sum = 0;
        for (int i = 0; i < 4; i++)
        {
            int at = (y * Oversampling + Oversampling / 2 - 1 + (i >> 1)) * largeWidth
                + x * Oversampling + Oversampling / 2 - 1 + (i & 1);
            sum += toOutside[at] > 0 ? MathF.Sqrt(toOutside[at]) - 0.5f : 0.5f - MathF.Sqrt(toInside[at]);
        }

        float texels = sum / 4 / Oversampling;
        return (byte)Math.Clamp(MathF.Round(127.5f + texels / Reach * 127.5f), 0, 255);
    }

    /// <summary>Replaces each value by the squared distance to the nearest 0: along columns first, then along rows.</summary>
    static void MeasureSquares(float[] values, int width, int height)
    {
        int length = Math.Max(width, height);
        var envelope = new Envelope(new float[length], new int[length], new float[length + 1]);
        for (int x = 0; x < width; x++) envelope.Measure(values.AsSpan(x), width, height);
        for (int y = 0; y < height; y++) envelope.Measure(values.AsSpan(y * width), 1, width);
    }

    /// <summary>
    /// The lower envelope of parabolas, which gives the squared distances along one line: the parabolas that are lowest
    /// somewhere, and the positions from which they are.
    /// </summary>
    readonly struct Envelope(float[] result, int[] feet, float[] starts)
    {
        public void Measure(Span<float> values, int stride, int length)
        {
            int last = 0;
            feet[0] = 0;
            (starts[0], starts[1]) = (float.NegativeInfinity, float.PositiveInfinity);
            for (int i = 1; i < length; i++)
            {
                float start = Crossing(values, stride, i, feet[last]);
                while (start <= starts[last]) start = Crossing(values, stride, i, feet[--last]);
                feet[++last] = i;
                (starts[last], starts[last + 1]) = (start, float.PositiveInfinity);
            }

            int at = 0;
            for (int i = 0; i < length; i++)
            {
                while (starts[at + 1] < i) at++;
                float distance = i - feet[at];
                result[i] = distance * distance + values[feet[at] * stride];
            }

            for (int i = 0; i < length; i++) values[i * stride] = result[i];
        }

        static float Crossing(Span<float> values, int stride, int a, int b) =>
            (float)(((double)values[a * stride] + (double)a * a - values[b * stride] - (double)b * b) / (2.0 * (a - b)));
    }
}
