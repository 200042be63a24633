namespace Foundation.SignedDistanceFields;

/// <summary>Maps the range from 0 to 1 onto -1 to 1, so that the sign tells inside from outside.</summary>
public readonly record struct SDF_StepJob(ArraySegment<float> Source, float[] Result) : IPixelJob
{
    public void Execute(int index) => Result[index] = (Source[index] - 0.5f) * 2;
}
