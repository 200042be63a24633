namespace Foundation.Unmanaged;

/// <summary>Compares values by their own equality and, where they have one, their own order.</summary>
public readonly struct DefaultComparer<T> : IEqualityComparer<T>, IComparer<T> where T : unmanaged, IEquatable<T>
{
    public int Compare(T x, T y) => Comparer<T>.Default.Compare(x, y);

    public bool Equals(T x, T y) => x.Equals(y);

    public int GetHashCode(T key) => key.GetHashCode();
}
