namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Whether a value of this type can be cached and compared later: it is immutable, and equal values have equal text.
/// </summary>
static class ImmutableScalar<T>
{
    /// <summary>An enumeration has the code of its underlying type.</summary>
    public static readonly bool Is = Type.GetTypeCode(typeof(T)) is TypeCode.String or (>= TypeCode.Boolean and <= TypeCode.UInt64);
}
