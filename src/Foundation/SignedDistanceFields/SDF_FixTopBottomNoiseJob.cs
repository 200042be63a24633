/*
 * Snaps one array element in place per call.
 */
namespace Foundation.SignedDistanceFields;

/// <summary>Makes almost 0 and almost 1 exact.</summary>
public readonly record struct SDF_FixTopBottomNoiseJob(float[] Values) : IPixelJob
{
    /// <summary>
    /// Both bounds are strict: 0.001f itself stays, as does NaN.
    /// </summary>
    public void Execute(int index) => Values[index] = Values[index] switch { < 0.001f => 0, > 0.999f => 1, var value => value };
}
