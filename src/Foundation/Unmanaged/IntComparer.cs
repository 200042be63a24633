namespace Foundation.Unmanaged;

/// <summary>Compares whole numbers for native maps, sets and ordered lists.</summary>
public readonly struct IntComparer : IEqualityComparer<int>, IComparer<int>
{
    public bool Equals(int x, int y) => x == y;

    public int GetHashCode(int key) => key;

    public int Compare(int x, int y) => x.CompareTo(y);
}
