/*
 * Keeps its entries sorted as they are added: Add finds the slot by binary search, so index 0
 * holds the lowest priority and reads need no sorting.
 */
namespace Foundation.Collections;

/// <summary>Keeps items by their priority, lowest first; among equals, the one added first comes first.</summary>
public sealed class PriorityList<T>(int capacity = 0)
{
    readonly List<Entry> m_entries = new(capacity);

    public int Count => m_entries.Count;

    public T this[int index] => m_entries[index].Item;

    public void Add(T item, long priority)
    {
        int low = 0;
        int high = m_entries.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            // An equal priority moves right, past earlier equals: adding 5 to 3, 5, 8 ends with
            // low at 2.
            if (priority < m_entries[middle].Priority) high = middle;
            else low = middle + 1;
        }

        m_entries.Insert(low, new Entry(item, priority));
    }

    public void RemoveAt(int index) => m_entries.RemoveAt(index);

    public void Clear() => m_entries.Clear();

    readonly record struct Entry(T Item, long Priority);
}
