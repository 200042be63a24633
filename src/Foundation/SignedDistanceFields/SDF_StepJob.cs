namespace Foundation.SignedDistanceFields;

/// <summary>From 0 to 1 into -1 to 1, so that the sign tells inside from outside.</summary>
public readonly record struct SDF_StepJob(ArraySegment<float> Source, float[] Result) : IPixelJob
{
    public void Execute(int index) => Result[index] = (Source[index] - 0.5f) * 2;
}
