/*
 * Keeps UTF-16 text in a list that copies of the struct share, so an edit through one shows in the
 * others. Equality, hash and order come from the characters, not from which list holds them.
 */
namespace Foundation.Unmanaged;

/// <summary>A growable string in native memory. Copies share it, and one owner disposes of it.</summary>
public readonly struct UString : IDisposable, IEquatable<UString>, IComparable<UString>
{
    readonly UList<char> m_list;

    public UString(int capacity, Allocator allocator) => m_list = new(capacity, allocator);

    public UString(ReadOnlySpan<char> text, Allocator allocator) => m_list = new(text, allocator);

    public int Length => m_list.Count;

    /// <summary>
    /// Returned by reference, so assigning to it edits the text in place.
    /// </summary>
    public ref char this[int index] => ref m_list[index];

    public ReadOnlySpan<char> AsSpan() => m_list.AsSpan();

    public void Add(char unit) => m_list.Add(unit);

    public void Add(ReadOnlySpan<char> text) => m_list.AddRange(text);

    public void Clear() => m_list.Clear();

    public void Dispose() => m_list.Dispose();

    public bool Equals(UString other) => AsSpan().SequenceEqual(other.AsSpan());

    public override bool Equals(object? other) => other is UString text && Equals(text);

    /// <summary>
    /// Hashes the current text, in line with Equals. Editing a string while it is a key in a hash
    /// table makes it unfindable there, and the hash differs between processes, so don't store it.
    /// </summary>
    public override int GetHashCode() => string.GetHashCode(AsSpan());

    /// <summary>Ordinal comparison.</summary>
    public int CompareTo(UString other) => AsSpan().SequenceCompareTo(other.AsSpan());

    public override string ToString() => AsSpan().ToString();
}
