namespace Foundation.Unmanaged;

/// <summary>Puts the shorter list first.</summary>
public readonly struct UnmanagedListCountComparer<T> : IComparer<UList<T>> where T : unmanaged
{
    public int Compare(UList<T> x, UList<T> y) => x.Count.CompareTo(y.Count);
}
