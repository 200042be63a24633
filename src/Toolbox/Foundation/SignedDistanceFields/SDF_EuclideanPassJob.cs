using System.Numerics;

namespace Foundation.SignedDistanceFields;

/// <summary>The lengths of the vectors that <see cref="SDF_8SSEDTJob"/> finds.</summary>
public readonly record struct SDF_EuclideanPassJob(Vector2[] Distances, float[] Result) : IPixelJob
{
    public void Execute(int index) => Result[index] = Distances[index].Length();
}
