/*
 * Keeps the queue back to front in a list: Enqueue inserts at index 0, and Dequeue takes from the
 * end. After enqueuing 1, 2 and 3 the list holds 3, 2, 1, and Dequeue returns 1.
 */
namespace Foundation.Unmanaged;

/// <summary>A FIFO queue; the value added last has index 0. Copies share it, and one owner disposes of it.</summary>
public readonly struct UQueue<T>(int capacity, Allocator allocator) : IDisposable where T : unmanaged
{
    readonly UList<T> m_list = new(capacity, allocator);

    public bool IsValid => m_list.IsValid;

    public int Count => m_list.Count;

    public T this[int index] => m_list[index];

    public void Enqueue(in T value) => m_list.Insert(0, value);

    public T Dequeue() => m_list.RemoveLast();

    public bool TryDequeue(out T value)
    {
        // Copies the oldest value out before it is removed; an empty queue gives default and stays
        // untouched.
        bool any = TryPeek(out value);
        if (any) m_list.RemoveLast();
        return any;
    }

    /// <summary>
    /// Needs a non-empty queue: at Count 0 the index would be -1.
    /// </summary>
    public T Peek() => m_list[Count - 1];

    public bool TryPeek(out T value)
    {
        bool any = Count > 0;
        value = any ? Peek() : default;
        return any;
    }

    public void Clear() => m_list.Clear();

    public void Dispose()
    {
        if (Guard.MayDispose<T>(IsValid, nameof(UQueue<>))) m_list.Dispose();
    }
}
