namespace Foundation.SignedDistanceFields;

/// <summary>Normalises the values to the range from 0 to 1. NaN stays NaN; if all values are equal they become 0.</summary>
public readonly record struct SDF_NormalizeJob(float[] Values)
{
    public void Execute()
    {
        float min = float.PositiveInfinity, max = float.NegativeInfinity;
        foreach (float value in Values)
        {
            if (value < min) min = value;
            if (value > max) max = value;
        }

        float range = max > min ? max - min : 1;
        foreach (ref float value in Values.AsSpan()) value = (value - min) / range;
    }
}
