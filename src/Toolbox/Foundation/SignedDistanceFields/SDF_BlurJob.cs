namespace Foundation.SignedDistanceFields;

/// <param name="BlurSize">How many pixels the matrix reaches to each side.</param>
/// <param name="BlurMatrix">The weight of each neighbour, row by row.</param>
/// <param name="Result">Darker at the border, where neighbours are missing.</param>
public readonly record struct SDF_BlurJob(
    ArraySegment<float> Values, int Width, int Height, int BlurSize, float[] BlurMatrix, float[] Result) : IPixelJob
{
    public void Execute(int index)
    {
        float sum = 0;
        int size = 2 * BlurSize + 1;
        for (int k = 0; k < size * size; k++)
        {
            int x = index % Width + k % size - BlurSize, y = index / Width + k / size - BlurSize;
            if (x >= 0 && x < Width && y >= 0 && y < Height) sum += Values[y * Width + x] * BlurMatrix[k];
        }

        Result[index] = sum;
    }
}
