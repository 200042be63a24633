namespace Engine.Maths;

/// <summary>
/// A point of a <see cref="Curve"/> with its slopes before and after it.
/// An infinite slope holds the value up to the next key, where it jumps.
/// </summary>
public readonly record struct CurveKey(float Time, float Value, float InTangent, float OutTangent)
{
    /// <summary>Without tangents the key is flat.</summary>
    public CurveKey(float time, float value, float tangent = 0) : this(time, value, tangent, tangent) { }
}
