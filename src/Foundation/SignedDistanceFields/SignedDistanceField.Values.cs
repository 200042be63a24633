namespace Foundation.SignedDistanceFields;

/// <summary>What is done to the numbers of a picture before and after.</summary>
public static partial class SignedDistanceField
{
    /// <param name="values">The picture.</param>
    /// <param name="width">Of the picture.</param>
    /// <param name="blurSize">How many pixels the matrix reaches to each side.</param>
    /// <param name="blurMatrix">The weight of each neighbour, row by row.</param>
    /// <param name="result">Darker at the border, where neighbours are missing.</param>
    public static void Blur(ReadOnlySpan<float> values, int width, int blurSize, ReadOnlySpan<float> blurMatrix, Span<float> result)
    {
        int height = values.Length / width, size = 2 * blurSize + 1;
        for (int i = 0; i < values.Length; i++)
        {
            float sum = 0;
            for (int k = 0; k < size * size; k++)
            {
                int x = i % width + k % size - blurSize, y = i / width + k / size - blurSize;
                if (x >= 0 && x < width && y >= 0 && y < height) sum += values[y * width + x] * blurMatrix[k];
            }

            result[i] = sum;
        }
    }

    /// <summary>Stretches the values to reach from 0 to 1. What isn't a number stays so; where all are the same they become 0.</summary>
    public static void Normalize(Span<float> values)
    {
        float min = float.PositiveInfinity, max = float.NegativeInfinity;
        foreach (float value in values)
        {
            if (value < min) min = value;
            if (value > max) max = value;
        }

        float range = max > min ? max - min : 1;
        foreach (ref float value in values) value = (value - min) / range;
    }

    /// <summary>Makes almost 0 and almost 1 exact.</summary>
    public static void CleanEnds(Span<float> values)
    {
        foreach (ref float value in values) value = value < 0.001f ? 0 : value > 0.999f ? 1 : value;
    }

    /// <summary>From 0 to 1 into -1 to 1, so that the sign tells inside from outside.</summary>
    public static void ToSigned(ReadOnlySpan<float> values, Span<float> result)
    {
        for (int i = 0; i < values.Length; i++) result[i] = (values[i] - 0.5f) * 2;
    }

    public static void Subtract(ReadOnlySpan<float> from, ReadOnlySpan<float> values, Span<float> result)
    {
        for (int i = 0; i < from.Length; i++) result[i] = from[i] - values[i];
    }
}
