/*
 * Wraps one UnsafeHashSet in a SharedContainer and forwards each operation to it. Growing replaces
 * the set's memory and cached addresses, so the set must exist just once; copies of this struct
 * reach it through the container and see the change. CopyTo likewise passes the other container's
 * set by reference, so growth there reaches that set's copies too.
 */
namespace Foundation.Unmanaged;

/// <summary>An <see cref="UnsafeHashSet{TKey, TComparer}"/> that copies share. One owner disposes of it.</summary>
public readonly struct UHashSet<TKey, TComparer> : IDisposable
    where TKey : unmanaged where TComparer : unmanaged, IEqualityComparer<TKey>
{
    readonly SharedContainer<UnsafeHashSet<TKey, TComparer>> m_set;

    /// <summary>
    /// FillsUp lets the last entry be used: with a capacity of 7, the seventh key still fits,
    /// whereas without it the set would grow at that point.
    /// </summary>
    public UHashSet(int capacity, Allocator allocator, TComparer comparer = default) =>
        m_set = new(new UnsafeHashSet<TKey, TComparer>(capacity, allocator, comparer) { FillsUp = true }, allocator);

    /// <summary>
    /// Wraps the set that Clone has copied; FillsUp comes along with that copy.
    /// </summary>
    UHashSet(SharedContainer<UnsafeHashSet<TKey, TComparer>> set) => m_set = set;

    public bool IsValid => m_set.IsValid;

    public int Count => m_set.Value.Count;

    public int Capacity => m_set.Value.Capacity;

    public bool Contains(in TKey key) => m_set.Value.Contains(key);

    /// <inheritdoc cref="UnsafeHashSet{TKey, TComparer}.Add"/>
    public bool Add(in TKey key) => m_set.Value.Add(key);

    /// <summary>
    /// Room is reserved for the whole span first, duplicates included: with 5 keys in a capacity of
    /// 7, adding 3 grows the set even if it holds them already.
    /// </summary>
    public void AddRange(ReadOnlySpan<TKey> keys) => m_set.Value.AddRange(keys);

    public bool Remove(in TKey key) => m_set.Value.Remove(key);

    /// <inheritdoc cref="UnsafeHashSet{TKey, TComparer}.AsSpan()"/>
    public Span<TKey> AsSpan() => m_set.Value.AsSpan();

    /// <inheritdoc cref="UnsafeHashSet{TKey, TComparer}.AsSpan(Span{TKey})"/>
    public void AsSpan(Span<TKey> span) => m_set.Value.AsSpan(span);

    /// <inheritdoc cref="UnsafeHashSet{TKey, TComparer}.EnsureCapacityForAddition"/>
    public void EnsureCapacityForAddition(int addition) => m_set.Value.EnsureCapacityForAddition(addition);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.Clone"/>
    public UHashSet<TKey, TComparer> Clone(Allocator allocator) => new(new(m_set.Value.Clone(allocator), allocator));

    /// <inheritdoc cref="UnsafeHashSet{TKey, TComparer}.CopyTo"/>
    public void CopyTo(UHashSet<TKey, TComparer> other) => m_set.Value.CopyTo(ref other.m_set.Value);

    public void Clear() => m_set.Value.Clear();

    public void ThrowIfInvalid() => Guard.IsValid<TKey>(IsValid, nameof(UHashSet<,>));

    public void Dispose() => m_set.Dispose<TKey>(nameof(UHashSet<,>));

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.GetEnumerator"/>
    public UnsafeHashSet<TKey, TComparer>.Enumerator GetEnumerator() => m_set.Value.GetEnumerator();
}
