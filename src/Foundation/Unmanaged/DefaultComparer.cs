namespace Foundation.Unmanaged;

/// <summary>Compares the keys of a native map or set by their own equality.</summary>
public readonly struct DefaultComparer<T> : IEqualityComparer<T> where T : unmanaged, IEquatable<T>
{
    public bool Equals(T x, T y) => x.Equals(y);

    public int GetHashCode(T key) => key.GetHashCode();
}
