namespace Foundation.SignedDistanceFields;

/// <summary>Snaps values close to 0 or 1 to exactly that.</summary>
public readonly record struct SDF_FixTopBottomNoiseJob(float[] Values) : IPixelJob
{
    public void Execute(int index) => Values[index] = Values[index] switch { < 0.001f => 0, > 0.999f => 1, var value => value };
}
