/*
 * Subtracts the second image from the first, pixel by pixel; differences may be negative.
 */
namespace Foundation.SignedDistanceFields;

public readonly record struct SDF_SubtractJob(float[] Source1, float[] Source2, float[] Result) : IPixelJob
{
    public void Execute(int index) => Result[index] = Source1[index] - Source2[index];
}
