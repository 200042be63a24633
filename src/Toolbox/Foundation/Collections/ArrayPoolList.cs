/*
 * Keeps its items at the front of a rented array, which may be longer than asked for, with Count
 * marking where they end. The indexer and the removals work on AsSpan, so an index is checked
 * against Count and not against the array's length. Growing swaps the array for a larger one and
 * returns the old one to the pool, so a span taken before an add must not be used after it.
 */
using System.Buffers;

namespace Foundation.Collections;

/// <summary>
/// A short-lived list that rents its array from a pool and returns it when it is disposed of. Copies share the memory: keep and
/// dispose of one.
/// </summary>
public struct ArrayPoolList<T>(int capacity) : IDisposable where T : class
{
    T[]? m_items = ArrayPool<T>.Shared.Rent(capacity);

    public readonly bool IsCreated => m_items != null;

    public int Count { get; private set; }

    public readonly T this[int index]
    {
        get => AsSpan()[index];
        set => AsSpan()[index] = value;
    }

    public readonly Span<T> AsSpan() => m_items.AsSpan(0, Count);

    public readonly Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    public void Add(T item) => Insert(Count, item);

    public void Insert(int index, T item)
    {
        // As unsigned, a negative index becomes huge, so one check rejects both ends; Count itself
        // passes and appends.
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)index, (uint)Count, nameof(index));
        EnsureCapacity(Count + 1);
        // Raised first so that the span covers the new slot: inserting at 1 of 3 moves items 1 and
        // 2 to 2 and 3.
        Count++;
        AsSpan()[index..^1].CopyTo(AsSpan()[(index + 1)..]);
        m_items![index] = item;
    }

    /// <param name="items">Not of this list.</param>
    public void AddRange(ReadOnlySpan<T> items)
    {
        EnsureCapacity(Count + items.Length);
        items.CopyTo(m_items.AsSpan(Count));
        Count += items.Length;
    }

    public bool Remove(T item)
    {
        int index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }

    public void RemoveAt(int index)
    {
        AsSpan()[(index + 1)..].CopyTo(AsSpan()[index..]);
        // Emptied while Count still covers it, so that the array doesn't keep the removed item
        // alive.
        AsSpan()[^1] = null!;
        Count--;
    }

    public readonly bool Contains(T item) => IndexOf(item) >= 0;

    public readonly int IndexOf(T item) => m_items == null ? -1 : Array.IndexOf(m_items, item, 0, Count);

    public void Clear()
    {
        AsSpan().Clear();
        Count = 0;
    }

    public void Dispose()
    {
        if (m_items != null) ArrayPool<T>.Shared.Return(m_items, clearArray: true);
        m_items = null;
        Count = 0;
    }

    void EnsureCapacity(int capacity)
    {
        if (m_items!.Length >= capacity) return;
        var larger = ArrayPool<T>.Shared.Rent(Math.Max(capacity, 2 * Count + 2));
        AsSpan().CopyTo(larger);
        ArrayPool<T>.Shared.Return(m_items!, clearArray: true);
        m_items = larger;
    }
}
