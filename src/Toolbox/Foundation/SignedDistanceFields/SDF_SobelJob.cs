using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>The gradient at each pixel, by two 3 × 3 kernels, of which the border uses the first rows and columns.</summary>
public readonly record struct SDF_SobelJob(
    float[] Source, float[] VerticalKernel, float[] HorizontalKernel, int Width, int Height, Vector2[] Gradients) : IPixelJob
{
    public void Execute(int index)
    {
        int left = Math.Max(index % Width - 1, 0), right = Math.Min(index % Width + 1, Width - 1);
        int top = Math.Max(index / Width - 1, 0), bottom = Math.Min(index / Width + 1, Height - 1);
        var gradient = Vector2.Zero;
        for (int y = top; y <= bottom; y++)
        {
            for (int x = left; x <= right; x++)
            {
                int k = (y - top) * 3 + x - left;
                gradient += new Vector2(HorizontalKernel[k], VerticalKernel[k]) * Source[y * Width + x];
            }
        }

        Gradients[index] = gradient;
    }
}
