namespace Foundation.Unmanaged;

/// <summary>An <see cref="UnsafeHashMap{TKey, TValue, TComparer}"/> that copies share. One owner disposes of it.</summary>
public readonly struct UHashMap<TKey, TValue, TComparer> : IDisposable
    where TKey : unmanaged where TValue : unmanaged where TComparer : unmanaged, IEqualityComparer<TKey>
{
    readonly SharedContainer<UnsafeHashMap<TKey, TValue, TComparer>> m_map;

    public UHashMap(int capacity, Allocator allocator, TComparer comparer = default) =>
        m_map = new(new UnsafeHashMap<TKey, TValue, TComparer>(capacity, allocator, comparer), allocator);

    UHashMap(SharedContainer<UnsafeHashMap<TKey, TValue, TComparer>> map) => m_map = map;

    /// <summary>Adopts the <see cref="Handle"/> of a map of the same types.</summary>
    public UHashMap(MemoryHandle handle) => m_map = new(handle);

    public MemoryHandle Handle => m_map.Handle;

    public int Capacity => m_map.Value.Capacity;

    public bool IsValid => m_map.IsValid;

    public int Count => m_map.Value.Count;

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.this"/>
    public TValue this[in TKey key]
    {
        get => m_map.Value[key];
        set => m_map.Value[key] = value;
    }

    public bool ContainsKey(in TKey key) => m_map.Value.ContainsKey(key);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.FindEntry"/>
    public int FindEntry(in TKey key) => m_map.Value.FindEntry(key);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.GetValueRefInEntry"/>
    public ref TValue GetValueRefInEntry(int entryIndex) => ref m_map.Value.GetValueRefInEntry(entryIndex);

    public bool TryGetValue(in TKey key, out TValue value) => m_map.Value.TryGetValue(key, out value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.TryGetValueRef"/>
    public unsafe bool TryGetValueRef(in TKey key, out TValue* value) => m_map.Value.TryGetValueRef(key, out value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.GetValueRef"/>
    public ref TValue GetValueRef(in TKey key) => ref m_map.Value.GetValueRef(key);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.GetOrAdd"/>
    public ref TValue GetOrAdd(in TKey key, out bool added) => ref m_map.Value.GetOrAdd(key, out added);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.Set"/>
    public bool Set(in TKey key, TValue value) => m_map.Value.Set(key, value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.AddOrUpdate"/>
    public void AddOrUpdate(in TKey key, in TValue value, Func<TValue, TValue> updateFunc) =>
        m_map.Value.AddOrUpdate(key, value, updateFunc);

    public bool Remove(in TKey key) => m_map.Value.Remove(key);

    public bool Remove(in TKey key, out TValue value) => m_map.Value.Remove(key, out value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.EnsureCapacityForAddition"/>
    public void EnsureCapacityForAddition(int addition) => m_map.Value.EnsureCapacityForAddition(addition);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.Clone"/>
    public UHashMap<TKey, TValue, TComparer> Clone(Allocator allocator) =>
        new(new SharedContainer<UnsafeHashMap<TKey, TValue, TComparer>>(m_map.Value.Clone(allocator), allocator));

    public void Clear() => m_map.Value.Clear();

    public void ThrowIfInvalid() => Guard.IsValid<TKey>(IsValid, nameof(UHashMap<,,>));

    public void Dispose() => m_map.Dispose<TKey>(nameof(UHashMap<,,>));

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.GetEnumerator"/>
    public UnsafeHashMap<TKey, TValue, TComparer>.Enumerator GetEnumerator() => m_map.Value.GetEnumerator();
}
