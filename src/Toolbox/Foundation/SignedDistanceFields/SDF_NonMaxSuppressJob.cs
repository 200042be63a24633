/*
 * Compares each gradient with its two neighbours along its own direction. Results go to a second
 * array because other pixels still need the unsuppressed lengths.
 */
using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>
/// Non-maximum suppression: keeps only the gradients that are steepest across their edge, which thins the edges.
/// </summary>
public readonly record struct SDF_NonMaxSuppressJob(
    Vector2[] GradientsSource, int Width, int Height, Vector2[] GradientsDestination) : IPixelJob
{
    public void Execute(int index)
    {
        var gradient = GradientsSource[index];
        float length = gradient.Length();
        // Rounds the direction to a multiple of 45 degrees: (3, 1) lies at about 18 degrees, so
        // sector 0 and step (1, 0); (1, 1) gives sector 1 and step (1, 1).
        float sector = MathF.Round(MathF.Atan2(gradient.Y, gradient.X) / (MathF.PI / 4));
        var (sin, cos) = MathF.SinCos(sector * MathF.PI / 4);
        int stepX = (int)MathF.Round(cos), stepY = (int)MathF.Round(sin);
        // Equal lengths pass, so a plateau survives whole.
        bool isSteepest = length >= 0.0001f
            && length >= LengthAt(index, stepX, stepY) && length >= LengthAt(index, -stepX, -stepY);
        GradientsDestination[index] = isSteepest ? gradient : Vector2.Zero;
    }

    float LengthAt(int index, int stepX, int stepY)
    {
        int x = Math.Clamp(index % Width + stepX, 0, Width - 1), y = Math.Clamp(index / Width + stepY, 0, Height - 1);
        return GradientsSource[y * Width + x].Length();
    }
}
