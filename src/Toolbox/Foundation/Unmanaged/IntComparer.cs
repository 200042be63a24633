/*
 * Gives native containers equality, hashing and order for three integer types; it holds no state,
 * so a default instance works.
 */
namespace Foundation.Unmanaged;

/// <summary>Compares integers for native maps, sets and ordered lists.</summary>
public readonly struct IntComparer
    : IEqualityComparer<int>, IComparer<int>, IEqualityComparer<uint>, IComparer<uint>,
        IEqualityComparer<ushort>, IComparer<ushort>
{
    public bool Equals(int x, int y) => x == y;

    public int GetHashCode(int key) => key;

    /// <summary>
    /// CompareTo can't overflow, as x - y would for int.MinValue and 1.
    /// </summary>
    public int Compare(int x, int y) => x.CompareTo(y);

    public bool Equals(uint x, uint y) => x == y;

    /// <summary>
    /// In an unchecked context, uint.MaxValue becomes -1, so a hash can be negative.
    /// </summary>
    public int GetHashCode(uint key) => (int)key;

    public int Compare(uint x, uint y) => x.CompareTo(y);

    public bool Equals(ushort x, ushort y) => x == y;

    public int GetHashCode(ushort key) => key;

    public int Compare(ushort x, ushort y) => x.CompareTo(y);
}
