/*
 * Lets copies work on one hash map: the map's struct lies in native memory, and this type carries
 * only the handle to it. Each lookup or change fetches the struct by that handle, so it acts on
 * the current state and throws UnmanagedMemoryException after disposal. Clone makes a map with a
 * handle of its own, which needs its own Dispose.
 */
namespace Foundation.Unmanaged;

/// <summary>An <see cref="UnsafeHashMap{TKey, TValue}"/> that copies share. One owner disposes of it.</summary>
public readonly struct UHashMap<TKey, TValue> : IDisposable where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged
{
    readonly SharedContainer<UnsafeHashMap<TKey, TValue>> m_map;

    /// <summary>
    /// The allocator is passed on both for the map's contents and for its struct, so the two share
    /// one lifetime.
    /// </summary>
    public UHashMap(int capacity, Allocator allocator) =>
        m_map = new(new UnsafeHashMap<TKey, TValue>(capacity, allocator), allocator);

    UHashMap(SharedContainer<UnsafeHashMap<TKey, TValue>> map) => m_map = map;

    public bool IsValid => m_map.IsValid;

    public int Count => m_map.Value.Count;

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.this"/>
    public TValue this[in TKey key]
    {
        get => m_map.Value[key];
        // Value returns a reference, so an insertion updates the shared struct itself; made on a
        // returned copy, the change would be lost to the other holders.
        set => m_map.Value[key] = value;
    }

    public bool ContainsKey(in TKey key) => m_map.Value.ContainsKey(key);

    /// <summary>
    /// False means that the key is missing; a disposed map throws instead.
    /// </summary>
    public bool TryGetValue(in TKey key, out TValue value) => m_map.Value.TryGetValue(key, out value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.TryGetValueRef"/>
    public unsafe bool TryGetValueRef(in TKey key, out TValue* value) => m_map.Value.TryGetValueRef(key, out value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.GetValueRef"/>
    public ref TValue GetValueRef(in TKey key) => ref m_map.Value.GetValueRef(key);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.GetOrAdd"/>
    public ref TValue GetOrAdd(in TKey key, out bool added) => ref m_map.Value.GetOrAdd(key, out added);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.Set"/>
    public bool Set(in TKey key, TValue value) => m_map.Value.Set(key, value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.AddOrUpdate"/>
    public void AddOrUpdate(in TKey key, in TValue value, Func<TValue, TValue> updateFunc) =>
        m_map.Value.AddOrUpdate(key, value, updateFunc);

    public bool Remove(in TKey key) => m_map.Value.Remove(key);

    public bool Remove(in TKey key, out TValue value) => m_map.Value.Remove(key, out value);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.EnsureCapacityForAddition"/>
    public void EnsureCapacityForAddition(int addition) => m_map.Value.EnsureCapacityForAddition(addition);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.Clone"/>
    public UHashMap<TKey, TValue> Clone(Allocator allocator) => new(new(m_map.Value.Clone(allocator), allocator));

    public void Clear() => m_map.Value.Clear();

    /// <summary>
    /// The map's own memory is released before the handle, since its struct is reached through that
    /// handle.
    /// </summary>
    public void Dispose() => m_map.Dispose<TKey>(nameof(UHashMap<,>));

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue}.GetEnumerator"/>
    public UnsafeHashMap<TKey, TValue>.Enumerator GetEnumerator() => m_map.Value.GetEnumerator();
}
