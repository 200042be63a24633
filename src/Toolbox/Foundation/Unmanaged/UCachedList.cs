namespace Foundation.Unmanaged;

/// <summary>
/// A growing list that copies share, like <see cref="UList{T}"/>, but with a cached address instead of a handle lookup. It
/// therefore can't detect use after disposal. One owner disposes of it.
/// </summary>
public readonly unsafe struct UCachedList<T> : IDisposable where T : unmanaged
{
    readonly SharedContainer<UnsafeList<T>> m_list;
    readonly UnsafeList<T>* m_address;

    public UCachedList(int capacity, Allocator allocator)
    {
        m_list = new(new UnsafeList<T>(capacity, allocator), allocator);
        m_address = m_list.Address;
    }

    public int Count => m_address->Count;

    public ref T this[int index] => ref (*m_address)[index];

    public void Add(in T value) => m_address->Add(value);

    /// <summary>The last value takes the place of the removed one.</summary>
    public void RemoveAt(int index) => m_address->RemoveAtSwapBack(index);

    public void Clear() => m_address->Clear();

    public void Dispose() => m_list.Dispose<T>(nameof(UCachedList<>));
}
